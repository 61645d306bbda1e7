#include "foundation/install.h"

#include "foundation/effects/effects.h"
#include "foundation/global_config.h"
#include "foundation/icon_manager.h"
#include "foundation/mylib.h"
#include "foundation/native.h"
#include "foundation/scene_manager.h"
#include "foundation/shader.h"

void foundation::install()
{
    mylib::install();
    native::install();
    cShader::registerShader();
    cFX::install();
    cFX::setListener(SceneManager::notifyUpdateUI);
    IconManager::install();
    Global_Config::install();
}
