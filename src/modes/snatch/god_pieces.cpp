/*
 * Joins the equipment table with what is kept of the server's answers. Nothing is cached here:
 * each call reads the kept data again, so a change there shows at the next call.
 */
#include "modes/snatch/god_pieces.h"

#include <algorithm>
#include <string>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/data/table_cells.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/kept.h"

namespace snatch {

namespace {

constexpr std::size_t alwaysOffered = 3; // pieces
constexpr int mostTries = 15;            // that the server saves up

// A kept record of one piece is enough, whatever its count. Equipment without pieces is not
// offered.
bool isOffered(const Value& equipment)
{
    const auto pieces = piecesOf(equipment);
    return pieces.size() == alwaysOffered
        || std::ranges::any_of(pieces, [](int piece) { return bool(kept::sacredPiece(piece)); });
}

}

// The search panel also writes into this value, which is how a used ticket reaches triesLeft().
Value centre()
{
    return SceneManager::getKeepData("healthcenter.GodEquipCenterInfoRes");
}

int triesLeft()
{
    return std::max(0, centre()["search_count"].integer());
}

std::string triesText()
{
    // Just the lower end is bounded: 17 tries would read 17/15.
    return text::format("%d/%d", {triesLeft(), mostTries});
}

std::vector<int> piecesOf(const Value& equipment)
{
    std::vector<int> pieces;
    for (const Value& piece : global_data::cells(global_data::equip[equipment]["relation"]))
        if (piece.number() > 0)
            pieces.push_back(piece.integer());
    return pieces;
}

int countOf(int piece)
{
    return kept::sacredPiece(piece)["piece_num"].integer();
}

std::vector<int> offeredEquipment()
{
    std::vector<int> ids;
    for (const auto& [id, row] : global_data::inOrder(global_data::equip))
        if (IconManager::isGodMysical(row) && isOffered(id))
            ids.push_back(id);
    return ids;
}

}
