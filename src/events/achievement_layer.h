// The achievements, on a page for each kind. Of each the user sees the stage that he can claim next. Whoever
// opens them has asked how far he is.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "engine/widgets/scroll_view.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/controls.h"

class AchievementLayer : public BasicLayer {
public:
    AchievementLayer();

    void onEnter() override;
    void updateUI(std::string_view event, const Value& data) override;

private:
    struct Stage {
        int task;       // the achievement
        double number;  // of this stage
        std::size_t at; // in the lists of the achievement's row

        Value row() const;
        Value operator[](std::string_view column) const { return row()[column].at(at); }
    };

    void showAchievement(int page);
    void addRow(const Stage& stage);
    bool isNext(const Stage& stage) const;
    bool isClaimable(const Stage& stage) const;
    std::string progress(const Stage& stage) const;
    void showTotal();
    void markNews();
    static void claim(int task);

    ScrollView& list;
    Widget& totalLabel;
    std::size_t total = 0;                    // of all stages
    std::map<int, std::vector<Stage>> stages; // by page
    Value records;                            // the kept ones, by achievement
    Tabs tabs;
    std::weak_ptr<Widget> firstClaim; // for the tutorial
};
