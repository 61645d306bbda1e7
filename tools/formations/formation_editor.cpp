/*
 * Keeps one document in formation_data and edits it in place through the buttons, the marks on the
 * court and the words below it. A tap on a button goes through selectFormation and showSelected to
 * selectTimeLine, which sets currentStep and has the marks placed by pointOf and placeOf. Dragging
 * a mark or choosing a screen goes the other way and writes into the same points. The arrows are
 * worked out anew on each frame, so no edit has to refresh them. The document reaches the disk
 * only in save_record.
 */
#include "formations/formation_editor.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/bridge.h"
#include "core/files.h"
#include "core/json.h"
#include "core/log.h"
#include "core/text.h"
#include "engine/widgets/edit_box.h"
#include "formations/play_back.h"
#include "foundation/device/game_config.h"
#include "foundation/screens/mylib.h"

namespace {

constexpr int plays = 40, playsInRow = 5, mostSteps = 12;
constexpr int firstAttacker = 6, ballPost = 11;

constexpr double playTextSize = 52, stepTextSize = 100, commandTextSize = 80, renameTextSize = 64,
                 newsTextSize = 36;
constexpr double newsWidth = 950;
// The ball hangs at a corner of whoever has it, away from the basket, where screens come from.
constexpr Vec2 inHand{1.25, 1.25};
constexpr double ballScale = 0.75;
constexpr double besidePost = 25;        // between the middle of a mark and an arrow
constexpr Insets arrowEnds{4, 2, 30, 2}; // its shaft is stretched, its head is not
constexpr double arrowHeight = 44;
constexpr double besideEndLine = 0.01; // 0 would count from the other end line
constexpr Colour grey{128, 128, 128}, taken{0, 0, 128}, vacant{80, 80, 80}, white{255, 255, 255};

// Who stands in a place of the document; the order is its own inverse.
int positionOf(int place)
{
    return game_config::ALL_POSITION.at(static_cast<std::size_t>(place)).inEditor;
}

std::string markOf(int position)
{
    return std::to_string(position) + ".png";
}

// Value lists count from 1: x is at(1), y is at(2), and an attacker who sets a screen has his
// target at(3).
Value pointAt(double x, double y)
{
    return Value::list({x, y});
}

Value frameOf(std::initializer_list<Value> points)
{
    return Value::list(points);
}

// As the game's set plays are written: without needless digits, and without a negative zero.
double hundredths(double length)
{
    // -0.004 rounds to -0 and 0.4567 to 0.46; adding 0.0 turns -0 into 0 and leaves other numbers
    // as they are.
    return std::round(length * 100) / 100 + 0.0;
}

// A step of a play stands on each line, as in the game's set plays: so one sees what has been changed.
std::string textOf(const Value& document)
{
    std::string text = "{";
    for (const auto& [number, play] : document.fields()) {
        text += (text == "{" ? "\n  " : ",\n  ") + json::write(number) + ": {";
        // exchange returns the old separator and stores the next one, so the first entry gets a
        // blank and later ones a comma.
        std::string_view comma = " ";
        for (const auto& [name, value] : play.fields()) {
            text += std::string(std::exchange(comma, ", ")) + json::write(name) + ": ";
            if (name != "pos") {
                text += json::write(value);
                continue;
            }
            std::string_view before = "[\n    ";
            for (const Value& frame : value)
                text += std::string(std::exchange(before, ",\n    ")) + json::write(frame);
            text += " ]";
        }
        text += " }";
    }
    return text + "\n}\n";
}

// A touch counts when it begins on the node and ends there.
void onTap(Node& node, std::function<void()> tap)
{
    // The handlers hold a bare reference to the node, so they must not outlive it. A finger that
    // slides off before it lifts, or a node hidden meanwhile, gives no tap.
    node.listen({.began = [&node](const Touch& touch) { return node.holds(touch.point); },
        .ended =
            [&node, tap = std::move(tap)](const Touch& touch) {
                if (node.visible() && node.holds(touch.point))
                    tap();
            },
        .swallow = true});
}

Sprite& addSprite(Node& to, const std::string& picture, Vec2 at)
{
    // A picture that can't be had gives an empty sprite instead of null, so there is something to
    // refer to; the parent keeps it alive afterwards.
    auto sprite = Sprite::create(picture);
    if (!sprite)
        sprite = std::make_shared<Sprite>();
    sprite->setPosition(at);
    to.add(sprite);
    return *sprite;
}

}

// --- the places for plays

cFormation_button::cFormation_button(cFormationEditor& owner, int id)
    : formation_id(id)
    , border(make<Sprite>())
    , editor(owner)
    , label(make<Label>("N/A", TextStyle{.size = playTextSize}))
{
    // The picture comes first, because the border and the label are centred by the button's size.
    // updateLabel must precede the tint, since isEmptyFormation goes by the label's text, and the
    // editor must have loaded its document by then.
    setPicture("formation_button.png");
    border.setPicture("formation_select_border.png");
    for (Node* const inside : {static_cast<Node*>(&border), static_cast<Node*>(&label)})
        inside->setPosition(size().width / 2, size().height / 2);
    border.setVisible(false);
    updateLabel();
    setTint(isEmptyFormation() ? vacant : taken);
    onTap(*this, [this] { selectFormation(); });
}

void cFormation_button::updateLabel()
{
    const Value play = editor.formation_data[formation_id];
    label.setText(play.isNone() ? "N/A" : play["name"].text());
}

bool cFormation_button::isEmptyFormation() const
{
    return label.text() == "N/A";
}

void cFormation_button::selectFormation()
{
    // Choosing the same place again does nothing, so the current step and the selected mark stay
    // as they are.
    if (editor.current_select_formation == this)
        return;
    if (editor.current_select_formation)
        editor.current_select_formation->border.setVisible(false);
    border.setVisible(true);
    editor.current_select_formation = this;
    editor.showSelected();
}

void cFormation_button::createFormation()
{
    // The label is renewed first, because showSelected asks it whether the place is empty. When
    // newFormation calls this, the button is already the selected one; without the reset to null
    // selectFormation would return at once, and the marks and step words of the new play would
    // stay hidden.
    updateLabel();
    editor.current_select_formation = nullptr;
    selectFormation();
}

// --- the editor

cFormationEditor::cFormationEditor(std::string ownFile)
    : Scene("cFormationEditor")
    , node_posts(make<Node>())
    , file(ownFile.empty() ? files::writableFolder() + "preset-tactics.txt" : std::move(ownFile))
    , court(addSprite(*this, "tactics_count_2d.png", {}))
    , news(make<Label>("", TextStyle{.size = newsTextSize}, Size{newsWidth, 0}))
{
    // The order matters. The buttons read their names from the loaded document; the commands are
    // placed by the court's position, the step words by the size of a command button, and the
    // screen choice by the first of the step commands.
    load_record();
    addCourt();
    addPosts();
    for (int id = 1; id <= plays; ++id) {
        cFormation_button& button = make<cFormation_button>(*this, id);
        // id 7 gives column 1 and row 1, the second place of the second row. Row 0 is the highest:
        // its middle lies 7.5 rows above the lower edge, that of row 7 half a row, a row being 1.1
        // button heights.
        const int column = (id - 1) % playsInRow, row = (id - 1) / playsInRow;
        const Size screen = stage::visibleSize();
        button.setPosition(stage::visibleOrigin()
            + Vec2{screen.width / playsInRow * (column + 0.5), button.size().height * 1.1 * (7.5 - row)});
        formations.push_back(&button);
    }
    addCommands();
    addStepCommands();
    addScreenChoice();
    everyFrame([this] { showArrows(); });
}

void cFormationEditor::load_record()
{
    const std::optional<std::string> saved = files::readExact(file);
    if (!saved) {
        logging::write("no save record find !!");
        return;
    }
    logging::write("load_record");
    const json::Parsed document = json::parse(*saved);
    if (document.value)
        formation_data = *document.value;
    else {
        errors::report(file + ": " + document.error);
        say(file + " is damaged: " + document.error);
        damaged = *saved;
    }
}

void cFormationEditor::save_record()
{
    const std::string document = textOf(formation_data);
    // The unreadable text is put aside first. If that fails, the file is left alone, since it
    // still holds that text; and as damaged is cleared only after both writes, the next save tries
    // again.
    const bool isKept = damaged.empty() || files::writeExact(file + ".damaged", damaged);
    if (!isKept || !files::writeExact(file, document)) {
        errors::report(file + " can't be written");
        say(file + " can't be written");
        return;
    }
    damaged.clear();
    logging::write(text::format("record file len: %d", {document.size()}));
    logging::write("file saved. " + file);
    const std::string said = "file saved! at \n" + file;
    say(said);
    for (const std::string_view native : {"AppController", "cMacTools"})
        if (bridge::has(native, "showAlert"))
            bridge::call(native, "showAlert", Value{{"text", said}});
}

// Beside the commands on the left, until the next mark, step or play is chosen.
void cFormationEditor::say(const std::string& text)
{
    news.setText(text);
}

Value cFormationEditor::play() const
{
    // The result shares its content with the document: renameFormation, cloneStep and deleteStep
    // change the play through it.
    return current_select_formation ? formation_data[current_select_formation->formation_id] : Value();
}

int cFormationEditor::steps() const
{
    // Without a play the size is 0, and max turns the -1 into 0 steps. The cast comes before the
    // subtraction, as an unsigned 0 less 1 would wrap round.
    return std::max(0, static_cast<int>(play()["pos"].size()) - 1); // the first frame is a placeholder
}

void cFormationEditor::addCourt()
{
    court.setAnchor({0.5, 1});
    court.setPosition(stage::middle().x, stage::visibleOrigin().y + stage::visibleSize().height);
    // The marks become children of the court, so their positions are in its coordinates, as
    // placeOf and dragPost reckon them.
    court.add(node_posts.shared_from_this());
    // A touch on the court drops the selection, but returns false so as not to claim the touch.
    court.listen({.began = [this](const Touch& touch) {
        if (court.holds(touch.point) && !play().isNone())
            unselectPost();
        return false;
    }});
}

void cFormationEditor::addPosts()
{
    node_posts.setVisible(false);
    for (int post = 1; post <= ballPost; ++post) {
        const std::string picture = post == ballPost ? "green_edit.png" : markOf(positionOf((post - 1) % 5));
        Sprite& mark = addSprite(node_posts, picture, {court.size().width / 2, court.size().height / 2});
        posts[static_cast<std::size_t>(post) - 1] = &mark;
        if (post == ballPost) {
            mark.setAnchor(inHand);
            mark.setScale(ballScale);
        }
        mark.listen({.began =
                         [this, &mark, post](const Touch& touch) {
                             if (!mark.holds(touch.point))
                                 return false;
                             selectPost(post);
                             return true;
                         },
            .moved = [this, post](const Touch& touch) { dragPost(post, touch.point - touch.previous); },
            .swallow = true});
        // Defenders and the ball set no screens. The arrow is a child of its attacker's mark, so
        // it moves along with it and is hidden with it.
        if (post < firstAttacker || post == ballPost)
            continue;
        Panel& arrow = mark.make<Panel>();
        arrow.setPicture("tac_screen.png");
        arrow.setInsets(arrowEnds);
        // Anchored at the middle of its tail, so that it stretches and turns about the point
        // beside the attacker.
        arrow.setAnchor({0, 0.5});
        arrow.setVisible(false);
        arrows[static_cast<std::size_t>(post - firstAttacker)] = &arrow;
    }
}

void cFormationEditor::addCommands()
{
    struct Command {
        std::string text;
        Colour colour;
        std::function<void()> tap;
    };
    const std::array<Command, 3> commands{{{"new form", {0, 80, 0}, [this] { newFormation(); }},
        {"ren form", {0, 80, 0}, [this] { renameFormation(); }},
        {"Save", {80, 0, 0}, [this] { save_record(); }}}};
    std::array<Node*, 3> buttons{};
    for (std::size_t n = 0; n < commands.size(); ++n) {
        Sprite& button = addSprite(*this, "formation_button.png", {});
        button.setAnchor({0, 0});
        // The lower edges lie 3.5, 2.5 and 1.5 button heights below the court, so "Save" is the
        // top one and its middle is one height below the court.
        button.setPosition(stage::visibleOrigin().x,
            court.position().y - court.size().height - button.size().height * (3.5 - static_cast<double>(n)));
        button.setTint(commands[n].colour);
        Label& text = button.make<Label>(commands[n].text, TextStyle{.size = playTextSize});
        text.setPosition(button.size().width / 2, button.size().height / 2);
        onTap(button, commands[n].tap);
        buttons[n] = &button;
    }
    news.setAnchor({0, 0.5});
    news.setPosition(
        buttons[1]->position() + Vec2{buttons[1]->size().width * 1.1, buttons[1]->size().height / 2});
    // Kept because showSelected shows one or the other, by whether the place is empty. Before a
    // place is chosen neither is visible, while "Save" stays in view.
    button_new_formation = buttons[0];
    button_rename = buttons[1];
    button_new_formation->setVisible(false);
    button_rename->setVisible(false);
}

Label& cFormationEditor::addWord(
    Node& to, const std::string& text, double size, Vec2 at, std::function<void()> tap)
{
    Label& word = to.make<Label>(text, TextStyle{.size = size});
    word.setPosition(at);
    word.setVisible(false);
    onTap(word, std::move(tap));
    return word;
}

void cFormationEditor::addStepCommands()
{
    const double right = stage::visibleOrigin().x + stage::visibleSize().width;
    const double height = button_new_formation->size().height;
    const double level = court.position().y - court.size().height - height; // the middle of "Save"
    constexpr std::array names{
        " 1 ", " 2 ", " 3 ", " 4 ", " 5 ", " 6 ", " 7 ", " 8 ", " 9 ", " A ", " B ", " C "};
    // Step 1 stands 1125 from the right edge and step 12 stands 135, with 90 between neighbours;
    // A, B and C are steps 10 to 12.
    for (int step = 1; step <= mostSteps; ++step)
        all_time_lines.push_back(&addWord(*this, names.at(static_cast<std::size_t>(step) - 1), stepTextSize,
            {right - (13.5 - step) * 90, level}, [this, step] { selectTimeLine(step); }));
    const std::array<std::pair<const char*, std::function<void()>>, 3> commands{
        {{"clone", [this] { cloneStep(); }}, {"del", [this] { deleteStep(); }},
            {"play", [this] { playFormation(); }}}};
    // They stand 600, 400 and 200 from the right edge, one button height under the step words.
    // "clone" has to stay first, as addScreenChoice takes front() to place its row.
    for (int n = 1; n <= 3; ++n) {
        const auto& [name, tap] = commands.at(static_cast<std::size_t>(n) - 1);
        all_timeline_buttons.push_back(
            &addWord(*this, name, commandTextSize, {right - (4 - n) * 200, level - height}, tap));
    }
}

void cFormationEditor::addScreenChoice()
{
    const Label& command = *all_timeline_buttons.front();
    const double right = stage::visibleOrigin().x + stage::visibleSize().width;
    // A target is a position plus 1, so target 1 shows "0.png"; that leaves 0 free to mean nobody.
    for (int target = 1; target <= 5; ++target) {
        Sprite& choice = addSprite(*this, markOf(target - 1),
            {right - (8 - target) * 130, command.position().y - command.size().height * 1.5});
        choice.setTint(grey);
        choice.setVisible(false);
        onTap(choice, [this, target] { chooseScreen(target); });
        all_post_2_screen[static_cast<std::size_t>(target) - 1] = &choice;
    }
}

// --- plays

void cFormationEditor::showSelected()
{
    // Needs a selected place; selectFormation sets it just before.
    const bool isEmpty = current_select_formation->isEmptyFormation();
    button_new_formation->setVisible(isEmpty);
    button_rename->setVisible(!isEmpty);
    node_posts.setVisible(!isEmpty);
    for (Label* const command : all_timeline_buttons)
        command->setVisible(!isEmpty);
    for (int step = 1; step <= mostSteps; ++step)
        all_time_lines[static_cast<std::size_t>(step) - 1]->setVisible(step <= steps());
    selectTimeLine(1);
    // Needed for an empty place, where resetPostsPosition returns early and would leave the screen
    // choice of the mark selected before in view.
    unselectPost();
}

void cFormationEditor::newFormation()
{
    logging::write("create new");
    const std::string name = std::to_string(current_select_formation->formation_id);
    // The sixth point is the ball. It lies where the fifth attacker stands, so he begins with it.
    const Value first = frameOf({pointAt(0.4, 0.5), pointAt(0.4, 0), pointAt(0.4, -0.5), pointAt(0.8, 0.33),
        pointAt(0.8, -0.33), pointAt(0.8, -0.33)});
    formation_data.set(name, {{"name", name}, {"pos", Value::list({Value::list(), first})}});
    // The defence is a single entry that the document's plays share, so it is made only if absent
    // and what was dragged earlier is kept. Its negative x puts it at the other end of the court.
    if (!formation_data.has(game_config::KEY_DEF_POS)) {
        const Value defence = frameOf({pointAt(-0.4, 0.5), pointAt(-0.4, 0), pointAt(-0.4, -0.5),
            pointAt(-0.8, 0.33), pointAt(-0.8, -0.33)});
        formation_data.set(game_config::KEY_DEF_POS, {{"name", name}, {"pos", Value::list({defence})}});
    }
    current_select_formation->createFormation();
}

void cFormationEditor::renameFormation()
{
    logging::write("rename");
    const Size screen = stage::visibleSize();
    auto night = std::make_shared<ColourLayer>(Colour{0, 0, 0}, 128);
    night->blockTouches();
    EditBox& box = night->make<EditBox>(Size{screen.width / 2, 200}, "green_edit.png");
    box.setPosition(screen.width / 2, screen.height * 0.75);
    box.setStyle({.font = "Paint Boy", .size = renameTextSize, .colour = {255, 0, 0}});
    box.setPlaceholder("");
    box.setPlaceholderColour(white);
    box.setMaxLength(12);
    // Removal waits 0.1 seconds, because the tap that asks for it is still running in a word that
    // belongs to this layer. The handlers hold plain references to the layer and the box, so they
    // are of use only while the layer exists.
    const auto close = [&layer = *night] { layer.after(0.1, [&layer] { layer.removeSelf(); }); };
    const auto command = [&](const char* name, double at, std::function<void()> tap) {
        addWord(*night, name, commandTextSize, box.position() + Vec2{(at - 0.5) * screen.width / 2, -200},
            std::move(tap))
            .setVisible(true);
    };
    command("cancel", 0.25, close);
    command("done", 0.75, [this, close, &box] {
        // The document is changed before updateLabel, which reads the name from there.
        play().set("name", box.text());
        current_select_formation->updateLabel();
        close();
    });
    add(std::move(night));
}

void cFormationEditor::playFormation()
{
    // The document goes over as it is in memory, so changes are played without being saved first.
    stage::push(cFormation_playBack::create(formation_data, current_select_formation->formation_id));
}

// --- steps

void cFormationEditor::selectTimeLine(int step)
{
    // Set before the marks are placed, since pointOf finds the frame of the attackers and the ball
    // by it.
    currentStep = step;
    for (std::size_t n = 0; n < all_time_lines.size(); ++n)
        all_time_lines[n]->setTint(static_cast<int>(n) + 1 == step ? white : grey);
    if (current_select_formation)
        resetPostsPosition(current_select_formation->formation_id);
}

void cFormationEditor::cloneStep()
{
    const Value frames = play()["pos"];
    if (steps() >= mostSteps)
        return;
    // Step 1 is at(2), after the placeholder. With three steps and the second chosen, here is 3
    // and the copy goes in at 4; steps() is then 4, so the fourth word appears, and step 3, the
    // copy, is chosen.
    const auto here = static_cast<std::size_t>(currentStep) + 1;
    const Value copy = Value::list();
    for (const Value& point : frames.at(here)) // screens are not copied
        copy.push(pointAt(point.at(1).number(), point.at(2).number()));
    frames.insertAt(here + 1, copy);
    all_time_lines[static_cast<std::size_t>(steps()) - 1]->setVisible(true);
    selectTimeLine(currentStep + 1);
}

void cFormationEditor::deleteStep()
{
    // The last remaining step can't be deleted, so a play keeps a frame for its marks.
    if (steps() < 2)
        return;
    // Hidden before the removal, while steps() still counts the last word. Deleting the first of
    // three steps hides the third word and chooses step 1 again, which now shows what was step 2.
    all_time_lines[static_cast<std::size_t>(steps()) - 1]->setVisible(false);
    play()["pos"].removeAt(static_cast<std::size_t>(currentStep) + 1);
    selectTimeLine(std::max(1, currentStep - 1));
}

// --- marks on the court

Value cFormationEditor::pointOf(int post) const
{
    // Defenders have one frame, whatever the play and step; the attackers and the ball use that of
    // the current step, where post 6 is point 1 and post 11 point 6. Writing into the result
    // changes the document, which dragPost and chooseScreen rely on.
    const bool defends = post < firstAttacker;
    const Value frame = defends ? formation_data[game_config::KEY_DEF_POS]["pos"].at(1)
                                : play()["pos"].at(static_cast<std::size_t>(currentStep) + 1);
    return frame.at(static_cast<std::size_t>(defends ? post : post - firstAttacker + 1));
}

Vec2 cFormationEditor::placeOf(const Value& point) const
{
    const auto [width, height] = court.size();
    // Lengths are in halves of the court's height: x from the right end line or, if negative, from
    // the left one, and y from the middle, -1 at the bottom and 1 at the top. On a court 600 high,
    // x 0.4 and y 0.5 lie 120 from the right edge and 450 up; x -0.4 lies 120 from the left edge.
    const double x = point.at(1).number(), y = point.at(2).number();
    return {(x < 0 ? 0 : width) - x * height / 2, (y + 1) * height / 2};
}

void cFormationEditor::resetPostsPosition(int id)
{
    // id only tells whether there is a play to show; the points are those of the selected play and
    // step.
    if (formation_data[id].isNone())
        return;
    for (int post = 1; post <= ballPost; ++post)
        posts[static_cast<std::size_t>(post) - 1]->setPosition(placeOf(pointOf(post)));
    unselectPost();
}

void cFormationEditor::selectPost(int post)
{
    // Post 0 is nobody: the loop then turns all marks white and the screen choice goes away.
    // selectedPost is set first, as showScreenChoice reads it.
    selectedPost = post;
    say("");
    for (int n = 1; n <= ballPost; ++n)
        posts[static_cast<std::size_t>(n) - 1]->setTint(n == post ? grey : white);
    showScreenChoice();
}

void cFormationEditor::unselectPost()
{
    selectPost(0);
}

// Defenders keep to the left half, the others to the right one.
void cFormationEditor::dragPost(int post, Vec2 way)
{
    const auto [width, height] = court.size();
    const bool defends = post < firstAttacker;
    Sprite& mark = *posts[static_cast<std::size_t>(post) - 1];
    const Vec2 wish = mark.position() + way;
    const Vec2 at{std::clamp(wish.x, defends ? 0 : width / 2, defends ? width / 2 : width),
        std::clamp(wish.y, 0.0, height)};
    mark.setPosition(at);
    const Value point = pointOf(post);
    // The reverse of placeOf. On a court 600 high, an attacker 120 from the right edge gets 120 /
    // 300 = 0.4, a defender 120 from the left edge -0.4. A defender on the end line itself would
    // get 0 and turn up on the right next time, so he is held at -0.01.
    const double x = hundredths(((defends ? 0 : width) - at.x) / (height / 2));
    point.setAt(1, defends ? std::min(x, -besideEndLine) : x);
    point.setAt(2, hundredths((at.y - height / 2) / (height / 2)));
}

// --- screens

void cFormationEditor::showScreenChoice()
{
    // Only an attacker gets a choice, and his own position is left out of it, since nobody sets a
    // screen for himself.
    const bool attacks = selectedPost >= firstAttacker && selectedPost != ballPost;
    const int own = attacks ? positionOf(selectedPost - firstAttacker) + 1 : 0;
    const int chosen = attacks ? pointOf(selectedPost).at(3).integer() : 0;
    for (int target = 1; target <= 5; ++target) {
        Sprite& choice = *all_post_2_screen[static_cast<std::size_t>(target) - 1];
        choice.setVisible(attacks && target != own);
        choice.setTint(target == chosen ? white : grey);
    }
}

void cFormationEditor::chooseScreen(int target)
{
    // The choices are visible only while an attacker is selected, so this is his point in the
    // current step. Tapping the chosen target removes the third entry, and the point is a plain x
    // and y again.
    const Value point = pointOf(selectedPost);
    if (point.at(3).integer() == target)
        point.removeAt(3);
    else
        point.setAt(3, target);
    showScreenChoice();
}

// From who sets the screen to whose man it is for.
void cFormationEditor::showArrows()
{
    if (play().isNone())
        return;
    for (int place = 0; place < 5; ++place) {
        Panel& arrow = *arrows[static_cast<std::size_t>(place)];
        const int target = pointOf(firstAttacker + place).at(3).integer();
        arrow.setVisible(target >= 1 && target <= 5);
        if (!arrow.visible())
            continue;
        const auto postOf = [&](int where) {
            return posts[static_cast<std::size_t>(firstAttacker + where) - 1]->position();
        };
        // The target is a position, but the marks go by place; positionOf, being its own inverse,
        // turns the one into the other.
        const Vec2 way = postOf(positionOf(target - 1)) - postOf(place);
        const double length = vec::length(way), shaft = length - 2 * besidePost;
        // A shaft of 34 or less has no room between tail and head, so marks 84 apart or nearer
        // show no arrow. That also keeps out two marks on one spot, where the division by length
        // below would be by 0.
        arrow.setVisible(shaft > arrowEnds.left + arrowEnds.right);
        if (!arrow.visible())
            continue;
        const Size mark = posts[static_cast<std::size_t>(firstAttacker + place) - 1]->size();
        arrow.setPosition(Vec2{mark.width / 2, mark.height / 2} + way * (besidePost / length));
        // The angle comes in radians and the rotation is wanted in degrees, counted the other way
        // round.
        arrow.setRotation(-vec::angle(way) * 180 / M_PI);
        arrow.setSize({shaft, arrowHeight});
    }
}
