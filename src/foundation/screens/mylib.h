// What nearly every screen needs: delayed calls, alerts, small geometry, labels, and fitting layouts to the
// screen.
#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/clock.h"
#include "core/value.h"
#include "engine/sprites/sprite.h"
#include "engine/texts/label.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/image.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/slider.h"
#include "engine/widgets/widget.h"

// Logs a line, in debug builds only.
void DEBUG_LOG(std::string_view format, std::initializer_list<Value> values = {});

namespace mylib {

inline constexpr Colour redColor{230, 80, 80};   // errors, shortages
inline constexpr Colour greenColor{80, 230, 80}; // success

// --- texts and lists
std::vector<std::string> split(std::string_view text, std::string_view separators); // drops empty parts
int index(const Value& list, const Value& value);                                   // from 1; -1 when absent
// A new list of the same items; equal ones keep their order.
Value sorted(const Value& list, const std::function<bool(const Value& a, const Value& b)>& before);
std::string showInt64(std::string_view bytes); // the server's long ids, in hexadecimal
// Some digit strips also have letters and signs, in the order of `characters`. Turns a text into one that
// such a strip shows; characters that it doesn't have are dropped.
std::string convertNormalString2AtlasText(std::string_view characters, std::string_view text);

// --- time
clocks::Date getServerTime(double offset = 0); // the device's clock in the server's zone
bool isSameDay(double first, double second);   // compares only the day of the month
// The call comes even when the screen that asked for it has gone, so it may hold only weak references to it.
TimerHandle callLater(std::function<void()> call, double seconds, std::string_view logName = "");

// --- screens
// Without actions the one button only closes it; with two, the left button cancels (cAlertLayer).
void showAlert(std::string_view text, std::function<void()> first = {}, std::function<void()> second = {});
void selfRemove(Node& node);
Node& notificationNode();                                       // above every scene
void runScaleAction(Node& node);                                // pops in
void runScaleFade(Node& node, std::function<void()> done = {}); // pops out, then the node is removed
// A window grows to its size, but the darkness behind it, its "Background_Shadow", is whole at once.
void growOpen(Widget& window, double seconds);
void checkCachedTexture(); // logs pictures that are loaded twice, in debug builds
std::string versionBuildTime();

// --- labels and sprites
std::shared_ptr<Label> LabelOutline(std::string_view text, double size, Colour colour, Colour shadow);
void updateNumericalLabel(Widget& label, double value);         // rounded up
std::shared_ptr<Sprite> createSprite(std::string_view picture); // none when missing

// --- geometry. Each answers how far a point is from the straight way from a to b, or `noDistance` when a and
// b are the same point. The first takes the way as endless. The second answers `noDistance` for points that
// lie before a or beyond b.
inline constexpr double noDistance = 9999999999;
double distPoint2DLine(Vec2 point, Vec2 a, Vec2 b);
double distPoint2LinePenatrate(Vec2 point, Vec2 a, Vec2 b);

// --- fitting layouts to the screen
void autoScaleWidget4DifferentResolution(Widget& root); // fits a layout to the screen and centres it
void setUI2Center(Widget& widget);                      // and adds the glow of standard buttons
void keepAspectRatio(Node& node); // shrinks it on screens that are narrower than the design
// Puts a widget into the corner of the screen. Its parent has the given size and stands in the middle.
void alignWidget2LeftBottom(Size parent, Widget& widget);
void coverWidgetWith(Node& old, std::shared_ptr<Node> cover); // hides the old node and puts the new one there

void addFX2Widget(Node& widget); // adds the glow of standard buttons, only once to each

// --- looks of whole trees
void recursiveSetWidgetShader(Node& widget, std::string_view program); // texts keep their own
void clippingcircleShader(Widget& image, std::string_view program);    // a circle, with "shader_player_mask"
void lockButton(Widget& button);

// --- widgets
void bindSlide2ScrollView(Slider& slider, ScrollView& view);
struct EditStyle {
    double fontSize = 20;
    Colour colour{};
    std::string placeholder = "";
    bool password = false;
    InputMode mode = InputMode::email;
};
std::shared_ptr<EditBox> createEditBox(Size size, Vec2 position, const EditStyle& style);

// --- the roster's card, with its stretched pictures baked into plain ones
void preHandleNodeWidgetPlayerCenter();              // once, at launch
std::shared_ptr<Widget> getNodeWidgetPlayerCenter(); // to be cloned for every card

void install(); // at start-up: from then on the player hears of errors

}
