// The snatch for god equipment: the user chooses some, sees which of its pieces he lacks, and takes them from
// others. When he has them all he composes it.
#pragma once

#include <string_view>
#include <vector>

#include "foundation/effects/effect.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/basic_scene.h"
#include "modes/snatch/piece_board.h"
#include "modes/snatch/search_panel.h"
#include "modes/snatch/shields.h"

class SnatchScene : public BasicScene {
public:
    // Kept under this name is the equipment that was chosen last: after a match the user finds it again.
    static constexpr std::string_view lastChoice = "mystical_snatch_layer";

    explicit SnatchScene(const Value& equipment); // or nothing, for the last one

    void updateUI(std::string_view event, const Value& data) override;
    bool showAnew() override;
    void updateTime() override;

private:
    struct Item { // of the list
        int equipment;
        std::shared_ptr<Widget> row;
    };

    void fillList();
    void showArrows();
    const Item* chosenItem() const; // none when it isn't listed
    void choose(int equipment);
    void markChosen();
    void showPieces(const Value& equipment);

    void seekPiece(int piece);
    void onTap(std::string_view button, std::function<void()> handler);

    void compose();
    void playComposing(const Value& equipment);
    void hearAnimation(const Value& event);
    void showDetail();
    void checkDisappear();

    BasicLayer& layer;
    ScrollView& list;
    Widget &upArrow, &downArrow;
    snatch::PieceBoard board;
    snatch::Shields shields;
    snatch::SearchPanel& search;
    std::vector<Item> items;
    EffectPtr choiceGlow, readyGlow;
    bool locked = false; // while something is composed and its card is shown
};
