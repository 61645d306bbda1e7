// Feeds superstar stones to a player. Each brings him closer to the next superstar level, which makes all his
// attributes better. A tap uses one stone; while the finger stays, one follows the other.
#pragma once

#include <memory>
#include <string>

#include "engine/widgets/bars.h"
#include "foundation/effects/effect.h"
#include "players/player_screen.h"

class BigStarLayer : public PlayerScreen {
public:
    BigStarLayer(const Value& argument, const SceneManager::Answer& answer);

    void updateUI(std::string_view event, const Value& data) override;
    bool showAnew() override;

private:
    int level() const;
    double points() const;

    void showPlayer();
    void updateShow();
    void showPoints();
    void showStones();
    void showBonuses();
    void setBar(double percent);
    void moveBar(double seconds);

    void listenToFinger();
    void press(bool on);
    void holdStone(double seconds);
    void useStone();

    static void offerShop();

    void takeReply();
    void floatGain(double gained);
    void PlayUpLevel();
    void goBack();

    Widget &main, &stone;
    const std::shared_ptr<Widget> success; // what a new level has brought
    LoadingBar& bar;
    EffectPtr barEnd;
    double barGoal = 0, barTime = 0;

    int shownLevel = 0;
    double shownPoints = 0;
    Value next; // the row of the next level; nothing at the highest
    bool pressed = false, usedByHolding = false;
    double untilNextUse;
    std::weak_ptr<Node> lastGain;
};
