// Whatever changes behind the client's back, as while an answer was lost: once the server has told all anew,
// every screen that `--open` knows shows what it would show if it were opened now.
//
//     RENEWAL="mail_layer 8" build/tests/screens_tests --gtest_filter='RenewalTest.*'
//
// tries only these. PICTURES=FOLDER leaves pictures of them before, after, and opened freshly.
#include <algorithm>
#include <cstdlib>
#include <map>
#include <regex>
#include <set>
#include <sstream>

#include "app/everything.h"
#include "app/open_screen.h"
#include "core/clock.h"
#include "engine/sprites/sprite.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/scenes/scene_manager.h"
#include "hub/town/support.h"
#include "protocol/support_doubt.h"
#include "server/ids.h"

namespace {

using Lines = std::vector<std::string>;

// These show a star that has come, and leave when it has, or whom a search has found.
const std::set<std::string> outcomes{"SnatchOpponentChooseLayer", "TeamPlayerUpStarLayer",
    "TeamPlayerUpgradeLayer", "TeamPlayerUpgradeSuccessLayer"};

// Clocks go on meanwhile.
std::string withoutTimes(const std::string& text)
{
    // The seconds are optional and taken along if they are there: "1:05:30" and "12:34" both
    // become "#", while "5:3" stays. The expression is static because it is compiled once and used
    // for every text.
    static const std::regex time("[0-9]+:[0-9]{2}(:[0-9]{2})?");
    return std::regex_replace(text, time, "#");
}

// Gives one line for what the node itself shows, and an empty one if it shows nothing. An enabled
// button named Button_Sure with the text OK becomes "Button_Sure OK on"; a picture follows in
// angle brackets.
std::string describe(const Node& node)
{
    std::string line;
    std::string picture;
    if (const auto* const widget = dynamic_cast<const Widget*>(&node)) {
        line = withoutTimes(widget->text());
        if (widget->kind() == WidgetKind::button || widget->kind() == WidgetKind::checkBox)
            line += widget->touchable() && widget->enabled() ? " on" : " off";
        // The percentage is cut to a whole number, so 49.2 and 49.9 count as the same.
        if (const auto* const bar = dynamic_cast<const LoadingBar*>(widget))
            line += " " + std::to_string(int(bar->percent())) + "%";
        if (const auto* const image = dynamic_cast<const Image*>(widget); image && image->picture())
            picture = image->picture()->name;
    } else if (const auto* const label = dynamic_cast<const Label*>(&node))
        line = withoutTimes(label->text());
    else if (const auto* const sprite = dynamic_cast<const Sprite*>(&node); sprite && sprite->picture())
        picture = sprite->picture()->name;
    if (!picture.empty())
        line += " <" + picture + ">";
    // Whether a node is grey is only told together with something else that it shows. A plain
    // container stays out of the comparison.
    return line.empty() ? "" : node.name() + " " + line + (node.program() ? " grey" : "");
}

// The town's news run over everything, and action points come back by themselves.
bool passes(const Node& node)
{
    return node.z() >= heights::overPopups || node.name() == "Label_cur";
}

void read(const Node& node, Lines& lines)
{
    // The node's whole subtree is left out with it, not just its own line.
    if (!node.visible() || node.opacity() == 0 || passes(node))
        return;
    if (std::string line = describe(node); !line.empty())
        lines.push_back(std::move(line));
    for (const auto& child : node.children())
        read(*child, lines);
}

Lines readAll(const Node& node)
{
    Lines lines;
    read(node, lines);
    // set_difference in difference() needs sorted lines. It also means that a mere change of order
    // among the nodes isn't noticed.
    std::ranges::sort(lines);
    return lines;
}

// Most of a scene's own pages are none, though they are screens, too: whoever sends news afterwards needs
// them.
std::shared_ptr<Node> uppermostPopup()
{
    const std::vector<std::shared_ptr<Node>> popups = renewal::popups();
    // Children are searched from the last one, which is drawn over the others, and the first
    // visible one that is registered as a popup is taken. Without one the result is null, which
    // ends the loop in readFromAbove.
    const auto& children = stage::runningScene()->children();
    for (auto child = children.rbegin(); child != children.rend(); ++child)
        if ((*child)->visible() && std::ranges::find(popups, *child) != popups.end())
            return *child;
    return nullptr;
}

// From the uppermost popup down to the scene. What is covered may wait until it is seen.
std::vector<Lines> readFromAbove()
{
    std::vector<Lines> screens;
    // Reading takes the screen apart: each popup is removed so that the one below is seen and has
    // 0.3 s to catch up. At most five are taken off, which also ends the loop if a popup keeps
    // coming back. The scene itself is always the last entry.
    for (auto popup = uppermostPopup(); popup && screens.size() < 5; popup = uppermostPopup()) {
        screens.push_back(readAll(*popup));
        popup->removeSelf();
        pass(0.3);
    }
    screens.push_back(readAll(*stage::runningScene()));
    return screens;
}

std::string difference(const Lines& now, const Lines& fresh)
{
    Lines old, missing;
    // Both lists have to be sorted. Repeated lines are counted: if one stands three times in now
    // and twice in fresh, it is reported once as "shows". An empty result means that both show the
    // same.
    std::ranges::set_difference(now, fresh, std::back_inserter(old));
    std::ranges::set_difference(fresh, now, std::back_inserter(missing));
    std::string text;
    for (const std::string& line : old)
        text += "\n  shows   " + line;
    for (const std::string& line : missing)
        text += "\n  instead " + line;
    return text;
}

class RenewalTest : public InTownTest {
protected:
    RenewalTest() { server.user("1")->give(server::id::diamonds, 5000); }

    // The server's clock stands still while the client's goes on.
    void setClock()
    {
        const auto world = server.world();
        // Advances by the lead of the client: if it is at 130 and the server at 100, by 30. A
        // second call at the same moment changes nothing.
        world->clock.advance(clocks::now() - world->clock.now());
    }

    void open(const std::string& screen)
    {
        SceneManager::tranforScene(scene_mode::main);
        pass(0.5);
        // The clock is set before opening, so that the answers are reckoned from the client's
        // time, and again afterwards for the time that opening may have taken.
        setClock();
        app::openScreen(screen);
        setClock();
        pass(1);
    }

    // To and fro, so that nothing grows out of bounds.
    void changeRecords(int by)
    {
        // The records are changed in the server's own data and no message is sent, so the client
        // learns of it only through tellAnew(). Values are shared, which is why setting a field of
        // a const record works.
        const server::User user = *server.user("1");
        const auto add = [by](const Value& record, std::string_view field, int times = 1) {
            // With times = 3, a count of 5 becomes 8 for by = 1, and 5 again for by = -1.
            record.set(field, record[field].integer() + by * times);
        };
        for (const Value& role : user.list("role", "role_info_vec")) {
            add(role, "level");
            // Players without stars stay without them, in both directions.
            if (role["stars"].integer() > 0)
                add(role, "stars");
        }
        for (const Value& item : user.list("item", "item_info_vec"))
            add(item, "item_count", 3);
        for (const Value& piece : user.list("equip", "equip_info_vec"))
            add(piece, "level");
        for (const Value& skill : user.list("skill", "skill_info_vec"))
            add(skill, "level");
        for (const Value& tactic : user.list("tactics", "tactics_info_vec"))
            add(tactic, "level");
        for (const std::string_view field : {"level", "coin", "gift_money", "prestige", "sanguo_token"})
            add(user.info(), field);
        add(user["league"]["panel"], "current_score");
        for (const auto& [deed, count] : user["task"]["deeds"].fields())
            user["task"]["deeds"].set(deed, count.integer() + 3 * by);
        // Flags and the counters of the day aren't added to but set: read, signed and 1 for by =
        // 1, and unread, unsigned and 0 for by = -1.
        for (const Value& mail : user.list("mail", "mail_list"))
            mail.set("has_read", by > 0);
        for (const std::string_view counter :
            {"arena_matches", "arena_purchases", "buy_coin_count", "buy_action_point_count", "contests",
                "contest_tickets", "guild_sponsorships", "ladder_tries", "snatches", "tickets_bought",
                "tickets_used", "vip_trials", "vip_trials_bought", "st_buy_cnt"})
            user.today().set(counter, int(by > 0));
        user.today().set("signed", by > 0);
    }

    void tellAnew()
    {
        // The clock comes first, since the answers that end the doubt may depend on the server's
        // time.
        setClock();
        raiseDoubt();
        EXPECT_TRUE(endDoubt());
        pass(1);
    }

    static Lines screens()
    {
        Lines names;
        // Names are separated by blanks, so "mail_layer 8" gives two. An unset variable is
        // replaced by "", as a string can't be made from a null pointer.
        std::istringstream given(std::getenv("RENEWAL") ? std::getenv("RENEWAL") : "");
        for (std::string name; given >> name;)
            names.push_back(name);
        // Names that were asked for are taken as they are, so the battle, which is left out below,
        // can still be tried on its own.
        if (!names.empty())
            return names;
        names = everyScreen();
        std::erase(names, std::to_string(int(scene_mode::battle)));
        return names;
    }
};

TEST_F(RenewalTest, EveryScreenShowsWhatItWouldShowIfItWereOpenedNow)
{
    int by = 1;
    for (const std::string& screen : screens()) {
        if (outcomes.contains(screen))
            continue;
        SCOPED_TRACE(screen);
        open(screen);
        look(screen + "-1-before");
        // The direction turns with each screen that is tried: +1, -1, +1 and so on. Screens that
        // are skipped above don't turn it, so the records never drift further than one step.
        changeRecords(std::exchange(by, -by));
        tellAnew();
        look(screen + "-2-told");
        const std::vector<Lines> now = readFromAbove();
        // The records aren't touched between the two readings, so this opening shows what the
        // renewed screen should have shown. It also brings back the popups that readFromAbove has
        // removed.
        open(screen);
        look(screen + "-3-fresh");
        const std::vector<Lines> fresh = readFromAbove();
        EXPECT_EQ(now.size(), fresh.size());
        // A differing number of popups has been reported already; only the levels that both have
        // are compared, from the uppermost down.
        for (std::size_t n = 0; n < std::min(now.size(), fresh.size()); ++n)
            EXPECT_EQ(difference(now[n], fresh[n]), "") << "the " << n + 1 << ". from above";
    }
}

// It comes to everybody every day.
TEST_F(RenewalTest, NothingMovesWhenNothingHasChanged)
{
    for (const std::string& screen : screens()) {
        SCOPED_TRACE(screen);
        open(screen);
        // This is a copy, not a reference, because the scene's list may change. It also keeps the
        // old nodes alive, so that a new one can't turn up at the same address and pass for the
        // old.
        const std::vector<std::shared_ptr<Node>> before = stage::runningScene()->children();
        tellAnew();
        const std::vector<std::shared_ptr<Node>>& now = stage::runningScene()->children();
        // Screens are compared by identity: one that was replaced by an equal one fails, too.
        // Children that aren't screens may go.
        EXPECT_TRUE(std::ranges::all_of(before, [&](const std::shared_ptr<Node>& child) {
            return !dynamic_cast<const Screen*>(child.get()) || std::ranges::find(now, child) != now.end();
        }));
    }
}

}
