// A match from the loading screen to its result.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/routine.h"
#include "engine/pictures/texture.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/basic_scene.h"
#include "match_screens/match_entry.h"
#include "match_screens/match_view.h"

class MatchScene : public BasicScene {
public:
    // The record with which scene_mode::battle opens: match (a court::MATCH_MODE), stage, isHome, club_id,
    // select_general_index and hadWon. What else it needs the server has sent before.
    explicit MatchScene(const Value& entry);

    void updateUI(std::string_view event, const Value& data) override;
    void onExit() override;
    void turnEventRead(); // what the tutorial has said after a turn

    // Ends the match, however far it is, and tells the server. When that has failed, the exit calls this
    // again; a match that the server refuses for good is left without a result.
    void matchFinished();

private:
    void matchUpdate(double seconds);
    Routine loadMatchResource();
    simulation::MatchReport& obtainReport();
    void startMatch();
    void tellThatItFailed();
    bool hasBrokenOff() const;
    void finishReport();
    bool tellHowItEnded();
    void showLateResult(const Value& settlement);

    const MatchEntry entry;
    std::weak_ptr<cUIBaseLayer> loadingLayer; // while the match is being loaded
    Routine loading;
    // Read while the last screen fades out, and held until the match shows them.
    const std::shared_ptr<std::vector<TexturePtr>> images = std::make_shared<std::vector<TexturePtr>>();
    simulation::MatchReport serverReport; // of a match that the server has decided
    std::string simulated, submitted;     // both teams, in JSON: as they play, and as the server is told
    int sanguoPitch = 0;
    MatchView* view = nullptr; // a child
    std::unique_ptr<court::Match> match;
    bool isLoaded = false;
    bool captionEnded = false; // of the demo match
    enum class State { playing, sending, refused, sent } state = State::playing;
    int refusals = 0;        // by the server, of how the match ended
    bool isVerified = false; // by a replay
};
