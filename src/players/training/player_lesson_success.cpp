/*
 * Fills a popup that sets a player's old and new state side by side after a breakthrough, and
 * gives the screen below back once the user confirms. The constructor does all the work once: it
 * derives the new tier from the row of the breakthrough, has three helpers write into the loaded
 * layout, then starts the effect and the opening animation. After that only the button's handler
 * is left to act.
 */
#include "players/training/player_lesson_success.h"

#include <string>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "players/portrait.h"
#include "players/role_update.h"
#include "players/training/lessons.h"

namespace {

constexpr std::string_view layoutFile = "New_Lockable_Success.json", opening = "Animation1";

void write(TextLabel& label, std::string_view text, int tier)
{
    label.setText(text);
    label.setColour(IconManager::title_color(tier));
}

}

PlayerLessonSuccess::PlayerLessonSuccess(
    Node& covered, const Value& before, const Role& after, const Value& breakthrough)
    : BasicLayer(layoutFile)
{
    const Value card = after.card();
    // The row is that of the step just made, so the player now stands one level above it: a
    // breakthrough of level 2 leads to the card's row for 3.
    const int next = breakthrough["level"].integer() + 1;
    showTiers(breakthrough, lessons::row(lessons::idOf(card, lessons::breakthrough, next)));
    showPlayer(after, next);
    showAttributes(before, after);

    auto& popup = static_cast<Widget&>(*children().front());
    popup.setTouchable(true); // nothing below it is touched
    get<Widget>("Breakthrough_Succeed_Background").setZ(1);
    get<Widget>("Breakthrough_Succeed").setZ(1);
    inMiddle(popup, cFX::topoSuccess());
    if (layouts::hasTimeline(layoutFile, opening))
        layouts::playTimeline(popup, layoutFile, opening);

    covered.setVisible(false);
    // The covered node is held weakly, as it may be gone before the tap. removeSelf comes last,
    // and nothing captured is used after it.
    get<Widget>("Button_Sure").onTap([this, hidden = covered.weak_from_this()] {
        if (const auto screen = hidden.lock())
            screen->setVisible(true);
        removeSelf();
    });
}

void PlayerLessonSuccess::showTiers(const Value& breakthrough, const Value& next)
{
    const int tier = next["level"].integer();
    get<Image>("Players_Details_New_Title_Background/Name_Quality_Gray")
        .setPicture(IconManager::title_rank_img(tier));
    write(
        get<TextLabel>("Panel_Title/Label_01"), breakthrough["name"].text(), breakthrough["level"].integer());
    write(get<TextLabel>("Panel_Title/Label_01_1"), next["name"].text(), tier);
}

void PlayerLessonSuccess::showPlayer(const Role& role, int tier)
{
    const auto& panel = get<Widget>("player_info_panel");
    write(panel.get<TextLabel>("player_name_Plus"), IconManager::playerBorder(tier).p, tier);
    portrait::showName(panel, role.card());
    portrait::showStars(panel, role);
    portrait::showPicture(get<Image>("JRVplayer_Show"), role.id());
}

void PlayerLessonSuccess::showAttributes(const Value& before, const Value& after)
{
    int line = 0;
    for (const std::string_view attribute : role_update::attributes) {
        // The number is raised before use, so the first attribute fills row 01 and the second row
        // 02. The order of role_update::attributes must therefore match the captions in the
        // layout.
        const auto& row = get<Widget>(text::format("Panel_Info_Detail/Avatar_Background_%02d", {++line}));
        row.get<Widget>("Label_02").setText(text::number(before[attribute].number()));
        row.get<Widget>("Label_03").setText(text::number(after[attribute].number()));
    }
}
