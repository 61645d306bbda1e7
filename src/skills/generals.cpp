/*
 * Looks up what the tables say about a general's skill and puts his figure and tag into widgets
 * that the caller supplies. The lookups start from a skill id and mostly go through rowOf(), so
 * they hold no state of their own. The tag is the one part with a life after the call: its touch
 * handler opens and removes a tip on the running scene.
 */
#include "skills/generals.h"

#include <algorithm>
#include <memory>

#include "core/text.h"
#include "engine/stage/stage.h"
#include "foundation/data/global_data.h"
#include "foundation/data/sanguo_stages.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/team.h"

namespace generals {

namespace {

constexpr double tagScale = 0.85, tagGap = 4;
constexpr int withPlayers = 2; // tags also tell which skills go together

Value rowOf(const Value& skill)
{
    return global_data::activeSkill_data[skill];
}

// Below the icon, and never beyond the screen's edge.
std::shared_ptr<Panel> tipBelow(const Widget& icon, int tag)
{
    auto tip = tips_layer::createSkillTagTips(tag, withPlayers);
    // The greatest x at which the whole tip still fits. On a screen 960 wide that starts at 0, a
    // tip 300 wide gives 660, so an icon at 800 gets its tip at 660.
    const double right = stage::visibleOrigin().x + stage::visibleSize().width - tip->size().width;
    const Vec2 corner = icon.screenPoint({});
    tip->setPosition(std::min(corner.x, right), corner.y - tip->size().height / 2);
    return tip;
}

}

void fetchMissing()
{
    if (!kept::skills())
        Actions::SkillInfoReq();
    if (!SceneManager::getKeepData("SanGuoStageMapRes"))
        Actions::SanGuoStageMapReq();
}

// The price table's number of rows serves as the highest level, so adding a row raises the limit.
int highestLevel()
{
    return int(global_data::skill_up.size());
}

std::string positionName(const Value& skill)
{
    return Global_Config::positionName(rowOf(skill)["POS"]);
}

std::string playerName(const Value& player)
{
    return global_data::player_data[player]["name"].text();
}

std::string boundPlayer(const Value& skill)
{
    return playerName(rowOf(skill)["binding"]);
}

void showFigure(Image& image, const Value& skill)
{
    // Only the last four digits of the id name the picture: 120045 would lead to number 45,
    // without leading zeros.
    image.setPicture(text::format("sanguo_general_show_ip_%d.png", {skill.integer() % 10'000}));
}

// The handler keeps the image by reference, so it must not outlive it. The tip is held weakly,
// since the scene owns it and may drop it first; the shared slot lets copies of the handler find
// the same tip.
void showTag(Image& image, const Value& skill)
{
    const int tag = rowOf(skill)["SKILL_TAG"].integer();
    image.setPicture(IconManager::skill_tag_img(tag));
    image.onTouch(
        [&image, tag, tip = std::make_shared<std::weak_ptr<Panel>>()](TouchEvent event, const Touch&) {
            if (event == TouchEvent::moved)
                return;
            // Every event but a move removes the old tip first, so a new touch can't leave two of
            // them, and lifting the finger leaves none.
            if (const auto shown = tip->lock())
                shown->removeSelf();
            if (event == TouchEvent::began) {
                const auto shown = tipBelow(image, tag);
                stage::runningScene()->add(shown, heights::popup);
                *tip = shown;
            }
        });
}

void addTag(TextLabel& name, const Value& skill)
{
    auto& tag = name.make<Image>();
    showTag(tag, skill);
    tag.setScale(tagScale);
    tag.setAnchor({0, 0.5});
    // Anchored at its left middle, the tag grows away from the text: behind a name 60 wide it
    // starts at 64.
    tag.setPosition(name.naturalWidth() + tagGap, name.size().height / 2);
}

// A city is listed once for each of its guardians who matches, found in the columns ITEM01, ITEM02
// and so on. City keys are turned into numbers so that 2 sorts before 10, and the stable sort
// keeps a city's guardians in ascending order.
std::vector<Source> sources(const Value& skill)
{
    std::vector<Source> found;
    for (const auto& [city, row] : global_data::pve_sanguo_stage.fields())
        for (int guardian = 1; guardian <= sanguo_stages::guardians; ++guardian)
            if (row[text::format("ITEM%02d", {guardian})].number() == skill.number())
                found.push_back({Value(city).number(), guardian});
    std::ranges::stable_sort(found, {}, [](const Source& source) { return source.city.number(); });
    return found;
}

}
