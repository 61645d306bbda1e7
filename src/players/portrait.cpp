#include "players/portrait.h"

#include "core/text.h"
#include "foundation/basic_layer.h"

namespace portrait {

void showName(const Node& panel, const Value& card)
{
    panel.get<Widget>("player_name").setText(card["name"].text());
    BasicLayer::replaceRankSpriteWithIndex(panel.get<Widget>("player_rank"), card["rank_id"].integer());
}

void showStars(const Node& panel, const Value& role)
{
    for (int star = 1; star <= 5; ++star)
        panel.get<Widget>(text::format("player_star%d", {star})).setVisible(star <= role["stars"].number());
}

void showPicture(Image& picture, const Value& player)
{
    picture.setPicture(text::format("jrvplayer_show_ip_%d.png", {player}));
}

}
