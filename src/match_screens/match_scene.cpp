/*
 * Runs a match from loading to its result. Loading is a routine that matchUpdate() resumes in
 * slices, frame by frame: it obtains a report, builds the match on it and then the view. After
 * that each frame drives match and view, until the view or a broken simulation leads to
 * matchFinished(), which plays out the simulation, closes the view and passes the report on.
 * `state` decides what a further call or a late answer of the server may still do.
 */
#include "match_screens/match_scene.h"

#include <array>
#include <set>
#include <stdexcept>
#include <utility>

#include "core/bridge.h"
#include "core/log.h"
#include "core/text.h"
#include "engine/stage/audio.h"
#include "foundation/data/global_data.h"
#include "foundation/device/game_config.h"
#include "foundation/device/native.h"
#include "foundation/effects/effects.h"
#include "foundation/popups/loading_layer.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/settings/game_save.h"
#include "foundation/settings/sound_manager.h"
#include "foundation/user/user_data.h"
#include "match/simulation/match_report.h"
#include "match_screens/battle_end.h"
#include "match_screens/opening/demo_match.h"
#include "match_screens/opening/prepare_match.h"
#include "match_screens/player_strength.h"
#include "match_screens/scene_game.h"
#include "match_screens/server_report.h"
#include "tutorial/guide_manager.h"

namespace {

using court::MATCH_MODE;
using game_config::Platform;

constexpr int ZORDER_CAPTION = 10500, ZORDER_RESULT_LAYER = 11000;
constexpr int mostRefusals = 2;
constexpr double frameBudget = 0.02; // seconds of loading, until the loading screen moves again

constexpr std::array<std::string_view, 4> largestImages{
    "stadium.png", "all_pitch_img.png", "all_player_portrait_130.png", "activeskill.png"};

// A phone doesn't fall asleep during a match.
void keepAwake(bool on)
{
    if (game_config::isApple(game_config::targetPlatform))
        bridge::call("AppController", "setIdleTimerDisabled", {{"idleEnable", on}});
}

// Of matches that the server has decided he may be shown one in which somebody has challenged him.
int userTeamOf(MATCH_MODE mode, const simulation::MatchReport& report)
{
    // Only the first team's name is compared. In a PVP match a user with another name gets team 1;
    // in the other modes he has team 0, whatever the names are.
    const bool isFirst = report.teamNames[0].text() == cUserData::user().user_name;
    return court::isPVPMatch(mode) && !isFirst ? 1 : 0;
}

// Each skill's own sound, and that of the user's strategist.
std::set<std::string> skillSounds(const court::Match& match)
{
    // A set, so that a sound shared by several skills is named once. matchFinished() asks for the
    // same set again to unload what was preloaded.
    std::set<std::string> sounds{std::string(soundManager::SND_SFX_SKILLCAST)};
    for (const Value& row : global_data::skill_fx)
        if (const std::string sound = row["SOUND"].text(); !sound.empty())
            sounds.insert(sound + std::string(soundManager::SFX_EXT));
    if (const Value skill = match.report().junshiSkills[0].at(1))
        sounds.insert(skill.text() + std::string(soundManager::SFX_EXT));
    return sounds;
}

}

MatchScene::MatchScene(const Value& record)
    : BasicScene("sceneGame")
    , entry(record)
{
    keepAwake(true);
    // The callback holds its own share of `images`, so it doesn't need the scene when the picture
    // arrives. The names are literals and stay valid as long.
    for (const std::string_view image : largestImages) // they would stop the loading screen
        textures::loadInBackground(
            image, [image, kept = images](bool) { kept->push_back(textures::load(image)); });
    const auto cover = mylib::addLoadingInfoLayer();
    add(cover, ZORDER_RESULT_LAYER);
    loadingLayer = cover;
    loading = loadMatchResource();
    everyFrame([this](const Tick& tick) { matchUpdate(tick.step); });
    if (entry.mode == MATCH_MODE::DEMO) { // its caption covers the loading instead
        cover->setVisible(false);
        inMiddle(*this, cFX::createGuideDialog(1), {}, ZORDER_CAPTION);
    }
}

void MatchScene::onExit()
{
    BasicScene::onExit();
    keepAwake(false);
}

void MatchScene::matchUpdate(double seconds)
{
    // The weak pointer also says which phase this is: while it can be locked, the frame belongs to
    // the loading.
    if (const auto cover = loadingLayer.lock()) {
        const double begin = clocks::monotonic();
        // At least one step is made per frame, however long it takes. Once 0.02 seconds are
        // exceeded the rest waits for the next frame.
        while (loading.resume())
            if (clocks::monotonic() - begin > frameBudget)
                return;
        loadingLayer.reset();
        // The routine sets isLoaded in its last line, so one that has ended without it has failed.
        if (!isLoaded) {
            cover->setZ(1); // below alerts
            return tellThatItFailed();
        }
        cover->removeSelf();
        startMatch();
    }
    if (!isLoaded)
        return;
    if (state == State::playing) // or the next quarter would be announced over the result
        match->update(seconds);
    // The update above can itself end the match through the view, so `state` is asked again.
    if (state == State::playing && hasBrokenOff())
        return matchFinished();
    view->update(seconds);
}

// --- loading

Routine MatchScene::loadMatchResource()
{
    // Comes first because it also fills `simulated`, which describePlayers() gets, and
    // sanguoPitch, which the arena gets. Each co_yield below is a point where matchUpdate() may
    // break off for this frame.
    simulation::MatchReport& report = obtainReport();
    match = std::make_unique<court::Match>(court::Setup{.report = report,
        .tables = court::Tables::ofGame(),
        .mode = entry.mode,
        .userTeam = userTeamOf(entry.mode, report),
        .clips = court::clipsOfFigure});
    describePlayers(*match, simulated);
    co_yield Value();
    view = &make<MatchView>(*match, entry, [this] { matchFinished(); });
    match->setView(view);
    co_yield Value();
    // The floor belongs to team 0 when the user plays at home, otherwise to team 1.
    const int home = match->team(entry.isHome ? 0 : 1).club();
    view->showArena(*match, {.place = {.club = home, .sanguoPitch = sanguoPitch}, .home = entry.isHome});
    // Yields before each player, so that the time is checked between them and the loading screen
    // can move.
    do
        co_yield Value();
    while (view->showNextPlayer());
    for (const std::string& sound : skillSounds(*match))
        audio::preload(sound);
    co_yield Value();
    for (const std::string_view sound : soundManager::all_assault)
        audio::preload(sound);
    co_yield Value();
    for (const std::string_view sound : soundManager::all_sfx)
        audio::preload(sound);
    images->clear();
    isLoaded = true;
}

// A PVP match arrives decided, and its report is kept in this scene. The others are simulated here
// from the prepared teams; their report belongs to the simulation, which goes on writing it while
// the match is shown.
simulation::MatchReport& MatchScene::obtainReport()
{
    if (court::isPVPMatch(entry.mode)) {
        serverReport = readServerReport(SceneManager::getKeepData("user_define_pvp_battle_report").text());
        simulated = serverReport.inputData;
        match_report::createPVPMatchTeams(serverReport);
        return serverReport;
    }
    const match_screens::PreparedMatch prepared = match_screens::prepareMatch(entry.record);
    submitted = prepared.submitted;
    if (entry.mode == MATCH_MODE::SANGUO)
        sanguoPitch = prepared.sanguoPitch;
    simulation::Simulation& simulation = match_report::beginMatch(prepared.simulated);
    // The first step must succeed before a match is built on the report. The exception leaves the
    // loading routine before isLoaded is set.
    if (!simulation.step(true))
        throw std::runtime_error("the match can't be decided: " + simulation.error());
    if (entry.mode == MATCH_MODE::DEMO)
        writeDemo(simulation);
    else
        simulated = prepared.simulated;
    return simulation.report();
}

void MatchScene::startMatch()
{
    if (entry.mode == MATCH_MODE::SANGUO)
        soundManager::playBackgroundMusic(text::format("KORVAN-%s-%02d.mp3", {"Sanguo", 1}));
    else
        soundManager::stopBackgroundMusic();
    if (entry.mode == MATCH_MODE::DEMO)
        beginDemo(*match);
    else
        match->start();
    view->goThere();
    // The caption may have ended during the loading, when there was no view to tell. updateUI()
    // has only noted it then.
    if (captionEnded)
        view->captionEnded();
}

void MatchScene::tellThatItFailed()
{
    // The mode is copied, so the button's action doesn't touch this scene.
    mylib::showAlert("比赛加载失败，\n请稍后再试。", [mode = entry.mode] { sceneGame::leave(mode); });
}

// --- the end

// The simulation can't go on, so nobody knows how the match would have ended.
bool MatchScene::hasBrokenOff() const
{
    return !court::isPVPMatch(entry.mode) && !match_report::currentMatch()->error().empty();
}

void MatchScene::matchFinished()
{
    // A match that was refused may come through here again, but one that is being sent or has been
    // sent may not. After two refusals the next call just leaves.
    if (state == State::sending || state == State::sent)
        return;
    if (refusals >= mostRefusals)
        return sceneGame::leave(entry.mode);
    // Set before anything else, so that a call arriving during the steps below returns at once.
    state = State::sending;
    cGameSave::save_record();
    soundManager::stopBackgroundMusic();
    for (const std::string& sound : skillSounds(*match))
        audio::unload(sound);
    finishReport();
    match->pauseGame();
    view->close();
    // Asked after finishReport(), which may be the first to run into the error. `state` stays at
    // sending, so later calls do nothing.
    if (hasBrokenOff())
        return tellThatItFailed();
    // Stays false unless tellHowItEnded() comes back with true. Whatever goes wrong in between
    // counts as refused, and the exit can try again.
    bool isTold = false;
    errors::guard("end of the match", [&] { isTold = tellHowItEnded(); });
    state = isTold ? State::sent : State::refused;
    if (isTold)
        view->leaveCourt();
}

// What the user hasn't played is decided at once.
void MatchScene::finishReport()
{
    if (!court::isPVPMatch(entry.mode)) {
        simulation::Simulation& simulation = *match_report::currentMatch();
        // Ends when the match is decided or when an error stops it. The error is only logged here;
        // matchFinished() then finds it through hasBrokenOff().
        while (simulation.step(false)) { }
        if (!simulation.error().empty())
            logging::write("coroutine :gen report error , " + simulation.error());
    }
    sceneGame::played() = {entry.mode, match->report(), simulated};
}

bool MatchScene::tellHowItEnded()
{
    if (entry.mode == MATCH_MODE::DEMO) {
        SceneManager::tranforScene(scene_mode::pick_name);
        return true;
    }
    if (court::isPVPMatch(entry.mode)) {
        sceneGame::openMatchResultLayer();
        return true;
    }
    // Says nothing about the match itself: it is true in a debug version or on a test server.
    const bool isSuspicious = cTools::isDebugVersion() || cUserData::isOnTestServer();
    // The exchange comes last in the condition, so the flag is set only when a replay really
    // follows. A second attempt to send doesn't replay the match again.
    if (!game_config::NO_VERIFY_PVE && isSuspicious && !std::exchange(isVerified, true))
        verifyMatch(match->report(), submitted);
    return submitMatch(entry, match->report(), submitted);
}

// The request has been given up already. A match that is still played has sent none: then the answer belongs
// to an earlier one.
void MatchScene::showLateResult(const Value& settlement)
{
    if (state != State::refused)
        return;
    view->leaveCourt();
    sceneGame::openMatchResultLayer(settlement);
}

// --- the tutorial

void MatchScene::updateUI(std::string_view event, const Value& data)
{
    // The same event has two meanings: during sending it is the awaited answer, at any other time
    // a late one.
    if (event == SceneManager::matchSettled && state != State::sending)
        return showLateResult(data);
    if (event == SceneManager::matchSettled)
        return sceneGame::openMatchResultLayer(data);
    // Only a number other than 0 counts as a refusal.
    if (event.ends_with("BattleEndReq") && data.integer() != 0)
        ++refusals;
    if (event != "animation" || data["type"].text() != "end" || data["animation"].text() != "zimu_KC")
        return;
    captionEnded = true;
    if (isLoaded)
        view->captionEnded();
}

void MatchScene::turnEventRead()
{
    // Before the loading has ended `view` may still be null.
    if (isLoaded)
        view->turnEventRead();
}
