// Who waits for a name is called once, after the request that it waits for.
#include "foundation/scenes/notification_center.h"

#include "foundation/support.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Registers observers under short names and checks who hears posts that come at once or with a
// delay. Each observer writes its own label and the sender's text into one list, so the list shows
// who was called, in which order and how often.
struct NotificationTest : StageTest {
    NotificationTest() { NotificationCenter::initNotificationCenter(); }

    void waitFor(std::string_view name, const std::string& as)
    {
        NotificationCenter::registeObserver(
            {scene, [this, as](Node&, const Value& sender) { heard.push_back(as + " " + sender.text()); },
                std::string(name)});
    }

    std::vector<std::string> heard;
};

}

TEST_F(NotificationTest, CallsAllThatWaitForTheNameOnce)
{
    waitFor("a", "first");
    waitFor("b", "other");
    waitFor("a", "second");
    NotificationCenter::postNotification("nobody", "net");
    NotificationCenter::postNotification("a", "net");
    // The first post has used up both observers of "a", so this one adds nothing.
    NotificationCenter::postNotification("a", "net");
    EXPECT_THAT(heard, ElementsAre("first net", "second net"));
    waitFor("a", "third");
    waitFor("a", "fourth");
    NotificationCenter::removeObserver("a");
    // Removal by name took "third" and "fourth" together; the one left is "other", whose name was
    // never posted.
    EXPECT_EQ(NotificationCenter::getObserverNum(), 1);
}

TEST_F(NotificationTest, DelayedPostsComeOneATickAndNeedASender)
{
    for (const auto* name : {"a", "b", "c"})
        waitFor(name, name);
    NotificationCenter::postNotificationWithDelay("a", {});
    NotificationCenter::postNotificationWithDelay("b", "net");
    NotificationCenter::postNotificationWithDelay("c", "net");
    EXPECT_THAT(heard, IsEmpty());
    std::vector<std::size_t> counts;
    for (int frame = 0; frame < 4; ++frame) {
        stage::frame();
        counts.push_back(heard.size());
    }
    // A count of 1 after some frame proves that "b" and "c" didn't arrive in the same one. The 0
    // shows that the first frame brings nothing yet.
    EXPECT_THAT(counts, testing::IsSupersetOf({0u, 1u, 2u}));
    EXPECT_THAT(heard, ElementsAre("b net", "c net"));
}
