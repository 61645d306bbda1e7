/*
 * Reads the kept ladder record without changing it; record() fetches it, and the others work on
 * the one they are handed, with rounds counted from 1.
 */
#include "modes/ladder/record.h"

#include "foundation/scenes/scene_manager.h"

namespace ladder {

Value record()
{
    return SceneManager::getKeepData("pve.BackToBackInfoRes");
}

bool isRunning(const Value& record)
{
    return record.has("my_role_vec") && !record["target_user_vec"].empty();
}

int currentRound(const Value& record)
{
    return record["index"].integer() + 1;
}

Value opponent(const Value& record, int round)
{
    return record["target_user_vec"].at(std::size_t(round));
}

Chest chest(const Value& record, int round)
{
    const int bit = 1 << (round - 1);
    const bool isDrawn = record["award_status"].integer() & bit;
    const bool isDrawnAgain = record["second_award_status"].integer() & bit;
    // Round 3 tests the value 4 in both masks. The second mask without the first counts as closed,
    // whatever the index says.
    if (isDrawn && isDrawnAgain)
        return Chest::done;
    if (isDrawnAgain || record["index"].integer() < round)
        return Chest::closed;
    return isDrawn ? Chest::drawnOnce : Chest::ready;
}

}
