/*
 * Two buttons stand for two lines of stages, and a tap opens the stages of one that is open today.
 * Whether it is open is read each time from the reply kept under "WEMatchInfoRes", so a newer
 * reply counts at once. `visit` remembers the last line and is also handed to the stages layer.
 */
#include "modes/trials/player_trial_layer.h"

#include <array>

#include "foundation/popups/ui_property.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"

namespace {

struct Line {
    std::string_view button;
    TrialLine line;
};
constexpr std::array<Line, 2> lines{{
    {"Mod_Nei", {.type = 4, .team = kept::innerTrialTeam, .title = ""}},
    {"Mod_Wai",
        {.type = 5, .team = kept::outerTrialTeam, .title = "Selection-Difficulty-ArtText-Title2-ip.png"}},
}};

Value entryOf(std::size_t line) // as the server has told it
{
    return Global_Config::getTableCell(
        SceneManager::getKeepData("WEMatchInfoRes"), "battle_type", lines[line].line.type);
}

bool isOpenToday(std::size_t line)
{
    return entryOf(line)["status"] == Value(1);
}

}

PlayerTrialLayer::PlayerTrialLayer(bool goesOn)
    : BasicLayer("Game_PlayersTrial_Select.json")
    , visit(SceneManager::lastVisit("PlayerTrialLayer"))
    , choice(get<Widget>("Game_PlayersTrial_Select"))
{
    cUIProperty::createUserPropertyOn(*this);
    for (std::size_t line = 0; line < lines.size(); ++line)
        get<Widget>(lines[line].button).onTap([this, line] {
            if (isOpenToday(line))
                open(line);
        });
    showLines();
    // The order of the tests matters: the kept number is used as an index into `lines` only after
    // has() has confirmed it.
    if (const auto last = std::size_t(visit["line"].integer()); goesOn && visit.has("line") && entryOf(last))
        open(last);
}

void PlayerTrialLayer::showLines()
{
    for (std::size_t line = 0; line < lines.size(); ++line)
        setGrey(get<Widget>(lines[line].button), entryOf(line)["status"] == Value(0));
}

// The lines take turns at midnight.
bool PlayerTrialLayer::showAnew()
{
    showLines();
    // When no stages are shown this is null, and only the buttons are refreshed. Otherwise the
    // stages are redrawn, or closed if their line is no longer open.
    const auto shown = stages.lock();
    if (shown && isOpenToday(std::size_t(visit["line"].integer())))
        shown->showStages();
    else if (shown)
        shown->close();
    return true;
}

void PlayerTrialLayer::open(std::size_t line)
{
    // Stored before the stages are made, since they get the same `visit`, and showAnew() finds the
    // open line by it.
    visit.set("line", line);
    choice.setVisible(false);
    const auto shown
        = std::make_shared<TrialStagesLayer>(lines[line].line, visit, [this] { choice.setVisible(true); });
    add(shown);
    // add() makes this layer the owner. The weak pointer only tells whether the stages are still
    // there.
    stages = shown;
}
