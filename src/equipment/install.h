// Registers the screens about equipment, when the game starts.
#pragma once

namespace equipment {

void install();

}
