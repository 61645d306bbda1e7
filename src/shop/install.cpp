#include "shop/install.h"

#include "foundation/scene_manager.h"
#include "shop/get_package_layer.h"

void shop::install()
{
    SceneManager::registerLayer<GetPackageLayer>("GetPackageLayer");
}
