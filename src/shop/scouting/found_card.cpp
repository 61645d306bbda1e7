/*
 * Builds the card of a drawn result from one of three layouts and saves pictures of it to files
 * for the effects. cardOf picks the layout and the background by what the tables know of the id;
 * savePictures then draws the finished card, so it needs one that cardOf has made. The file names
 * hold only the number of the result, so the next draw writes over them.
 */
#include "shop/scouting/found_card.h"

#include <algorithm>
#include <array>
#include <string>
#include <string_view>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/sprites/canvas.h"
#include "engine/texts/label.h"
#include "engine/widgets/image.h"
#include "engine/widgets/panel.h"
#include "foundation/data/global_data.h"
#include "foundation/device/game_config.h"
#include "foundation/device/shader.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/icons/star_row.h"
#include "foundation/screens/controls.h"
#include "players/portrait.h"

namespace scouting {

namespace {

constexpr Size namePicture{180, 30}, bonusPicture{232, 28};
constexpr double bonusFont = 30, nameRoom = 174;

// A card has the colour that the names of such players and things have elsewhere.
std::string_view groundOf(const Value& id)
{
    static constexpr std::string_view grey = "Scout-Card-Grey-ip.png", green = "Scout-Card-Green-ip.png",
                                      blue = "Scout-Card-Blue-ip.png", violet = "Scout-Card-Violet-ip.png",
                                      orange = "Scout-Card-Orange-ip.png";
    // The two scales run in opposite directions: rank 1 is orange and rank 5 grey, while grade 1
    // is grey and grade 7 orange.
    static constexpr std::array ofRanks{orange, violet, blue, green, grey, grey, grey, orange, orange},
        ofGrades{grey, green, blue, blue, violet, violet, orange, orange, orange};
    // Ranks and grades count from 1. A number outside the table, such as 0 or 10, gives grey.
    const auto at = [](const auto& grounds, const Value& number) {
        const int place = number.integer() - 1;
        return place >= 0 && place < int(grounds.size()) ? grounds[std::size_t(place)] : grey;
    };
    // The tables are asked in this order, and the first that knows the id decides. What is neither
    // a player nor equipment is looked up as an item.
    if (const Value player = global_data::player_data[id])
        return at(ofRanks, player["rank_id"]);
    if (const Value equipment = global_data::equip[id])
        return at(ofGrades, equipment["grade"]);
    return at(ofGrades, global_data::item[id]["QUALITY"]);
}

// Used for whole players and for their fragments, so both layouts need widgets with these names.
void fillPlayer(const Widget& card, const Value& player)
{
    card.get<Widget>("Text_Player_Name").setText(player["name"].text());
    card.get<Image>("Text_Character_S")
        .setPicture(IconManager::playerQualityIcon(player["rank_id"].integer()));
    card.get<Widget>("Text_Introduce").setText(player["describe"].text());
}

// In the middle of the room for five.
void showStars(const Widget& card, int count)
{
    constexpr star_row::Names names = star_row::onCards;
    // Measured before any star moves. With stars 20 apart and 2 of 5 shown, each moves by 20 * 3 /
    // 2 = 30: from 0 and 20 to 30 and 50, around the middle of 0 to 80. Five stars stay where they
    // are. The shift is added to the present position, so a second call on the same card would
    // move them again.
    const double apart = card.get<Widget>(names[1]).position().x - card.get<Widget>(names[0]).position().x;
    star_row::show(card, count, names);
    for (const std::string_view name : names) {
        auto& star = card.get<Widget>(name);
        star.setPosition(star.position() + Vec2{apart * (int(names.size()) - count) / 2, 0});
    }
}

std::shared_ptr<Widget> playerCard(const Drawn& drawn, const Value& player)
{
    const auto card = layouts::get("Scout_Centre_Scrollview_01.json");
    auto& face = card->get<Image>("Lottery_Pellam_Corvoaway");
    portrait::showPicture(face, drawn.id);
    face.setSecondTexture(cShader::cardMask());
    face.setProgram(programs::get(cShader::playerMask));
    showStars(*card, drawn.stars);
    // Marks a player who came as fragments though the user has him already.
    card->get<Widget>("Text_Flag").setVisible(drawn.as == Shown::playerAgain);
    fillPlayer(*card, player);
    return card;
}

std::shared_ptr<Widget> fragmentCard(const Drawn& drawn, const Value& player)
{
    const auto card = layouts::get("Scout_Centre_Scrollview_04.json");
    IconManager::show(card->get<Image>("Icon_Player"), IconManager::playerPortrait(drawn.id));
    // The number of fragments; whole players have stars in its place.
    card->get<Widget>("Text_Item_Number").setText(text::number(drawn.count));
    fillPlayer(*card, player);
    return card;
}

// Also for a player whom the tables lack.
std::shared_ptr<Widget> thingCard(const Drawn& drawn)
{
    const auto card = layouts::get("Scout_Centre_Scrollview_02.json");
    writeInto(card->get<Widget>("Text_Name"),
        text::format("%s X %d", {IconManager::getItemName(drawn.id), drawn.count}), nameRoom);
    IconManager::loadItem(*card, drawn.id);
    if (drawn.stars > 0) // no fragments of him, but a whole player
        for (const std::string_view mark : {"Icon_Fragment", "Icon_ItemPatch"})
            card->get<Widget>(mark).setVisible(false);
    card->get<Widget>("Text_Introduce")
        .setText(IconManager::isEquippment(drawn.id) ? IconManager::getEquipDesc(drawn.id, 0).text
                                                     : global_data::item[drawn.id]["DESCRIBE"].text());
    return card;
}

// In the middle of a picture of this size, and smaller when it wouldn't fit.
void save(Node& node, Size size, const std::string& file)
{
    // Anchor, position and scale of the node stay changed afterwards. So the caller passes a node
    // that is placed anew later, a copy, or one that it throws away.
    node.setAnchor({0.5, 0.5});
    node.setPosition(size.width / 2, size.height / 2);
    // The smallest ratio wins, and 1 keeps small nodes from growing. A name of 240 by 30 in a
    // picture of 180 by 30 gets 0.75, in both directions.
    node.setScale(std::min({1.0, size.width / node.size().width, size.height / node.size().height}));
    Canvas canvas(int(size.width), int(size.height));
    canvas.draw(node);
    canvas.save(file);
}

}

std::shared_ptr<Widget> cardOf(const Drawn& drawn)
{
    const Value player = global_data::player_data[drawn.id];
    // The missing row is tested first, because the other two cards are filled from it. Fragments
    // of a known player get his own card, not that of a thing.
    const auto card = !player      ? thingCard(drawn)
        : drawn.as == Shown::thing ? fragmentCard(drawn, player)
                                   : playerCard(drawn, player);
    // The root of all three layouts has to be a Panel: the cast of a reference throws
    // std::bad_cast otherwise.
    dynamic_cast<Panel&>(*card).setPicture(groundOf(drawn.id));
    // CardRing::middle gives the point for the centre of a card, at half its height.
    card->setAnchor({0.5, 0.5});
    return card;
}

void savePictures(Widget& card, const Drawn& drawn, int number)
{
    // The picture is as large as the card, so the card keeps the scale of 1.
    save(card, card.size(), text::format("tmp/tmp_card_img_%d.png", {number}));
    // A copy of the name is drawn, since saving would move the label on the card itself. Fragments
    // get no picture of the name.
    if (drawn.as != Shown::thing)
        save(*card.get<Widget>("Text_Player_Name").clone(), namePicture,
            text::format("tmp/player_name_%d.png", {number}));
}

void saveBonus(const Value& bonus)
{
    const std::string words = text::format(
        "%s %d个", {IconManager::getItemName(bonus["item_template_id"]), bonus["item_count"].integer()});
    // The label lives only until its picture is saved; the effect works from the file.
    Label label(words, {.font = std::string(game_config::GAME_FONT), .size = bonusFont});
    save(label, bonusPicture, "tmp/bp_tex.png");
}

}
