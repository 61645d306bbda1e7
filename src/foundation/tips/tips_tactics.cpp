// The card that explains a tactic: what it counters, what counters it, and how well each position plays it.
#include <array>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/stage/stage.h"
#include "engine/widgets/bars.h"
#include "foundation/data/global_data.h"
#include "foundation/data/tactic_rules.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_parts.h"
#include "foundation/user/kept.h"

namespace {

constexpr std::string_view layoutFile = "Tactics_Attack_Info.json";
constexpr int attack = 1, defence = 2;          // ATT_ID
constexpr double weakest = 50, strongest = 200; // percent, at the ends of the positions' bars
constexpr Colour better{0, 255, 0}, usual{255, 255, 255}, worse{255, 0, 0};

constexpr std::array positions{"PG", "SG", "SF", "PF", "C"}; // in the card's order

std::string percent(double share)
{
    return text::number(share * 100) + "%";
}

double levelOf(double tactic)
{
    if (!kept::tactics())
        SceneManager::sendMessage("tactics.TacticsInfoReq"); // without an answer it is the first level
    // A tactic without a level in the user's data counts as level 1, by the default given to
    // number.
    return kept::tactic(tactic)["level"].number(1);
}

// One of the two in a group; where there is none, its place stays empty.
void showOther(const Node& group, int place, const Value& tactic, std::string_view effect)
{
    // Place 2 looks for "Label02" in the layout.
    auto& line = group.get<Widget>(text::format("Label%02d", {place}));
    // Hidden, not removed; the texts below are set all the same.
    line.setVisible(bool(tactic));
    line.get<Widget>("Label_Name").setText(tactic["tac_name"].text());
    // An empty effect leaves the text that the layout has there, as for neutral tactics.
    if (!effect.empty())
        line.get<Widget>("Label_Value").setText(effect);
}

void showOthers(const Node& card, const Value& tactic)
{
    // With a value of 0.25 the tactics in the first group show 125% and those in the third 75%.
    const double advantage = global_data::initial["tacitic_restraint"]["value"].number();
    const auto other = [&](const char* column) { return global_data::all_tactics[tactic[column]]; };
    const std::vector<Value> neutral = tactic_rules::neutral(tactic);
    for (const int place : {1, 2}) {
        const bool first = place == 1;
        showOther(card.get<Node>("Tactics_PK1"), place, other(first ? "suppress_id1" : "suppress_id2"),
            percent(1 + advantage));
        // The list may hold fewer than two: with one entry, place 2 gets an empty value and
        // showOther hides its line. The size is cast so that the comparison stays signed.
        showOther(card.get<Node>("Tactics_PK2"), place,
            int(neutral.size()) < place ? Value() : neutral[std::size_t(place) - 1], "");
        showOther(card.get<Node>("Tactics_PK3"), place, other(first ? "restrained_id1" : "restrained_id2"),
            percent(1 - advantage));
    }
}

void showPositions(const Node& group, const Value& tactic, double level)
{
    for (std::size_t n = 0; n < positions.size(); ++n) {
        const double effect = tactic_rules::effect(tactic, positions[n], level);
        // The order of positions has to match the layout's numbering, as n + 1 picks the line: PG
        // goes to Position_01, C to Position_05.
        const auto& line = group.get<Widget>(text::format("Position_%02d", {n + 1}));
        auto& value = line.get<TextLabel>("Value_Per");
        value.setText(percent(effect));
        // Compared with 1, at which the position neither gains nor loses.
        value.setColour(effect > 1 ? better : effect < 1 ? worse : usual);
        // Maps 50% to 200% onto the bar's 0 to 100: an effect of 1.25 gives (125 - 50) * 100 / 150
        // = 50.
        line.get<LoadingBar>("Value_Advanced")
            .setPercent((effect * 100 - weakest) * 100 / (strongest - weakest));
    }
    group.get<Widget>("Tactics_Position_Dec")
        .setText(tactic["ATT_ID"].integer() == attack ? "进攻能力加成" : "防守能力加成");
}

// The layout has the colours of an attacking tactic: its own name in one, those of its rivals in another.
void swapColours(const Node& card)
{
    auto& title = card.get<TextLabel>("Tactics_Name");
    // Copied before the title changes. The rival's colour in turn has to be read before the loop,
    // which recolours that label too.
    const Colour own = title.style().colour;
    const auto& rival = card.get<Node>("Tactics_PK1").get<Node>("Label01").get<TextLabel>("Label_Name");
    title.setColour(rival.style().colour);
    for (const std::string_view group : {"Tactics_PK1", "Tactics_PK2", "Tactics_PK3"})
        for (const std::string_view line : {"Label01", "Label02"})
            card.get<Node>(group).get<Node>(line).get<TextLabel>("Label_Name").setColour(own);
}

}

void tips_layer::createTacticsTips(double id)
{
    static std::weak_ptr<Node> last; // lies open until it is touched, or another one takes its place
    // The pointer is weak, so a card that was tapped away is skipped, and one that went with its
    // scene isn't kept alive.
    if (const auto open = last.lock())
        open->removeSelf();

    const Value tactic = global_data::all_tactics[id];
    const double level = levelOf(id);
    const std::shared_ptr<Widget> card = layouts::get(layoutFile);

    card->get<Widget>("Tactics_Name").setText(tactic["tac_name"].text());
    card->get<Widget>("Label_userlevel_01").setText(text::number(level));
    card->get<Widget>("Tactics_Type_Value").setText(tactic["att"].text());
    auto& introduction = card->get<TextLabel>("Tactics_Type_Des");
    introduction.setFontSize(18);
    introduction.setBox({280, 120});
    introduction.setText(tactic["introduce"].text());
    showOthers(*card, tactic);
    showPositions(card->get<Node>("Tactics_Position"), tactic, level);
    if (tactic["ATT_ID"].integer() == defence)
        swapColours(*card);

    // A plain pointer, because the handler belongs to the card: a shared one would make the card
    // keep itself alive.
    card->onTap([shown = card.get()] { shown->removeSelf(); });
    mylib::setUI2Center(*card);
    stage::runningScene()->add(card, 0);
    last = card;
}
