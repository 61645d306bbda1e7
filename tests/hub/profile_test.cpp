// The user's profile: what it tells of him, his portrait, settings and guild.
#include "app/support.h"
#include "core/bridge.h"
#include "engine/stage/audio.h"
#include "engine/widgets/button.h"
#include "engine/widgets/image.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/data/global_data.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "protocol/hooks.h"

namespace {

// Wider than 32 bits but well below 2^53, so a double holds it exactly. The profile has to print
// it digit for digit as 100200300001, without rounding or an exponent.
constexpr double guild = 100200300001;

// Opens the profile over the running town and checks its labels against the game's tables, the
// answers kept by the client and the test server's own records. A test first changes the server's
// user, then calls open(), because the client learns of the change only by asking again. Questions
// and notices share one box: alert() reads it and presses the left button, confirm() presses the
// right one without reading.
class ProfileTest : public TownTest {
protected:
    // As the town does it.
    void open()
    {
        // Has to be sent first: the next line already reads the guild id from the answer that this
        // request leaves behind. With a guild_id of 0 no association is asked for.
        SceneManager::sendMessage("user.UserInfoReq");
        if (const Value id = kept::userInfo()["guild_id"]; id.number() > 0)
            SceneManager::sendMessage("association.FindAssociationReq", {{"association_id", id}});
        SceneManager::openLayer("userInfoLayer");
        pass(0.1);
        // Throws away the requests made by opening, so that a later check for an empty list speaks
        // only of what the test did itself.
        server.requests();
    }

    static bool isOpen() { return stage::runningScene()->find<Widget>("Player_Information") != nullptr; }
    static bool isShown(std::string_view name) { return stage::runningScene()->get<Widget>(name).visible(); }
    static std::string fact(int number)
    {
        // The number becomes part of the widget's path: fact(2) reads
        // Player_Information/Player_Inforamtion_02_1. The spelling belongs to the path, and the
        // fixed 0 leaves room for one digit only.
        return text("Player_Information/Player_Inforamtion_0" + std::to_string(number) + "_1");
    }
    // On a notice this just acknowledges. On a question it also declines, since Button_Sure is the
    // left button there, so a test can read a question and find nothing changed.
    static std::string alert()
    {
        pass(0.5); // it pops in
        // Copied before the tap, because the tap closes the box to which the words belong.
        const std::string words = text("Mention_Text");
        tapOn("Button_Sure");
        return words;
    }
    // The left button cancels, and the right one is drawn later.
    static void confirm()
    {
        pass(0.5);
        const Widget& cancel = stage::runningScene()->get<Widget>("Button_Sure");
        // The right button is reached by drawing order, as the last child of the parent that both
        // share. Whatever is added behind it in that parent would be tapped in its place.
        tapOn(*cancel.parent()->children().back());
        pass(0.1);
    }
};

TEST_F(ProfileTest, TellsWhoTheUserIs)
{
    open();
    look("profile");
    EXPECT_EQ(text("Player_Name"), "篮球经理");
    EXPECT_EQ(fact(2), global_data::all_club_data[11]["CLUB"].text());
    EXPECT_EQ(fact(3), "32");
    // The table row is the user's level, the 32 that fact(3) shows, so the label reads 100 of what
    // that level needs.
    EXPECT_EQ(fact(4), "100/" + global_data::exp[32]["exp"].text());
    const Value reached = SceneManager::getKeepData("task.AchievementInfoRes")["finish_num"];
    // Rules out zero, for 0/0 is also what the profile shows when it knows nothing about the
    // achievements.
    EXPECT_GT(reached.number(), 0);
    EXPECT_TRUE(fact(5).starts_with(reached.text() + "/")) << fact(5);
    EXPECT_EQ(fact(7), "");

    // The id stands in characters of their own, coloured by their kind.
    std::string id;
    const Widget& hidden = stage::runningScene()->get<Widget>("Player_Inforamtion_01_1");
    // Each sign is a label of its own, so the id is put together child by child. A child that is
    // no TextLabel makes the cast throw and fails the test.
    for (const auto& sign : hidden.parent()->children().back()->children())
        id += dynamic_cast<const TextLabel&>(*sign).text();
    EXPECT_EQ(id.size(), 12u) << id;
    EXPECT_EQ(id.back(), '=');
    tapOn("Button_Information_01");
    EXPECT_EQ(alert(), "复制ID成功");

    tapOn("Information_Button_07");
    look("staff");
    // The path names the panel because the profile has a Button_39 of its own, which would close
    // the wrong window.
    tapOn("Panel_Staff/Button_39");
    tapOn("Information_Button_06");
    EXPECT_TRUE(isShown("Panel_Exchange"));
}

TEST_F(ProfileTest, AchievementsMayBeUnknown)
{
    server.next({.fail = 1}); // the only thing that it asks for
    // Opened directly and not by open(), whose user.UserInfoReq would use up the failure that was
    // queued for the achievements.
    SceneManager::openLayer("userInfoLayer");
    EXPECT_EQ(fact(5), "0/0");
    alert();
    tapOn("Panel_Profile/Button_39");
    EXPECT_FALSE(isOpen());

    // Both are set before open(), which fetches the user anew. At level 1 the count stays at 0/0
    // although no request fails this time.
    server.user("1")->info().set("level", 1);
    server.user("1")->info().set("head", 11);
    open();
    look("profile-newcomer");
    EXPECT_EQ(fact(5), "0/0") << "not open yet";
}

TEST_F(ProfileTest, GiftCodesAndAccountsAreNotForEverybody)
{
    const auto module = [](int state) { return Value{{"module_id", 1118}, {"module_state", state}}; };
    // The same module is listed twice, first with state 1 and then with 0. The button must follow
    // the second entry and stay hidden.
    SceneManager::keepData("UserModuleInfoRes", Value::list({module(1), module(0)}));
    cNetwork::hooks().LoginManager.isTemp = [] { return true; };
    std::vector<Value> opened;
    // A bare node takes the place of the real layer and notes the argument it was opened with, so
    // the test can tell both how often and in which mode.
    SceneManager::registerLayer("register_layer", [&](const Value& mode, const SceneManager::Answer&) {
        opened.push_back(mode);
        return std::make_shared<Node>();
    });
    open();
    look("profile-guest");
    EXPECT_FALSE(isShown("Information_Button_06")) << "the last entry counts";
    tapOn("Information_Button_03");
    EXPECT_FALSE(isOpen());
    // Exactly one opening, with mode 1. A second one would make the list longer and fail as well.
    EXPECT_EQ(opened, std::vector<Value>{1});

    cNetwork::hooks().LoginManager.isTemp = [] { return false; };
    open();
    EXPECT_FALSE(isShown("Information_Button_03"));
}

TEST_F(ProfileTest, AMemberCanLeaveHisGuild)
{
    server.user("1")->info().set("guild_id", guild);
    open();
    look("profile-guild");
    EXPECT_EQ(fact(6), "街头传奇");
    EXPECT_EQ(fact(7), "100200300001");
    EXPECT_TRUE(isShown("Button_Guild_Out"));

    tapOn("Button_Information_02");
    EXPECT_EQ(alert(), global_data::game_text["GUILD_QUIT_CONFIRM"]["TEXT"].text());
    EXPECT_TRUE(server.requests().empty()) << "cancelled";
    tapOn("Button_Information_02");
    // Queued while the question is already on the screen, so it strikes the request that confirm()
    // releases. The profile must stay open after it, and the second try goes through.
    server.next({.fail = 1});
    confirm();
    EXPECT_TRUE(isOpen());
    alert();
    tapOn("Button_Information_02");
    confirm();
    EXPECT_FALSE(isOpen());
    // Leaving has to reach both sides: the client's kept answer here and the server's record on
    // the next line.
    EXPECT_EQ(kept::userInfo()["guild_id"], Value(0));
    EXPECT_EQ(server.user("1")->info()["guild_id"], Value(0));

    server.user("1")->info().set("guild_id", guild); // which lets him in while he is in the town
    // The kept answer still says 0 from the quitting above, so the guild's name can appear only if
    // this tap asks the server for the user again.
    tapOn("ImageView_user_touxiang");
    pass(0.1);
    EXPECT_EQ(fact(6), "街头传奇");
    tapOn("Button_39");

    server.user("1")->info().set("guild_id", 7); // that one is gone
    SceneManager::tranforScene(scene_mode::main);
    pass(1);
    tapOn("ImageView_user_touxiang");
    pass(0.1);
    EXPECT_TRUE(isOpen());
    tapOn("Button_39");
    // Cleared on the server before open(), which then finds no guild and sends no association
    // request.
    server.user("1")->info().set("guild_id", 0);

    int searches = 0;
    SceneManager::registerScene(scene_mode::noGuild, [&](const Value&, const Value&) {
        ++searches;
        return std::make_shared<BasicScene>();
    });
    open();
    EXPECT_TRUE(isShown("Button_Guild_In"));
    tapOn("Button_Information_02");
    // The button that made a member leave now takes a user without a guild to the search, and one
    // tap enters that scene once.
    EXPECT_EQ(searches, 1);
}

TEST_F(ProfileTest, ThePortraitIsOneOfTheBestPlayers)
{
    // Changes only those owned players whose template has rank_id 1; the others keep their stars.
    // With 0 stars there is no portrait to choose, with 2 there is.
    const auto ownedStars = [&](int stars) {
        for (const Value& role : server.user("1")->list("role", "role_info_vec"))
            if (global_data::player_data[role["role_template_id"]]["rank_id"] == Value(1))
                role.set("stars", stars);
    };
    ownedStars(0);
    open();
    tapOn("Information_Button_05");
    look("portraits-none");
    EXPECT_FALSE(isShown("Mention_Text")) << "its words are coloured";
    alert();
    EXPECT_TRUE(isOpen());

    ownedStars(2);
    tapOn("Information_Button_05");
    pass(0.1);
    look("portraits");
    EXPECT_FALSE(isOpen());
    const auto& heads = stage::runningScene()->get<ScrollView>("Panel_Heads/ScrollView").children();
    // Has to stop the test on failure, since back() is called on this list below and must not meet
    // an empty one.
    ASSERT_FALSE(heads.empty());
    const int before = cUserData::user().user_portrait_id;
    tapOn(heads.back()->get<Widget>("Players_Avatar_Background_1_0"));
    // Reading the question also cancels it, so the portrait on the next line is still the former
    // one. The same tap is then repeated and confirmed.
    EXPECT_EQ(alert(), "确定更换头像么?");
    EXPECT_EQ(cUserData::user().user_portrait_id, before);
    tapOn(heads.back()->get<Widget>("Players_Avatar_Background_1_0"));
    confirm();
    EXPECT_EQ(alert(), "更换头像成功");
    EXPECT_EQ(cUserData::user().user_portrait_id, server.user("1")->info()["head"].integer());
}

TEST_F(ProfileTest, SettingsAreHeardAndKept)
{
    open();
    tapOn("Information_Button_02");
    pass(0.1);
    look("settings");
    EXPECT_EQ(text("CheckBox_Music/Label_Text"), "ON");
    tapOn("CheckBox_Music");
    tapOn("CheckBox_Sound");
    look("settings-off");
    EXPECT_EQ(text("CheckBox_Music/Label_Text"), "OFF");
    EXPECT_EQ(text("CheckBox_Sound/Label_Text"), "OFF");
    EXPECT_TRUE(audio::musicPlaying()) << "only paused";
    // Reads the settings back from what was saved, so the next line proves that the two taps were
    // stored and not just held in memory.
    cGameSave::reload();
    EXPECT_FALSE(cGameSave::settings().bMusic || cGameSave::settings().bSfx);

    // Drops the paused track. Switching the music on can then not resume it and has to start it
    // afresh.
    soundManager::stopBackgroundMusic();
    tapOn("CheckBox_Music");
    EXPECT_TRUE(audio::musicPlaying()) << "from its beginning";
    tapOn("Panel_Title/Button_Close");
    EXPECT_FALSE(stage::runningScene()->find<Widget>("Panel_Upper"));
    EXPECT_TRUE(isOpen());
}

}
