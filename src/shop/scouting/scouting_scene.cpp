#include "shop/scouting/scouting_scene.h"

#include <algorithm>
#include <string>
#include <utility>

#include "core/random.h"
#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/popups/ui_property.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "protocol/actions/items.h"
#include "protocol/actions/shops.h"
#include "protocol/actions/user.h"
#include "tutorial/guide_manager.h"

using GuideManager::mode;

namespace {

constexpr int goldDraw = 1, diamondDraw = 3; // single ones, which can be free
constexpr int pageChance = 19;               // percent, that the banner turns in a second

struct KindWidgets {
    std::string_view button, price, tickets = {};
};
constexpr KindWidgets widgets[]{
    {"Panel_Top/Button_Buy", "Panel_Top/Background_Price_Gold/Text_Price"},
    {"Panel_Top/Button_Buy_10", "Panel_Top/Background_Price_Gold_10/Text_Price"},
    {"Panel_Bottom/Button_Buy", "Panel_Bottom/Background_Price_Diamond/Text_Price",
        "Panel_Bottom/Text_Tickets"},
    {"Panel_Bottom/Button_Buy_10", "Panel_Bottom/Background_Price_Diamond_10/Text_Price",
        "Panel_Bottom/Text_Tickets_10"},
};

bool isSingle(int kind)
{
    return kind == goldDraw || kind == diamondDraw;
}

}

ScoutingScene::ScoutingScene(const Value& records)
    : BasicScene("scout_layer")
    , screen(make<BasicLayer>("Scout_Centre.json"))
    , results(make<DrawResultsLayer>([this] { drawAgain(); }, [this] { closeResults(); }))
    , banner(screen)
{
    cUIProperty::createUserPropertyOn(*this);
    if (!GuideManager::isGuide())
        kept::askItems(); // for the tickets
    results.setVisible(false);
    inMiddle(screen.get<Node>("Panel_Light"), cFX::createScoutLight(1));
    for (int kind = 1; kind <= kindCount; ++kind) {
        const std::size_t n = std::size_t(kind - 1);
        buttons[n] = &screen.get<Widget>(widgets[n].button);
        prices[n] = &screen.get<Widget>(widgets[n].price);
        buttons[n]->onTap([this, kind] { press(kind); });
        const Value record = records.at(std::size_t(kind)); // by place, whichever kind it names
        keep(record, record["draw_card_type"].integer());
    }
    auto& backButton = screen.get<Widget>("Button_Return");
    backButton.onTap([] { SceneManager::tranforScene(scene_mode::main); });
    GuideManager::offer("scout_layer.scoutButton", *buttons[0]);
    GuideManager::offer("scout_layer.leftViewBtn", *buttons[0]);
    GuideManager::offer("scout_layer.closeButton", backButton);
    showKinds();
}

// --- when draws are free

void ScoutingScene::keep(const Value& record, int kind)
{
    if (kind >= 1 && kind <= kindCount)
        kinds[std::size_t(kind - 1)]
            = {record["free_count"].integer(), Countdown(record["timeout"].number())};
}

void ScoutingScene::showKinds()
{
    for (int kind = 1; kind <= kindCount; ++kind) {
        const Value row = global_data::draw[kind];
        prices[std::size_t(kind - 1)]->setText(row[row["gold"].number() > 0 ? "gold" : "diamond"].text());
        if (isSingle(kind))
            showFreeDraws(kind);
        if (const std::string_view tickets = widgets[kind - 1].tickets; !tickets.empty())
            screen.get<Widget>(tickets).setText(scouting::ticketsText(kind));
    }
}

// For gold there are some free draws a day; when they are used up it doesn't matter how long one would have
// to wait.
void ScoutingScene::showFreeDraws(int kind)
{
    const auto& [used, countdown] = kinds[std::size_t(kind - 1)];
    const int wait = countdown.left();
    const int all = global_data::draw[kind]["free_times"].integer(), left = std::max(all - used, 0);
    const bool isWaiting = wait > 0 && (kind == diamondDraw || left > 0);
    const auto& panel = screen.get<Widget>(kind == goldDraw ? "Panel_Top" : "Panel_Bottom");
    auto& free = panel.get<Widget>(kind == goldDraw ? "Text_Free_Times_Gold" : "Text_Free_Times_Diamond");
    panel.get<Widget>("Text_Time").setText(Global_Config::getTimerShow(wait, true));
    panel.get<Widget>("Text_Time").setVisible(isWaiting);
    panel.get<Widget>("Text_Time_2").setVisible(isWaiting);
    free.setText(text::format("免费次数：%d/%d", {left, all}));
    free.setVisible(!isWaiting);
    if (wait == 0 && left > 0)
        prices[std::size_t(kind - 1)]->setText("免费");
}

void ScoutingScene::updateTime()
{
    showKinds();
    if (chance::integer(1, 100) <= pageChance)
        banner.advance();
}

// --- draws

void ScoutingScene::press(int kind)
{
    if (!results.isBusy() && (isSingle(kind) || !GuideManager::isGuide()))
        drawCards(kind);
}

void ScoutingScene::drawAgain()
{
    if (!GuideManager::isGuide())
        drawCards(current);
}

// The reply comes as news. Without one the tutorial would wait for ever for a draw that the user can't pay,
// so it goes on, unless the late reply to the last draw has come instead: what that has brought leads on.
void ScoutingScene::drawCards(int kind)
{
    const int last = std::exchange(current, kind);
    if (Actions::ScoutDrawReq(kind) || !GuideManager::isGuide())
        return;
    if (results.visible()) {
        current = last;
        return;
    }
    saveGuide();
    leadOn();
}

void ScoutingScene::updateUI(std::string_view event, const Value& data)
{
    if (event == "DrawCardRes")
        showResults(data);
    else if (event == "SyncCardInfoRes") {
        if (data.kind() == Value::Kind::record)
            keep(data, current); // of the draw that is being answered, which it doesn't name
        else
            for (const Value& record : data)
                keep(record, record["draw_card_type"].integer());
        showKinds();
    }
}

void ScoutingScene::showResults(const Value& reply)
{
    Actions::currencyReq(Value::list());
    if (scouting::ticketsFor(current) > 0)
        Actions::ItemInfoReq(); // it may have paid
    screen.setVisible(false);
    results.setVisible(true);
    results.show(current, scouting::drawnIn(reply), reply["operation_item_vec"].at(1));
    saveGuide();
    if (GuideManager::isGuide())
        GuideManager::guideAnimation(); // until the hand points at the way on
}

void ScoutingScene::closeResults()
{
    results.setVisible(false);
    screen.setVisible(true);
    leadOn();
}

// --- the tutorial: a draw for gold, one for diamonds, and back to the town

// What has been drawn need not be drawn again when the user quits now. A late reply may speak of the first
// draw when the second one is due.
void ScoutingScene::saveGuide() const
{
    if (current == goldDraw && GuideManager::isSection(mode::scount_begin))
        GuideManager::saveProgress(mode::scout_ten);
    else if (current == diamondDraw && GuideManager::isSection(mode::scout_ten))
        GuideManager::saveProgress(mode::scout_finish);
    else
        return;
    GuideManager::removeGuide();
}

void ScoutingScene::onEnter()
{
    BasicScene::onEnter();
    if (GuideManager::isGuide(mode::scount_begin)) {
        if (GuideManager::isScript())
            GuideManager::guideScript();
    } else if (GuideManager::isSection(mode::scout_ten))
        GuideManager::guideMainScene(*buttons[diamondDraw - 1]);
}

void ScoutingScene::leadOn()
{
    if (GuideManager::isGuide(mode::scout_ten)
        || (current == goldDraw && GuideManager::isSection(mode::scout_ten)))
        GuideManager::guideMainScene(*buttons[diamondDraw - 1]);
    else if (GuideManager::isGuide(mode::scout_finish) || GuideManager::isSection(mode::scout_finish)) {
        GuideManager::gotoGuide(mode::scout_finish); // a late reply may have covered what is said there
        GuideManager::guideScript();
    }
}
