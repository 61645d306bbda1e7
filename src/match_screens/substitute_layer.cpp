/*
 * Lets the user exchange a starter with the substitute of the same position by dragging one panel
 * onto the other's place. An index means the same in slots and in team.team_sub_seque: starters
 * first, then the bench in the same order of positions. Touches run through begin, move and end,
 * or putBack when cancelled; move leaves the possible partner in target and end acts on it. Panels
 * keep their slots, and only the entries of team_sub_seque change places.
 */
#include "match_screens/substitute_layer.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <string_view>
#include <utility>

#include "core/text.h"
#include "engine/button.h"
#include "engine/program.h"
#include "foundation/data/global_data.h"
#include "foundation/game_config.h"
#include "foundation/mylib.h"
#include "foundation/rule_layer.h"
#include "foundation/shader.h"
#include "tutorial/guide_manager.h"

namespace {

constexpr std::size_t starters = game_config::NUM_PLAYERS,
                      mostSlots = starters + game_config::NUM_SUBS_PLAYERS;

constexpr std::string_view confirmButton = "ui-battle-switchPlayer _0";
constexpr double widestScreen = 1136; // points; on a wider one the button stays near the slots

constexpr double reachX = 60, reachY = 80; // how near to a place a panel counts as lying on it
constexpr int greyOpacity = 128;

// Drawing orders of the panels.
constexpr int resting = 0, lit = 1, dragging = 2;

// The one with whom somebody can be exchanged waits, or plays, for the same position.
std::size_t partnerOf(std::size_t slot)
{
    // Taken twice this leads back to the same slot. With five starters, slots 1 and 6 would be
    // partners.
    return slot < starters ? slot + starters : slot - starters;
}

std::string homeOf(std::size_t slot)
{
    // Bench areas are numbered backwards: the first bench slot gets the highest number, and the
    // last of mostSlots gets 1.
    return slot < starters ? "Char_" + std::string(game_config::ALL_POSITION[slot].name)
                           : text::format("Slice9_Unlock_Area_%d", {int(mostSlots - slot)});
}

void setLook(SkillPanel& panel, std::string_view program, int opacity, int order)
{
    mylib::recursiveSetWidgetShader(panel, program);
    panel.setOpacity(opacity);
    panel.setZ(order);
}

}

SubstituteLayer::SubstituteLayer(court::Match& ownMatch)
    : PausingLayer(ownMatch, "Battle_JRV_Change.json")
    , team(match.team(0))
{
    const std::shared_ptr<Widget> courtLayout = matchLayout(match.mode);
    // homeOf has places for mostSlots only, so a longer sequence is cut.
    for (std::size_t slot = 0; slot < std::min(team.team_sub_seque.size(), mostSlots); ++slot)
        addSlot(*courtLayout, slot);
    refresh();
    get<Widget>("Button_557").onTap([this] { make<RuleLayer>("阵容配置变更说明", global_data::lineup); });
    placeConfirmButton();
}

void SubstituteLayer::addSlot(const Widget& courtLayout, std::size_t slot)
{
    auto& room = get<Widget>("Battle_JRV_Change");
    const auto& home = get<Widget>(homeOf(slot));
    auto& panel = room.make<SkillPanel>(courtLayout, int(slot % starters));
    // The place and the panel may have different parents, so the centre goes through screen
    // coordinates.
    panel.setPosition(room.ownPoint(home.screenPoint({home.size().width / 2, home.size().height / 2})));
    panel.passOpacity(true);
    TouchListener finger;
    finger.swallow = true;
    finger.began = [this, slot](const Touch& touch) { return begin(slot, touch); };
    finger.moved = [this, slot](const Touch& touch) { move(slot, touch); };
    finger.ended = [this, slot](const Touch&) { end(slot); };
    finger.cancelled = [this, slot](const Touch&) { putBack(slot); };
    panel.listen(std::move(finger));
    // The listeners above hold the index, so panels have to be added in slot order and slots
    // mustn't be rearranged later.
    slots.push_back({&panel, panel.position()});
}

// In the lower right corner of the screen.
void SubstituteLayer::placeConfirmButton()
{
    auto& button = get<Button>(confirmButton);
    if (match.mode == court::MATCH_MODE::SANGUO)
        button.setPicture("SanGuo-Battle-Confirm-ip.png");
    // At a width of 1336 this is 1236, which leaves 100 on the right; up to 1136 it is the
    // screen's own edge.
    const double right = std::min(size().width, (size().width + widestScreen) / 2);
    button.setAnchor({1, 0});
    button.setPosition(button.parent()->ownPoint(screenPoint({right, 0})));
    button.onTap([this] { leave(); });
}

void SubstituteLayer::refresh()
{
    for (std::size_t slot = 0; slot < slots.size(); ++slot) {
        const court::Player& player = playerIn(slot);
        // An empty slot's panel is hidden but stays in slots, or the later indices would shift.
        slots[slot].panel->setVisible(player.isReal());
        if (player.isReal())
            slots[slot].panel->show(player);
    }
}

// --- dragging

bool SubstituteLayer::begin(std::size_t dragged, const Touch& touch)
{
    if (!playerIn(dragged).isReal() || !slots[dragged].panel->holds(touch.point))
        return false;
    // A target may be left from an earlier drag, and end would act on it.
    target.reset();
    for (std::size_t slot = 0; slot < slots.size(); ++slot)
        if (slot != dragged && slot != partnerOf(dragged))
            setLook(*slots[slot].panel, cShader::gray, greyOpacity, resting);
        else
            setLook(*slots[slot].panel, programs::plain, 255, slot == dragged ? dragging : lit);
    if (isTaught())
        GuideManager::guideChangeScene(*slots.front().panel);
    return true;
}

void SubstituteLayer::move(std::size_t dragged, const Touch& touch)
{
    SkillPanel& panel = *slots[dragged].panel;
    const Node& ground = *panel.parent();
    // Moves by the way that the finger has gone, not to the finger, so the panel doesn't jump when
    // it was touched off its centre.
    panel.setPosition(panel.position() + ground.ownPoint(touch.point) - ground.ownPoint(touch.previous));
    hideGlows();
    target.reset();
    const std::optional<std::size_t> found = slotUnder(dragged);
    // With nothing found the first comparison already holds, so *found is read only when it is the
    // partner.
    if (found != partnerOf(dragged) || !playerIn(*found).isReal())
        return;
    target = found;
    slots[*found].panel->glow.setVisible(true);
    panel.glow.setVisible(true);
}

std::optional<std::size_t> SubstituteLayer::slotUnder(std::size_t dragged) const
{
    const Vec2 at = slots[dragged].panel->position();
    // Measured against the homes, which stay put while a panel is dragged. The dragged panel can
    // find its own place too, which move then rejects.
    const auto found = std::ranges::find_if(slots, [at](const Slot& slot) {
        return std::abs(slot.home.x - at.x) < reachX && std::abs(slot.home.y - at.y) < reachY;
    });
    if (found == slots.end())
        return std::nullopt;
    return found - slots.begin();
}

void SubstituteLayer::end(std::size_t dragged)
{
    // The panel goes back even when an exchange follows: refresh then shows the new player in it.
    putBack(dragged);
    if (target) {
        std::swap(team.team_sub_seque[dragged], team.team_sub_seque[*target]);
        refresh();
        if (isTaught())
            GuideManager::guideMainScene(get<Widget>(confirmButton));
    } else {
        teachDragging();
    }
}

void SubstituteLayer::putBack(std::size_t dragged)
{
    slots[dragged].panel->setPosition(slots[dragged].home);
    hideGlows();
    for (const Slot& slot : slots)
        setLook(*slot.panel, programs::plain, 255, lit);
}

void SubstituteLayer::hideGlows()
{
    for (const Slot& slot : slots)
        slot.panel->glow.setVisible(false);
}

void SubstituteLayer::leave()
{
    close();
    if (isTaught())
        GuideManager::guideScript();
}

// --- the tutorial

void SubstituteLayer::onEnter()
{
    PausingLayer::onEnter();
    teachDragging();
}

// The centre on the bench is to come in.
void SubstituteLayer::teachDragging()
{
    // The size check guards slots[starters] when nobody is on the bench. end calls this again
    // after a drag without a target, so the hint comes back.
    if (isTaught() && slots.size() > starters)
        GuideManager::guideChangeScene(*slots[starters].panel);
}
