#include "modes/trials/player_trial_layer.h"

#include <array>

#include "foundation/controls.h"
#include "foundation/kept.h"
#include "foundation/lists.h"
#include "foundation/scene_manager.h"
#include "foundation/ui_property.h"
#include "modes/trials/trial_stages_layer.h"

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

}

PlayerTrialLayer::PlayerTrialLayer(bool goesOn)
    : BasicLayer("Game_PlayersTrial_Select.json")
    , visit(SceneManager::lastVisit("PlayerTrialLayer"))
    , choice(get<Widget>("Game_PlayersTrial_Select"))
{
    cUIProperty::createUserPropertyOn(*this);
    for (std::size_t line = 0; line < lines.size(); ++line) {
        auto& button = get<Widget>(lines[line].button);
        const Value status = entryOf(line)["status"];
        setGrey(button, status == Value(0));
        button.onTap([this, line, isOpen = status == Value(1)] {
            if (isOpen)
                open(line);
        });
    }
    if (const auto last = std::size_t(visit["line"].integer()); goesOn && visit.has("line") && entryOf(last))
        open(last);
}

void PlayerTrialLayer::open(std::size_t line)
{
    visit.set("line", line);
    choice.setVisible(false);
    make<TrialStagesLayer>(lines[line].line, visit, [this] { choice.setVisible(true); });
}
