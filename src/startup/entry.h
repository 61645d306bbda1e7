// The first that runs when the game starts as it does on a phone.
#pragma once

#include <string_view>

namespace cEntry {

// Shows an empty scene and leads to the update. The stage is open by then.
void start();

// Old phones have little memory: their pictures get fewer colours.
void adaptToDevice();
bool hasLittleMemory(std::string_view model);

}
