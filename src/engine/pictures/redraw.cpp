/*
 * Keeps one flag, set from the start so that a first frame is due.
 */
#include "engine/pictures/redraw.h"

namespace {

bool outOfDate = true;

}

void stage::invalidate()
{
    outOfDate = true;
}

bool stage::isOutOfDate()
{
    return outOfDate;
}

void stage::beginPicture()
{
    outOfDate = false;
}
