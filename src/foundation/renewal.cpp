/*
 * Remembers how each screen opened through make was built and which reply keys it has read, and
 * builds it again in its place when what it showed has changed. noteReading credits a key to the
 * innermost screen being made, or else to the uppermost one on the stage. rememberShown or
 * expectNews takes a snapshot before the data is told again; heardNews compares it with the
 * present data and marks the screens concerned. A timer then looks every frame for a marked screen
 * that can be replaced undisturbed, and stops when none is marked. All of this shares one State.
 */
#include "foundation/renewal.h"

#include <algorithm>
#include <ranges>
#include <set>
#include <string>
#include <utility>

#include "core/log.h"
#include "engine/stage.h"
#include "engine/timers.h"
#include "foundation/alert_layer.h"
#include "foundation/carry_over.h"
#include "foundation/data/thing_ids.h"
#include "foundation/scene_manager.h"
#include "foundation/user_data.h"

namespace {

using Keys = std::set<std::string, std::less<>>;

// Balances that the user's record repeats, which change without it, and clocks that go on by themselves.
constexpr std::string_view passing[]{"money", "gift_money", "velmor_money", "velmor_gift_money", "coin",
    "prestige", "sanguo_token", "action_point", "ap_start_time", "ap_elapse_time", "last_online_time"};

// Shared by both lists of State. The screen is held weakly, so that being remembered here doesn't
// keep a closed one alive; forgetClosed drops entries whose screen has gone.
struct Opened {
    std::weak_ptr<Node> screen;
    renewal::Make again;
    Keys reads;
    std::vector<std::weak_ptr<Node>> parts; // what a scene has brought along doesn't lie over it
    bool isOutdated = false;
};
using Entry = std::shared_ptr<Opened>;

struct State {
    std::vector<Entry> opened; // in the order of their coming
    std::vector<Entry> making; // the innermost last
    bool isToldAnew = false;
    Value replies, balances; // as screens have read them; none while they hold
    TimerHandle renewing;
};

State& state()
{
    // Never deleted, so it can still be used while the program's other statics are being
    // destroyed.
    static State& state = *new State;
    return state;
}

// --- who reads what

// Whatever is read meanwhile the screen shows.
struct Making {
    // Makings nest when one screen opens another while it is made. The destructor takes off the
    // inner one, also on an exception, and reads go to the outer one again.
    explicit Making(Entry entry) { state().making.push_back(std::move(entry)); }
    ~Making() { state().making.pop_back(); }
    Making(const Making&) = delete;
    Making& operator=(const Making&) = delete;
};

Entry uppermost()
{
    for (const Entry& entry : std::views::reverse(state().opened))
        if (const auto screen = entry->screen.lock(); screen && screen->onStage())
            return entry;
    return nullptr;
}

// --- what comes out otherwise

bool isPassing(std::string_view field)
{
    return std::ranges::find(passing, field) != std::end(passing);
}

// But for what passes, wherever it stands.
bool saysTheSame(const Value& before, const Value& now)
{
    // Looks in one direction only, so it is asked both ways: {lv: 3} is in {lv: 3, exp: 1} but not
    // the reverse, so these differ. {money: 5, lv: 3} and {money: 9, lv: 3} say the same.
    const auto isIn = [](const Value& one, const Value& other) {
        for (const auto& [field, value] : one.fields())
            if (!isPassing(field) && !saysTheSame(value, other[field]))
                return false;
        return true;
    };
    if (before.kind() != now.kind() || before.kind() < Value::Kind::list)
        return before == now;
    return before.kind() == Value::Kind::record ? isIn(before, now) && isIn(now, before)
                                                : std::ranges::equal(before, now, saysTheSame);
}

// What passes is as it was told last.
void takePassing(const Value& known, const Value& told)
{
    // Walks both values side by side and writes into known in place; lists count from 1. It relies
    // on saysTheSame having held, so that other fields and list elements have their counterparts.
    // A passing field that told lacks keeps its old value in known.
    if (told.kind() == Value::Kind::list)
        for (std::size_t n = 1; n <= told.size(); ++n)
            takePassing(known.at(n), told.at(n));
    else if (told.kind() == Value::Kind::record)
        for (const auto& [field, value] : told.fields())
            isPassing(field) ? known.set(field, value) : takePassing(known[field], value);
}

// Screens keep things for each other, too.
bool isReply(std::string_view key)
{
    return key.ends_with("Res");
}

Value replies()
{
    Value all = Value::record();
    for (const auto& [key, value] : SceneManager::state().data.fields())
        if (isReply(key))
            all.set(key, value);
    // Copied, so that what is written into the cached replies later doesn't alter the snapshot.
    return all.copy();
}

// Without action points, which come back by themselves.
Value balances()
{
    const cUserData::User& user = cUserData::user();
    const Value all = user.balances.copy();
    // None in both snapshots, so a point regained in between isn't taken for a change.
    all.set(thing_ids::actionPoints, {});
    all.set("gold", user.gold);
    all.set("diamonds", cUserData::diamonds());
    all.set("prestige", user.reputation);
    all.set("tokens", user.sanguo_token);
    return all;
}

// --- what lies over a screen

const Node& partOfScene(const Node& node)
{
    // Climbs to the ancestor that is a direct child of the root: for root > a > b, b gives a. The
    // root and its direct children give themselves.
    return node.parent() && node.parent()->parent() ? partOfScene(*node.parent()) : node;
}

bool isPart(const Opened& scene, const std::shared_ptr<Node>& child)
{
    return std::ranges::any_of(scene.parts, [&](const auto& part) { return part.lock() == child; });
}

// Whoever has come later may want to tell the screen something. The tutorial's hand doesn't.
bool isCovered(const Node& screen, const Opened& entry)
{
    if (cAlertLayer::isOpen())
        return true;
    const auto hand = SceneManager::hooks().guideLayer();
    return std::ranges::any_of(stage::runningScene()->children(), [&](const std::shared_ptr<Node>& child) {
        // A popup is compared by the arrival of the scene's child it stands in. A scene holds
        // these children itself, so for it those count that it hasn't brought along.
        const bool isLater
            = screen.parent() ? child->arrived() > partOfScene(screen).arrived() : !isPart(entry, child);
        return isLater && child->visible() && child != hand
            && (dynamic_cast<const Layer*>(child.get()) || dynamic_cast<const ColourLayer*>(child.get()));
    });
}

bool isReady(const Node& screen, const Opened& entry)
{
    const Node& part = partOfScene(screen);
    // A scene has no parent and is itself the root; otherwise the root is the parent of the
    // screen's part.
    const Node* const scene = part.parent() ? part.parent() : &part;
    return screen.onStage() && scene == stage::runningScene().get() && !stage::fading() && !touches::isHeard()
        && !isCovered(screen, entry);
}

// --- making anew

std::shared_ptr<Node> madeBy(const Entry& entry)
{
    const std::shared_ptr<Node> made = entry->again();
    if (made) {
        entry->screen = made;
        entry->parts.assign(made->children().begin(), made->children().end());
    }
    return made;
}

// When it can't be made any more, what it showed has gone.
void replacePopup(const Entry& entry, const std::shared_ptr<Node>& old)
{
    SceneManager::State& shown = SceneManager::state();
    if (const auto made = madeBy(entry)) {
        if (shown.cur_layer.lock() == old) {
            shown.cur_layer = made;
            shown.cur_layer_module = std::dynamic_pointer_cast<Screen>(made);
        }
        made->setPosition(old->position());
        old->parent()->add(made, old->z(), old->tag());
        made->standFor(*old); // a message stays over it
        // Guarded, so that a failure here still lets the old popup be removed below.
        errors::guard("taking over what was chosen", [&] { carryOver(*old, *made); });
    }
    old->removeSelf();
}

// Messages go on over the new scene, and so does the tutorial's hand.
void replaceScene(const Entry& entry, const std::shared_ptr<Node>& old)
{
    // madeBy overwrites parts with the new scene's children, but the loop below needs those of the
    // old one.
    const Opened before = *entry;
    const auto made = std::dynamic_pointer_cast<Scene>(madeBy(entry));
    if (!made)
        return;
    const auto hand = SceneManager::hooks().guideLayer();
    // A copy, since detaching changes the list that is being walked.
    const std::vector<std::shared_ptr<Node>> children = old->children();
    for (const auto& child : children)
        if (!isPart(before, child) && (child->z() >= heights::popup || child == hand)) {
            child->detach();
            made->add(child);
        }
    SceneManager::state().cur_scene = made;
    SceneManager::state().cur_scene_module = std::dynamic_pointer_cast<Screen>(made);
    stage::replace(made);
    // The caller still holds the old scene, so it can be read after it has been replaced.
    carryOver(*old, *made);
}

void renew(const Entry& entry, const std::shared_ptr<Node>& old)
{
    // Cleared first, so that a mark set while the screen is being renewed isn't lost.
    entry->isOutdated = false;
    auto* const screen = dynamic_cast<Screen*>(old.get());
    bool showsItself = false;
    errors::guard("showing a screen anew", [&] { showsItself = screen && screen->showAnew(); });
    if (showsItself)
        return;
    const Making making(entry);
    // Making it again notes the keys afresh; one that it no longer reads shall not renew it.
    entry->reads.clear();
    const std::function<void()> pointAgain = SceneManager::hooks().rewindGuide(*old);
    errors::guard(
        "making a screen anew", [&] { old->parent() ? replacePopup(entry, old) : replaceScene(entry, old); });
    timers::after(0, pointAgain); // by then a scene has entered, too
}

void forgetClosed()
{
    std::erase_if(state().opened, [](const Entry& entry) { return entry->screen.expired(); });
}

// One at a time: the next may have been covered by this one.
void renewOutdated()
{
    forgetClosed();
    // A copy, as making a screen can open others and so change the list. With popup b over popup a
    // and both marked, b is renewed first, while a keeps its mark, and the timer goes on, as long
    // as b lies over it.
    const std::vector<Entry> all = state().opened;
    for (const Entry& entry : std::views::reverse(all))
        if (const auto screen = entry->screen.lock(); entry->isOutdated && screen && isReady(*screen, *entry))
            return renew(entry, screen);
    if (std::ranges::none_of(all, &Opened::isOutdated, &Entry::operator*))
        state().renewing.cancel();
}

void outdateAll(const std::function<bool(const Opened&)>& isConcerned)
{
    // An earlier mark stays even if this change doesn't concern the screen. If none is set at all,
    // the timer finds that out on its first run and stops.
    for (const Entry& entry : state().opened)
        entry->isOutdated |= isConcerned(*entry);
    if (!state().renewing.active())
        state().renewing = timers::everyFrame(renewOutdated);
}

}

namespace renewal {

std::shared_ptr<Node> make(const Make& again)
{
    const auto entry = std::make_shared<Opened>();
    entry->again = again;
    const Making making(entry);
    auto made = madeBy(entry);
    forgetClosed();
    // Added only once it is made, so a screen that it opens meanwhile comes before it in the list,
    // and a failed one is never listed.
    if (made)
        state().opened.push_back(entry);
    return made;
}

std::vector<std::shared_ptr<Node>> popups()
{
    std::vector<std::shared_ptr<Node>> shown;
    for (const Entry& entry : state().opened)
        if (const auto screen = entry->screen.lock(); screen && screen->parent() && screen->onStage())
            shown.push_back(screen);
    return shown;
}

void outdate(const Node& screen)
{
    outdateAll([&](const Opened& entry) { return entry.screen.lock().get() == &screen; });
}

void catchUp()
{
    const std::vector<Entry> all = state().opened;
    // isReady isn't asked, as something may well lie over the scene. If it can't show itself anew,
    // the mark stays and renewOutdated makes it again later.
    for (const Entry& entry : all)
        if (const auto shown = entry->screen.lock(); entry->isOutdated && shown == stage::runningScene()) {
            auto* const scene = dynamic_cast<Screen*>(shown.get());
            entry->isOutdated = !(scene && scene->showAnew());
        }
}

void outdateCovered(const Node& screen)
{
    outdateAll([&](const Opened& entry) {
        return entry.screen.lock().get() == &screen && screen.onStage() && isCovered(screen, entry);
    });
}

void outdateCovered(const Node& screen, std::string_view event)
{
    if (event == "updateItem" || event == "currencyChanged")
        outdateCovered(screen);
}

void noteReading(std::string_view key)
{
    const Entry reader = state().making.empty() ? uppermost() : state().making.back();
    if (reader && !reader->reads.contains(key))
        reader->reads.emplace(key);
}

void hear(const Screen& screen, const std::function<void()>& news)
{
    const auto isIts = [&screen](const Entry& entry) {
        return dynamic_cast<const Screen*>(entry->screen.lock().get()) == &screen;
    };
    const auto found = std::ranges::find_if(state().opened, isIts);
    // A screen that isn't remembered gets an entry that nobody keeps, so that its reads aren't
    // credited to the uppermost one.
    const Making making(found == state().opened.end() ? std::make_shared<Opened>() : *found);
    news();
}

void rememberShown()
{
    if (!state().replies.isNone())
        return; // some of it is asked for once more
    state().replies = replies();
    state().balances = balances();
}

void expectNews()
{
    rememberShown();
    state().isToldAnew = true;
}

void forgetNews()
{
    state().isToldAnew = false;
    // Replies being none is what lets rememberShown take a new snapshot. It then fills balances
    // too, so these needn't be cleared here.
    state().replies = {};
}

bool isNews(std::string_view key, const Value& known, const Value& told)
{
    // With {money: 5, lv: 3} known, being told {money: 9, lv: 3} is no news and only sets the
    // known money to 9. An lv of 4 would be news and leaves known as it is.
    if (!state().isToldAnew || !known || !isReply(key) || !saysTheSame(known, told))
        return true;
    takePassing(known, told);
    return false;
}

void heardNews()
{
    state().isToldAnew = false;
    bool isRicherOrPoorer = false;
    // Gold of 100 before and 120 now marks every remembered screen, whatever it has read.
    const Value now = balances();
    for (const auto& [currency, before] : state().balances.fields()) // no screen shows one that wasn't known
        isRicherOrPoorer |= !(now[currency] == before);
    Keys changed;
    const Value replies = std::exchange(state().replies, {});
    // Only what was there at the snapshot is compared; a reply that came first since then marks
    // nobody.
    for (const auto& [key, before] : replies.fields())
        if (!saysTheSame(before, SceneManager::state().data[key]))
            changed.emplace(key);
    outdateAll([&](const Opened& entry) {
        return isRicherOrPoorer
            || std::ranges::any_of(entry.reads, [&](const auto& key) { return changed.contains(key); });
    });
}

void reset()
{
    // Cancelled before its handle is overwritten. Call this outside of make and hear, as a Making
    // that still stands takes its entry off the list cleared here.
    state().renewing.cancel();
    state() = {};
}

}
