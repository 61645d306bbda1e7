// Gift codes: what the server gives for them, and what it refuses.
#include "app/support.h"
#include "engine/edit_box.h"

namespace {

class GetPackageTest : public TownTest {
protected:
    GetPackageTest()
    {
        SceneManager::openLayer("GetPackageLayer");
        pass(0.5);
    }

    static EditBox& code() { return stage::runningScene()->get<EditBox>("Code"); }
    bool asked() { return !server.requests().empty(); }
};

TEST_F(GetPackageTest, ACodeIsRedeemedOnce)
{
    asked();
    tapOn("Button_Sure");
    EXPECT_FALSE(asked()) << "without a code";

    const Value gifts
        = Value::list({{{"res_id", 1}, {"res_val", 500}}, {{"res_id", 403001}, {"res_val", 2}}});
    server.setReply("exchange.ExchangeCodeActiveRes", {{"res_value_list", gifts}});
    tapOn(code());
    stage::typeText("GIFT2015");
    stage::frame();
    look("code");
    tapOn("Button_Sure");
    pass(1);
    look("gifts");
    EXPECT_EQ(code().text(), "");
    tapOn("Button_Close");
    EXPECT_FALSE(stage::runningScene()->find<Widget>("Code"));
}

TEST_F(GetPackageTest, ARefusedCodeStaysToBeCorrected)
{
    tapOn(code());
    stage::typeText("GIFT");
    stage::frame();
    server.next({.fail = 1});
    tapOn("Button_Sure");
    EXPECT_EQ(code().text(), "GIFT");
}

}
