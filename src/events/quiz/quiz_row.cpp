/*
 * Shows one quiz of the list with both sides, their odds and the user's stakes, and handles bets
 * on it. A tap leads to the history once no more stakes are taken, otherwise to the bet popup,
 * after a request for the latest odds. The popup gets the row itself, whose stake method sends the
 * bet. Server replies pass through update, which renews the row's record and the one in the kept
 * NewQuizInfoRes list, where the history popup looks its quiz up.
 */
#include "events/quiz/quiz_row.h"

#include <algorithm>
#include <utility>

#include "core/clock.h"
#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/image.h"
#include "engine/widgets/text_label.h"
#include "events/quiz/bet_layer.h"
#include "events/quiz/history_layer.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/lists.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/events.h"

namespace {

using quiz::Side;

constexpr int noClub = 31; // its logo stands for all that are no clubs

Value info()
{
    return SceneManager::getKeepData("NewQuizInfoRes");
}

Widget& addLayout(Node& row)
{
    const auto layout = layouts::get("Activitie_Quiz_ScrollView.json");
    layout->setAnchor({0, 0});
    layout->setPosition(0, 0);
    row.setSize(layout->size());
    row.add(layout);
    // The layout is now a child of the row, so the reference can outlast the local pointer.
    return *layout;
}

std::string startOf(const Value& quiz, double now)
{
    const double start = quiz["start_time"].number();
    const clocks::Date day = clocks::date(std::int64_t(start), clocks::Zone::device);
    const bool isMatch = quiz::isMatch(quiz);
    // A start today is given as a time, one on another day as a date. Both are in the device's
    // zone.
    if (Global_Config::dayOf(start) == Global_Config::dayOf(now))
        return text::format(isMatch ? "%02d时%02d分 开赛" : "%02d时%02d分 开始", {day.hour, day.minute});
    return text::format(isMatch ? "比赛开始:%d/%d/%d" : "开始时间:%d/%d/%d", {day.year, day.month, day.day});
}

}

// Fields are initialised in the order of the class: the stakes need known, and left and right look
// up their widgets in row, so the layout has to be in place before them.
QuizRow::QuizRow(Value shownQuiz, std::shared_ptr<QuizTickets> userTickets)
    : known(std::move(shownQuiz))
    , own(std::move(userTickets))
    , row(addLayout(*this))
    , left{Side::left, quiz::stakes(known, Side::left), row.get<Widget>("Button_01"),
          row.get<Widget>("Label_2"), row.get<Widget>("Label_Income01")}
    , right{Side::right, quiz::stakes(known, Side::right), row.get<Widget>("Button_02"),
          row.get<Widget>("Label_02"), row.get<Widget>("Label_Income02")}
{
    showSide(Side::left, "Label_Team_01", "JRV_Battle_LOGO_01");
    showSide(Side::right, "Label_Team_02", "JRV_Battle_LOGO_02");
    updateQuizUI();
    showStart();
    for (const Half* const half : {&left, &right}) {
        showStakes(*half);
        // The side is copied into the handler, so a tap knows its half after the loop is over.
        half->button.onTap([this, side = half->side] { press(side); });
    }
    nameButtons();
}

int QuizRow::placed() const
{
    // Adds the tickets as they are shown, in which each ticket read from an old quiz counts five
    // times.
    return int(left.stakes.tickets + right.stakes.tickets);
}

// --- what it shows

void QuizRow::showSide(Side side, std::string_view team, std::string_view logo)
{
    const std::string_view place = side == Side::left ? "(客)" : "(主)";
    row.get<Widget>(team).setText(quiz::name(known, side) + std::string(quiz::isMatch(known) ? place : ""));
    // Id 30 keeps its own logo, while 31, 40 and higher share that of 31.
    const int club = std::min(quiz::of(known, side, "id").integer(), noClub);
    row.get<Image>(logo).setPicture(cUserData::clubLogo(club, true), From::file);
}

// What changes while it takes stakes.
void QuizRow::updateQuizUI()
{
    const auto offer = [this](Side side) {
        return text::format("%s:(收益率:%.2f)",
            {quiz::of(known, side, "desc").text(), quiz::of(known, side, "odds").number() / 10000});
    };
    row.get<Widget>("Label_Prob_01").setText(offer(Side::left));
    row.get<Widget>("Label_Prob_02").setText(offer(Side::right));
    row.get<Widget>("Label_Time").setText(known["context"].text());
}

void QuizRow::showStart()
{
    const double now = cUserData::serverNow();
    const std::string standing = quiz::standing(known, now);
    auto& label = row.get<TextLabel>("Label_Time_0");
    label.setText(standing.empty() ? startOf(known, now) : standing);
    if (quiz::isDecided(known))
        label.setColour(mylib::redColor);
}

void QuizRow::showStakes(const Half& half)
{
    // Once either side has won, the income is called earned instead of expected; stakes has
    // already set it to 0 for the loser.
    const bool isOver = quiz::hasWon(known, Side::left) || quiz::hasWon(known, Side::right);
    half.total.setText(text::number(half.stakes.tickets));
    half.income.setText((isOver ? "获得收益:" : "预期收益:") + quiz::points(half.stakes.income));
}

void QuizRow::nameButtons()
{
    const bool takesStakes = !quiz::isDecided(known) && known["can_confirm"];
    // Without a stake the text from the layout stands. After the first one the buttons offer to
    // add more, and they offer a look at the bets when the quiz takes none.
    if (takesStakes && placed() == 0)
        return; // they are called as in the layout
    for (const Half* const half : {&left, &right})
        half->button.get<Widget>("Button_Text").setText(takesStakes ? "追 加" : "查 看");
}

// --- what the user does with it

void QuizRow::press(Side side)
{
    if (quiz::isDecided(known) || !known["can_confirm"])
        showQuizHistory(known["quiz_id"]);
    else
        showTipsQuiz(side);
}

void QuizRow::showTipsQuiz(Side side)
{
    // Comes first, so that the popup opens with the latest odds. If the request fails it opens
    // with those already known.
    getTheLatestQuiz();
    // The popup receives shared ownership of the row. This works only for a row that is itself
    // held by a shared_ptr.
    const auto self = std::static_pointer_cast<QuizRow>(shared_from_this());
    SceneManager::addLayer(std::make_shared<QuizBetLayer>(self, side), heights::popup);
}

void QuizRow::getTheLatestQuiz()
{
    if (Actions::NewQuizOddsReq(known["quiz_id"]))
        update(SceneManager::getKeepData("NewQuizOddsRes")["quiz_info"]);
}

void QuizRow::update(const Value& latest)
{
    // An empty record leaves the row and the kept list as they were.
    if (!latest)
        return;
    known = latest;
    const Value all = info()["quiz_list"];
    // Places count from 1, and 0 means that the quiz isn't in the list.
    if (const std::size_t place = lists::placeOf(all, "quiz_id", known["quiz_id"]))
        all.setAt(place, known);
    updateQuizUI();
}

void QuizRow::stake(Side side, int count)
{
    const bool isLeft = side == Side::left;
    // The request carries a count for each side, with 0 for the one not meant: 3 on the right goes
    // out as 0 and 3. If it fails, nothing here changes.
    if (!Actions::NewQuizConfirmReq(known["quiz_id"], isLeft ? count : 0, isLeft ? 0 : count))
        return;
    const Value reply = SceneManager::getKeepData("NewQuizConfirmRes");
    // Written to the shared tickets for the other rows, and to the kept reply for a page that is
    // built from it later.
    own->held = reply["ticket_count"].integer();
    info().set("ticket_count", own->held);
    // Has to precede the income below, which reads the odds from known. The new stake is then
    // added to the totals without reading the confirmed list again.
    update(reply["quiz_info"]);
    Half& half = isLeft ? left : right;
    half.stakes.tickets += count;
    half.stakes.income += quiz::payout(count, quiz::of(known, side, "odds"));
    showStakes(half);
    nameButtons();
}
