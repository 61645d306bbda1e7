/*
 * Makes the cell of one entry for the catalogue's grid. makeCell chooses a builder by the page;
 * the builder loads a fresh layout, fills it from the entry's row and ties a tap to the card of
 * the same kind. The tap's handler holds a copy of the id, so it still works when the caller's
 * value is gone.
 */
#include "attic/catalogue/cells.h"

#include "attic/catalogue/cards.h"
#include "engine/layouts/layout.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"

namespace catalogue {

namespace {

std::shared_ptr<Widget> playerCell(const Value& id)
{
    const Value row = global_data::player_only_data[id];
    const auto cell = layouts::get("ScrollView_Qiuyuan.json");
    cell->get<Image>("Text_Character_S").setPicture(IconManager::playerQualityIcon(row["rank_id"].integer()));
    IconManager::show(cell->get<Image>("Player_Head/JRVhead_18"), IconManager::playerPortrait(id));
    cell->get<Widget>("Player_Head/Player_Stars").setVisible(false);
    cell->get<Widget>("Equipment_Figure_Property_Background/Player_Name").setText(row["name"].text());
    cell->get<Widget>("Button_Player").onTap([id] { openCard<PlayerCard>(id); });
    return cell;
}

std::shared_ptr<Widget> generalCell(const Value& id)
{
    // The id is that of a skill, whose row also names the general, so it serves for both pictures
    // and both names.
    const Value row = global_data::activeSkill_data[id];
    const auto cell = layouts::get("ScrollView_WuJiang.json");
    const auto& icon = cell->get<Widget>("Panel_Icon/Icon_SanGuo_Soul_Background");
    IconManager::show(icon.get<Image>("Image_Skill_Icon/Image_Skill"), IconManager::generalSkill(id));
    IconManager::show(icon.get<Image>("Icon_SanGuo_Demol_Background"), IconManager::generalPortrait(id));
    cell->get<Widget>("Hero_Name").setText(row["GENERAL"].text());
    cell->get<Widget>("Military_Skill_Name").setText(row["NAME"].text());
    cell->get<Widget>("Military_Unit").onTap([id] { openCard<GeneralCard>(id); });
    return cell;
}

std::shared_ptr<Widget> equipmentCell(const Value& id)
{
    const Value row = global_data::equip[id];
    const auto cell = layouts::get("ScrollView_Shenzhuang.json");
    auto& icon = cell->get<Widget>("Background_Icon_Main");
    IconManager::loadItem(icon, id);
    // Hides the quality mark on the pieces that isGodMysical accepts; the others keep what
    // loadItem has shown.
    if (IconManager::isGodMysical(row))
        icon.get<Widget>("Icon_Quality_White").setVisible(false);
    cell->get<Widget>("Equipment_Figure_Property_Background/Player_Name").setText(row["equip"].text());
    cell->get<Widget>("Button_Player").onTap([id] { openCard<EquipmentCard>(id); });
    return cell;
}

}

std::shared_ptr<Widget> makeCell(Page page, const Value& id)
{
    // Both equipment pages end in the last branch, as they share a table and a card.
    return page == Page::players ? playerCell(id)
        : page == Page::generals ? generalCell(id)
                                 : equipmentCell(id);
}

}
