// Nothing is drawn while nothing has changed: whoever changes what can be seen says so here.
#pragma once

namespace stage {

void invalidate(); // draw the next frame anew; also from within draw, for pictures that change by themselves

// For the stage itself.
bool isOutOfDate();
void beginPicture(); // up to date, unless something that is drawn now changes by itself

}
