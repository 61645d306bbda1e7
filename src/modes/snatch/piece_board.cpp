/*
 * Shows equipment on one of three prepared layouts, chosen by its number of pieces. show() sets
 * the pieces and the board together, and the other methods work on that pair. For composing, the
 * pictures are saved while the pieces are on view, and then the effect takes their place until
 * showPieces(true) brings them back.
 */
#include "modes/snatch/piece_board.h"

#include <algorithm>
#include <utility>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "modes/snatch/god_pieces.h"

namespace snatch {

namespace {

constexpr std::size_t fewestPieces = 3;
constexpr double beforeCelebration = 0.2; // seconds

}

PieceBoard::PieceBoard(
    Widget& ownArea, std::function<void()> equipmentTapped, std::function<void(int piece)> pieceTapped)
    : area(ownArea)
    , onEquipment(std::move(equipmentTapped))
    , onPiece(std::move(pieceTapped))
{
    inMiddle(area, cFX::createGodSnatchAni(1));
    // The order matters: show() gives index 0 to three pieces, index 1 to four and index 2 to
    // five.
    for (const char* const layout :
        {"Mystical_Equipment_ScrollView_Compound_03.json", "Mystical_Equipment_ScrollView_Compound_02.json",
            "Mystical_Equipment_ScrollView_Compound_01.json"}) {
        const auto made = inMiddle(area, layouts::get(layout));
        made->setAnchor({0.5, 0.5});
        made->setVisible(false);
        made->get<Widget>("Background_Icon").onTap(onEquipment);
        boards.push_back(made.get());
    }
}

void PieceBoard::show(const Value& equipment)
{
    pieces = piecesOf(equipment);
    // With fewer than three pieces or more than five no layout fits, and the board stays null.
    // complete() is then false, and showPieces() does nothing.
    board = nullptr;
    for (std::size_t n = 0; n < boards.size(); ++n) {
        const bool fits = pieces.size() == n + fewestPieces;
        boards[n]->setVisible(fits);
        if (fits)
            board = boards[n];
    }
    if (!board)
        return;
    board->get<Widget>("Figure_Property_Background/Text_01")
        .setText(global_data::equip[equipment]["equip"].text());
    IconManager::loadItem(board->get<Widget>("Background_Icon"), equipment);
    for (std::size_t place = 0; place < pieces.size(); ++place)
        showPiece(place);
}

bool PieceBoard::complete() const
{
    return board && std::ranges::all_of(pieces, [](int piece) { return countOf(piece) > 0; });
}

// Needs a board that is shown. Places count from 0 but widgets from 01, so place 2 is
// Background_Icon_03.
Widget& PieceBoard::icon(std::size_t place) const
{
    return board->get<Widget>(text::format("Background_Icon_%02d", {double(place + 1)}));
}

void PieceBoard::showPiece(std::size_t place)
{
    const int piece = pieces[place], count = countOf(piece);
    IconManager::loadItem(icon(place), piece);
    setGrey(icon(place), count == 0);
    // The piece is captured by value, as the list changes with the next equipment.
    icon(place).onTap([this, piece] { onPiece(piece); });
    board->get<Widget>(text::format("Figure_Property_Background_%02d/Number_01", {double(place + 1)}))
        .setText(text::format("%d/1", {count}));
    // Comes last, because celebrating saves a picture of the icon that was loaded above.
    if (SceneManager::getKeepData("equip_god_item")["res_id"] == Value(piece))
        celebrate(place);
}

// It was won in the last match.
void PieceBoard::celebrate(std::size_t place)
{
    // Forgotten at once, so that the next show() doesn't celebrate it again.
    SceneManager::keepData("equip_god_item", {});
    IconManager::savePng(icon(place), "tmp/god_piece_item.png");
    // The icon is looked up now and not after the delay, when another board may be on view.
    area.after(beforeCelebration, [&won = icon(place)] { inMiddle(won, cFX::createGodSnatchAni(4)); });
}

// --- composing

void PieceBoard::savePieces()
{
    // The files count from 1, in the order of the places.
    for (std::size_t place = 0; place < pieces.size(); ++place)
        IconManager::savePng(icon(place), text::format("tmp/god_equip_item%d.png", {double(place + 1)}));
}

void PieceBoard::playComposing()
{
    showPieces(false);
    inMiddle(area, cFX::createGodComposeAni(int(pieces.size())));
}

void PieceBoard::showPieces(bool on)
{
    for (std::size_t place = 0; board && place < pieces.size(); ++place)
        icon(place).setVisible(on);
}

}
