// Training: lessons, the way to the next tier, and where materials are found.
#include "core/text.h"
#include "foundation/data/global_data.h"
#include "players/role_update.h"
#include "players/support.h"
#include "players/training/lessons.h"

namespace {

using testing::Contains;
using testing::ElementsAre;

// Builds the part of a role that tells of training: "apart" is the lesson, "level" its tier.
// Entries are kept as given, so duplicates and impossible numbers can be passed on purpose.
Value lessonsOf(std::initializer_list<std::pair<int, int>> done)
{
    const Value list = Value::list();
    for (const auto& [part, tier] : done)
        list.push({{"apart", part}, {"level", tier}});
    return {{"practice_list", list}};
}

class PlayerLessonTest : public PlayerTest {
protected:
    static constexpr int centre = 100013; // has taken two lessons of the second tier

    void openLessons()
    {
        open(centre);
        tap(tab(2));
    }
    // The zero is part of the name, so the part must be a single digit.
    static std::string lesson(int part)
    {
        return "Player_Tianfu/Player_Tianfu_Back_0" + std::to_string(part);
    }
    // The lesson has to be chosen first, as the button trains whichever one is chosen.
    static void train(int part)
    {
        tap(lesson(part));
        tap("Button_Train");
    }
    // The first that the chosen lesson takes.
    static Widget& material() { return part("ScrollView").get<Widget>("Equipment1_bg"); }
    // Read from the reply that the client keeps, not from the server, so a test sees whether the
    // client itself has booked what a lesson took.
    static double held(int book)
    {
        const Value items = SceneManager::getKeepData("item.PracticeInfoRes")["item_info_vec"];
        return server::find(items, "item_template_id", book)["item_count"].number();
    }
    // Success effects are told by the clip they play, among the direct children of the screen's
    // root.
    static std::ptrdiff_t celebrated()
    {
        return std::ranges::count_if(screen().root().children(), [](const auto& child) {
            const auto* const effect = dynamic_cast<const Effect*>(child.get());
            return effect && effect->skeleton.clip() == "xunlianchenggong";
        });
    }
    // The popup is sought in the whole scene: it isn't part of the player's screen, which is
    // hidden while it is open.
    static bool isBroken() { return stage::runningScene()->findNode("Breakthrough_Succeed"); }
};

// Parts 1 to 4 are lessons, and part 5 is the step out of a tier. So {5, 3} puts him in tier 4
// with nothing done, and {5, 2} with parts 1 and 4 at tier 3 means tier 3 with two done. A lesson
// told twice counts once. Tiers end at 10: {5, 10} leaves him there with four done, and 99 is
// taken as 10.
TEST_F(PlayerLessonTest, HisLessonsTellHisTier)
{
    const struct {
        Value role;
        int tier, done;
    } cases[]{
        {Value::record(), 1, 0},
        {lessonsOf({{2, 1}, {2, 1}}), 1, 1},
        {lessonsOf({{5, 3}, {1, 1}}), 4, 0},
        {lessonsOf({{1, 3}, {4, 3}, {5, 2}}), 3, 2},
        {lessonsOf({{1, 10}, {2, 10}, {3, 10}, {4, 10}, {5, 10}}), 10, 4},
        {lessonsOf({{1, 99}, {99, 2}}), 10, 0},
    };
    for (const auto& wanted : cases) {
        // Names the failing case by its index, which is why the loop variable must be a reference
        // into the array.
        SCOPED_TRACE(&wanted - cases);
        EXPECT_EQ(lessons::tierOf(wanted.role).number, wanted.tier);
        EXPECT_EQ(lessons::tierOf(wanted.role).lessonsDone(), wanted.done);
    }
}

TEST_F(PlayerLessonTest, ALessonMakesHimBetterAndIsPaidFor)
{
    openLessons();
    EXPECT_TRUE(shows("Panel_Text/Image_Finish")) << "the first one is done";
    EXPECT_FALSE(shows("Button_Train"));
    tap(lesson(3));
    pass(0.1);
    look("lesson");
    EXPECT_FALSE(shows("Panel_Text/Image_Finish"));
    // The row of the lesson just chosen: the label of its first material is checked against it
    // below, then the price and what it brings.
    const Value row = lessons::row(103002), role = kept::role(centre);
    const int book = row["item1"].integer();
    const double books = held(book), power = number("Character_Back/AtlasLabel_150");
    // Gold and attribute are read as plain numbers now, because the kept records change when the
    // lesson is done.
    const double gold = cUserData::user().gold, before = role[role_update::attributes[0]].number();
    EXPECT_EQ(material().get<Widget>("Account").text(), text::format("%d/%d", {books, row["num1"]}));

    // A refused request may cost nothing: the button stays and the books are all there. The same
    // lesson is then tried again and succeeds.
    server.next({.fail = 1});
    tap("Button_Train");
    pass(0.5);
    tapOn("Button_Sure");
    pass(0.5);
    EXPECT_TRUE(shows("Button_Train"));
    EXPECT_EQ(held(book), books);

    tap("Button_Train");
    pass(0.3);
    look("lesson-done");
    EXPECT_TRUE(shows("Panel_Text/Image_Finish"));
    EXPECT_TRUE(shows("Progressive_03"));
    EXPECT_FALSE(shows("Progressive_04"));
    EXPECT_EQ(held(book), books - row["num1"].number());
    EXPECT_EQ(cUserData::user().gold, gold - row["price"].number());
    EXPECT_GT(number("Character_Back/AtlasLabel_150"), power);
    const Value now = kept::role(centre);
    EXPECT_EQ(now["practice_list"], server.user("1")->role(centre)["practice_list"]);
    // Despite its name, gained sums how far the client's attributes lie from the server's, so 0
    // means that both raised him alike. The sum in brought makes sure that the lesson raises
    // anything at all.
    double gained = 0, brought = 0;
    for (const std::string_view attribute : role_update::attributes) {
        gained += now[attribute].number() - server.user("1")->role(centre)[attribute].number();
        brought += row[attribute].number();
    }
    EXPECT_EQ(gained, 0);
    EXPECT_GT(brought, 0);
    // Not strictly greater, as this lesson needn't raise the first attribute.
    EXPECT_GE(now[role_update::attributes[0]].number(), before);
}

TEST_F(PlayerLessonTest, WhatIsMissingIsToldWithoutARequest)
{
    openLessons();
    // Changed only in what the client keeps, as the refusals must come from there. Level 7 is one
    // too low; with 8 the check passes and the next one, for materials, speaks.
    kept::role(centre).set("level", 7);
    train(3);
    EXPECT_TRUE(isTold("球员等级不足"));
    kept::role(centre).set("level", 8);
    SceneManager::getKeepData("item.PracticeInfoRes").set("item_info_vec", Value::list());
    train(3);
    EXPECT_TRUE(isTold("单项训练材料不足"));
    tap("Training_Blue_Normal");
    EXPECT_TRUE(isTold("单项训练还未全部完成"));
    EXPECT_THAT(asked(), ElementsAre());
}

TEST_F(PlayerLessonTest, FourLessonsOpenTheWayToTheNextTier)
{
    openLessons();
    // He has done two of the four lessons, so these two complete the tier.
    train(3);
    train(4);
    EXPECT_EQ(celebrated(), 1) << "two successes couldn't be read";
    pass(2.5);
    look("lesson-breakthrough");
    // A copy, since the kept role is changed in place and the popup must still be compared with
    // the old values.
    const Value before = kept::role(centre).copy();
    server.requests();
    // Tapped twice on purpose: an impatient user may not send the request a second time.
    tap("Training_Blue_Normal");
    tap("Training_Blue_Normal");
    EXPECT_THAT(asked(), ElementsAre("user.UserResValueReq", "role.BreakThroughRoleReq"));
    // The reply is in and the roster has been told, but the popup waits for its animation.
    EXPECT_FALSE(isBroken());
    EXPECT_THAT(told, ElementsAre("changed")) << "though the user may leave before he sees it";
    pass(1.5);
    look("lesson-success");
    ASSERT_TRUE(isBroken());
    EXPECT_FALSE(screen().root().visible());
    EXPECT_EQ(text("Panel_Title/Label_01") + text("Panel_Title/Label_01_1"), "初级中锋进阶中锋");
    int line = 0;
    // The rows are numbered from 1 in the order of role_update::attributes. Each shows the old
    // value beside the new one.
    for (const std::string_view attribute : role_update::attributes) {
        const std::string row = "Panel_Info_Detail/Avatar_Background_0" + std::to_string(++line);
        const auto& popup = stage::runningScene()->get<Node>("Breakthrough_Succeed_Background");
        EXPECT_EQ(popup.get<Widget>(row).get<Widget>("Label_02").text(), before[attribute].text());
        EXPECT_EQ(
            popup.get<Widget>(row).get<Widget>("Label_03").text(), kept::role(centre)[attribute].text());
    }
    tapOn("Button_Sure");
    EXPECT_TRUE(screen().root().visible());
    EXPECT_EQ(says("Icon_Training_Trench_Background/Label"), "进阶中锋");
    // A new tier begins with no lesson done.
    EXPECT_FALSE(shows("Progressive_01"));
}

TEST_F(PlayerLessonTest, NothingFollowsTheLastTier)
{
    open(star);
    // All four lessons of tier 10, the last. His record is changed while another player's screen
    // is open, and his own is shown afterwards so that it is built from the changed record.
    kept::role(centre).set("practice_list", lessonsOf({{1, 10}, {2, 10}, {3, 10}, {4, 10}})["practice_list"]);
    screen().removeSelf();
    show(centre);
    tap(tab(2));
    look("lesson-last");
    EXPECT_TRUE(shows("Panel_Text/Text_09"));
    EXPECT_FALSE(shows("Panel_Text/Text_04"));
    tap("Training_Blue_Normal");
    EXPECT_THAT(asked(), ElementsAre());
}

TEST_F(PlayerLessonTest, ALateReplyForAnotherPlayerChangesNobody)
{
    openLessons();
    const Value other = kept::role(star).copy();
    // The reply names another player than the one who is trained. Neither may be changed by it, so
    // the client asks for the roles anew.
    server.setReply("role.PracticeRoleRes",
        {{"role_info", {{"role_template_id", star}, {"dunk", 1}}}, {"apart", 3}, {"level", 2}});
    train(3);
    EXPECT_EQ(kept::role(star), other);
    EXPECT_NE(kept::role(centre)["dunk"], Value(1));
    EXPECT_THAT(asked(), Contains("role.RoleInfoReq"));
}

TEST_F(PlayerLessonTest, MaterialsAreFoundInMatches)
{
    openLessons();
    tap(lesson(3));
    tapOn(material());
    pass(0.1);
    look("lesson-sources");
    ASSERT_TRUE(screen().findNode("Player_Training_Text_01"));
    // Choosing another lesson closes the list of sources, which belonged to the material of the
    // one before.
    tap(lesson(4));
    EXPECT_FALSE(screen().findNode("Player_Training_Text_01"));

    tap(lesson(3));
    tapOn(material());
    // Index 1 is the first source that is checked. It is tapped ten units from its right edge, to
    // show that the row as a whole leads to the match.
    const Node& source = *screen().get<Widget>("Item").parent()->children()[1];
    stage::tap(source.screenPoint({source.size().width - 10, 10})); // anywhere on it
    pass(1);
    EXPECT_EQ(SceneManager::state().cur_mode, scene_mode::pve_JRV);
}

}
