/*
 * Translates a script's text into a list of calls and runs such lists. readGuideScript() cuts the
 * text at each ';', and readOperation() looks up the name and lets the operation take its
 * arguments at once, so a malformed script is refused before any of it has run. Names with a '.'
 * belong to screens: offer() keeps them in a map, and they are looked up only when the call is
 * made. A target that is missing then is logged and passed over, and the script goes on.
 */
#include "tutorial/guide_script.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <stdexcept>
#include <string>
#include <utility>

#include "core/log.h"
#include "core/text.h"
#include "foundation/scenes/scene_manager.h"
#include "tutorial/guide_manager.h"

namespace {

using namespace GuideManager;
using Call = std::function<void()>;

constexpr int deepest = 20; // rows that set off each other; more would never end

// --- what screens offer. A function hangs on its screen as a child that shows nothing, and goes with it.

struct OfferedCall : Node {
    explicit OfferedCall(Call function)
        : call(std::move(function))
    {
    }
    const Call call;
};

auto& offers()
{
    // The pointers are weak, so an offer doesn't keep a closed screen alive. The entry of a node
    // that has gone stays and locks to null.
    static auto& offers = *new std::map<std::string, std::weak_ptr<Node>, std::less<>>;
    return offers;
}

// None, with a line in the log, when it isn't on the stage.
template <class Kind> std::shared_ptr<Kind> offered(const std::string& name)
{
    // An unknown name, a node that has gone and one of another kind all end as null here. For an
    // unknown name operator[] leaves an empty entry, which a later offer() fills.
    const auto found = std::dynamic_pointer_cast<Kind>(offers()[name].lock());
    if (found && found->onStage())
        return found;
    logging::write("The tutorial wants " + name + ", which isn't on the stage");
    return nullptr;
}

void pointAt(const std::string& name, void (*hint)(const Node& target))
{
    if (const auto control = offered<Node>(name))
        hint(*control);
}

void pointFromTo(const std::string& name, const std::string& goalName)
{
    // Both are looked up before the test, so that the log names both when both are missing.
    const auto control = offered<Node>(name), goal = offered<Node>(goalName);
    if (control && goal)
        guideChangeScene(*control, *goal);
}

void callOffered(const std::string& name)
{
    if (const auto function = offered<OfferedCall>(name))
        function->call();
}

// --- operations

// What stands behind an operation's name. Whoever reads an argument takes it away.
class Arguments {
public:
    // This is only a view, so the text must outlive the object. The calls that are built from it
    // hold copies, as name() and rest() return strings.
    explicit Arguments(std::string_view words)
        : left(words)
    {
    }

    int number()
    {
        const std::string word = name();
        int value = 0;
        const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
        // The whole word must be a number: "12x" stops at the x and is refused, and so are "+5"
        // and a value too large for an int.
        if (error != std::errc() || end != word.data() + word.size())
            throw std::runtime_error('"' + word + "\" is no number");
        return value;
    }
    mode section() { return mode(number()); }
    std::string name()
    {
        if (left.empty())
            throw std::runtime_error("an argument is missing");
        // Without a further blank find() gives npos, and min() turns that into the end of the
        // text. Trimming what is left lets several blanks part two arguments.
        const std::size_t end = std::min(left.find(' '), left.size());
        const std::string word(left.substr(0, end));
        left = text::trim(left.substr(end));
        return word;
    }
    std::string rest() { return std::string(std::exchange(left, {})); }
    bool empty() const { return left.empty(); }

private:
    std::string_view left;
};

struct Operation {
    std::string_view name;
    Call (*read)(Arguments& given);
};

template <int State::*field> Call setField(Arguments& given)
{
    // The number is taken when the table is read, so a bad one throws then; the field is written
    // only when the script runs.
    return [value = given.number()] { state().*field = value; };
}

const Operation operations[]{
    // hints and chats; a control goes by the name under which its screen offers it
    {"guideMainScene",
        [](Arguments& given) -> Call { return [name = given.name()] { pointAt(name, guideMainScene); }; }},
    {"guideChangeScene",
        [](Arguments& given) -> Call {
            const std::string name = given.name();
            if (given.empty()) // older tables don't say where to
                return [name] { pointAt(name, guideChangeScene); };
            return [name, goal = given.name()] { pointFromTo(name, goal); };
        }},
    {"guideAnimation", [](Arguments&) -> Call { return guideAnimation; }},
    {"guideScript", [](Arguments&) -> Call { return guideScript; }},
    {"guideDialog", [](Arguments& given) -> Call { return [text = given.rest()] { guideDialog(text); }; }},
    {"guideStory",
        [](Arguments& given) -> Call {
            return [story = given.number()] {
                if (isStory(story))
                    guideStory(story);
            };
        }},
    {"removeGuide", [](Arguments&) -> Call { return removeGuide; }},

    // sections, by their numbers
    {"isGuide", [](Arguments& given) -> Call { return [section = given.section()] { isGuide(section); }; }},
    {"gotoGuide",
        [](Arguments& given) -> Call { return [section = given.section()] { gotoGuide(section); }; }},
    {"guideFinish",
        [](Arguments& given) -> Call {
            // Alone it means mode::finish, while "guideFinish 3" names the section.
            return [section = given.empty() ? mode::finish : given.section()] { guideFinish(section); };
        }},

    // the tutorial's state
    {"modeSection",
        [](Arguments& given) -> Call {
            return [section = given.section()] { state().modeSection = section; };
        }},
    {"guideStep", setField<&State::guideStep>},
    {"guideID", setField<&State::guideID>},
    {"guideCount", setField<&State::guideCount>},
    {"storyStep", setField<&State::storyStep>},
    {"animationCount", setField<&State::animationCount>},

    // a scene, by its number in scene_mode
    {"tranforScene",
        [](Arguments& given) -> Call {
            return [scene = scene_mode(given.number())] { SceneManager::tranforScene(scene); };
        }},
};

Call readOperation(std::string_view words)
{
    Arguments given(words);
    const std::string name = given.name();
    const bool ofScreen = name.find('.') != std::string::npos;
    const auto operation = std::ranges::find(operations, name, &Operation::name);
    // A name with a '.' may pass without being in the list, because `operation` isn't dereferenced
    // for it below. Whether a screen offers it shows only when the call is made.
    if (operation == std::end(operations) && !ofScreen)
        throw std::runtime_error("there is no operation \"" + name + '"');
    const Call call = ofScreen ? [name] { callOffered(name); } : operation->read(given);
    // Words left over are an error: "removeGuide now" is refused, and so is any argument behind a
    // screen's name, since callOffered() takes none.
    if (!given.empty())
        throw std::runtime_error(name + " doesn't take \"" + given.rest() + '"');
    return call;
}

}

GuideScript readGuideScript(std::string_view text)
{
    GuideScript script;
    // Empty parts are skipped, so a ';' at the end or two in a row add no call.
    for (const std::string_view part : text::split(text, ";"))
        if (const std::string_view words = text::trim(part); !words.empty())
            script.push_back(readOperation(words));
    return script;
}

void runGuideScript(GuideScript script)
{
    static int depth = 0;
    // Counts runs inside one another, not one after another: the twenty-first level throws. The
    // destructor counts down also when a call throws; otherwise each failure would use up some of
    // the limit for later scripts.
    struct Level {
        Level() { ++depth; }
        ~Level() { --depth; }
    } const level;
    if (depth > deepest)
        throw std::runtime_error("The tutorial's rows set off each other without end");
    for (const Call& call : script)
        call();
}

void GuideManager::offer(std::string_view name, Node& control)
{
    // The control must already be held by a shared_ptr, or the weak pointer is empty and the name
    // isn't found. A name that is offered again stands for the newest control.
    offers()[std::string(name)] = control.weak_from_this();
}

void GuideManager::offer(std::string_view name, Node& screen, Call call)
{
    offer(name, screen.make<OfferedCall>(std::move(call)));
}

void GuideManager::guideMainScene(std::string_view name)
{
    // pointAt() wants a function that takes a Node, so this picks that overload and doesn't call
    // itself.
    pointAt(std::string(name), guideMainScene);
}
