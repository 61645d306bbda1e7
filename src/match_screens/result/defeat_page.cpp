#include "match_screens/result/defeat_page.h"

#include <array>

#include "foundation/scene_manager.h"
#include "foundation/sound_manager.h"
#include "match_screens/result/rewards.h"
#include "protocol/mode_entries.h"

namespace {

void openRoster()
{
    SceneManager::tranforScene(scene_mode::player_cover);
}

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
    if (isRewarded)
        showSettlement(*this, match);
}
