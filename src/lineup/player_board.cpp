/*
 * Lets the user drag cards between the places of a lineup and a strip of free players. The lineup
 * lives in `fielded`; the cards only display it and are refilled after each change. A drag runs
 * through the callbacks set in addCard: moving lights the possible targets, and dropping checks
 * the target, changes `fielded` through put(), redraws the places and the strip and then tells the
 * owner. Places are indexes from 0, and `strip` is the index after the last of them, so one number
 * can name either kind of home or target.
 */
#include "lineup/player_board.h"

#include <algorithm>
#include <utility>

#include "core/text.h"
#include "engine/layouts/layout.h"

namespace {

constexpr int columns = 6;    // of the strip
constexpr int aboveCards = 1; // drawing order
constexpr int tabCount = 6;

// The layout's places run from the point guard to the centre, those of a lineup the other way.
constexpr std::array<int, lineup::places> numbersInLayout{4, 3, 2, 1, 0, 9, 8, 7, 6, 5};

std::vector<Widget*> tabsOf(const Node& screen)
{
    std::vector<Widget*> buttons;
    for (int tab = 1; tab <= tabCount; ++tab)
        buttons.push_back(&screen.get<Widget>(text::format("Table_%d", {tab})));
    return buttons;
}

}

// The layout is anchored at its lower corner values {0, 0} and takes over the card's whole size.
// The card stays hidden until setInfo() gives it a player.
PlayerCard::PlayerCard(Node& ownScreen, std::string_view layout)
    : Draggable(ownScreen)
    , card(layouts::get(layout))
{
    setSize(card->size());
    card->setAnchor({0, 0});
    card->setPosition({});
    add(card);
    setVisible(false);
}

void PlayerCard::setInfo(const Value& role)
{
    player = role;
    setVisible(bool(role));
    if (role)
        fill(role);
}

// Members are initialised in the order of their declaration: `fielded` needs `rules`, and the tabs
// need `screen`, so those must stay declared first. The tabs come last because their callback uses
// the rest of the board.
PlayerBoard::PlayerBoard(Node& ownScreen, Looks ownLooks, Rules ownRules, Handlers ownHandlers)
    : screen(ownScreen)
    , looks(std::move(ownLooks))
    , rules(std::move(ownRules))
    , handlers(std::move(ownHandlers))
    , fielded(rules.places)
    , tabs(tabsOf(screen), [this](int) {
        turnTo(0);
        handlers.tabChosen();
    })
{
    // With 5 places to fill, areas 5 to 9 stay null, and drop() has to skip them.
    for (std::size_t place = 0; place < rules.places; ++place)
        addPlace(place);
    addStrip();
    hideTargets();
    screen.get<Widget>("Button_Top_Left").onTap([this] { turnTo(page - 1); });
    screen.get<Widget>("Button_Top_Right").onTap([this] { turnTo(page + 1); });
}

void PlayerBoard::addPlace(std::size_t place)
{
    // Place 0 thus stands at Image_Background_Unselect_4, and place 5 at
    // Image_Background_Unselect_9.
    auto& area = screen.get<Widget>(text::format("Image_Background_Unselect_%d", {numbersInLayout[place]}));
    areas[place] = &area;
    // Goes by way of screen coordinates, since the area may have another parent than the card and
    // the light, which are added to the screen itself.
    const Vec2 middle = area.screenPoint({area.size().width / 2, area.size().height / 2});
    cards.push_back(&addCard(place, middle));
    const EffectPtr light = looks.light();
    light->setPosition(screen.ownPoint(middle));
    screen.add(light, aboveCards);
    // A raw pointer, so the light must stay in the screen for as long as the board uses it.
    lights.push_back(light.get());
}

void PlayerBoard::addStrip()
{
    auto& area = screen.get<Widget>("ScrollView_zhanshu");
    areas[strip] = &area;
    const double width = area.size().width / columns;
    // The middle of each column: a strip 600 wide has columns of 100 and cards at 50, 150 and so
    // on up to 550.
    for (int column = 0; column < columns; ++column)
        stripCards.push_back(
            &addCard(strip, area.screenPoint({(column + 0.5) * width, area.size().height / 2})));
}

PlayerCard& PlayerBoard::addCard(std::size_t home, Vec2 onScreen)
{
    const std::shared_ptr<PlayerCard> added = looks.card();
    PlayerCard& card = *added;
    screen.add(added);
    card.setPosition(screen.ownPoint(onScreen));
    // The callbacks keep the addresses of the board and the card, so neither may move or go away
    // while the card can still be dragged.
    card.onDrag({
        .taken = [this, &card] { handlers.taken(card.getInfo()); },
        .moved = [this, &card, home] { showTargets(card.getInfo(), home); },
        .returned = [this] { hideTargets(); },
        .dropped = [this, &card, home](Vec2 finger) { return drop(card, home, finger); },
        .refused = [this] { handlers.refused(); },
    });
    return card;
}

// --- what is shown

void PlayerBoard::show(std::vector<Value> all, std::vector<Value> lineup)
{
    players = std::move(all);
    field(std::move(lineup));
}

// The new lineup needs an entry for each place that has a card, empty ones included, because
// showLineup() reads them by index. The strip stays on its page if that still exists.
void PlayerBoard::field(std::vector<Value> lineup)
{
    fielded = std::move(lineup);
    showLineup();
    turnTo(page);
}

void PlayerBoard::showLineup()
{
    for (std::size_t place = 0; place < cards.size(); ++place)
        cards[place]->setInfo(fielded[place]);
}

// Collects the free players of the chosen tab anew at each call, so it also serves to refresh the
// strip after a change of tab or lineup.
void PlayerBoard::turnTo(int wanted)
{
    const int tab = tabs.chosen();
    std::vector<Value> offered;
    // Tabs 2 to 6 run opposite to the places: tab 2 asks for place 6 - 2 = 4, tab 6 for place 0.
    for (const Value& player : players)
        if ((tab <= allPlayers || lineup::plays(player, std::size_t(tabCount - tab))) && !isFielded(player))
            offered.push_back(player);
    // Rounded up: 13 players need (13 + 5) / 6 = 3 pages. At least one page is counted even when
    // nobody is free, or the upper limit of the clamp would be -1, below the lower one.
    const int pages = std::max(1, (int(offered.size()) + columns - 1) / columns);
    page = std::clamp(wanted, 0, pages - 1);
    std::size_t next = std::size_t(page * columns);
    for (PlayerCard* const card : stripCards) {
        // Beyond the last player a card gets an empty value, which hides it.
        card->setInfo(next < offered.size() ? offered[next] : Value());
        ++next;
    }
}

void PlayerBoard::letDrag(bool on)
{
    for (const auto* const all : {&cards, &stripCards})
        for (PlayerCard* const card : *all)
            card->letDrag(on);
}

// --- dragging

bool PlayerBoard::isFielded(const Role& player) const
{
    // Compared by id, so two records of the same player count as one; empty places are skipped.
    return std::ranges::any_of(
        fielded, [&](const Role& other) { return other && other.id() == player.id(); });
}

// The strip takes anybody who comes from a place; a place takes only those who can play there.
// Nothing is dropped where it came from.
bool PlayerBoard::takes(std::size_t target, const Value& player, std::size_t home)
{
    return target != home && (target == strip || lineup::plays(player, target));
}

void PlayerBoard::showTargets(const Value& player, std::size_t home)
{
    for (std::size_t place = 0; place < lights.size(); ++place)
        lights[place]->setVisible(lineup::plays(player, place) && rules.isLit(place, home));
    areas[strip]->setOpacity(home == strip ? 0 : looks.stripLight);
}

void PlayerBoard::hideTargets()
{
    for (Node* const light : lights)
        light->setVisible(false);
    areas[strip]->setOpacity(0);
}

// Returns false, with the lineup unchanged, when the finger is over no area or the target won't
// have the player. The owner's rule is asked last, so only about targets that would otherwise take
// him.
bool PlayerBoard::drop(const PlayerCard& card, std::size_t home, Vec2 finger)
{
    const auto found
        = std::ranges::find_if(areas, [&](const Widget* area) { return area && area->holds(finger); });
    const std::size_t target = std::size_t(found - areas.begin());
    if (found == areas.end() || !takes(target, card.getInfo(), home) || !rules.allows(card.getInfo(), target))
        return false;
    put(card.getInfo(), home, target);
    showLineup();
    turnTo(page);
    handlers.changed();
    // Cards belong to places and only the players on them change, so the flight is staged: the
    // target's card starts where the dragged one was let go, and the card at home, if an exchange
    // has filled it, starts from the target. The strip has just been dealt anew and gets no
    // flight.
    if (target != strip) {
        const Vec2 there = cards[target]->position();
        cards[target]->flyHome(card.droppedAt());
        if (home != strip && fielded[home])
            cards[home]->flyHome(there);
    }
    return true;
}

// Say A is dragged from place 0 to place 3, where B stands. A takes place 3; B takes place 0 if
// exchanges are on and he plays there, otherwise place 0 is emptied and B is free. Coming from the
// strip, A simply displaces B; going to the strip, he leaves his place empty.
void PlayerBoard::put(const Value& player, std::size_t home, std::size_t target)
{
    Value other;
    if (target != strip)
        other = std::exchange(fielded[target], player);
    if (home != strip)
        fielded[home] = rules.exchanges && other && lineup::plays(other, home) ? other : Value();
}
