// Taps, drags and types on whatever is there, while the server refuses, dawdles and hangs up at random.
// Nothing may be reported, every screen must lead back to the town, and what has been left must be freed.
//
// It goes on walks: from the town to anywhere, and back by the ways that screens offer. Users take turns. For
// longer runs, also with WINDOW=1136x640 and with MONKEY_SEASON=XMAS or NewYear before it:
//
//     MONKEY_SEED=7 MONKEY_WALKS=500 build-sanitized/tests/screens_tests --gtest_filter=Monkey*
//
// At its end such a run says which screens it has seen, and which not.
#include <array>
#include <csignal>
#include <cstdlib>
#include <ctime>
#include <deque>
#include <filesystem>
#include <iostream>
#include <map>
#include <optional>
#include <random>
#include <unistd.h>

#include "app/everything.h"
#include "app/open_screen.h"
#include "core/bridge.h"
#include "core/clock.h"
#include "core/log.h"
#include "core/text.h"
#include "engine/pictures/texture.h"
#include "engine/widgets/edit_box.h"
#include "foundation/scenes/scene_manager.h"
#include "hub/town/support.h"
#include "protocol/support.h"
#include "server/guilds.h"
#include "server/tables.h"
#include "tutorial/follow.h"

// Sanitized builds have it.
extern "C" void __sanitizer_set_death_callback(void (*callback)()) __attribute__((weak));
extern "C" std::size_t __sanitizer_get_current_allocated_bytes() __attribute__((weak));

namespace {

constexpr int walksOfALife = 2;
constexpr int longestWalk = 120; // deeds
constexpr int patience = 800; // deeds on the way back, which can lead through the tutorial and a whole match
constexpr int longestHang = 90;    // seconds of real time for one deed, on the slowest machine
constexpr double lateness = 0.2;   // seconds of real time, for an answer
constexpr double impatience = 3;   // seconds of the game's time between two looks at the connection
constexpr double slow = 2;         // seconds of processor time for one deed
constexpr std::size_t memory = 16; // deeds that are told when something has broken

int setting(const char* name, int usual)
{
    const char* const given = std::getenv(name);
    return given ? std::atoi(given) : usual;
}

std::string_view textSetting(const char* name)
{
    const char* const given = std::getenv(name);
    return given ? given : "";
}

// --- users

void finishTutorial(server::User& user)
{
    user["guide"].set("user_guide_progress", int(GuideManager::mode::finish));
}

void giveMuch(server::User& user)
{
    user.info().set("level", server::setting("MAX_USER_LEVEL"));
    user.info().set("vip_level", 12);
    for (const int id : {server::id::diamonds, server::id::gold, server::id::honour, server::id::prestige,
             server::id::peakCoins, server::id::cityTokens, server::id::quizPoints, server::id::guildCoins,
             server::id::lottoSlips, server::id::refreshTickets})
        user.give(id, 10'000'000);
    for (const auto& [id, item] : server::table("item").fields())
        if (const int number = std::atoi(std::string(id).c_str()); number > 400'000 && number < 500'000)
            user.give(number, 30);
    user["equip"].set("max_equip_count", 300);
    for (const auto& [id, exchange] : server::table("equip_exchange").fields())
        user.give(std::atoi(std::string(id).c_str()), 1);
    int place = 0;
    for (const auto& [id, player] : server::table("player_data").fields())
        if (const int number = std::atoi(std::string(id).c_str()); ++place % 4 == 0 && !user.owns(number))
            user.sign(number);
    for (const auto& [id, piece] : server::table("equip").fields())
        if (++place % 5 == 0)
            user.give(std::atoi(std::string(id).c_str()), 1);
}

void leadAGuild(server::User& user)
{
    giveMuch(user);
    const server::Guild guild(user.world, server::guilds(user.world).at(1));
    if (guild.isFull())
        guild.list("members").clear(); // who played before him
    guild.admit(user.info()["user_id"].number(), server::position::president);
}

// As after the tutorial, with hardly anything.
void beginPoor(server::User& user)
{
    finishTutorial(user);
    user.info().set("user_name", "新人" + user.account);
    user.info().set("jrv_team_id", 16);
}

struct Beginning {
    std::string_view name, start; // a folder of server/start/
    void (*prepare)(server::User& user);
};
constexpr std::array<Beginning, 5> beginnings{{
    {"a president", "grown", leadAGuild},
    {"a newcomer", "newcomer", [](server::User&) {}},
    {"a grown club", "grown", [](server::User&) {}},
    {"a rich club", "grown", giveMuch},
    {"a poor club", "newcomer", beginPoor},
}};

// --- what has been done, for whoever wants to repeat it. A crash tells it, too.

std::deque<std::string>& trail()
{
    static std::deque<std::string>& trail = *new std::deque<std::string>;
    return trail;
}

std::string told()
{
    std::string told = "\nMONKEY_SEED=" + std::to_string(setting("MONKEY_SEED", 1)) + ", at last:";
    for (const std::string& deed : trail())
        told += "\n  " + deed;
    return told + "\n";
}

void tellAtTheEnd()
{
    const std::string last = told();
    [[maybe_unused]] const auto written = write(STDERR_FILENO, last.data(), last.size());
}

void tellOfAHang(int)
{
    constexpr std::string_view what = "\nThe last deed doesn't end.";
    [[maybe_unused]] const auto written = write(STDERR_FILENO, what.data(), what.size());
    tellAtTheEnd();
    std::abort();
}

// --- the monkey

class MonkeyTest : Edition, public InTownTest {
protected:
    MonkeyTest()
        : Edition(textSetting("MONKEY_SEASON"))
    {
        std::signal(SIGALRM, tellOfAHang);
        if (__sanitizer_set_death_callback)
            __sanitizer_set_death_callback(tellAtTheEnd);
        logging::setListener([this](std::string_view line) {
            if (line.starts_with("opens "))
                ++opened[std::string(line.substr(6))];
            if (isLong)
                std::cout << "log: " << line << "\n";
        });
        // Who leaves the game starts it again.
        bridge::answer("cTools", "exitGame_android", [](const Value&, const bridge::Callback&) {
            SceneManager::tranforScene(scene_mode::login, {}, {}, true);
            return bridge::Answer{true, {}};
        });
        server.world()->chance.randomseed(unsigned(seed));
    }

    void TearDown() override
    {
        alarm(0);
        if (__sanitizer_set_death_callback)
            __sanitizer_set_death_callback(nullptr);
        std::signal(SIGALRM, SIG_DFL);
        logging::setListener({});
        TownTest::TearDown();
    }

    int below(int limit) { return std::uniform_int_distribution(0, limit - 1)(chance); }
    bool oneIn(int times) { return below(times) == 0; }

    // --- lives
    void logIn() const
    {
        cNetwork::hooks().LoginManager.account = [this] { return cNetwork::Account{user, "", "test", ""}; };
        cNetwork::login();
        pass(2);
    }

    void beginLife(const Beginning& beginning)
    {
        user = std::to_string(++lives + 100);
        {
            const auto world = server.world();
            // As the server calls who comes through the channel "test".
            server::User person = world->addUser("test:" + user, std::string(beginning.start));
            beginning.prepare(person);
        }
        remember("begins as " + std::string(beginning.name));
        cNetwork::closeConnection();
        SceneManager::forgetUser();
        GuideManager::reset();
        SceneManager::tranforScene(scene_mode::login, {}, {}, true);
        pass(0.5);
        logIn();
    }

    // --- deeds
    void remember(const std::string& deed)
    {
        const double now = double(std::clock()) / CLOCKS_PER_SEC; // the game's own clock is set by hand
        if (isLong && now - std::exchange(lastDeed, now) > slow)
            std::cout << "slow: " << trail().back() << "\n";
        lastDeed = now;
        trail().push_back(stage::runningScene()->name() + ": " + deed);
        if (isLong)
            std::cout << trail().back() << "\n";
        if (trail().size() > memory)
            trail().pop_front();
        alarm(longestHang);
    }

    void makeTrouble()
    {
        constexpr std::array refusals{1201, 1202, 1212, 2011};
        switch (below(5)) {
        case 4:
            return oneIn(5)
                ? server.disconnect()
                : server.next({.before = server.frame("notify.GameInfoNotify", {{"euqip_bag_full", true}})});
        case 0:
            return server.next({.fail = refusals[std::size_t(below(4))]});
        case 1:
            return server.next({.delay = 0.02 * below(5)});
        case 2:
            return server.next({.split = true});
        default:
            if (oneIn(5))
                server.next({.cut = true});
        }
    }

    // Whatever is open then must stay true, and nothing may be called after it has gone.
    void meetCrisis()
    {
        switch (below(4)) {
        case 0: {
            remember("midnight");
            const auto now = clocks::date(clocks::now(), clocks::Zone::device);
            const int left = 24 * 3600 + 5 - (now.hour * 3600 + now.minute * 60 + now.second);
            server.world()->clock.advance(left);
            return clocks::advance(left);
        }
        case 1:
            remember("the next answer gets lost");
            return server.next({.cut = true});
        case 2:
            remember("the next answer comes too late");
            server.next({.delay = lateness});
            hurries = true;
            return;
        default:
            remember("somebody logs in as the same user");
            server.push("login.OfflineNotify", {{"result_id", 1}});
        }
    }

    Vec2 anywhere()
    {
        const Size size = stage::visibleSize();
        return stage::visibleOrigin() + Vec2{double(below(int(size.width))), double(below(int(size.height)))};
    }

    void type()
    {
        constexpr std::array<std::string_view, 8> texts{
            "12", "球王", "", "-1", "nan", "[ff0000]a[-]", "999999999999", "%s%n'\"\\"};
        const std::string_view text = texts[std::size_t(below(int(texts.size())))];
        remember("type " + std::string(text));
        stage::typeText(text);
    }

    void tap(Widget& widget, std::map<std::string, int>& taps)
    {
        const std::string path = pathOf(widget);
        ++taps[path];
        remember("tap " + path);
        const auto held = widget.weak_from_this();
        std::optional<FastWaits> fast;
        if (std::exchange(hurries, false))
            fast.emplace(impatience);
        tapOn(widget);
        fast.reset();
        const auto* const box = dynamic_cast<EditBox*>(held.lock().get());
        if (box && box->typing())
            type();
    }

    // Mostly from one thing to another.
    void dragAnything()
    {
        const std::vector<Widget*> widgets = touchable();
        const auto place = [&] {
            return widgets.empty() || oneIn(3) ? anywhere()
                                               : middleOf(*widgets[std::size_t(below(int(widgets.size())))]);
        };
        const Vec2 from = place(), to = place();
        remember(text::format("drag %.0f,%.0f %.0f,%.0f", {from.x, from.y, to.x, to.y}));
        drag(from, to);
    }

    // What has been tapped least.
    Widget* choose(std::map<std::string, int>& taps)
    {
        std::vector<Widget*> widgets = touchable();
        std::ranges::shuffle(widgets, chance);
        const auto least = std::ranges::min_element(
            widgets, {}, [&](const Widget* widget) { return taps[pathOf(*widget)]; });
        return least == widgets.end() ? nullptr : *least;
    }

    // Most of the town's buildings lie outside of the window.
    void visitAnything()
    {
        constexpr std::array<std::string_view, 12> places{"Panel_backToBack", "Panel_jrv_stadium",
            "Panel_team", "Panel_jrv_store", "Panel_qualifying", "Panel_battle_east_west", "Panel_equip_menu",
            "Panel_training_camp", "Panel_drink_factory", "Button_sanguo_chuanyu", "Panel_scout_center",
            "Panel_Club"};
        const auto* const place = std::ranges::min_element(places, {}, [&](std::string_view name) {
            return tapped[std::string(name)] * int(places.size()) + below(int(places.size()));
        });
        ++tapped[std::string(*place)];
        remember("visit " + std::string(*place));
        pass(0.4); // what he has tapped before may open now
        if (isInTown())
            visit(*place);
    }

    void act()
    {
        if (oneIn(12))
            makeTrouble();
        if (oneIn(50))
            meetCrisis();
        if (oneIn(200)) {
            remember("an hour later");
            server.world()->clock.advance(3600);
        }
        if (oneIn(12)) {
            dragAnything();
        } else if (oneIn(40)) {
            type();
        } else if (!GuideManager::state().guideLayer.expired() && !oneIn(4)) {
            remember("follow the guide");
            followGuide();
        } else if (isInTown() && !GuideManager::isGuide() && oneIn(3)) {
            visitAnything();
        } else if (Widget* const widget = oneIn(10) ? nullptr : choose(tapped)) {
            tap(*widget, tapped);
        } else {
            remember("tap anywhere");
            stage::tap(anywhere());
        }
        if (!oneIn(5)) // now and then he is faster than the game
            pass(oneIn(6) ? 1.2 : 0.2);
    }

    // --- the way back
    static bool isInTown()
    {
        const auto scene = stage::runningScene();
        const auto lies = [](const auto& child) { return dynamic_cast<const cUIBaseLayer*>(child.get()); };
        return scene->name() == "MainScene" && !cAlertLayer::isOpen()
            && std::ranges::none_of(scene->children(), lies) && !SceneManager::state().cur_layer.lock();
    }

    static bool leadsBack(const Widget& widget)
    {
        constexpr std::array<std::string_view, 10> names{
            "lose", "eturn", "back", "Back", "Sure", "Exit", "exit", "_No", "Cancel", "options"};
        return std::ranges::any_of(
            names, [&](std::string_view name) { return widget.name().find(name) != std::string::npos; });
    }

    // As somebody who wants nothing else: he looks for what closes the screen, then tries everything.
    bool findHome()
    {
        std::map<std::string, int> taps;
        for (int deed = 0; deed < patience; ++deed) {
            if (isInTown() || stage::closing())
                return true;
            if (stage::runningScene()->name() == "LoginScene") {
                remember("log in again");
                logIn();
                continue;
            }
            std::vector<Widget*> widgets = touchable();
            std::ranges::shuffle(widgets, chance); // an alert's two buttons have the same name
            const auto weight = [&](const Widget* widget) {
                return 3 * taps[pathOf(*widget)] + (leadsBack(*widget) ? 0 : 5);
            };
            const auto best = std::ranges::min_element(widgets, {}, weight);
            if (!GuideManager::state().guideLayer.expired() && deed % 4 != 3) {
                remember("follow the guide home");
                followGuide();
            } else if (best != widgets.end() && deed % 8 != 7) {
                tap(**best, taps);
            } else {
                remember("tap anywhere to get home");
                stage::tap(anywhere());
            }
            pass(widgets.size() < 3 ? 2 : 0.4);
        }
        return false;
    }

    void judge(const std::string& fault)
    {
        ADD_FAILURE() << fault << told();
        look("monkey-" + std::to_string(++faults));
    }

    void walk()
    {
        for (int deeds = below(longestWalk); deeds > 0 && errors.empty(); --deeds)
            if (act(); stage::runningScene()->name() == "LoginScene" && oneIn(8))
                break;
        const std::string furthest = stage::runningScene()->name();
        if (!findHome()) {
            judge("There is no way back from " + furthest);
            beginLife(beginnings[2]);
        }
        for (const std::string& error : errors)
            judge(error);
        errors.clear();
        server.requests(); // or it keeps them all
    }

    // The town is made anew, and nothing else may have stayed. Some screens keep a template or two for good.
    void lookForLeftovers()
    {
        SceneManager::tranforScene(scene_mode::main);
        pass(3);
        if (stage::runningScene()->name() != "MainScene")
            return;
        textures::dropUnused();
        const stage::Counts now = stage::counts();
        if (!atFirst)
            atFirst = now;
        const std::string counted = "nodes " + std::to_string(now.nodes) + " timers "
            + std::to_string(now.timers) + " textures " + std::to_string(now.textures) + " scenes "
            + std::to_string(now.scenes);
        if (now.nodes > atFirst->nodes + 200 || now.timers > atFirst->timers + 15
            || now.textures > atFirst->textures + 60 || now.scenes > atFirst->scenes)
            judge("More and more remains: " + counted);
        if (isLong)
            std::cout << counted << " megabytes "
                      << (__sanitizer_get_current_allocated_bytes
                                 ? __sanitizer_get_current_allocated_bytes() / 1'000'000
                                 : 0)
                      << std::endl;
    }

    // --- layouts that are damaged

    // Which layouts are read on that way: each has a field that layouts don't know, and complains of it.
    static std::vector<std::string> layoutsOn(const Way& way)
    {
        std::vector<std::string> read;
        logging::setListener([&](std::string_view line) {
            constexpr std::string_view start = "layout ", end = ": probe: unknown field";
            if (line.starts_with(start) && line.ends_with(end))
                read.emplace_back(line.substr(start.size(), line.size() - start.size() - end.size()));
        });
        files::forget();
        go(way);
        logging::setListener({});
        return read;
    }

    // Without the layouts of the login and the town, which lead back to each other. Long runs also try the
    // buttons.
    std::map<std::string, Way> waysToLayouts()
    {
        for (const auto& entry : std::filesystem::directory_iterator(BUILD_DIR "/kit")) {
            const std::string name = entry.path().filename(), text = files::read(name).value_or("");
            if (name.ends_with(".json") && text.find("\"root\"") != std::string::npos)
                files::write("tmp/" + name, "{\"probe\":0," + text.substr(text.find('{') + 1));
        }
        const std::vector<std::string> usual = layoutsOn({"main"});
        std::map<std::string, Way> ways;
        const auto add = [&](const Way& way) {
            for (const std::string& layout : layoutsOn(way))
                if (std::ranges::find(usual, layout) == usual.end())
                    ways.emplace(layout, way);
            findHome();
        };
        for (const std::string& screen : everyScreen())
            add({screen});
        for (const std::string& screen : isLong ? everyScreen() : std::vector<std::string>()) {
            go({screen});
            const std::size_t buttons = std::min<std::size_t>(touchable().size(), 16);
            for (std::size_t button = 0; button < buttons; ++button)
                add({screen, button});
        }
        errors.clear();
        return ways;
    }

    const int seed = setting("MONKEY_SEED", 1);
    const bool isLong = std::getenv("MONKEY_WALKS");
    double lastDeed = clocks::processor();
    std::mt19937 chance{unsigned(seed)};
    bool hurries = false; // the next tap's requests give up before their answers have come
    std::map<std::string, int> tapped, opened;
    std::string user;
    int lives = 0, faults = 0;
    std::optional<stage::Counts> atFirst;
};

TEST_F(MonkeyTest, NothingBreaksWhateverTheUserDoes)
{
    const int walks = setting("MONKEY_WALKS", 10);
    for (int n = 0; n < walks && faults < 20 && !stage::closing(); ++n) {
        if (n % walksOfALife == 0) {
            const Beginning& beginning = beginnings[std::size_t(n / walksOfALife + seed) % beginnings.size()];
            beginLife(beginning);
        }
        walk();
        if (n % 4 == 3 && !GuideManager::isGuide())
            lookForLeftovers();
    }
    EXPECT_FALSE(stage::closing()) << "The game has ended." << told();
    if (!isLong)
        return;
    for (const auto& [screen, times] : opened)
        std::cout << "opened " << screen << " " << times << "\n";
    for (const scene_mode mode : SceneManager::registeredScenes())
        if (!opened.contains("scene " + std::to_string(int(mode))))
            std::cout << "never opened scene " << int(mode) << "\n";
    for (const std::string& layer : SceneManager::registeredLayers())
        if (!opened.contains("layer " + layer))
            std::cout << "never opened layer " << layer << "\n";
}

// Each is missing once, on a way to where it is read.
TEST_F(MonkeyTest, NoDamagedLayoutLocksTheUserIn)
{
    beginLife(beginnings[2]);
    files::insertSearchPath(files::writableFolder() + "tmp/");
    for (const auto& [layout, way] : waysToLayouts()) {
        const std::string file = "tmp/" + layout, sound = files::read(file).value_or("");
        files::write(file, "damaged");
        files::forget();
        remember("opens " + way.screen + " without " + layout);
        go(way);
        if (!findHome()) {
            judge("Without " + layout + " there is no way back from " + way.screen);
            beginLife(beginnings[2]);
        }
        errors.clear();
        files::write(file, sound);
        files::forget();
    }
}

}
