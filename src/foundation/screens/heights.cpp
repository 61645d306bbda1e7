/*
 * Searches the running scene's direct children for the highest screen.
 */
#include "foundation/screens/heights.h"

#include <algorithm>

#include "engine/stage/stage.h"
#include "foundation/screens/screen.h"

int heights::usual()
{
    int height = 0;
    if (const auto scene = stage::runningScene())
        for (const auto& child : scene->children())
            if (child->z() >= window && dynamic_cast<const Screen*>(child.get()))
                height = std::max(height, child->z());
    // Stays 0 without a scene or when all its screens lie below window.
    return height;
}
