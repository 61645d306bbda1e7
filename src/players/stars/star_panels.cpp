/*
 * Shared parts of the screens on which a player gains a star. showStarCost() sets what is owned
 * against what is needed, showStarGrowth() sets his values before and after side by side, and
 * takeStar() writes the server's answer into his record.
 */
#include "players/stars/star_panels.h"

#include "core/text.h"
#include "engine/pictures/sheets.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/image.h"
#include "engine/widgets/text_label.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/game_common.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/power.h"
#include "foundation/user/user_data.h"
#include "players/red_points.h"
#include "players/role_update.h"

namespace players {

void showStarCost(const Node& screen, const StarCost& cost, double fragments, double materials)
{
    showFragments(screen.get<Widget>("Good_Opinion_Progress_Text"),
        screen.get<LoadingBar>("Slice9_CombatDetailed_Yellow"), fragments, cost.fragments);
    screen.get<Widget>("Slice9_CombatDetailed_Yellow_2").setVisible(false);

    auto& material = screen.get<Widget>("Position_material_01/Equipment_Icon");
    // Loaded before the icon's picture is set from the items.
    sheets::load("all_item_icon.plist");
    material.get<Image>("Image_56").setPicture(IconManager::getItemIconByID(cost.material).image);
    tips_layer::explainWhileHeld(material, cost.material);
    auto& account = screen.get<TextLabel>("Position_material_01/Account");
    account.setText(text::number(materials) + "/" + text::number(cost.materials));
    // Having exactly enough counts: 10 of 10 is green, 9 of 10 red.
    account.setColour(materials >= cost.materials ? mylib::greenColor : mylib::redColor);

    game_common::showPrice(
        screen.get<TextLabel>("Update_Cost/Update_Coin_Number"), cost.gold, cUserData::user().gold);
}

void showStarGrowth(const Node& screen, const Role& before, const Role& after)
{
    // Combat power also counts what he carries, which stays the same.
    const Role grown = before.copy();
    // Labels are numbered from 01 in the order of role_update::attributes, so that list and the
    // layout have to agree.
    int number = 0;
    for (const std::string_view attribute : role_update::attributes) {
        // Only the copy changes. It ends up with the new attributes on top of everything else from
        // the old record, so the two power figures differ by the attributes alone.
        grown.set(attribute, after[attribute]);
        ++number;
        screen.get<Widget>(text::format("Success_Attribute_Before_%02d", {number}))
            .setText(before[attribute].text("0"));
        screen.get<Widget>(text::format("Success_Attribute_After_%02d", {number}))
            .setText(after[attribute].text("0"));
    }
    screen.get<Widget>("Success_Value_Salary_Before").setText(text::number(before.salary()));
    screen.get<Widget>("Success_Value_Salary_After").setText(text::number(after.salary()));
    screen.get<Widget>("Success_Value_Fight_Before").setText(text::number(before.power()));
    screen.get<Widget>("Success_Value_Fight_After").setText(text::number(grown.power()));
}

void takeStar(const Value& player, const Value& told)
{
    // The attributes are written only if the first write reports success.
    if (role_update::write(player, told, {"stars", "salary", "same_role_num"}))
        role_update::write(player, told, role_update::attributes);
}

}
