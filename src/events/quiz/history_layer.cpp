/*
 * Builds a popup with the user's bets on one quiz, from the NewQuizInfoRes reply kept by
 * SceneManager; it sends no request of its own. The constructor looks the quiz up, fills the
 * summary panel, then clones a row panel for each bet and adds up what showBet returns. That sum
 * is shown once the quiz is decided; until then the rows tell what each bet could bring. A quiz
 * without bets gets a single row that says so.
 */
#include "events/quiz/history_layer.h"

#include "core/clock.h"
#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/scroll_view.h"
#include "events/lines.h"
#include "events/quiz/quiz.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/heights.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/lists.h"
#include "foundation/user/user_data.h"

namespace {

std::string timeOf(const Value& bet)
{
    // The device's time zone decides the hour shown. Padding turns month 3 into 03 and leaves a
    // four-digit year whole.
    const clocks::Date date = clocks::date(std::int64_t(bet["bet_time"].number()), clocks::Zone::device);
    return text::format("%02d.%02d.%02d %02d:%02d:%02d",
        {date.year, date.month, date.day, date.hour, date.minute, date.second});
}

void centreUnder(const Node& above, Node& below)
{
    // Allows for the anchor: with anchor 0 and a width of 100, x is the upper node's centre less
    // 50; with anchor 0.5 it is the centre itself. The height stays as it was.
    below.setPosition(
        above.box().centre().x + (below.anchor().x - 0.5) * below.size().width, below.position().y);
}

}

void showQuizHistory(const Value& quizId)
{
    SceneManager::openLayer([quizId] { return std::make_shared<QuizHistoryLayer>(quizId); }, heights::popup);
}

// The class must declare quiz before ended, since ended is worked out from it. Before :: the name
// quiz still means the namespace, although a member has the same name.
QuizHistoryLayer::QuizHistoryLayer(const Value& quizId)
    : BasicLayer("PVP_Qualifying_Rule_For_Quiz_History_01_BG.json")
    , quiz(Global_Config::getTableCell(
          SceneManager::getKeepData("NewQuizInfoRes")["quiz_list"], "quiz_id", quizId))
    , ended(quiz::isDecided(quiz))
{
    get<Widget>("Button_Close_0").onTap([this] { removeSelf(); });
    const auto content = layouts::get("PVP_Qualifying_Rule_For_Quiz_History_01.json");
    const auto& summary = content->get<Widget>("Panel_125");
    // A pattern that is cloned and never added itself. The reference is good while content lives,
    // which is until the constructor ends.
    const auto& oneBet = content->get<Widget>("Panel_126");
    auto& list = get<ScrollView>("ScrollView_0");
    for (const std::string_view part : {"Panel_124", "Panel_125"})
        list.add(content->get<Widget>(part).shared_from_this());
    showQuiz(summary);

    const Value bets = mylib::sorted(quiz["bet_list"],
        [](const Value& a, const Value& b) { return a["bet_time"].number() < b["bet_time"].number(); });
    double total = 0;
    // Bets count from 1, both for at() and for the round the user reads, so his earliest bet is
    // round 1.
    for (std::size_t n = 1; n <= bets.size(); ++n) {
        const auto row = oneBet.clone();
        total += showBet(*row, n, bets.at(n));
        list.add(row);
    }
    if (bets.empty()) {
        const auto row = oneBet.clone();
        showNone(*row);
        list.add(row);
    }
    // The sum is added up in any case, but an undecided quiz or one without bets doesn't show it.
    // Bets that brought 93 and 0 read as 93.
    summary.get<Widget>("Income").setVisible(ended && !bets.empty());
    summary.get<Widget>("Team_01_1").setVisible(ended && !bets.empty());
    summary.get<Widget>("Team_01_1").setText(quiz::points(total));
    list.lineUp();
}

void QuizHistoryLayer::showQuiz(const Widget& summary) const
{
    auto& title = summary.get<Widget>("Quiz_Type");
    auto& state = summary.get<Widget>("Team_01");
    title.setText(quiz::title(quiz));
    const std::string standing = quiz::standing(quiz, cUserData::serverNow());
    // An empty standing means that the start still lies ahead.
    state.setText(standing.empty() ? "尚未开始" : standing);
    if (!quiz::isMatch(quiz)) {
        summary.get<Widget>("Game_Opp").setVisible(false);
        centreUnder(title, state);
    }
}

double QuizHistoryLayer::showBet(const Widget& row, std::size_t round, const Value& bet) const
{
    const auto label = [&row](std::string_view name) -> Widget& { return row.get<Widget>(name); };
    label("Quiz_Type").setText(text::format("第%d轮竞猜:", {round}));
    label("Quiz_Type_Text").setText(timeOf(bet));
    label("Team_01").setText(quiz::typeName(quiz, bet["quiz_type"]));
    label("Game_Opp_1").setText(text::number(quiz::shownTickets(quiz, bet["bet_count"])));
    label("Game_Opp_3").setText(quiz::choice(bet["rule_desc"], bet["odds"]));
    follow(label("Game_Opp_0"), label("Game_Opp_1"));
    follow(label("Game_Opp_1"), label("Game_Opp_2"));
    follow(label("Game_Opp_2"), label("Game_Opp_3"));

    // Sides and results use the same numbers, 1 for left and 2 for right, so they compare
    // directly.
    const bool hasWon = quiz::isDecided(quiz) && bet["side"] == quiz["result"];
    // While the quiz is open a bet shows its full possible income; afterwards a lost one counts 0.
    const double income = hasWon || !ended ? quiz::betIncome(quiz, bet) : 0;
    if (ended) {
        label("Income_2").setText("竞猜收益:");
        label("Quiz_Type_End1").setVisible(hasWon);
        label("Quiz_Type_End2").setVisible(!hasWon);
    }
    label("Team_01_1").setText(quiz::points(income));
    follow(label("Income_2"), label("Team_01_1"));
    return income;
}

void QuizHistoryLayer::showNone(const Widget& row)
{
    // Uses find instead of get, so a name that the row lacks is passed over.
    for (const std::string_view name : {"Quiz_Type", "Quiz_Type_Text", "Team_01", "Game_Opp", "Game_Opp_0",
             "Game_Opp_1", "Game_Opp_2", "Game_Opp_3", "Income", "Team_01_1", "Income_2"})
        if (auto* const part = row.find<Widget>(name))
            part->setVisible(false);
    row.get<Widget>("Quiz_Type_None").setVisible(true);
}
