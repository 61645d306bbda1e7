// How the outcome push is told to the user, the screens and the waiting request.
#include "core/json.h"
#include "protocol/support.h"

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(ServerTest, OutcomesReachScreensAlertsAndTheRequest)
{
    logIn();
    global_data::state.fields[global_data::DATA::result]
        = *json::parse(R"({"2000": {"TEXT": "没有奖励"}, "8210": {"TEXT": "", "DESC": "活动已经结束"}})")
               .value;
    int cooledDown = 0;
    cNetwork::hooks().scenePVP.resetCDSuccessfully = [&] { ++cooledDown; };
    std::vector<std::string> settlements;
    cNetwork::hooks().sceneGame.openMatchResultLayer
        = [&](const Value& settlement) { settlements.push_back(json::write(settlement)); };

    const struct {
        scene_mode place;
        const char* request;
        int code;
        bool succeeds;
        const char* alert = "";
        int coolings = 0;
        std::size_t results = 0;
    } cases[]{
        {scene_mode::main, "pvp.PVPRankResetTimeReq", 0, true},
        {scene_mode::pvp, "pvp.PVPRankResetTimeReq", 0, true, "", 1},
        {scene_mode::pvp, "user.ChangeHeadReq", 0, true},
        {scene_mode::battle, "wematch.BattleEndReq", 2000, true, "", 0, 1},
        {scene_mode::battle, "user.ChangeHeadReq", 2000, false, "没有奖励"},
        {scene_mode::pvp, "wematch.BattleEndReq", 2000, false, "没有奖励"},
        {scene_mode::pvp, "user.ChangeHeadReq", 1, false, "illegal request "},
    };
    for (const auto& [place, request, code, succeeds, alert, coolings, results] : cases) {
        SceneManager::tranforScene(place, {}, {}, true);
        stage::frame();
        heard.clear();
        settlements.clear();
        cooledDown = 0;
        server.next({.before
            = server.frame("result.ResultInfoPush", {{"message_req_name", request}, {"result_id", code}})});
        EXPECT_EQ(SceneManager::sendMessage("user.ChangeHeadReq", {{"head", 100005}}), succeeds)
            << request << code;
        EXPECT_THAT(heard, ElementsAre(request + (" " + std::to_string(code))));
        EXPECT_EQ(cooledDown, coolings);
        EXPECT_EQ(settlements.size(), results);
        if (*alert)
            EXPECT_THAT(alerts(), ElementsAre(alert));
        else
            EXPECT_THAT(alerts(), IsEmpty());
        stage::frame(); // the answer behind it
    }
    server.next(
        {.before = server.frame("result.ResultInfoPush", {{"message_req_name", "user.SkipVideoReq"}})});
    EXPECT_FALSE(SceneManager::sendMessage("user.SkipVideoReq")) << "only a 0 that was sent is a success";
    EXPECT_THAT(alerts(), ElementsAre("illegal request "));

    SceneManager::tranforScene(scene_mode::pvp, {}, {}, true);
    stage::frame();
    shown.clear();
    server.next({.fail = 8210});
    EXPECT_FALSE(SceneManager::sendMessage("user.ChangeHeadReq"));
    answerAlert();
    EXPECT_THAT(shown, ElementsAre("3"));
}
