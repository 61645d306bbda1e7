/*
 * Keeps a quarter's turns and time in step: 30 turns give 720.
 */
#include "foundation/game_config.h"

namespace game_config {

void changeMatchQuarterLength(int turns)
{
    MATCH_QUARTER_TURN = turns;
    MATCH_QUARTER_TIME_LENGTH = turns * 24;
}

}
