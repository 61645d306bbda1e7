#pragma once

namespace shop {

void install(); // at start-up: from then on everybody can open the shops and what belongs to them

}
