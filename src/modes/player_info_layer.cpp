/*
 * Builds a popup about an opponent from a single Value, whose page number picks both the layout
 * and the way in which the players are found. A club's players are made up from tables and the
 * strength of a stage, while another user's come with his team. Both ways end in the same list of
 * Player, which showPlayers lays over the ten fixed places of the layout. Closing the popup also
 * moves the tutorial on, if it is in the section of the league campaign.
 */
#include "modes/player_info_layer.h"

#include <array>
#include <cmath>

#include "core/text.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/device/game_config.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/icons/portraits.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/power.h"
#include "tutorial/guide_manager.h"

namespace {

enum Page { club = 1, rival = 2, factoryOwner = 3 };

// The starters stand in reverse. Only clubs show their substitutes.
constexpr std::array<std::string_view, 10> places{"Panel_5", "Panel_4", "Panel_3", "Panel_2", "Panel_1",
    "Panel_6", "Panel_7", "Panel_8", "Panel_9", "Panel_10"};

// A free function, because the layout must be known before the base class is built.
std::string_view layoutOf(const Value& page)
{
    switch (page.integer()) {
    case rival:
        return "PVP_Qualifying_Competitor_Information.json";
    case factoryOwner:
        return "Snatch_Competitor_Information.json";
    default:
        return "JRV_Competitor_Information.json";
    }
}

struct Strength {
    double level, talentLevel, skillLevel, coefficient; // percent of the attributes on the players' cards
    int stars, frame;
};

// The normal stages are searched first, then the elite ones; stageData counts only if neither
// table has the id. A missing coefficient is 100, which leaves the attributes as they are on the
// cards.
Strength strengthOf(const Value& opponent)
{
    const Value id = opponent["stageID"], given = opponent["stageData"];
    const Value normal = global_data::pve_jrv_data[id],
                stage = normal ? normal : global_data::elite_stage[id];
    if (stage)
        return {stage["LEVEL"].number(), stage["PassiveLV"].number(), stage["SkillLV"].number(),
            stage["coefficient"].number(100), stage["star"].integer(1), stage["frame"].integer(1)};
    return {given["level"].number(1), given["plevel"].number(1), given["slevel"].number(1),
        given["coefficient"].number(100), given["stars"].integer(1), given["frame"].integer(1)};
}

// The columns hold up to three talents, and one without a positive id is passed over. They share
// one level, since the strength has just one for them.
Value talents(const Value& card, double level)
{
    const Value all = Value::list();
    for (const std::string_view column : {"skillid_1", "skillid_2", "skillid_3"})
        if (card[column].number() > 0)
            all.push({{"skill_template_id", card[column]}, {"level", level}});
    return all;
}

// Describes a club's player as the server would, were he somebody's.
Value roleOf(const Value& id, const Value& skill, const Strength& strength)
{
    const Value card = global_data::player_data[id], skills = Value::list();
    if (skill.number() > 0)
        skills.push({{"skill_template_id", skill}, {"level", strength.skillLevel}});
    // The keys are those of the roles in a user's team, so that showPlayer can treat both alike.
    const Value role{{"role_template_id", id}, {"level", strength.level}, {"stars", strength.stars},
        {"equipped_info_vec", Value::list()}, {"passive_skill_vec", talents(card, strength.talentLevel)},
        {"baskball_skill_vec", skills}};
    for (const std::string_view key : global_data::all_player_property_keys)
        if (key != game_config::KEY_MAX_SPEED) {
            // The coefficient is a percentage and fractions are dropped: a usual value of 57 at 80
            // percent gives 45.6, so 45 is stored. The maximum speed is skipped above and gets no
            // entry in the role.
            const double usual = Global_Config::getPlayerPopValue(card, key, strength.level, 1);
            role.set(key, std::floor(usual * strength.coefficient / 100));
        }
    return role;
}

}

PlayerInfoLayer::PlayerInfoLayer(std::string_view layout)
    : BasicLayer(layout)
{
}

PlayerInfoLayer::PlayerInfoLayer(const Value& opponent)
    : BasicLayer(layoutOf(opponent["page"]))
{
    const Value info = opponent["info"];
    const int page = opponent["page"].integer();
    if (page == club)
        showPlayers("PVP-mainteam", clubPlayers(opponent));
    else {
        // A rival's info wraps his user data beside his rank, whereas a factory owner's info is
        // the user data itself.
        showUser(page == rival ? info["user_info"] : info);
        showPlayers("PVP-mainteam", usersPlayers(opponent["team"]));
    }
    if (page == rival)
        get<Widget>("Rank_Background/Number-PVP-Qualifying-Rank-paiwei").setText(info["rank"].text());
    get<Widget>("Close").onTap([this] { close(); });
    GuideManager::offer("playerInfo_layer.closeButton", get<Widget>("Close"));
}

std::vector<PlayerInfoLayer::Player> PlayerInfoLayer::clubPlayers(const Value& opponent)
{
    const Value row = global_data::all_club_data[opponent["clubID"]];
    const Strength strength = strengthOf(opponent);
    std::vector<Player> players;
    // The lists in the table count from 1, and a player's skill has the same place in SKILL_ID as
    // his id in Num. An id of 0 still gets an entry, so that those after it keep their places;
    // showPlayers then treats it as empty.
    for (std::size_t place = 1; place <= row["Num"].size(); ++place) {
        const Value id = row["Num"].at(place);
        players.push_back({id, roleOf(id, row["SKILL_ID"].at(place), strength),
            IconManager::playerBorder(strength.frame).icon});
    }
    return players;
}

std::vector<PlayerInfoLayer::Player> PlayerInfoLayer::usersPlayers(const Value& team)
{
    // The order of the roles decides where they stand: the first goes to Panel_5, the fifth to
    // Panel_1 and the sixth to Panel_6.
    std::vector<Player> players;
    for (const Value& role : team["role_info_vec"]) {
        const Value id = role["role_template_id"];
        players.push_back({id, role, IconManager::getPlayerBorder(id, role)->icon});
    }
    return players;
}

void PlayerInfoLayer::showUser(const Value& user)
{
    get<Widget>("Rank_Background/Force_Value").setText(user["fighting_capacity"].text());
    get<Widget>("Name_Background/Label_username").setText(user["user_name"].text());
    get<Widget>("Name_Background/Label_userlevel_01").setText(user["level"].text());
    cUserData::showPortrait(
        get<Image>("MainInterface_HeadPortraits_Background_1/JRV_Head_Demo"), user["head"]);
}

void PlayerInfoLayer::showPlayers(std::string_view group, const std::vector<Player>& players, Empty empty)
{
    for (std::size_t place = 0; place < places.size(); ++place) {
        // A layout may lack some of the places. Such a place is skipped together with its player,
        // and the others do not move up.
        auto* const card = find<Widget>(std::string(group) + "/" + std::string(places[place]));
        if (!card)
            continue;
        const bool isTaken = place < players.size() && players[place].id.number() > 0;
        card->setVisible(isTaken || empty == Empty::frame);
        if (isTaken)
            showPlayer(*card, players[place]);
        else if (empty == Empty::frame)
            leaveFrame(*card);
    }
}

void PlayerInfoLayer::leaveFrame(Widget& card)
{
    // What is left is the bare background. It has children of its own, which would stay visible if
    // just its siblings were hidden, hence the second loop.
    for (const auto& part : card.children())
        part->setVisible(part->name() == "Players_Avatar_Background");
    for (const auto& part : card.get<Node>("Players_Avatar_Background").children())
        part->setVisible(false);
}

void PlayerInfoLayer::showPlayer(Widget& card, const Player& player)
{
    const Value row = global_data::player_data[player.id];
    IconManager::loadFightPlayerNew(card, player.id, player.role);
    // The frame is taken from the player and not worked out from the role, because a club's frame
    // comes from the stage's strength.
    card.get<Image>("Avatar_Quality_Violet_2_Background").setPicture(player.frame);
    card.get<Widget>("Player_Name").setText(row["name"].text());
    card.get<Widget>("Zhanli_Value")
        .setText(text::number(Global_Config::getPlayerZhanDouLi(player.id, player.role)));
    replaceRankSpriteWithIndex(card.get<Widget>("Character"), row["rank_id"].integer());
}

void PlayerInfoLayer::onEnter()
{
    BasicLayer::onEnter();
    if (GuideManager::isSection(GuideManager::mode::pve_jrv) && GuideManager::isScript())
        GuideManager::guideScript();
}

// The tutorial goes on with the match.
void PlayerInfoLayer::close()
{
    // No member is used after this, since the removal may end the life of this object. It also
    // comes before the search below, which is for the button in the scene underneath.
    SceneManager::removeCurLayer();
    if (!GuideManager::isSection(GuideManager::mode::pve_jrv))
        return;
    if (const auto* const challenge = stage::runningScene()->find<Widget>("Button_challenge"))
        GuideManager::guideMainScene(*challenge);
}
