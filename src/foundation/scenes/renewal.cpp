/*
 * Marks open screens whose contents have changed and replaces them, at most one per frame, once
 * nothing covers or disturbs them. Their factories and read keys live in open_screens and the
 * comparison of old and new data in told_anew; the only state kept here is the timer. outdateAll
 * sets the marks and starts it, renewOutdated lets a screen see to itself or else calls replace,
 * and the timer ends when no mark is left.
 */
#include "foundation/scenes/renewal.h"

#include <algorithm>
#include <ranges>

#include "core/log.h"
#include "engine/stage/stage.h"
#include "engine/stage/timers.h"
#include "foundation/scenes/carry_over.h"
#include "foundation/scenes/open_screens.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/alert_layer.h"
#include "foundation/user/told_anew.h"

namespace {

using open_screens::Entry, open_screens::isPart, open_screens::Opened;

TimerHandle& renewing()
{
    static auto& timer = *new TimerHandle;
    return timer;
}

// --- "as soon as nothing lies over it and no finger is down"

const Node& partOfScene(const Node& node)
{
    // From root > a > b > c, both c and b give a; a and the root give themselves.
    return node.parent() && node.parent()->parent() ? partOfScene(*node.parent()) : node;
}

// Whoever has come later may want to tell the screen something. The tutorial's hand doesn't.
bool isOver(const std::shared_ptr<Node>& child, const Node& screen, const Opened& entry)
{
    // A scene is the root itself, so arrival can't tell its own panels from what came later; the
    // parts noted in its entry do.
    const bool isLater
        = screen.parent() ? child->arrived() > partOfScene(screen).arrived() : !isPart(*child, entry);
    return isLater && child->visible() && child != SceneManager::hooks().guideLayer()
        && (dynamic_cast<const Layer*>(child.get()) || dynamic_cast<const ColourLayer*>(child.get()));
}

bool isCovered(const Node& screen, const Opened& entry)
{
    return cAlertLayer::isOpen()
        || std::ranges::any_of(stage::runningScene()->children(),
            [&](const auto& child) { return isOver(child, screen, entry); });
}

bool isReady(const Node& screen, const Opened& entry)
{
    const Node& part = partOfScene(screen);
    const Node* const scene = part.parent() ? part.parent() : &part;
    // Asked again every frame while a mark is left, so a fade, a touch or a popup only puts the
    // renewal off.
    return screen.onStage() && scene == stage::runningScene().get() && !stage::fading() && !touches::isHeard()
        && !isCovered(screen, entry);
}

// --- "is made anew in its place"

// When it can't be made any more, what it showed has gone.
void replacePopup(const Entry& entry, const std::shared_ptr<Node>& old)
{
    SceneManager::State& shown = SceneManager::state();
    if (const auto made = open_screens::madeBy(entry)) {
        // Done before carryOver taps the tabs, so whatever they ask of the manager finds the new
        // popup as the current one.
        if (shown.cur_layer.lock() == old) {
            shown.cur_layer = made;
            shown.cur_layer_module = std::dynamic_pointer_cast<Screen>(made);
        }
        made->setPosition(old->position());
        // The old popup must still have its parent, z and tag here, which is why it is removed
        // only at the end.
        old->parent()->add(made, old->z(), old->tag());
        made->standFor(*old); // a message stays over it
        errors::guard("taking over what was chosen", [&] { carryOver(*old, *made); });
    }
    old->removeSelf();
}

// Messages go on over the new scene, and so does the tutorial's hand.
void replaceScene(const Entry& entry, const std::shared_ptr<Node>& old)
{
    // Keeps the old parts, which madeBy replaces by the new scene's. Without it, the old scene's
    // own panels at popup height would be moved over as if they were messages.
    const Opened before = *entry;
    const auto made = std::dynamic_pointer_cast<Scene>(open_screens::madeBy(entry));
    // The old scene stays when no new one comes out, whereas replacePopup removes the old popup.
    if (!made)
        return;
    const auto hand = SceneManager::hooks().guideLayer();
    const std::vector<std::shared_ptr<Node>> children = old->children();
    for (const auto& child : children)
        if (!isPart(*child, before) && (child->z() >= heights::popup || child == hand)) {
            child->detach();
            made->add(child);
        }
    SceneManager::state().cur_scene = made;
    SceneManager::state().cur_scene_module = std::dynamic_pointer_cast<Screen>(made);
    stage::replace(made);
    carryOver(*old, *made);
}

void replace(const Entry& entry, const std::shared_ptr<Node>& old)
{
    // Stands for the whole exchange: madeBy sets one for the making only, but tabs tapped by
    // carryOver may read as well, and that belongs to this screen too.
    const open_screens::Reading reading(entry);
    entry->reads.clear();
    // Asked while the old screen is still in its place; the function it gives back runs when the
    // new one has taken over.
    const std::function<void()> pointAgain = SceneManager::hooks().rewindGuide(*old);
    errors::guard(
        "making a screen anew", [&] { old->parent() ? replacePopup(entry, old) : replaceScene(entry, old); });
    timers::after(0, pointAgain); // by then a scene has entered, too
}

bool seesToItself(const std::shared_ptr<Node>& shown)
{
    auto* const screen = dynamic_cast<Screen*>(shown.get());
    return screen && screen->seesToItself();
}

// One at a time: the next may have been covered by this one.
void renewOutdated()
{
    const std::vector<Entry> all = open_screens::all();
    for (const Entry& entry : std::views::reverse(all))
        if (const auto screen = entry->screen.lock();
            entry->isOutdated && screen && isReady(*screen, *entry)) {
            // Cleared before the work, so that a change reported meanwhile marks the screen again.
            entry->isOutdated = false;
            // Stays false when seesToItself fails, and the screen is then replaced.
            bool isDone = false;
            errors::guard("showing a screen anew", [&] { isDone = seesToItself(screen); });
            if (!isDone)
                replace(entry, screen);
            return;
        }
    // A closed screen can't keep the timer going, since all() has already dropped its entry.
    if (std::ranges::none_of(all, &Opened::isOutdated, &Entry::operator*))
        renewing().cancel();
}

void outdateAll(const std::function<bool(const Opened&)>& isConcerned)
{
    for (const Entry& entry : open_screens::all())
        entry->isOutdated |= isConcerned(*entry);
    if (!renewing().active())
        renewing() = timers::everyFrame(renewOutdated);
}

}

namespace renewal {

std::shared_ptr<Node> make(const Make& again)
{
    const auto entry = std::make_shared<Opened>();
    entry->make = again;
    auto made = open_screens::madeBy(entry);
    // One that couldn't be made is never listed, so nothing tries it again.
    if (made)
        open_screens::add(entry);
    return made;
}

std::vector<std::shared_ptr<Node>> popups()
{
    std::vector<std::shared_ptr<Node>> shown;
    // A scene has no parent, which is what leaves it out.
    for (const Entry& entry : open_screens::all())
        if (const auto screen = entry->screen.lock(); screen && screen->parent() && screen->onStage())
            shown.push_back(screen);
    return shown;
}

// --- what has changed otherwise

void outdate(const Node& screen)
{
    // A screen that wasn't opened through make matches no entry, so nothing is marked.
    outdateAll([&](const Opened& entry) { return entry.screen.lock().get() == &screen; });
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

void catchUp()
{
    // Only the running scene is asked, and without isReady. One that doesn't see to itself keeps
    // its mark for renewOutdated.
    for (const Entry& entry : open_screens::all())
        if (const auto shown = entry->screen.lock(); entry->isOutdated && shown == stage::runningScene())
            entry->isOutdated = !seesToItself(shown);
}

// --- what the server tells

void hear(const Screen& screen, const std::function<void()>& news)
{
    // Takes the reads of a screen that has no entry. Without it they would go to the uppermost
    // screen, which would then be renewed for replies it doesn't show.
    Entry reader = std::make_shared<Opened>(); // nobody who is kept true
    for (const Entry& entry : open_screens::all())
        if (dynamic_cast<const Screen*>(entry->screen.lock().get()) == &screen)
            reader = entry;
    const open_screens::Reading reading(reader);
    news();
}

void heardNews()
{
    const told_anew::Difference now = told_anew::end();
    // A changed balance marks every open screen. A changed reply marks just those that have read
    // its key, so a screen with no reads stays as it is.
    outdateAll([&](const Opened& entry) {
        return now.isRicherOrPoorer
            || std::ranges::any_of(entry.reads, [&](const auto& key) { return now.replies.contains(key); });
    });
}

void reset()
{
    // Cancelled first, so that no renewal is left waiting for the entries dropped below.
    renewing().cancel();
    told_anew::forget();
    open_screens::reset();
}

}
