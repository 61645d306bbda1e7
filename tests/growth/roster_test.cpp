// The roster: in which order the cards come, what they show, and where they lead.
#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/kept.h"
#include "growth/player_center_main_layer.h"
#include "growth/player_recruit_layer.h"
#include "modes/support.h"
#include "players/stars/star_costs.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"

namespace {

using GuideManager::mode;
using testing::Contains;
using testing::ElementsAre;

// Players of whom the grown club has fragments: enough to sign the first, but not the second.
constexpr int complete = 100043, incomplete = 100229;

// Drives the real roster screen against the test server and reads it back from the live nodes.
// Changes to the server's record show only once the client has fetched them, so they are made
// before open() or followed by a request such as RoleInfoReq. The helpers that take a player look
// the card up on each call, so they follow a roster that is rebuilt in between.
class RosterTest : public ModeTest {
protected:
    void open(double seconds = 1.5)
    {
        SceneManager::tranforScene(scene_mode::player_cover);
        pass(seconds);
        // Reading the requests also empties their list, so what opening the roster has asked for
        // doesn't turn up in a later asked().
        server.requests();
    }

    // At the end, where those stand who aren't signed yet.
    void openWithGold()
    {
        open();
        grid().jumpTo({.y = 100});
        // The gold goes into the server's record, and currencyReq then fetches it. Without the
        // request the client would still reckon with the old sum.
        server.user("1")->give(server::id::gold, 1000000);
        Actions::currencyReq(Value::list());
    }

    // The server knows this player, too.
    void add(const Value& role) { server.user("1")->list("role", "role_info_vec").push(role); }
    void addEverybody()
    {
        // This is a handle on the server's own list, not a copy, so whoever add() pushes is in it
        // at once.
        const Value roles = server.user("1")->list("role", "role_info_vec");
        // Those whom the user already has are skipped, so no id stands in the list twice and their
        // records stay as they were.
        for (const auto& [id, row] : global_data::player_data.fields())
            if (const int player = Value(id).integer(); !server::find(roles, "role_template_id", player))
                add({{"role_template_id", player}, {"level", 100}, {"stars", 5}, {"energy", 200},
                    {"same_role_num", 99999}});
    }
    void keepOnly(std::size_t players)
    {
        const auto user = server.user("1");
        const Value roles = user->list("role", "role_info_vec");
        // removeAt counts from 1, so size() names the last entry. With 7 roles and players at 5
        // the 7th goes, then the 6th; a shorter list is left alone.
        while (roles.size() > players)
            roles.removeAt(roles.size());
    }

    static PlayerCenterMainLayer& roster()
    {
        // Found by type among the direct children of the scene. When no roster is there it throws,
        // and a test below uses that to see that the layer has gone.
        for (const auto& child : stage::runningScene()->children())
            if (auto* const layer = dynamic_cast<PlayerCenterMainLayer*>(child.get()))
                return *layer;
        throw std::runtime_error("no roster");
    }
    static ScrollView& grid() { return roster().get<ScrollView>("ScrollView_player"); }

    static PlayerCenterNodeLayer& card(int player)
    {
        // The tag of a card is the role_template_id of its player. Slots may still be null while a
        // long roster fills up, hence the check.
        for (const auto& card : *PlayerCenterMainLayer::scrolltb())
            if (card && card->tag() == player)
                return *card;
        throw std::runtime_error("no card of " + std::to_string(player));
    }
    static std::size_t made()
    {
        const auto& cards = *PlayerCenterMainLayer::scrolltb();
        // The list has a slot for each card from early on; a slot that is null is a card still to
        // be made.
        return cards.size() - std::size_t(std::ranges::count(cards, nullptr));
    }
    // Those on the chosen tab, from left to right and from the top.
    static std::vector<int> shown()
    {
        std::vector<std::pair<std::pair<double, double>, int>> places;
        for (const auto& card : *PlayerCenterMainLayer::scrolltb())
            if (card && card->visible())
                places.push_back({{-card->position().y, card->position().x}, card->tag()});
        std::ranges::sort(places);
        std::vector<int> players;
        for (const auto& [place, player] : places)
            players.push_back(player);
        return players;
    }
    static std::string part(int player, std::string_view name)
    {
        return card(player).get<Widget>(name).text();
    }
    static bool has(int player, std::string_view name) { return card(player).get<Widget>(name).visible(); }
    static bool isRecruiting() { return stage::runningScene()->findNode("JRV_Player_Recruit"); }
};

TEST_F(RosterTest, TheStrongestComeFirstAndTabsKeepToAPosition)
{
    open();
    look("roster");
    const auto all = shown();
    // Twenty signed players and five of whom there are only fragments; the label below counts the
    // twenty alone.
    ASSERT_EQ(all.size(), 25U);
    EXPECT_EQ(all[0], 100005) << "level 31";
    EXPECT_EQ(all[1], 100013);
    EXPECT_EQ(text("Label_total_num"), "20") << "five are only fragments";

    tapOn("Button_player_zf");
    pass(0.1);
    look("roster-centres");
    for (const int player : shown())
        EXPECT_TRUE(card(player).isPosRight(1));
    EXPECT_LT(shown().size(), all.size());
    EXPECT_NEAR(grid().percentY(), 0, 0.1);

    // Only the records behind the cards change, not the server's. A player without stars counts as
    // not signed, so the tap on the tab has to count anew and comes to 0 instead of 20.
    for (const auto& card : *PlayerCenterMainLayer::scrolltb())
        card->role().set("stars", 0);
    tapOn("Button_player_all");
    EXPECT_EQ(text("Label_total_num"), "0");
}

TEST_F(RosterTest, ALongRosterFillsUpWhileOneLooks)
{
    addEverybody();
    // No time passes but a single frame, so the roster is caught with its first cards only.
    open(0);
    frames(1);
    const std::size_t all = kept::roles().size();
    ASSERT_GT(all, 300U);
    EXPECT_LT(made(), 30U);
    tapOn("Button_Level_Update");
    EXPECT_TRUE(asked().empty()) << "the drinks need all cards";

    // A refresh in the middle of the filling must neither drop the cards still due nor make one a
    // second time. The set of ids further down would be smaller than the list if it did.
    roster().updateScrollView(); // while cards are still due
    // A hundredth of a second for each card and one more second: for 300 cards that makes 4
    // seconds.
    pass(0.01 * double(all) + 1);
    look("roster-hundreds");
    EXPECT_EQ(made(), all);
    const auto players = shown();
    EXPECT_EQ(std::set(players.begin(), players.end()).size(), all) << "nobody twice";

    // A refresh must leave the user where they have scrolled to, here 40 percent down.
    grid().jumpTo({.y = 40});
    roster().updateScrollView();
    EXPECT_NEAR(grid().percentY(), 40, 0.01);
}

TEST_F(RosterTest, WhoIsSentToTheLoginLeavesNoCardsBehind)
{
    addEverybody();
    // Half a second is enough for some of the cards but not for all. The assertion on made()
    // secures this, as otherwise there would be nothing left to leave behind.
    open(0.5);
    server.push("login.OfflineNotify", {{"result_id", 1}});
    pass(0.5);
    ASSERT_EQ(text("Mention_Text"), "您已经在别处登录");
    ASSERT_LT(made(), kept::roles().size()) << "others are still due";
    tapOn("Button_Sure");
    // In this second any making of cards that outlived the roster would still run, now without its
    // scene.
    pass(1);
    EXPECT_TRUE(stage::runningScene()->findNode("Button_login"));
}

TEST_F(RosterTest, AFewPlayersStandInTwoRows)
{
    keepOnly(5);
    open();
    look("roster-few");
    EXPECT_EQ(shown().size(), 5U);
    EXPECT_EQ(text("Label_total_num"), "5");
    const auto& first = card(shown()[0]);
    // The first card stands in the upper row: its own height plus 20 leaves room for one row
    // beneath it.
    EXPECT_EQ(first.position(), (Vec2{15, first.size().height + 20}));
}

TEST_F(RosterTest, ACardShowsItsPlayerWhateverItHasShown)
{
    // One and the same card is bound four times, so each block also checks that nothing is left of
    // the player before.
    PlayerCenterNodeLayer card;
    const auto visible = [&](std::string_view name) { return card.get<Widget>(name).visible(); };
    const auto says = [&](std::string_view name) { return card.get<Widget>(name).text(); };
    // Counted before the first bind. A mark, such as the one for signing or training, is one child
    // more than this.
    const std::size_t plain = card.children().size();

    // Without stars he isn't signed: the stamina is hidden, the head has a program set, and 50 of
    // 50 fragments bring the mark.
    card.bind({{"role_template_id", complete}, {"same_role_num", 50}}, {});
    EXPECT_EQ(says("AtlasLabel_progressbar_num_youhao"), "50/50");
    EXPECT_FALSE(visible("Text_Stamina"));
    EXPECT_TRUE(card.get<Widget>("JRV_Head_Demo").program());
    EXPECT_EQ(card.children().size(), plain + 1) << "he can be signed";

    // With five stars there is no next one to save for, so the label says MAX and the bar is full
    // with only 7 fragments. The mark for signing has to go before the one for training comes, or
    // there would be two children more.
    card.bind({{"role_template_id", complete}, {"stars", 5}, {"level", 9}, {"energy", 120},
                  {"same_role_num", 7}, {"role_status", "kUpdateTastics"}},
        {});
    EXPECT_EQ(says("AtlasLabel_progressbar_num_youhao"), "7/MAX");
    EXPECT_EQ(card.get<LoadingBar>("ProgressBar_youhao").percent(), 100);
    EXPECT_EQ(says("AtlasLabel_progressbar_num_youhao_0"), "120/200");
    EXPECT_TRUE(visible("Text_Stamina") && visible("ImageView_star5"));
    EXPECT_FALSE(card.get<Widget>("JRV_Head_Demo").program());
    EXPECT_EQ(card.children().size(), plain + 1) << "he trains";

    // The status may come as a number as well as by its name, and either brings the mark. The bind
    // after it has no status and must take the mark away again.
    card.bind({{"role_template_id", complete}, {"stars", 1}, {"role_status", 1}}, {});
    EXPECT_EQ(card.children().size(), plain + 1);
    card.bind({{"role_template_id", complete}, {"stars", 1}}, {});
    EXPECT_EQ(card.children().size(), plain);
    EXPECT_FALSE(visible("ImageView_star2"));
}

TEST_F(RosterTest, RedPointsTellWhatAPlayerCanGain)
{
    open();
    constexpr int guard = 100002; // of rank 1
    const players::StarCost second = players::starCost(guard, 2);
    const int enough = int(second.fragments);
    // Just the material for the second star is put in stock, so that in the first two checks the
    // fragments alone decide.
    kept::takeItems(Value::list({{{"item_template_id", second.material}, {"item_count", second.materials}}}));
    const auto role = [](int stars, int fragments) {
        return Value{
            {"role_template_id", guard}, {"level", 1}, {"stars", stars}, {"same_role_num", fragments}};
    };
    EXPECT_TRUE(players::canGainStar(role(1, enough)));
    EXPECT_FALSE(players::canGainStar(role(1, enough - 1)));
    EXPECT_FALSE(players::canGainStar(role(0, 99)));
    EXPECT_FALSE(players::canGainStar(role(5, 999)));
    EXPECT_FALSE(players::canGainStar(role(2, 999))) << "the third takes more material";
    // The very role that passed above is refused once the user's level is 14. This stands after
    // the other checks on stars because the lower level stays in the kept data.
    kept::userInfo().set("level", 14);
    EXPECT_FALSE(players::canGainStar(role(1, enough)));

    EXPECT_TRUE(players::lacksSkill(role(1, 0), {"SG"})) << "his second position";
    EXPECT_FALSE(players::lacksSkill(role(1, 0), {"C"}));
    EXPECT_FALSE(players::lacksSkill(role(0, 0), {"PG"}));
    const Value busy = role(1, 0);
    // With a skill in the list, he no longer lacks one for this position.
    busy.set("baskball_skill_vec", Value::list({Value{{"skill_template_id", 500001}}}));
    EXPECT_FALSE(players::lacksSkill(busy, {"PG"}));

    // Stars and level come from the table row itself, so the check stands exactly on the limit
    // whatever the table says. One level less, with the same stars, must be refused.
    const Value next = global_data::passiveSkill_upgrade_data["2"],
                talented = role(next["star"].integer(), 0);
    talented.set("passive_skill_vec", Value::list({Value{{"skill_template_id", 1003}, {"level", 1}}}));
    talented.set("level", next["lev_limit"]);
    EXPECT_TRUE(players::canRaiseTalent(talented));
    talented.set("level", next["lev_limit"].number() - 1);
    EXPECT_FALSE(players::canRaiseTalent(talented));
}

TEST_F(RosterTest, ACompletePlayerIsSignedAndRevealed)
{
    openWithGold();
    tapOn(card(complete));
    pass(0.2);
    look("recruit");
    ASSERT_TRUE(isRecruiting());
    EXPECT_EQ(text("Player_Good_Opinion_Name"), "金塔雷斯");
    EXPECT_EQ(text("Position_02") + text("Position_03"), "分卫/控卫）");
    EXPECT_EQ(text("Text_Opinion_Number"), "52/50");
    EXPECT_EQ(text("Coins_Number"), "60000");

    // The first try fails on the server. The offer has to stay open and the card unsigned, so that
    // the second tap can go through.
    server.next({.fail = 1});
    tapOn("Button_Blue_Normal");
    pass(0.5);
    tapOn("Button_Sure");
    pass(0.5);
    EXPECT_TRUE(isRecruiting()) << "for another try";
    EXPECT_FALSE(card(complete).isOwned());

    // Read after the failed try, so the difference below is the price of the second one alone.
    const double gold = cUserData::user().gold;
    tapOn("Button_Blue_Normal");
    // No time passes between the tap and these checks: gold, card and kept record change with the
    // reply, before the reveal has run.
    EXPECT_EQ(cUserData::user().gold, gold - 60000);
    EXPECT_TRUE(card(complete).isOwned());
    // The same record is meant, not an equal one. Two copies would drift apart with the next
    // change to either.
    EXPECT_TRUE(kept::role(complete).is(card(complete).role())) << "list and map hold the same record";
    // 52 fragments less the 50 for signing leave 2, now counted towards the second star.
    EXPECT_EQ(part(complete, "AtlasLabel_progressbar_num_youhao"),
        "2/" + text::number(players::starCost(complete, 2).fragments));
    pass(0.7);
    look("recruit-reveal");
    EXPECT_FALSE(isRecruiting());
    pass(1.8);
    look("recruit-revealed");
    // About 2.5 seconds after signing the reveal still takes the touches, so the tab doesn't
    // change and he stays visible. A second later the same tap works, and the tab leaves him out.
    tapOn("Button_player_zf");
    EXPECT_TRUE(card(complete).visible()) << "the roster is out of reach";
    pass(1);
    look("recruit-done");
    tapOn("Button_player_zf");
    EXPECT_FALSE(card(complete).visible());
}

TEST_F(RosterTest, WhoWasSignedWithoutAnAnswerIsntOfferedAgain)
{
    openWithGold();
    tapOn(card(complete));
    pass(0.2);
    // The server signs him, but its answer never arrives. Once the alert is confirmed the client
    // must find out what happened, close the offer and show him as owned, or the user could try to
    // pay twice.
    server.next({.cut = true});
    tapOn("Button_Blue_Normal");
    pass(0.5);
    EXPECT_EQ(text("Mention_Text"), "连接超时 !\n");
    tapOn("cAlertLayer/Button_Sure");
    pass(0.2);
    EXPECT_FALSE(isRecruiting());
    EXPECT_TRUE(card(complete).isOwned());
}

TEST_F(RosterTest, ALateReplyForAnotherPlayerChangesNobody)
{
    open();
    // The reply names 100013, while the layer below offers another player. Taking it for the
    // answer would reveal the wrong one and lower the kept level of 100013 from 30 to 1.
    server.setReply(
        "role.UpgradeRoleQualityRes", {{"role_info", {{"role_template_id", 100013}, {"level", 1}}}});
    stage::runningScene()->make<PlayerRecruitLayer>(complete, [] {});
    tapOn("Button_Blue_Normal");
    EXPECT_TRUE(stage::runningScene()->get<Widget>("JRV_Player_Recruit/Background").visible())
        << "he hasn't been signed";
    EXPECT_EQ(kept::role(100013)["level"], Value(30));
    // As the reply can't be used, the client asks for the whole list of roles instead.
    EXPECT_THAT(asked(), Contains("role.RoleInfoReq"));
}

TEST_F(RosterTest, FragmentsAreLookedForWhereTheyAreWon)
{
    Value opened;
    // An empty node takes the place of the real screen and the player handed to it is noted, so
    // the test sees whether it was opened and for whom.
    SceneManager::registerLayer("TeamPlayerUpgradeAddFriendlyLayer", [&](const Value& player, const auto&) {
        opened = player;
        return std::make_shared<Node>();
    });
    open();
    const Value row = global_data::player_data[incomplete], from = row["from"];
    const auto drops = [&](int package) {
        global_data::drop_package.set(package, {{"item_id", Value::list({incomplete})}});
    };
    const auto tapCard = [&] {
        // Cleared before each tap, so that an earlier opening can't pass for this one.
        opened = {};
        card(incomplete).tap();
        pass(0.5);
    };
    // All packages are emptied first. From here on he can only be won where drops() puts him.
    for (const auto& [id, package] : global_data::drop_package.fields())
        package.set("item_id", Value::list());
    row.set("from", "");
    drops(230);
    tapCard();
    EXPECT_EQ(text("Mention_Text"), "该球员可通过活动获取");
    tapOn("Button_Sure");
    pass(0.5);
    // Package 230 still holds him; with 400 there is now a place to lead to besides the message.
    // The screen may open only after the server has answered, so the first tap, whose request
    // fails, opens nothing.
    drops(400);
    server.next({.fail = 1});
    tapCard();
    EXPECT_FALSE(opened);
    tapOn("Button_Sure");
    pass(0.5);
    tapCard();
    EXPECT_EQ(opened, (Value{{"id", incomplete}}));
}

TEST_F(RosterTest, ItMakesRoomForThePlayerAndTheLineup)
{
    open();
    SceneManager::Answer answer;
    SceneManager::registerLayer("TeamPlayerInfo", [&](const Value& player, const auto& told) {
        EXPECT_EQ(player["id"], Value(100013));
        // The node put in for the player's screen never closes by itself. The callback is kept,
        // and the test calls it when the screen is to have closed.
        answer = told;
        return std::make_shared<Node>();
    });
    tapOn(card(100013));
    EXPECT_FALSE(roster().visible());
    // His record changes while the roster is hidden. On its return the roster must show the new
    // level, not the one it was left with.
    setRole(100013, "level", 99);
    Actions::RoleInfoReq(); // as his screens do after a late reply
    answer("closed");
    EXPECT_TRUE(roster().visible());
    EXPECT_EQ(part(100013, "AtlasLabel_player_level"), "99");

    const auto isOnStage = [](int player) {
        // Whoever is in the lineup has a visible Image directly among the children of the card.
        return std::ranges::any_of(card(player).children(), [](const auto& child) {
            const auto* const image = dynamic_cast<const Image*>(child.get());
            return image && image->visible();
        });
    };
    const int substitute = shown().back();
    EXPECT_TRUE(isOnStage(100013));
    EXPECT_FALSE(isOnStage(100206));
    tapOn("Button_Team");
    pass(0.5);
    EXPECT_FALSE(roster().visible());
    Actions::RoleInfoReq(); // as the editor does when it has saved
    // The new lineup has an entry with id 0, which belongs to no card. The mark moves from 100013
    // to 100206, while the order of the cards stays, as the unchanged last card shows.
    roster().updataShowUp(Value::list({Value{{"role_template_id", 100206}}, Value{{"role_template_id", 0}}}));
    EXPECT_TRUE(isOnStage(100206));
    EXPECT_FALSE(isOnStage(100013));
    EXPECT_EQ(shown().back(), substitute);
    // RoleInfoReq has brought new records, and the card must point at the new one, or later
    // changes to the player would pass it by.
    EXPECT_TRUE(kept::role(100206).is(card(100206).role())) << "the new record";
    tapOn(stage::runningScene()->children().back()->get<Widget>("Button_close"));
    EXPECT_TRUE(roster().visible());

    keepOnly(5);
    Actions::RoleInfoReq();
    answer("closed");
    // Counted among the children of the grid and not in scrolltb(), so a card dropped from the
    // list but still on the screen would be found.
    EXPECT_EQ(std::ranges::count_if(grid().children(),
                  [](const auto& child) { return dynamic_cast<PlayerCenterNodeLayer*>(child.get()); }),
        5)
        << "no card is left of who has gone";
}

TEST_F(RosterTest, CardsAreLentToTheDrinksAndComeBack)
{
    std::shared_ptr<PlayerCenterMainLayer::Cards> lent;
    open();
    SceneManager::registerLayer("PlayerCenterAddPowerLayer", [&](const Value&, const auto&) {
        // Sharing the list keeps the cards alive when the roster goes, and with them the pointer
        // taken below.
        lent = PlayerCenterMainLayer::scrolltb();
        return std::make_shared<Node>();
    });
    const auto* const first = &card(100005);
    tapOn("Button_Physical_Power");
    pass(0.1);
    EXPECT_THROW(roster(), std::runtime_error);
    ASSERT_TRUE(lent);
    // The borrower leaves its traces: another text on the first card, and the last one hidden. The
    // next roster has to undo both, which the 25 cards shown and the old text prove.
    lent->front()->get<Widget>("Text_Friendly").setText("药水");
    lent->back()->setVisible(false);

    stage::runningScene()->make<PlayerCenterMainLayer>(lent);
    // The address is the same, so the lent card itself is used again and no new one was made.
    EXPECT_EQ(&card(100005), first);
    EXPECT_EQ(shown().size(), 25U);
    EXPECT_EQ(text("Label_total_num"), "20");
    EXPECT_EQ(part(100005, "Text_Friendly"), "碎片");
    // The tap must reach the new roster; a callback still tied to the old one would lead nowhere.
    card(complete).tap();
    EXPECT_TRUE(isRecruiting());
}

TEST_F(RosterTest, TheTutorialPointsAtWhatIsNext)
{
    const struct {
        mode before, after;
        bool points;
    } cases[]{
        {mode::gift_finish, mode::recruit, true},
        {mode::recruit, mode::recruit, true},
        {mode::tactics, mode::tactics, true},
        {mode::add_exp, mode::exp_begin, true},
        {mode::add_power, mode::add_power, true},
    };
    for (const auto& wanted : cases) {
        SCOPED_TRACE(int(wanted.before));
        // Back to the main scene first, so that each case opens a roster of its own. The state is
        // then cleared, as the guide of the case before would otherwise still count.
        SceneManager::tranforScene(scene_mode::main, {}, {}, true);
        pass(0.5);
        GuideManager::state() = {};
        GuideManager::gotoGuide(wanted.before);
        open();
        look("roster-guide-" + std::to_string(int(wanted.before)));
        EXPECT_EQ(GuideManager::state().modeSection, wanted.after);
        // The state only watches the layer of the guide and doesn't own it: expired means that
        // nothing points at anything.
        EXPECT_EQ(!GuideManager::state().guideLayer.expired(), wanted.points);
        EXPECT_FALSE(grid().touchable());
    }
    // Without anybody to sign it goes on to the drinks.
    GuideManager::gotoGuide(mode::recruit);
    // The five who remain are all signed, so the step for signing has nobody to point at.
    keepOnly(5);
    open();
    EXPECT_EQ(GuideManager::state().modeSection, mode::add_power);
}

TEST_F(RosterTest, TheTutorialGoesOnWhenAPlayerIsSigned)
{
    GuideManager::state() = {};
    GuideManager::gotoGuide(mode::recruit);
    server.user("1")->give(server::id::gold, 100000);
    open();
    tapOn(card(complete));
    pass(0.2);
    ASSERT_TRUE(isRecruiting());
    tapOn("Button_Blue_Normal");
    // The progress must be on the server as soon as he is signed, so that it isn't lost if the
    // user leaves during the reveal.
    EXPECT_EQ(server.user("1")->records["guide"]["user_guide_progress"], Value(303));
    EXPECT_TRUE(GuideManager::isSection(mode::add_power));
    EXPECT_TRUE(GuideManager::state().guideLayer.expired()) << "nothing covers the reveal";
    pass(8);
    EXPECT_FALSE(GuideManager::state().guideLayer.expired()) << "then somebody speaks of the drinks";
}

}
