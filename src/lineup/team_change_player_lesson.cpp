// What the first-run tutorial shows in the lineup editor: whom to drag where, and what to tap.
#include <algorithm>
#include <initializer_list>
#include <iterator>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

#include "lineup/team_change_player_layer.h"
#include "tutorial/guide_manager.h"

namespace {

using GuideManager::mode;

constexpr std::string_view centreTab = "Table_6", forwardTab = "Table_4",
                           saveButton = "Button_setting_confirm";

// Places of a lineup, and the strip.
enum : std::size_t { C, PF, SF, SG, PG, benchC, benchPF, benchSF, benchSG, benchPG, strip };
constexpr int at(std::size_t place)
{
    return 1 << place;
}

// One player is to be put on one place. Others are refused, so that he gets there.
struct Task {
    mode section;
    std::size_t place;
    int allowed;
    std::optional<mode> next = {};
};
constexpr Task tasks[]{
    {mode::change_player, PG, at(C) | at(PF) | at(SF) | at(PG) | at(strip), mode::change_other},
    {mode::change_other, SF, at(C) | at(SF) | at(SG) | at(PG) | at(strip), mode::change_third},
    {mode::change_third, benchC, at(benchC) | at(strip)}, // as soon as he is pointed at, the next one begins
    {mode::jrv_battle, benchC, at(benchC) | at(strip)},
    {mode::change_forth, benchPF, at(benchPF), mode::change_fifth},
    {mode::change_fifth, benchSF, at(benchSF), mode::enter_battle},
};

const Task* task()
{
    const auto* const found
        = std::ranges::find_if(tasks, [](const Task& task) { return GuideManager::isSection(task.section); });
    return found == std::end(tasks) ? nullptr : found;
}

}

void TeamChangePlayerLayer::offerToTutorial()
{
    using GuideManager::offer;
    offer("TeamChangePlayerLayer.tabButton", get<Node>(centreTab));
    offer("TeamChangePlayerLayer.tabButton1", get<Node>(forwardTab));
    offer("TeamChangePlayerLayer.commitButton", get<Node>(saveButton));
    offer("TeamChangePlayerNode.pos1Node", board.area(PG));
    offer("TeamChangePlayerNode.pos2Node", board.area(benchC));
    offer("TeamChangePlayerNode.pos3Node", board.area(SF));
    offer("TeamChangePlayerNode.pos4Node", board.area(benchPF));
    offer("TeamChangePlayerNode.pos5Node", board.area(benchSF));
}

void TeamChangePlayerLayer::onEnter()
{
    LineupEditor::onEnter();
    if (GuideManager::isSection(mode::change_player)) {
        PlayerCard* const card = helpfulCard();
        if (!card)
            return skipTask();
        GuideManager::offer("TeamChangePlayerLayer.changeNode", *card);
        GuideManager::offer("TeamChangePlayerLayer.goalNode", board.area(*placeFor(card->getInfo())));
        GuideManager::guideScript();
    } else if (GuideManager::isSection(mode::change_other) || GuideManager::isSection(mode::change_forth))
        teachDragging();
}

void TeamChangePlayerLayer::teachOnStrip()
{
    const bool speaks = GuideManager::isSection(mode::change_third)
        || (GuideManager::isSection(mode::jrv_battle)
            && GuideManager::state().guideID == 1); // then the match
    if (speaks && GuideManager::isScript())
        GuideManager::guideScript();
    else if (GuideManager::isSection(mode::change_other))
        GuideManager::guideMainScene(get<Node>(forwardTab));
    else if (GuideManager::isSection(mode::change_third))
        GuideManager::guideMainScene(get<Node>(centreTab));
    else if (GuideManager::isSection(mode::jrv_battle) || GuideManager::isSection(mode::enter_battle))
        GuideManager::guideMainScene(get<Node>(saveButton));
    else if (GuideManager::isSection(mode::change_fifth))
        teachDragging();
}

void TeamChangePlayerLayer::teachOnTab()
{
    const bool third = GuideManager::isSection(mode::change_third);
    if (!third && !GuideManager::isSection(mode::change_other))
        return;
    if (!helpfulCard())
        return skipTask();
    teachDragging();
    if (third)
        GuideManager::gotoGuide(mode::jrv_battle);
}

// He is better than the starter whose place he takes, or sits on the bench, and the salary cap allows him.
// Who carries a skill keeps his place: newcomers have only that one, and can't hand it on for a long time.
bool TeamChangePlayerLayer::helps(const Role& player, std::size_t place) const
{
    std::vector<Value> changed = board.lineup();
    const Role before = std::exchange(changed[place], player);
    const bool isBetter = before.skills().empty() && player.power() > before.power();
    return (place >= lineup::starters || !before || isBetter)
        && lineup::salaries(changed) <= lineup::salaryCap();
}

// Where the task wants somebody, or else among the starters. None when he does the lineup no good.
std::optional<std::size_t> TeamChangePlayerLayer::placeFor(const Role& player) const
{
    const Task* const now = task();
    if (now && player)
        for (const std::size_t place : std::initializer_list<std::size_t>{now->place, C, PF, SF, SG, PG})
            if (lineup::plays(player, place) && isTaught(player, place) && helps(player, place))
                return place;
    return {};
}

// The first on the strip who helps.
PlayerCard* TeamChangePlayerLayer::helpfulCard() const
{
    const auto found = std::ranges::find_if(board.stripOfCards(),
        [this](const PlayerCard* card) { return placeFor(card->getInfo()).has_value(); });
    return found == board.stripOfCards().end() ? nullptr : *found;
}

// Whom the scouts have found is a matter of luck: where nobody helps the starters, the bench follows.
void TeamChangePlayerLayer::skipTask()
{
    GuideManager::gotoGuide(
        GuideManager::isSection(mode::change_third) ? mode::jrv_battle : mode::change_third);
    teachOnStrip();
}

// Without anybody to be dragged the user must be free to do something else.
void TeamChangePlayerLayer::teachDragging()
{
    if (PlayerCard* const card = helpfulCard())
        GuideManager::guideChangeScene(*card, board.area(*placeFor(card->getInfo())));
    else
        GuideManager::removeGuide();
}

// There he may go anywhere, when it isn't what the task wants.
void TeamChangePlayerLayer::teachTarget(const Value& player)
{
    if (const auto place = placeFor(player))
        GuideManager::guideMainScene(board.area(*place));
}

bool TeamChangePlayerLayer::isTaught(const Value& player, std::size_t target)
{
    const Task* const now = task();
    return !now || (now->allowed & at(target)) || !lineup::plays(player, now->place);
}

void TeamChangePlayerLayer::teachNext()
{
    const Task* const done = task();
    if (done && done->next)
        GuideManager::gotoGuide(*done->next);
}

void TeamChangePlayerLayer::teachAgain()
{
    if (task() && isShown())
        teachDragging();
}
