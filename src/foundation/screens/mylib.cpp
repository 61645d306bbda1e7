/*
 * Small helpers for texts, lists, time, screens, labels and geometry, nearly all without state of
 * their own. The exception is the timer by which an error waits for the next frame. install must
 * run first for that: it hooks into the error reports, and from then on an error goes through the
 * timer to showAlert and on to the alert layer.
 */
#include "foundation/screens/mylib.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "core/bridge.h"
#include "core/log.h"
#include "core/text.h"
#include "engine/pictures/texture.h"
#include "engine/stage/stage.h"
#include "foundation/device/game_config.h"
#include "foundation/device/native.h"
#include "foundation/screens/alert_layer.h"

void DEBUG_LOG(std::string_view format, std::initializer_list<Value> values)
{
    if (cTools::isDebugVersion())
        logging::write(text::format(format, values));
}

namespace {

constexpr std::string_view errorText = "游戏出了点问题，\n请稍后再试。";

// Whoever can say more about an error shows an alert himself. It is open by the next frame, and one is
// enough.
void tellOfError()
{
    static TimerHandle nextFrame;
    // While the timer is pending, further errors start no other, so a burst within one frame leads
    // to one alert at most.
    if (!nextFrame.active())
        nextFrame = timers::after(0, [] {
            if (!cAlertLayer::isOpen())
                mylib::showAlert(errorText);
        });
}

// "" for what is no ordinary picture: folders that end in a digit hold the frames of one and the same thing.
std::string pictureName(const std::string& path)
{
    constexpr std::string_view digits = "0123456789", ending = ".png";
    constexpr std::string_view usual = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";
    const std::size_t slash = path.rfind('/');
    // The folder's last character decides: "ui/icons/star.png" goes on, "fx/fire2/star.png" gives
    // "". So does a path without a folder.
    if (slash == std::string::npos || slash == 0 || digits.find(path[slash - 1]) != std::string_view::npos)
        return "";
    const std::string name = path.substr(slash + 1);
    // The first unusual character must be the dot of the ending. In "star.png" it stands at 4,
    // which is 8 - 4; in "a.b.png" it stands at 1 instead of 3, so that name is refused.
    const bool ordinary
        = name.ends_with(ending) && name.find_first_not_of(usual) == name.size() - ending.size();
    return ordinary ? name : "";
}

}

namespace mylib {

void install()
{
    errors::setHook([](const std::string&) { tellOfError(); });
    const clocks::Date now = getServerTime();
    logging::write(text::format("服务器时间: %d-%02d-%02d %02d:%02d:%02d",
        {now.year, now.month, now.day, now.hour, now.minute, now.second}));
}

// --- texts and lists

std::vector<std::string> split(std::string_view text, std::string_view separators)
{
    std::vector<std::string> parts;
    for (std::size_t start = text.find_first_not_of(separators); start != std::string_view::npos;) {
        // Each character of separators splits by itself. For "a,,b" and "," the parts are "a" and
        // "b"; after the last part nothing is found, and min turns that into the text's end.
        const std::size_t end = std::min(text.find_first_of(separators, start), text.size());
        parts.emplace_back(text.substr(start, end - start));
        start = text.find_first_not_of(separators, end);
    }
    return parts;
}

int index(const Value& list, const Value& value)
{
    for (std::size_t place = 1; place <= list.size(); ++place)
        if (list.at(place) == value)
            return int(place);
    return -1;
}

Value sorted(const Value& list, const std::function<bool(const Value& a, const Value& b)>& before)
{
    std::vector<Value> items(list.begin(), list.end());
    // before must answer false for equal items, as the sort needs a strict order.
    std::ranges::stable_sort(items, before);
    Value result = Value::list();
    for (const Value& item : items)
        result.push(item);
    return result;
}

std::string showInt64(std::string_view bytes)
{
    constexpr std::string_view digits = "0123456789abcdef";
    std::string shown;
    for (const char byte : bytes) {
        // A plain char may be negative, and the shift would then give an index outside the digits.
        // The byte 0xAF becomes "af".
        const auto number = static_cast<unsigned char>(byte);
        shown += digits[number >> 4];
        shown += digits[number & 15];
    }
    return shown;
}

std::string convertNormalString2AtlasText(std::string_view characters, std::string_view text)
{
    std::string converted;
    for (const char character : text)
        if (const std::size_t place = characters.find(character); place != std::string_view::npos)
            converted += char('0' + place);
    return converted;
}

// --- time

clocks::Date getServerTime(double offset)
{
    // The offset loses its fraction: 1.9 counts as 1.
    return clocks::date(clocks::now() + std::int64_t(offset), clocks::Zone::server);
}

bool isSameDay(double first, double second)
{
    const auto day = [](double time) { return clocks::date(std::int64_t(time), clocks::Zone::server).day; };
    return day(first) == day(second);
}

TimerHandle callLater(std::function<void()> call, double seconds, std::string_view logName)
{
    logging::write("callLater  " + std::string(logName));
    return timers::after(seconds, std::move(call));
}

// --- screens

void showAlert(std::string_view text, std::function<void()> first, std::function<void()> second)
{
    cAlertLayer::showAlert(text, std::move(first), std::move(second));
}

void selfRemove(Node& node)
{
    // The node may be destroyed by this, so nothing touches it afterwards.
    node.removeSelf();
    logging::write("removed & cleanup");
}

Node& notificationNode()
{
    return stage::notificationNode();
}

void runScaleAction(Node& node)
{
    node.setScale(0);
    // Overshoots, dips and settles within 0.38 seconds. It ends at 1, whatever scale the node had
    // before.
    node.run(act::sequence({act::scaleTo(0.08, 1.1), act::scaleTo(0.15, 0.9), act::scaleTo(0.15, 1)}));
}

void growOpen(Widget& window, double seconds)
{
    constexpr double smallest = 0.1;
    constexpr int lowest = -100; // below all that a popup may lay behind its window
    if (auto* const shadow = window.find<Widget>("Background_Shadow")) {
        Node& layer = *window.parent();
        // The shadow moves from the window to the window's parent, or it would grow along. Its
        // place is converted by way of the screen while it still has its old parent. A window with
        // a shadow must already have been added somewhere.
        shadow->setPosition(layer.ownPoint(shadow->parent()->screenPoint(shadow->position())));
        layer.add(shadow->shared_from_this(), lowest);
    }
    // Read before shrinking, so a window at 0.8 starts at 0.08 and grows back to 0.8.
    const double scale = window.scaleX();
    window.setScale(scale * smallest);
    window.run(act::scaleTo(seconds, scale));
}

void runScaleFade(Node& node, std::function<void()> done)
{
    node.run(act::sequence({act::scaleTo(0.15, 0.45), act::call([&node, done = std::move(done)] {
                                node.removeSelf();
                                if (done)
                                    done();
                            })}));
}

// A picture of the same name in two folders was loaded once for each.
void checkCachedTexture()
{
    if (!cTools::isDebugVersion())
        return;
    logging::write("checkCachedTexture");
    std::map<std::string, int> found;
    bool leaks = false;
    std::string description;
    for (const std::string& path : textures::names()) {
        description += path + "\n";
        const std::string name = pictureName(path);
        // Only the second find reports a name, so three copies still give one line.
        if (name.empty() || ++found[name] != 2)
            continue;
        leaks = true;
        logging::write("texture leak:" + name);
    }
    if (!leaks)
        return;
    logging::write(description);
    bridge::call("AppController", "showAlert", {{"text", "有贴图缓存浪费 \n请通知前端程序\n"}});
}

std::string versionBuildTime()
{
    const bridge::Answer answer = bridge::call("AppController", "versionBuildTime", Value::record());
    return answer.made ? answer.result.text() : "unknown build time";
}

// --- labels and sprites

std::shared_ptr<Label> LabelOutline(std::string_view text, double size, Colour colour, Colour shadow)
{
    // At least 1, and whole: size 20 gives 1, size 100 gives 2.
    const double distance = std::max(1.0, std::floor(size / 40));
    return std::make_shared<Label>(text,
        TextStyle{.font = std::string(game_config::GAME_FONT),
            .size = size,
            .colour = colour,
            .shadow = Vec2{distance, -distance},
            .shadowColour = shadow});
}

void updateNumericalLabel(Widget& label, double value)
{
    // Rounding -0.4 up gives -0, and adding 0.0 makes it a plain 0.
    const std::string shown = text::number(std::ceil(value) + 0.0); // no minus before a 0
    if (label.text() != shown)
        label.setText(shown);
}

std::shared_ptr<Sprite> createSprite(std::string_view picture)
{
    return Sprite::create(picture, From::file);
}

// --- geometry

double distPoint2DLine(Vec2 point, Vec2 a, Vec2 b)
{
    const double length = vec::distance(a, b);
    // The cross product is the area of a parallelogram over a to b, so dividing by that side
    // leaves its height. From (0,0) to (4,0), the point (2,3) gives 12 / 4 = 3.
    return length == 0 ? noDistance : std::abs(vec::cross(b - a, point - a)) / length;
}

double distPoint2LinePenatrate(Vec2 point, Vec2 a, Vec2 b)
{
    // Both products are positive only strictly between the ends. For the same way, (5,3) makes the
    // second one -4 and gets noDistance, as does a point level with a or b.
    const bool between = vec::dot(b - a, point - a) > 0 && vec::dot(a - b, point - b) > 0;
    return between ? distPoint2DLine(point, a, b) : noDistance;
}

}
