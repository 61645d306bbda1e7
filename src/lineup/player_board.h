// A board on which the user lines players up: he drags their cards from the strip of those who are free onto
// the places where they play, from one place to another, and back.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "core/value.h"
#include "engine/widgets/widget.h"
#include "foundation/effects/effect.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/draggable.h"
#include "foundation/user/role.h"
#include "lineup/team_record.h"

// The card of one player.
class PlayerCard : public Draggable {
public:
    void setInfo(const Value& role); // nobody: the card is hidden
    const Role& getInfo() const { return player; }
    void letDrag(bool on) { canBeDragged = on; }
    bool takesTouches() const override { return canBeDragged; }

protected:
    PlayerCard(Node& screen, std::string_view layout);

    const std::shared_ptr<Widget> card;

private:
    virtual void fill(const Role& role) = 0;

    Role player;
    bool canBeDragged = true;
};

// It stands as a member in its screen, whose layout has tabs for the positions, the strip with its arrows,
// and places from the point guard to the centre, first those of the starters. Here places count as in a
// lineup.
class PlayerBoard {
public:
    static constexpr std::size_t strip = lineup::places; // comes after the places
    static constexpr int allPlayers = 1; // the first tab; the others run from the point guard to the centre

    struct Looks {
        std::function<std::shared_ptr<PlayerCard>()> card; // a new one
        std::function<EffectPtr()> light;                  // over places that would take the dragged player
        int stripLight;                                    // opacity of the strip when it would do so
    };
    struct Rules {
        std::size_t places;     // how many of a lineup's are to be filled
        bool exchanges = false; // whoever has to make room takes the other's place if he can, else he is free
        std::function<bool(std::size_t place, std::size_t home)> isLit = [](auto, auto) { return true; };
        std::function<bool(const Value& player, std::size_t target)> allows
            = [](auto&, auto) { return true; };
    };
    struct Handlers {
        std::function<void()> changed = [] {}; // the lineup
        std::function<void()> tabChosen = [] {};
        std::function<void(const Value& player)> taken = [](const Value&) {};
        std::function<void()> refused = [] {};
    };
    PlayerBoard(Node& screen, Looks looks, Rules rules, Handlers handlers);

    void show(std::vector<Value> players, std::vector<Value> lineup); // who can be dragged, who has a place
    void field(std::vector<Value> lineup);                            // of the same players
    const std::vector<Value>& lineup() const { return fielded; }      // nobody on an empty place
    void chooseTab(int tab) { tabs.choose(tab); }
    void turnTo(int page); // of the strip, from 0; the nearest one that has somebody
    void letDrag(bool on);

    Widget& area(std::size_t place) const { return *areas[place]; }
    // Those who are free come first; the rest of the cards are nobody's.
    const std::vector<PlayerCard*>& stripOfCards() const { return stripCards; }

private:
    void addPlace(std::size_t place);
    void addStrip();
    PlayerCard& addCard(std::size_t home, Vec2 onScreen);

    bool isFielded(const Role& player) const;
    static bool takes(std::size_t target, const Value& player, std::size_t home);
    void showLineup();
    void showTargets(const Value& player, std::size_t home);
    void hideTargets();
    bool drop(const PlayerCard& card, std::size_t home, Vec2 finger);
    void put(const Value& player, std::size_t home, std::size_t target);

    Node& screen;
    const Looks looks;
    const Rules rules;
    const Handlers handlers;
    std::vector<Value> players, fielded;
    std::array<Widget*, strip + 1> areas{}; // none for places that aren't to be filled
    std::vector<Node*> lights;              // over the places
    std::vector<PlayerCard*> cards, stripCards;
    int page = 0;
    Tabs tabs;
};
