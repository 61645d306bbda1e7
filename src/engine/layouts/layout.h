// Makes the widgets of screens from their layout files. What such a file may say stands below.
#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "engine/widgets/widget.h"

namespace layouts {

// A fresh tree each time; the parsed file is cached. The name is tried as given, then with "_2048x1536"
// before its first dot, then without that suffix. A missing or damaged file gives none and a log line that
// names it. A wrong or unknown field gives a log line that names the widget, the field and what was expected;
// the rest counts.
std::shared_ptr<Widget> load(std::string_view name);
// The same, but throws std::runtime_error with the layout's name when there is none.
std::shared_ptr<Widget> get(std::string_view name);

// Timelines run on a tree that load() made of that layout.
bool hasTimeline(std::string_view layout, std::string_view timeline);
bool playTimeline(
    Widget& root, std::string_view layout, std::string_view timeline, std::function<void()> done = {});
void stopTimelines(Widget& root); // what they have moved stays where it is
void releaseTimelines();          // stops those on every tree

}

// A layout file is JSON:
//
// {"size": [960, 640],         the size that the screen was designed for; the root's own unless it says
//  "sheets": ["Mail.plist"],   loaded before the pictures are looked up
//  "sliders": {"List": "Bar"}, scroll views and the sliders bound to them, by their names
//  "root": { ... },            a widget
//  "timelines": {"open": {"length": 0.5, "loop": false, "tracks": [
//     {"node": "Panel_Mail", "property": "scale", "keys": [[0, 0], [0.5, 1]]}]}}}
//
// A widget's fields, all but "kind" with a default:
//   every kind    "kind", "name": "", "tag": -1, "z": 0, "at": [0, 0], "anchor": [0.5, 0.5], "size",
//                 "scale": 1 or [1, -1], "rotation": 0 (degrees, clockwise), "flip": [false, false],
//                 "visible": true, "opacity": 255, "colour": "#ffffff" (tints the picture),
//                 "passOpacity": false, "passTint": false,
//                 "wider": [0, 0] (how far it moves to the right, and how much it grows, for each point
//                 by which the window is wider than the design),
//                 "children": [widgets, in this one's space from its lower left corner]
//   but richText  "enabled": true, "touch": false (true for check boxes, sliders, edit boxes and scrolling)
//   widget        nothing more
//   panel         "picture", "insets", "fill": "#00000080", "clip": false; anchored at [0, 0], as are the two
//                 below
//   scrollView    as panel, "clip" being true; "direction": "vertical", "horizontal" or "both",
//                 "inner": [600, 900], "bounce": true, "inertia": true
//   pageView      as panel, "clip" being true; every child is a page
//   image         "picture", "insets"
//   button        "picture", "pressed", "disabled", "insets", "highlighted": false, and the fields of a text
//                 for its caption, which stands in the middle; one that stands elsewhere is a child
//   checkBox      as button; "mark", "checked": false
//   text          "text", "font": "FZCuYuan.TTF", "fontSize": 20, "textColour": "#ffffff",
//                 "align": ["left", "top"] ("centre", "right", "bottom"), "outline": [2, "#000000"],
//                 "shadow": [1, -1, "#000000"], "box": [200, 60] (wraps in it; a height of 0 follows the
//                 text), which "size" means here too
//   richText      "runs": [{"text", "font", "fontSize", "textColour", ...}], "box"
//   textField     as text; "placeholder" is what it shows
//   editBox       as text, without "box"; "picture", "insets", "placeholder", "maxLength": 0,
//                 "password": false, "mode": "any", "email", "phone" or "number"
//   digits        "strip": {"picture", "digit": [18, 24], "first": "0"}, "text"
//   loadingBar    "picture", "insets", "percent": 100
//   progress      "picture", "percent": 0, "radial": true (else upward), "reverse": false
//   slider        "bar", "knob", "insets", "knobInsets", "percent": 0; "rotation": 90 makes it upright, 0 at
//                 the top
//
// A picture is "a.png" (a sheet's frame or a file), {"frame": "a.png"} or {"file": "a.png"}. Pictures give
// images, buttons and bars without a "size" theirs. "insets" are [left, bottom, right, top] and make a
// nine-slice. Colours are "#rrggbb"; those of a fill may have an alpha, "#rrggbbaa". A track's property is
// "at", "scale", "rotation", "opacity" or "visible"; a key is a time and one or two numbers (for "visible"
// true or false). Nodes are found by name in the root; the root itself goes by its own.
