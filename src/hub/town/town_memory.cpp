/*
 * Holds the one TownMemory, made at first use and never destroyed.
 */
#include "hub/town/town_memory.h"

TownMemory& townMemory()
{
    static TownMemory& memory = *new TownMemory;
    return memory;
}
