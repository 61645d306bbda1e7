/*
 * Lets the user spend superstar stones on one player, by tapping the stone or holding it down, and
 * shows what they bring. useStone() only sends the request; the result arrives in updateUI(),
 * where takeReply() compares the kept record with shownLevel and shownPoints before updateShow()
 * copies the new state. The row of the next level, next, is empty at the highest level, which
 * stops further use and hides what speaks of a next level. One handler per frame drives both the
 * timer of the held stone and the growing bar.
 */
#include "players/stars/big_star_layer.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/image.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/data/thing_ids.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/popups/show_layer.h"
#include "foundation/screens/heights.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/kept.h"
#include "players/portrait.h"
#include "players/stars/star_costs.h"
#include "protocol/actions/shops.h"
#include "protocol/actions/team.h"

using thing_ids::superstarStone;

namespace {

// Seconds until a stone that is held down is used, and until the next one.
constexpr double firstUse = 0.8, nextUse = 0.1, afterNewLevel = 3, never = 1'000'000;
constexpr double pressSeconds = 0.1, pressScale = 0.9;

// At this pace an empty bar takes five seconds to fill.
constexpr double barStep = 0.05;  // seconds, in which the bar grows by one percent
constexpr double shortestBar = 4; // percent; below that its end would look out
constexpr double breathSeconds = 1.8, breathIn = 0.9, breathOut = 0.87;
constexpr double turnSeconds = 6;    // of the light behind the player
constexpr double untilSuccess = 0.2; // after the beginning of the show
constexpr int attributes = 9;

constexpr int successOrder = 2;

constexpr std::array<std::string_view, 4> chances{
    "Probability_Image", "Probability_Image_2", "Probability_Image_3", "Probability_Image_4"};

std::string levelText(int level)
{
    return text::format("巨星%d级", {level});
}

// What all attributes gain at that level.
std::string bonusText(int level)
{
    // Rounded down to whole percent: a table value of 0.125 is shown as +12%.
    return text::format("+%d%%", {std::floor(global_data::legend[level]["value"].number() * 100)});
}

std::shared_ptr<Widget> successLayout()
{
    auto layout = layouts::get("SuperStar_Succeed.json");
    mylib::autoScaleWidget4DifferentResolution(*layout);
    layout->setVisible(false);
    return layout;
}

}

BigStarLayer::BigStarLayer(const Value& argument, const SceneManager::Answer& roster)
    : PlayerScreen("SuperStar.json", argument, roster)
    , main(get<Widget>("SuperStar"))
    , stone(get<Widget>("Panel_Info/Cost_Image"))
    , success(successLayout())
    , bar(get<LoadingBar>("Advanced_BG/Advanced"))
    , untilNextUse(firstUse)
{
    // It lies over the main layout from the start, hidden, and is only filled and shown later.
    add(success, successOrder);
    success->get<Widget>("Interface_Background/Image_75").run(act::forever(act::rotateBy(turnSeconds, 360)));
    success->get<Widget>("Breakthrough_Succeed_Background/Button_Sure").onTap([this] {
        main.setVisible(true);
        success->setVisible(false);
    });
    get<Widget>("Button_Return").onTap([this] { goBack(); });
    // Without a record nothing below is set up: no touch, no frame handler, no bar end. The return
    // button is wired before this, and as next is still empty, goBack() leaves without a question.
    if (!myinfo()) {
        get<Widget>("Panel_Content").setVisible(false);
        return;
    }

    // Has to exist before updateShow(), which at the highest level calls setBar(), and that moves
    // the bar's end.
    barEnd = inMiddle(bar, cFX::createBigStartLoadingBar());
    inMiddle(stone, cFX::createBigStartUseButton());
    showPlayer();
    updateShow();
    // Puts the bar straight at its present state; only later gains make it grow step by step.
    setBar(barGoal);
    listenToFinger();
    everyFrame([this](const Tick& tick) {
        holdStone(tick.step);
        moveBar(tick.step);
    });
}

int BigStarLayer::level() const
{
    return myinfo().superstarLevel();
}

double BigStarLayer::points() const
{
    return myinfo().superstarPoints();
}

// --- what the screen shows

void BigStarLayer::showPlayer()
{
    const Value card = global_data::player_data[player];
    const auto& tier = *IconManager::getPlayerBorder(player);
    const auto showMark = [&tier](TextLabel& mark) {
        mark.setText(tier.p);
        mark.setColour(tier.color);
    };

    auto& plate = get<Image>("Player_Name_BG");
    // The pictures begin with level 1, so a player below that gets the first one.
    plate.setPicture(IconManager::title_rank_img_2(std::max(tier.lv, 1)));
    plate.get<Widget>("Player_Name").setText(card["name"].text());
    replaceRankSpriteWithIndex(plate.get<Widget>("Player_Rank"), card["rank_id"].integer());
    showMark(plate.get<TextLabel>("Player_Name_Plus"));
    auto& man = get<Image>("Man_Base/Man");
    portrait::showPicture(man, player);
    man.run(act::forever(
        act::sequence({act::scaleTo(breathSeconds, breathIn), act::scaleTo(breathSeconds, breathOut)})));

    const auto& panel = success->get<Widget>("player_info_panel");
    portrait::showName(panel, card);
    portrait::showStars(panel, myinfo());
    portrait::showPicture(panel.get<Image>("JRVplayer_Show"), player);
    panel.get<Image>("Players_Details_New_Title_Background/Name_Quality_Gray")
        .setPicture(IconManager::title_rank_img(std::max(tier.lv, 1)));
    showMark(panel.get<TextLabel>("player_name_Plus"));
}

void BigStarLayer::updateShow()
{
    // The order counts: the copies are what the next reply is compared with, the row in next is
    // used by all three methods below, and showStones() needs the barGoal that showPoints() works
    // out.
    shownLevel = level();
    shownPoints = points();
    next = global_data::legend[level() + 1];
    get<Widget>("SuperStar_Level").setText(levelText(level()));
    showPoints();
    showStones();
    showBonuses();
}

void BigStarLayer::showPoints()
{
    const double needed = next["maxexp"].number();
    get<Widget>("Advanced_Max").setVisible(!next);
    auto& figures = get<Widget>("Advanced_Value");
    figures.setVisible(bool(next));
    figures.setText(text::format("%d:%d", {points(), needed}));
    // 30 of 120 points make a goal of 25 percent. At the highest level the goal is 100, and a row
    // that needs no points gives 0 instead of a division by zero.
    barGoal = !next ? 100 : needed > 0 ? 100 * points() / needed : 0;
    // The full bar is shown at once here; on other levels moveBar() brings it to the goal.
    if (!next)
        setBar(barGoal);
}

// The closer the next level is, the likelier a stone brings it.
void BigStarLayer::showStones()
{
    get<Widget>("Have_Label").setText(text::number(kept::itemCount(superstarStone)));
    get<Widget>("Pay_Label").setText(next["cost"].text("0"));
    for (const std::string_view label : {"Probability_Label1", "Probability_Label2", "Midnight_Label"})
        get<Widget>(label).setVisible(bool(next));
    // Judged by the goal and not by the bar, which may still be growing. A goal of 60 gives
    // quarter 2 and so Probability_Image_3; 100 would give 4 and is held at 3, the last image.
    const double quarter = std::clamp(std::floor(barGoal / 25), 0.0, double(chances.size() - 1));
    for (std::size_t chance = 0; chance < chances.size(); ++chance)
        get<Widget>(chances[chance]).setVisible(next && double(chance) == quarter);
}

void BigStarLayer::showBonuses()
{
    const auto showColumn = [this](std::string_view name, int shown) {
        const auto& column = get<Widget>(name);
        column.get<Widget>("Value_Old_Title").setText(levelText(shown));
        for (int row = 1; row <= attributes; ++row)
            column.get<Widget>(text::format("Value%d/Value", {row})).setText(bonusText(shown));
    };
    showColumn("Value_Old_BG", level());
    // Filled at the highest level too, but hidden there, since no further level exists.
    showColumn("Value_New_BG", level() + 1);
    get<Widget>("Value_New_BG").setVisible(bool(next));

    // Written at every update, though the panel is seen only after a new level. By then level() is
    // the level just reached: after a rise from 3 to 4 the panel compares 3 with 4.
    const auto& panel = success->get<Widget>("Breakthrough_Succeed_Background");
    panel.get<Widget>("Panel_Title/Label_01").setText(levelText(level() - 1));
    panel.get<Widget>("Panel_Title/Label_01_1").setText(levelText(level()));
    for (int row = 1; row <= attributes; ++row) {
        const auto& line = panel.get<Widget>(text::format("Panel_Info_Detail/Avatar_Background_%02d", {row}));
        line.get<Widget>("Label_02").setText(bonusText(level() - 1));
        line.get<Widget>("Label_03").setText(bonusText(level()));
    }
}

void BigStarLayer::setBar(double percent)
{
    bar.setPercent(percent);
    // A very short bar is hidden, but its glowing end stays as long as there is a next level. On a
    // bar 200 wide, 25 percent puts that end at 50.
    bar.setVisible(percent >= shortestBar);
    barEnd->setVisible(bool(next));
    barEnd->setPosition(bar.size().width * percent / 100, bar.size().height / 2);
}

void BigStarLayer::moveBar(double seconds)
{
    // Works off the time in whole steps and keeps the rest: a frame of 0.12 seconds brings two
    // steps and leaves 0.02. The bar rises by one percent at a time and stops exactly at the goal.
    // When the goal has fallen, say from 90 to 10 after a new level, std::min takes the bar there
    // in a single step.
    for (barTime += seconds; barTime >= barStep; barTime -= barStep)
        if (bar.percent() != barGoal)
            setBar(std::min(bar.percent() + 1, barGoal));
}

// --- the finger on the stone

void BigStarLayer::listenToFinger()
{
    const auto lift = [this] {
        press(false);
        untilNextUse = firstUse;
    };
    // A touch counts only if it begins on the stone while there is a next level. Sliding off lets
    // the stone go, and sliding back presses it again; holdStone() starts its wait anew if a frame
    // passes in between.
    stone.listen({.began =
                      [this](const Touch& touch) {
                          press(next && stone.holds(touch.point));
                          return pressed;
                      },
        .moved = [this](const Touch& touch) { press(stone.holds(touch.point)); },
        .ended =
            [this, lift](const Touch& touch) {
                // A short tap uses its one stone here, on lifting. If holding has already used
                // some, lifting must not use another.
                if (pressed && stone.holds(touch.point) && !usedByHolding)
                    useStone();
                lift();
            },
        .cancelled = [lift](const Touch&) { lift(); },
        .swallow = true});
}

void BigStarLayer::press(bool on)
{
    // The finger's moves call this again and again, so the animation starts only when the state
    // changes.
    if (on != pressed)
        stone.run(act::scaleTo(pressSeconds, on ? pressScale : 1));
    pressed = on;
}

// The reply says when the next stone follows. Without one the finger has to be lifted first.
void BigStarLayer::holdStone(double seconds)
{
    if (!pressed) {
        untilNextUse = firstUse;
        usedByHolding = false;
        return;
    }
    untilNextUse -= seconds;
    if (untilNextUse >= 0)
        return;
    // Set before the request, so that a reply arriving within the call can still shorten it. Until
    // takeReply() does so, no second request goes out, however long the finger stays. After the
    // first 0.8 seconds, stones follow 0.1 seconds after each reply, or 3 seconds after one that
    // brought a new level.
    untilNextUse = never;
    usedByHolding = true;
    useStone();
}

void BigStarLayer::useStone()
{
    // Tap and hold both end up here, so this one check covers them: nothing is spent at the
    // highest level or while the success panel is open.
    if (!next || success->visible())
        return;
    if (kept::itemCount(superstarStone) < next["cost"].number())
        offerShop();
    else
        Actions::UseBigStarStone(player);
}

void BigStarLayer::offerShop()
{
    mylib::showAlert("巨星石不足，是否去商城购买？", {}, [] {
        // The shop opens only when both requests have succeeded.
        if (Actions::VipShopInfoReq() && Actions::DiamondShopInfoReq())
            SceneManager::openLayer("vip_shop", {}, {}, heights::dialog);
    });
}

// He goes on with what he has now: stones that were bought, and points that have begun anew.
bool BigStarLayer::showAnew()
{
    if (myinfo())
        updateShow();
    return true;
}

// --- what a stone has brought

// A late reply may speak of somebody else.
void BigStarLayer::updateUI(std::string_view event, const Value& data)
{
    PlayerScreen::updateUI(event, data);
    if (event == "role.UseSuperStarStoneRes" && myinfo()
        && player.number() == data["role_info"]["role_template_id"].number())
        takeReply();
}

void BigStarLayer::takeReply()
{
    // The record already holds the new state and the shown values the old one, so both comparisons
    // have to be made before updateShow() at the end overwrites the copies.
    const bool hasRisen = level() > shownLevel;
    untilNextUse = hasRisen ? afterNewLevel : nextUse;
    // Points that fell without a new level were cleared in between, so all of the present ones
    // count as gained: from 40 to 55 shows 15, from 40 to 10 shows 10.
    const bool beganAnew = points() < shownPoints; // at midnight
    if (hasRisen)
        PlayUpLevel();
    else
        floatGain(std::floor(points() - (beganAnew ? 0 : shownPoints)));
    updateShow();
}

void BigStarLayer::floatGain(double gained)
{
    constexpr double seconds = 1, way = 100;
    constexpr int order = 99;
    constexpr Vec2 start{40, 36}; // from the caption of the bar
    const auto& label = get<TextLabel>("Label");
    if (const auto last = lastGain.lock()) // while he holds the stone they would lie upon each other
        last->removeSelf();
    // The label in the layout serves as a pattern and is left as it is; each copy rises, fades for
    // a second and then removes itself.
    const auto gain = label.clone();
    lastGain = gain;
    gain->setName("addTextclone");
    gain->setText(text::format("巨星值 +%d", {gained}));
    gain->setVisible(true);
    gain->setPosition(label.position() + start);
    label.parent()->add(gain, order);
    gain->run(act::sequence(
        {act::parallel({act::moveBy(seconds, {0, way}), act::fadeOut(seconds)}), act::removeSelf()}));
}

void BigStarLayer::PlayUpLevel()
{
    auto& picture = success->get<Widget>("player_info_panel/JRVplayer_Show");
    // Kept hidden until the show's event reveals it, so that the player doesn't appear in the
    // panel too early. The show isn't part of this screen and may outlast it, so the handler
    // checks self before it touches the picture.
    picture.setVisible(false);
    ShowLayer::open()->play([this, &picture, self = weak_from_this()](Node& stand) {
        const auto show = inMiddle(stand, cFX::createBigStartUpLevel(player));
        cFX::addAnimationHandleByEvent(show, [&picture, self] {
            if (!self.expired())
                picture.setVisible(true);
        });
        return show;
    });
    // The delay also lets takeReply() finish with updateShow(), which writes the new level into
    // the panel before it is seen. Button_Sure swaps the two layouts back.
    after(untilSuccess, [this] {
        layouts::playTimeline(*success, "SuperStar_Succeed.json", "Animation0");
        main.setVisible(false);
        success->setVisible(true);
    });
}

void BigStarLayer::goBack()
{
    // Asks only when there is something to lose: at the highest level, without points, or when the
    // next level needs none, he leaves at once.
    if (!next || points() == 0 || next["maxexp"].number() == 0)
        return leave();
    mylib::showAlert("巨星值隔日会清零，建议将巨星等级升到下一级再离开本界面。确定现在就离开吗？", {},
        [this, self = weak_from_this()] {
            // The screen may have gone by the time the question is answered.
            if (!self.expired())
                leave();
        });
}
