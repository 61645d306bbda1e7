// What the catalogue tells of an entry. The cards of players and generals lead on to where these are won.
#pragma once

#include <memory>

#include "foundation/screens/basic_layer.h"
#include "foundation/screens/heights.h"

namespace catalogue {

class PlayerCard : public BasicLayer {
public:
    explicit PlayerCard(const Value& player);

private:
    void showAttributes(const Value& row);
    void showTalents(const Value& row);
    void showGeneral(const Value& player);
};

class GeneralCard : public BasicLayer {
public:
    explicit GeneralCard(const Value& skill);

private:
    void showPlayer(const Value& player);
};

class EquipmentCard : public BasicLayer {
public:
    explicit EquipmentCard(const Value& equipment);
};

template <class Card> void openCard(const Value& id)
{
    stage::runningScene()->add(std::make_shared<Card>(id), heights::popup);
}

}
