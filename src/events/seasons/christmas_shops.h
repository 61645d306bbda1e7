// What can be bought at Christmas: goods for the balls that matches bring, and equipment for gold and
// diamonds.
#pragma once

#include <map>

#include "events/seasons/christmas_layer.h"

class ChristmasShopPage : public EventPage {
protected:
    ChristmasShopPage(ChristmasLayer& shownIn, std::string_view layout);

    struct Goods {
        int id; // of the row in the table
        Value row;
        Value state; // has_buy: sold out
        Widget* cell;
    };
    void offer(bool forItems, std::size_t places);
    virtual void paid(const Goods& goods) = 0; // the user has them

    ChristmasLayer& window;
    std::vector<Goods> assortment;

private:
    void show(const Goods& goods);
    void ask(const Goods& goods);
    void buy(const Goods& goods);
};

class BallShopPage : public ChristmasShopPage {
public:
    explicit BallShopPage(ChristmasLayer& shownIn);

    void thingsChanged() override { showBalls(); }

private:
    void paid(const Goods& goods) override;
    void showBalls();
    static std::shared_ptr<Node> chapterRewards();
};

class EquipmentShopPage : public ChristmasShopPage {
public:
    explicit EquipmentShopPage(ChristmasLayer& shownIn);

private:
    void paid(const Goods& goods) override;
    void showState(const Goods& goods);

    std::map<int, int> bought; // how often, by the goods' ids
};
