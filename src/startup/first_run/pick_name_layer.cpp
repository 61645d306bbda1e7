#include "startup/first_run/pick_name_layer.h"

#include <string>

#include "core/names.h"
#include "core/random.h"
#include "foundation/data/global_data.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/tips/written_text.h"
#include "protocol/actions/user.h"
#include "tutorial/guide_manager.h"

namespace {

constexpr double fontSize = 24, largerThanField = 60; // points
constexpr double untilVideoIsSkipped = 0.1;           // seconds

constexpr int longestName = 7; // Chinese characters
constexpr int greeting = 2;    // the row of the tutorial that is said over the form

// One of the row's parts, whose list is filled up with empty ones.
std::string anyPart(std::string_view column)
{
    const Value parts = global_data::player_name_rule[1][column];
    int count = 0;
    while (!parts.at(std::size_t(count) + 1).text().empty())
        ++count;
    return count > 0 ? parts.at(std::size_t(chance::integer(1, count))).text() : "";
}

}

PickNameLayer::PickNameLayer()
    : BasicLayer("Player_Select_Nickname_1.json")
    , name(createBox())
{
    chance::seed(chance::now());
    get<Widget>("Button_Random").onTap([this] { proposeName(); });
    prepareConfirming();
    proposeName();
    after(untilVideoIsSkipped, [] { Actions::SkipVideoReq(); });
    GuideManager::offer("cScenePickName.showForm", *this, [this] { showForm(true); });
}

void PickNameLayer::onEnter()
{
    BasicLayer::onEnter();
    if (GuideManager::isGuide(GuideManager::mode::create))
        showForm(false);
    else if (!isGreetingLeft())
        return;
    GuideManager::guideScript();
}

// He was cut off before it and comes back. Left for later, it would be said where the clubs should come in,
// and they never would.
bool PickNameLayer::isGreetingLeft()
{
    return GuideManager::isSection(GuideManager::mode::create) && GuideManager::state().guideID == greeting;
}

EditBox& PickNameLayer::createBox()
{
    auto& field = get<TextField>("TextField_InputName");
    field.setVisible(false);
    const auto [width, height] = field.size();
    const auto box = mylib::createEditBox({width + largerThanField, height + largerThanField},
        field.position(), {.fontSize = fontSize, .colour = field.style().colour});
    box->setAnchor({0.5, 0.5});
    field.parent()->add(box);
    return *box;
}

// Whoever goes from the box straight to the button confirms what he has typed, not what has become of it.
void PickNameLayer::prepareConfirming()
{
    name.onReturn([this](const std::string&) {
        after(0, [this] {
            if (!confirming)
                cleanName(false);
        });
    });
    auto& button = get<Widget>("Button_Sure");
    button.onTouch([this](TouchEvent event, const Touch&) {
        confirming = event == TouchEvent::began || event == TouchEvent::moved;
        if (event == TouchEvent::cancelled)
            cleanName(false);
    });
    button.onTap([this] { confirm(); });
}

void PickNameLayer::showForm(bool on)
{
    get<Widget>("Image_Bg2").setVisible(on);
    get<Widget>("Name_Background").setVisible(on);
}

void PickNameLayer::proposeName()
{
    name.setText(anyPart("FIRST_NAME") + anyPart("MIDDLE_NAME") + anyPart("LAST_NAME"));
}

void PickNameLayer::cleanName(bool tellsOfSigns)
{
    cleanWriting(name,
        {.limit = longestName,
            .forbiddenWord = "用户名含有敏感词",
            .tooLong = "用户名太长",
            .strangeSign = tellsOfSigns ? "不能使用特殊符号" : "",
            .keepsBlanks = false});
}

// When more than blanks had to go, the user sees first what is left.
void PickNameLayer::confirm()
{
    const std::string typed = names::withoutBlanks(name.text());
    if (typed.empty())
        return tips_layer::createFadeTips("用户名不能为空");
    cleanName(true);
    if (name.text() != typed || !Actions::CreatePlayerReq(typed))
        return;
    name.endInput();
    SceneManager::tranforScene(scene_mode::choose_team);
}
