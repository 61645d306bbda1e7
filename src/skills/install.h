// Makes the screens of this folder known to the scene manager.
#pragma once

namespace skills {
void install();
}
