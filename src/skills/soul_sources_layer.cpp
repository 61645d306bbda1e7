/*
 * Shows up to three places where a general's souls are won, each with the tries left today, and
 * leads to the city when one is tapped. The constructor fills in the general himself and goes on
 * to showSources() only if the campaign's stages are already kept. showSources() matches the
 * table's sources with the user's unlocked stages, and showSource() draws one row from each pair.
 */
#include "skills/soul_sources_layer.h"

#include <algorithm>
#include <array>
#include <string>

#include "foundation/data/global_data.h"
#include "foundation/data/sanguo_stages.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "protocol/mode_entries.h"

namespace {

constexpr std::array<std::string_view, 3> places{
    "Player_Training_Button_0", "Player_Training_Button_02", "Player_Training_Button_03"};
constexpr std::array<std::string_view, sanguo_stages::guardians> titles{"先锋", "主将", "太守"};

}

std::shared_ptr<SoulSourcesLayer> SoulSourcesLayer::open(const Value& skill, Tries known, int z)
{
    // The factory captures copies of the arguments, so it doesn't depend on the caller's
    // variables. The static cast holds because the factory makes nothing but this class.
    return std::static_pointer_cast<SoulSourcesLayer>(
        SceneManager::openLayer([=] { return std::make_shared<SoulSourcesLayer>(skill, known); }, z));
}

SoulSourcesLayer::SoulSourcesLayer(const Value& ownSkill, Tries knownTries)
    : BasicLayer("Skill_Achievement.json")
    , skill(ownSkill)
    , known(knownTries)
{
    const Value row = global_data::activeSkill_data[skill];
    get<Widget>("Player_Good_Opinion/Player_Good_Opinion_Name")
        .setText(row["GENERAL"].text() + "/" + row["NAME"].text());
    get<Widget>("Player_Good_Opinion/Achieve_Good_Opinion_Number_01").setText(generals::boundPlayer(skill));
    IconManager::show(get<Image>("Player_Head/JRVhead_18"), IconManager::generalPortrait(skill));
    IconManager::show(get<Image>("Player_Head/Icon_Skill_Passive_Demo"), IconManager::generalSkill(skill));
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    if (SceneManager::getKeepData("SanGuoStageMapRes"))
        showSources();
}

void SoulSourcesLayer::showSources()
{
    const auto sources = generals::sources(skill);
    const Value stages
        = sanguo::allUnlockedStages(SceneManager::getKeepData("SanGuoStageMapRes")["stage_info_vec"]).byId;
    // Takes the smaller count so that neither list is overrun. As the sources are sorted by city,
    // those with the highest ids are left out when there are more than three; places without a
    // source aren't touched.
    for (std::size_t n = 0; n < std::min(places.size(), sources.size()); ++n)
        showSource(get<Widget>(places[n]), sources[n], stages[sources[n].city]);
}

void SoulSourcesLayer::showSource(Widget& row, const generals::Source& source, const Value& stage) const
{
    const auto& [city, guardian] = source;
    // A city without an unlocked stage is unknown in either mode. With ofReached, a guardian's
    // turn comes when the one before him is done: the first needs progress 0, the third needs 2.
    const bool isKnown
        = stage && (known == Tries::ofRevealed || stage["stage_progress"].integer() >= guardian - 1);
    const int left = sanguo_stages::dailyTries - sanguo_stages::triesMade(stage, guardian);
    row.setVisible(true);
    row.get<Widget>("Player_Training_Text_02").setText(global_data::pve_sanguo_stage[city]["NAME"].text());
    // Guardians count from 1, the titles from 0.
    row.get<Widget>("Player_Training_Text_03").setText(titles[std::size_t(guardian) - 1]);
    row.get<Widget>("Player_Training_Number_02").setText(isKnown ? std::to_string(left) : "?");
    // City and guardian are copied, because the list they come from is local to showSources and
    // gone by the time of a tap.
    const auto enter = [city, guardian] {
        sceneMainMenu::openSanGuoMap({{"cityid", city.text()}, {"heroIndex", guardian}});
    };
    row.onTap(enter);
    row.get<Widget>("Icon_Equip_Outline1").onTap(enter);
}
