/*
 * Offers five ways to a stronger team and plays the sound of defeat. A VIP trial shows its
 * settlement, other modes the plain panel instead. When the user's starters have little energy
 * left, the title tells him to give them drinks first.
 */
#include "match_screens/result/defeat_page.h"

#include <array>

#include "foundation/device/game_config.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/settings/sound_manager.h"
#include "foundation/user/kept.h"
#include "foundation/user/role.h"
#include "foundation/user/roster.h"
#include "match_screens/controls/stamina.h"
#include "match_screens/result/rewards.h"
#include "protocol/mode_entries.h"

namespace {

void openRoster()
{
    SceneManager::tranforScene(scene_mode::player_cover);
}

// Those who have lost may have drunk since, if the match is an old one that is shown again.
bool areStartersTired(const MatchOutcome& match)
{
    double energy = 0, full = 0;
    for (int slot = 1; slot <= game_config::NUM_PLAYERS; ++slot)
        if (const Role player = kept::role(match.player(0, slot))) {
            energy += player.energy();
            full += Global_Config::player_total_tili();
        }
    // The energy is that of all starters together: 30 and 50 of 100 each make 80 / 200 * 100 = 40
    // percent. Without a starter in kept, full stays 0 and must not divide. The slots are the
    // first team's, so they say nothing when the user's team is the second.
    return match.isUsers(0) && full > 0 && energy / full * 100 <= freshAbove;
}

// In the order of the widgets: entry 0 belongs to Recommend1_Frame.
constexpr std::array advice{
    openRoster, openRoster, openRoster, sceneMainMenu::openEquip, sceneMainMenu::openSkills};

}

DefeatPage::DefeatPage(const MatchOutcome& played)
    : ResultPage("Game_Result_Failure.json", played)
{
    soundManager::playSound_defeat();
    for (std::size_t n = 0; n < advice.size(); ++n)
        get<Widget>("Recommend" + std::to_string(n + 1) + "_Frame").onTap(advice[n]);

    // Of the VIP trials a lost one brings something, too.
    const bool isRewarded = match.mode == court::MATCH_MODE::VIP_TRIAL;
    get<Widget>("Panel_Special").setVisible(isRewarded);
    get<Widget>("Reward_BG").setVisible(!isRewarded);
    if (areStartersTired(match))
        get<Widget>("Reward_Title").setText("首发球员太累了！先到“球员”→“运动饮料”补充体力吧！");
    if (isRewarded)
        showSettlement(*this, match);
}
