#include "hub/town/new_functions.h"

#include <algorithm>
#include <iterator>

#include "engine/stage.h"
#include "foundation/effects/effects.h"
#include "foundation/heights.h"
#include "tutorial/guide_layer.h"
#include "tutorial/guide_overlay.h"
#include "tutorial/new_guide_manager.h"

namespace {

constexpr int firstFunction = 11001;  // the guides before it have pages
constexpr double untilNext = 1;       // seconds
constexpr double besideTheEdge = 250; // how far a building stands from the right edge, clear of the icons
constexpr double halfTheWords = 160;  // of the effect, at their widest
// Its clips for what stands at the edges, where they are moved onto the screen.
constexpr std::string_view atLeftEdge = "jihuo_zuo", atRightEdge = "jihuo_you";

struct Function {
    int guide;
    std::string_view control;
    bool movesMap = false;
};
constexpr Function functions[]{
    {11001, "signButton"},
    {11002, "sanguoButton"},
    {11003, "powerupButton", true},
    {11004, "storeButton", true},
    {11005, "pvpButton", true},
    {11006, "clubButton", true},
    {11007, "trainButton", true},
    {11008, "backToBackButton"},
    {11009, "powerupButton", true},
    {11010, "contestButton", true},
};

void mark(int guide, TownMap& map, const TownControls& controls)
{
    const auto function = std::ranges::find(functions, guide, &Function::guide);
    if (function == std::end(functions))
        return;
    const Widget& control = controls[function->control];
    if (function->movesMap)
        map.keep(map.endAt(control) - besideTheEdge);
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
        return;
    if (guide->id < firstFunction)
        return stage::runningScene()->add(std::make_shared<GuidePage>(guide->id), heights::overPopups);
    mark(guide->id, map, controls);
    NewGuideManager::finishNext();
    if (NewGuideManager::next())
        stage::runningScene()->after(untilNext, [] { NewGuideManager::showNext(heights::topmost); });
}
