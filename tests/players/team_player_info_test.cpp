// A player's screen: what stands around its pages, and where it leads.
#include "foundation/data/global_data.h"
#include "growth/player_center_main_layer.h"
#include "players/support.h"

namespace {

using testing::ElementsAre;

// Adds to PlayerTest the far side of a way out: await() replaces the next screen, and a test then
// plays that screen's part through opened and answer.
class TeamPlayerInfoTest : public PlayerTest {
protected:
    // Stands in for a screen that is opened from here.
    void await(std::string_view name)
    {
        // Both the argument and the callback are kept, so a test can check what the next screen
        // was given and later reply in its name.
        SceneManager::registerLayer(name, [this](const Value& argument, const SceneManager::Answer& teller) {
            opened = argument;
            answer = teller;
            return std::make_shared<Node>();
        });
    }
    // 0 stands for no player's screen among the children of the running scene.
    int shownPlayer() { return find() ? find()->id.integer() : 0; }

    Value opened;
    SceneManager::Answer answer;
};

TEST_F(TeamPlayerInfoTest, ShowsWhoHeIsAndWhatHeHas)
{
    open(star);
    pass(0.7);
    look("player");
    EXPECT_EQ(screen().header.get<Widget>("player_name").text(), "诺瓦雷克");
    EXPECT_TRUE(shows("player_star3"));
    EXPECT_FALSE(shows("player_star4"));
    EXPECT_EQ(says("Player_Information_Good_Opinion_Number_0"), fragments(64));
    EXPECT_FALSE(shows("Icon_Frame_SanGuo1/Nobody_Background")) << "he carries a skill";
    EXPECT_FALSE(shows("button_upgrade/Label")) << "he lacks the medals";
    EXPECT_FALSE(shows("Icon_MVP_West_Month"));

    // The tip lives only as long as the finger is down, hence a touch in two halves with a look in
    // between.
    const Widget& tag = part("TIPS_1");
    stage::touchBegan(tag.screenPoint({20, 20}));
    frames(1);
    look("player-tag");
    EXPECT_TRUE(isTold("建议和相同标签的技能进行搭配"));
    stage::touchEnded(tag.screenPoint({20, 20}));
    frames(1);
    EXPECT_FALSE(isTold("建议和相同标签的技能进行搭配"));

    // 100008 has a monthly title alone, and it takes the first place although it is from the east.
    // The star has a weekly one too, so his monthly title moves to the second place, the one
    // ending in _02.
    SceneManager::keepData("user.GetEastWestMvpInfoRes",
        {{"east_monthly_mvp", {{"mvp_id", 100008}}}, {"west_weekly_mvp", {{"mvp_id", star}}},
            {"west_monthly_mvp", {{"mvp_id", star}}}});
    // With five stars there is no next one to save for, so the label ends in MAX instead of a
    // price.
    kept::role(100008).set("stars", 5);
    kept::role(100008).set("same_role_num", 99999);
    // The old screen must go first: find() returns the first TeamPlayerInfo it meets, so a second
    // one beside it would not be the one examined.
    screen().removeSelf();
    show(100008);
    look("player-complete");
    EXPECT_EQ(says("Player_Information_Good_Opinion_Number_0"), "99999/MAX");
    EXPECT_TRUE(shows("Icon_MVP_West_Month")) << "a title of the month, in the first place";
    EXPECT_FALSE(shows("Icon_MVP_West_Month_02"));
    screen().removeSelf();
    show(star);
    EXPECT_TRUE(shows("Icon_MVP_West_Month_02"));
}

TEST_F(TeamPlayerInfoTest, TheRosterLeadsHereAndWaits)
{
    SceneManager::tranforScene(scene_mode::player_cover);
    pass(1.5);
    // Shares ownership of the roster's node, so that isShown can still walk from it after the
    // scene has changed around it.
    const auto roster = stage::runningScene()->get<Widget>("ScrollView_player").shared_from_this();
    // Climbs from the roster to the root and stops at the first hidden node. Running out of
    // parents means that nothing on the way was hidden.
    const auto isShown = [&] {
        const Node* node = roster.get();
        while (node && node->visible())
            node = node->parent();
        return !node;
    };
    tapOn(*PlayerCenterMainLayer::scrolltb()->front());
    pass(0.5);
    EXPECT_EQ(shownPlayer(), star);
    EXPECT_FALSE(isShown());
    EXPECT_LT(screen().z(), 0) << "the currencies can be seen";
    tap("button_close");
    EXPECT_EQ(shownPlayer(), 0);
    EXPECT_TRUE(isShown());
}

TEST_F(TeamPlayerInfoTest, FreeEquipmentIsOfferedWhereItFits)
{
    open(star); // a guard of level 31
    const auto sameAs = [](std::string_view picture, const Node& child) {
        const auto* const sprite = dynamic_cast<const Sprite*>(&child);
        return sprite && sprite->picture()->name == picture;
    };
    struct Piece {
        int level, position, wearer;
    };
    // Green means that a free piece can be worn now, yellow that one fits but asks for a higher
    // level. Level 31 at position 0 gives green, and level 32 at position 5 yellow. In the third
    // case the level 1 piece wins over two of level 32, so only green shows. In the last, position
    // 1 does not fit, and the other piece is worn by 100013.
    const struct {
        std::vector<Piece> pieces;
        bool green, yellow;
    } cases[]{
        {{{31, 0, 0}}, true, false},
        {{{32, 5, 0}}, false, true},
        {{{32, 0, 0}, {1, 4, 0}, {32, 0, 0}}, true, false},
        {{{1, 1, 0}, {1, 0, 100013}}, false, false},
    };
    for (const auto& wanted : cases) {
        // The distance from the start of the array is the index of the case, which names it in a
        // failure.
        SCOPED_TRACE(&wanted - cases);
        // A Value shares its list with its copies, so clearing and filling this one changes what
        // the screen reads.
        const Value all = kept::equipment();
        all.clear();
        for (const auto& [level, position, wearer] : wanted.pieces) {
            // The growing size gives every piece of a case its own id, and with it its own entry
            // in the equipment table.
            const int id = 990000 + int(all.size());
            global_data::equip.set(id, {{"type_id", 4}, {"position", position}, {"require", level}});
            all.push({{"equip_template_id", id}, {"role_template_id", wearer}});
        }
        // His slots must be empty, or what he wears would bear on the hints.
        kept::role(star).set("equipped_info_vec", Value::list());
        screen().removeSelf();
        show(star);
        const auto& children = part("player_equip_panel/Equipment1_bg").children();
        const auto has = [&](std::string_view picture) {
            return std::ranges::any_of(children, [&](const auto& child) { return sameAs(picture, *child); });
        };
        EXPECT_EQ(has("Icon-Unequip-Green-ip.png"), wanted.green);
        EXPECT_EQ(has("Icon-Unequip-Yellow-ip.png"), wanted.yellow);
    }
    look("player-hints");
}

TEST_F(TeamPlayerInfoTest, APageIsRememberedUntilTheUserGoesBack)
{
    await("TeamPlayerChangeEquipment");
    open(star);
    tap(tab(3));
    tap("player_equip_panel/Equipment1_bg");
    EXPECT_EQ(shownPlayer(), 0);
    EXPECT_EQ(opened, (Value{{"id", star}, {"type", 4}}));

    // Comes back as the equipment screen would, handing on the callback it was given. That
    // "closed" then arrives in told shows that this callback leads to the roster.
    SceneManager::openLayer("TeamPlayerInfo", {{"id", star}}, answer, -1);
    EXPECT_EQ(screen().page(), TeamPlayerInfo::talent);
    tap("button_close");
    EXPECT_THAT(told, ElementsAre("closed"));
    EXPECT_EQ(shownPlayer(), 0);

    // After button_close the talent page is forgotten and he starts on the first one again.
    show(star);
    EXPECT_EQ(screen().page(), TeamPlayerInfo::show);
    tap(tab(4));
    EXPECT_EQ(screen().page(), TeamPlayerInfo::superStars);
    look("player-superstar");
    screen().removeSelf();
    show(100008); // of the third rank
    EXPECT_EQ(screen().page(), TeamPlayerInfo::show);
    // For him the tab only brings a message, and the page stays as it was.
    tap(tab(4));
    EXPECT_EQ(screen().page(), TeamPlayerInfo::show);
    EXPECT_TRUE(isTold("只有部分S级和A级球员才能成为巨星"));
}

TEST_F(TeamPlayerInfoTest, ArrowsGoRoundThoseWhoPlay)
{
    open(star);
    std::vector<int> owned;
    // A role without stars is kept but not owned, and the arrows pass over it.
    for (const Value& role : kept::roles())
        if (role["stars"].number() > 0)
            owned.push_back(role["role_template_id"].integer());
    // He has to be the first, since the step to the left is expected to come out at the last.
    ASSERT_EQ(owned.front(), star);
    tap("Button_Left_Light_Normal");
    EXPECT_EQ(shownPlayer(), owned.back());
    // Measured once, before the clicks, because the first of them already puts another player on
    // the screen.
    const Vec2 next = part("Button_Left_Light_Normal_0").screenPoint({20, 20});
    // From the last player the first click goes round to the star and the second on to owned[1].
    for (int clicks = 0; clicks < 2; ++clicks)
        drag(next, next); // a click as of a quick finger
    EXPECT_EQ(shownPlayer(), owned[1]);

    for (const Value& role : kept::roles())
        if (role["role_template_id"] != Value(owned[1]))
            role.set("stars", 0);
    tap("Button_Left_Light_Normal_0");
    EXPECT_EQ(shownPlayer(), owned[1]) << "there is nobody else";
}

TEST_F(TeamPlayerInfoTest, HisNextStarIsLookedUpFirst)
{
    await("TeamPlayerUpStarLayer");
    open(star);
    // The refused request must leave the screen where it is; Button_Sure then puts away the
    // message about it.
    server.next({.fail = 1});
    tap("button_upgrade");
    EXPECT_EQ(shownPlayer(), star);
    pass(0.5);
    tapOn("Button_Sure");
    pass(0.5);
    // Drops the failed attempt from the log, so that the check below sees the second one alone.
    server.requests();
    tap("button_upgrade");
    // Both requests are answered before the next screen opens, and it gets only the id.
    EXPECT_THAT(asked(), ElementsAre("pve.JRVStageMapReq", "role.PreviewNextStarReq"));
    EXPECT_EQ(opened, (Value{{"id", star}}));

    // After the fifth star there is nothing to preview: the button leads on without asking the
    // server.
    kept::role(star).set("stars", 5);
    show(star);
    tap("button_upgrade");
    EXPECT_THAT(asked(), ElementsAre());
    EXPECT_EQ(shownPlayer(), 0);
}

TEST_F(TeamPlayerInfoTest, HisSkillIsChangedWhenThatIsUnlocked)
{
    await("TeamPlayerChangeSkill");
    open(100013);
    EXPECT_TRUE(shows("Icon_Frame_SanGuo1/Nobody_Background"));
    EXPECT_TRUE(shows("Icon_Frame_SanGuo1/Icon_Prompt_Point")) << "nobody carries the skill for centres";
    // One below the level in the message, so that 10 and 11 try both sides of the limit.
    kept::userInfo().set("level", 10);
    tap("Icon_Frame_SanGuo1");
    EXPECT_TRUE(isTold("该功能模块需要11级开启"));
    kept::userInfo().set("level", 11);
    tap("Icon_Frame_SanGuo1");
    EXPECT_EQ(opened, (Value{{"id", 100013}}));
}

TEST_F(TeamPlayerInfoTest, AnEvolvedPlayerGlows)
{
    await("PlayerGPLayer");
    // Set on the server before open(), whose roster fetches it; the later changes go straight to
    // the kept record.
    setRole(star, "same_role_num", 170); // enough for a star, too
    server.user("1")->give(players::starCost(star, 4).material.integer(), 1000);
    open(100008);
    EXPECT_FALSE(shows("Button_GP"));
    screen().removeSelf();
    show(star);
    EXPECT_TRUE(shows("button_upgrade/Label"));
    tap("Button_GP");
    EXPECT_EQ(opened, (Value{{"id", star}, {"item", 420015}}));
    // The panel must be empty beforehand, or the effect counted below might not come from the
    // evolution.
    ASSERT_TRUE(screen().get<Node>("Fx_Panel").children().empty());

    // Does what an evolution would leave behind, the item in gp_list and a single fragment, and
    // then reports it as PlayerGPLayer would. The open screen has to redraw itself from that and
    // pass "changed" on to the roster.
    kept::role(star).set("gp_list", Value::list({420015}));
    kept::role(star).set("same_role_num", 1);
    answer(kept::role(star));
    pass(0.5);
    look("player-evolved");
    EXPECT_EQ(screen().get<Node>("Fx_Panel").children().size(), 1U);
    EXPECT_EQ(says("Player_Information_Good_Opinion_Number_0"), fragments(1));
    EXPECT_FALSE(shows("button_upgrade/Label")) << "too few are left for a star";
    EXPECT_THAT(told, ElementsAre("changed"));
    screen().removeSelf();
    // The fixture has its own copy of the callback, so it can be called after its screen has gone.
    answer(kept::role(star)); // nobody hears it any more
}

}
