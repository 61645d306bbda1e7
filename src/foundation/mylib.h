// What nearly every screen needs: the server's clock, delayed calls, alerts, small geometry, labels, and
// fitting layouts to the screen.
#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/clock.h"
#include "core/value.h"
#include "engine/edit_box.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/scroll_view.h"
#include "engine/slider.h"
#include "engine/sprite.h"
#include "engine/widget.h"

// Logs a line, in debug builds only.
void DEBUG_LOG(std::string_view format, std::initializer_list<Value> values = {});
// Where errors end that nobody handles: logged and shown in an alert. Records and lists are ignored.
void G_TRACKBACK(const Value& error);

namespace mylib {

inline constexpr Colour redColor{230, 80, 80};   // errors, shortages
inline constexpr Colour greenColor{80, 230, 80}; // success

// --- texts and lists
std::vector<std::string> split(std::string_view text, std::string_view separators); // drops empty parts
std::string lastComponent(std::string_view text);                                   // behind the last dot
std::string firstComponent(std::string_view text);                                  // before the first dot
int index(const Value& list, const Value& value);                                   // from 1; -1 when absent
// A new list of the same items; equal ones keep their order.
Value sorted(const Value& list, const std::function<bool(const Value& a, const Value& b)>& before);
std::string showInt64(std::string_view bytes); // the server's long ids, in hexadecimal
// For digit strips whose pictures stand in the order of `characters`; what is not among them is dropped.
std::string convertNormalString2AtlasText(std::string_view characters, std::string_view text);

// --- time
clocks::Date getServerTime(double offset = 0); // the device's clock in the server's zone
bool isSameDay(double first, double second);   // the day of the month, for times close together
// Runs even when the screen that asked for it has gone: give it weak references only.
TimerHandle callLater(std::function<void()> call, double seconds, std::string_view logName = "");

// --- screens
// Without actions the one button only closes it; with two, the left button cancels (cAlertLayer).
void showAlert(std::string_view text, std::function<void()> first = {}, std::function<void()> second = {});
void selfRemove(Node& node);
Node& notificationNode();                                       // above every scene
void runScaleAction(Node& node);                                // pops in
void runScaleFade(Node& node, std::function<void()> done = {}); // pops out and is removed
void checkCachedTexture(); // debug builds: tells of pictures that are loaded twice
std::string versionBuildTime();

// --- labels and sprites
std::shared_ptr<Label> LabelOutline(std::string_view text, double size, Colour colour, Colour shadow);
void updateNumericalLabel(Widget& label, double value);         // rounded up
std::shared_ptr<Sprite> createSprite(std::string_view picture); // none when missing

// --- geometry. Where there is no such distance the answer is `noDistance`.
inline constexpr double noDistance = 9999999999;
double distPoint2DLine(Vec2 point, Vec2 a, Vec2 b);         // the infinite line
double distPoint2Line(Vec2 point, Vec2 a, Vec2 b);          // from a to b
double distPoint2LinePenatrate(Vec2 point, Vec2 a, Vec2 b); // only where the point stands beside the way

// --- fitting layouts to the screen
void autoScaleWidget4DifferentResolution(Widget& root); // by the size that it was drawn for; then centres it
void setUI2Center(Widget& widget);                      // and lets its buttons glow
void keepAspectRatio(Node& node);                       // smaller on screens narrower than the design
// Corners of the screen, for children of something of that size in its middle.
void alignWidget2RightBottom(Size parent, Widget& widget);
void alignWidget2LeftBottom(Size parent, Widget& widget);
void alignWidget2RightTop(Size parent, Widget& widget);
void alignWidget2LeftTop(Size parent, Widget& widget);
void coverWidgetWith(Node& old, std::shared_ptr<Node> cover); // the new node stands in the place of the old

void addFX2Widget(Node& widget); // standard buttons get their glow, once

// --- looks of whole trees
void recursiveSetWidgetShader(Node& widget, std::string_view program); // texts keep their own
void clippingcircleShader(Widget& image, std::string_view program);    // round, with "shader_player_mask"
void recursiveSetWidgetOpacity(Node& widget, int opacity);
void lockButton(Widget& button);

// --- widgets
void bindSlide2ScrollView(Slider& slider, ScrollView& view);
void updateSliderManually(Slider& slider, const ScrollView& view);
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

void install(); // at start-up: errors go to G_TRACKBACK from then on

}
