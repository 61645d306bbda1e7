// The missions: the main ones, and those of the day. Each leads to where it is done, and pays when it is.
// Whoever opens them has asked for them before.
#pragma once

#include <memory>

#include "engine/widgets/scroll_view.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/controls.h"
#include "protocol/actions/request.h"

class LevelUpLayer;

class TaskLayer : public BasicLayer {
public:
    TaskLayer();

    static bool isAnyClaimable(const Value& tasks); // of a task.TaskInfoRes

    void onEnter() override;
    void updateUI(std::string_view event, const Value& data) override;

private:
    void showList();
    void addRewardTask(const Value& task);
    void addMission(const Value& task);
    void claim(const Actions::Request& request, const Value& task);
    void close() const;

    void endCelebration();

    ScrollView& list;
    Widget& closeButton;
    Tabs tabs;
    std::weak_ptr<Widget> guidedMissionRow; // the mission that the tutorial is about
    std::weak_ptr<LevelUpLayer> levelUp;
};
