// The back-to-back ladder: fifteen opponents in a row, each with a card, and what it takes to begin anew.
#pragma once

#include <array>
#include <optional>

#include "engine/scroll_view.h"
#include "foundation/basic_layer.h"
#include "foundation/basic_scene.h"
#include "modes/ladder/game_round_layer.h"
#include "modes/ladder/record.h"

class BackToBackScene : public BasicScene {
public:
    // Where the user has left the cards; the next visit begins there. None after a login.
    static std::optional<double> scrollView_x;

    BackToBackScene();

    void updateUI(std::string_view event, const Value& data) override;
    static void onObtainAward(const Value& reply); // shows what a draw has made of the chests

    void onEnter() override;
    void onTransitionFinish() override;
    void onExit() override;

private:
    void showTries();
    void showRounds();
    void scrollToCurrent();
    void showRules();
    void enterShop();
    void leave();

    void newGame();
    void offerSchedule();
    void endOffer();
    void tryStartNewSchedule();
    void offerTries();

    BasicLayer& layer;
    ScrollView& list;
    Widget& newGameButton;
    std::array<GameRoundLayer*, ladder::rounds> cards{}; // none while no schedule is running
};
