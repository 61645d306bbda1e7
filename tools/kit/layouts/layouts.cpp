/*
 * Compiles layouts written as text into the JSON that describes their widgets, timelines, sheets
 * and sliders. products() reads the shared definitions and picture facts once and returns one
 * product for each layout; its function calls compile(). There, definitions are gathered first,
 * then the one outermost widget is expanded, arranged and written. A root that fills the width is
 * arranged a second time in a wider window, and the comparison of both results tells which widgets
 * move or grow with it.
 */
#include "layouts.h"

#include <algorithm>
#include <memory>

#include "core/json.h"
#include "templates.h"
#include "widgets.h"

using outline::fail;
using outline::Line;
using outline::Source;
using outline::Word;

namespace {

constexpr Extent screen{960, 640};
constexpr double muchWider = 1200; // may be shared by up to six widgets in whole points

// Reads definitions, and answers the other lines.
std::vector<Line> readInto(Templates& templates, const Source& source)
{
    // Definitions go into the templates and the rest is only collected, so a layout may use a
    // template that is defined further down.
    std::vector<Line> others;
    for (Line& line : outline::parse(source.text, source.file))
        if (line.words.front().text == "define")
            templates.define(line);
        else
            others.push_back(std::move(line));
    return others;
}

// Compares a layout with itself in a window that shows more, and notes which widgets follow its edges.
void noteWhatFollows(const Value& widget, const Value& wider)
{
    // The change as a part of the added width: a widget that moves 600 of 1200 gets 0.5, one that
    // stays gets 0.
    const auto growth = [&](std::string_view field) {
        return (wider[field].at(1).number() - widget[field].at(1).number()) / muchWider;
    };
    const double moves = growth("at"), grows = growth("size") + growth("box");
    if (moves != 0 || grows != 0)
        widget.set("wider", Value::list({moves, grows}));
    // Children are matched by position, which works because both trees were written from the same
    // root.
    for (std::size_t n = 1; n <= widget["children"].size(); ++n)
        noteWhatFollows(widget["children"].at(n), wider["children"].at(n));
}

// timeline open 0.3 loop
//   Panel_Mail scale 0:0.8 0.2:1.05 0.3:1
Value timelineIn(const Line& line)
{
    const Value tracks = Value::list();
    for (const Line& track : line.children) {
        // A widget, a property and at least one key.
        if (track.words.size() < 3)
            fail(track.place(), "expected: WIDGET at|scale|rotation|opacity|visible TIME:VALUE ...");
        const Value keys = Value::list();
        for (auto word = track.words.begin() + 2; word != track.words.end(); ++word) {
            const std::size_t colon = word->text.find(':');
            if (colon == std::string::npos)
                fail(word->place, "expected TIME:VALUE, not \"" + word->text + '"');
            // "0.2:1.05" becomes the list 0.2, 1.05. Both halves keep the place of the whole word,
            // so that errors point to it.
            const Value key
                = Value::list({outline::number({"time", word->text.substr(0, colon), false, word->place})});
            const Word value{track.words[1].text, word->text.substr(colon + 1), false, word->place};
            if (value.text == "true" || value.text == "false")
                key.push(value.text == "true");
            else
                for (const double n : outline::oneOrTwo(value))
                    key.push(n);
            keys.push(key);
        }
        tracks.push({{"node", track.words[0].text}, {"property", track.words[1].text}, {"keys", keys}});
    }
    const Value timeline{{"tracks", tracks}};
    // The first two words are "timeline" and the name. Length and "loop" may follow in either
    // order; of several lengths the last counts.
    for (auto word = line.words.begin() + 2; word != line.words.end(); ++word)
        if (word->text == "loop")
            timeline.set("loop", true);
        else
            timeline.set("length", outline::number(*word));
    return timeline;
}

}

namespace layouts {

Compiled compile(const Source& layout, const std::vector<Source>& shared, const PictureFacts& pictures)
{
    Templates templates(widgets::pairs);
    for (const Source& source : shared)
        if (const std::vector<Line> others = readInto(templates, source); !others.empty())
            fail(others.front().place(), "expected only definitions here");

    const Value timelines = Value::record();
    std::vector<Line> roots;
    // A "timeline" without a name is taken for a widget and so counts among the roots.
    for (Line& line : readInto(templates, layout))
        if (line.words.front().text == "timeline" && line.words.size() > 1)
            timelines.set(line.words[1].text, timelineIn(line));
        else
            roots.push_back(std::move(line));
    if (roots.size() != 1)
        fail(roots.empty() ? outline::Place{std::make_shared<const std::string>(layout.file), 1}
                           : roots[1].place(),
            "expected one outermost widget");

    LayoutFacts known{pictures, templates.names()};
    LayoutWidget root(templates.expand(roots).front(), known);
    // A root that fills gets the screen's 960 as its width, another one keeps its own.
    const Extent size = root.natural(screen.width);
    const double height = root.fillY ? screen.height : size.height;
    root.arrange({size.width, height});
    // Collected before the second arrange(), so that the remarks speak of the normal screen and
    // not of the wider window.
    std::string remarks;
    for (const std::string& line : root.tooLarge())
        remarks += line + '\n';
    // Has to be written before the root is arranged again, which overwrites the places and sizes.
    const Value written = root.written();
    if (root.fillX) {
        root.arrange({size.width + muchWider, height});
        noteWhatFollows(written, root.written());
    }

    const Value whole = Value::record();
    if (!known.sheets.empty()) {
        const Value sheets = Value::list();
        for (const std::string& sheet : known.sheets)
            sheets.push(sheet);
        whole.set("sheets", sheets);
    }
    if (!known.sliders.empty())
        whole.set("sliders", known.sliders);
    whole.set("root", written);
    if (!timelines.empty())
        whole.set("timelines", timelines);
    return {json::write(whole), remarks};
}

std::vector<Product> products(const std::string& assets)
{
    const std::string folder = assets + "/layouts/";
    struct Common {
        std::vector<Source> shared;
        PictureFacts pictures;
    };
    // The functions below run after this one has returned; each holds a share of this, which keeps
    // it alive without reading it again.
    const auto common = std::make_shared<const Common>(
        outline::readFolder(folder + "shared", ".ui"), readPictureFacts(assets));
    // Shared texts and picture facts are part of each layout's recipe, so a change in one of them
    // alters the recipes of all layouts.
    std::string recipe;
    for (const Source& source : common->shared)
        recipe += source.text;
    for (const auto& [name, fact] : common->pictures)
        recipe += name + ' ' + std::to_string(fact.width) + ' ' + std::to_string(fact.height) + ' '
            + fact.sheet + json::write(fact.insets) + '\n';

    std::vector<Product> products;
    for (const Source& source : outline::readFolder(folder, ".ui")) {
        // Cuts off the folder and the 3 characters of ".ui": "mail.ui" in the folder gives "mail".
        // What lies in "shared/" holds only definitions and makes no product.
        const std::string name = source.file.substr(folder.size(), source.file.size() - folder.size() - 3);
        if (!name.starts_with("shared/"))
            products.push_back(
                {name + ".json", recipe + source.text, [common, source, file = name + ".json"] {
                     const Compiled layout = compile(source, common->shared, common->pictures);
                     return std::vector<PackageFile>{{file, layout.json, layout.remarks}};
                 }});
    }
    return products;
}

}
