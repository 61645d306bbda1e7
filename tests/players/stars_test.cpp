// A player's stars: what the next one takes and brings, and where his fragments are won.
#include "engine/widgets/bars.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"
#include "modes/support.h"
#include "players/stars/fragment_sources.h"
#include "players/stars/star_costs.h"
#include "protocol/actions/items.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"

namespace {

// Most tests call makeReady() before open(): it gives things at the server, and open() fetches
// them for the client. A change at the server after that isn't seen until the next request.
class StarsTest : public ModeTest {
protected:
    static constexpr int player = 100008; // two stars

    // As from the player's screen, which the test stands in for.
    void open(int id = player)
    {
        // In place of the player's screen there is an empty node, and the id it was asked to show
        // is kept. So opened tells whether the layer led back, and to whom.
        SceneManager::registerLayer("TeamPlayerInfo", [this](const Value& shown, const auto&) {
            opened = shown["id"];
            return std::make_shared<Node>();
        });
        Actions::RoleInfoReq();
        Actions::ItemInfoReq();
        Actions::JRVStageMapReq();
        Actions::currencyReq(Value::list());
        // Beyond the last star there is nothing to preview.
        if (kept::role(id)["stars"].number() < players::mostStars)
            Actions::PreviewNextStarReq(id);
        SceneManager::openLayer("TeamPlayerUpStarLayer", {{"id", id}},
            [this](const Value& told) { news.push_back(told.text()); });
        pass(0.2);
        // Throws away the requests made for opening, so that asked() later tells only of what a
        // tap has caused.
        server.requests();
    }
    // The map is asked for only if none is kept, so a test can change the kept one and open the
    // layer again without losing the change. The roles are asked for each time, so what was
    // changed at the server does arrive.
    void openSources(const Value& argument)
    {
        if (!SceneManager::getKeepData("JRVStageMapRes"))
            Actions::JRVStageMapReq();
        Actions::RoleInfoReq();
        SceneManager::openLayer("TeamPlayerUpgradeAddFriendlyLayer", argument);
        pass(0.2);
    }

    void openAgain(const Value& argument)
    {
        // The old layer needs a frame to go, or the test could read its labels instead of the new
        // ones.
        tapOn("JRV_Player_Update_Good_Opinion_1136x640/Button_Close");
        frames(1);
        openSources(argument);
    }

    // Far more of everything than a star takes, so that nothing is missing unless a test takes it
    // away again.
    void makeReady(int id = player)
    {
        const auto user = server.user("1");
        user->give(id, 1000);
        user->give(server::id::gold, 10'000'000);
        for (int material = 404001; material <= 404015; ++material)
            user->give(material, 100);
    }

    static Colour colour(std::string_view name)
    {
        return stage::runningScene()->get<TextLabel>(name).style().colour;
    }
    static bool shown(std::string_view name) { return stage::runningScene()->get<Widget>(name).visible(); }
    // Hidden rows are left out, so the size is the number of sources that the user sees.
    static std::vector<Widget*> sources()
    {
        std::vector<Widget*> rows;
        for (const auto& row : stage::runningScene()
                                   ->get<ScrollView>("JRV_Player_Update_Good_Opinion_1136x640/ScrollView")
                                   .children())
            if (row->visible())
                rows.push_back(dynamic_cast<Widget*>(row.get()));
        return rows;
    }
    // Gathers the words of every label in the scene, parents before children, with a bar after
    // each. The toast is somewhere among them, so callers search for a part of the text.
    static std::string toast()
    {
        std::string words;
        const std::function<void(const Node&)> read = [&](const Node& node) {
            if (const auto* const label = dynamic_cast<const Label*>(&node))
                words += label->text() + "|";
            for (const auto& child : node.children())
                read(*child);
        };
        read(*stage::runningScene());
        return words;
    }

    Value opened;
    std::vector<std::string> news; // for the roster
};

TEST_F(StarsTest, AStarWhoseAnswerWasLostLeadsBackToThePlayer)
{
    makeReady();
    open();
    // The server gives the star but its answer is lost. The client can't know that, so after the
    // alert it has to take over the server's stars and gold instead of its own guess.
    server.next({.cut = true});
    tapOn("Button_Sure");
    pass(0.5);
    EXPECT_EQ(text("Mention_Text"), "连接超时 !\n");
    tapOn("cAlertLayer/Button_Sure");
    pass(0.2);
    EXPECT_EQ(opened, Value(player)) << "whose own screen shows his new star";
    EXPECT_EQ(kept::role(player)["stars"], Value(3));
    EXPECT_EQ(cUserData::user().gold, server.user("1")->count(server::id::gold));
}

TEST_F(StarsTest, AStarIsPaidShownAndLeadsBackToThePlayer)
{
    makeReady();
    open();
    look("star-up");
    // He has two stars, so this is the price of the third.
    const players::StarCost cost = players::starCost(player, 3);
    // A copy, as the kept role is changed in place by the reply.
    const Value before = kept::role(player).copy();
    const double materials = lists::countOf(kept::items(), cost.material);
    // What the layer promises before the star is compared with what he has afterwards.
    const std::string dunk = text("Success_Attribute_After_02"), power = text("Success_Value_Fight_After");
    EXPECT_TRUE(shown("JRV_Player_Update_ScrollView_01")) << "he has all that it takes";
    EXPECT_EQ(text("Update_Coin_Number"), Value(cost.gold).text());

    tapOn("Button_Sure");
    pass(0.4);
    look("star-up-show");
    // After 0.4 seconds the last row is still fully transparent, and its children with it; two
    // seconds later all of it is there.
    const auto& last = stage::runningScene()->get<Widget>("Info_Panel11");
    EXPECT_TRUE(last.opacity() == 0 && last.passesOpacity()) << "the rows come one after the other";
    pass(2);
    EXPECT_EQ(last.opacity(), 255);
    look("star-up-success");
    const Value now = kept::role(player);
    EXPECT_EQ(now["stars"], Value(3));
    EXPECT_EQ(now["dunk"].text(), dunk);
    // His fragments are counted in the role itself, the other materials among the items.
    EXPECT_EQ(now["same_role_num"].number(), before["same_role_num"].number() - cost.fragments);
    EXPECT_EQ(lists::countOf(kept::items(), cost.material), materials - cost.materials);
    EXPECT_EQ(text("Info_Panel1/New"), power);
    EXPECT_EQ(text("Info_Panel4/Old"), before["dunk"].text());
    EXPECT_TRUE(shown("Image_Star3/Star"));
    EXPECT_FALSE(shown("Image_Star4/Star"));

    tapOn("Panel_74");
    EXPECT_EQ(opened, Value(player));
    // The roster is told once, not once for each thing that has changed.
    EXPECT_EQ(news, std::vector<std::string>{"changed"});
    EXPECT_FALSE(isOpen("JRV_Player_Update_1136x640"));
}

TEST_F(StarsTest, ALateReplyForAnotherPlayerIsNoStar)
{
    makeReady();
    open();
    const Value material = players::starCost(player, 3).material;
    const double materials = lists::countOf(kept::items(), material);
    // The reply tells of another player, so it must neither raise the stars of this one nor take
    // his materials.
    server.setReply(
        "role.UpgradeRoleQualityRes", {{"role_info", {{"role_template_id", 100013}, {"stars", 5}}}});
    tapOn("Button_Sure");
    pass(2);
    EXPECT_EQ(kept::role(player)["stars"], Value(2));
    EXPECT_EQ(lists::countOf(kept::items(), material), materials);
    tapOn("Equipment_Button_Close");
    EXPECT_EQ(opened, Value(player)) << "nothing is celebrated over the screen";
}

TEST_F(StarsTest, OnlyTheFirstThingThatIsMissingIsNamed)
{
    makeReady();
    const players::StarCost cost = players::starCost(player, 3);
    const int material = cost.material.integer();
    // give() adds, so the difference is given: with 1000 held and 30 wanted that is -970.
    const auto have
        = [&](int id, double count) { server.user("1")->give(id, int(count) - server.user("1")->count(id)); };
    // The layer is opened anew each time so that the client fetches the changed counts. The three
    // seconds at the end let the toast go, or its words would be found in the next refusal too.
    const auto refusal = [&] {
        open();
        tapOn("Button_Sure");
        const std::string words = toast();
        EXPECT_TRUE(asked().empty());
        tapOn("Equipment_Button_Close");
        pass(3);
        return words;
    };
    // All three are one short at first. They are filled up in the order in which they are checked,
    // so each refusal names the next one.
    have(player, cost.fragments - 1);
    have(material, cost.materials - 1);
    have(server::id::gold, cost.gold - 1);
    EXPECT_THAT(refusal(), testing::HasSubstr("球员碎片不足"));
    look("star-up-short");
    have(player, cost.fragments);
    EXPECT_THAT(refusal(), testing::HasSubstr("道具不足"));
    have(material, cost.materials);
    EXPECT_THAT(refusal(), testing::HasSubstr("金币不足"));
    have(server::id::gold, cost.gold);
    open();
    EXPECT_EQ(colour("Update_Coin_Number"), (Colour{255, 255, 255}));
    // Only the client's own level is changed. 14 is refused without a request; 15 is enough, so
    // the next attempt reaches the server, which fails it.
    kept::userInfo().set("level", 14);
    tapOn("Button_Sure");
    EXPECT_TRUE(asked().empty()) << "his level is too low";
    kept::userInfo().set("level", 15);
    server.next({.fail = 1});
    tapOn("Button_Sure");
    EXPECT_EQ(kept::role(player)["stars"], Value(2));
    EXPECT_FALSE(isOpen("Panel_74"));
}

TEST_F(StarsTest, WithAllStarsOnlyTheSourcesAreLeft)
{
    // With five stars there is no next one: the preview and its tab are gone, the counts end in
    // MAX instead of a number, and the button asks for nothing.
    setRole(player, "stars", 5);
    open();
    look("star-up-complete");
    EXPECT_FALSE(shown("Cut_Page_Selected_01") || shown("Player_Head_After"));
    EXPECT_TRUE(shown("JRV_Player_Update_ScrollView_02"));
    EXPECT_THAT(text("Good_Opinion_Progress_Text"), testing::EndsWith("/MAX"));
    EXPECT_THAT(text("Position_material_01/Account"), testing::EndsWith("/MAX"));
    EXPECT_EQ(text("Update_Coin_Number"), "0");
    tapOn("Button_Sure");
    EXPECT_TRUE(asked().empty());
}

TEST_F(StarsTest, MatchesComeBeforeShopsInTheListOfSources)
{
    constexpr int dropped = 100004, onlySold = 100001;
    // The numbers of rows below rest on this player being dropped in exactly one place, so the
    // test stops here if the data say otherwise.
    ASSERT_EQ(players::dropPackages(dropped).size(), 1U);
    openSources({{"id", onlySold}, {"untold", true}});
    look("sources-shops");
    EXPECT_EQ(text("Text_Opinion_Number"), "0/0");
    EXPECT_EQ(stage::runningScene()->get<LoadingBar>("ProgressBar_Opinion").percent(), 0);
    EXPECT_EQ(text("Position_02") + text("Position_03"), "中锋）");
    EXPECT_EQ(sources().size(), 2U) << "no match, and two shops";

    server.user("1")->give(dropped, 12);
    openAgain({{"id", dropped}});
    look("sources-match");
    EXPECT_EQ(text("Text_Opinion_Number"), "12/30");
    // One match and two shops. The match comes first and is told by its text panel, which shops
    // don't show.
    ASSERT_EQ(sources().size(), 3U);
    EXPECT_TRUE(sources()[0]->get<Widget>("Panel_Text").visible());
    EXPECT_FALSE(sources()[1]->get<Widget>("Panel_Text").visible());
    tapOn(sources()[0]->get<Widget>("Icon_Equip_Outline1"));
    pass(0.2);
    EXPECT_EQ(text("Mention_Text"), "这场比赛没有完成");
    confirmOne();

    // Four more matches, which are open.
    for (int package = 231; package <= 234; ++package)
        global_data::drop_package[package]["item_id"].push(dropped);
    // Uses up the tries of one match. This is set in the kept map, which openSources() doesn't ask
    // for again; the stars are set at the server, as the roles are.
    SceneManager::getKeepData("JRVStageMapRes")["elite_stage_info_vec"].at(2).set("stage_action_count", 3);
    server::find(server.user("1")->list("role", "role_info_vec"), "role_template_id", dropped)
        .set("stars", 5);
    openAgain({{"id", dropped}});
    look("sources-many");
    // Takes the player out of the packages again, as other tests share them. Lists count from 1,
    // so size() is the place of the last entry. It is done before the checks, so that a failing
    // ASSERT can't leave the data changed.
    for (int package = 231; package <= 234; ++package) {
        const Value things = global_data::drop_package[package]["item_id"];
        things.removeAt(things.size());
    }
    EXPECT_EQ(text("Text_Opinion_Number"), "12/MAX");
    // Five matches and two shops would make seven, but five rows are shown.
    ASSERT_EQ(sources().size(), 5U);
    EXPECT_EQ(sources()[0]->get<Widget>("Player_Training_Text_02").text(), "硬碰硬");
    EXPECT_EQ(sources()[1]->get<Widget>("Player_Training_Number_02").text(), "0");
    // This match has no tries left, yet its row still leads to the stage.
    tapOn(sources()[1]->get<Widget>("Icon_Equip_Outline1"));
    pass(1);
    EXPECT_TRUE(isOpen("Level_Selective")) << "also without tries";
}

}
