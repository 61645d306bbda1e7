// The roster: a card for every player whom the user has, or has fragments of. A tap on a card leads to the
// player, signs him, or shows where his fragments are won.
//
// The player screens are opened by name with {id}, and tell the roster through their answer what it should
// do:
//
//     answer("changed");  the players' records have changed: the cards show them anew
//     answer("closed");   the user comes back to the roster, which has been hidden
//
// The screens on which players drink take the roster's place and borrow its cards, which they find in
// scrolltb(). They give them back by opening a new roster:
//
//     SceneManager::openLayer<PlayerCenterMainLayer>(cards);
#pragma once

#include <cstddef>
#include <map>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/widgets/scroll_view.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/controls.h"
#include "growth/player_center_node_layer.h"

class PlayerCenterMainLayer : public BasicLayer {
public:
    using Card = PlayerCenterNodeLayer;
    using Cards = std::vector<std::shared_ptr<Card>>; // in the roster's order; none where one is still due

    explicit PlayerCenterMainLayer(std::shared_ptr<Cards> cards = std::make_shared<Cards>());
    static std::shared_ptr<Cards> scrolltb(); // of the latest roster, as long as somebody has them

    void updateScrollView();                // players have changed
    void updataRedPoint();                  // what the user can do for them has changed
    void updataShowUp(const Value& places); // the lineup that attacks has changed: ten {role_template_id}
    void updateUI(std::string_view event, const Value& data) override;
    bool showAnew() override;
    void teach(); // what the tutorial has to say when the scene is entered

private:
    enum class Scroll { keep, toTop };

    void wireButtons();
    void setLineup(const Value& places);

    void buildCards();
    void showCard(std::size_t index);
    void showTab(Scroll scroll);
    void refresh();
    bool areCardsUpToDate() const;

    void open(const Card& card);
    void openPlayer(const Value& id);
    void recruit(const Card& card);
    void openSources(const Card& card);
    void openDrinks(std::string_view screen);
    void openLineup();
    void openTactics();
    SceneManager::Answer listener();

    void pointAt(const Card* card);
    void teachAfterTab();

    const std::shared_ptr<Cards> cards;
    ScrollView& grid;
    Widget &closeButton, &expButton, &powerButton, &taticsButton;
    players::FreeSkills free;
    std::map<int, std::size_t> showPos;                          // places in the lineup, by player
    const Card *recruitButton = nullptr, *equipButton = nullptr; // whom the tutorial speaks of
    Tabs tabs;                                                   // of positions; the first is for all
};
