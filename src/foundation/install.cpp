#include "foundation/install.h"

#include <bit>

#include "core/random.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/global_config.h"
#include "foundation/icon_manager.h"
#include "foundation/mylib.h"
#include "foundation/native.h"
#include "foundation/scene_manager.h"
#include "foundation/shader.h"
#include "match/simulation/match_report.h"

void foundation::install()
{
    SceneManager::forgetScreens();
    mylib::install();
    native::install();
    cShader::registerShader();
    cFX::install();
    cFX::setListener(SceneManager::notifyUpdateUI);
    IconManager::install();
    Global_Config::install();
    match_report::setTableSource(global_data::matchTables);
    match_report::setCosmeticRandom([](double seed) { chance::seed(std::bit_cast<std::uint64_t>(seed)); });
}
