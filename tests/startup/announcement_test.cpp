// The announcement at the login: whom it is for, and how its text is written.
#include "startup/announcement.h"

#include "core/codecs.h"
#include "startup/support.h"

namespace {

// Each test hands the web server a reply for requestAnnouncement() and compares the text that the
// running scene then shows. All of them go through shown(), which queues the reply, waits, reads
// the box and closes it, so that one test can call it several times. An empty text stands for no
// announcement.
struct AnnouncementTest : StartTest {
    // The text that is shown for a reply, "" when none is.
    std::string shown(const std::string& reply, int status = 200)
    {
        server.web().next("/show_game_post.php", {.status = status, .body = reply});
        requestAnnouncement();
        happens([&] { return !server.web().requests().empty(); });
        // The server has seen the request, but its reply may still be on the way. Without this
        // pause a late reply would give "", just like a missing announcement.
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        pass(0.5);
        const auto* list = stage::runningScene()->find<Widget>("Post_0/ScrollView");
        const std::string text = list ? list->get<TextLabel>("").text() : "";
        if (list) {
            look("announcement-" + std::to_string(text.size()));
            tapOn("Button_OK");
        }
        return text;
    }
};

}

TEST_F(AnnouncementTest, TheFirstOneForTheChannelIsShown)
{
    const std::string others = R"({"channel":"360,uc","wd_content":"other"},)";
    EXPECT_EQ(shown("[" + others
                  + R"({"channel":"uc,plon","wd_content":"ours"},{"channel":"plon","wd_content":"x"}])"),
        "ours");
    // The names between the commas are compared whole: "uc,plon" is for "plon", "plon_appstore"
    // isn't.
    EXPECT_EQ(shown("[" + others + R"({"channel":"plon_appstore","wd_content":"x"}])"), "");
    bridge::settings().paymentChannel = "appstore";
    EXPECT_EQ(
        shown(R"([{"channel":"plon","wd_content":"x"},{"channel":"plon_appstore","wd_content":"store"}])"),
        "store");
}

TEST_F(AnnouncementTest, WhateverIsWrongShowsNothing)
{
    const std::string right = R"([{"channel":"plon","wd_content":"x"}])";
    EXPECT_EQ(shown(" " + right), "");
    EXPECT_EQ(shown(right, 500), "");
    EXPECT_EQ(shown("[{"), "");
    EXPECT_EQ(shown("[1,[]]"), "");
}

TEST_F(AnnouncementTest, TextsAreShownAsTheyWereWritten)
{
    // The text is decoded in layers: "%26amp%3Blt%3B" becomes "&amp;lt;", then "&lt;", then "<". A
    // "+" becomes a blank.
    EXPECT_EQ(
        shown(
            R"([{"channel":"plon","wd_content":"a+b%26amp%3Blt%3B%0A%26quot%3B%26%23039%3B%26nbsp%3B%5Bff0000%5D"}])"),
        "a b<\n\"' [ff0000]");
    std::string verse;
    for (int line = 1; line <= 40; ++line)
        verse += "第" + std::to_string(line)
            + "行：为了总冠军，每一位经理都要认真安排训练、阵容和战术，不能松懈。\n";
    EXPECT_EQ(shown(R"([{"channel":"plon","wd_content":")" + codecs::urlEncode(verse) + R"("}])"), verse);
}
