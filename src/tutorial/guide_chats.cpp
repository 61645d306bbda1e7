// Who speaks to the user during the tutorial: rows of a section, steps of a story, and single remarks.
#include "engine/layouts/layout.h"
#include "engine/widgets/image.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/settings/sound_manager.h"
#include "foundation/user/user_data.h"
#include "tutorial/guide_manager.h"
#include "tutorial/guide_overlay.h"
#include "tutorial/guide_rows.h"

namespace {

using GuideManager::mode;
using GuideManager::state;

constexpr double layoutWidth = 1136;                                       // that chats were drawn for
constexpr double textWidth = 600, dialogTextWidth = 684, textHeight = 140; // on a screen 960 wide
constexpr std::size_t previewsShown = 3;
constexpr int speechTag = 1; // of the chat and its arrow together

// --- the chat's parts

// How far the screen's edges lie beyond those of the layout, or on the near side of them.
double edgeShift()
{
    // A screen 1336 wide gives 100, one 1036 wide gives -50.
    return (stage::visibleSize().width - layoutWidth) / 2;
}

void moveRight(Node& node, double way)
{
    node.setPosition(node.position() + Vec2{way, 0});
}

void say(const Widget& chat, std::string_view text, double width)
{
    auto& label = chat.get<TextLabel>("Label_Text");
    // Half of the extra width goes to the text: on a screen 1136 wide, with a design of 960, a box
    // of 600 becomes 688.
    const double wider = (stage::visibleSize().width - stage::designSize().width) / 2;
    label.setBox({width + wider, textHeight});
    label.setText(text);
}

// Over the running scene. An arrow stands where the next button would be: a tap anywhere does the same.
GuideOverlay& speak(const std::shared_ptr<Widget>& chat, std::function<void()> next)
{
    auto& button = chat->get<Widget>("Button_Next");
    button.setVisible(false);
    const EffectPtr arrow = cFX::createGuideTip();
    GuideOverlay& overlay = GuideOverlay::lay();
    auto& speech = overlay.make<Layer>();
    // By this tag animate and updateGUide find chat and arrow, to hide and show both at once.
    speech.setTag(speechTag);
    speech.add(chat);
    // The hidden button still tells where the arrow goes. The chat must hang in the scene by now,
    // since its place on the screen depends on the nodes above it.
    arrow->setPosition(onScreen(button).centre());
    speech.add(arrow);
    overlay.blockTouches(std::move(next));
    return overlay;
}

// --- the things that a row speaks of

struct Preview {
    Value item;
    std::string count, name;
};

// Kind 3 shows the first player of the user's jrv_team_id, kind 4 what belongs to the present
// section, with counts and names written out here; other kinds show nothing.
std::vector<Preview> previewsOf(const GuideRow& row)
{
    if (row.kind() == 3) {
        const Value player = global_data::select_star[cUserData::user().jrv_team_id]["first_player_id1"];
        return {{player, "X1", global_data::player_data[player]["name"].text()}};
    }
    if (row.kind() != 4)
        return {};
    switch (state().modeSection) {
    case mode::equip:
        return {{350001, "X1", "普通干扰护腕"}, {350008, "X1", "普通二分头带"}};
    case mode::exp_begin:
        return {{403004, "X5", "经验药水"}};
    case mode::add_power:
        return {{403001, "X5", "小瓶运动饮料"}};
    default:
        return {{350001, "X1", "普通干扰护腕"}};
    }
}

void loadNPCRegard(const Widget& chat, const std::vector<Preview>& things)
{
    // Goes over the panels and not over the things, so that unused ones are hidden: with two
    // things the third panel goes.
    for (std::size_t place = 0; place < previewsShown; ++place) {
        auto& panel = chat.get<Widget>("Panel_Icon" + std::to_string(place + 1));
        panel.setVisible(place < things.size());
        if (place >= things.size())
            continue;
        IconManager::loadItem(panel, things[place].item);
        panel.maybe<Widget>("Icon_Fragment").setVisible(false); // the player has come himself
        panel.get<Widget>("Account").setText(things[place].count);
        panel.get<Widget>("Item_Name").setText(things[place].name);
    }
}

// --- rows

const GuideRow* rowAt(int place)
{
    return guideRows(int(state().modeSection)).at(place);
}

void finishRow(const GuideRow& row)
{
    runGuideScript(row.script);
    ++state().guideStep;
}

// Runs on a tap. guideScript has already moved guideID on, so the row just read is the one before:
// after row 3 was shown guideID is 4.
void goOn()
{
    GuideManager::removeGuide();
    const GuideRow* const read = rowAt(state().guideID - 1);
    const int kind = read ? read->kind() : 0;
    // Kinds 1 and 5 end the talk, and so do 3 and 4 if they have a script; otherwise the next row
    // follows at once.
    const bool ends = kind == 1 || kind == 5 || ((kind == 3 || kind == 4) && !read->script.empty());
    if (ends)
        finishRow(*read);
    else
        GuideManager::guideScript();
}

// Each animated row plays the next of three animations instead of speaking; later ones just speak.
void animate(Node& overlay)
{
    // The old count picks the animation. It starts at 2: the win animation plays and the count
    // becomes 3; when that ends updateGUide calls again, the dialog animation plays and the count
    // becomes 4; when that ends the row is finished.
    const int stage = state().animationCount++;
    if (stage > 3)
        return;
    if (stage == 1)
        soundManager::playSound_light();
    overlay.child(speechTag)->setVisible(false);
    const EffectPtr animation = stage == 1 ? cFX::createGuideLight()
        : stage == 2                       ? cFX::createGuideWin()
                                           : cFX::createGuideDialog(2);
    animation->setPosition(stage::middle());
    overlay.add(animation);
}

void show(const GuideRow& row)
{
    const bool isPlain = row.type == 1 || row.type == 2 || row.type == 5;
    const std::shared_ptr<Widget> chat = layouts::get(row.fromRight() ? "NPC_Chat_100.json"
            : isPlain                                                 ? "NPC_Chat.json"
                                                                      : "NPC_Chat_Item.json");
    if (!row.fromRight() && !isPlain)
        loadNPCRegard(*chat, previewsOf(row));
    auto& speaker = chat->get<Image>("NPC-Demo");
    speaker.setPicture(row.portrait);
    // The speaker goes to his own edge and the button to the opposite one: on a screen 1336 wide,
    // a speaker on the left moves by -100 and the button by 100.
    const double outwards = row.fromRight() ? edgeShift() : -edgeShift();
    moveRight(speaker, outwards);
    moveRight(chat->get<Widget>("Button_Next"), -outwards);
    if (!row.speaker.empty())
        speaker.get<Widget>("Player_Name").setText(row.speaker);
    mylib::autoScaleWidget4DifferentResolution(*chat);
    say(*chat, row.text, textWidth);
    moveRight(chat->get<Widget>("Label_Text"), -edgeShift());

    GuideOverlay& overlay = speak(chat, goOn);
    if (row.kind() == 5)
        animate(overlay);
}

}

namespace GuideManager {

// Shows or runs one row and moves guideID past it. Type 6 only runs its script, without waiting
// for a tap; the others wait, and goOn decides what comes next. Past the last row just the step is
// counted and guideID stays.
void guideScript()
{
    removeGuide();
    const GuideRow* const row = rowAt(state().guideID);
    if (!row) {
        ++state().guideStep;
    } else if (row->type == 6) {
        finishRow(*row);
        ++state().guideID;
    } else {
        show(*row);
        ++state().guideID;
    }
}

// Asking also sets the story back to its first step, even when the answer is no; so ask before
// guideStory, and not while a story is being told.
bool isStory(const Value& id)
{
    state().storyStep = 1;
    return !storyRows(id).rows.empty();
}

void guideStory(const Value& id)
{
    const GuideRow* const step = storyRows(id).at(state().storyStep);
    if (!step)
        return;
    const std::shared_ptr<Widget> chat
        = layouts::get(step->fromRight() ? "NPC_Dialogue_Right.json" : "NPC_Dialogue_Left.json");
    auto& speaker = chat->get<Image>("NPC-Demo");
    speaker.setPicture(step->portrait);
    speaker.get<Widget>("Player_Name").setText(step->speaker);
    say(*chat, step->text, textWidth);
    mylib::autoScaleWidget4DifferentResolution(*chat);
    speak(chat, [id] {
        removeGuide();
        ++state().storyStep;
        const GuideRows& story = storyRows(id);
        // With two steps, the first tap makes storyStep 2 and shows that step; the second makes it
        // 3, finds nothing there, and runs the script of the last row. Scripts of earlier rows are
        // not run.
        if (story.at(state().storyStep))
            guideStory(id);
        else if (!story.rows.empty())
            runGuideScript(story.rows.back().script);
    });
}

// Stands apart from rows and stories: it counts no step, blocks no touches, and is read by tapping
// the button itself.
void guideDialog(std::string_view text)
{
    const std::shared_ptr<Widget> chat = layouts::get("NPC_Chat.json");
    auto& next = chat->get<Widget>("Button_Next");
    moveRight(next, edgeShift());
    mylib::autoScaleWidget4DifferentResolution(*chat);
    say(*chat, text, dialogTextWidth);

    GuideOverlay& overlay = GuideOverlay::lay();
    overlay.add(chat);
    // Measured after the scaling, so that the hand meets the button where it really is.
    overlay.pointAt(onScreen(next));
    const bool inMatch = stage::runningScene()->name() == SceneManager::matchScene;
    next.onTap([inMatch] {
        removeGuide();
        if (inMatch)
            hooks().turnEventRead();
    });
}

// Carries a row of kind 5 on when its clips end; without an overlay the event is ignored.
void updateGUide(std::string_view event, const Value& data)
{
    const auto overlay = state().guideLayer.lock();
    if (!overlay || event != "animation" || data["type"].text() != "end")
        return;
    const std::string clip = data["animation"].text();
    Node* const speech = overlay->child(speechTag);
    if (clip == "shandian_xinshou" && speech)
        speech->setVisible(true);
    else if (clip == "guanjun" && state().animationCount == 3 && speech)
        animate(*overlay);
    else if (clip == "zimu_JS" && state().animationCount == 4)
        if (const GuideRow* const row = rowAt(state().guideID - 1))
            finishRow(*row);
}

}
