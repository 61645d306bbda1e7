// The peak form of a player: what it takes, what it brings, and how he gets it.
#include "engine/widgets/text_label.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/kept.h"
#include "modes/support.h"

namespace {

// Checks the layer in which a player is evolved with a card and fragments. Each test opens it
// through SceneManager for one role and item, then reads its widgets by name from the running
// scene. The server's stock and replies are arranged beforehand, and the outcome is checked on the
// screen, in the client's kept role and on the server.
constexpr int player = 100005, gpCard = 420015; // takes 60 fragments

class EvolutionTest : public ModeTest {
protected:
    // The player cover comes first because the layer is opened above it. The answer is what the
    // layer calls with the role once he is evolved; the tests that don't need it leave it empty.
    void open(const Value& subject, const SceneManager::Answer& answer = {})
    {
        SceneManager::tranforScene(scene_mode::player_cover);
        pass(1.5);
        server.requests();
        SceneManager::openLayer("PlayerGPLayer", subject, answer, 1);
        pass(0.1);
    }
    static Widget& widget(std::string_view name) { return stage::runningScene()->get<Widget>(name); }
    static bool isGrey(std::string_view icon)
    {
        // An icon is drawn grey by a shader program of its own, so having none set means that it
        // shows in full colour.
        return widget(icon).get<Widget>("Icon_Image").program() != nullptr;
    }
};

TEST_F(EvolutionTest, ItShowsWhatIsMissing)
{
    // Each of the first two cases lacks a single thing, one card or one fragment, so neither can
    // make up for the other. Only the third has enough of both.
    const struct {
        int cards, fragments;
        bool enough;
    } cases[]{{0, 60, false}, {1, 59, false}, {1, 60, true}};
    for (const auto& wanted : cases) {
        SCOPED_TRACE(wanted.fragments);
        // Gives the difference to reach the wanted count, which also takes a card away when the
        // case wants 0.
        server.user("1")->give(gpCard, wanted.cards - server.user("1")->count(gpCard));
        setRole(player, "same_role_num", wanted.fragments);
        open({{"id", player}, {"item", gpCard}});
        look("gp-" + std::to_string(wanted.cards) + "-" + std::to_string(wanted.fragments));
        EXPECT_EQ(text("Account"), std::to_string(wanted.fragments) + "/60");
        EXPECT_EQ(stage::runningScene()->get<TextLabel>("Account").style().colour,
            wanted.fragments < 60 ? mylib::redColor : mylib::greenColor);
        // Each icon goes grey for its own lack only: at 0 cards and 60 fragments the first is grey
        // and the second isn't.
        EXPECT_EQ(isGrey("Equipment1_bg"), wanted.cards == 0);
        EXPECT_EQ(isGrey("Equipment2_bg"), wanted.fragments < 60);
        EXPECT_EQ(widget("Button_Act").touchable(), wanted.enough);
    }
    // Continues on the layer of the last case, which is still open.
    tapOn("Image_Part2");
    look("gp-attributes");
    EXPECT_FALSE(widget("Player_GP_Part01").visible());
    EXPECT_EQ(text("Label_01"), "传球") << "the greatest gain";
}

TEST_F(EvolutionTest, HeIsEvolvedInAFlash)
{
    Value told;
    open({{"id", player}, {"item", gpCard}}, [&](const Value& role) { told = role; });
    // Only the next request is refused. He must stay as he was, the answer must not be called, and
    // the same button must work again afterwards.
    server.next({.fail = 1});
    tapOn("Button_Act");
    pass(0.5);
    tapOn("Button_Sure");
    pass(0.5);
    EXPECT_FALSE(told);

    // Read after the refusal, so that the gain below can come only from the second try.
    const double dunk = kept::role(player)["dunk"].number();
    tapOn("Button_Act");
    EXPECT_EQ(told["role_template_id"], Value(player));
    // Sixty fragments are spent, so the 4 that remain mean he had 64.
    EXPECT_EQ(kept::role(player)["same_role_num"], Value(4));
    EXPECT_GT(kept::role(player)["dunk"].number(), dunk);
    EXPECT_EQ(server.user("1")->count(gpCard), 0);
    // The layer outlives the reply for the flash and closes by itself: it is there right after the
    // tap and gone a second later.
    EXPECT_TRUE(stage::runningScene()->findNode("Player_GP"));
    pass(1);
    look("gp-flash");
    EXPECT_FALSE(stage::runningScene()->findNode("Player_GP"));

    // Opened once more for the evolved player, it has no button to act and no longer offers the
    // attributes to be tapped.
    open({{"id", player}, {"item", gpCard}});
    look("gp-evolved");
    EXPECT_FALSE(widget("Button_Act").visible());
    EXPECT_FALSE(widget("Image_Part1").visible());
    EXPECT_FALSE(widget("Image_Part2").touchable());
}

TEST_F(EvolutionTest, ALateReplyForAnotherPlayerIsNoFlash)
{
    constexpr int other = 100013;
    open({{"id", player}, {"item", gpCard}});
    // The reply names another role than the one the layer was opened for. The 999 is a mark that
    // would show at once if it were written to the wrong player.
    server.setReply("role.EvolutionGpRes",
        {{"role_info", {{"role_template_id", other}, {"gp_list", Value::list({gpCard})}, {"dunk", 999}}}});
    tapOn("Button_Act");
    pass(1);
    // The layer neither closes nor stays locked on a reply that isn't its own, and his own role
    // keeps its old values.
    EXPECT_TRUE(stage::runningScene()->findNode("Player_GP"));
    EXPECT_TRUE(widget("Button_Act").touchable()) << "he can try again";
    EXPECT_NE(kept::role(player)["dunk"], Value(999));
    EXPECT_TRUE(kept::role(player)["gp_list"].empty());
}

}
