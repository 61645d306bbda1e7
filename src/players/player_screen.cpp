#include "players/player_screen.h"

#include <utility>

#include "foundation/kept.h"

PlayerScreen::PlayerScreen(std::string_view layout, const Value& argument, SceneManager::Answer roster)
    : BasicLayer(layout)
    , player(argument["id"])
    , answer(std::move(roster))
{
}

Value PlayerScreen::myinfo() const
{
    return kept::role(player);
}

void PlayerScreen::tellRoster(std::string_view news) const
{
    if (answer)
        answer(news);
}

void PlayerScreen::leave()
{
    if (!myinfo() || !SceneManager::openLayer("TeamPlayerInfo", {{"id", player}}, answer, z()))
        tellRoster("closed");
    removeSelf();
}
