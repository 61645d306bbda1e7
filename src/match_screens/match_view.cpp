/*
 * Surrounds the court with the score board, the skill panels and the buttons, and carries messages
 * both ways: the match calls the overrides, and the user's taps act on the match. The controls sit
 * in `hud`, so that hiding one layer clears the court. The tutorial holds the match through
 * demo_tutorial_count, which the lesson governs in the demo match and update() in the others. At
 * the end close() locks the buttons, and leaveCourt() hides them once the result has been passed
 * on.
 */
#include "match_screens/match_view.h"

#include <algorithm>
#include <string>
#include <utility>

#include "engine/texts/label.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/mylib.h"
#include "match_screens/controls/sub_player_layer.h"
#include "match_screens/controls/sub_tactics_layer.h"
#include "match_screens/opening/match_quarter_loading_layer.h"
#include "match_screens/opening/match_vs_layer.h"
#include "tutorial/guide_manager.h"

namespace {

using court::MATCH_MODE;
using GuideManager::mode;

constexpr int ZORDER_FADE_MASK = 10000; // of what hides the court

constexpr double panelsAcross = 7.5; // so many would fit on the screen

// The names of players who are exchanged: one falls out of the screen, then the other rises into his place.
constexpr double nameSize = 32, nameGap = 30, nameMargin = 150; // points
constexpr double bandMargin = 12, shortestBand = 240;
constexpr int bandDarkness = 150;
constexpr double outWaits = 1.5, inWaits = 2, nameMoves = 0.5, inStays = 1.5; // seconds

constexpr int taughtSteps = 16; // of the demo match's tutorial: then the user knows what a glow means
constexpr int rowAfterSubstitution = 12; // in the section jrv_battle

Widget& addLayout(Node& hud, MATCH_MODE mode)
{
    const std::shared_ptr<Widget> layout = matchLayout(mode);
    mylib::setUI2Center(*layout);
    hud.add(layout);
    // The layer shares the ownership, so the reference outlives the local pointer.
    return *layout;
}

std::shared_ptr<Label> nameOf(const court::Player& player, Colour colour)
{
    return mylib::LabelOutline(player.property["name"].text(), nameSize, colour, {0, 0, 0});
}

// The floor is as bright as the names.
std::shared_ptr<Node> bandBelow(const Label& name)
{
    auto band = std::make_shared<ColourLayer>(Colour{0, 0, 0}, bandDarkness);
    band->setAnchor({0.5, 0.5});
    // A name 200 points wide gets the shortest band, 240; one of 300 gets 324. The height equals
    // the distance between two rows, so the bands of several exchanges touch without overlapping.
    band->setSize({std::max(shortestBand, name.size().width + 2 * bandMargin), nameGap});
    return band;
}

}

// The members are built in the order of their declaration, and each needs the ones before: the
// layout goes into `hud`, and board, controls and strategist take their widgets from the layout.
MatchView::MatchView(court::Match& ownMatch, const MatchEntry& entry, std::function<void()> whenOver)
    : match(ownMatch)
    , stageId(entry.stage)
    , end(std::move(whenOver))
    , hud(make<Layer>())
    , layout(addLayout(hud, match.mode))
    , board(layout, match)
    , controls(*this, layout, match, entry.hadWon, [this] { end(); })
    , strategist(layout, match)
    , substitutes{&hud.make<Node>(), &hud.make<Node>()}
{
    hud.setZ(ZORDER_BATTLE);
    for (Node* const names : substitutes)
        names->setZ(ZORDER_BATTLE);
    for (int position = 0; position < 5; ++position) {
        panels.at(std::size_t(position)) = &addPanel(position);
        // Slots count from 1, positions from 0. The panel must be in the array before this call
        // looks it up.
        updateSkillPanel(match.userTeam, position + 1);
    }
    wireScoreBoard();

    if (GuideManager::isSection(mode::jrv_battle))
        controls.exit.setVisible(false);
    GuideManager::offer("sceneGame.switchButton", layout.get<Widget>("ui-battle-switchPlayer "));
    // After a story the tutorial resumes the match through this, and teach() then catches up on
    // what tippedOff() has put off.
    GuideManager::offer("sceneGame.resumeGame", *this, [this] {
        match.resumeGame();
        teach();
    });
    if (match.mode == MATCH_MODE::DEMO && GuideManager::isSection(mode::begin)) {
        // Exists only under this condition, so wherever `lesson` is tested below, the question is
        // whether the tutorial leads the demo match.
        lesson.emplace(match);
        match.demo_tutorial_count = 1; // until the caption has ended
        GuideManager::offer("sceneGame.goOn", *this, [this] { lesson->goOn(); });
    }
}

void MatchView::update(double seconds)
{
    // His first league match, too, waits while the user reads or looks for a button.
    const bool isBusy
        = GuideManager::isSection(mode::jrv_battle) && !GuideManager::state().guideLayer.expired();
    // With a lesson the count isn't touched, or each frame would undo its stops. Without one it is
    // written anew every frame, so the match goes on by itself once the guide's layer has gone.
    if (!lesson)
        match.demo_tutorial_count = isBusy ? 1 : 0;
    follow(seconds);
    board.update();
    controls.update();
    strategist.update();
}

void MatchView::wireScoreBoard()
{
    const bool isDemo = match.mode == MATCH_MODE::DEMO;
    for (int team = 0; team < 2; ++team) {
        const ScoreBoard::Side& side = board.sides.at(std::size_t(team));
        // The demo match opens neither panel, and SANGUO only the tactics. The tutorial is offered
        // both buttons in every mode, numbered from 1.
        if (!isDemo && match.mode != MATCH_MODE::SANGUO)
            side.logo.onTap([this, team] {
                add(std::make_shared<SubPlayerLayer>(match, team), ZORDER_SUBSTITUTE_LAYER);
            });
        if (!isDemo)
            side.tactics.onTap([this, team] {
                add(std::make_shared<SubTacticsLayer>(match, team), ZORDER_SUBSTITUTE_LAYER);
            });
        const std::string number = std::to_string(team + 1);
        GuideManager::offer("sceneGame.playerButton" + number, side.logo);
        GuideManager::offer("sceneGame.tacticsButton" + number, side.tactics);
    }
}

void MatchView::close()
{
    cleanSubsInfo();
    controls.close();
    for (const SkillPanel* const panel : panels)
        panel->glow.setVisible(false);
    for (const ScoreBoard::Side& side : board.sides)
        setGrey(side.tactics);
    setGrey(layout.get<Widget>("ui-battle-SanGuotechnical"));
    // A match that was refused is closed again at the next attempt; one sheet is enough.
    if (lock)
        return;
    auto& sheet = hud.make<ColourLayer>(Colour{}, 0);
    sheet.blockTouches();
    // The gap is measured once, where the exit stands now.
    sheet.letThrough(controls.exit.toScreen().bounds({{}, controls.exit.size()}));
    lock = &sheet;
}

void MatchView::leaveCourt()
{
    // The sheet of close() lets touches through to the exit, so the exit has to be switched off
    // itself.
    controls.exit.setTouchable(false);
    hideGameUI();
}

// --- the user's players

// From the left: PG, SG, SF, PF, C.
SkillPanel& MatchView::addPanel(int position)
{
    const auto& pattern = layout.get<Widget>("char-1");
    const double gap = size().width / panelsAcross;
    auto& panel = hud.make<SkillPanel>(layout, position);
    panel.setAnchor({0, 0});
    // The anchor is the left edge, and the positions run from right to left. On a screen 960 wide
    // the gap is 128: position 0 starts at 480 + 1.5 * 128 = 672, position 4 at 480 - 2.5 * 128 =
    // 160.
    panel.setPosition(size().width / 2 + (1.5 - position) * gap, pattern.screenPoint({}).y);
    panel.glow.onTap([this, position] { castSkill(position); });
    // The layout's own widget gives way to the panel, which takes over only the height of char-1.
    layout.maybe<Widget>("char-" + std::to_string(position + 1)).setVisible(false);
    return panel;
}

void MatchView::updateSkillPanel(int team, int slot)
{
    if (team != match.userTeam)
        return;
    // Slot 3 is found at index 2. A slot without a real player hides its panel.
    SkillPanel& panel = *panels.at(std::size_t(slot) - 1);
    const court::Player& player = match.team(team).at(slot - 1);
    panel.setVisible(player.isReal());
    if (player.isReal())
        panel.show(player);
}

void MatchView::step()
{
    CourtView::step();
    for (std::size_t position = 0; position < panels.size(); ++position) {
        const std::optional<court::Skill>& skill = match.usersTeam().team_players.at(position)->skill;
        SkillPanel& panel = *panels.at(position);
        // In a PVP match no panel glows, as the outcome is already decided; the cooldown is still
        // shown.
        const bool isReady = skill && !court::isPVPMatch(match.mode) && skill->isPrepared();
        panel.glow.setVisible(isReady);
        if (skill)
            panel.showCooldown(*skill);
        // The count must be 0, or this would stop for the same glow again at every step. When two
        // skills are ready at once, the first one's stop holds back the second.
        if (isReady && lesson && match.demo_tutorial_count == 0
            && GuideManager::state().guideStep < taughtSteps)
            lesson->stopFor(panel.glow);
    }
}

// In the demo match the court stands still until the user has done it.
void MatchView::castSkill(int position)
{
    std::optional<court::Skill>& skill = match.usersTeam().at(position).skill;
    const bool mustWait = match.isGamePaused() && match.mode != MATCH_MODE::DEMO;
    if (mustWait || !skill || !skill->isPrepared())
        return;
    skill->activelyRelease();
    if (lesson) {
        // The stop that stopFor() has made lasts beyond its row, until this tap sets the count
        // back.
        GuideManager::removeGuide();
        match.demo_tutorial_count = 0;
    }
}

std::optional<Vec2> MatchView::skillPanel(const court::Player& player) const
{
    if (player.team_id != match.userTeam)
        return std::nullopt;
    const Widget& glow = panels.at(std::size_t(player.position_id))->glow;
    return ownPoint(glow.screenPoint({glow.size().width / 2, glow.size().height / 2}));
}

void MatchView::showSubstitute(int team, const court::Player& out, const court::Player& in, int n)
{
    const double x = team == 0 ? nameMargin : size().width - nameMargin;
    const Vec2 place{x, size().height / 2 - n * nameGap}, outside{x, -size().height / 4};
    Node& names = *substitutes.at(std::size_t(team));
    // `way` is a function because the band and the name each need an action of their own; it is
    // called once for either.
    const auto show = [&names](const std::shared_ptr<Label>& name, Vec2 from, const auto& way) {
        int z = 0; // no band covers a name
        for (const std::shared_ptr<Node>& part : {bandBelow(*name), std::shared_ptr<Node>(name)}) {
            part->setPosition(from);
            part->run(way());
            names.add(part, z++);
        }
    };
    // The old name falls from 1.5 to 2 seconds. The new one starts at 2, arrives at 2.5 and is
    // removed at 4, so the two don't cross.
    show(nameOf(out, mylib::redColor), place, [&] {
        return act::sequence({act::delay(outWaits), act::moveTo(nameMoves, outside), act::removeSelf()});
    });
    show(nameOf(in, mylib::greenColor), outside, [&] {
        return act::sequence(
            {act::delay(inWaits), act::moveTo(nameMoves, place), act::delay(inStays), act::removeSelf()});
    });
}

void MatchView::cleanSubsInfo()
{
    for (Node* const names : substitutes)
        names->removeChildren();
}

// --- between the turns

void MatchView::showVersus(const Ended& ended)
{
    add(std::make_shared<MatchVsLayer>(match, ended), ZORDER_FADE_MASK);
}

void MatchView::showQuarter(int quarter, const Ended& ended)
{
    // `ended` is captured by value, since the layer calls this after showQuarter() has returned.
    const auto next = [this, quarter, ended] {
        ended();
        goThere();
        if (quarter > 1) // who skips the first one before its jump ball hasn't been taught yet
            teach();
    };
    add(std::make_shared<MatchQuarterLoadingLayer>(quarter, next), ZORDER_FADE_MASK);
}

// The story comes first; when it has been told, it resumes the match.
void MatchView::tippedOff()
{
    const bool hasStory = GuideManager::isStory(stageId);
    // A finger that lies on a button now would open a panel, which takes the place of what is told.
    if (hasStory || GuideManager::isGuide())
        touches::takeOver(*this);
    if (!hasStory)
        return teach();
    GuideManager::guideStory(stageId); // if it can't be told, nobody would resume the match
    match.pauseGame();
}

void MatchView::turnEnded()
{
    const int rest = match.usersTeam().team_subs_cd;
    // The rest grows only when a new exchange has set it: from 0 to 5 is a substitution, from 5 to
    // 4 just a turn gone by. It is stored in every turn, also when no tutorial runs, so that the
    // comparison stays right.
    const bool hasSubstituted = rest > std::exchange(substitutionRest, rest);
    if (!hasSubstituted || !GuideManager::isSection(mode::jrv_battle) || !GuideManager::isScript())
        return;
    GuideManager::state().guideID = rowAfterSubstitution;
    controls.forceExit();
    GuideManager::guideScript();
}

// --- the tutorial

// The first matches in the league and in the Three Kingdoms.
void MatchView::teach()
{
    // Several ways lead here: the jump ball, a later quarter and the resumed match. Only the first
    // call says anything.
    if (std::exchange(isTaught, true))
        return;
    if (GuideManager::isSection(mode::jrv_battle))
        GuideManager::guideScript();
    if (!GuideManager::isSection(mode::sanguo_battle))
        return;
    controls.forceExit();
    GuideManager::guideMainScene(controls.exit);
}

void MatchView::captionEnded()
{
    // The constructor has held the match until now. This stop has the next row read, after which
    // goOn() lets the match run.
    if (lesson)
        lesson->stop();
}

// The opponents' skills; his own the user casts himself.
bool MatchView::teachesSkill(const court::Player& player)
{
    if (!lesson || player.team_id == match.userTeam || !GuideManager::isScript())
        return false;
    // Returning true means that the lesson uses the skill itself, after the row. The pointer is
    // already cleared when useSkill() runs.
    lesson->stop([this] { std::exchange(match.playerSkill, nullptr)->useSkill(); });
    return true;
}

void MatchView::showTurnEvent(std::string_view text, const Ended& closed)
{
    // In the demo match the tutorial's next row is read in place of `text`.
    if (lesson)
        return lesson->stop(closed);
    eventRead = closed;
    GuideManager::guideDialog(text);
}

void MatchView::turnEventRead()
{
    // Emptied before the call, so that the callback may lead to a new event without losing it, and
    // a second report does nothing.
    if (const Ended read = std::exchange(eventRead, {}))
        read();
}
