/*
 * Lets tactics be dragged from an attack and a defence panel onto four slots and sends the four to
 * the server. The constructor fills the slots from the saved team, then adds the panels, and only
 * then picks a tab, since showTab needs both panels. A slot's index tells its kind: even ones take
 * attacks, odd ones defences. A drag changes only the slot's `tactic`, while `saved` keeps what
 * was read, so that takeOver can tell an unsaved change. The teach methods lead the tutorial
 * through the same drags.
 */
#include "lineup/team_zhan_shu_choice_layer.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "engine/layouts/layout.h"
#include "foundation/data/global_data.h"
#include "foundation/data/tactic_rules.h"
#include "foundation/effects/effects.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/draggable.h"
#include "foundation/tips/tips_layer.h"
#include "lineup/looks.h"
#include "lineup/team_record.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/team.h"
#include "tutorial/guide_manager.h"

namespace {

using GuideManager::mode;

enum { bothKinds = 1, onlyAttack, onlyDefence }; // the tabs

constexpr int attackTactic = 1;     // ATT_ID; all others defend
constexpr int restingOpacity = 100; // of the icon that a dragged one leaves
// The loops that start at `kind` and go on by 2 then reach one slot: 0 for an attack, 1 for a
// defence.
constexpr std::size_t slotsInTutorial = 2;

struct Names {
    std::string_view icon, label;
};
constexpr std::array<Names, 4> slotNames{{
    {"Tracics_01_Image", "Label_Exp"},
    {"Tracics_02_Image", "Label_Exp_Need"},
    {"Tracics_03_Image", "Label_Exp_0"},
    {"Tracics_04_Image", "Label_Exp_Need_0"},
}};
constexpr std::array<Names, 6> cellNames{{
    {"Tracics_01_Image", "Label_Exp_Need_1"},
    {"Tracics_02_Image", "Label_Exp_Need_2"},
    {"Tracics_03_Image", "Label_Exp_Need_3"},
    {"Tracics_04_Image", "Label_Exp_Need_1_1"},
    {"Tracics_05_Image", "Label_Exp_Need_2_2"},
    {"Tracics_06_Image", "Label_Exp_Need_3_3"},
}};

struct Offer {
    // The order of the members matters: the comparison looks at `unknown` first, and false sorts
    // before true. Ids are compared as text, so "10" comes before "9".
    bool unknown; // the user doesn't know it yet
    std::string id;
    auto operator<=>(const Offer&) const = default;
};

// Those that he knows come first.
std::vector<Offer> offeredTactics(bool attacking)
{
    std::vector<Offer> all;
    // Both truths have to agree: when `attacking` is false, a row whose ATT_ID is 2 gives false ==
    // false and is taken.
    for (const auto& [id, row] : global_data::all_tactics.fields())
        if ((row["ATT_ID"].integer() == attackTactic) == attacking && !tactic_rules::isBeginners(Value(id)))
            all.push_back({!kept::tactic(Value(id).number()), std::string(id)});
    std::ranges::sort(all);
    return all;
}

}

TeamZhanShuChoiceLayer::TeamZhanShuChoiceLayer(
    std::function<void()> start, std::string_view type, const std::shared_ptr<Node>& hidden)
    : LineupEditor("team_change_Tactics.json", std::move(start), type, hidden)
    , tabs({&get<Widget>("Table_1"), &get<Widget>("Table_2"), &get<Widget>("Table_3")},
          [this](int tab) { showTab(tab); })
{
    findSlots(); // before there are panels, whose icons have the same names
    addPanel(attack);
    addPanel(defence);
    tabs.choose(bothKinds);
    auto& saveButton = get<Widget>("Button_setting_confirm");
    saveButton.onTap([this] { confirm(); });

    using GuideManager::offer;
    offer("TeamZhanShuChoiceLayer.taticsButton1", *slots[0].icon);
    offer("TeamZhanShuChoiceLayer.taticsButton2", *slots[1].icon);
    offer("TeamZhanShuChoiceLayer.attackButton", *lessons[attack]);
    offer("TeamZhanShuChoiceLayer.defendButton", *lessons[defence]);
    offer("TeamZhanShuChoiceLayer.commitButton", saveButton);
}

void TeamZhanShuChoiceLayer::findSlots()
{
    const Value held = lineup::team(teamType)["tactics_info_vec"];
    for (std::size_t n = 0; n < slots.size(); ++n) {
        Slot& slot = slots[n];
        slot.icon = &get<Image>(slotNames[n].icon);
        slot.name = &get<Widget>(slotNames[n].label);
        slot.light = inMiddle(*slot.icon, cFX::createTactics()).get();
        // The slot is an element of a member array, so the reference lasts as long as the layer,
        // and a tap reads the tactic that is there by then.
        slot.icon->onTap([&slot] {
            if (slot.tactic > 0)
                tips_layer::createTips(slot.tactic, {}, *slot.icon); // its card opens
        });
        slot.saved = held.at(n + 1)["tactics_id"].integer();
        fill(slot, slot.saved);
    }
    hideTargets();
}

// What he has dragged and not saved yet.
void TeamZhanShuChoiceLayer::takeOver(const Screen& before)
{
    // Another type of screen makes this cast throw. With 3 saved and 7 dragged there, 7 comes
    // over; with 3 and 3 the slot keeps what this layer has read itself.
    const auto& others = dynamic_cast<const TeamZhanShuChoiceLayer&>(before).slots;
    for (std::size_t n = 0; n < slots.size(); ++n)
        if (others[n].tactic != others[n].saved)
            fill(slots[n], others[n].tactic);
}

// 0 leaves it as the layout has it.
void TeamZhanShuChoiceLayer::fill(Slot& slot, int tactic)
{
    slot.tactic = tactic;
    if (tactic > 0)
        lineup::showTactic(*slot.icon, *slot.name, tactic);
}

// --- the tactics to choose from

void TeamZhanShuChoiceLayer::addPanel(Kind kind)
{
    const std::shared_ptr<Widget> panel = layouts::get("team_change_Tactics_Info.json");
    panel->setAnchor({0.5, 0.5});
    get<Widget>("Background_Top").add(panel);
    panels[kind] = panel.get();
    // The second cell, whichever tactic the sorting puts there. letDrag moves this very icon and
    // leaves a copy behind, so the pointer stays with the one that is dragged.
    lessons[kind] = &panel->get<Node>(cellNames[1].icon);

    const std::vector<Offer> all = offeredTactics(kind == attack);
    // Tactics beyond the sixth are not shown. As known ones come first, eight with five known give
    // five to drag, one unavailable and two left out.
    for (std::size_t cell = 0; cell < std::min(all.size(), cellNames.size()); ++cell) {
        const int tactic = Value(all[cell].id).integer();
        auto& icon = panel->get<Image>(cellNames[cell].icon);
        lineup::showTactic(icon, panel->get<Widget>(cellNames[cell].label), tactic);
        if (all[cell].unknown)
            setAvailable(icon, false);
        else
            letDrag(icon, tactic, kind);
    }
}

void TeamZhanShuChoiceLayer::letDrag(Image& icon, int tactic, Kind kind)
{
    // The parent, the copy, the size and the position are all taken before inMiddle puts the icon
    // into the draggable, because it has another parent from then on.
    Node& cell = *icon.parent();
    const std::shared_ptr<Widget> left = icon.clone();
    left->setSubtreeOpacity(restingOpacity);
    cell.add(left);
    auto& dragged = cell.make<Draggable>(*this);
    dragged.setSize(icon.size());
    dragged.setPosition(icon.position());
    inMiddle(dragged, icon.shared_from_this());
    dragged.onDrag({
        .taken = [this] { teachTarget(); },
        .moved = [this, kind] { showTargets(kind); },
        .returned = [this] { hideTargets(); },
        .dropped = [this, tactic, kind](Vec2 finger) { return drop(tactic, kind, finger); },
        .refused = [this] { teachAgain(); },
    });
}

// Each panel stands in the middle of its half, or of the whole when it is alone.
void TeamZhanShuChoiceLayer::showTab(int tab)
{
    const Size ground = get<Widget>("Background_Top").size();
    panels[attack]->setVisible(tab != onlyDefence);
    panels[defence]->setVisible(tab != onlyAttack);
    // The panels are anchored at their centre: on a ground 800 wide they stand at 200 and 600
    // together, and at 400 alone.
    panels[attack]->setPosition(ground.width * (tab == bothKinds ? 0.25 : 0.5), ground.height / 2);
    panels[defence]->setPosition(ground.width * (tab == bothKinds ? 0.75 : 0.5), ground.height / 2);
}

// --- dragging

std::size_t TeamZhanShuChoiceLayer::usableSlots() const
{
    // showTargets and drop both ask here, so that the slots that light up are the ones that accept
    // the tactic.
    return GuideManager::isGuide() ? slotsInTutorial : slots.size();
}

void TeamZhanShuChoiceLayer::showTargets(Kind kind)
{
    for (std::size_t n = kind; n < usableSlots(); n += 2)
        slots[n].light->setVisible(true);
}

void TeamZhanShuChoiceLayer::hideTargets()
{
    // All four, whatever usableSlots says: findSlots also relies on this to put out the lights
    // that it has just made.
    for (const Slot& slot : slots)
        slot.light->setVisible(false);
}

bool TeamZhanShuChoiceLayer::drop(int tactic, Kind kind, Vec2 finger)
{
    // The tactic replaces what the slot had. The other half isn't looked at, so both may hold the
    // same one.
    for (std::size_t n = kind; n < usableSlots(); n += 2)
        if (slots[n].icon->holds(finger)) {
            fill(slots[n], tactic);
            teachNext();
            return true;
        }
    return false;
}

// --- what follows

Value TeamZhanShuChoiceLayer::tactics() const
{
    const Value tactics = Value::list();
    // The place in the list tells the half and the kind, so an empty slot is sent too, as 0.
    for (const Slot& slot : slots)
        tactics.push({{"tactics_id", slot.tactic}});
    return tactics;
}

bool TeamZhanShuChoiceLayer::save() const
{
    // The second request is made only when the first has succeeded, and a failure of either
    // answers false.
    if (teamType == kept::backToBackTeam)
        return Actions::SaveBBTeamInfoReq({}, tactics()) && Actions::BackToBackInfoReq();
    return Actions::SaveTeamInfoReq({}, tactics(), {}, teamType) && Actions::TeamInfoReq();
}

void TeamZhanShuChoiceLayer::confirm()
{
    // After a failure the layer stays open with the dragged tactics in their slots. What follows
    // leave() uses no data of this object, as `tutorialEnded` is static.
    if (save())
        leave();
    if (!GuideManager::isGuide())
        return;
    GuideManager::guideFinish(mode::night_finish);
    SceneManager::notifyUpdateUI(tutorialEnded);
}

// --- the tutorial: an attack and a defence for the first half

void TeamZhanShuChoiceLayer::onEnter()
{
    LineupEditor::onEnter();
    if (GuideManager::isSection(mode::tactics) && GuideManager::isScript())
        GuideManager::guideScript();
}

void TeamZhanShuChoiceLayer::teachTarget()
{
    if (GuideManager::isSection(mode::tactics))
        GuideManager::guideMainScene(*slots[0].icon);
    else if (GuideManager::isSection(mode::tactics_other))
        GuideManager::guideMainScene(*slots[1].icon);
}

void TeamZhanShuChoiceLayer::teachNext()
{
    // drop calls this when the slot is already filled, so it points to what comes next: the
    // defence icon and its slot, or at the end the save button.
    if (GuideManager::isGuide(mode::tactics_other))
        GuideManager::guideChangeScene(*lessons[defence], *slots[1].icon);
    else if (GuideManager::isGuide(mode::tactics_finish))
        GuideManager::guideMainScene(get<Node>("Button_setting_confirm"));
}

void TeamZhanShuChoiceLayer::teachAgain()
{
    if (!isShown())
        return;
    if (GuideManager::isSection(mode::tactics))
        GuideManager::guideChangeScene(*lessons[attack], *slots[0].icon);
    else if (GuideManager::isSection(mode::tactics_other))
        GuideManager::guideChangeScene(*lessons[defence], *slots[1].icon);
}
