/*
 * Shows the energy of the user's players on cards that are all hidden at first. After a defeat
 * they appear together with their final bars; after a win `fill` runs every frame, reveals one
 * more player and lets the bars grow. Between frames, `next` and `strengths` hold how far the show
 * has come.
 */
#include "match_screens/result/back_to_back_page.h"

#include <algorithm>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/settings/sound_manager.h"
#include "foundation/user/lists.h"
#include "foundation/user/role.h"
#include "foundation/user/roster.h"
#include "protocol/actions/matches.h"
#include "protocol/mode_entries.h"

namespace {

constexpr int fillingFrames = 5;

double energyOf(int player)
{
    const Value players = SceneManager::getKeepData("pve.BackToBackInfoRes")["my_role_vec"];
    return Role(Global_Config::getTableCell(players, "role_template_id", player)).energy();
}

}

BackToBackPage::BackToBackPage(const MatchOutcome& played)
    : ResultPage("Back_To_Back_Result.json", played)
{
    const bool won = match.userWon();
    (won ? soundManager::playSound_victory : soundManager::playSound_defeat)();
    Actions::BackToBackInfoReq(); // without it the players show what they had before
    SceneManager::keepData(sceneMainMenu::isShowNextAnimation, won);
    get<Widget>("Title_Failure").setVisible(!won);
    for (int slot = 1; slot <= MatchOutcome::slots; ++slot)
        card(slot).setVisible(false);
    if (won) {
        const Value reply = SceneManager::getKeepData("pve.BackToBackBattleEndRes");
        celebrate(reply["settlement_info"]["battle_star_rating"].integer());
        everyFrame([this] { fill(); });
        return;
    }
    for (int slot = 1; slot <= MatchOutcome::slots; ++slot)
        if (match.player(0, slot) != 0) {
            Strength& strength = reveal(slot);
            strength.show(strength.energy);
        }
}

Widget& BackToBackPage::card(int slot) const
{
    return get<Widget>(text::format("Tactics_Update_Scrollview_%02d", {slot}));
}

BackToBackPage::Strength& BackToBackPage::reveal(int slot)
{
    Widget& shown = card(slot);
    const double energy = energyOf(match.player(0, slot));
    showHead(shown, match, 0, slot);
    shown.setVisible(true);
    shown.get<Widget>("AtlasLabel_progressbar_num_youhao_0")
        .setText(text::format("%d/%d", {energy, Global_Config::player_total_tili()}));
    // The reference is good only until the next reveal, since a growing vector may move its
    // elements. Callers use it at once.
    return strengths.emplace_back(Strength{shown.get<LoadingBar>("ProgressBar_33"), energy});
}

// The cards come one by one, and their bars fill. Who is too weak to go on is marked instead.
void BackToBackPage::fill()
{
    while (next <= MatchOutcome::slots && match.player(0, ++next) == 0) { } // past the empty places
    // Past the last slot nobody is revealed any more, but the bars below go on filling.
    if (next <= MatchOutcome::slots) {
        Strength& strength = reveal(next);
        const bool isOut = strength.energy < global_data::initial["back_hp_death"]["value"].number();
        card(next).get<Widget>("Image_Out").setVisible(isOut);
        // A player who is out gets his final bar at once, and the step below then leaves it there.
        strength.show(isOut ? strength.energy : 0);
    }
    // An energy of 50 grows by 10 a frame, beginning in the frame of its reveal, and the minimum
    // stops it at 50.
    for (Strength& strength : strengths)
        strength.show(std::min(strength.shown + strength.energy / fillingFrames, strength.energy));
}

void BackToBackPage::Strength::show(double amount)
{
    shown = amount;
    // An amount of 30 out of a total of 120 fills 25 percent of the bar.
    bar.setPercent(amount / Global_Config::player_total_tili() * 100);
}
