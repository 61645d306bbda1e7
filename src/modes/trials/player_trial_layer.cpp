#include "modes/trials/player_trial_layer.h"

#include <array>
#include <optional>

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

// For the whole run, since a match lies between two visits.
struct State {
    std::array<int, lines.size()> chosenStages{1, 1}; // by line
    std::optional<std::size_t> lastLine;
};

State& state()
{
    static State state;
    return state;
}

Value entryOf(std::size_t line) // as the server has told it
{
    return Global_Config::getTableCell(
        SceneManager::getKeepData("WEMatchInfoRes"), "battle_type", lines[line].line.type);
}

}

PlayerTrialLayer::PlayerTrialLayer(bool goesOn)
    : BasicLayer("Game_PlayersTrial_Select.json")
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
    if (const auto last = state().lastLine; goesOn && last && entryOf(*last))
        open(*last);
}

void PlayerTrialLayer::initIndex()
{
    state().chosenStages.fill(1);
}

void PlayerTrialLayer::open(std::size_t line)
{
    state().lastLine = line;
    choice.setVisible(false);
    make<TrialStagesLayer>(lines[line].line, entryOf(line)["battle_cnt"].integer(),
        state().chosenStages[line], [this] { choice.setVisible(true); });
}
