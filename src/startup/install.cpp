#include "startup/install.h"

#include "core/files.h"
#include "protocol/hooks.h"
#include "startup/login_install.h"
#include "startup/update/package_folder.h"

void startup::install()
{
    installLogin();
    cNetwork::hooks().assetsDownLoad.manifestFile = [] {
        const std::string file = packageFolder::savedManifest();
        return files::exists(file) ? file : "";
    };
}
