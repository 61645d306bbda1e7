#include "events/quiz/bet_layer.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "events/lines.h"
#include "events/quiz/history_layer.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "protocol/actions/events.h"
#include "protocol/actions/shops.h"

using quiz::Side;

// Each brings its own shadow, so that none stays behind when something else closes the dialog.
QuizDialog::QuizDialog(std::string_view layout, std::shared_ptr<QuizRow> shownRow, Side chosenSide)
    : BasicLayer(layout)
    , row(std::move(shownRow))
    , side(chosenSide)
    , texts(get<Widget>("Text"))
{
    const auto shadow = layouts::get("Global_Shadow_Layer.json");
    mylib::autoScaleWidget4DifferentResolution(*shadow);
    add(shadow, -1);
}

std::string QuizDialog::choice() const
{
    return quiz::choice(quiz::of(row->record(), side, "desc"), quiz::of(row->record(), side, "odds"));
}

std::string QuizDialog::income(int count) const
{
    return quiz::points(quiz::payout(count, quiz::of(row->record(), side, "odds")));
}

// --- how many

QuizBetLayer::QuizBetLayer(std::shared_ptr<QuizRow> shownRow, Side chosenSide)
    : QuizDialog("Activitie_Quiz_Tips1.json", std::move(shownRow), chosenSide)
    , remaining(std::max(0, row->tickets().perQuiz - row->placed()))
    , count(std::min(1, remaining))
    , box(makeBox())
{
    const Value& quiz = row->record();
    texts.get<Widget>("Title").setText(quiz::title(quiz));
    texts.get<Widget>("Title_07_1").setText(quiz::typeName(quiz, quiz["quiz_type"]));
    texts.get<Widget>("Title_06_1").setText(choice());
    texts.get<Widget>("Number_01").setText(std::to_string(row->placed()));
    texts.get<Widget>("Number_02").setText(text::format("VIP%d", {row->tickets().vipLevel}));
    texts.get<Widget>("Number_03").setText(std::to_string(remaining));
    showCount();

    box.onChange([this](const std::string& text) { typed(text); });
    get<Widget>("Button_Left").onTap([this] { setCount(count - 1); });
    get<Widget>("Button_Right").onTap([this] { setCount(count + 1); });
    get<Widget>("Button").onTap([this] { confirm(); });
    get<Widget>("Button_01").onTap([this] { showQuizHistory(row->record()["quiz_id"]); });
    get<Widget>("Button_close").onTap([] { SceneManager::removeCurLayer(); });
}

EditBox& QuizBetLayer::makeBox() const
{
    auto& ground = texts.get<Widget>("Slice9_Players_Avatar_Background");
    ground.get<Widget>("Times").setVisible(false);
    ground.get<Widget>("TextField_12").setVisible(false);
    const auto field = mylib::createEditBox(ground.size(), {0, ground.size().height / 2},
        {.fontSize = 22,
            .colour = {255, 255, 255},
            .placeholder = "请输入竞猜次数",
            .mode = InputMode::number});
    field->setName("EditBox_Count");
    ground.add(field);
    return *field;
}

// While the box is empty, the last number counts.
void QuizBetLayer::typed(const std::string& text)
{
    if (text.empty())
        return;
    const double number = Value(text).number(std::numeric_limits<double>::quiet_NaN());
    setCount(std::isnan(number) ? count : int(std::clamp(std::floor(number), 0.0, double(remaining))));
}

void QuizBetLayer::setCount(int wanted)
{
    count = std::clamp(wanted, std::min(1, remaining), remaining);
    box.setText(std::to_string(count));
    showCount();
}

void QuizBetLayer::showCount()
{
    const int held = row->tickets().held;
    texts.get<Widget>("Title_04").setText(std::to_string(held));
    texts.get<Widget>("Title_05").setText(income(count));
    get<Widget>("Button/Button_Text").setText(count > held ? "购买竞猜券" : "立即竞猜");
}

void QuizBetLayer::confirm()
{
    if (remaining == 0)
        mylib::showAlert("可竞猜次数不足");
    else if (count > row->tickets().held)
        goToDiamondShop();
    else
        showTipsQuizConfirm();
}

void QuizBetLayer::showTipsQuizConfirm()
{
    row->getTheLatestQuiz();
    SceneManager::addLayer(std::make_shared<QuizConfirmLayer>(row, side, count), heights::popup);
}

// It tells when it has closed after tickets were bought.
void QuizBetLayer::goToDiamondShop()
{
    if (!Actions::VipShopInfoReq() || !Actions::DiamondShopInfoReq())
        return;
    const auto tell = [dialog = weak_from_this()](const Value&) {
        if (const auto open = dialog.lock(); open && Actions::NewQuizInfoReq())
            static_cast<QuizBetLayer&>(*open).countTickets();
    };
    SceneManager::openLayer("vip_shop", true, tell, heights::popup);
}

void QuizBetLayer::countTickets()
{
    row->tickets().held = SceneManager::getKeepData("NewQuizInfoRes")["ticket_count"].integer();
    showCount();
}

void QuizBetLayer::updateUI(std::string_view event, const Value&)
{
    if (event == "toldAnew") // after a lost answer
        countTickets();
}

// --- whether he really wants to

QuizConfirmLayer::QuizConfirmLayer(std::shared_ptr<QuizRow> shownRow, Side chosenSide, int tickets)
    : QuizDialog("Activitie_Quiz_Tips2.json", std::move(shownRow), chosenSide)
{
    showBet(tickets);
    get<Widget>("Button").onTap([] { SceneManager::removeCurLayer(); });
    get<Widget>("Button_Sure").onTap([this, tickets] {
        SceneManager::removeCurLayer();
        row->stake(side, tickets);
    });
}

void QuizConfirmLayer::showBet(int tickets)
{
    const Value& quiz = row->record();
    if (quiz::isMatch(quiz))
        texts.get<Widget>("Text_Team_01")
            .setText(text::format("你在  %s  对阵  %s  的比赛中，竞猜%s",
                {quiz::name(quiz, Side::left), quiz::name(quiz, Side::right),
                    quiz::of(quiz, side, "desc").text()}));
    else {
        texts.get<Widget>("Text_Team_01").setText("你正在竞猜:");
        texts.get<Widget>("Text_04").setText("竞猜类型:");
    }
    texts.get<Widget>("Text_Team_01_0").setText(quiz::title(quiz));
    auto& number = texts.get<Widget>("Text_02_0");
    auto& unit = texts.get<Widget>("Text_02_1");
    auto& points = texts.get<Widget>("Text_02_2");
    number.setText(std::to_string(tickets));
    points.setText(income(tickets));
    follow(number, unit);
    follow(unit, points);
    texts.get<Widget>("Text_03_1").setText(choice());
    texts.get<Widget>("Text_04_1").setText(quiz::typeName(quiz, quiz["quiz_type"]));
}
