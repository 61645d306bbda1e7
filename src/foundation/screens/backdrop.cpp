/*
 * Centres a picture in a scene and scales it to cover.
 */
#include "foundation/screens/backdrop.h"

#include <algorithm>

#include "engine/widgets/image.h"

void addBackdrop(Scene& scene, std::string_view picture)
{
    auto& image = scene.make<Image>(picture, From::file);
    const Size screen = scene.size(), own = image.size();
    image.setPosition(screen.width / 2, screen.height / 2);
    // The larger ratio wins: 500x500 on 1000x800 gives 2, not 1.6.
    image.setScale(std::max(screen.width / own.width, screen.height / own.height));
}
