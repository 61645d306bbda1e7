/*
 * Shows alerts as popups over the running scene, with one button or two. A request is opened at
 * once, or kept until the first frame that finds a scene. Opening fills the layout from its file,
 * or one built in code when that fails, with the text and the buttons. Text with bracket groups is
 * cut into coloured pieces and set line by line; other text goes into the layout's own label. Open
 * alerts are found again by their name and told apart by a rising number, by which the later ones
 * can be carried over to another scene.
 */
#include "foundation/screens/alert_layer.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

#include "core/bridge.h"
#include "core/log.h"
#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/stage/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/panel.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/heights.h"
#include "foundation/screens/mylib.h"

namespace {

constexpr Size plainArea{270, 210};
constexpr double halfButtonGap = 6; // from the popup's middle
constexpr int startOrder = 10;      // on the scenes of the start
constexpr std::string_view alertName = "cAlertLayer";
int newest = 0; // the number of the last alert; it is its tag
constexpr std::string_view hexadecimal = "0123456789abcdefABCDEF";

// --- the markup. A run is a group in brackets, the text behind it, and the next group, which ends it.

struct Run {
    std::size_t start, end;
    std::string_view opening, content;
};

// In "[ff0000]red[-]!" the run reaches from 0 to 14, with "ff0000" as its opening and "red" as its
// content. What the groups contain isn't checked here. The views point into the text, which must
// outlive the run.
std::optional<Run> findRun(std::string_view text, std::size_t from)
{
    const std::size_t start = text.find('[', from);
    const std::size_t opened = text.find(']', start);
    const std::size_t closing = text.find('[', opened);
    const std::size_t closed = text.find(']', closing);
    // A search that starts at npos finds nothing either, so a bracket missing anywhere shows in
    // this last result.
    if (closed == std::string_view::npos)
        return {};
    return Run{start, closed + 1, text.substr(start + 1, opened - start - 1),
        text.substr(opened + 1, closing - opened - 1)};
}

struct Piece {
    std::string text;
    Colour colour;
};

// Missing digits count as 0.
Colour colourOf(std::string_view digits)
{
    const auto part = [&](std::size_t place) {
        // "ff8000" gives 255, 128, 0, and "ff" gives 255, 0, 0. std::stoi throws on what is no
        // number, so coloured() lets only hexadecimal digits through.
        const std::string two(text::sub(digits, std::ptrdiff_t(place) + 1, std::ptrdiff_t(place) + 2));
        return std::uint8_t(two.empty() ? 0 : std::stoi(two, nullptr, 16));
    };
    return {part(0), part(2), part(4)};
}

Piece coloured(std::string_view piece, Colour usual)
{
    const std::optional<Run> run = findRun(piece, 0);
    const bool whole = run && run->start == 0 && run->end == piece.size();
    // A group such as "[tip]" is no colour: the piece then keeps its brackets and is shown as
    // written.
    if (whole && run->opening.find_first_not_of(hexadecimal) == std::string_view::npos)
        return {std::string(run->content), colourOf(run->opening)};
    return {std::string(piece), usual};
}

// Line breaks are pieces of their own. They also cut runs, which then are runs no more.
void addLines(std::vector<Piece>& pieces, std::string_view text, Colour usual)
{
    // "[ff0000]a\nb[-]" becomes "[ff0000]a", the break and "b[-]", both texts in the usual colour.
    // An empty line gives an empty piece.
    for (std::size_t end; (end = text.find('\n')) != std::string_view::npos; text.remove_prefix(end + 1)) {
        pieces.push_back(coloured(text.substr(0, end), usual));
        pieces.push_back({"\n", usual});
    }
    pieces.push_back(coloured(text, usual));
}

std::vector<Piece> cut(std::string_view markup, Colour usual)
{
    std::vector<Piece> pieces;
    std::size_t done = 0;
    while (const auto run = findRun(markup, done)) {
        addLines(pieces, markup.substr(done, run->start - done), usual);
        addLines(pieces, markup.substr(run->start, run->end - run->start), usual);
        // The closing group is used up with its run and can't open the next: in
        // "[ff0000]a[00ff00]b[-]" only "a" is coloured, and "b[-]" stays as it is.
        done = run->end;
    }
    addLines(pieces, markup.substr(done), usual);
    return pieces;
}

// Puts pieces side by side; every line is centred when it ends.
struct Lines {
    const TextLabel& pattern;
    double y; // the upper edge of the present line
    std::vector<std::shared_ptr<TextLabel>> line = {};
    cAlertLayer::RichLabel result = {.node = std::make_shared<Node>()};

    void add(const Piece& piece)
    {
        const auto label = std::static_pointer_cast<TextLabel>(pattern.clone());
        // showText() has hidden the pattern, but its copies are to be seen.
        label->setVisible(true);
        label->setBox({});
        label->setText(piece.text);
        label->setColour(piece.colour);
        label->setAnchor({0, 1});
        label->setPosition(0, y);
        result.node->add(label);
        line.push_back(label);
    }

    // The bounds reach to where the next line begins.
    void endLine()
    {
        // The widths are known only when the line is complete. Pieces 40 and 60 wide begin at -50
        // and -10, so the line lies evenly about 0. They keep the y they were added with, since at
        // a break richLable() has already lowered the present one.
        double x = 0;
        for (const auto& piece : line)
            x -= piece->size().width / 2;
        for (const auto& piece : std::exchange(line, {})) {
            piece->setPosition(x, piece->position().y);
            result.left = std::min(result.left, x);
            x += piece->size().width;
            result.right = std::max(result.right, x);
            result.top = std::max(result.top, y);
            result.bottom = std::min(result.bottom, y - piece->size().height);
        }
    }
};

// --- the popup

struct Request {
    std::string text;
    // Alone, the first belongs to the confirming button. When there is a second, that one is for
    // confirming, and the first is what cancelling does.
    cAlertLayer::Action first, second;
    Colour textColour; // beside the coloured runs
    std::string buttonLabel;
    bool atStart = false;
};

void showText(Widget& layout, const Request& request)
{
    auto& pattern = layout.get<TextLabel>("Mention_Text");
    pattern.setVisible(false);
    // A run that turns out to be no colour leads here, too. The request's text colour counts only
    // on this path.
    if (findRun(request.text, 0)) {
        const auto rich = cAlertLayer::richLable(pattern, request.text, request.textColour);
        pattern.parent()->add(rich.node);
        return;
    }
    TextStyle centred = pattern.style(); // as coloured texts are
    centred.alignX = AlignX::centre;
    centred.alignY = AlignY::centre;
    pattern.setStyle(centred);
    pattern.setBox(plainArea);
    pattern.setText(request.text);
    pattern.setVisible(true);
}

void closeOnTap(Widget& button, const std::shared_ptr<Node>& popup, const cAlertLayer::Action& action)
{
    // The popup will own the layout and so the button with this handler: a shared pointer here
    // would keep all of them alive for good.
    button.onTap([popup = std::weak_ptr(popup), action] {
        if (const auto open = popup.lock())
            open->removeSelf();
        if (action)
            action();
    });
}

void showButtons(Widget& layout, const std::shared_ptr<Node>& popup, const Request& request)
{
    auto& button = layout.get<Widget>("Button_Sure");
    auto& label = button.get<Widget>("Button_Sure_Text");
    if (!request.buttonLabel.empty())
        label.setText(request.buttonLabel);
    if (request.second) {
        // Copied before the original turns into the cancelling button, so the copy keeps the
        // confirming label, be it the layout's or the requested one.
        const auto confirm = button.clone();
        closeOnTap(*confirm, popup, request.second);
        label.setText("取消");
        makeLesserChoice(button);
        const double middle = button.parent()->size().width / 2;
        // In the plain layout, 420 wide with a button of 146, the middles come to 210 - 79 = 131
        // and 210 + 79 = 289, which leaves 12 between the buttons.
        const double distance = button.size().width / 2 + halfButtonGap;
        confirm->setPosition(middle + distance, button.position().y);
        button.setPosition(middle - distance, button.position().y);
        button.parent()->add(confirm);
    }
    closeOnTap(button, popup, request.first);
}

// The alert's own layout may be what is damaged. This one has the same parts and needs no file.
std::shared_ptr<Widget> plainLayout()
{
    constexpr Size size{420, 300}, buttonSize{146, 48};
    constexpr Colour background{27, 47, 140}, buttonColour{230, 150, 20};
    auto layout = std::make_shared<Panel>(size);
    layout->setFill(background);
    // showText() and showButtons() look the parts up by these names, which must match those in the
    // layout file.
    auto& text = layout->make<TextLabel>("", TextStyle{.size = 22});
    text.setName("Mention_Text");
    text.setPosition(size.width / 2, 180);
    auto& button = layout->make<Panel>(buttonSize);
    button.setName("Button_Sure");
    button.setAnchor({0.5, 0.5});
    button.setFill(buttonColour);
    button.setPosition(size.width / 2, 50);
    auto& caption = button.make<TextLabel>("确定", TextStyle{.size = 22});
    caption.setName("Button_Sure_Text");
    caption.setPosition(buttonSize.width / 2, buttonSize.height / 2);
    return layout;
}

void fill(Widget& layout, const std::shared_ptr<Node>& popup, const Request& request)
{
    // The plain layout has no such part, hence maybe().
    layout.maybe<Widget>("Background_Shadow").setVisible(false);
    showText(layout, request);
    showButtons(layout, popup, request);
}

void open(const Request& request)
{
    const auto popup = std::make_shared<cUIBaseLayer>(Colour{0, 0, 0}, request.atStart ? 0 : 196);
    popup->setName(alertName);
    std::shared_ptr<Widget> layout = layouts::load("Global_Mention.json");
    // The layout joins the popup only once it is filled, so one that fails halfway is dropped
    // unseen.
    if (!layout || !errors::guard("alert", [&] { fill(*layout, popup, request); })) {
        layout = plainLayout();
        fill(*layout, popup, request);
    }
    popup->add(layout);
    stage::runningScene()->add(popup, request.atStart ? startOrder : heights::popup, ++newest);
    mylib::setUI2Center(*layout);
    mylib::runScaleAction(*layout);
}

// Alerts that came before there was a scene to show them on.
std::vector<Request>& waiting()
{
    static std::vector<Request> requests;
    return requests;
}

void openLater(const Request& request)
{
    waiting().push_back(request);
    static TimerHandle watch;
    // One watch serves all waiting requests.
    if (watch.active())
        return;
    watch = timers::everyFrame([] {
        if (!stage::runningScene())
            return;
        watch.cancel();
        // The list is emptied before the first of them opens, and they open in the order in which
        // they came.
        for (const Request& late : std::exchange(waiting(), {}))
            open(late);
    });
}

void show(const Request& request)
{
    if (stage::runningScene())
        open(request);
    else
        openLater(request);
}

}

namespace cAlertLayer {

void showAlert(
    std::string_view text, Action first, Action second, Colour textColour, std::string_view buttonLabel)
{
    show({std::string(text), std::move(first), std::move(second), textColour, std::string(buttonLabel)});
}

void showStartAlert(std::string_view text, Action first, Action second, std::string_view buttonLabel)
{
    // The game ends even if the first action fails. The second one, if given, doesn't end it.
    const Action end = [first = std::move(first)] {
        if (first)
            errors::guard("start", first);
        bridge::call("AppController", "exitGame", Value::record());
    };
    show({.text = std::string(text),
        .first = end,
        .second = std::move(second),
        .textColour = {},
        .buttonLabel = std::string(buttonLabel),
        .atStart = true});
}

bool isOpen()
{
    const auto scene = stage::runningScene();
    // Before there is a scene, a waiting alert counts as open.
    return scene ? scene->findNode(alertName) != nullptr : !waiting().empty();
}

void openWhole()
{
    const auto scene = stage::runningScene();
    if (!scene)
        return;
    for (const auto& child : scene->children())
        if (child->name() == alertName) {
            // Ends the opening animation at once. open() adds the layout to the popup before
            // anything else, so it is the first child.
            Node& layout = *child->children().front();
            layout.stopActions();
            layout.setScale(1);
        }
}

int newestAlert()
{
    return newest;
}

// If newestAlert() was 4 beforehand, alert 5 moves along and alert 4 stays with its old scene.
void moveAlerts(const Node& from, Node& to, int after)
{
    // Detaching changes the scene's own list, so a copy is walked; it also keeps each alert alive
    // between the two parents.
    const std::vector<std::shared_ptr<Node>> children = from.children();
    for (const std::shared_ptr<Node>& child : children)
        if (child->name() == alertName && child->tag() > after) {
            child->detach();
            to.add(child);
        }
}

RichLabel richLable(const TextLabel& pattern, std::string_view markup, Colour colour)
{
    Lines lines{pattern, pattern.size().height / 2};
    for (const Piece& piece : cut(markup, colour)) {
        if (piece.text != "\n") {
            lines.add(piece);
            continue;
        }
        lines.y -= pattern.size().height;
        lines.endLine();
    }
    lines.endLine();
    // Each further line adds one height below and lifts the whole by half a height, so the text
    // grows evenly both ways. With a height of 20 and three lines, y goes from 10 to -30 and the
    // node rises by 15.
    lines.result.node->setPosition(pattern.position() - Vec2{0, lines.y / 2});
    return lines.result;
}

std::string plainText(std::string_view written)
{
    // findRun() knows only the plain brackets, so with the wide ones "[ff0000]" is shown as text
    // and colours nothing.
    return text::replace(text::replace(written, "[", "［"), "]", "］");
}

}
