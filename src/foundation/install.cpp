#include "foundation/install.h"

#include <bit>
#include <cstdint>

#include "core/random.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/mylib.h"
#include "foundation/native.h"
#include "foundation/scene_manager.h"
#include "foundation/shader.h"
#include "foundation/unlocking.h"
#include "match/simulation/match_report.h"

void foundation::install()
{
    SceneManager::forgetScreens();
    mylib::install();
    native::install();
    cShader::registerShader();
    cFX::install();
    cFX::setListener(SceneManager::notifyUpdateUI);
    SceneManager::hooks().isModeUnLock = [](int id) { return Global_Config::isModeUnLock(id); };
    chance::seed(chance::now());
    match_report::setTableSource(global_data::matchTables);
    match_report::setCosmeticRandom([](double seed) { chance::seed(std::bit_cast<std::uint64_t>(seed)); });
}
