#include "equipment/team_player_change_equipment.h"

#include <algorithm>
#include <functional>
#include <tuple>
#include <vector>

#include "engine/layouts/layout.h"
#include "engine/widgets/text_label.h"
#include "equipment/attributes.h"
#include "equipment/god/god_rules.h"
#include "foundation/data/global_data.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "players/worn_piece.h"
#include "protocol/actions/items.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"
#include "tutorial/guide_manager.h"

namespace {

constexpr int strengthPage = 1;         // of the window for god equipment
constexpr double gapBelowEntry = 0.065; // of its height

// As when the user doesn't come from the roster.
void askForMissing()
{
    kept::askRoles();
    if (!kept::equipment())
        Actions::EquipInfoReq();
}

// What he can wear already comes first, then what nobody wears, then what is better. A piece that is very
// good in one respect can outdo the one before it.
double rankOf(const Value& piece, double playerLevel)
{
    const Value row = equipment::rowOf(piece);
    const bool canWear = row["require"].number() <= playerLevel, isFree = !equipment::isWorn(piece);
    return 8192 * canWear + 4096 * isFree + 512 * row["grade"].number() + 32 * piece["level"].number()
        + 2 * piece["refine_level"].number();
}

}

TeamPlayerChangeEquipment::TeamPlayerChangeEquipment(const Value& slot, const SceneManager::Answer& roster)
    : PlayerScreen("JRV_Player_Equipment_Change.json", slot, roster)
    , type(slot["type"].integer())
    , card(global_data::player_data[player])
    , list(get<ScrollView>("ScrollView"))
    , strengthPanel(make<StrengthPanel>())
{
    maybe<Widget>("Image_2").setVisible(false); // some packages still have it
    get<Widget>("Button_Close").onTap([this] { leave(); });
    strengthPanel.closeButton.onTap([this] { strengthPanel.setVisible(false); });
    strengthPanel.strengthBtn.onTap([this] { strengthen(); });
    askForMissing();
    worn = wornPiece();
    showHeader();
    setData();
    offers([this] { return !(wornPiece() == worn); }, [this] { leave(); });
}

// The tutorial has the player put on the best piece, if he is old enough for it and doesn't wear it yet. With
// or without one the user has seen where equipment is changed.
void TeamPlayerChangeEquipment::onEnter()
{
    PlayerScreen::onEnter();
    if (!GuideManager::isGuide())
        return;
    if (!entries.empty() && entries.front().putOnButton.visible() && isGrownUpFor(entries.front().id)) {
        GuideManager::guideMainScene(entries.front().putOnButton);
        list.setTouchable(false);
        list.setInertia(false);
    }
    GuideManager::gotoGuide(GuideManager::mode::equip_finish);
}

void TeamPlayerChangeEquipment::takeOver(const Screen& before)
{
    const auto& other = dynamic_cast<const TeamPlayerChangeEquipment&>(before);
    if (other.strengthPanel.visible() && kept::equipment(other.strengthened))
        showStrength(other.strengthened);
}

Value TeamPlayerChangeEquipment::wornPiece() const
{
    for (const Value& piece : myinfo().equipment())
        if (equipment::rowOf(piece)["type_id"].integer() == type)
            return piece["equip_id"];
    return {};
}

void TeamPlayerChangeEquipment::showHeader()
{
    const auto* const tier = IconManager::getPlayerBorder(player);
    auto& name = get<TextLabel>("Player_Name");
    name.setText(card["name"].text());
    name.setColour(tier ? tier->color : IconManager::title_color(1));
    get<Widget>("Player_Name_Plus").setText(tier && !tier->p.empty() ? tier->p : " ");
    get<Widget>("Player_Text_Level_5").setText(myinfo()["level"].text());
    get<Widget>("Player_Name_1").setText(Global_Config::positionName(card["position"]));
    auto& second = get<Widget>("Player_Text_01_3");
    second.setVisible(!card["position2"].text().empty());
    second.setText("/" + Global_Config::positionName(card["position2"]));
}

// --- the list

bool TeamPlayerChangeEquipment::isListed(const Value& piece) const
{
    const Value row = equipment::rowOf(piece);
    return row && row["type_id"].integer() == type && players::suits(row, card);
}

// What he wears stands first. What others wear can be taken from them.
void TeamPlayerChangeEquipment::setData()
{
    Value own;
    std::vector<Value> others;
    for (const Value& piece : kept::equipment())
        if (!isListed(piece))
            continue;
        else if (piece["role_template_id"].number() == player.number())
            own = piece;
        else
            others.push_back(piece);
    const double level = myinfo().level();
    std::ranges::stable_sort(others, std::greater(), [&](const Value& piece) {
        return std::tuple(rankOf(piece, level), piece["equip_template_id"].number());
    });
    if (own)
        addEntry(own["equip_id"]);
    for (const Value& piece : others)
        addEntry(piece["equip_id"]);
    updateList();
}

void TeamPlayerChangeEquipment::addEntry(const Value& id)
{
    const auto& entry
        = entries.emplace_back(layouts::get("JRV_Player_Equipment_Change_ScrollView.json"), id, player);
    entry.putOnButton.onTap([this, id] { putOn(id); });
    entry.takeOffButton.onTap([this, id] { takeOff(id); });
    entry.icon.onTap([this, id] { improve(id); });
    list.add(entry.root);
}

// Pieces that were used up, or exchanged for one that doesn't suit him, leave the list. The others keep their
// order.
void TeamPlayerChangeEquipment::updateList()
{
    entries.remove_if([this](TeamPlayerChangeEquipmentNode& entry) {
        const bool stays = isListed(kept::equipment(entry.id));
        if (stays)
            entry.setData();
        else
            entry.root->removeSelf();
        return !stays;
    });
    if (!entries.empty())
        list.lineUp(gapBelowEntry * entries.front().root->size().height);
    sayWhenEmpty(list, "还没有他能用的这类装备");
}

// --- putting on and taking off

bool TeamPlayerChangeEquipment::isGrownUpFor(const Value& id) const
{
    return equipment::rowOf(kept::equipment(id))["require"].number() <= myinfo().level();
}

void TeamPlayerChangeEquipment::putOn(const Value& id)
{
    if (!isGrownUpFor(id))
        return mylib::showAlert("等级不足");
    if (Actions::EquipItemReq(id, player))
        showWearer(id, player);
}

void TeamPlayerChangeEquipment::takeOff(const Value& id)
{
    if (Actions::UnequipItemReq(id, player))
        showWearer(id, 0);
}

// After a time-out the request can have been answered by the late reply for another piece. Then everything is
// asked for anew.
void TeamPlayerChangeEquipment::showWearer(const Value& id, const Value& wearer)
{
    if (kept::equipment(id)["role_template_id"].number() != wearer.number()) {
        Actions::EquipInfoReq();
        Actions::RoleInfoReq();
    }
    leave();
}

// --- making a piece better

void TeamPlayerChangeEquipment::improve(const Value& id)
{
    if (!Global_Config::isModeUnLock(unlock_ids::equipment))
        return;
    const Value piece = kept::equipment(id), row = equipment::rowOf(piece);
    const auto changed = [this, self = weak_from_this()](const Value&) {
        if (!self.expired())
            updateList();
    };
    if (IconManager::isGodMysical(row)) {
        if (god_equipment::isStrongest(piece) && god_equipment::isMostRefined(piece))
            return mylib::showAlert("强化与精炼已达到最高等级");
        SceneManager::openLayer("god_equip_layer", {{"equip_id", id}, {"tab", strengthPage}}, changed, z());
    } else if (equipment::isExchangeable(piece))
        SceneManager::openLayer("equip_change_layer", {{"equip_id", id}}, changed);
    else if (piece["level"].integer() >= equipment::highestLevel(row))
        mylib::showAlert("已强化到最高等级");
    else
        showStrength(id);
}

void TeamPlayerChangeEquipment::showStrength(const Value& id)
{
    strengthened = id;
    const Value piece = kept::equipment(id);
    strengthPanel.showStrength(piece, equipment::materialFor(piece));
    const bool canGrow = piece["level"].integer() < equipment::highestLevel(equipment::rowOf(piece));
    setAvailable(strengthPanel.strengthBtn, canGrow);
    if (!canGrow)
        tips_layer::createFadeTips("强化等级已达到上限");
}

void TeamPlayerChangeEquipment::strengthen()
{
    if (!Actions::UpgradeEquipReq(strengthened, 0))
        return;
    Actions::currencyReq(Value::list());
    strengthPanel.showStrengthEffect();
    updateList();
    showStrength(strengthened);
}
