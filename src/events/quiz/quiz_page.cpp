/*
 * Shows the quizzes as a list of rows, with buttons for the rules and the shop. The constructor
 * asks the server for them and fills the list from the kept reply when the request succeeds. Rows
 * are sorted before they are made, and they share one record of the user's tickets.
 */
#include "events/quiz/quiz_page.h"

#include "engine/widgets/scroll_view.h"
#include "events/activity/activitie_main_layer.h"
#include "events/quiz/quiz.h"
#include "events/quiz/quiz_row.h"
#include "foundation/popups/popups.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/mylib.h"
#include "protocol/actions/events.h"
#include "protocol/actions/user.h"
#include "protocol/mode_entries.h"

namespace {

constexpr double rowGap = 4;

double creationOf(const Value& quiz)
{
    const double time = quiz["create_time"].number();
    // A quiz without a creation time is ranked by its start instead.
    return time != 0 ? time : quiz["start_time"].number();
}

// Those that are still open come first, and the newest of each.
bool comesBefore(const Value& a, const Value& b)
{
    // When just one of the two is decided, a goes first if b is the decided one. Equal quizzes
    // give false both ways, as a sort needs.
    if (quiz::isDecided(a) != quiz::isDecided(b))
        return quiz::isDecided(b);
    return creationOf(a) > creationOf(b);
}

}

QuizPage::QuizPage(ActivitieMainLayer& shownIn)
    : ActivityPage(shownIn, "Activitie_Quiz.json")
{
    get<Widget>("Button_01").onTap([] { Global_Config::showRuleByContent(); });
    get<Widget>("Button_02").onTap([] { showQuizShop(); });
    if (Actions::NewQuizInfoReq())
        showQuizzes(SceneManager::getKeepData("NewQuizInfoRes"));
}

void QuizPage::showQuizzes(const Value& info)
{
    // Shared by pointer, so a stake in one row changes the number of tickets that the other rows
    // see.
    const auto tickets = std::make_shared<QuizTickets>(QuizTickets{.held = info["ticket_count"].integer(),
        .perQuiz = info["bet_limit"].integer(),
        .vipLevel = window.vipLevel});
    auto& list = get<ScrollView>("ScrollView");
    for (const Value& quiz : mylib::sorted(info["quiz_list"], comesBefore))
        list.make<QuizRow>(quiz, tickets);
    list.lineUp(rowGap);
    sayWhenEmpty(list, "现在没有可以竞猜的比赛");
}

void QuizPage::showQuizShop()
{
    sceneShop::tryEnterShop(
        Actions::CURRENCY_ID::quiz, sceneShop::SHOP_TYPE::quiz, SceneManager::removeCurLayer);
}
