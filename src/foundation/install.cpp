/*
 * Hands callbacks to the scene manager, the effects and the match report, registers the shader and
 * seeds the random numbers.
 */
#include "foundation/install.h"

#include <bit>
#include <cstdint>

#include "core/random.h"
#include "foundation/data/global_data.h"
#include "foundation/device/native.h"
#include "foundation/device/shader.h"
#include "foundation/effects/effects.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/unlocking.h"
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
    // The 64 bits of the double are taken over unchanged. A conversion to a whole number would
    // turn 0.25 and 0.5 into the same seed, 0.
    match_report::setCosmeticRandom([](double seed) { chance::seed(std::bit_cast<std::uint64_t>(seed)); });
}
