// A player who is given drinks, on the card that he has in the roster. He drinks at once; what he has drunk
// is counted until the server hears of all of it in one request.
#pragma once

#include <array>
#include <cstddef>
#include <memory>
#include <string_view>

#include "growth/player_center_node_layer.h"

struct Drink {
    int id;
    std::string_view shortage; // what the user reads when he has none left
    double worth = 0;          // in experience or energy
    double held = 0;
};
using Drinks = std::array<Drink, 3>; // from the smallest

class DrinkingPlayer {
public:
    // Both outlive him. The second bar of the card, that of the fragments, shows what he gains by drinking.
    DrinkingPlayer(PlayerCenterNodeLayer& card, Drinks& drinks, std::string_view caption);
    virtual ~DrinkingPlayer(); // the roster may have the card back
    DrinkingPlayer(const DrinkingPlayer&) = delete;
    DrinkingPlayer& operator=(const DrinkingPlayer&) = delete;

    PlayerCenterNodeLayer& card;

    bool isThirsty() const;       // those who train drink nothing
    bool drink(std::size_t size); // false: he doesn't, and the user has read why
    // What the server refuses goes with the next request. When it hasn't answered, it is asked anew what he
    // has drunk, and he sits down anew.
    void send();
    using Amounts = std::array<int, 3>; // of each size
    const Amounts& unsent() const { return drunk; }
    void hasDrunk(const Amounts& amounts); // already, though the server doesn't know it yet

protected:
    static constexpr int effectOrder = 100; // above all parts of the card

    virtual bool accepts(const Drink& drink) const = 0;
    virtual void take(double worth) = 0;
    virtual void read(const Role& role) = 0;
    virtual void grow(double worth) = 0;
    virtual void show() = 0;
    virtual bool tell(const Value& amounts) = 0; // the server, of what he has drunk

    double unsentWorth() const;
    void showBar(std::string_view picture, double amount, double full);

    const Value id;
    LoadingBar& bar;
    Widget& label; // of the bar

private:
    void showTraining();

    Drinks& drinks;
    Amounts drunk{};
    const Vec2 labelPlace;
};
