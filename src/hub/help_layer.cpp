/*
 * Builds the help from the table `documentation`, where a subject's row holds parallel lists of
 * titles, answers and ways, counted from 1. Choosing a tab fills the list of questions, and a tap
 * on one lays a sheet over the help: a picture page for the beginners' first questions, a text for
 * the others. Under a text there may be a button that closes the help and leads to the place in
 * question.
 */
#include "hub/help_layer.h"

#include <array>
#include <string>

#include "engine/layouts/layout.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/game_common.h"
#include "foundation/tips/unlocking.h"
#include "protocol/actions/shops.h"
#include "protocol/mode_entries.h"
#include "tutorial/guide_layer.h"

namespace {

constexpr int beginners = 1; // the subject whose first questions are answered in pictures
// Found by the question's number: question 1 opens 10001, question 2 opens 10004. Reordering the
// beginners' questions in the table means reordering these, too.
constexpr std::array guidesOfBeginners{10001, 10004, 10009, 10002, 10003, 10007, 10008, 10006, 10005};
constexpr double captionShift = 10; // of the chosen tab's

constexpr int pageDarkness = 150; // behind a picture page

// How much room answers are given.
constexpr int bytesInLine = 78; // 26 Chinese characters
constexpr int linesInPage = 5;
constexpr double pageHeight = 100;

// --- where answers lead

void buyActionPoints()
{
    game_common::hooks().exchangeLayer.showExchange(2);
}

using Way = void (*)();
struct NumberedWay {
    int code;
    Way go;
};

// Codes as the table's goto1 has them. One that isn't listed here leads nowhere, and its answer
// shows no button.
constexpr NumberedWay ways[]{
    {2, [] { SceneManager::tranforScene(scene_mode::player_cover); }},
    {5, [] { sceneMainMenu::openPVEMap(); }},
    {6, [] { Actions::ScoutInfoReq(); }}, // the reply opens the scouts' screen
    {7, sceneMainMenu::openSanGuo},
    {8, sceneMainMenu::pvpRequest},
    {9, sceneMainMenu::openEquip},
    {12, sceneMainMenu::openDrinkFactory},
    {19, sceneMainMenu::openTrials},
    {20, sceneMainMenu::openBackToBack},
};
constexpr NumberedWay waysToItems[]{
    {1, buyActionPoints}, {6, sceneMainMenu::openSanGuo}}; // for beginners, with code 0

template <std::size_t count> Way find(const NumberedWay (&among)[count], const Value& code)
{
    for (const NumberedWay& way : among)
        if (code == Value(way.code))
            return way.go;
    return nullptr;
}

// None where there is nothing to go to.
Way wayFrom(int subject, std::size_t question)
{
    const Value row = global_data::documentation[subject], code = row["goto1"].at(question);
    // Code 0 names no place. For beginners the item then decides: item_id 1 leads to buying action
    // points, 6 to openSanGuo. Other subjects have no way there.
    if (code == Value(0))
        return subject == beginners ? find(waysToItems, row["item_id"].at(question)) : nullptr;
    return find(ways, code);
}

// --- the answer's text

int pagesOf(const std::string& answer)
{
    // Counts bytes, not characters, and a Chinese character takes three in UTF-8. An answer of 160
    // bytes without line breaks makes lines of 78, 78 and 4.
    int lines = 1, bytes = 0; // of the last line
    for (const char byte : answer) {
        if (++bytes > bytesInLine) {
            ++lines;
            bytes = 1;
        }
        if (byte == '\n') {
            ++lines;
            bytes = 0;
        }
    }
    // Up to 4 lines get one page, 5 to 9 lines get two.
    return 1 + lines / linesInPage;
}

void showAnswer(ScrollView& view, const std::string& answer)
{
    const std::shared_ptr<Widget> item = layouts::get("Help_Info01_ScrollView.json");
    auto& label = item->get<TextLabel>("Label_Answer");
    label.setText(answer);
    // The reckoning is only a first guess, and the label's real height corrects it upwards: a
    // guess of 1 page with a label 230 high ends at 3. This has to come before setBox(), which
    // gives the label its final room.
    int pages = pagesOf(answer);
    while (label.size().height > pages * pageHeight) // its letters are wider than they were reckoned
        ++pages;
    const Size room{view.size().width, pages * pageHeight};
    label.setBox(room);
    view.setInnerSize(room);
    view.add(item);
    item->setPosition(0, view.innerSize().height - item->size().height);
}

}

HelpLayer::HelpLayer()
    : BasicLayer("Help_Info.json")
    , questions(get<ScrollView>("ScrollView"))
    , tabs(showTabs(), [this](int subject) { showSubject(subject); })
{
    get<Widget>("BackGround/Button_Close").onTap([this] { removeSelf(); });
    tabs.choose(beginners);
}

// As many as there are subjects, and room for.
std::vector<Widget*> HelpLayer::showTabs()
{
    const auto& holder = get<Widget>("BackGround/Panel_Cut_Page");
    std::vector<Widget*> shown;
    // Ends at the first number without a row or without a tab in the layout, so subjects have to
    // be numbered from 1 without gaps.
    for (int subject = 1; const Value row = global_data::documentation[subject]; ++subject) {
        auto* const tab = holder.find<Widget>("Check_Box_0" + std::to_string(subject));
        if (!tab)
            break;
        tab->get<Widget>("Text_Check_Box").setText(row["tag_name"].text());
        tab->setVisible(true);
        shown.push_back(tab);
    }
    return shown;
}

void HelpLayer::showSubject(int subject)
{
    // The old caption goes back before the new one moves out. Choosing the same tab twice thus
    // leaves it where it was, instead of pushing it further each time.
    if (chosenCaption)
        chosenCaption->setPosition(chosenCaption->position() - Vec2{captionShift, 0});
    chosenCaption = &get<Widget>("Check_Box_0" + std::to_string(subject) + "/Text_Check_Box");
    chosenCaption->setPosition(chosenCaption->position() + Vec2{captionShift, 0});

    const Value row = global_data::documentation[subject];
    questions.removeChildren();
    for (std::size_t question = 1; question <= row["detail"].size(); ++question) {
        // A question left out here still uses up its number. The others keep their places in the
        // table, on which their guides, answers and ways depend.
        if (Global_Config::namesMissing(row["name"].at(question).text()))
            continue;
        const std::shared_ptr<Widget> item = layouts::get("Help_Info_ScrollView.json");
        item->get<Widget>("Label_Question_Title").setText(row["name"].at(question).text());
        item->get<Widget>("Button_Help").onTap([this, subject, question] {
            // The subject's questions beyond the ninth have no picture page and are answered in
            // text.
            if (subject == beginners && question <= guidesOfBeginners.size())
                openPage(guidesOfBeginners[question - 1]);
            else
                openAnswer(subject, question);
        });
        questions.add(item);
    }
    questions.lineUp();
    questions.jumpTo({.y = 0});
}

void HelpLayer::openPage(int guide)
{
    const auto sheet = std::make_shared<cUIBaseLayer>(Colour{0, 0, 0}, pageDarkness);
    const std::shared_ptr<Widget> page = novicePage(guide);
    sheet->add(page);
    // The button belongs to the sheet, so it holds a plain reference. A shared pointer would make
    // the two keep each other alive after the sheet is closed.
    page->get<Widget>("Button_OK").onTap([&shown = *sheet] { shown.removeSelf(); });
    add(sheet);
}

void HelpLayer::openAnswer(int subject, std::size_t question)
{
    const Value row = global_data::documentation[subject];
    const auto answer = std::make_shared<BasicLayer>("Help_Info01.json");
    answer->get<Widget>("Label_Question_Title").setText(row["name"].at(question).text());
    showAnswer(answer->get<ScrollView>("ScrollView"), row["detail"].at(question).text());
    answer->get<Widget>("Button_Close").onTap([&shown = *answer] { shown.removeSelf(); });

    auto& button = answer->get<Widget>("Button_Go");
    const Way go = wayFrom(subject, question);
    // The handler calls go without looking at it, so the button must stay hidden where there is no
    // way.
    button.setVisible(go != nullptr);
    button.onTap([this, go] {
        removeSelf();
        go();
    });
    add(answer);
}
