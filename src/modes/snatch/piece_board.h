// The pieces of god equipment around what they make. Those that the user lacks are grey.
#pragma once

#include <functional>
#include <vector>

#include "engine/widgets/widget.h"

namespace snatch {

class PieceBoard {
public:
    // Both are called when the user taps the one or the other.
    PieceBoard(Widget& area, std::function<void()> onEquipment, std::function<void(int piece)> onPiece);

    void show(const Value& equipment);
    bool complete() const; // he holds every piece of it

    // Composing: the pieces meet in the middle. Their pictures are drawn first, for the effect to show.
    void savePieces();
    void playComposing();
    void showPieces(bool on);

private:
    void showPiece(std::size_t place);
    void celebrate(std::size_t place);
    Widget& icon(std::size_t place) const; // counted from 0

    Widget& area;
    const std::function<void()> onEquipment;
    const std::function<void(int piece)> onPiece;
    std::vector<Widget*> boards; // for three pieces, for four and for five
    Widget* board = nullptr;     // the one that is shown
    std::vector<int> pieces;
};

}
