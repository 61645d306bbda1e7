// The window, the scenes on their stack and the frame loop that drives everything.
//
// One frame: 1 window events and touches, 2 background results, 3 timers, 4 per-frame updates,
// 5 actions, scrolling and animations, 6 scene changes, 7 drawing, 8 freeing removed nodes.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/pictures/redraw.h"
#include "engine/stage/node.h"

// A whole screen. It is as large as the visible area and may be built and held long before it runs.
class Scene : public Node {
public:
    explicit Scene(std::string_view name = "");
    ~Scene() override;
};

// A plain node as large as the visible area.
class Layer : public Node {
public:
    Layer();
};

class TextTarget;

namespace stage {

inline constexpr double frameSeconds = 1.0 / 30;

struct Settings {
    int width = 960, height = 640; // of the window, in pixels
    bool headless = false;         // no visible window and no sound; drawn by the same renderer
    std::string title = "";
    double designWidth = 960, designHeight = 640;
};

// Opens the window. Throws std::runtime_error with a text for the user when that can't be done.
void open(const Settings& settings);
void close(); // frees all scenes and the window; stage::open may follow
void run();   // frames, one every frameSeconds, until the window closes or quit() is called
void quit();
bool closing();

Size designSize();
Size visibleSize(); // fixed at open
Vec2 visibleOrigin();
Vec2 middle();     // of the visible area
Size windowArea(); // in design points, bars included: 960 x 720 in a 1024 x 768 window

// --- scenes. Changes come in order at the frame's end; time stops at once for a scene that is told to go.
void replace(std::shared_ptr<Scene> scene, double fadeSeconds = 0);    // the top scene
void replaceAll(std::shared_ptr<Scene> scene, double fadeSeconds = 0); // the whole stack
void push(std::shared_ptr<Scene> scene, double fadeSeconds = 0);
bool pop(double fadeSeconds = 0); // false for the only scene
constexpr double usualFade = 0.3;
// The one that will be on top after all changes asked for so far; none before the first scene.
std::shared_ptr<Scene> runningScene();
int depth(); // of the stack, after all changes asked for so far
bool fading();
Node& notificationNode(); // drawn above all scenes, outlives them

// --- while a handler blocks (core/wait.h): with a redraw hook the scene on stage is drawn at most
// every 0.05 s, the hook being called before each drawing.
void redrawWhileWaiting(std::function<void()> hook); // none: the picture stands still

// --- typing
void focusText(TextTarget& target); // whoever had the focus loses it
void endText(TextTarget& target);   // does nothing when another one has the focus
bool hasTextFocus(const TextTarget& target);
bool copyText(const std::string& text); // for the user to paste it into other programs

// --- one tap has paid for something, used it up or switched it: what else belongs to a double or triple
// click isn't heard. Requests that change something say so themselves.
void ignoreDoubleClick();

// --- keys, for developer tools only
void setKeyHook(std::function<void(int key, bool down)> hook);

// --- for nodes
void keepUntilFrameEnds(std::shared_ptr<Node> removed);

// --- tests and tools step frames by hand; the clocks (core/clock.h) then move only with them and with waits
void frame(double step = frameSeconds); // one whole frame in which so much time has passed
void drawFrames(bool on); // off: only pictures that are asked for are drawn, until the stage closes
// What is injected here arrives in the next frame, as from the window.
void touchBegan(Vec2 point);
void touchMoved(Vec2 point);
void touchEnded(Vec2 point);
void tap(Vec2 point);                       // began and ended, a frame each; never part of a double click
void turnWheel(Vec2 point, double notches); // away from the user, or towards him when below 0
void typeText(std::string_view text);
void pressKey(int key, int modifiers = 0); // SDL's codes and masks
void savePicture(std::string_view path);   // of the whole window, as PNG
struct Counts {
    int nodes, timers, textures, scenes;
};
Counts counts();

}

// Who gets what is typed: an edit box while it has the focus.
class TextTarget {
public:
    virtual ~TextTarget();                             // gives up the focus
    virtual void typed(std::string_view text) = 0;     // finished text
    virtual void composing(std::string_view text) = 0; // what the input method has so far; "" when it is done
    virtual void keyPressed(int key, bool shift) = 0;  // SDL key codes; none while a text is being composed
    virtual void focusLost() = 0;                      // a text being composed has been typed before
    virtual Rect textArea() const = 0;            // on the screen; a touch elsewhere takes the focus away
    virtual bool secret() const { return false; } // typed without an input method, which would show it
    virtual void pasted(std::string_view text) { typed(text); }
};
