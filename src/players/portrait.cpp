/*
 * Fills the widgets that show who a player is, found by fixed names below the node that the caller
 * passes. Name, rank and tags come from his table row, the picture from his id, the stars from his
 * record.
 */
#include "players/portrait.h"

#include "core/text.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/tips/tips_layer.h"

namespace portrait {

namespace {

constexpr double tipAbove = 120;
constexpr int goesWithSkills = 1; // what a tag's tip speaks of

}

void showName(const Node& panel, const Value& card)
{
    panel.get<Widget>("player_name").setText(card["name"].text());
    BasicLayer::replaceRankSpriteWithIndex(panel.get<Widget>("player_rank"), card["rank_id"].integer());
}

void showStars(const Node& panel, const Role& role)
{
    // Sets all five each time, so it can be called again: with 3 stars the first three are shown
    // and the last two hidden.
    for (int star = 1; star <= 5; ++star)
        panel.get<Widget>(text::format("player_star%d", {star})).setVisible(star <= role.stars());
}

void showTags(const Node& page, const Value& card)
{
    int shown = 0;
    for (const std::string_view column : {"skill_tag1", "skill_tag2", "skill_tag3", "skill_tag4"}) {
        const int tag = card[column].integer();
        const std::string_view picture = IconManager::skill_tag_img(tag);
        if (picture.empty())
            continue;
        // The counter grows only for tags that have a picture, which closes the gaps: pictures for
        // skill_tag1 and skill_tag3 go to TIPS_1 and TIPS_2.
        auto& holder = page.get<Widget>(text::format("TIPS_%d", {++shown}));
        holder.setZ(1);
        auto& image = *inMiddle(holder, std::make_shared<Image>(picture));
        tips_layer::explainTagWhileHeld(image, tag, goesWithSkills, tipAbove);
    }
}

void showPicture(Image& picture, const Value& player)
{
    picture.setPicture(text::format("jrvplayer_show_ip_%d.png", {player}));
}

}
