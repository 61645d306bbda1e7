/*
 * Lets the user exchange a starter and his substitute by dragging one onto the other. Slots follow
 * team_sub_seque, the starters first and then the bench, and a slot's number stays bound to its
 * card: an exchange swaps the entries and refresh() redraws the cards. During a drag take() dims
 * the others, move() sets `target` while the card lies on its partner's place, and exchange() acts
 * on it when the card is dropped. The swap is done by then, so the confirm button merely closes
 * the layer.
 */
#include "match_screens/controls/substitute_layer.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <string_view>
#include <utility>

#include "core/text.h"
#include "engine/pictures/program.h"
#include "engine/widgets/button.h"
#include "foundation/data/global_data.h"
#include "foundation/device/game_config.h"
#include "foundation/device/shader.h"
#include "foundation/popups/rule_layer.h"
#include "foundation/screens/mylib.h"
#include "tutorial/guide_manager.h"

namespace {

constexpr std::size_t starters = game_config::NUM_PLAYERS,
                      mostSlots = starters + game_config::NUM_SUBS_PLAYERS;

// The space before "_0" is part of the widget's name; without it the lookup would miss.
constexpr std::string_view confirmButton = "ui-battle-switchPlayer _0";
constexpr double widestScreen = 1136; // points; on a wider one the button stays near the slots

constexpr double reachX = 60, reachY = 80; // how near to a place a panel counts as lying on it
constexpr int greyOpacity = 128;

// The one with whom somebody can be exchanged waits, or plays, for the same position.
std::size_t partnerOf(std::size_t slot)
{
    // With five starters, slot 2 pairs with slot 7 and slot 7 with slot 2.
    return slot < starters ? slot + starters : slot - starters;
}

std::string homeOf(std::size_t slot)
{
    // The bench's areas are numbered backwards: of ten slots, slot 5 lies in area 5 and slot 9 in
    // area 1.
    return slot < starters ? "Char_" + std::string(game_config::ALL_POSITION[slot].name)
                           : text::format("Slice9_Unlock_Area_%d", {int(mostSlots - slot)});
}

void setLook(SkillPanel& panel, std::string_view program, int opacity)
{
    mylib::recursiveSetWidgetShader(panel, program);
    panel.setOpacity(opacity);
}

}

SubstituteLayer::SubstituteLayer(court::Match& ownMatch)
    : PausingLayer(ownMatch, "Battle_JRV_Change.json")
    , team(match.usersTeam())
{
    // Only a pattern: the panels clone their parts from it, so it may go when the constructor
    // ends.
    const std::shared_ptr<Widget> courtLayout = matchLayout(match.mode);
    // A short bench gives fewer slots, and entries beyond mostSlots have no place in the layout
    // and get no card.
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
    // Starter and substitute get the same position: slot 7 gives 7 % 5 = 2, as slot 2 does.
    const auto panel = std::make_shared<SkillPanel>(courtLayout, int(slot % starters));
    panel->passOpacity(true);
    auto& card = room.make<Draggable>(*this);
    card.setSize(panel->size());
    // By way of the screen, since the home's own coordinates aren't those of the room in which the
    // card lies.
    card.setPosition(room.ownPoint(home.screenPoint({home.size().width / 2, home.size().height / 2})));
    inMiddle(card, panel);
    card.onDrag({
        .taken = [this, slot] { take(slot); },
        .moved = [this, slot] { move(slot); },
        .returned = [this] { putBack(); },
        .dropped = [this, slot](Vec2) { return exchange(slot); },
        .refused = [this] { teachDragging(); },
    });
    // The starting position is kept as the slot's home, because the card's own changes while it is
    // dragged. Slots must be added in order, as their index is the slot's number.
    slots.push_back({&card, panel.get(), card.position()});
}

// In the lower right corner of the screen.
void SubstituteLayer::placeConfirmButton()
{
    auto& button = get<Button>(confirmButton);
    if (match.mode == court::MATCH_MODE::SANGUO)
        button.setPicture("SanGuo-Battle-Confirm-ip.png");
    // The right edge of a centred strip 1136 wide, but never beyond the screen. A width of 1000
    // gives min(1000, 1068) = 1000, the screen's edge; a width of 1336 gives 1236, which is 100
    // short of it.
    const double right = std::min(size().width, (size().width + widestScreen) / 2);
    button.setAnchor({1, 0});
    button.setPosition(button.parent()->ownPoint(screenPoint({right, 0})));
    button.onTap([this] { leave(); });
}

void SubstituteLayer::refresh()
{
    for (std::size_t slot = 0; slot < slots.size(); ++slot) {
        const court::Player& player = playerIn(slot);
        // A place without a real player has no visible card, and move() refuses it as a target
        // too.
        slots[slot].card->setVisible(player.isReal());
        if (player.isReal())
            slots[slot].panel->show(player);
    }
}

// --- dragging

// Only those two who can be exchanged stay in the light.
void SubstituteLayer::take(std::size_t dragged)
{
    // A target left from an earlier drag would let a drop exchange players without a move.
    target.reset();
    for (std::size_t slot = 0; slot < slots.size(); ++slot)
        if (slot != dragged && slot != partnerOf(dragged))
            setLook(*slots[slot].panel, cShader::gray, greyOpacity);
    if (isTaught)
        GuideManager::guideDrop(*slots.front().card, *slots[dragged].card);
}

void SubstituteLayer::move(std::size_t dragged)
{
    // Both are cleared before the new look, so that a card drawn away from its partner loses the
    // glow and the target again.
    hideGlows();
    target.reset();
    const std::optional<std::size_t> found = slotUnder(dragged);
    // An empty `found` equals no slot number, so the first test already ends the method and *found
    // is read only when it holds a slot.
    if (found != partnerOf(dragged) || !playerIn(*found).isReal())
        return;
    target = found;
    slots[*found].panel->glow.setVisible(true);
    slots[dragged].panel->glow.setVisible(true);
}

std::optional<std::size_t> SubstituteLayer::slotUnder(std::size_t dragged) const
{
    const Vec2 at = slots[dragged].card->position();
    const auto found = std::ranges::find_if(slots, [at](const Slot& slot) {
        // For a home at (300, 200), a card at (359, 279) lies on it and one at (360, 200) doesn't.
        // Where two homes are both near enough, the lower slot wins.
        return std::abs(slot.home.x - at.x) < reachX && std::abs(slot.home.y - at.y) < reachY;
    });
    if (found == slots.end())
        return std::nullopt;
    return found - slots.begin();
}

void SubstituteLayer::putBack()
{
    hideGlows();
    // All slots are reset, including the two that take() left bright, so it needn't be known which
    // card was dragged.
    for (const Slot& slot : slots)
        setLook(*slot.panel, programs::plain, 255);
}

bool SubstituteLayer::exchange(std::size_t dragged)
{
    // Dropped anywhere but on a real partner: the sequence stays as it was.
    if (!target)
        return false;
    std::swap(team.team_sub_seque[dragged], team.team_sub_seque[*target]);
    refresh();
    if (isTaught)
        GuideManager::guideMainScene(get<Widget>(confirmButton));
    return true;
}

void SubstituteLayer::hideGlows()
{
    for (const Slot& slot : slots)
        slot.panel->glow.setVisible(false);
}

void SubstituteLayer::leave()
{
    close();
    if (isTaught)
        GuideManager::guideScript();
}

// --- the tutorial

void SubstituteLayer::onEnter()
{
    PausingLayer::onEnter();
    teachDragging();
}

// The centre on the bench is to come in, if there is one.
void SubstituteLayer::teachDragging()
{
    if (!isTaught)
        return;
    // The first slot after the starters is the bench's centre. The size is tested first because
    // the bench may be empty. Without him the guide goes straight to the confirm button, so the
    // lesson can still go on.
    if (slots.size() > starters && playerIn(starters).isReal())
        GuideManager::guideChangeScene(*slots[starters].card, *slots.front().card);
    else
        GuideManager::guideMainScene(get<Widget>(confirmButton));
}
