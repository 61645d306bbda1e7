/*
 * Holds the entries of open screens and a stack of those that are reading. A key is noted under
 * the top of that stack, or, when it is empty, under the latest opened screen on the stage. madeBy
 * puts its entry on the stack while the screen is built, so what it reads before it is shown
 * counts as well.
 */
#include "foundation/scenes/open_screens.h"

#include <algorithm>
#include <ranges>

#include "engine/stage/node.h"
#include "foundation/user/replies.h"

namespace {

using open_screens::Entry;

struct State {
    std::vector<Entry> opened, reading; // the innermost reader last
};

State& state()
{
    static State& state = *new State;
    return state;
}

Entry uppermost()
{
    for (const Entry& entry : std::views::reverse(state().opened))
        if (const auto screen = entry->screen.lock(); screen && screen->onStage())
            return entry;
    return nullptr;
}

}

void SceneManager::noteReading(std::string_view key)
{
    const Entry reader = state().reading.empty() ? uppermost() : state().reading.back();
    if (reader && !reader->reads.contains(key))
        reader->reads.emplace(key);
}

namespace open_screens {

std::vector<Entry> all()
{
    // Closed screens are swept out here. The result is a copy, which callers can walk while
    // screens open or close.
    std::erase_if(state().opened, [](const Entry& entry) { return entry->screen.expired(); });
    return state().opened;
}

void add(const Entry& entry)
{
    state().opened.push_back(entry);
}

std::shared_ptr<Node> madeBy(const Entry& entry)
{
    const Reading reading(entry);
    const std::shared_ptr<Node> made = entry->make();
    if (made) {
        entry->screen = made;
        entry->parts.assign(made->children().begin(), made->children().end());
    }
    return made;
}

bool isPart(const Node& child, const Opened& screen)
{
    return std::ranges::any_of(
        screen.parts, [&child](const auto& part) { return part.lock().get() == &child; });
}

// Readings must end in the reverse order of their beginning, as local variables do, since the
// destructor takes off just the last.
Reading::Reading(const Entry& entry)
{
    state().reading.push_back(entry);
}

Reading::~Reading()
{
    state().reading.pop_back();
}

void reset()
{
    state() = {};
}

}
