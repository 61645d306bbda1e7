#include "players/team_player_info.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#include "core/text.h"
#include "engine/image.h"
#include "engine/layout.h"
#include "engine/sheets.h"
#include "foundation/controls.h"
#include "foundation/data/global_data.h"
#include "foundation/data/user_table_manager.h"
#include "foundation/effects/effects.h"
#include "foundation/global_config.h"
#include "foundation/icon_manager.h"
#include "foundation/kept.h"
#include "foundation/mvp_badges.h"
#include "foundation/mylib.h"
#include "players/player_lesson_page.h"
#include "players/player_show_page.h"
#include "players/player_talent_page.h"
#include "players/portrait.h"
#include "players/red_points.h"
#include "players/star_costs.h"
#include "players/super_stars_page.h"
#include "players/worn_piece.h"
#include "protocol/actions.h"

namespace {

constexpr double layoutWidth = 1136; // that the close button was placed for
constexpr int lowestSuperstarRank = 2;
constexpr int skillUnlock = 1101; // in the table `unlock`
constexpr Vec2 evolvedLightPlace{-17, 142};
constexpr double floatingPowerScale = 1.5;
constexpr double levelInset = 5; // from the corner of a piece of equipment

constexpr Colour chosenTab{255, 255, 255}, otherTab{180, 180, 180};

// Where pieces of each type are worn.
struct Slot {
    std::string_view widget;
    int type;
};
constexpr std::array<Slot, 7> slots{{
    {"player_equip_panel/Equipment1_bg", 4},
    {"player_equip_panel/Equipment2_bg", 1},
    {"player_equip_panel/Equipment3_bg", 2},
    {"player_equip_panel/Equipment4_bg", 5},
    {"player_equip_panel/Equipment5_bg", 6},
    {"player_equip_panel/Equipment6_bg", 3},
    {"Background_Icon_01", 7},
}};

// Of the week, and behind them of the month.
constexpr std::array<std::string_view, 4> badgePictures{"Icon-MVP-West-Week-ip.png",
    "Icon-MVP-East-Week-ip.png", "Icon-MVP-West-Month-ip.png", "Icon-MVP-East-Month-ip.png"};
constexpr int firstOfMonth = 3;

Value ownedRole(const Value& player)
{
    if (!kept::role(player)) // as when the user doesn't come from the roster
        Actions::RoleInfoReq();
    const Value role = kept::role(player);
    if (!role)
        throw std::runtime_error("the user has no player " + player.text());
    return role;
}

std::string tabName(int page)
{
    return text::format("Background/PageCut_%02d", {page});
}

void breathe(Node& node)
{
    constexpr double seconds = 1.8;
    node.run(act::forever(act::sequence({act::scaleTo(seconds, 0.87), act::scaleTo(seconds, 0.85)})));
}

void showLevel(Widget& icon, int level)
{
    const auto label = std::make_shared<TextLabel>("+" + std::to_string(level),
        TextStyle{.font = "FZCuYuan.TTF", .size = 20, .colour = {255, 255, 255}, .outline = 2});
    label->setAnchor({1, 1});
    label->setPosition(icon.size().width - levelInset, icon.size().height - levelInset);
    icon.add(label);
}

}

TeamPlayerInfo::TeamPlayerInfo(const Value& player, SceneManager::Answer answer)
    : BasicLayer("player_information_New.json")
    , id(player["id"])
    , database(global_data::player_data[id])
    , header(get<Widget>("player_info_panel"))
    , parent(answer ? std::move(answer) : [](const Value&) {})
    , view(get<ScrollView>("ScrollView"))
    , power(get<Widget>("Character_Back/AtlasLabel_150"))
    , evolution(get<Button>("Button_GP"))
    , canUpstar(players::canGainStar(ownedRole(id)))
{
    layouts::releaseTimelines();
    buildPages();
    wireButtons();
    initData();
}

Value TeamPlayerInfo::myinfo() const
{
    return kept::role(id);
}

Widget& TeamPlayerInfo::root() const
{
    return static_cast<Widget&>(*children().front());
}

// --- pages

void TeamPlayerInfo::buildPages()
{
    view.setBounce(false);
    view.setClipping(false);
    attributes = &view.make<PlayerShowPage>(*this);
    auto& talents = view.make<PlayerTalentPage>(*this);
    lessons = &view.make<PlayerLessonPage>(*this);
    auto& superstar = view.make<SuperStarsPage>(*this, [this] {
        openInstead("bigStar_layer", {{"id", id}});
    });
    pages = {attributes, lessons, &talents, &superstar};

    for (int page = show; page <= superStars; ++page)
        get<Widget>(tabName(page)).onTap([this, page] { choosePage(Page(page)); });
    get<Widget>("Background/Icon_Prompt_Point_01").setVisible(false);

    const int rank = database["rank_id"].integer();
    const bool canBeSuperstar = rank >= 1 && rank <= lowestSuperstarRank;
    setAvailable(get<Widget>(tabName(superStars)), canBeSuperstar);
    const int last = std::clamp(SceneManager::getKeepData(lastPage).integer(), int(show), int(superStars));
    choosePage(last == superStars && !canBeSuperstar ? show : Page(last));
}

void TeamPlayerInfo::choosePage(Page page)
{
    SceneManager::keepData(lastPage, int(page));
    showPage(page);
}

void TeamPlayerInfo::showPage(Page page)
{
    shown = page;
    for (int other = show; other <= superStars; ++other) {
        auto& tab = get<Button>(tabName(other));
        tab.setPicture(other == page ? "Button-Chat-Square-Blue-Conference-Normal-ip.png"
                                     : "Button-Chat-Square-Blue-Press-Conference-Normal-ip.png");
        tab.get<TextLabel>("Label").setColour(other == page ? chosenTab : otherTab);
        pages.at(std::size_t(other) - 1)->setVisible(other == page);
    }
    lessons->showMarker(page == lesson);
}

void TeamPlayerInfo::showAttributes()
{
    attributes->showAttributes();
}

void TeamPlayerInfo::showPower(Power how)
{
    power.setText(text::number(Global_Config::getPlayerZhanDouLi(id)));
    if (how == Power::shown)
        return;
    if (const auto last = floatingPower.lock())
        last->removeSelf();
    const auto copy = power.clone();
    copy->setScale(floatingPowerScale);
    copy->setPosition(power.position() + Vec2{power.size().width, 0});
    power.parent()->add(copy);
    floatingPower = copy;
    mylib::runScaleFade(*copy);
}

void TeamPlayerInfo::tellRoster()
{
    parent("changed");
}

// --- who he is

void TeamPlayerInfo::initData()
{
    for (const std::string_view clip : {"qiuyuanming", "zhanli"})
        inMiddle(root(), cFX::createPlayerCenter(clip));
    portrait::showName(header, database);
    auto& picture = get<Image>("JRVplayer_Show");
    portrait::showPicture(picture, id);
    breathe(picture);
    showEvolution();
    showBadges();
    updateData();
}

void TeamPlayerInfo::showEvolution()
{
    const auto card = Global_Config::getIsUpGPPlayer(myinfo());
    evolution.setVisible(bool(card));
    if (!myinfo()["gp_list"].empty())
        lookEvolved();
    else if (card && card->ready)
        inMiddle(evolution, cFX::createGPPlayer(id, 1));
}

void TeamPlayerInfo::lookEvolved()
{
    evolution.removeChildren();
    evolution.setPicture("Button-GP-Players-Normal-ip.png");
    inMiddle(evolution, cFX::createGPPlayer(id, 2));
    get<Image>("Background-Shadow").setPicture("Players-Details-New-Background-ip.png");
    const auto light = cFX::createGPPlayerBG();
    light->setPosition(evolvedLightPlace);
    auto& panel = get<Node>("Fx_Panel");
    panel.removeChildren();
    panel.add(light);
}

void TeamPlayerInfo::showBadges()
{
    auto &first = get<Image>("Icon_MVP_West_Month"), &second = get<Image>("Icon_MVP_West_Month_02");
    first.setVisible(false);
    second.setVisible(false);
    for (const int title : getMVPInfo(id)) {
        auto& badge = title >= firstOfMonth && first.visible() ? second : first;
        badge.setPicture(badgePictures.at(std::size_t(title) - 1));
        badge.setVisible(true);
    }
}

// --- what he has

void TeamPlayerInfo::updateData()
{
    portrait::showStars(root(), myinfo());
    showFragments();
    showPower(Power::shown);
    showEquipment();
    showSkill();
}

void TeamPlayerInfo::showFragments()
{
    players::showFragments(get<Widget>("Player_Information_Good_Opinion_Number_0"),
        get<LoadingBar>("9slice_Favor_Advanced"), myinfo()["same_role_num"].number(),
        players::fragmentsNeeded(myinfo()));
}

void TeamPlayerInfo::showEquipment()
{
    std::array<bool, 8> filled{}; // by type
    for (const auto& [name, type] : slots) {
        auto& icon = get<Widget>(name);
        icon.onTap([this, type = type] {
            openInstead("TeamPlayerChangeEquipment", {{"id", id}, {"type", type}});
        });
        for (const Value& piece : myinfo()["equipped_info_vec"]) {
            const Value equipment = piece["equip_template_id"];
            if (global_data::equip[equipment]["type_id"].integer() != type)
                continue;
            filled.at(std::size_t(type)) = true;
            IconManager::setVisible(icon, true);
            IconManager::loadItem(icon, equipment);
            if (const int level = piece["level"].integer(); level > 0)
                showLevel(icon, level);
        }
    }
    showHints(filled);
}

// Where nothing is worn: green for a free piece that he can wear, yellow when his level is too low for it.
void TeamPlayerInfo::showHints(const std::array<bool, 8>& filled)
{
    const auto fits = [&](const Value& piece, const Value& row) {
        return piece["role_template_id"].number() == 0 && players::suits(row, database);
    };
    for (const auto& [name, type] : slots) {
        if (filled.at(std::size_t(type)))
            continue;
        std::string_view hint;
        for (const Value& piece : kept::equipment()) {
            const Value row = global_data::equip[piece["equip_template_id"]];
            if (row["type_id"].integer() != type || !fits(piece, row))
                continue;
            if (myinfo()["level"].number() >= row["require"].number())
                hint = "Icon-Unequip-Green-ip.png";
            else if (hint.empty())
                hint = "Icon-Unequip-Yellow-ip.png";
        }
        if (!hint.empty())
            inMiddle(get<Widget>(name), Sprite::create(hint));
    }
}

Value TeamPlayerInfo::skill() const
{
    for (const Value& worn : myinfo()["baskball_skill_vec"])
        if (worn["skill_template_id"].number() > 0)
            return worn["skill_template_id"];
    return {};
}

void TeamPlayerInfo::showSkill()
{
    auto& slot = get<Image>("Icon_Frame_SanGuo1");
    auto& icon = slot.get<Image>("Icon_SanGuo_Skill_Frame/Icon_Skill_Demo");
    auto& general = slot.get<Image>("JRV_Head_Demo");
    const Value worn = skill();
    for (Widget* const part : {&slot.get<Widget>("Icon_SanGuo_Skill_Frame/Icon_SanGuo_Skill_Frame_Bloom"),
             (Widget*)&icon, (Widget*)&general})
        part->setVisible(bool(worn));
    slot.get<Widget>("Nobody_Background").setVisible(!worn);
    slot.get<Widget>("Icon_Prompt_Point").setVisible(players::lacksSkill(myinfo(), players::freeSkills()));
    slot.onTap([this] { openSkill(); });
    if (!worn)
        return;

    sheets::load("activeskill.plist");
    sheets::load(IconManager::generalPortraits);
    slot.setPicture("Icon-SanGuo-Soul-Background-ip.png");
    icon.setPicture(text::format("activeskill_%d.png", {worn}), From::frame);
    general.setPicture(IconManager::generalPortrait(worn), From::frame);
    if (UserTableManager::getPlayerToSkill()[id]["id"].number() == worn.number())
        inMiddle(root(), cFX::createShowSkillFX(), {}, 2);
}

// --- where the buttons lead

void TeamPlayerInfo::wireButtons()
{
    auto& back = get<Widget>("button_close");
    back.setPosition(back.position() + Vec2{(layoutWidth - stage::visibleSize().width) / 2, 0});
    back.onTap([this] { close(); });
    get<Widget>("Button_Left_Light_Normal").onTap([this] { browse(-1); });
    get<Widget>("Button_Left_Light_Normal_0").onTap([this] { browse(1); });
    evolution.onTap([this] { openEvolution(); });

    auto& stars = get<Widget>("button/button_upgrade");
    stars.onTap([this] { openStars(); });
    stars.get<Widget>("Label").setVisible(canUpstar);
    stars.get<Widget>("Label_1").setVisible(!canUpstar);
    if (canUpstar)
        inMiddle(root(), cFX::createPlayerCenter("KSX"));
}

void TeamPlayerInfo::openInstead(std::string_view screen, const Value& argument)
{
    if (SceneManager::openLayer(screen, argument, parent, z()))
        removeSelf();
}

void TeamPlayerInfo::openSkill()
{
    if (Global_Config::isModeUnLock(skillUnlock, true, true)
        && (SceneManager::getKeepData("SanGuoStageMapRes") || Actions::SanGuoStageMapReq()))
        openInstead("TeamPlayerChangeSkill", {{"id", id}, {"skill", skill().integer(-1)}});
}

void TeamPlayerInfo::openStars()
{
    const bool canGrow = myinfo()["stars"].number() < players::mostStars;
    if ((SceneManager::getKeepData("JRVStageMapRes") || Actions::JRVStageMapReq())
        && (!canGrow || Actions::PreviewNextStarReq(id)))
        openInstead("TeamPlayerUpStarLayer", {{"id", id}});
}

void TeamPlayerInfo::openEvolution()
{
    const auto card = Global_Config::getIsUpGPPlayer(myinfo());
    if (!card)
        return;
    const auto evolved = [this, self = weak_from_this()](const Value& role) {
        if (!self.expired())
            GPShow(role);
    };
    SceneManager::openLayer("PlayerGPLayer", {{"id", id}, {"item", card->id}}, evolved, 1);
}

// He has been evolved; his record knows it already.
void TeamPlayerInfo::GPShow(const Value& role)
{
    tellRoster();
    showPower(Power::shown);
    if (role["gp_list"].empty())
        return;
    lookEvolved();
    showFragments();
    showAttributes();
}

// The roster's order, around in a circle. Nothing happens when the user has no other player.
void TeamPlayerInfo::browse(int step)
{
    const Value roles = kept::roles();
    const int count = int(roles.size());
    const int place = Global_Config::getTableCell(roles, "role_template_id", id, true).integer();
    for (int away = 1; away < count; ++away) {
        const Value other = roles.at(std::size_t((place - 1 + step * away + count * away) % count + 1));
        if (other["stars"].number() > 0)
            return openInstead("TeamPlayerInfo", {{"id", other["role_template_id"]}});
    }
}

void TeamPlayerInfo::close()
{
    SceneManager::keepData(lastPage, int(show));
    parent("closed");
    removeSelf();
}
