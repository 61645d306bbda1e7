#include "hub/town/new_functions.h"

#include <algorithm>
#include <iterator>

#include "engine/stage/stage.h"
#include "foundation/effects/effects.h"
#include "foundation/screens/heights.h"
#include "tutorial/guide_layer.h"
#include "tutorial/guide_overlay.h"
#include "tutorial/level_news.h"
#include "tutorial/new_guide_manager.h"

namespace {

constexpr int firstFunction = 11001;    // the guides before it have pages
constexpr double untilNext = 1;         // seconds
constexpr double besideTheEdge = 250;   // how far a building stands from the right edge, clear of the icons
constexpr double besideLeftIcons = 180; // where the middle of a building stands that they don't cover
constexpr double halfTheWords = 160;    // of the effect, at their widest
// Its clips for what stands at the edges, where they are moved onto the screen.
constexpr std::string_view atLeftEdge = "jihuo_zuo", atRightEdge = "jihuo_you";

// The map. At its start, all that lies on the bay is in view.
enum class Moves { no, toBuilding, toStartIfHidden };

struct Function {
    int guide;
    std::string_view control;
    Moves moves = Moves::no;
};
constexpr Function functions[]{
    {11001, "signButton"},
    {11002, "sanguoButton", Moves::toStartIfHidden},
    {11003, "powerupButton", Moves::toBuilding},
    {11004, "storeButton", Moves::toBuilding},
    {11005, "pvpButton", Moves::toBuilding},
    {11006, "clubButton", Moves::toBuilding},
    {11007, "trainButton", Moves::toBuilding},
    {11008, "backToBackButton", Moves::toStartIfHidden},
    {11009, "powerupButton", Moves::toBuilding},
    {11010, "contestButton", Moves::toBuilding},
};

void mark(int guide, TownMap& map, const TownControls& controls)
{
    const auto function = std::ranges::find(functions, guide, &Function::guide);
    if (function == std::end(functions))
        return;
    const Widget& control = controls[function->control];
    if (function->moves == Moves::toBuilding)
        map.keep(map.endAt(control) - besideTheEdge);
    else if (function->moves == Moves::toStartIfHidden && onScreen(control).centre().x < besideLeftIcons)
        map.keep(TownMap::INIT_SCROLL_X);
    const EffectPtr effect = cFX::createGuideNewFunctionOpen();
    effect->setPosition(onScreen(control).centre());
    if (effect->position().x < halfTheWords)
        effect->play(atLeftEdge, false);
    else if (effect->position().x > stage::visibleSize().width - halfTheWords)
        effect->play(atRightEdge, false);
    stage::runningScene()->add(effect);
}

}

void explainNextGuide(TownMap& map, const TownControls& controls)
{
    const NewGuideManager::Guide* const guide = NewGuideManager::next();
    if (!guide)
        return LevelNews::goOn();
    if (guide->id < firstFunction)
        return stage::runningScene()->add(std::make_shared<GuidePage>(guide->id), heights::overPopups);
    mark(guide->id, map, controls);
    NewGuideManager::finishNext();
    stage::runningScene()->after(untilNext, [] { LevelNews::goOn(heights::topmost); });
}
