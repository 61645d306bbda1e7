// The limited draws of star cards, played against a game server on the loopback.
#include "app/support.h"
#include "core/clock.h"
#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/screens/alert_layer.h"
#include "hub/mode_open_manager.h"
#include "protocol/actions/user.h"
#include "shop/star_cards/star_reward.h"
#include "tutorial/guide_manager.h"

namespace {

// Drives the star card screen through the widgets of the running scene. widget() looks a name up
// anew at each call, so a test may use it after the screen has been rebuilt. The tests either play
// against the server's own draw or fix its reply with info() before the screen asks for it.
class StarCardsTest : public TownTest {
protected:
    static Widget& widget(std::string_view name) { return stage::runningScene()->get<Widget>(name); }
    static void open()
    {
        ModeOpenManager::createStarActivitie();
        pass(1);
    }
    static void second()
    {
        clocks::advance(1);
        stage::frame();
    }
    // Until the last card lies there.
    static void reveal()
    {
        // At most 80 passes are made, so a reveal that never ends fails the assertion below
        // instead of hanging the run.
        for (int n = 0; n < 80 && !widget("Button_confirm").visible(); ++n)
            pass(1);
        ASSERT_TRUE(widget("Button_confirm").visible());
        pass(1); // until it has appeared
    }
    // Builds the reply that the screen gets when it asks for the cards. Of the two draws only type
    // 5, the free one, has a waiting time that the caller sets. The own rank also yields the
    // points, so rank 3 comes with 30, and the default 0 stands for a user without a place.
    static Value info(int seconds, int untilFree, const Value& ranking = Value::list(), int own = 0)
    {
        return {{"cycle_id", 1}, {"surplus_time", seconds}, {"duration_data", "1月01日-1月08日"},
            {"self_rank_info", {{"rank", own}, {"rank_param", own * 10}}}, {"rank_info_vec", ranking},
            {"card_info_vec",
                Value::list({{{"draw_card_type", 6}, {"timeout", 99}},
                    {{"draw_card_type", 5}, {"timeout", untilFree}}})}};
    }
    // Of the n-th place.
    static Widget& place(int n)
    {
        // Places count from 1 and children from 0. The cast throws if the row is no Widget.
        return dynamic_cast<Widget&>(*widget("ScrollView").children().at(std::size_t(n - 1)));
    }
};

TEST_F(StarCardsTest, AFreeDrawLeadsIntoTheRanking)
{
    // Paying out the whole balance leaves 0 diamonds, so the paid draw has to be turned down. This
    // happens on the server, hence the currencyReq before the screen opens.
    server.user("1")->pay(server::id::diamonds, server.user("1")->count(server::id::diamonds));
    Actions::currencyReq(Value::list());
    const Value rivals = (*server.world())["limitcard"]["rivals"];
    // Value lists count from 1, so removeAt(size) takes the last rival. With ten left, the user's
    // first points put him in place 11, which is checked below.
    while (rivals.size() > 10) // or else a single draw leads no further than behind the last row
        rivals.removeAt(rivals.size());
    open();
    look("star-cards");
    EXPECT_EQ(text("Dec_0"), "免费");
    EXPECT_EQ(text("Label_MinDec01/Value"), "0");
    tapOn("Draw_Diamond");
    EXPECT_EQ(toast(), "钻石不足");
    tapOn("Draw_Free");
    reveal();
    look("star-cards-drawn");
    const Node& screen = *widget("Image_Background").parent();
    EXPECT_TRUE(screen.visible());
    tapOn("Button_again"); // as free as the last one, as far as the screen knows
    EXPECT_TRUE(cAlertLayer::isOpen()) << "the server knows better";
    pass(0.5);
    tapOn("Button_Sure");
    pass(0.5);
    // The refused draw leaves the screen hidden behind the old results. Only Button_confirm brings
    // it back.
    EXPECT_FALSE(screen.visible());
    tapOn("Button_confirm");
    pass(0.5);
    EXPECT_TRUE(screen.visible());
    // Uses find and not widget(), since the button is expected to be gone.
    EXPECT_FALSE(stage::runningScene()->find<Widget>("Button_confirm"));
    // The free draw is used up, so the price takes the place of the word for free and the
    // countdown to the next one appears.
    EXPECT_EQ(text("Dec_0"), "280");
    EXPECT_TRUE(widget("Free_Time").visible());
    EXPECT_EQ(text("Label_MinDec02/Value"), "10");
    EXPECT_EQ(text("Label_MinDec01/Value"), "11");
    EXPECT_EQ(place(11).opacity(), 30);
    look("star-cards-ranked");
}

TEST_F(StarCardsTest, TenCardsCanBeDrawnAgainAndAgain)
{
    server.user("1")->give(server::id::diamonds, 10'000);
    Actions::currencyReq(Value::list());
    open();
    // Counted after the gift, so the difference below holds just the two draws: 2 * 2580 = 5160,
    // well within the 10,000 given.
    const int diamonds = server.user("1")->count(server::id::diamonds);
    tapOn("Draw_Diamond");
    reveal();
    look("star-cards-ten");
    tapOn("Button_again");
    reveal();
    EXPECT_EQ(server.user("1")->count(server::id::diamonds), diamonds - 2 * 2580);
    EXPECT_EQ(text("Label_Price"), "2580");
    tapOn("Button_confirm");
    pass(0.5);
    // Two draws of ten bring 240, thus 120 each, while the single draw in the test above brings
    // 10.
    EXPECT_EQ(text("Label_MinDec02/Value"), "240");
}

TEST_F(StarCardsTest, WhoHasLeftHisLessonFindsTheWayBack)
{
    // The guide's state has to be in place before the screen opens, as the test is about leaving
    // the screen while a guide is set.
    GuideManager::state().guideCount = 100000;
    GuideManager::gotoGuide(GuideManager::mode::jrv_battle);
    open();
    tapOn("Draw_Free");
    reveal();
    tapOn("Button_confirm");
    pass(0.5);
    tapOn("Image_Background/Button_close");
    pass(1);
    EXPECT_EQ(stage::runningScene()->name(), "MainScene");
}

TEST_F(StarCardsTest, TimeRunsOut)
{
    // One day and one second. The clock then moves on by 1 and by three times 1, so about 86,397
    // seconds or 23:59:57 remain. Only the tens are compared, which leaves room for a few seconds.
    // The 2 seconds until the free draw are over by then.
    server.setReply("limitcard.CardInfoRes", info(86'401, 2));
    open();
    clocks::hold(double(clocks::now()) + 1);
    stage::frame();
    const auto left = [] { return text("Activitie_Time_2/Time_Label"); };
    EXPECT_EQ(text("Activitie_Time/Time_Label"), "1月01日-1月08日");
    for (int n = 0; n < 3; ++n)
        second();
    EXPECT_TRUE(left().starts_with("23:59:5")) << left();
    EXPECT_FALSE(widget("Free_Time").visible());
    EXPECT_EQ(text("Dec_0"), "免费");

    // Now the event ends after 3 seconds while the free draw is still 50 away. So the price stays,
    // and the countdown to the free draw is hidden although it has not run out.
    server.setReply("limitcard.CardInfoRes", info(3, 50));
    // Entering the scene again makes it ask for the cards once more and get the new reply.
    SceneManager::tranforScene(scene_mode::time_card);
    clocks::hold(double(clocks::now()) + 1);
    pass(1);
    for (int n = 0; n < 3; ++n)
        second();
    look("star-cards-over");
    EXPECT_EQ(left(), "活动结束");
    EXPECT_EQ(text("Dec_0"), "280");
    EXPECT_FALSE(widget("Free_Time").visible());
    EXPECT_FALSE(widget("Draw_Free").touchable());
    EXPECT_FALSE(widget("Draw_Diamond").touchable());
    // Calls the widget's own tap(), because the button no longer takes touches.
    widget("Draw_Diamond").tap(); // as after the last results
    EXPECT_TRUE(cAlertLayer::isOpen());
}

TEST_F(StarCardsTest, TheRankingHasTwentyPlaces)
{
    // Seven rivals with falling points, 999,989 down to 999,983. The other 13 of the 20 rows must
    // be filled with the placeholder and show no points.
    const Value best = Value::list();
    for (int n = 1; n <= 7; ++n)
        best.push({{"user_info", {{"user_name", text::format("七个字用户名%d", {n})}}},
            {"rank_param", 999'990 - n}});
    server.setReply("limitcard.CardInfoRes", info(50, 50, best, 3));
    open();
    look("star-cards-seven");
    EXPECT_EQ(widget("ScrollView").children().size(), 20u);
    EXPECT_EQ(place(7).get<Widget>("Name").text(), "7. 七个字用户名7");
    EXPECT_EQ(place(7).get<Widget>("Rank").text(), "999983");
    EXPECT_EQ(place(8).get<Widget>("Name").text(), "8. 虚位以待......");
    EXPECT_FALSE(place(8).get<Widget>("Rank").visible());
    // The reply names rank 3 as the user's own. An opacity of 30 marks that row, and its neighbour
    // stays at 0.
    EXPECT_EQ(place(3).opacity(), 30);
    EXPECT_EQ(place(4).opacity(), 0);
}

TEST_F(StarCardsTest, StarsTakeTurns)
{
    open();
    const Value row = global_data::limit_star_points2[1];
    const auto ids = text::split(row["show_playerid"].text(), ",");
    const auto name = [&ids](std::size_t n) { return global_data::player_data[ids[n]]["name"].text(); };
    EXPECT_EQ(text("Hero_Name"), name(0));
    // Left of the first star comes the last one, and a turn to the right leads back to the first.
    tapOn("Turn_Left");
    EXPECT_EQ(text("Hero_Name"), name(ids.size() - 1));
    tapOn("Turn_Right");
    EXPECT_EQ(text("Hero_Name"), name(0));
    tapOn("Hero_Image");
    pass(0.5);
    look("star-cards-player");
    // The tapped star opens as a further child of the scene.
    EXPECT_GT(stage::runningScene()->children().size(), 1u);
}

TEST_F(StarCardsTest, RewardsAreTold)
{
    struct Case {
        std::string ids, names, counts;
        std::vector<std::string> words;
    };
    // The first two steps added up are exactly what two stars take, so the first case expects 2
    // stars, and a count of 1 in the second case expects none.
    const Value steps = global_data::star_num[1]["favor"];
    const std::string two = text::number(steps.at(1).number() + steps.at(2).number());
    // Ids, names and counts run in parallel. Id 1 gets no words, so its label keeps the "?". Of
    // four rewards only three are told, and an id without a count is left out.
    for (const auto& [ids, names, counts, words] : {
             Case{"100018,406031", "芬威克,巨星石", two + ",5", {"S级2星芬威克  ", "巨星石 x 5   "}},
             Case{"100018", "芬威克", "1", {"S级0星芬威克  "}},
             Case{"1,406031,406023", "金币,石,片", "9,1,2", {"?", "石 x 1   ", "片 x 2   "}},
             Case{"406031,406023,406002,406001", "一,二,三,四", "1,1,1,1",
                 {"一 x 1   ", "二 x 1   ", "三 x 1   "}},
             Case{"406031,406023", "一,二", "1", {"一 x 1   "}},
         }) {
        SCOPED_TRACE(ids);
        Node panel;
        auto& label = panel.make<TextLabel>("?");
        // The given label takes the first reward. Labels for the others are added to its parent,
        // which is why it has to sit in a panel.
        showStarReward(label, ids, names, counts);
        std::vector<std::string> shown;
        for (const auto& child : panel.children())
            shown.push_back(dynamic_cast<TextLabel&>(*child).text());
        EXPECT_EQ(shown, words);
    }
}

}
