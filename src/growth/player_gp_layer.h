// The peak form of a player, which some have: who he is then, what it adds to his attributes, and what it
// takes.
//
//     SceneManager::openLayer("PlayerGPLayer", {{"id", player}, {"item", card}}, answer, 1); // to evolve him
//     SceneManager::openLayer("PlayerGPLayer", {{"item", card}}, {}, 1); // to see what a GP card is for
//
// It answers with the player's new record when he has been evolved.
#pragma once

#include "engine/widgets/image.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/user/role.h"

class PlayerGPLayer : public BasicLayer {
public:
    PlayerGPLayer(const Value& subject, SceneManager::Answer evolved);
    void takeOver(const Screen& before) override;

private:
    void showForm();
    Widget& addPage(std::string_view layoutFile);
    void useShow();
    void sxShow();

    void createUp(const Role& role);
    void choosePage(int page);
    void lookEvolved();
    void onlySxShow();

    void evolve();
    void writeRecord(const Value& told) const;
    void celebrate();

    const SceneManager::Answer answer;
    const Value card; // the item
    const Value form; // its row in the table
    const Value player;
    const bool offersEvolution; // whether or not he has what it takes
    Widget& evolveButton;
    Image &priceTab, &attributesTab;
    Widget *price = nullptr, *attributes = nullptr; // the pages, while there are any
    int shownPage = 0;                              // 1 for the price, 2 for the attributes
};
