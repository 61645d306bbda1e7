/*
 * Shows the roster as a grid of cards and leads from there to single players, recruiting, drinks,
 * lineup and tactics. The cards lie in a shared vector in the order of kept::roles(), so a layer
 * that is given the vector reuses those already made. buildCards binds them to the player records,
 * showTab filters and lays them out, and refresh does both without losing the scroll position.
 * When the records are replaced, a refresh has to follow, because the cards still hold the old
 * ones. The tutorial gets its targets from the same pass that binds the cards.
 */
#include "growth/player_center_main_layer.h"

#include <algorithm>
#include <string>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/kept.h"
#include "foundation/user/roster.h"
#include "foundation/user/user_data.h"
#include "growth/card_grid.h"
#include "growth/player_center_scene.h"
#include "growth/player_recruit_layer.h"
#include "lineup/team_change_player_layer.h"
#include "lineup/team_zhan_shu_choice_layer.h"
#include "players/stars/fragment_sources.h"
#include "protocol/actions/items.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/team.h"
#include "tutorial/guide_manager.h"

using growth::abreast;
using GuideManager::mode;

namespace {

constexpr double secondsPerCard = 0.01; // the cards below the first row are made one after the other

constexpr double earlyRank = 4; // new users sign players of this rank first

std::vector<Widget*> positionTabs(const Node& layout)
{
    std::vector<Widget*> tabs;
    for (const std::string_view tab : {"all", "zf", "dq", "xq", "fw", "kw"})
        tabs.push_back(&layout.get<Widget>("Button_player_" + std::string(tab)));
    return tabs;
}

bool isFeatured(const Role& role) // the star of the user's club
{
    const Value club = global_data::select_star[cUserData::user().jrv_team_id];
    return role.id() == club["s_player_id"].number();
}

// Needs a player not yet signed, a price for his rank and at least that many fragments: at a price
// of 30, 30 will do and 29 won't. A rank without a price is never recruitable.
bool isRecruitable(const Role& role)
{
    const Value price = global_data::star_num[role.card()["rank_id"]]["favor"].at(1);
    return !role.isSigned() && price && role.fragments() >= price.number();
}

// The tutorial or the eye looks for them first.
bool isUrgent(const Role& role)
{
    return isFeatured(role) || (isRecruitable(role) && role.card()["rank_id"].number() == earlyRank);
}

// Weak, so it doesn't keep the cards alive: scrolltb returns null once nobody else owns them. The
// layer built last decides which cards it refers to.
std::weak_ptr<PlayerCenterMainLayer::Cards>& latestCards()
{
    static auto& latest = *new std::weak_ptr<PlayerCenterMainLayer::Cards>;
    return latest;
}

}

// given must not be null, since buildCards uses it at once, but it may be empty or hold cards from
// another layer, which showCard then moves into this grid.
PlayerCenterMainLayer::PlayerCenterMainLayer(std::shared_ptr<Cards> given)
    : BasicLayer("Players_Dormitory_Information.json")
    , cards(std::move(given))
    , grid(get<ScrollView>("ScrollView_player"))
    , closeButton(get<Widget>("Button_close"))
    , expButton(get<Widget>("Button_Level_Update"))
    , powerButton(get<Widget>("Button_Physical_Power"))
    , taticsButton(get<Widget>("Button_Tactics"))
    , tabs(positionTabs(*this), [this](int) { showTab(Scroll::toTop); })
{
    latestCards() = cards;
    setZ(heights::belowCurrencies);
    wireButtons();
    // Has to come before buildCards, because showCard looks up the places in showPos.
    setLineup(kept::team()["role_info_vec"]);
    buildCards();
    tabs.choose(1);
}

std::shared_ptr<PlayerCenterMainLayer::Cards> PlayerCenterMainLayer::scrolltb()
{
    return latestCards().lock();
}

void PlayerCenterMainLayer::wireButtons()
{
    closeButton.onTap([] { SceneManager::tranforScene(scene_mode::main); });
    expButton.onTap([this] { openDrinks("PlayerCenterAddExpLayer"); });
    powerButton.onTap([this] { openDrinks("PlayerCenterAddPowerLayer"); });
    taticsButton.onTap([this] { openTactics(); });
    get<Widget>("Button_Team").onTap([this] { openLineup(); });

    // A tap on the chosen tab, too, leads back to its first row.
    int number = 0;
    // The number goes up inside the capture, so each handler keeps its own: 1 for the first tab, 6
    // for the last.
    for (Widget* const tab : positionTabs(*this))
        tab->onTap([this, chosen = ++number] {
            tabs.choose(chosen);
            teachAfterTab();
        });

    GuideManager::offer("PlayerCenterMainLayer.scrollView", grid);
    GuideManager::offer("PlayerCenterMainLayer.closeButton", closeButton);
    GuideManager::offer("PlayerCenterMainLayer.expButton", expButton);
    GuideManager::offer("PlayerCenterMainLayer.powerButton", powerButton);
    GuideManager::offer("PlayerCenterMainLayer.taticsButton", taticsButton);
}

// --- the cards

void PlayerCenterMainLayer::setLineup(const Value& places)
{
    showPos.clear();
    // Places count from 1 and empty ones are left out, so showCard can pass 0 for a player who
    // isn't in the lineup.
    for (std::size_t place = 1; place <= places.size(); ++place)
        if (const int id = places.at(place)["role_template_id"].integer(); id > 0)
            showPos[id] = place;
}

// Every card is shown at once that there is already, and of the others those that the user sees first. The
// rest follows one by one, so that a long roster opens quickly.
void PlayerCenterMainLayer::buildCards()
{
    const Value roles = kept::roles();
    Global_Config::getUserPaixu(roles);
    free = players::freeSkills();
    // The grid shares ownership of its cards, so shrinking the vector alone would leave the
    // surplus on screen. With 12 cards and 10 players, those at index 10 and 11 are taken out.
    for (std::size_t index = roles.size(); index < cards->size(); ++index)
        if ((*cards)[index])
            (*cards)[index]->removeSelf();
    cards->resize(roles.size());
    // These are plain pointers to cards that may just have gone. showCard finds them again.
    recruitButton = equipButton = nullptr;
    for (std::size_t index = 0; index < cards->size(); ++index) {
        // Both count from 1 and also set the delay. With 4 abreast, index 5 is row 2, column 2 and
        // due after 0.01 * (2 * 4 + 2) = 0.1 seconds, and index 6 after 0.11.
        const std::size_t row = index / abreast + 1, column = index % abreast + 1;
        // During the tutorial no card is put off, so both tutorial targets are settled when the
        // loop ends.
        if ((*cards)[index] || row == 1 || GuideManager::isGuide() || isUrgent(roles.at(index + 1)))
            showCard(index);
        else
            after(secondsPerCard * double(row * abreast + column), [this, index] {
                if (index >= std::min(cards->size(), kept::roles().size()) || (*cards)[index])
                    return; // a refresh has come in between, or will: there are fewer players now
                showCard(index);
                // A late card needs its place in the grid, but the user may have scrolled by now,
                // so the position is kept.
                showTab(Scroll::keep);
            });
    }
}

// Shows the player who stands there now: the order may have changed since the card was due.
void PlayerCenterMainLayer::showCard(std::size_t index)
{
    const Value role = kept::roles().at(index + 1);
    std::shared_ptr<Card>& card = (*cards)[index];
    if (!card)
        card = std::make_shared<Card>();
    card->bind(role, free);
    // Set at every binding, because a reused card may still call the layer that had it before. The
    // pointer is raw since a shared one, held by the card's own handler, would keep the card alive
    // for good.
    card->onTap([this, shown = card.get()] { open(*shown); });
    if (card->parent() != &grid)
        grid.add(card);
    const auto place = showPos.find(card->tag());
    card->showUp(place == showPos.end() ? 0 : place->second);

    if (card->isOwned() && (isFeatured(role) || !equipButton)) { // without the star whoever comes first
        equipButton = card.get();
        GuideManager::offer("PlayerCenterMainLayer.equipButton", *card);
    }
    // Unlike equipButton, this doesn't look for an earlier find, so the recruitable card shown
    // last wins.
    if (isRecruitable(role)) {
        recruitButton = card.get();
        GuideManager::offer("PlayerCenterMainLayer.recruitButton", *card);
    }
}

void PlayerCenterMainLayer::showTab(Scroll scroll)
{
    std::vector<Card*> shown;
    for (const auto& card : *cards)
        if (card) {
            // Tabs count from 1 and isPosRight from 0, so the tab of all players passes 0.
            card->setVisible(card->isPosRight(tabs.chosen() - 1));
            if (card->visible())
                shown.push_back(card.get());
        }

    growth::lineUpCards(grid, shown);
    if (scroll == Scroll::toTop)
        grid.jumpTo({.y = 0});
    // Counts the owned cards of this tab among those made so far, so the number can still rise
    // while late cards come in.
    get<Widget>("Label_total_num")
        .setText(text::number(double(std::ranges::count_if(shown, &Card::isOwned))));
}

void PlayerCenterMainLayer::refresh()
{
    // Read before the cards are laid out anew, which can change it.
    const double place = grid.percentY();
    buildCards();
    showTab(Scroll::keep);
    grid.jumpTo({.y = place});
}

void PlayerCenterMainLayer::updateScrollView()
{
    refresh();
    if (GuideManager::isGuide() && !GuideManager::isSection(mode::add_power))
        GuideManager::guideMainScene(closeButton);
}

void PlayerCenterMainLayer::updataRedPoint()
{
    // The cheap way when the records are still the same: cards keep their binding and only their
    // red points are worked out again.
    free = players::freeSkills();
    for (const auto& card : *cards)
        if (card)
            card->redPointUpdate(free);
}

// Whoever saves a lineup asks for the players anew, so the cards have to be bound to the new records.
void PlayerCenterMainLayer::updataShowUp(const Value& places)
{
    setLineup(places);
    refresh();
}

// The screens of single players sometimes ask for all players anew, which makes new records.
bool PlayerCenterMainLayer::areCardsUpToDate() const
{
    // Asks whether a card's record is the very one now kept, not whether the values are equal.
    // Cards not made yet are passed over, as they take the current record when they are due.
    return kept::roles().size() == cards->size() && std::ranges::all_of(*cards, [](const auto& card) {
        return !card || kept::role(card->tag()).is(card->role());
    });
}

// --- what a card leads to

void PlayerCenterMainLayer::open(const Card& card)
{
    if (card.isOwned())
        openPlayer(card.tag());
    else if (card.fragments() >= card.fragmentsNeeded())
        recruit(card);
    else
        openSources(card);
}

SceneManager::Answer PlayerCenterMainLayer::listener()
{
    // The answer may come after this layer has gone, so self is checked before any member is
    // touched. "changed" refreshes the cards without showing the layer. Other news shows it again
    // after openPlayer has hidden it, and rebuilds only if the records were replaced.
    return [this, self = weak_from_this()](const Value& news) {
        if (self.expired())
            return;
        if (news == Value("changed"))
            return updateScrollView();
        setVisible(true);
        if (areCardsUpToDate())
            updataRedPoint();
        else
            refresh();
    };
}

void PlayerCenterMainLayer::openPlayer(const Value& id)
{
    GuideManager::removeGuide(); // it has pointed at his card
    // Hidden only if the other layer has opened, or the user would be left without either.
    if (SceneManager::openLayer("TeamPlayerInfo", {{"id", id}}, listener(), heights::belowCurrencies))
        setVisible(false);
}

void PlayerCenterMainLayer::recruit(const Card& card)
{
    SceneManager::openLayer<PlayerRecruitLayer>(card.tag(), [this] { updateScrollView(); });
}

// It fills before the user's eyes, so it isn't made anew.
bool PlayerCenterMainLayer::showAnew()
{
    refresh();
    return true;
}

void PlayerCenterMainLayer::openSources(const Card& card)
{
    const Value id = card.tag();
    // A player whom no package drops and who has no text on where he comes from has no sources to
    // list, so the user gets a message instead.
    if (players::dropPackages(id).empty() && global_data::player_data[id]["from"].text().empty())
        return mylib::showAlert("该球员可通过活动获取");
    if (Actions::JRVStageMapReq())
        SceneManager::openLayer("TeamPlayerUpgradeAddFriendlyLayer", {{"id", id}});
}

// --- what the buttons lead to

// The drinks need all cards.
void PlayerCenterMainLayer::openDrinks(std::string_view screen)
{
    // While a late card is missing, the tap does nothing. Each further step needs the one before,
    // so a failure leaves the roster open. The new layer is opened before this one goes, while
    // scrolltb can still hand out the cards.
    if (std::ranges::find(*cards, nullptr) == cards->end() && Actions::ItemInfoReq()
        && SceneManager::openLayer(screen, {}, {}, heights::belowCurrencies))
        removeSelf();
}

void PlayerCenterMainLayer::openLineup()
{
    SceneManager::openLayer([this, self = weak_from_this()] {
        const auto editor
            = std::make_shared<TeamChangePlayerLayer>(std::function<void()>(), kept::attackTeam, self.lock());
        editor->addShowUpPlayer([this](const Value& places) { updataShowUp(places); });
        return editor;
    });
    setVisible(false);
}

void PlayerCenterMainLayer::openTactics()
{
    // The lock is checked first, so a locked mode sends no request.
    if (!Global_Config::isModeUnLock(unlock_ids::tactics) || !Actions::TacticsInfoReq())
        return;
    SceneManager::openLayer([self = weak_from_this()] {
        return std::make_shared<TeamZhanShuChoiceLayer>(
            std::function<void()>(), kept::attackTeam, self.lock());
    });
    setVisible(false);
}

// --- the tutorial

void PlayerCenterMainLayer::updateUI(std::string_view event, const Value& data)
{
    if (event == "updateItem")
        refresh();
    // Gives back the scrolling that teach has taken away.
    if (event == TeamZhanShuChoiceLayer::tutorialEnded) {
        grid.setTouchable(true);
        grid.setInertia(true);
    }
    const std::string clip = data["animation"].text();
    const bool revealed
        = event == "animation" && data["type"] == Value("end") && (clip == "A_S_" || clip == "B_C_");
    // Only the end of one of these two clips moves the tutorial on, and only in the add_power
    // section.
    if (revealed && GuideManager::isSection(mode::add_power))
        GuideManager::guideScript();
}

// A card that the chosen tab hides can't be tapped, so nothing points at it.
void PlayerCenterMainLayer::pointAt(const Card* card)
{
    if (!card || !card->visible())
        return;
    // Scrolled into view first, so that the guide points to where the card ends up.
    grid.reveal(*card);
    GuideManager::guideMainScene(*card);
}

void PlayerCenterMainLayer::teachAfterTab()
{
    if (GuideManager::isSection(mode::recruit))
        pointAt(recruitButton);
    else if (GuideManager::isGuide())
        pointAt(equipButton);
}

void PlayerCenterMainLayer::teach()
{
    using namespace GuideManager;
    // This has to stand before the later recruit branch: at the recruit step itself it only
    // points, while elsewhere in that section the later one also goes back to that step. With
    // nobody to recruit, the section is skipped and add_power begins.
    if (isGuide(mode::recruit) && recruitButton)
        pointAt(recruitButton);
    else if (isSection(mode::equip) || isSection(mode::player_skill) || isSection(mode::gift))
        pointAt(equipButton);
    else if (isSection(mode::recruit) && recruitButton) {
        pointAt(recruitButton);
        gotoGuide(mode::recruit);
    } else if (isSection(mode::recruit)) {
        gotoGuide(mode::add_power);
        guideScript();
    } else if (isSection(mode::tactics))
        guideMainScene(taticsButton);
    else if (isGuide(mode::exp_begin) || isSection(mode::add_power))
        guideScript();

    // Dragging the grid would move the card away from under the guide. This is asked last because
    // the branches above may have changed the step.
    if (isGuide()) {
        grid.setTouchable(false);
        grid.setInertia(false);
    }
}
