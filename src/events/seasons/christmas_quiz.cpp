/*
 * Runs the Christmas quiz: a page of matches to bet on, a popup that confirms a bet and one that
 * claims rewards. The page draws itself from the kept XmasQuizInfoRes reply, and show can be
 * called again whenever that reply is renewed. A bet goes from offerBet, which prepares its
 * record, through askForBet and the confirmation to the server, and the answer sets the ticket
 * count. Rewards are counted per match guessed right, and after a claim the page is drawn anew.
 */
#include "events/seasons/christmas_quiz.h"

#include <algorithm>
#include <functional>
#include <string>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "events/claims.h"
#include "events/seasons/rewards.h"
#include "events/seasons/sheet_layer.h"
#include "foundation/data/event_ids.h"
#include "foundation/data/global_data.h"
#include "foundation/data/table_cells.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/lists.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/events.h"
#include "protocol/actions/user.h"

namespace {

constexpr double rowGap = 6;
constexpr int leftWon = 1, rightWon = 2; // results
constexpr Vec2 markInset{34, 26};        // of a mark's middle from the match's upper corner

constexpr std::string_view introduction
    = "下注时间：每天19:00起每半小时一场，开赛前可下注\n竞猜范围：当天的各场联赛\n领奖"
      "时间：每场比赛结束之后，点击“竞猜奖励”领取";
constexpr std::string_view rules = "竞猜规则说明：\n"
                                   "1、每支持一支球队，消耗1张竞猜券。\n"
                                   "2、下注之后，不能更改。\n"
                                   "3、同一场比赛的两支球队都可以支持，但每支球队只能支持一次。\n"
                                   "4、点击“免费领取”可获得竞猜券，点击“获得更多”可前往获取更多竞猜券。";

Value info()
{
    return SceneManager::getKeepData("XmasQuizInfoRes");
}

bool isRight(const Value& quiz)
{
    // left and right are 1 where the user has bet. He may back both sides, and the match then
    // still counts as one right guess. Without a result nothing counts.
    const int result = quiz["result"].integer();
    return (result == leftWon && quiz["left"] == Value(1))
        || (result == rightWon && quiz["right"] == Value(1));
}

// A bet names the quiz and one side of it.
bool isPlaced(const Value& bet)
{
    const Value quiz = Global_Config::getTableCell(info()["user_quiz_list"], "quiz_id", bet["quiz_id"]);
    // Relies on the bet having a field for its own side alone: if "left" were always present, a
    // bet on the right would be looked up on the wrong side.
    return quiz[bet.has("left") ? "left" : "right"] == Value(1);
}

void markAsBacked(Widget& button)
{
    setAvailable(button, false);
    button.get<Widget>("Bet_Text").setText("已下注");
}

// Who has won, in the upper corners.
void markWinner(Node& match, const Value& result)
{
    // Any result other than 1 or 2 leaves the match without marks.
    if (result != Value(leftWon) && result != Value(rightWon))
        return;
    constexpr std::string_view won = "Icon-XMAS-Guess-Victory-ip.png", lost = "Icon-XMAS-Guess-Lose-ip.png";
    const bool left = result == Value(leftWon);
    // Heights count from the bottom: in a match 100 high and 400 wide, the marks sit at height 74,
    // at 34 and 366 across.
    const double top = match.size().height - markInset.y;
    match.make<Image>(left ? won : lost).setPosition(markInset.x, top);
    match.make<Image>(left ? lost : won).setPosition(match.size().width - markInset.x, top);
}

// Asks once more before a ticket is spent.
class BetLayer : public BasicLayer {
public:
    // The bet function tells whether it went through. If it didn't, the popup stays open, so the
    // user can try again or cancel.
    BetLayer(const Value& club, const std::function<bool()>& bet)
        : BasicLayer("Confirm_Bet.json")
    {
        get<Widget>("Label_Text")
            .setText(text::format("您正在押注【%s】队,将消耗1个竞猜券,竞猜结果将不能改变。", {club["CLUB"]}));
        get<Widget>("Button_OK").onTap([this, bet] {
            if (bet())
                removeSelf();
        });
        for (const std::string_view way : {"Button_Cancel", "Button_close"})
            get<Widget>(way).onTap([this] { removeSelf(); });
    }
};

// What is given for each further right bet, and the button that claims it.
class RewardsLayer : public BasicLayer {
public:
    explicit RewardsLayer(ChristmasQuizPage& shownIn)
        : BasicLayer("Activitie_Quizzes_Reward.json")
        , page(shownIn)
    {
        const Value quizzes = info()["user_quiz_list"];
        // Counts matches, not tickets: two correct matches and one lost read as 2.
        const auto rightBets = std::count_if(quizzes.begin(), quizzes.end(), isRight);
        get<Widget>("Button_close").onTap([this] { removeSelf(); });
        auto& button = get<Widget>("Image_Chat_Bubble/get_Button");
        button.onTap([this] { claim(); });
        const bool isAnyOver = std::any_of(
            quizzes.begin(), quizzes.end(), [](const Value& quiz) { return quiz["result"].integer() != 0; });
        // The button also works when matches are over and no guess was right; its label then
        // points to the next round. While there is no result at all it stays off.
        setAvailable(button, isAnyOver || rightBets > 0);
        button.get<Widget>("Label_3").setText(rightBets > 0 ? text::format("%d场奖励", {double(rightBets)})
                : isAnyOver                                 ? "下周竞猜"
                                                            : "等待结果");
        showTable();
    }

private:
    void showTable()
    {
        auto& list = get<ScrollView>("ScrollView");
        for (const auto& [id, row] : global_data::inOrder(global_data::operations_quiz)) {
            const auto unit = layouts::get("Activitie_Quizzes_Reward_Unit.json");
            // Taken before the unit is added, so the first row gets picture 1, the second picture
            // 2.
            const std::size_t place = list.children().size() + 1;
            unit->get<Image>("Image_Number")
                .setPicture("ArtText-XMAS-Guess-Session-Number-" + std::to_string(place) + "-ip.png");
            showRewards(*unit, row);
            list.add(unit);
        }
        list.lineUp(rowGap);
    }

    static void showRewards(const Widget& unit, const Value& row)
    {
        const auto slot = [&unit](std::size_t n) -> Widget& {
            return unit.get<Widget>("Background_Icon_" + std::to_string(n));
        };
        seasons::showCurrency(slot(1), Actions::CURRENCY_ID::gift_gem, "Icon-Recharge-Diamond-7-ip.png");
        slot(1).get<Widget>("Label").setText("x" + row["diamond"].text());
        // Two parallel lists: the first id goes with the first count, the second with the second.
        // Slot 1 is taken by the diamonds, so they land in slots 2 and 3.
        const Value ids = global_data::cells(row["item"]), counts = global_data::cells(row["num"]);
        for (std::size_t n = 1; n <= 2; ++n) {
            claims::showReward(slot(n + 1), ids.at(n));
            slot(n + 1).get<Widget>("Label").setText("x" + counts.at(n).text());
        }
    }

    void claim()
    {
        if (!Actions::GetXmasQuizAwardReq())
            return;
        // Taken before the next request, so the rewards at hand belong to this claim.
        const Value items = SceneManager::getKeepData("GetXmasQuizAwardRes");
        // The quiz list is asked for again, and the page is redrawn only if that works, because
        // show reads the kept reply.
        if (Actions::XmasQuizInfoReq())
            page.show();
        // A claim can succeed with nothing to hand out, in which case there is no reward to show
        // and no currency to refresh.
        if (!items.empty()) {
            tips_layer::createGetCodeTips(items);
            Actions::currencyReq();
        }
        // Comes last, as nothing in this popup should be touched after it has been taken away.
        removeSelf();
    }

    ChristmasQuizPage& page;
};

}

ChristmasQuizPage::ChristmasQuizPage(ChristmasLayer& shownIn)
    : EventPage("chr_Activitie_Quizzes.json")
    , window(shownIn)
{
    get<Widget>("Quizzes_Info_Text").setText(introduction);
    get<Widget>("Button_Blue_Normal_Free").onTap([this] { takeFreeTicket(); });
    auto& more = get<Widget>("Button_Blue_Normal_Gain");
    more.onTap([this] { window.jumpTo(event_ids::rebate); });
    // The way to more tickets leads to the recharge tab, so it is offered only while that event is
    // open.
    setAvailable(more, window.isOpen(event_ids::rebate));
    get<Widget>("Button_Blue_Normal_Awards").onTap([this] {
        // The popup is made when the button is pressed, so it counts the right guesses from the
        // reply as it is at that moment.
        window.openPopup([this] { return std::make_shared<RewardsLayer>(*this); });
    });
    get<Widget>("Button_Blue_Normal_Rules").onTap([this] {
        window.openPopup([] { return std::make_shared<SheetLayer>("Guess_Reward.json", "bg/Label", rules); });
    });
    show();
}

void ChristmasQuizPage::show()
{
    get<Widget>("num").setText("剩余竞猜券：" + text::number(ChristmasLayer::tickets()));
    setAvailable(get<Widget>("Button_Blue_Normal_Free"), info()["can_get_ticket"].truth());
    auto& list = get<ScrollView>("ScrollView_Quizzes");
    // Without this a second call would list the matches twice.
    list.removeChildren();
    for (const Value& quiz : info()["user_quiz_list"])
        addMatch(quiz);
    list.lineUp(rowGap);
    list.jumpTo({.y = 0});
}

void ChristmasQuizPage::addMatch(const Value& quiz)
{
    const auto row = layouts::get("chr_Activitie_Quizzes_Unit.json");
    // Ties the names of the record's fields to the numbers in the layout's names, so one loop body
    // fills both halves: left is 1, right is 2.
    for (const auto& [side, n] : {std::pair("left", "1"), std::pair("right", "2")}) {
        const Value club = global_data::all_club_data[quiz[std::string(side) + "_id"]];
        row->get<Image>(std::string("JRV_LOGO_") + n).setPicture(cUserData::clubLogo(club["Icon_id"]));
        row->get<Widget>("Slice9_Players_Name_Background_0" + std::string(n) + "/Team_Name")
            .setText(club["CLUB"].text());
        offerBet(row->get<Widget>("Button_Stage_Normal_0" + std::string(n)), quiz, side);
    }
    markWinner(row->get<Widget>("XMAS_Activity_Match_Guess_Team_Background"), quiz["result"]);
    get<ScrollView>("ScrollView_Quizzes").add(row);
}

// The fields of the other side stay away.
void ChristmasQuizPage::offerBet(Widget& button, const Value& quiz, std::string_view side)
{
    const std::string clubField = std::string(side) + "_id";
    // For the left side this becomes quiz_id, left = 1 and left_id; no field of the right side is
    // set, and isPlaced depends on that.
    const Value bet{{"quiz_id", quiz["quiz_id"]}};
    bet.set(side, 1);
    bet.set(clubField, quiz[clubField]);
    // The bet and the club are copied into the handler, since the locals are gone by the time of a
    // tap.
    button.onTap([this, &button, bet, club = quiz[clubField]] { askForBet(button, bet, club); });
    if (quiz[side] == Value(1))
        markAsBacked(button);
}

void ChristmasQuizPage::askForBet(Widget& button, const Value& bet, const Value& club)
{
    // Checked against the count the window knows, before any popup opens.
    if (ChristmasLayer::tickets() <= 0)
        return tips_layer::createFadeTips("竞猜券不足");
    const auto place = [this, &button, bet] {
        // The request takes a list, here with a single bet. On failure the button and the count
        // stay as they are, and false keeps the confirmation open.
        if (!Actions::ConfirmQuizReq(Value::list({bet})))
            return false;
        markAsBacked(button);
        // The reply is itself the number of tickets left, so it replaces the count instead of
        // being subtracted from it.
        window.setTickets(SceneManager::getKeepData("ConfirmQuizRes").number());
        return true;
    };
    // The return type has to be spelled out, because the empty braces and the popup's pointer
    // don't give one common type. The check for an earlier bet runs when the popup is about to be
    // made.
    window.openPopup([place, bet, club]() -> std::shared_ptr<Node> {
        if (isPlaced(bet))
            return {}; // though its answer was lost
        return std::make_shared<BetLayer>(global_data::all_club_data[club], place);
    });
}

void ChristmasQuizPage::takeFreeTicket()
{
    if (!Actions::QuizGetFreeTicketReq())
        return;
    // Keeps the button off when show later reads the stored reply again.
    info().set("can_get_ticket", false);
    // The number of free tickets comes from the quiz_times setting: with 2 in hand and a setting
    // of 3 the count becomes 5.
    window.upTicket(global_data::initial["quiz_times"]["value"].number());
    setAvailable(get<Widget>("Button_Blue_Normal_Free"), false);
}
