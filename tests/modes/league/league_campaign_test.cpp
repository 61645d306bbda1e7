// The league campaign, played against a game server on the loopback by a user who has come to the ninth
// chapter.
#include "core/text.h"
#include "engine/widgets/image.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/data/global_data.h"
#include "foundation/popups/show_layer.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"
#include "foundation/user/power.h"
#include "modes/support.h"
#include "protocol/actions/items.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"

namespace {

// What a sweep uses up, one for each match. The first chest of the chapter holds five of them.
constexpr int sweepTicket = 406014;

// Tests change the server's data, open the scene and compare what both sides then hold. Changes
// made at the server don't show until the client asks again.
class LeagueTest : public ModeTest {
protected:
    // Without a stage the scene picks one itself, the newest or the one last looked at. A stage
    // that is given goes before both. The map has to be asked for first, because its answer is
    // read from the kept data when the scene is entered.
    void open(const Value& stage = {})
    {
        Actions::ItemInfoReq();
        Actions::JRVStageMapReq();
        Actions::RoleInfoReq();
        Actions::TeamInfoReq();
        SceneManager::tranforScene(scene_mode::pve_JRV, SceneManager::getKeepData("JRVStageMapRes"), stage);
        pass(0.5);
    }

    // Adds a stage without stars to the ordinary campaign. Its id is made of chapter and stage: 97
    // is 9-7 and 11 is 1-1. The client sees it after the next open().
    void unlock(int stage) // on the server
    {
        (*server.user("1"))["pve"]["league"]["normal_stage_info_vec"].push(
            {{"stage_id", stage}, {"star_rating", 0}});
    }

    // The widget has to exist. Where it may be gone, tests ask findNode() instead.
    static bool isShown(std::string_view name) { return stage::runningScene()->get<Widget>(name).visible(); }
    // A logo is drawn grey by a shader program, and in colour without one, so the test is whether
    // the node has a program at all.
    static bool isGrey(const Node& node) { return bool(node.program()); }
    static std::vector<std::shared_ptr<Node>> rows()
    {
        return stage::runningScene()
            ->get<ScrollView>("Level-selective-interface-PageCut-ScrollView")
            .children();
    }
    static std::string chosen() { return text("Label_chapter_1"); }

    // The button that agrees is the last child beside Button_Sure. The wait lets the alert come up
    // first.
    void confirm() // in an alert that asks
    {
        pass(0.5);
        tapOn(*stage::runningScene()->get<Widget>("Button_Sure").parent()->children().back());
    }
    static bool asks() { return stage::runningScene()->findNode("Button_Sure"); }

    // A test calls server.requests() and drops the result before the step it watches, so that
    // requests made while the scene was opening don't count.
    bool wasAsked(const std::string& request)
    {
        const auto requests = server.requests();
        return std::ranges::any_of(requests, [&](const auto& each) { return each.name == request; });
    }
};

TEST_F(LeagueTest, BeginsAtTheNewestStageAndRemembersTheLastVisit)
{
    open();
    look("league");
    EXPECT_EQ(chosen(), "伤病名单 9-6");
    ASSERT_EQ(rows().size(), 8u);
    // Eight stages of three stars each make 24. The 14 that the user has matter to the chests,
    // whose second one takes 16.
    EXPECT_EQ(text("Star_Number_01"), "14");
    EXPECT_EQ(text("Star_Number_02"), "24");
    const auto label = [](std::size_t row) {
        return rows()[row]->get<Widget>("Level-selective-interface-ChangCi-date").text();
    };
    EXPECT_EQ(label(0), "火凤凰(主)");
    EXPECT_EQ(label(1), "铁匠(客)");
    tapOn(*rows()[6]);
    EXPECT_EQ(chosen(), "伤病名单 9-6") << "the next one is locked";
    tapOn(*rows()[3]);
    EXPECT_EQ(chosen(), "伤病名单 9-4");
    EXPECT_TRUE(rows()[3]->get<Widget>("SanGuo-Evaluate-Star-01-2").visible());
    EXPECT_FALSE(rows()[3]->get<Widget>("SanGuo-Evaluate-Star-01-3").visible());

    tapOn("Button_Return_Left");
    EXPECT_EQ(chosen(), "三分时代 8-8");
    EXPECT_TRUE(isShown("Button-Return_Right"));
    // Nothing new has opened, so the scene returns to the stage looked at last, although it isn't
    // the newest.
    open();
    EXPECT_EQ(chosen(), "三分时代 8-8");
    // A new stage goes before the last visit: the scene leaves 8-8 for 9-7.
    unlock(97);
    open();
    EXPECT_EQ(chosen(), "伤病名单 9-7") << "it has opened since then";
    EXPECT_FALSE(isShown("Button-Return_Right"));
    open(3022);
    EXPECT_EQ(chosen(), "精英·旧地重游 1-2");
    EXPECT_FALSE(isShown("Button_Return_Left"));
    look("league-elite");

    // Goes back from the elite campaign to the ordinary one. The two have different numbers of
    // stages, and comparing the number of one with that of the other would look like a newly
    // opened stage and lead away from 9-1.
    tapOn("Button_17");
    tapOn(*rows()[0]);
    open();
    EXPECT_EQ(chosen(), "伤病名单 9-1") << "that there are fewer elite stages opens none";
}

TEST_F(LeagueTest, TheMapShowsWhomTheUserHasMet)
{
    open();
    const auto& team = stage::runningScene()->get<Node>("Team");
    // Club 1 is one that the user has not met yet, club 26 one that he has.
    EXPECT_TRUE(isGrey(team.get<Image>("1")));
    EXPECT_FALSE(isGrey(team.get<Image>("26")));
    const auto& view = stage::runningScene()->get<ScrollView>("Level-selective-interface-map-ScrollView");
    for (const auto& row : rows()) {
        tapOn(*row);
        // The map takes a moment to scroll to the club, and the position is measured afterwards.
        pass(0.6);
        const auto& club = text("Label_tarvens");
        // The scene shows the club's name, while the logos are named by icon, so the table leads
        // from one to the other. Icons above 30 are not looked for on the map.
        for (const Value& each : global_data::all_club_data)
            if (each["CLUB"].text() == club && each["Icon_id"].number() <= 30) {
                const auto& logo = team.get<Image>(each["Icon_id"].text());
                // A point inside the logo is taken and not its corner, so a logo that merely
                // touches the edge of the view isn't enough.
                EXPECT_TRUE(view.visibleArea().contains(logo.screenPoint({42, 42}))) << club;
            }
    }
}

TEST_F(LeagueTest, ABeginnerHasOneStageAndNoEliteCampaign)
{
    (*server.user("1"))["pve"].set("league",
        {{"normal_stage_info_vec", Value::list({{{"stage_id", 11}, {"star_rating", 0}}})},
            {"elite_stage_info_vec", Value::list()}});
    open();
    look("league-first");
    EXPECT_EQ(chosen(), "新官上任 1-1");
    EXPECT_FALSE(isShown("Button_Return_Left"));
    EXPECT_FALSE(isShown("Button-Return_Right"));
    EXPECT_FALSE(isShown("Button_blue_x3"));
    // Would switch to the elite campaign. As that has no stage, the tap must change nothing.
    tapOn("Button_21");
    EXPECT_EQ(chosen(), "新官上任 1-1");
}

TEST_F(LeagueTest, WithoutAKnownStageItLeadsToTheTown)
{
    // Pushed last, the unknown stage is the newest one, so it is where the scene tries to begin.
    unlock(999);
    open();
    EXPECT_EQ(text("Mention_Text"), "错误的关卡id:999");
    tapOn("Button_Sure");
    pass(1);
    EXPECT_EQ(stage::runningScene()->name(), "MainScene");
}

TEST_F(LeagueTest, ChestsOpenWithTheStarsOfTheChapter)
{
    open();
    const auto& chest = stage::runningScene()->get<Widget>("Button_Chests_Gold");
    EXPECT_EQ(chest.opacity(), 0) << "it glows";
    tapOn(chest);
    pass(0.5);
    look("league-chests");
    EXPECT_EQ(text("Award_02/Num_Value"), "16");
    EXPECT_EQ(text("Award_01/Equipment-Icon-level-02/Account"), "5");
    EXPECT_FALSE(isShown("Award_01/Equipment-Icon-level-04"));
    const double tickets = server.user("1")->count(sweepTicket);
    // The user has 14 stars and needs 16, so the button stays and nothing is given.
    tapOn("Button_Award_02");
    EXPECT_TRUE(isShown("Button_Award_02")) << "too few stars";
    // Refused once, then granted. The five tickets counted below come from a single award, and the
    // chest's opacity of 255 shows that the glow has gone.
    server.next({.fail = 1});
    tapOn("Button_Award_01");
    pass(0.5);
    tapOn("Button_Sure");
    EXPECT_TRUE(isShown("Button_Award_01")) << "refused";
    tapOn("Button_Award_01");
    pass(0.5);
    EXPECT_FALSE(isShown("Button_Award_01"));
    EXPECT_EQ(server.user("1")->count(sweepTicket), tickets + 5);
    EXPECT_EQ(chest.opacity(), 255);
    tapOn("Button_Close");
    tapOn(chest);
    EXPECT_FALSE(isShown("Button_Award_01"));
}

TEST_F(LeagueTest, AChestThatWasOpenedInSilenceIsOpen)
{
    open(95);
    // Moves to another stage than the 95 that the scene was opened with. When the map is fetched
    // again after the lost answer, the scene must stay here and not go back to 95.
    tapOn(*rows()[0]);
    const std::string lookedAt = chosen();
    tapOn("Button_Chests_Gold");
    loseAnswer([] { tapOn("Button_Award_01"); });
    EXPECT_FALSE(isShown("Button_Award_01"));
    tapOn("Button_Close");
    pass(0.2);
    EXPECT_EQ(stage::runningScene()->get<Widget>("Button_Chests_Gold").opacity(), 255);
    EXPECT_EQ(chosen(), lookedAt) << "not where he was led";
}

TEST_F(LeagueTest, AChestThatIsAnsweredLateBelongsToItsChapter)
{
    open();
    // Refers to the client's kept map, so the checks at the end see what the late answer has
    // written there.
    const Value map = SceneManager::getKeepData("JRVStageMapRes");
    const int before = kept::itemCount(sweepTicket);
    tapOn("Button_Chests_Gold");
    pass(0.5);
    server.next({.fail = 1}); // in place of silence, which would take its time
    tapOn("Button_Award_01");
    pass(0.5);
    tapOn("Button_Sure");
    tapOn("Button_Close");
    // The user leaves chapter 9 for chapter 8 before the answer comes. It has to be booked to the
    // chapter that was asked for and not to the one on the screen.
    tapOn("Button_Return_Left");
    const Value shown = map["narmal_chapter_award_vec"].at(8);
    // The refused request has given nothing, so the tickets are put in by hand before the answer
    // is pushed.
    server.user("1")->give(sweepTicket, 5);
    server.push("pve.GetStarRewardRes", {{"index", 0}});
    pass(0.5);
    // The list counts from 1, so the chapter's number is its index. Chapter 9 gets the award and
    // chapter 8 stays as it was.
    EXPECT_EQ(map["narmal_chapter_award_vec"].at(9), Value(1));
    EXPECT_EQ(map["narmal_chapter_award_vec"].at(8), shown);
    EXPECT_EQ(kept::itemCount(sweepTicket), before + 5);
}

TEST_F(LeagueTest, AMatchBeginsFromTheLineup)
{
    open(95);
    // This opens the lineup. The match itself is entered from there, so battle must still be empty
    // after the wait.
    tapOn("Button_challenge");
    pass(0.5);
    ASSERT_TRUE(stage::runningScene()->findNode("Button_startGame"));
    EXPECT_FALSE(battle);
    tapOn("Button_startGame");
    EXPECT_EQ(
        battle, (Value{{"match", 1}, {"stage", "95"}, {"isHome", true}, {"club_id", 8}, {"hadWon", true}}));
    EXPECT_EQ(cUserData::user().action_point, 6);
}

TEST_F(LeagueTest, MoreTriesOfAnEliteStageCostDiamonds)
{
    // All three tries of the day are used up, so the challenge button offers to buy new ones.
    server.user("1")->today().set("league_battles", {{"3055", 3}});
    open(3055);
    EXPECT_EQ(text("Label_challenge_number_0"), "0/3");
    EXPECT_EQ(text("Label_challenge"), "购买次数");
    const int diamonds = server.user("1")->count(server::id::diamonds);
    tapOn("Button_challenge");
    look("league-tries");
    confirm();
    pass(0.5);
    EXPECT_EQ(text("Mention_Text"), "购买成功");
    tapOn("Button_Sure");
    EXPECT_EQ(text("Label_challenge_number_0"), "3/3");
    EXPECT_EQ(text("Label_challenge"), "挑战");
    EXPECT_EQ(server.user("1")->count(server::id::diamonds), diamonds - 20);

    // Used up again after the one purchase of the day. At VIP level 0 that was the last one
    // allowed, and UserInfoReq tells the client of the level.
    server.user("1")->today().set("league_battles", {{"3055", 3}});
    server.user("1")->info().set("vip_level", 0);
    Actions::UserInfoReq();
    open(3055);
    tapOn("Button_challenge");
    // Drops what was asked so far, so the check below sees the confirmation's requests alone.
    server.requests();
    confirm();
    EXPECT_FALSE(wasAsked("pve.BuyStageBattleCntReq")) << "nothing is left of what his VIP level allows";
    EXPECT_TRUE(asks());
}

// The scene knows the price, and isn't told anew as long as the question lies over it.
TEST_F(LeagueTest, APriceThatMidnightHasChangedIsAskedAnew)
{
    server.user("1")->today().set("league_battles", {{"3055", 3}});
    // One purchase has been made today, which raises the price from 20 to 40 diamonds.
    server.user("1")->today().set("league_tries_3055", 1);
    open(3055);
    tapOn("Button_challenge");
    pass(0.5);
    EXPECT_THAT(alertText(), testing::HasSubstr("花费40钻石"));
    // The new day begins with no purchases, so the price falls back to 20 while the question still
    // says 40. Confirming it must not buy but ask again with the new price.
    sleepUntilMidnight();
    server.requests();
    confirm();
    pass(0.5);
    EXPECT_FALSE(wasAsked("pve.BuyStageBattleCntReq"));
    EXPECT_THAT(alertText(), testing::HasSubstr("花费20钻石"));
}

TEST_F(LeagueTest, ASweepBringsWhatTheServerHasRun)
{
    {
        const auto user = server.user("1");
        for (const Value& role : user->list("role", "role_info_vec"))
            role.set("energy", 45); // for four matches
        // Brings the count to exactly three whatever it was before, as the difference may be
        // negative. Four matches need four tickets, so one is missing and the scene has to ask.
        user->give(sweepTicket, 3 - user->count(sweepTicket));
    }
    open(95);
    EXPECT_EQ(text("Sweep_Label"), "10");
    EXPECT_EQ(text("Label_100"), "3");
    server.requests();
    tapOn("Button_blue_x3");
    EXPECT_FALSE(wasAsked("pve.SweepBattleReq")) << "a ticket is missing";
    confirm();
    // Soon after the confirmation the energy is already booked, at 45 less 4 times 10, while the
    // list still runs and can't be closed.
    pass(0.05);
    EXPECT_FALSE(isShown("Equipment_Button_Close"));
    EXPECT_EQ(kept::role(100013)["energy"], Value(5));
    pass(3);
    look("league-sweep");
    EXPECT_TRUE(isShown("Equipment_Button_Close"));
    const auto& list = stage::runningScene()->get<ScrollView>("Slice9_Background_Shade_One/ScrollView");
    // Two lines for each of the four matches and three at the end make eleven.
    EXPECT_EQ(list.children().size(), 4u * 2 + 3) << "matches, the limit, the end, the extra awards";
    EXPECT_EQ(list.percentY(), 100);
    tapOn("Equipment_Button_Close");
    EXPECT_EQ(text("Label_100"), "0");
    EXPECT_EQ(server.user("1")->count(sweepTicket), 0);
}

TEST_F(LeagueTest, SweptThingsAreAddedUp)
{
    const auto things = [](std::initializer_list<int> ids) {
        const Value list = Value::list();
        for (const int id : ids)
            list.push({{"item_template_id", id}, {"item_count", id == 403001 ? 2 : 1}});
        return list;
    };
    // The first item comes twice with two pieces each, which must become one entry of four. That
    // leaves seven different things, five in the first row and two in the second.
    const Value won = things({403001, 403002, 403001, 403003, 403004, 403005, 403006, 500007});
    // The answer is fixed here and not worked out by the server, so the counts checked below are
    // what the client has booked by itself.
    server.setReply("pve.SweepBattleRes",
        {{"settlement_info_vec",
             Value::list({{{"award_money", 999999}, {"award_user_exp", 99999}, {"award_prestige", 99999},
                 {"item_tempalte_id_vec", won}}})},
            {"extra_award_item_vec", things({403001, 403002, 403003, 403004, 403005, 403006})}});
    open(3055);
    const double before = kept::itemCount(403001);
    tapOn("Button_blue_x3");
    pass(0.8);
    look("league-sweep-soul");
    EXPECT_TRUE(std::filesystem::exists(folder + "/tmp/hero_name.png")) << "the general introduces himself";
    pass(3);
    look("league-sweep-full");
    const auto& lines
        = stage::runningScene()->get<ScrollView>("Slice9_Background_Shade_One/ScrollView").children();
    ASSERT_EQ(lines.size(), 6u) << "title, two rows of things, limit, end, extra awards";
    EXPECT_EQ(lines[1]->get<Widget>("Equipment_Icon_1/Account").text(), "4");
    EXPECT_TRUE(lines[2]->get<Widget>("Equipment_Icon_2").visible());
    EXPECT_FALSE(lines[2]->get<Widget>("Equipment_Icon_3").visible());
    // Four and not six: the two pieces among the extra awards are left out of the count for now.
    EXPECT_EQ(kept::itemCount(403001), before + 4) << "extra awards are told with the next list";
    tapOn("Equipment_Button_Close");
    EXPECT_EQ(text("Label_challenge_number_0"), "2/3");
}

TEST_F(LeagueTest, ShopsKnowWhatSweepsHaveBrought)
{
    // One is a piece of equipment. The other is a player the user has already, so further copies
    // are added to his same_role_num.
    constexpr int fragment = 407013, known = 100013;
    const Value won = Value::list({{{"item_template_id", fragment}, {"item_count", 2}},
        {{"item_template_id", known}, {"item_count", 3}}});
    server.setReply(
        "pve.SweepBattleRes", {{"settlement_info_vec", Value::list({{{"item_tempalte_id_vec", won}}})}});
    // Fills the kept list of pieces before the sweep, since held() reads it and the sweep has to
    // update it.
    Actions::EquipPieceInfoReq();
    open(3055);
    const auto held = [] {
        return lists::countOf(SceneManager::getKeepData("EquipPieceInfoRes")["item_info_vec"], fragment);
    };
    // Both are numbers taken before the sweep, so they don't change along with the kept data.
    const double fragments = held(), ofPlayer = kept::role(known)["same_role_num"].number();
    tapOn("Button_blue_x3");
    pass(2);
    EXPECT_EQ(held(), fragments + 2);
    EXPECT_EQ(kept::role(known)["same_role_num"], Value(ofPlayer + 3));
}

TEST_F(LeagueTest, SweptGeneralsIntroduceThemselvesOneAfterTheOther)
{
    const auto match = [](int general) {
        return Value{
            {"item_tempalte_id_vec", Value::list({{{"item_template_id", general}, {"item_count", 1}}})}};
    };
    // The same general comes in the first and the third match. He introduces himself once, so
    // there are two introductions for three matches.
    server.setReply("pve.SweepBattleRes",
        {{"settlement_info_vec", Value::list({match(500007), match(500044), match(500007)})}});
    open(3055);
    tapOn("Button_blue_x3");
    pass(2);
    // Gives the nodes of the introduction that is running, or none when there isn't one.
    const auto effects = [] {
        for (const auto& child : stage::runningScene()->children())
            if (dynamic_cast<const ShowLayer*>(child.get()))
                return child->children();
        return std::vector<std::shared_ptr<Node>>();
    };
    // Keeps the nodes of the first introduction alive. No new node can then have the address of an
    // old one, and comparing the pointers below is reliable.
    const auto first = effects();
    EXPECT_EQ(first.size(), 2u) << "he and his name";
    // The introduction lies over the list and takes the touch, so the button is not reached and
    // the list stays open. After both are over the same tap closes it.
    tapOn("Equipment_Button_Close");
    EXPECT_TRUE(isShown("Equipment_Button_Close")) << "the touch has led to the next one";
    EXPECT_EQ(effects().size(), 2u);
    EXPECT_NE(effects(), first);
    pass(3.5);
    EXPECT_TRUE(effects().empty()) << "the first one doesn't come again";
    tapOn("Equipment_Button_Close");
    EXPECT_FALSE(isOpen("Equipment_Button_Close"));
}

TEST_F(LeagueTest, ALevelThatASweepBringsIsCelebrated)
{
    open();
    // Changed at the server alone, so the kept value can become 7000 only if the scene asks for
    // the user again when the level rises.
    server.user("1")->info().set("salary_cap", 7000);
    // The event carries the new level, and the old one shown is one below it.
    SceneManager::notifyUpdateUI("new_level_event", 33);
    pass(0.5);
    EXPECT_EQ(text("Text_Level1_Old"), "32");
    EXPECT_EQ(kept::userInfo()["salary_cap"], Value(7000));
    SceneManager::notifyUpdateUI("closeLevelUp");
    EXPECT_FALSE(stage::runningScene()->findNode("Text_Level1_Old"));
}

TEST_F(LeagueTest, TheTutorialLeadsToTheMatch)
{
    // Set before open(), as the scene looks at the tutorial's state when it begins. While the
    // guide layer exists it lets the tap on the challenge through and keeps the chests from being
    // opened.
    GuideManager::state() = {.modeSection = GuideManager::mode::jrv_battle};
    open();
    look("league-tutorial");
    EXPECT_TRUE(GuideManager::state().guideLayer.lock());
    tapOn("Button_Chests_Gold");
    EXPECT_FALSE(stage::runningScene()->findNode("Button_Award_01")) << "out of reach";
    tapOn("Button_challenge");
    EXPECT_TRUE(stage::runningScene()->findNode("Button_startGame"));
}

// --- the other team

TEST_F(LeagueTest, AClubPlaysAtTheStrengthOfItsStage)
{
    const Value card{{"dunk", 50}, {"dunk_up2", 3}, {"star_level", 102}};
    // At level 11 ten steps of 3 are added to 50, which makes 80. Two stars raise that by a tenth
    // to 88.
    EXPECT_EQ(Global_Config::getPlayerPopValue(card, "dunk", 11, 2), 88) << "80 by 1.1 for two stars";

    // Puts up the club's team for a stage and reads the strength of three of its players.
    const auto powers = [](const Value& stage) {
        SceneManager::addLayerClass("playerInfo_layer", {{"page", 1}, {"clubID", 13}, {"stageData", stage}});
        std::vector<int> shown;
        for (const char* const panel : {"Panel_5", "Panel_1", "Panel_6"})
            shown.push_back(Value(text(std::string(panel) + "/Zhanli_Value")).integer());
        return shown;
    };
    // The same stage without and with a coefficient, and nothing else differs. The strong team is
    // put up last and is the one in the picture.
    const auto usual = powers({{"level", 30}, {"stars", 3}, {"frame", 7}}),
               strong = powers({{"level", 30}, {"coefficient", 120}, {"stars", 3}, {"frame", 7}});
    pass(0.5);
    look("league-opponent");
    for (std::size_t n = 0; n < usual.size(); ++n)
        EXPECT_GT(strong[n], usual[n]);
    EXPECT_EQ(text("Panel_5/Player_Text"), "30");
    EXPECT_TRUE(isShown("Panel_5/Evaluate_Star_03"));
    EXPECT_FALSE(isShown("Panel_5/Evaluate_Star_04"));
    tapOn("Close");
    // The layer was added twice, yet a single tap on Close has to leave none behind.
    EXPECT_FALSE(stage::runningScene()->findNode("PVP-mainteam"));
}

TEST_F(LeagueTest, UsersShowTheirStarters)
{
    Actions::RoleInfoReq();
    const Value roles = Value::list();
    // Four players for five places, so one panel must stay hidden.
    for (const int id : {100013, 100173, 100008, 100083})
        roles.push(kept::role(id));
    const Value user{
        {"fighting_capacity", 999999}, {"user_name", "七个字的用户名"}, {"level", 80}, {"head", 100005}};
    // On page 2 the user lies in user_info beside his rank, while page 3 below takes the user
    // himself as info. The layer has to find the name in both.
    SceneManager::addLayerClass("playerInfo_layer",
        {{"page", 2}, {"team", {{"role_info_vec", roles}}},
            {"info", {{"rank", 12345}, {"user_info", user}}}});
    pass(0.5);
    look("league-rival");
    EXPECT_EQ(text("Number-PVP-Qualifying-Rank-paiwei"), "12345");
    // The strength shown for a player has to be the one that the client works out for the same
    // player elsewhere.
    EXPECT_EQ(Value(text("Panel_5/Zhanli_Value")).number(), Global_Config::getPlayerZhanDouLi(100013));
    EXPECT_TRUE(isShown("Panel_2"));
    EXPECT_FALSE(isShown("Panel_1"));
    SceneManager::addLayerClass(
        "playerInfo_layer", {{"page", 3}, {"team", {{"role_info_vec", roles}}}, {"info", user}});
    EXPECT_EQ(text("Name_Background/Label_username"), "七个字的用户名");
}

}
