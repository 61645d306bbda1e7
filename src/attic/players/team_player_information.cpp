/*
 * Fills one page about a player of the user from his database row and his own record: description,
 * positions, level, salary, skill, energy and talents. PlayerDetail sets up the common parts
 * first, then the constructor lays the ground, writes the page and wires the buttons. The star
 * button replaces this screen, while attributes, talents and sources open as layers. The talent
 * popup answers through a callback, which writes the talents and the power again.
 */
#include "attic/players/team_player_information.h"

#include <string>
#include <utility>

#include "attic/players/ground.h"
#include "attic/players/player_train_layer.h"
#include "core/text.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/image.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/roster.h"
#include "lineup/looks.h"
#include "players/player_moves.h"
#include "players/portrait.h"
#include "players/red_points.h"
#include "players/stars/fragment_sources.h"
#include "players/stars/introduction.h"
#include "players/stars/star_costs.h"
#include "players/training/talents.h"
#include "protocol/actions/matches.h"
#include "tutorial/guide_manager.h"

namespace {

constexpr Size describeArea{195, 200};
constexpr double positionGap = 6.5;
constexpr double figureHeight = 0.7; // of the ground that he stands on
constexpr Vec2 infoPlace{2, 38};     // of its light, from the middle of what is behind the player
constexpr double heartGap = 20;      // left of the bar of his energy
constexpr double toTheMiddle = 70;   // for the button that is left when he has all stars
constexpr double firstPackage = 231, lastPackage = 400; // of what matches drop

// Places count from 1 and are written with two digits: place 3 gives Player_Tianfu_Back_03.
std::string slotName(int place)
{
    return text::format("Player_Tianfu_Back_%02d", {place});
}

}

TeamPlayerInformation::TeamPlayerInformation(const Value& argument, SceneManager::Answer roster)
    : PlayerDetail({.name = "TeamPlayerInformation",
                       .layout = "player_information.json",
                       .power = "Text_Power_Number",
                       .ground = "Players_Show_Background",
                       .light = "Panel_11",
                       .firstTitle = "MVP_1",
                       .secondTitle = "MVP_2",
                       .offersAll = true},
        argument, std::move(roster))
{
    players::showGround(*this);
    showWhoHeIs();
    showEnergy();
    showTalents();
    wireButtons();
}

// --- what is shown of him

void TeamPlayerInformation::showWhoHeIs()
{
    auto& description = get<TextLabel>("Player_Information_Physical_Strength_Number_1");
    description.setBox(describeArea);
    description.setText(database["describe"].text());

    auto &first = get<TextLabel>("Player_Text_01"), &second = get<TextLabel>("Player_Text_02");
    first.setText(Global_Config::positionName(database["position"]));
    second.setText("/" + Global_Config::positionName(database["position2"]));
    // The slash is written even without a second position, so the label has to be hidden then, or
    // the slash would stand alone.
    second.setVisible(!database["position2"].text().empty());
    // Comes after the first text is set, as the width of that label decides the place. A first
    // label at 100 with a width of 40 puts the second at 146.5.
    second.setPosition(first.position() + Vec2{first.size().width + positionGap, 0});
    get<Widget>("Player_Level_Text").setText(text::number(myinfo()["level"].number()));
    get<Widget>("Player_Salary_Number").setText(text::number(myinfo()["salary"].number()));
    get<Widget>("Text_Skill_Name_2").setText(players::skillName(global_data::activeSkill_data[skill()]));
    portrait::showTags(*this, database);

    auto& ground = get<Widget>("Background/Background_Black_One");
    // He stands in the middle of the ground: one of 400 by 300 puts him at 200, 210.
    showPlayerSkeletonAnimation(
        player.integer(), ground, {ground.size().width / 2, ground.size().height * figureHeight});
    inMiddle(get<Widget>("Players_Show_Background"), cFX::createPlayInfo(), infoPlace);
}

void TeamPlayerInformation::showEnergy()
{
    // A full value of 0 gives a share of 0 instead of a division by zero. With 45 of 120 the share
    // is 0.375, and the bar, which counts in percent, gets 37.5.
    const double energy = myinfo()["energy"].number(), full = Global_Config::player_total_tili(),
                 share = full > 0 ? energy / full : 0;
    get<Widget>("Player_Information_Physical_Strength_Number").setText(text::format("%d/%d", {energy, full}));
    const lineup::EnergyLook& look = lineup::energyLook(share);
    auto& bar = get<LoadingBar>("Slice9_Stamina_Advanced");
    bar.setPicture(look.bar);
    bar.setPercent(share * 100);
    const auto heart = cFX::createPowerStatusFX(look.clip);
    heart->setPosition(-heartGap, bar.parent()->size().height / 2);
    // Each call adds another heart, so this method is meant to run once, from the constructor.
    // showTalents() only sets what is there and can be repeated.
    bar.parent()->add(heart);
}

void TeamPlayerInformation::showTalents()
{
    // The widgets and the list of talents are both counted from 1, so one number serves for both.
    for (int place = 1; place <= talents::most; ++place) {
        const Value talent = myinfo()["passive_skill_vec"].at(std::size_t(place));
        const auto& slot = get<Widget>(slotName(place));
        auto& icon = slot.get<Image>("Icon_Skill_Demo");
        icon.setVisible(bool(talent));
        if (talent)
            IconManager::show(icon, IconManager::talent(talent["skill_template_id"]));
        // The talent is tested first, so canRise() isn't asked about an empty place.
        slot.get<Widget>("Icon_Prompt_Point_1").setVisible(talent && talents::canRise(talent, myinfo()));
        get<Widget>(text::format("Player_Tianfu_Level_%02d", {place}))
            .setText(text::format("Lv.%d", {talent["level"].number()}));
    }
}

// --- where the buttons lead

void TeamPlayerInformation::wireButtons()
{
    auto &stars = get<Widget>("button/button_upgrade"),
         &attributes = get<Widget>("button/Button_Blue_Normal_Class2_01");
    showStarHint();
    stars.onTap([this] { openInstead("TeamPlayerUpgradeLayer", {{"id", player}}); });
    attributes.onTap([this] { SceneManager::openLayer("TeamPlayerPropLayer", {{"id", player}}); });
    // With all stars there is no next one to open the screen for. The button is hidden but stays
    // in the tree, where showStarHint() can still find the point inside it.
    if (myinfo()["stars"].number() >= players::mostStars) {
        stars.setVisible(false);
        attributes.setPosition(attributes.position() + Vec2{toTheMiddle, 0});
    }
    // Empty places are wired too; openTalent() turns their taps away.
    for (int place = 1; place <= talents::most; ++place)
        get<Widget>(slotName(place)).onTap([this, place] { openTalent(place); });
    get<Widget>("button/MainInterface_Button_Add").onTap([this] { openSources(); });
    get<Widget>("JRVplayer_Show").onTap([this] { stage::runningScene()->make<PlayerTrainLayer>(myinfo()); });
    // TeamPlayerTalentUpgrade::close() asks the guide for the button by this same name, so the two
    // have to agree.
    GuideManager::offer("TeamPlayerInformation.closeButton", get<Widget>("button_close"));
}

void TeamPlayerInformation::showStarHint()
{
    get<Widget>("button/button_upgrade/Icon_Prompt_Point_1").setVisible(players::hasNextStar(myinfo()));
}

void TeamPlayerInformation::openTalent(int place)
{
    // Nothing happens for an empty place or while talents are locked. The place is tested first,
    // so a tap on an empty one doesn't get as far as the lock.
    if (!myinfo()["passive_skill_vec"].at(std::size_t(place))
        || !Global_Config::isModeUnLock(unlock_ids::talents))
        return;
    // The popup can still answer when this screen is gone, so the weak pointer is tested before
    // anything of the screen is touched. It may answer several times, once for each raise, and its
    // arrows hand the same callback on to the next popup.
    const auto raised = [this, self = weak_from_this()](const Value& news) {
        if (!self.expired())
            updateTianfuLevel(news);
    };
    SceneManager::openLayer("TeamPlayerTalentUpgrade", {{"id", player}, {"place", place}}, raised);
}

// His record knows the new level already.
void TeamPlayerInformation::updateTianfuLevel(const Value& news)
{
    // Only "renewed" concerns the roster, as all players have been fetched again then. After
    // "raised" it is enough to write this page anew.
    if (news == Value("renewed"))
        tellRoster("changed");
    showTalents();
    writePower();
}

void TeamPlayerInformation::openSources()
{
    // A player whom no package from 231 to 400 holds isn't dropped by matches; the alert says that
    // he comes from events instead.
    if (players::dropPackages(player, firstPackage, lastPackage).empty())
        return mylib::showAlert("该球员可通过活动获取");
    // The layer opens only when the request for the stage map has succeeded.
    if (Actions::JRVStageMapReq())
        SceneManager::openLayer("TeamPlayerUpgradeAddFriendlyLayer", {{"id", player}});
}

void TeamPlayerInformation::teachTalents()
{
    // The lesson points at the first place, whatever the other places hold.
    GuideManager::guideMainScene(get<Widget>(slotName(1)));
}
