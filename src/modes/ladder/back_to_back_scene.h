// The back-to-back ladder: fifteen opponents in a row, each with a card, and what it takes to begin anew.
#pragma once

#include <array>

#include "engine/widgets/scroll_view.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/basic_scene.h"
#include "modes/ladder/game_round_layer.h"
#include "modes/ladder/record.h"

class BackToBackScene : public BasicScene {
public:
    BackToBackScene();

    void updateUI(std::string_view event, const Value& data) override;
    void onEnter() override;
    void onTransitionFinish() override;
    void onExit() override;
    bool showAnew() override;

private:
    void showTries();
    void showRounds();
    void scrollToCurrent();
    void rememberPlace() const;
    void showRules();
    void enterShop();
    void leave();
    void onObtainAward(const Value& reply) const; // a draw has changed the chests
    void showChests() const;

    void newGame();
    void offerSchedule();
    void endOffer();
    bool tryStartNewSchedule(); // whether it has begun
    void offerTries();

    const Value visit; // its scrollView_x: where he has left the cards, and where the next visit begins
    BasicLayer& layer;
    ScrollView& list;
    Widget& newGameButton;
    std::array<GameRoundLayer*, ladder::rounds> cards{}; // none while no schedule is running
    bool offersAtOnce = false;                           // a new schedule, since there is nothing else to do
};
