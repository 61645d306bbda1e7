#include "lineup/team_change_player_layer.h"

#include <algorithm>
#include <utility>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/global_config.h"
#include "foundation/mylib.h"
#include "foundation/rule_layer.h"
#include "lineup/team_add_gong_zi_mao_layer.h"
#include "protocol/actions.h"
#include "tutorial/guide_manager.h"

namespace {

constexpr std::size_t columns = 6; // of the strip
constexpr int stripLight = 44;     // opacity
constexpr int aboveCards = 1;      // drawing order
constexpr Colour affordable{255, 255, 255}, tooExpensive{255, 90, 90};

// The layout's places run from the point guard to the centre, those of a lineup the other way.
constexpr std::array<int, lineup::places> numbersInLayout{4, 3, 2, 1, 0, 9, 8, 7, 6, 5};

constexpr int allPlayers = 1; // the first of the tabs; the others run from the point guard to the centre
constexpr int tabCount = 6;

std::vector<Widget*> tabsOf(const Node& screen)
{
    std::vector<Widget*> buttons;
    for (int tab = 1; tab <= tabCount; ++tab)
        buttons.push_back(&screen.get<Widget>(text::format("Table_%d", {tab})));
    return buttons;
}

// The tutorial would let the user do nothing but save.
void refuse(std::string_view why)
{
    GuideManager::removeGuide();
    mylib::showAlert(why);
}

// Nobody on places whose player the user doesn't have.
std::vector<Value> fieldedPlayers(std::string_view teamType)
{
    std::vector<Value> players;
    const Value places = lineup::team(teamType)["role_info_vec"];
    for (std::size_t place = 1; place <= lineup::places; ++place)
        players.push_back(Global_Config::getTableCell(
            lineup::players(teamType), "role_template_id", places.at(place)["role_template_id"]));
    return players;
}

}

TeamChangePlayerLayer::TeamChangePlayerLayer(
    std::function<void()> start, std::string_view type, const std::shared_ptr<Node>& hidden)
    : LineupEditor("team_changeplayer.json", std::move(start), type, hidden)
    , players(lineup::strongestFirst(lineup::players(type)))
    , fielded(fieldedPlayers(type))
    , opened(places())
    , tabs(tabsOf(*this), [this](int) {
        showPage(0);
        teachOnStrip();
        if (onStage()) // else it is the tab with which the screen opens
            teachOnTab();
    })
{
    addCards();
    showLineup();
    offerToTutorial();
    tabs.choose(allPlayers);

    get<Widget>("Button_Top_Left").onTap([this] { showPage(page - 1); });
    get<Widget>("Button_Top_Right").onTap([this] { showPage(page + 1); });
    get<Widget>("Button_Add_Salary_Cap").onTap([this] { offerSalaryCap(); });
    get<Widget>("Button_Wen").onTap([this] { make<RuleLayer>("阵容配置变更说明", global_data::lineup); });
    get<Widget>("Button_setting_confirm").onTap([this] { confirm(); });
}

void TeamChangePlayerLayer::addShowUpPlayer(std::function<void(const Value& places)> callback)
{
    showUp = std::move(callback);
}

void TeamChangePlayerLayer::addCards()
{
    for (std::size_t place = 0; place < strip; ++place) {
        auto& area = get<Widget>(text::format("Image_Background_Unselect_%d", {numbersInLayout[place]}));
        areas[place] = &area;
        const Vec2 middle = area.screenPoint({area.size().width / 2, area.size().height / 2});
        cards.push_back(&addCard(place, middle));
        const EffectPtr light = cFX::createPlayerPos();
        light->setPosition(ownPoint(middle));
        light->setVisible(false);
        add(light, aboveCards);
        lights.push_back(light.get());
    }
    auto& area = get<Widget>("ScrollView_zhanshu");
    areas[strip] = &area;
    const double width = area.size().width / columns;
    for (std::size_t column = 0; column < columns; ++column)
        stripCards.push_back(
            &addCard(strip, area.screenPoint({(double(column) + 0.5) * width, area.size().height / 2})));
}

TeamChangePlayerNode& TeamChangePlayerLayer::addCard(std::size_t home, Vec2 onScreen)
{
    Card& card = make<Card>(*this, teamType);
    card.setPosition(ownPoint(onScreen));
    card.onDrag({
        .taken = [this, &card] { teachTarget(card.getInfo()); },
        .moved = [this, &card, home] { showTargets(card.getInfo(), home); },
        .returned = [this] { hideTargets(); },
        .dropped = [this, &card, home](Vec2 finger) { return drop(card, home, finger); },
        .refused = [this] { teachAgain(); },
    });
    return card;
}

// --- what is shown

// Pages without anybody aren't turned to, but for the first.
void TeamChangePlayerLayer::showPage(int wanted)
{
    const int tab = tabs.chosen();
    std::vector<Value> offered;
    for (const Value& player : players)
        if ((tab == allPlayers || lineup::plays(player, std::size_t(tabCount - tab))) && !isFielded(player))
            offered.push_back(player);
    const int before = wanted * int(stripCards.size());
    if (wanted < 0 || (wanted > 0 && before >= int(offered.size())))
        return;
    page = wanted;
    for (std::size_t column = 0; column < stripCards.size(); ++column) {
        const std::size_t place = std::size_t(before) + column;
        stripCards[column]->setInfo(place < offered.size() ? offered[place] : Value());
    }
}

void TeamChangePlayerLayer::showLineup()
{
    for (std::size_t place = 0; place < strip; ++place)
        cards[place]->setInfo(fielded[place]);
    get<Widget>("Label_Force_Num").setText(text::number(lineup::power(fielded)));
    showSalaries();
}

void TeamChangePlayerLayer::showSalaries()
{
    const double needed = lineup::salaries(fielded), cap = lineup::salaryCap();
    auto& label = get<TextLabel>("Label_Salary_Cap_Num");
    label.setText(text::format("%d/%d", {needed, cap}));
    label.setColour(needed <= cap ? affordable : tooExpensive);
}

// --- dragging

bool TeamChangePlayerLayer::isFielded(const Value& player) const
{
    return std::ranges::any_of(fielded, [&](const Value& other) { return other.is(player); });
}

bool TeamChangePlayerLayer::takes(std::size_t area, const Value& player, std::size_t home)
{
    return area != home && (area == strip || lineup::plays(player, area));
}

void TeamChangePlayerLayer::showTargets(const Value& player, std::size_t home)
{
    for (std::size_t place = 0; place < strip; ++place)
        lights[place]->setVisible(takes(place, player, home) && !GuideManager::isGuide());
    areas[strip]->setOpacity(takes(strip, player, home) ? stripLight : 0);
}

void TeamChangePlayerLayer::hideTargets()
{
    for (Node* const light : lights)
        light->setVisible(false);
    areas[strip]->setOpacity(0);
}

bool TeamChangePlayerLayer::drop(const Card& card, std::size_t home, Vec2 finger)
{
    const auto found = std::ranges::find_if(areas, [&](const Widget* area) { return area->holds(finger); });
    const std::size_t target = std::size_t(found - areas.begin());
    if (found == areas.end() || !takes(target, card.getInfo(), home) || !isTaught(card.getInfo(), target))
        return false;
    put(card.getInfo(), home, target);
    teachNext();
    showLineup();
    showPage(0);
    teachOnStrip();
    if (target != strip) {
        const Vec2 there = cards[target]->position();
        cards[target]->flyHome(card.droppedAt());
        if (home != strip)
            cards[home]->flyHome(there);
    }
    return true;
}

// Whoever stood there changes places with him if he can, else he is free again.
void TeamChangePlayerLayer::put(const Value& player, std::size_t home, std::size_t target)
{
    Value other;
    if (target != strip)
        other = std::exchange(fielded[target], player);
    if (home != strip)
        fielded[home] = lineup::plays(other, home) ? other : Value();
}

// --- what follows

Value TeamChangePlayerLayer::places() const
{
    const Value places = Value::list();
    for (const Value& player : fielded)
        places.push({{"role_template_id", player["role_template_id"].number()}});
    return places;
}

void TeamChangePlayerLayer::offerSalaryCap()
{
    stage::runningScene()->make<TeamAddGongZiMaoLayer>([this] { showSalaries(); }, lineup::salaries(fielded));
}

void TeamChangePlayerLayer::confirm()
{
    if (lineup::salaries(fielded) > lineup::salaryCap())
        return refuse("工资帽不足");
    const auto bench = fielded.begin() + lineup::starters;
    if (std::any_of(fielded.begin(), bench, [](const Value& player) { return !player; }))
        return refuse("缺少先发球员");
    const Value wanted = places();
    if (wanted == opened)
        return leave();
    if (!save(wanted))
        return;
    leave();
    showUp(wanted);
}

bool TeamChangePlayerLayer::save(const Value& wanted) const
{
    if (teamType == kept::backToBackTeam)
        return Actions::SaveBBTeamInfoReq(wanted) && Actions::BackToBackInfoReq();
    return Actions::SaveTeamInfoReq(wanted, {}, {}, teamType) && Actions::RoleInfoReq()
        && Actions::TeamInfoReq() && Actions::ItemInfoReq();
}
