/*
 * Turns a layout's name into a fresh tree of widgets and plays the timelines kept in the same
 * file. find() tries the spellings of the name and gets the parsed file from a cache, which read()
 * fills. load() then works in a fixed order: sheets first, since pictures are looked up in them,
 * then the tree, then the sliders, which are found by name in it, and last the design size.
 * Timelines come through the same cache and act on a tree that the caller passes in.
 */
#include "engine/layouts/layout.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "core/files.h"
#include "core/json.h"
#include "core/log.h"
#include "engine/layouts/layout_reader.h"
#include "engine/pictures/file_cache.h"
#include "engine/pictures/sheets.h"
#include "engine/stage/stage.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/slider.h"

namespace layouts {

namespace {

constexpr std::string_view largeSuffix = "_2048x1536";

struct File {
    std::string name; // the one that was found
    Value content;
    std::vector<Timeline> timelines;
    mutable bool complained = false; // once is enough: lists load the same row again and again
};

// Dots in folder names don't count: in "ui.v2/Mail.json" the result is 10, not 2. A name without a
// dot gives its length, so that a suffix goes to the end.
std::size_t firstDot(std::string_view name)
{
    const std::size_t folder = name.rfind('/');
    return std::min(name.find('.', folder == name.npos ? 0 : folder), name.size());
}

std::string withSuffix(std::string_view name)
{
    std::string longer(name);
    return longer.insert(firstDot(name), largeSuffix);
}

std::string withoutSuffix(std::string_view name)
{
    std::string shorter(name);
    // Searches backwards from the dot, so "Mail_2048x1536.json" becomes "Mail.json"; a name
    // without the suffix comes back as it was.
    const std::size_t place = name.rfind(largeSuffix, firstDot(name));
    if (place != name.npos)
        shorter.erase(place, largeSuffix.size());
    return shorter;
}

// Layouts are written for the design's width. What follows the edges of a wider window says by how much.
void widen(const Value& widget, double more)
{
    const auto lengthen = [&widget](std::string_view field, double by) {
        // List places count from 1, so this is x or the width. With 140 points more and "wider"
        // [0.5, 1], an x of 100 becomes 170 and a width of 200 becomes 340. A field that is absent
        // or no list is left alone.
        if (const Value pair = widget[field]; pair.kind() == Value::Kind::list)
            pair.setAt(1, pair.at(1).number() + by);
    };
    if (const Value wider = widget["wider"]; !wider.isNone()) {
        lengthen("at", std::round(more * wider.at(1).number())); // whole points keep pictures sharp
        lengthen("size", more * wider.at(2).number());
        lengthen("box", more * wider.at(2).number());
    }
    // Children get the window's whole difference too, not what their parent has grown by.
    for (const Value& child : widget["children"])
        widen(child, more);
}

std::shared_ptr<const File> read(std::string_view name)
{
    const auto complain
        = [name](const std::string& what) { logging::write("layout " + std::string(name) + ": " + what); };
    const auto text = files::read(name);
    if (!text) {
        complain("can't be read");
        return nullptr;
    }
    const auto parsed = json::parse(*text);
    if (!parsed.value) {
        complain(parsed.error);
        return nullptr;
    }
    // Unknown fields are only logged; the file still counts.
    for (const auto& [key, value] : parsed.value->fields())
        if (key != "size" && key != "sheets" && key != "root" && key != "timelines" && key != "sliders")
            complain(std::string(key) + ": unknown field");
    // Done once, before the file is shared through the cache: widening a cached file at each load
    // would add the difference again and again.
    if (const double more = stage::visibleSize().width - stage::designSize().width; more > 0)
        widen((*parsed.value)["root"], more);
    return std::make_shared<const File>(
        std::string(name), *parsed.value, readTimelines((*parsed.value)["timelines"], complain));
}

std::shared_ptr<const File> find(std::string_view name)
{
    static FileCache<File> known(read);
    // The cache is asked for the name that exists, so that both spellings of a name lead to one
    // entry.
    for (const std::string& candidate : {std::string(name), withSuffix(name), withoutSuffix(name)})
        if (files::exists(candidate))
            return known.load(candidate);
    logging::write("layout " + std::string(name) + ": no such file");
    return nullptr;
}

// Keeps the whole file alive, whatever becomes of the cache.
std::shared_ptr<const Timeline> findTimeline(std::string_view layout, std::string_view name)
{
    const auto file = find(layout);
    if (!file)
        return nullptr;
    const auto found = std::ranges::find(file->timelines, name, &Timeline::name);
    return found == file->timelines.end() ? nullptr : std::shared_ptr<const Timeline>(file, &*found);
}

void setDesignSize(Widget& root, const Value& pair, const Complaint& complain)
{
    try {
        const Vec2 size = pairIn(pair);
        root.setLayoutSize({size.x, size.y});
        // A root that states its own size keeps it; the layout size is set either way.
        if (root.size() == Size{})
            root.setSize({size.x, size.y});
    } catch (const Expected& expected) {
        complain("size: expected " + expected.what);
    }
}

void bindSlider(Widget& root, std::string_view view, std::string_view slider, const Complaint& complain)
{
    auto* const list = root.find<ScrollView>(view);
    auto* const knob = root.find<Slider>(slider);
    if (list && knob)
        list->bindSlider(*knob);
    else
        complain("sliders: expected a scroll view and a slider named " + std::string(view) + " and "
            + std::string(slider));
}

}

std::shared_ptr<Widget> load(std::string_view name)
{
    const auto file = find(name);
    if (!file)
        return nullptr;
    // The flag belongs to the cached file and is set by its first load, so later loads of it stay
    // quiet about wrong fields.
    const bool first = !std::exchange(file->complained, true);
    const auto complain = [&](const std::string& what) {
        if (first)
            logging::write("layout " + file->name + ": " + what);
    };
    for (const Value& sheet : file->content["sheets"])
        sheets::load(sheet.text());
    // Null for an unknown kind, and also for a node that isn't a widget. Both are logged past the
    // flag, at every load, because the caller gets nothing.
    const auto root = std::dynamic_pointer_cast<Widget>(build(file->content["root"], complain));
    if (!root) {
        logging::write("layout " + file->name + ": root: expected a widget");
        return nullptr;
    }
    for (const auto& [view, slider] : file->content["sliders"].fields())
        bindSlider(*root, view, slider.text(), complain);
    // Has to follow build(), which applies the root's own size.
    if (const Value size = file->content["size"]; !size.isNone())
        setDesignSize(*root, size, complain);
    return root;
}

std::shared_ptr<Widget> get(std::string_view name)
{
    if (auto root = load(name))
        return root;
    throw std::runtime_error("There is no layout " + std::string(name));
}

bool hasTimeline(std::string_view layout, std::string_view timeline)
{
    return findTimeline(layout, timeline) != nullptr;
}

bool playTimeline(
    Widget& root, std::string_view layout, std::string_view timeline, std::function<void()> done)
{
    const auto found = findTimeline(layout, timeline);
    // Without such a timeline, done is dropped uncalled and the result is false.
    if (found)
        play(root, *found, std::move(done));
    return found != nullptr;
}

}
