/*
 * Runs the buttons around a match: substitution, speed, automatic skills, skipping to the
 * quarter's end, leaving, and playing a ladder match again. The constructor wires the taps and
 * brings the buttons in line with the saved settings; after that, update must be called as the
 * match goes on, to show the cooldowns. Close leaves only the exit usable. A rematch depends on
 * the server's answer, so the number of rematches known before asking is kept and compared later
 * to find out whether the request got through.
 */
#include "match_screens/controls/match_controls.h"

#include <cmath>
#include <memory>
#include <string_view>
#include <utility>

#include "core/text.h"
#include "engine/texts/label.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/device/game_config.h"
#include "foundation/scenes/price_question.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/settings/game_save.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "match_screens/controls/substitute_layer.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/user.h"
#include "tutorial/guide_manager.h"

namespace {

using court::MATCH_MODE;

// Who has reached one of these may leave a match before its end.
constexpr int VIP_LEVEL_2_EXITGAME = 2, USER_LEVEL_2_EXITGAME = 1;

constexpr int rematchPrice = 5; // diamonds
constexpr std::string_view ladderInfo = "pve.BackToBackInfoRes";
constexpr int lastTaughtRow = 11; // of the tutorial, at which the user still exchanges players

// Points, where nothing else is said.
constexpr double layoutWidth = 1136;   // that the buttons were drawn for
constexpr double sanguoDrop = 4;       // of the substitution button in the Three-Kingdoms campaign
constexpr double barStretch = 8;       // the middle of the bottom bar's picture
constexpr double rematchHeight = 0.28; // of the screen's
constexpr double restFont = 24;

Progress& addRest(Widget& button)
{
    const auto rest = std::make_shared<Progress>("JRV-Battle-Switch-Player-Background-ip.png");
    rest->setReversed(true);
    return *inMiddle(button, rest);
}

Label& addCountdown(Widget& button)
{
    auto& label = button.make<Label>("",
        TextStyle{.font = std::string(game_config::GAME_FONT), .size = restFont, .alignX = AlignX::centre});
    label.setPosition(button.size().width / 2, -button.size().height / 2);
    return label;
}

// From edge to edge, with a gradient over it.
void stretch(Image& bar)
{
    const Size size = bar.size();
    // Both ends keep their width and only the middle 8 points stretch: a picture 208 wide gets
    // insets of 100 on each side.
    const double width = stage::visibleSize().width, side = (size.width - barStretch) / 2;
    bar.setInsets(Insets{.left = side, .right = side});
    bar.setSize({width, size.height});
    bar.setAnchor({0.5, 0});
    bar.setPosition(bar.parent()->ownPoint(stage::visibleOrigin() + Vec2{width / 2, 0}));
    auto& gradient = bar.make<Image>("9slice-Gradient-Blue-Background-ip.png");
    gradient.setAnchor({0, 0});
    gradient.setSize({width, gradient.size().height});
}

int levelWithoutWait()
{
    return global_data::initial["TEAM_LEVEL_NO_SKIP_WAIT"]["value"].integer();
}

}

MatchControls::MatchControls(
    Layer& ownScreen, const Widget& layout, court::Match& ownMatch, bool wonBefore, std::function<void()> end)
    : exit(layout.get<Button>("ui-battle-options"))
    , screen(ownScreen)
    , match(ownMatch)
    , hadWon(wonBefore)
    , leave(std::move(end))
    , substitution(layout.get<Button>("ui-battle-switchPlayer "))
    , speed(layout.get<Button>("ui-battle-speed"))
    , automatic(layout.get<Button>("ui-battle-auto"))
    , next(layout.get<Button>("ui-battle-next"))
    , substitutionRest(addRest(substitution))
    , nextRest(addCountdown(next))
{
    const bool isDemo = match.mode == MATCH_MODE::DEMO, isDecidedHere = !court::isPVPMatch(match.mode);
    cGameSave::Settings& settings = cGameSave::settings();
    if (isDemo) {
        // These go into the user's saved settings, and must be set before showSpeed and
        // showAutomatic read them.
        settings.match_speed = 2;
        settings.bAutoSkill = false;
    }
    // Must come before wireExit, because the rematch button takes its place from the exit button.
    placeAtEdges();
    stretch(layout.get<Image>("ui-Technica-background"));
    wireExit();
    substitution.setVisible(isDecidedHere && !isDemo);
    substitution.onTap([this] { substitute(); });
    speed.onTap([this, &settings] {
        // Goes round 1, 2, 3: 2 % 3 + 1 = 3, then 3 % 3 + 1 = 1.
        settings.match_speed = settings.match_speed % 3 + 1;
        showSpeed();
    });
    // Visibility must be settled before showAutomatic, which lets skills go off by themselves only
    // while this button is visible.
    automatic.setVisible(isDecidedHere && !isDemo);
    automatic.onTap([this, &settings] {
        stage::ignoreDoubleClick();
        settings.bAutoSkill = !settings.bAutoSkill;
        showAutomatic();
    });
    next.onTap([this] { skip(); });
    // Without a wait left, the update below hides the countdown and frees the button at once.
    if (hadWon || GuideManager::isGuide() || kept::userLevel() >= levelWithoutWait())
        match.end_match_cd = 0;
    showSpeed();
    showAutomatic();
    update();
}

void MatchControls::placeAtEdges()
{
    // On a screen 1336 wide this is 100: the right-hand buttons move 100 to the right, the
    // left-hand ones 100 to the left.
    const double wider = (stage::visibleSize().width - layoutWidth) / 2;
    for (Button* const button : {&substitution, &exit, &next})
        button->setPosition(button->position() + Vec2{wider, 0});
    for (Button* const button : {&speed, &automatic})
        button->setPosition(button->position() - Vec2{wider, 0});
    if (match.mode == MATCH_MODE::SANGUO)
        substitution.setPosition(substitution.position() - Vec2{0, sanguoDrop});
}

void MatchControls::close()
{
    forceExit();
    // Stops update, which would otherwise take the grey off the skip button again when its
    // countdown ends.
    isClosed = true;
    for (Button* const button : {&substitution, &speed, &automatic, &next})
        setGrey(*button, true);
    // Only ladder matches have this button; in others the lock yields nothing.
    if (const auto button = rematchButton.lock())
        setGrey(*button, true);
}

void MatchControls::update()
{
    if (isClosed)
        return;
    // Rounded down, so 100 is a full cooldown and 0 means that a substitution is possible or less
    // than one percent away.
    substitutionRest.setPercent(std::floor(100.0 * match.usersTeam().team_subs_cd / court::TEAM_SUB_CD));
    // Once the countdown has reached 0 the label is hidden and this block is never entered again.
    // Its visibility also tells skip whether the user still has to wait.
    if (nextRest.visible()) {
        const int ticks = match.end_match_cd;
        nextRest.setText(text::format("00:%02d", {ticks}));
        nextRest.setVisible(ticks > 0);
        setGrey(next, ticks > 0);
    }
    // The last quarter is played, unless there is nothing left to be won.
    next.setVisible(match.mode != MATCH_MODE::DEMO && (hadWon || match.match_quarter < 4));
}

void MatchControls::showSpeed()
{
    const int chosen = cGameSave::settings().match_speed;
    match.setSpeed(chosen);
    speed.get<Widget>("Label_44").setText(text::format("x %d", {chosen}));
}

void MatchControls::showAutomatic()
{
    const bool on = cGameSave::settings().bAutoSkill;
    // A match without the button plays by hand even when the saved setting says automatic.
    match.releasesSkills = on && automatic.visible();
    automatic.get<Widget>("Label_44").setText(on ? "自动" : "手动");
    automatic.setPicture(
        on ? "Button-Battle-Trusteeship-Press-ip.png" : "Button-Battle-Trusteeship-Normal-ip.png");
}

void MatchControls::substitute()
{
    // While the demo points at the button, the tap counts in spite of a pause, a cooldown or the
    // tutorial's progress.
    const bool isPointedAt = match.demo_tutorial_count > 0; // nothing else could be tapped
    const bool isPossible = !match.isGamePaused() && match.usersTeam().team_subs_cd == 0
        && GuideManager::state().guideID <= lastTaughtRow;
    if (isPointedAt || isPossible)
        screen.add(std::make_shared<SubstituteLayer>(match), ZORDER_SUBSTITUTE_LAYER);
}

void MatchControls::skip()
{
    // Read before the skip, which may move the turn count on.
    const bool hasBegun = match.turn_cnt > 0; // the lesson before it isn't skipped
    if (nextRest.visible())
        tips_layer::createFadeTips(text::format("球队达到%d级可以立即跳至下一节", {levelWithoutWait()}));
    else
        match.skip2QuarterEnd();
    const bool isFree = GuideManager::state().guideLayer.expired(); // who has come in may have been named
    if (hasBegun && isFree && GuideManager::isSection(GuideManager::mode::jrv_battle))
        GuideManager::guideScript();
}

// --- the way out

void MatchControls::wireExit()
{
    const Value user = kept::userInfo(), privileges = global_data::vip_function[user["vip_level"].integer()];
    // With user data at hand, one of three things is enough: no privileges listed for the VIP
    // level, a skip privilege, or the user level. This decides only the look; tryToLeave checks
    // for itself.
    const bool isOpen = user
        && (!privileges || privileges["skip"].integer() == 1 || kept::userLevel() >= USER_LEVEL_2_EXITGAME);
    setGrey(exit, !isOpen && match.mode != MATCH_MODE::DEMO);
    exit.onTap([this] { tryToLeave(); });
    if (match.mode == MATCH_MODE::BB)
        addRematch();
    // Comes after the greying above, which it has to undo.
    if (hadWon)
        forceExit();
}

void MatchControls::forceExit()
{
    // From now on tryToLeave no longer looks at the user's levels.
    isForced = true;
    exit.setVisible(true);
    setGrey(exit, false);
}

void MatchControls::tryToLeave()
{
    // After a rematch whose outcome is unknown, the server is asked first. If it has given up this
    // match, the way leads to the ladder instead of the usual end. Without such a doubt no request
    // is made.
    if (isDoubtful && isGivenUp())
        return openLadder();
    const Value user = kept::userInfo();
    // Either level is enough to leave, so both must be too low to keep the user here. Missing user
    // data doesn't hold anyone back.
    const bool isTooNew = user && user["vip_level"].integer() < VIP_LEVEL_2_EXITGAME
        && kept::userLevel() < USER_LEVEL_2_EXITGAME;
    if (isForced || !isTooNew)
        leave();
    else
        tips_layer::createFadeTips(text::format(
            "成为VIP%d或角色达到%d级\n可直接跳过比赛", {VIP_LEVEL_2_EXITGAME, USER_LEVEL_2_EXITGAME}));
}

// --- matches of the ladder can be played again

void MatchControls::addRematch()
{
    const auto button = std::static_pointer_cast<Button>(exit.clone());
    button->setPicture("Button-Match-Again-Normal-ip.png");
    button->setPicture(Button::State::pressed, "Button-Match-Again-Press-ip.png");
    // At a height of 640 this is 179.2 above the lower edge of the visible area. It is a point on
    // the stage, so it has to be converted for the exit's parent.
    const Vec2 height = stage::visibleOrigin() + Vec2{0, rematchHeight * stage::visibleSize().height};
    button->setPosition(exit.position().x, exit.parent()->ownPoint(height).y);
    button->get<Widget>("Label_44").setText("重新比赛");
    button->onTap([this] { askForRematch(); });
    exit.parent()->add(button);
    rematchButton = button;
}

void MatchControls::askForRematch()
{
    // Every way out of here that stays in the match has to resume it, including a declined price.
    match.pauseGame();
    if (isDoubtful && isGivenUp())
        return openLadder();
    // Asked for only when nothing is kept yet; the kept count may be older than the server's.
    if (!SceneManager::getKeepData(ladderInfo))
        Actions::BackToBackInfoReq();
    const Value ladder = SceneManager::getKeepData(ladderInfo);
    // Either there is no count to go by, or the server still couldn't be reached about the last
    // attempt. A second rematch mustn't be started on top of an open one.
    if (!ladder || isDoubtful)
        match.resumeGame();
    else if (ladder["refight_count"].integer() > 0)
        rematch();
    else
        price_question::ask(
            [] { return text::format("是否花费[fdc300]%d[-]钻石\n重新进行比赛?", {rematchPrice}); },
            [this] { rematch(); }, [this] { match.resumeGame(); });
}

void MatchControls::rematch()
{
    const Value ladder = SceneManager::getKeepData(ladderInfo);
    // Noted before the request, since isGivenUp measures the server's later count against it.
    rematches = ladder["refight_count"].integer();
    if (Actions::BackToBackRefightReq()) {
        // The kept count is lowered here, as the ladder isn't asked for again on this path.
        ladder.set("refight_count", rematches - 1);
        // On failure the server is asked what it knows. With 0 noted before and -1 now, a paid
        // rematch did go through, and the ladder opens. With the same count, play goes on.
        openLadder();
    } else if (isGivenUp())
        openLadder();
    else
        match.resumeGame();
}

// The answer to a rematch may have got lost. When the server has given the match up, it counts one rematch
// fewer than before; those that were paid for take the number below 0.
bool MatchControls::isGivenUp()
{
    // When this request fails too, the doubt remains and the next tap on exit or rematch asks
    // again.
    isDoubtful = !Actions::BackToBackInfoReq();
    return SceneManager::getKeepData(ladderInfo)["refight_count"].integer() < rematches;
}

void MatchControls::openLadder()
{
    SceneManager::tranforScene(scene_mode::backtoback);
    Actions::currencyReq(Value::list());
}
