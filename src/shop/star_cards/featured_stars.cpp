/*
 * Lets the user leaf through a fixed ring of players, one picture at a time. turn() moves the
 * index, and show() fills the widgets from the player_data table by the id at that index; the
 * constructor calls show() once for the first player.
 */
#include "shop/star_cards/featured_stars.h"

#include <utility>

#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/basic_layer.h"
#include "players/portrait.h"

namespace {

constexpr double breathIn = 0.97, breathOut = 0.95; // scales
constexpr double breathSeconds = 1.8;

}

FeaturedStars::FeaturedStars(const Node& screen, std::vector<std::string> ids)
    : players(std::move(ids))
    , name(screen.get<TextLabel>("Hero_Name"))
    , picture(name.get<Image>("Hero_Image"))
{
    auto& left = screen.get<Widget>("Turn_Left");
    auto& right = screen.get<Widget>("Turn_Right");
    for (Widget* const widget : {static_cast<Widget*>(&name), &left, &right})
        widget->setVisible(!players.empty());
    // With no players it ends here, before a handler can reach turn(), which would divide by 0, or
    // show(), which would read past the list.
    if (players.empty())
        return;
    // The index is unsigned, so a step to the left is size - 1 steps to the right: of 4 players,
    // (0 + 3) % 4 leads from index 0 to 3.
    left.onTap([this] { turn(players.size() - 1); });
    right.onTap([this] { turn(1); });
    picture.onTap([this] {
        SceneManager::openLayer("playertips_layer", {{"id", players[current]}}, {}, heights::overScreen);
    });
    picture.run(act::forever(
        act::sequence({act::scaleTo(breathSeconds, breathIn), act::scaleTo(breathSeconds, breathOut)})));
    show();
}

void FeaturedStars::turn(std::size_t steps)
{
    current = (current + steps) % players.size();
    show();
    name.setColour(
        IconManager::player_rank_color(global_data::player_data[players[current]]["rank_id"].integer()));
}

void FeaturedStars::show()
{
    const Value card = global_data::player_data[players[current]];
    name.setText(card["name"].text());
    portrait::showPicture(picture, players[current]);
    BasicLayer::replaceRankSpriteWithIndex(name.get<Widget>("Hero_Level"), card["rank_id"].integer());
}
