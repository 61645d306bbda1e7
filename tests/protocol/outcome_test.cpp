// How the outcome push is told to the user, the screens and the waiting request.
#include "core/json.h"
#include "protocol/support.h"

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(ServerTest, OutcomesReachScreensAlertsAndTheRequest)
{
    logIn();
    // The texts for the codes come from this table. 2000 has a TEXT, 8210 only a DESC, and 1 is
    // left out on purpose to see the text for an unknown code.
    global_data::state.fields[global_data::DATA::result]
        = *json::parse(R"({"2000": {"TEXT": "没有奖励"}, "8210": {"TEXT": "", "DESC": "活动已经结束"}})")
               .value;

    // Code 2000 is a success only for the end of a match while a battle runs, and then it settles
    // the match as well. With another request, or in another scene, the same code is a refusal
    // that shows its text.
    const struct {
        scene_mode place;
        const char* request;
        int code;
        bool succeeds;
        const char* alert = "";
        bool settlesMatch = false;
    } cases[]{
        {scene_mode::pvp, "pvp.PVPRankResetTimeReq", 0, true},
        {scene_mode::pvp, "user.SkipVideoReq", 0, true},
        {scene_mode::battle, "wematch.BattleEndReq", 2000, true, "", true},
        {scene_mode::battle, "user.ChangeHeadReq", 2000, false, "没有奖励"},
        {scene_mode::pvp, "wematch.BattleEndReq", 2000, false, "没有奖励"},
        {scene_mode::pvp, "user.ChangeHeadReq", 1, false, "illegal request "},
    };
    for (const auto& [place, request, code, succeeds, alert, settlesMatch] : cases) {
        SceneManager::tranforScene(place, {}, {}, true);
        stage::frame();
        heard.clear();
        server.next({.fail = code});
        EXPECT_EQ(SceneManager::sendMessage(request), succeeds) << request << code;
        // The screen hears of the outcome in all cases, as the request and its code; a settled
        // match adds a second event after it.
        ASSERT_EQ(heard.size(), settlesMatch ? 2u : 1u);
        EXPECT_EQ(heard[0], request + (" " + std::to_string(code)));
        EXPECT_EQ(heard.back().starts_with("matchSettled {"), settlesMatch);
        if (*alert)
            EXPECT_THAT(alerts(), ElementsAre(alert));
        else
            EXPECT_THAT(alerts(), IsEmpty());
    }
    // The push names the request but carries no code. Reading the missing field as 0 would turn
    // this into a success.
    server.next(
        {.before = server.frame("result.ResultInfoPush", {{"message_req_name", "user.SkipVideoReq"}})});
    EXPECT_FALSE(SceneManager::sendMessage("user.SkipVideoReq")) << "only a 0 that was sent is a success";
    EXPECT_THAT(alerts(), ElementsAre("illegal request "));

    SceneManager::tranforScene(scene_mode::pvp, {}, {}, true);
    stage::frame();
    shown.clear();
    server.next({.fail = 8210});
    EXPECT_FALSE(SceneManager::sendMessage("user.ChangeHeadReq"));
    // The alert of 8210 leads on: only after its button is tapped does another scene open, noted
    // by its number. `shown` was cleared after the arena had opened, so that its own entry doesn't
    // count.
    answerAlert();
    EXPECT_THAT(shown, ElementsAre("3"));
}
