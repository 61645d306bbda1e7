/*
 * Compares two tactics of the current half and shows the result, all in the constructor.
 * tacticOf() reads what a team has chosen from the match's report, restraint() makes one verdict
 * of the pair, and showEffects() draws what each does for the positions. Nothing reckoned here
 * goes back to the match.
 */
#include "match_screens/controls/sub_tactics_layer.h"

#include <array>
#include <string>

#include "core/text.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/image.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/data/tactic_rules.h"
#include "foundation/icons/icon_manager.h"
#include "tutorial/guide_manager.h"

namespace {

constexpr Colour favoured{0, 255, 0}, even{255, 255, 255};
constexpr Colour restrained{255, 40, 40}, weakened{255, 0, 0};

constexpr double leastShown = 50, mostShown = 200; // percent, at the ends of a bar

struct Position {
    std::string_view name, row;
};
constexpr std::array<Position, 5> positions{{{"PG", "Position_01"}, {"SG", "Position_02"},
    {"SF", "Position_03"}, {"PF", "Position_04"}, {"C", "Position_05"}}};

struct Tactic {
    int id = 0;
    double level = 0;
    Value row;
};

Tactic tacticOf(const court::Match& match, int team, bool attack)
{
    // Quarters 1 and 2 read entry 1, and whatever comes later, a fifth quarter included, reads
    // entry 2.
    const std::size_t half = match.match_quarter <= 2 ? 1 : 2;
    const Value chosen = match.report().tactics.at(std::size_t(team)).at(half);
    // In such an entry, fields 1 and 2 are the attack's id and level, and fields 3 and 4 the
    // defence's.
    const int id = chosen.at(attack ? 1 : 3).integer();
    return {id, chosen.at(attack ? 2 : 4).number(), global_data::all_tactics[id]};
}

std::string percentText(double percent)
{
    return text::number(percent) + "%";
}

void say(const Widget& place, std::string_view label, std::string_view text, Colour colour)
{
    auto& said = place.get<TextLabel>(label);
    said.setText(text);
    said.setColour(colour);
}

void showTactic(const Widget& panel, const Tactic& tactic)
{
    IconManager::show(panel.get<Image>("Image_41"), IconManager::tactic(tactic.id));
    panel.get<Widget>("Label_userlevel_01").setText(text::number(tactic.level));
    panel.get<Widget>("My_Tactics_Name").setText(tactic.row["tac_name"].text());
}

// 1: the first restrains the other; -1: the other way round.
int restraint(const Tactic& tactic, const Tactic& other)
{
    // Only the first tactic's row is asked; what the other's row lists plays no part. The
    // restrained columns are looked at first, so an id that stood in both kinds would count as -1.
    // An id in neither gives 0.
    const auto lists = [&](std::string_view column) { return tactic.row[column].integer() == other.id; };
    if (lists("restrained_id1") || lists("restrained_id2"))
        return -1;
    return lists("suppress_id1") || lists("suppress_id2") ? 1 : 0;
}

void showVerdict(const Widget& panel, int verdict)
{
    // If the value were 0.1, the shift would be 10: the favoured side reads 110%, the other 90%,
    // and an even match-up 100% on both.
    const double shift = 100 * global_data::initial["tacitic_restraint"]["value"].number();
    const Colour colour = verdict > 0 ? favoured : verdict < 0 ? restrained : even;
    const auto& place = panel.get<Widget>("Tactics_Dec");
    say(place, "Label01", verdict > 0 ? "优势" : verdict < 0 ? "劣势" : "均衡", colour);
    say(place, "Label02", percentText(100 + verdict * shift), colour);
}

// This is for the eye: the simulation reckons otherwise (match/simulation/tactics.h).
void showEffects(const Widget& values, const Tactic& tactic, std::string_view side)
{
    for (const Position& position : positions) {
        const auto& row = values.get<Widget>(position.row);
        const double percent = 100 * tactic_rules::effect(tactic.row, position.name, tactic.level);
        const std::string text = percentText(percent);
        // The colour goes by the text, not the number: whatever is written as "100%" stays white,
        // even if the multiplication left a tiny remainder.
        say(row, text::format("Value_Per_%s", {side}), text,
            text == "100%"      ? even
                : percent > 100 ? favoured
                                : weakened);
        // The bar begins at 50% and is full at 200%. An effect of 125% fills (125 - 50) * 100 /
        // 150 = 50 percent of it, and an unchanged 100% about a third.
        row.get<LoadingBar>(text::format("Value_Background_%s/Value_Advanced", {side}))
            .setPercent((percent - leastShown) * 100 / (mostShown - leastShown));
    }
}

}

SubTacticsLayer::SubTacticsLayer(court::Match& ownMatch, int icon)
    : PausingLayer(ownMatch, "Battle_JRV_Tactics_Dec.json")
{
    const bool attacks = icon == 0;
    const Tactic own = tacticOf(match, 0, attacks), other = tacticOf(match, 1, !attacks);
    const auto &ownPanel = get<Widget>("Panel_My"), &otherPanel = get<Widget>("Panel_En");
    // "Panel_My" belongs to team 0 and "Panel_En" to team 1, even when the user's team is 1. So
    // the titles compare with userTeam to say whose tactic is whose.
    const auto title = [this](int team, bool attack) {
        return text::format(
            "%s%s", {team == match.userTeam ? "本方" : "对方", attack ? "进攻战术" : "防守战术"});
    };
    ownPanel.get<Widget>("My_Tactics_Title").setText(title(0, attacks));
    otherPanel.get<Widget>("My_Tactics_Title").setText(title(1, !attacks));
    showTactic(ownPanel, own);
    showTactic(otherPanel, other);
    // Both panels share one verdict, with the sign turned for the second, so they can't contradict
    // each other.
    const int verdict = restraint(own, other);
    showVerdict(ownPanel, verdict);
    showVerdict(otherPanel, -verdict);
    const auto& values = get<Widget>("Panel_Value");
    showEffects(values, own, "My");
    showEffects(values, other, "En");
    get<Widget>("Close").onTap([this] { close({5, 7, "sceneGame.tacticsButton2"}); });
}

void SubTacticsLayer::onEnter()
{
    PausingLayer::onEnter();
    const int step = GuideManager::state().guideStep;
    // These steps pair with the 5 and 7 given to close(): 4 and 5 for one panel's opening and
    // closing, 6 and 7 for the other's. Whoever renumbers the tutorial must change both places.
    if (isTaught && (step == 4 || step == 6)) // his own, then the opponent's
        GuideManager::guideScript();
}
