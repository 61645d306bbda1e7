// Gift codes: what the server gives for them, and what it refuses.
#include "app/support.h"
#include "engine/widgets/edit_box.h"

namespace {

class GetPackageTest : public TownTest {
protected:
    GetPackageTest()
    {
        SceneManager::openLayer("GetPackageLayer");
        pass(0.5);
    }

    static EditBox& code() { return stage::runningScene()->get<EditBox>("Code"); }
    // Whether requests came since the last call. Reading them empties the list.
    bool asked() { return !server.requests().empty(); }
};

TEST_F(GetPackageTest, ACodeIsRedeemedOnce)
{
    // Forgets the requests that were sent before the test, so that the next check sees the
    // button's alone.
    asked();
    tapOn("Panel_Exchange/Button_Sure");
    EXPECT_FALSE(asked()) << "without a code";

    const int gold = server.user("1")->count(server::id::gold);
    tapOn(code());
    stage::typeText("JIAYOU");
    stage::frame();
    look("code");
    tapOn("Panel_Exchange/Button_Sure");
    pass(1);
    look("gifts");
    // An accepted code is cleared from the field, while a refused one, as in the next test, stays
    // there.
    EXPECT_EQ(code().text(), "");
    EXPECT_GT(server.user("1")->count(server::id::gold), gold);
    tapOn("Panel_Exchange/Button_Close");
    EXPECT_FALSE(stage::runningScene()->find<Widget>("Code"));
}

TEST_F(GetPackageTest, ARefusedCodeStaysToBeCorrected)
{
    tapOn(code());
    stage::typeText("GIFT");
    stage::frame();
    tapOn("Panel_Exchange/Button_Sure");
    EXPECT_EQ(code().text(), "GIFT");
}

}
