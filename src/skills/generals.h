// What screens show of the Three Kingdoms' generals. Their skills can be carried by players; a skill's id is
// also that of its souls, and leads to its general's row in global_data::activeSkill_data.
#pragma once

#include <string>
#include <vector>

#include "core/value.h"
#include "engine/widgets/image.h"
#include "engine/widgets/text_label.h"

namespace generals {

// The user's skills and the campaign's stages. The ways to these screens have asked for them; whoever comes
// another way gets here what is missing.
void fetchMissing();

int highestLevel();                           // of their skills
std::string positionName(const Value& skill); // "控卫": who may carry it
std::string playerName(const Value& player);
std::string boundPlayer(const Value& skill); // by whom it is stronger

void showFigure(Image& image, const Value& skill); // all of him
// The skill's tag, which is explained while the finger is on it.
void showTag(Image& image, const Value& skill);
void addTag(TextLabel& name, const Value& skill); // behind the text, which has to stand there already

// Where his souls can be won: he is the first, second or third guardian of these cities. Sorted by city.
struct Source {
    Value city; // its id
    int guardian;
};
std::vector<Source> sources(const Value& skill);

}
