/*
 * Fills a panel about one tactic: its texts, the user's progress, the tactics it is strong or weak
 * against, and its effect on each of the five positions. showUpgradeInfo() is the way in and hands
 * the tactic's table row on to the helpers, while level and training state come from the user's
 * records. The panel remembers no tactic, so it has to be called again whenever the tactic or its
 * progress changes.
 */
#include "skills/tactics/tactics_info_panel.h"

#include <array>
#include <string>

#include "core/text.h"
#include "engine/widgets/bars.h"
#include "foundation/data/global_data.h"
#include "foundation/data/tactic_rules.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/mylib.h"
#include "skills/tactics/tactics_records.h"

namespace {

constexpr int attack = 1;               // ATT_ID
constexpr Size descriptionBox{250, 80}; // points
// An effect of 200 percent fills the bar, so the usual 100 percent stands at its middle.
constexpr double barEnd = 200;          // percent of the usual effect

struct Position {
    std::string_view name, label, bar;
};
// The numbers in the bars' paths don't follow the order of positions: SG has _3 and PG has _2.
// Each path has to stay with its own position.
constexpr std::array<Position, 5> positions{{
    {"C", "Text_C", "9slice_Favor_Advanced_Background/ProgressBar_C"},
    {"PF", "Text_PF", "9slice_Favor_Advanced_Background_0/ProgressBar_PF"},
    {"SF", "Text_SF", "9slice_Favor_Advanced_Background_1/ProgressBar_SF"},
    {"SG", "Text_SG", "9slice_Favor_Advanced_Background_3/ProgressBar_SG"},
    {"PG", "Text_PG", "9slice_Favor_Advanced_Background_2/ProgressBar_PG"},
}};

}

TacticsInfoPanel::TacticsInfoPanel(const std::function<void()>& train)
    : BasicLayer("Tactics_Info.json")
{
    get<TextLabel>("Text_Desc").setBox(descriptionBox);
    get<Widget>("Button_Close").onTap([this] { setVisible(false); });
    // The callback gets no argument, so whoever supplies it must know which tactic is on show.
    get<Widget>("Button_Update").onTap(train);
    setVisible(false);
}

// Only fills the panel in. It starts hidden, and making it visible is left to the caller.
void TacticsInfoPanel::showUpgradeInfo(int tactic)
{
    const Value known = skills::tactic(tactic), row = global_data::all_tactics[tactic];
    get<Widget>("Text_Name").setText(row["tac_name"].text());
    get<Widget>("Text_Level").setText(known["level"].text());
    get<Widget>("Title_Type").setText(row["att"].text());
    get<Widget>("Text_Desc").setText(row["introduce"].text());
    get<Widget>("Title_propty_type")
        .setText(row["ATT_ID"].integer() == attack ? "进攻能力加成" : "防守能力加成");
    const auto& experience = get<Node>("Slice9_Tactic_Details_Experience_Background_Area");
    skills::showExperience(
        experience.get<Widget>("Label_exp"), experience.get<LoadingBar>("ProgressBar_119"), known);
    showTrainButton(tactic);
    showRivals(row);
    showPositions(row, known["level"].number());
}

// While another one trains, this one has to wait; at the highest level there is nothing more to learn.
void TacticsInfoPanel::showTrainButton(int tactic)
{
    const int training = skills::tacticInTraining();
    // A 0 means that nothing is training. If 7 is training, the button works on the panel of 7,
    // with the label for training in progress, but not on that of 9. If nothing is, it works for
    // any tactic below the highest level.
    const bool canBegin = training == 0 && !skills::isHighest(skills::tactic(tactic));
    get<Widget>("Label_train").setText(training == tactic ? "训练中" : "战术训练");
    setAvailable(get<Widget>("Button_Update"), canBegin || training == tactic);
}

void TacticsInfoPanel::showRivals(const Value& row)
{
    // The table holds a fraction: 0.1 becomes 10, so the tactics this one suppresses show 110% and
    // those that restrain it show 90%.
    const double advantage = global_data::initial["tacitic_restraint"]["value"].number() * 100;
    const auto& rivals = get<Node>("Title_3");
    const auto show = [&](std::string_view label, const Value& tactic) {
        rivals.get<Widget>(label).setText(global_data::all_tactics[tactic]["tac_name"].text());
    };
    show("Text_01_1", row["suppress_id1"]);
    show("Text_02_1", row["suppress_id2"]);
    show("Text_05_1", row["restrained_id1"]);
    show("Text_06_1", row["restrained_id2"]);
    for (const std::string_view countered : {"Text_01_3", "Text_02_3"})
        rivals.get<Widget>(countered).setText(text::format("%d%%", {100 + advantage}));
    for (const std::string_view countering : {"Text_05_3", "Text_06_3"})
        rivals.get<Widget>(countering).setText(text::format("%d%%", {100 - advantage}));

    const std::vector<Value> neutral = tactic_rules::neutral(row);
    // The size is checked before each access, as front() and [1] are undefined on a list that is
    // too short. A missing neutral tactic is looked up with an empty value instead.
    show("Text_03_1", neutral.empty() ? Value() : neutral.front()["ID"]);
    show("Text_04_1", neutral.size() < 2 ? Value() : neutral[1]["ID"]);
}

void TacticsInfoPanel::showPositions(const Value& row, double level)
{
    for (const Position& position : positions) {
        // The rule gives a factor: 1.2 becomes 120%, in green, with the bar at 60. A factor of 0.9
        // gives 90%, in red, with the bar at 45. Exactly 100% counts as green.
        const double effect = tactic_rules::effect(row, position.name, level) * 100;
        auto& label = get<TextLabel>(position.label);
        label.setText(text::number(effect) + "%");
        label.setColour(effect < 100 ? mylib::redColor : mylib::greenColor);
        get<LoadingBar>(position.bar).setPercent(effect / barEnd * 100);
    }
}
