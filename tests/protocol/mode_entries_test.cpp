// The ways into the modes and shops: what is asked in which order, and what is opened then.
#include "core/json.h"
#include "foundation/data/global_data.h"
#include "foundation/user/user_data.h"
#include "protocol/mode_entries.h"
#include "protocol/support.h"

using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::IsEmpty;

namespace {

// Replaces the screens of the modes by empty scenes that note how they were opened. A test enters
// a mode, then compares the requests from asked() with the expected ones and looks into `opened`.
struct ModeEntriesTest : ServerTest {
    ModeEntriesTest()
    {
        for (const scene_mode mode : {scene_mode::pve_JRV, scene_mode::pve_SANGUO, scene_mode::equip,
                 scene_mode::shop, scene_mode::backtoback, scene_mode::player_trial, scene_mode::power_up,
                 scene_mode::east_west, scene_mode::pvp})
            SceneManager::registerScene(mode, [this, mode](const Value& first, const Value& second) {
                opened = {mode, first, second};
                // Read while the scene is being created, so a count that is set only after the
                // opening would be seen as too old.
                tokens = cUserData::user().sanguo_token;
                return std::make_shared<BasicScene>();
            });
        logIn();
        // The user's record is fetched here, and asked() then throws away the name of that
        // request, so that a test sees only those of its own entry.
        SceneManager::sendMessage("user.UserInfoReq");
        asked();
    }

    // Replaces the whole unlock table, so that the listed ids all need the same level. The level
    // is put into the text in place of %d: 60 gives "球队达到60级".
    void unlockAt(int level)
    {
        const Value rows = Value::record();
        for (const int id : {1105, 1120, 1134, 1136, 1141, 1402})
            rows.set(id, {{"level", level}, {"dec", "球队达到%d级"}});
        global_data::state.fields[global_data::DATA::unlock] = rows;
    }

    // An empty `mode` means that no screen was opened. Tests that enter several times reset it in
    // between.
    struct {
        std::optional<scene_mode> mode;
        Value first, second;
    } opened;
    double tokens = 0; // as the Three-Kingdoms map finds them
};

}

TEST_F(ModeEntriesTest, AskInOrderAndOpenTheirScreens)
{
    const std::vector<std::string> factory{"healthcenter.HealthCenterInfoReq", "team.TeamInfoReq",
        "role.RoleInfoReq", "server_time.ServerTimeReq"};
    // `asks` is the exact order of the requests. It differs even between similar modes: the league
    // map asks for the roles before the team, the Three-Kingdoms map the other way round. `enter`
    // is a std::function because the two maps have an optional argument and need a lambda, while
    // the others are given as plain functions.
    const struct {
        std::function<void()> enter;
        scene_mode opens;
        std::vector<std::string> asks;
    } cases[]{
        {[] { sceneMainMenu::openPVEMap(); }, scene_mode::pve_JRV,
            {"user.UserResValueReq", "item.ItemInfoReq", "pve.JRVStageMapReq", "role.RoleInfoReq",
                "team.TeamInfoReq"}},
        {[] { sceneMainMenu::openSanGuoMap(); }, scene_mode::pve_SANGUO,
            {"user.UserResValueReq", "item.ItemInfoReq", "pve.SanGuoStageMapReq", "team.TeamInfoReq",
                "role.RoleInfoReq"}},
        {sceneMainMenu::openEastWest, scene_mode::east_west,
            {"user.UserResValueReq", "pve.AllStarStageMapReq"}},
        {sceneMainMenu::pvpRequest, scene_mode::pvp,
            {"user.UserResValueReq", "role.RoleInfoReq", "team.TeamInfoReq", "pvp.PVPRankMainReq"}},
        {sceneMainMenu::openBackToBack, scene_mode::backtoback, {"pve.BackToBackInfoReq"}},
        {sceneMainMenu::openTrials, scene_mode::player_trial,
            {"wematch.WEMatchInfoReq", "pve.GetJRVDailyReq"}},
        {sceneMainMenu::openDrinkFactory, scene_mode::power_up, factory},
        {sceneMainMenu::openEquip, scene_mode::equip,
            {"item.ItemInfoReq", "equip.EquipInfoReq", "equip.EquipPieceInfoReq", "item.PracticeInfoReq"}},
        {sceneMainMenu::openJRVStore, scene_mode::shop, // what is known already isn't asked again
            {"user.UserResValueReq", "item.ItemInfoReq", "healthcenter.GodEquipCenterInfoReq",
                "item.PracticeInfoReq", "shop.ShopInfoReq"}},
    };
    // With the needed level at 1 no entry is held back.
    unlockAt(1);
    for (const auto& [enter, opens, asks] : cases) {
        // Cleared in each round, since the mode of the round before could otherwise hide that
        // nothing was opened.
        opened = {};
        enter();
        EXPECT_THAT(asked(), ElementsAreArray(asks));
        EXPECT_EQ(opened.mode, opens) << int(opens);
    }
}

TEST_F(ModeEntriesTest, TheLeagueOpensAtItsNewestStage)
{
    const Value normal = Value::list({{{"stage_id", 1001}}, {{"stage_id", 1002}}});
    // Enters the map with the given lists and returns the stage it opens at. "stays" stands for a
    // map that wasn't opened, to tell this apart from one opened without a stage, which gives
    // null. All five requests go out in either case.
    const auto open = [&](const Value& newest, const Value& elite) {
        server.setReply(
            "pve.JRVStageMapRes", {{"normal_stage_info_vec", normal}, {"elite_stage_info_vec", elite}});
        opened = {};
        sceneMainMenu::openPVEMap(newest);
        EXPECT_EQ(asked().size(), 5u);
        return opened.mode ? opened.second : Value("stays");
    };
    const Value elite = Value::list({{{"stage_id", 3001}}}), none = Value::list();
    // Without a number no stage is chosen. 1 takes the last of the normal stages, 1002, and 2 the
    // last of the elite ones, 3001; with an empty elite list the map opens without a stage. For 3
    // it doesn't open.
    EXPECT_EQ(open({}, elite), Value());
    EXPECT_EQ(open(1, elite), Value(1002));
    EXPECT_EQ(open(2, elite), Value(3001));
    EXPECT_EQ(open(2, none), Value());
    EXPECT_EQ(open(3, elite), Value("stays"));
}

TEST_F(ModeEntriesTest, TheSanGuoMapKnowsTheTokensAndTheGeneral)
{
    server.setReply("pve.SanGuoStageMapRes",
        {{"stage_info_vec", Value::list({{{"stage_id", 5}}})}, {"sanguo_token", 12}});
    const Value general{{"cityid", "7"}, {"heroIndex", 2}};
    sceneMainMenu::openSanGuoMap(general);
    // The first request asks for the balances, and its list of ids is fixed for this map.
    EXPECT_EQ(json::write(server.requests().front().fields), R"({"res_id_list":[4,1,2,5,9,14,15]})");
    EXPECT_EQ(opened.first.at(1)["stage_id"], Value(5));
    EXPECT_TRUE(opened.second.is(general));
    // The 12 of the reply must have reached the user before the scene was created, as that is when
    // `tokens` is read.
    EXPECT_EQ(tokens, 12);
}

TEST_F(ModeEntriesTest, EndWithTheFirstRefusal)
{
    unlockAt(1);
    // Refuses the next request only. The map needs its first answer, so the remaining four
    // requests aren't sent and no screen opens.
    server.next({.fail = 1});
    sceneMainMenu::openPVEMap();
    EXPECT_THAT(asked(), ElementsAre("user.UserResValueReq"));
    EXPECT_FALSE(opened.mode);

    // Here the refused request is the one for the items. The other three still follow, and the
    // screen opens.
    server.next({.fail = 1});
    sceneMainMenu::openEquip();
    EXPECT_EQ(asked().size(), 4u) << "the items may fail";
    EXPECT_EQ(opened.mode, scene_mode::equip);
}

TEST_F(ModeEntriesTest, AskNothingBeforeTheirLevel)
{
    // 60 is above the level of the test user, so each of these entries ends with a toast before
    // anything is sent.
    unlockAt(60);
    for (void (*const enter)() : {sceneMainMenu::pvpRequest, sceneMainMenu::openBackToBack,
             sceneMainMenu::openTrials, sceneMainMenu::openDrinkFactory, sceneMainMenu::openEquip}) {
        enter();
        EXPECT_THAT(asked(), IsEmpty());
        EXPECT_THAT(toasts(), testing::Contains("球队达到60级"));
    }
    EXPECT_FALSE(opened.mode);
}

TEST_F(ModeEntriesTest, AShopTellsWhoOpensIt)
{
    std::vector<std::string> told;
    const auto enter = [&] {
        sceneShop::tryEnterShop(
            10, sceneShop::SHOP_TYPE::backtoback, [&] { told.emplace_back("opened"); },
            [&] { told.emplace_back("answered"); });
    };
    // On success both callbacks run, "answered" before "opened". The shop type reaches the screen
    // and the request for the goods as the same number, 3.
    enter();
    EXPECT_THAT(told, ElementsAre("answered", "opened"));
    EXPECT_EQ(opened.first, Value(3));
    EXPECT_EQ(server.requests().back().fields["shop_type"], Value(3));

    told.clear();
    // Three requests are answered as usual, which leaves the refusal for the fourth and last. The
    // caller is still told that the answer has come, but not that the shop is open.
    for (int answer = 0; answer < 3; ++answer)
        server.next({});
    server.next({.fail = 1}); // the goods
    enter();
    EXPECT_THAT(told, ElementsAre("answered"));
}
