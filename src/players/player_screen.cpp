/*
 * Gives the screens of one player their shared base: they look up his record by id at each use and
 * hand the roster's callback on from screen to screen. updateUI() passes events to the renewal of
 * what is covered, while openInstead() and leave() replace the screen at the same height.
 */
#include "players/player_screen.h"

#include <stdexcept>
#include <utility>

#include "foundation/scenes/renewal.h"
#include "foundation/user/kept.h"
#include "protocol/actions/items.h"
#include "protocol/actions/team.h"
#include "tutorial/guide_manager.h"

Value players::ownedRole(const Value& player)
{
    if (!kept::role(player)) {
        Actions::RoleInfoReq();
        Actions::ItemInfoReq();
        Actions::SkillInfoReq();
        Actions::EquipInfoReq();
    }
    // The requests may have brought the record, so it is looked up again before giving up.
    if (!kept::role(player))
        throw std::runtime_error("the user has no player " + player.text());
    return kept::role(player);
}

PlayerScreen::PlayerScreen(std::string_view layout, const Value& argument, SceneManager::Answer roster)
    : BasicLayer(layout)
    , player(argument["id"])
    , answer(std::move(roster))
{
}

// Whatever lies over it may have bought what he needs.
void PlayerScreen::updateUI(std::string_view event, const Value&)
{
    renewal::outdateCovered(*this, event);
}

Role PlayerScreen::myinfo() const
{
    return kept::role(player);
}

Value PlayerScreen::skill() const
{
    for (const Value& carried : myinfo().skills())
        if (carried["skill_template_id"].number() > 0)
            return carried["skill_template_id"];
    return {};
}

void PlayerScreen::tellRoster(std::string_view news) const
{
    if (answer)
        answer(news);
}

void PlayerScreen::cover(std::shared_ptr<Node> show) const
{
    parent()->add(std::move(show), z());
}

void PlayerScreen::openInstead(std::string_view screen, const Value& argument)
{
    GuideManager::removeGuide(); // it has pointed at the way there
    // This screen goes only if the next one has opened; otherwise it stays and keeps the roster's
    // answer.
    if (const auto next = SceneManager::openLayer(screen, argument, answer, z())) {
        next->standFor(*this); // for whoever taps his way through the roster
        removeSelf();
    }
}

void PlayerScreen::leave(std::string_view back)
{
    // Without a record no screen is tried. The roster hears "closed" only when nothing has opened,
    // since otherwise the new screen takes over the answer.
    if (!myinfo() || !SceneManager::openLayer(back, {{"id", player}}, answer, z()))
        tellRoster("closed");
    removeSelf();
}
