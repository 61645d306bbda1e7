// Where the town's buildings and menus lead, what is asked for first, and what is still locked.
#include "core/bridge.h"
#include "hub/town/support.h"

using testing::ElementsAreArray;
using testing::IsEmpty;

namespace {

// Taps the town's places and checks two things for each: the requests sent on the way, in their
// order, and the scene or layer that comes up. The real targets are replaced by empty ones that
// carry a telling name. The client takes over a changed server user on enter(), so tests set the
// level or guild first and enter afterwards.
class TownBuildingsTest : public InTownTest {
protected:
    TownBuildingsTest()
    {
        using enum scene_mode;
        // Every scene that these tests reach under a numbered name has to be in this list, or its
        // real screen would be built instead.
        for (const scene_mode mode : {backtoback, pve_JRV, pvp, player_trial, league, tactics, power_up,
                 pve_SANGUO, scout, noGuild, guild, skill, equip, props, GodMysical})
            SceneManager::registerScene(mode, [mode](const Value&, const Value&) {
                // The name carries the enumerator's number: a user without a guild ends in "scene
                // 26", a member in "scene 25". Renumbering scene_mode therefore changes the
                // literal names used further down.
                return std::make_shared<BasicScene>("scene " + std::to_string(int(mode)));
            });
        // The lambda keeps its own copy of the view, as it runs long after the loop. The
        // characters are literals and stay valid.
        for (const std::string_view layer : {"mail_layer", "task_layer", "achievement_layer"})
            SceneManager::registerLayer(layer, [layer](const Value&, const SceneManager::Answer&) {
                const auto made = std::make_shared<Layer>();
                // findNode() looks for this name, which is how a test knows that the layer is
                // open.
                made->setName(layer);
                return made;
            });
    }
};

TEST_F(TownBuildingsTest, EachAsksForWhatItsScreenShows)
{
    using enum scene_mode;
    // The requests are compared element by element, so their order counts: the same ones in
    // another order fail.
    struct Case {
        std::string_view place;
        scene_mode leadsTo;
        std::vector<std::string> requests;
    };
    const std::vector<std::string> balances{"user.UserResValueReq", "item.ItemInfoReq"};
    const Case cases[]{
        {"Panel_backToBack", backtoback, {"pve.BackToBackInfoReq", "role.RoleInfoReq"}},
        {"Panel_jrv_stadium", pve_JRV,
            {"user.UserResValueReq", "item.ItemInfoReq", "pve.JRVStageMapReq", "role.RoleInfoReq",
                "team.TeamInfoReq"}},
        {"Panel_qualifying", pvp,
            {"user.UserResValueReq", "role.RoleInfoReq", "team.TeamInfoReq", "pvp.PVPRankMainReq"}},
        {"Panel_battle_east_west", player_trial, {"pve.GetJRVDailyReq"}},
        {"Panel_equip_menu", league,
            {"league.LeaguePanelReq", "team.TeamInfoReq", "role.RoleInfoReq", "item.ItemInfoReq"}},
        {"Button_sanguo_chuanyu", pve_SANGUO,
            {"user.UserResValueReq", "item.ItemInfoReq", "pve.SanGuoStageMapReq", "team.TeamInfoReq",
                "role.RoleInfoReq"}},
        {"Panel_scout_center", scout, {"card.CardInfoReq"}},
        {"Panel_Club", noGuild, {"user.UserInfoReq", "association.FindAssociationReq"}},
        {"Military", skill, {"skill.SkillInfoReq", "pve.SanGuoStageMapReq"}},
        {"Equipment", equip,
            {"item.ItemInfoReq", "equip.EquipInfoReq", "equip.EquipPieceInfoReq", "item.PracticeInfoReq"}},
        {"Players_0", props, {"item.ItemInfoReq"}},
    };
    for (const Case& c : cases) {
        // Adds the place to every failure message of this round; the checks alone would not tell
        // which row of the table broke.
        SCOPED_TRACE(c.place);
        visit(c.place);
        EXPECT_THAT(asked(), ElementsAreArray(c.requests));
        EXPECT_EQ(stage::runningScene()->name(), "scene " + std::to_string(int(c.leadsTo)));
        // The visit has left the town for the empty scene, and the next row needs the town's
        // widgets again.
        enter();
    }
}

TEST_F(TownBuildingsTest, SomeOpenLayersOverTheTown)
{
    // Each row holds the place, the layer's name and the first request. Only that first one is
    // compared, whatever else the place asks for.
    for (const auto& [place, layer, request] : std::initializer_list<std::array<std::string_view, 3>>{
             {"Panel_team", "mail_layer", "mail.MailListReq"}, {"Mission", "task_layer", "task.TaskInfoReq"},
             {"Achievement", "achievement_layer", "task.AchievementInfoReq"}}) {
        GuideManager::guideMainScene(widget(place)); // would lie over the layer
        visit(place);
        EXPECT_EQ(asked().front(), request);
        EXPECT_TRUE(stage::runningScene()->findNode(layer)) << layer;
        // The handle is weak, so expired() means that the guide put up before the tap has really
        // been destroyed and not just hidden.
        EXPECT_TRUE(GuideManager::state().guideLayer.expired()) << layer;
    }
    // The next request fails, and the layer must not open without its answer.
    server.next({.fail = 1});
    visit("Panel_team");
    EXPECT_FALSE(stage::runningScene()->findNode("mail_layer")) << "the server has refused";
}

TEST_F(TownBuildingsTest, TheResourceCentreHasTwoDoors)
{
    server.user("1")->today().set("robbed", true); // nobody comes by, of whom a mail would tell
    visit("Panel_drink_factory");
    look("resource-centre");
    tapOn("Equipment-Button-Close");
    pass(0.1);
    EXPECT_FALSE(stage::runningScene()->findNode("Mod_Drink"));

    for (const auto& [door, leadsTo, requests] :
        {std::tuple<std::string_view, std::string_view, std::vector<std::string>>{"Mod_Drink", "scene 12",
             {"healthcenter.HealthCenterInfoReq", "team.TeamInfoReq", "role.RoleInfoReq",
                 "server_time.ServerTimeReq"}},
            {"Mod_Mystical_Equipment", "scene 22",
                {"healthcenter.GodEquipCenterInfoReq", "server_time.ServerTimeReq", "item.ItemInfoReq"}}}) {
        // The centre is opened anew for each door, since the door before led to another scene. The
        // requests are taken after both taps, so opening the centre must add none to the door's
        // own.
        visit("Panel_drink_factory");
        tapOn(door);
        pass(0.3);
        EXPECT_THAT(asked(), ElementsAreArray(requests));
        EXPECT_EQ(stage::runningScene()->name(), leadsTo);
        enter();
    }
}

TEST_F(TownBuildingsTest, LockedOnesTellTheirLevel)
{
    const auto isLocked = [](std::string_view place) { return isShown(std::string(place) + "/Level_BG"); };
    // Level 14 lies between the two: it is enough for Panel_qualifying, while Panel_backToBack
    // wants 20.
    server.user("1")->info().set("level", 14);
    enter();
    look("locked");
    EXPECT_FALSE(isLocked("Panel_qualifying"));
    EXPECT_TRUE(isLocked("Panel_backToBack"));
    EXPECT_EQ(text("Panel_backToBack/Level"), "20级开启");
    visit("Panel_backToBack");
    EXPECT_EQ(toast(), "球队达到20级开放巅峰背靠背");
    // A locked place only shows its message; not even the first request may leave.
    EXPECT_THAT(asked(), IsEmpty());

    server.user("1")->info().set("level", 10);
    enter();
    // Measures how large a square of 100 by 100 inside the gate appears on the screen. Scaling
    // changes the result, a scale of 1.1 giving 110 by 110, while mere moving does not.
    const auto light = [] { return widget("Node_Gate").toScreen().bounds({{}, {100, 100}}).size; };
    const Size usual = light();
    visit("Button_sanguo_chuanyu");
    EXPECT_NE(light(), usual) << "it answers the tap";
    pass(2);
    EXPECT_EQ(light(), usual);
    // Level 10 is one short of the 11 that the message names, so this tries the last level at
    // which the place is locked.
    visit("Military");
    EXPECT_EQ(toast(), "该功能模块需要11级开启");
}

TEST_F(TownBuildingsTest, TheBuildDecidesWhatIsOnlyScenery)
{
    // A place counts as open when tapping it sends at least one request. If the tap has left the
    // main scene, the lambda goes back, so that calls can follow each other.
    const auto isOpen = [this](std::string_view place) {
        visit(place);
        const bool led = !asked().empty();
        if (stage::runningScene()->name() != "MainScene")
            enter();
        return led;
    };
    EXPECT_FALSE(isOpen("Panel_training_camp"));
    EXPECT_TRUE(isOpen("Panel_equip_menu"));
    bridge::settings().publisherAdmin = true;
    // The town has to be entered again for the setting to take effect on its buildings.
    enter();
    look("publisher");
    EXPECT_TRUE(isOpen("Panel_training_camp"));
    for (const std::string_view place : {"Panel_jrv_store", "Panel_battle_east_west", "Panel_equip_menu"})
        EXPECT_FALSE(isOpen(place)) << place;
    EXPECT_FALSE(isShown("Button_comment"));
    // The settings are shared by all tests of the process, so the flag must be taken back before
    // the next one.
    bridge::reset();
}

TEST_F(TownBuildingsTest, DebugBuildsHaveAWayOut)
{
    // Searches the scene's direct children for the log-out label and returns an iterator, equal to
    // end() if there is none. It is valid only for the scene running at that moment, so it is
    // called again after enter().
    const auto find = [] {
        const auto& parts = stage::runningScene()->children();
        return std::ranges::find_if(parts, [](const auto& part) {
            const auto* const label = dynamic_cast<const Widget*>(part.get());
            return label && label->text() == "注销";
        });
    };
    EXPECT_EQ(find(), stage::runningScene()->children().end());
    bridge::settings().debugVersion = true;
    enter();
    // The first star yields the child's pointer, the second the widget itself.
    tapOn(**find());
    pass(0.5);
    EXPECT_EQ(stage::runningScene()->name(), "LoginScene");
    bridge::reset();
}

TEST_F(TownBuildingsTest, MembersGoStraightToTheirGuild)
{
    server.user("1")->info().set("guild_id", 100200300001);
    enter();
    // An association answer without an entry: the visit must end in a message and not in the
    // guild's scene.
    server.setReply("association.FindAssociationRes", {{"asso_brief", Value::list()}});
    visit("Panel_Club");
    EXPECT_EQ(alert(), "无法获取联盟信息");
    server.setReply(
        "association.FindAssociationRes", {{"asso_brief", Value::list({{{"name", "街头传奇"}}})}});
    visit("Panel_Club");
    EXPECT_EQ(stage::runningScene()->name(), "scene 25");

    enter();
    // Only the client's kept copy forgets the guild; the server still has it. The visit asks for
    // the user first and must go by that answer, not by the copy.
    SceneManager::getKeepData("UserInfoRes")["user_info"].set("guild_id", 0);
    visit("Panel_Club");
    EXPECT_EQ(stage::runningScene()->name(), "scene 25") << "it has let him in while he was in the town";
    server.user("1")->info().set("guild_id", 0);
    enter();
    visit("Panel_Club");
    EXPECT_EQ(stage::runningScene()->name(), "scene 26");
}

TEST_F(TownBuildingsTest, TheMenusSlideAwayAndStayThere)
{
    // Gives a widget's origin in screen coordinates, so it also notices when only the menu around
    // the widget has moved.
    const auto lies = [](std::string_view key) { return widget(key).screenPoint({}); };
    const Vec2 tasks = lies("Mission"), roster = lies("Players");
    tapOn("Button_Menu");
    pass(0.7);
    EXPECT_GT(lies("Mission").x, tasks.x + 150);
    // Heights grow upwards, so a smaller y means that this menu has gone down, while the other one
    // has gone to the right.
    EXPECT_LT(lies("Players").y, roster.y - 350);
    // A new visit builds the town again, and the menu must still be put away.
    enter();
    EXPECT_GT(lies("Mission").x, tasks.x + 150);
    tapOn("Button_Menu");
    pass(0.7);
    EXPECT_EQ(lies("Mission"), tasks);
}

}
