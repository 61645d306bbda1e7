// Which of the generals' skills a player carries into his matches. The user gives him one, takes it away or
// raises it. It is opened from the player's screen, in whose place it stands, and opens that again when it
// closes:
//
//     SceneManager::openLayer("TeamPlayerChangeSkill", {{"id", player}}, answer, z);
//
// The answer and z are for his screen.
#pragma once

#include <deque>

#include "engine/widgets/scroll_view.h"
#include "players/player_screen.h"
#include "skills/general_skill_panel.h"
#include "skills/team_player_change_skill_node.h"

class TeamPlayerChangeSkill : public PlayerScreen {
public:
    TeamPlayerChangeSkill(const Value& subject, const SceneManager::Answer& roster);

    void onEnter() override;
    void takeOver(const Screen& before) override;

private:
    void setData();
    void addNode(const Value& skill, bool fits);
    void setTitleLayer();
    void removeTitle();
    void showOwnSkill(const Value& skill);

    bool activate(const Value& skill);
    void deactivate(const Value& skill);
    void upgrade(const Value& skill);

    const Value held; // by him when the screen was opened
    ScrollView& list;
    Widget& closeButton;
    const Widget* lesson = nullptr; // what the tutorial has him given; none when there is nothing
    GeneralSkillPanel& details;
    // Those of the list, and last the player's own if he has one.
    std::deque<TeamPlayerChangeSkillNode> nodes;
};
