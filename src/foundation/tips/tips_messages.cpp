// Messages that rise and fade, the tags above skills and players, and the banner of the server's notices.
#include <algorithm>
#include <array>
#include <cmath>
#include <utility>
#include <vector>

#include "core/text.h"
#include "engine/sprites/sprite.h"
#include "engine/stage/stage.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/data/thing_ids.h"
#include "foundation/device/game_config.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/alert_layer.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/tips/tips_parts.h"

namespace {

TextStyle styleOf(double size, Colour colour)
{
    return {.font = std::string(game_config::GAME_FONT), .size = size, .colour = colour};
}

// --- messages

constexpr double messageLife = 2; // seconds
constexpr Vec2 messageWay{0, 200};
constexpr double rewardPause = 0.4; // seconds from one reward to the next
constexpr int freshOpacity = 200;   // of a message that can't have been read yet: they fade all the time

struct Message {
    std::string text;
    std::weak_ptr<Node> shown;
};

Message& latestMessage()
{
    // Not destroyed at exit, so code that runs while other statics are torn down can still use it.
    static auto& message = *new Message;
    return message;
}

// How far the latest message has yet to rise until another one, of this height, has room in the middle.
double wayToRise(double height)
{
    const auto before = latestMessage().shown.lock();
    if (!before || before->parent() != stage::runningScene().get())
        return 0;
    // Centres have to be half of both heights apart. With two messages 40 high, the middle at 320
    // and the older one at 330, room is 40 and the way is 30: the new one starts at 290 and,
    // rising at the same speed, stays just below.
    const double room = (height + before->size().height) / 2;
    return std::max(stage::middle().y + room - before->position().y, 0.0);
}

// --- rewards

struct RewardKind {
    thing_ids::Range ids;
    const Value& table;
    std::string_view name, secondName; // columns
    std::string_view behind;
    bool counted = true;
};

std::string rewardText(double id, double count)
{
    // The order counts: the first kind whose range holds the id and whose table has a row for it
    // wins. Generals stand twice, so an id without a row among the active skills is looked up
    // among the items next.
    static const std::array kinds{
        RewardKind{thing_ids::currencies, global_data::currency, "name", "", " x "},
        RewardKind{thing_ids::players, global_data::player_data, "name", "", " 球员碎片 x "},
        RewardKind{thing_ids::buffs, global_data::buff, "name", "", " 增益状态", false},
        RewardKind{thing_ids::equipment, global_data::equip, "equip", "", " x "},
        RewardKind{thing_ids::items, global_data::item, "NAME", "", " x "},
        RewardKind{thing_ids::generals, global_data::activeSkill_data, "GENERAL", "NAME", "将魂 x "},
        RewardKind{
            thing_ids::generals, global_data::item, "NAME", "", " x "}, // fragments of strategists' skills
        RewardKind{thing_ids::sacredPieces, global_data::god_component, "name", "", " x "},
    };
    std::string shown = "获得 ";
    for (const RewardKind& kind : kinds) {
        const Value row = kind.ids.holds(id) ? kind.table[id] : Value();
        if (!row)
            continue;
        shown += row[kind.name].text();
        if (!kind.secondName.empty())
            shown += "·" + row[kind.secondName].text();
        shown += kind.behind;
        return kind.counted ? shown + text::number(count) : shown;
    }
    return shown;
}

struct Reward {
    double id = 0, count = 0;
};

// They are told one after the other, and wait while a celebration would lie below their messages.
struct Rewards {
    std::vector<Reward> waiting;
    std::weak_ptr<Scene> scene;          // in which they wait
    int celebrations = 0;                // on stage
    std::weak_ptr<const Action> telling; // the next one
    Reward latest;
    std::weak_ptr<Node> message; // of that one
};

Rewards& rewardsSoFar()
{
    static auto& rewards = *new Rewards;
    return rewards;
}

// Those that waited in another scene went with it.
Rewards& rewardsHere()
{
    Rewards& rewards = rewardsSoFar();
    // The scene is compared at each call, so a change of scene needs no notice of its own.
    // takeRewardsAlong gets past this check by naming the running scene beforehand.
    if (const auto scene = stage::runningScene(); rewards.scene.lock() != scene) {
        rewards.telling.reset();
        rewards.waiting.clear();
        rewards.scene = scene;
    }
    return rewards;
}

void tellNext();

void tellNextAfter(double seconds)
{
    const ActionPtr telling = act::call(tellNext);
    stage::runningScene()->run(act::sequence({act::delay(seconds), telling}));
    // Set through rewardsHere, which first clears the field if the scene has changed. The pointer
    // is weak: the running sequence keeps the action alive, and with it the sign that a telling is
    // pending.
    rewardsHere().telling = telling;
}

void tellNext()
{
    Rewards& rewards = rewardsHere();
    if (rewards.waiting.empty() || rewards.celebrations > 0)
        return;
    rewards.latest = rewards.waiting.front();
    rewards.waiting.erase(rewards.waiting.begin());
    rewards.message = tips_layer::showMessage(
        rewardText(rewards.latest.id, rewards.latest.count), mylib::greenColor, true);
    // Also after the last one: a reward that comes within the pause finds the action pending and
    // is told by it, so the distance of 0.4 seconds is kept.
    tellNextAfter(rewardPause);
}

void tellRewards()
{
    // Even without delay the telling is left to the scene's actions, so lists that come in before
    // it runs are merged first. The scene is checked because tellNextAfter needs one to run on.
    if (stage::runningScene() && rewardsHere().telling.expired())
        tellNextAfter(0);
}

// A part of what is celebrated.
class RewardsWait : public Node {
public:
    void onEnter() override
    {
        Rewards& rewards = rewardsHere();
        ++rewards.celebrations;
        // A message that has hardly begun to fade would be covered unread: it is taken down and
        // its reward goes back to the head of the queue, so the order stays and it is told again
        // afterwards. A more faded one counts as read.
        const auto message = rewards.message.lock();
        if (!message || message->opacity() < freshOpacity)
            return;
        message->removeSelf();
        rewards.message.reset();
        rewards.waiting.insert(rewards.waiting.begin(), rewards.latest);
    }

    void onExit() override
    {
        // rewardsHere could empty the queue and bind it to the running scene; here the scene is
        // only compared, so rewards of another one aren't started. With several celebrations at
        // once, the last to leave starts the telling.
        Rewards& rewards = rewardsSoFar();
        if (--rewards.celebrations == 0 && rewards.scene.lock() == stage::runningScene())
            tellRewards();
    }
};

// --- the banner

constexpr Size bannerSize{600, 40}, stripSize{540, 40}; // the text is seen in the strip
constexpr Vec2 bannerPlace{153, -80};                   // from the middle of the screen's upper edge
constexpr double bannerSpeed = 90;                      // points a second
constexpr double pauseAfterText = 0.5;                  // seconds
constexpr Colour noticeColour{0, 255, 150};

// How wide the text is with all its markup, so that it comes in a little late.
void scroll(Node& strip, std::string_view text, std::function<void()> done)
{
    TextLabel pattern(text, styleOf(25, {}));
    const double width = pattern.size().width;
    pattern.setPosition(stripSize.width + width / 2, 27);
    const auto notice = cAlertLayer::richLable(pattern, text, noticeColour).node;
    const double way = stripSize.width + width;
    const Vec2 start = notice->position();
    // For a width of 360 the way is 900: the text moves 903 points to the left in 10 seconds. The
    // way is at least 540, or 6 seconds, so rounding down can't give a zero time. Afterwards the
    // text goes back to its start, outside the strip, before the pause.
    notice->run(act::sequence({act::moveBy(std::floor(way / bannerSpeed), {-(way + 3), 0}), act::place(start),
        act::delay(pauseAfterText), act::call([done = std::move(done)] {
            if (done)
                done();
        })}));
    strip.add(notice);
}

}

namespace tips_layer {

std::shared_ptr<Image> showMessage(std::string_view text, Colour colour, bool framed)
{
    const auto message = std::make_shared<Image>();
    if (framed)
        message->setPicture(framePicture);
    message->setInsets(Insets{});
    TextStyle style = styleOf(24, colour);
    style.alignX = AlignX::centre;
    auto& label = message->make<Label>(text, style);
    message->setSize({label.size().width + 100, label.size().height + 10});
    label.setPosition(message->size().width / 2, message->size().height / 2);
    message->run(
        act::sequence({act::parallel({act::moveBy(messageLife, messageWay), act::fadeOut(messageLife)}),
            act::removeSelf()}));
    label.run(act::fadeOut(messageLife)); // it doesn't fade with its frame
    mylib::setUI2Center(*message);
    // Must precede the change of latestMessage below, as wayToRise measures against the message
    // before this one.
    message->setPosition(message->position() - Vec2{0, wayToRise(message->size().height)});
    if (const auto scene = stage::runningScene())
        scene->add(message, heights::popup);
    latestMessage() = {std::string(text), message};
    return message;
}

void createFadeTips(std::string_view text, Colour colour, bool noFrame)
{
    const auto before = latestMessage().shown.lock();
    // The same text is shown again once the older one has made room: for one 40 high that started
    // in the middle, after 40 of its 200 points.
    const bool isRepeated = before && latestMessage().text == text && wayToRise(before->size().height) > 0;
    if (!isRepeated) // by a double click
        showMessage(text, colour, !noFrame);
}

void createGetCodeTips(const Value& rewards)
{
    std::vector<Reward>& waiting = rewardsHere().waiting;
    for (const Value& reward : rewards) {
        const double id = reward["res_id"].number(), count = reward["res_val"].number();
        reward.set("res_id", id);
        reward.set("res_val", count);
        // Only those still waiting are merged: 2 and then 3 of one id give a single message with
        // 5, while an id already told gets a new one.
        if (const auto same = std::ranges::find(waiting, id, &Reward::id); same != waiting.end())
            same->count += count;
        else
            waiting.push_back({id, count});
    }
    tellRewards();
}

void holdRewardsDuring(Node& celebration)
{
    // As a child it enters and leaves the stage with the celebration, so the count needs no
    // further calls.
    celebration.make<RewardsWait>();
}

void takeRewardsAlong()
{
    // The pending action belongs to the old scene. Without this reset tellRewards could take it as
    // still to come and start nothing in the new one.
    rewardsSoFar().telling.reset();
    rewardsSoFar().scene = stage::runningScene();
}

std::shared_ptr<Panel> createTag(std::string_view first, std::string_view second)
{
    const auto tag = createFrame({300, 80});
    tag->setAnchor({0, 0.5});
    const auto put = [&](double top, std::string_view text, Colour colour) {
        auto& line = tag->make<Label>(text, styleOf(20, colour));
        line.setAnchor({0, 1});
        line.setPosition(8, top);
    };
    put(75, first, hintColour);
    put(45, second, {});
    return tag;
}

std::shared_ptr<Panel> createSkillTagTips(int tag, int kind)
{
    constexpr std::array<std::string_view, 7> names{"防守", "中投", "突破", "三分", "扣篮", "掌控", "全能"};
    // Tags count from 1; for others the label stays without a name.
    const bool known = tag >= 1 && tag <= int(names.size());
    return createTag("标签:" + std::string(known ? names[std::size_t(tag) - 1] : ""),
        kind == 1 ? "建议和相同标签的技能进行搭配" : "建议和相同标签的球员进行搭配");
}

void explainTagWhileHeld(Widget& image, int tag, int kind, double height)
{
    // Copies of the handler share this pointer, so the release finds the tag that the press has
    // made. It is weak, as the image owns the tag.
    const auto shown = std::make_shared<std::weak_ptr<Node>>();
    image.onTouch([&image, tag, kind, height, shown](TouchEvent event, const Touch&) {
        if (event == TouchEvent::moved)
            return;
        if (const auto tip = shown->lock())
            tip->removeSelf();
        if (event != TouchEvent::began)
            return;
        const auto tip = createSkillTagTips(tag, kind);
        // An image 100 wide gives x = -100, so the tag of 300 reaches from -100 to 200, centred
        // above it.
        tip->setPosition((image.size().width - tip->size().width) / 2, height);
        image.add(tip, 1);
        *shown = tip;
    });
}

std::shared_ptr<Widget> createNoticeTips(std::string_view text, std::function<void()> done)
{
    const auto banner = createFrame(bannerSize);
    banner->setPicture("9slice-Broadcast-Background-ip.png");
    banner->setAnchor({0.5, 0.5});
    const Size screen = stage::visibleSize();
    banner->setPosition(stage::visibleOrigin() + Vec2{screen.width / 2, screen.height} + bannerPlace);

    const double width = stripSize.width, height = stripSize.height;
    auto& strip = banner->make<ClipNode>(Polygon{{0, 0}, {width, 0}, {width, height}, {0, height}});
    strip.setSize(stripSize);
    strip.setPosition(bannerSize.width / 2, bannerSize.height / 2);
    scroll(strip, text, std::move(done));
    // Without a shown scene the banner is only returned, and the caller has to keep it.
    if (const auto scene = SceneManager::shownScene())
        scene->add(banner, heights::overPopups);
    return banner;
}

}
