// The rules sheets, the offer of a ticket, and the drinks for a tired team.
#include "engine/texts/fonts.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/popups/popups.h"
#include "foundation/support.h"
#include "foundation/user/kept.h"

namespace {

using namespace Global_Config;

class PopupsTest : public GameTest {
protected:
    PopupsTest() { global_data::load(); }

    // Gives the drinks 403001 to 403003 their counts. A count of zero still gets an entry, unlike
    // a drink that is missing from the list.
    static void holdDrinks(const std::array<int, 3>& counts) // small, middle, large
    {
        const Value items = Value::list();
        for (int n = 0; n < 3; ++n)
            items.push({{"item_template_id", 403001 + n}, {"item_count", counts[std::size_t(n)]}});
        kept::takeItems(items);
    }
    static std::string text(std::string_view name) { return stage::runningScene()->get<Widget>(name).text(); }
    // The shadow behind a popup serves as the sign that one is open.
    static bool open() { return stage::runningScene()->findNode("Background_Shadow") != nullptr; }
};

}

TEST_F(PopupsTest, TheRulesHaveRoomForEveryLine)
{
    const double lineHeight = Label("规", {.size = 24}).size().height;
    const Value rules = Value::record();
    // Takes the rules by reference, so the second call shows the rows that were added after the
    // first. The frames give the popup time to open.
    const auto show = [&]() -> const ScrollView& {
        showRule("争霸赛规则", rules);
        frames(15);
        return scene->get<ScrollView>("ScrollView");
    };
    const ScrollView& empty = show();
    // Without rules there is nothing to scroll, so the inner size must not shrink below the view.
    EXPECT_EQ(empty.innerSize(), empty.size());
    EXPECT_EQ(text("Text_Total_Title"), "争霸赛规则");

    std::string longRule; // two and a half lines
    const double width = empty.size().width - 10;
    // Measured with the font rather than by counting characters. At 2.5 widths the text needs
    // three lines.
    while (fonts::textWidth(longRule, "FZCuYuan.TTF", 24) < 2.5 * width)
        longRule += "规";
    for (int n = 1; n <= 20; ++n)
        rules.set(n, {{"rules", n % 2 == 0 ? longRule : "短"}});
    // The number 21 is missing, so reading stops there. What counts is ten long rules of three
    // lines and ten short ones of one: 30 + 10 = 40 lines.
    rules.set(22, {{"rules", "behind a gap"}});
    EXPECT_NEAR(show().innerSize().height, 40 * lineHeight, 1);
    tapOn("Button_Close");
    EXPECT_FALSE(open());
}

TEST_F(PopupsTest, TheRulesOfTheQuizFitTheirSheet)
{
    showRuleByContent();
    frames(15);
    const auto& view = scene->get<ScrollView>("ScrollView");
    const Node& content = *view.children().front();
    EXPECT_EQ(view.innerSize().height, 2 * content.size().height + 180);
    const Node& rules = *content.children().front();
    // The content hangs down from its position, so position less height is its lower edge. Adding
    // the bottom of the text within it gives the text's lowest point in the view, which must not
    // be below zero.
    EXPECT_GE(content.position().y - content.size().height + rules.box().bottom(), 0) << "nothing is cut off";
    tapOn("Button_Close");
    EXPECT_FALSE(open());
}

TEST_F(PopupsTest, OffersToBuyOrToUse)
{
    std::vector<std::string> done;
    int price = 50;
    const auto offer = [&] {
        // Price and times come from a function, so the popup can ask for them again when the user
        // decides.
        showBuyItem(
            "403001",
            [&]() -> Value {
                return {{"price", price}, {"times", "2/3次"}};
            },
            [&] { done.push_back(open() ? "too early" : "buy"); }, [&] { done.emplace_back("use"); });
        frames(15);
    };
    // He owns a different drink, 403002, so the count shown for 403001 has to be 0.
    kept::takeItems(Value::list({{{"item_template_id", 403002}, {"item_count", 4}}}));
    // The first button buys, the second uses and the third just closes, which is why three rounds
    // leave two entries. The entry "buy" also proves that the popup was gone before the callback
    // ran.
    for (const auto button : {"Button_Choose_01", "Button_Choose_02", "Button_Close"}) {
        offer();
        EXPECT_EQ(text("Text_Have_Value"), "0个");
        EXPECT_EQ(text("Text_Times_Value"), "2/3次");
        EXPECT_EQ(text("Label_money"), "50");
        tapOn(button);
        EXPECT_FALSE(open());
    }
    EXPECT_EQ(done, (std::vector<std::string>{"buy", "use"}));

    offer();
    // The price doubles while the popup is open. The first tap must not buy at a price the user
    // hasn't seen but show 100; the second tap then buys.
    price = 100; // while he reads
    tapOn("Button_Choose_01");
    frames(15);
    EXPECT_EQ(done.size(), 2U);
    EXPECT_EQ(text("Label_money"), "100");
    tapOn("Button_Choose_01");
    EXPECT_EQ(done.size(), 3U);

    // A change of scenes that fails leaves it there.
    offer();
    SceneManager::registerScene<BasicScene>(scene_mode::player_cover);
    // The refusal makes the change of scenes fail after it has begun, and the popup must still
    // react to its button.
    refused = {"role.RoleInfoReq"};
    SceneManager::tranforScene(scene_mode::player_cover);
    tapOn("Button_Close");
    EXPECT_FALSE(open());
}

TEST_F(PopupsTest, NamesTheDrinksThatATiredTeamNeeds)
{
    // Fixed energies replace those of the table, so the sums below can be checked by hand.
    const int energies[]{20, 50, 100};
    for (int i = 0; i < 3; ++i)
        global_data::item[403001 + i].set("PARAMETER", energies[i]);
    bool confirmed = false;
    // For 190 one large drink and two middle ones are named, 100 + 2 * 50 = 200. The small one
    // isn't needed, and the third middle one is left over.
    holdDrinks({1, 3, 1});
    showRoleEnergy(190, [&] { confirmed = true; });
    frames(15);
    EXPECT_EQ(text("Consume_Text_02"), "190");
    EXPECT_EQ(text("Consume_Text_04"), "1");
    EXPECT_EQ(text("Consume_Text_03"), "2");
    EXPECT_EQ(text("Consume_Text_08"), "0");
    tapOn("Button_Blue_Normal_Define");
    EXPECT_TRUE(confirmed);
    EXPECT_FALSE(open());

    // A small and a large drink give 120, short of 130. The popup then has no list of drinks, and
    // its button closes without confirming.
    holdDrinks({1, 0, 1});
    confirmed = false;
    showRoleEnergy(130, [&] { confirmed = true; });
    frames(15);
    EXPECT_FALSE(scene->findNode("Consume_Text_04"));
    tapOn("Button_Blue_Normal_Define");
    EXPECT_FALSE(confirmed);
    EXPECT_FALSE(open());
}

TEST_F(PopupsTest, AsksOnceForTheDrinks)
{
    // Nothing is known of the drinks yet, so the answer is no, and the items are requested from
    // the server a single time.
    EXPECT_FALSE(isPowerupFull(10));
    EXPECT_EQ(requests, std::vector<std::string>{"item.ItemInfoReq"});
}
