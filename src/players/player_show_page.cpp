/*
 * Fills the page about the player himself from two sources: his table row gives description,
 * positions and tags, his kept record gives level, salary, energy and attributes. The constructor
 * puts the scrolling content into the list, then starts the moving figure and writes the texts.
 * showAttributes() reads the record afresh, so it can be called again when his figures have
 * changed.
 */
#include "players/player_show_page.h"

#include <array>
#include <string>

#include "core/text.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/image.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/roster.h"
#include "players/attribute_bonus.h"
#include "players/player_moves.h"
#include "players/portrait.h"

namespace {

constexpr Vec2 figurePlace{77, 327};
constexpr Size describeArea{335, 200};

// Where the attributes stand, in the order of role_update::attributes.
struct Place {
    std::string_view box, own, bonus;
};
// The fourth box holds three attributes, the others two, which makes nine: entry 8, "dribble",
// goes to Label_08 and Label_09 of Avatar_Background_04.
constexpr std::array<Place, 9> places{{
    {"Avatar_Background_01", "Label_02", "Label_03"},
    {"Avatar_Background_01", "Label_05", "Label_06"},
    {"Avatar_Background_02", "Label_02", "Label_03"},
    {"Avatar_Background_02", "Label_05", "Label_06"},
    {"Avatar_Background_03", "Label_02", "Label_03"},
    {"Avatar_Background_03", "Label_05", "Label_06"},
    {"Avatar_Background_04", "Label_02", "Label_03"},
    {"Avatar_Background_04", "Label_05", "Label_06"},
    {"Avatar_Background_04", "Label_08", "Label_09"},
}};

}

PlayerShowPage::PlayerShowPage(TeamPlayerInfo& owner)
    : PlayerPage(owner, "New_Info_ScrollView_01.json")
{
    auto& list = layout->get<ScrollView>("ScrollView");
    const auto content = layouts::get("New_Info_ScrollView_Scroll.json");
    content->setAnchor({0, 0});
    content->setPosition({});
    // The width stays that of the view; only the height follows the content.
    list.setInnerSize({list.size().width, content->size().height});
    list.add(content);
    list.jumpTo({.y = 0});

    showPlayerSkeletonAnimation(screen.id.integer(), *layout, figurePlace);
    showPlayer();
    showEnergy();
    portrait::showTags(*layout, screen.database);
    showAttributes();
}

void PlayerShowPage::showPlayer()
{
    const Value row = screen.database;
    const Role role = screen.myinfo();
    auto& description = layout->get<TextLabel>("Label_Info");
    description.setBox(describeArea);
    description.setText(row["describe"].text());

    const bool playsTwo = !row["position2"].text().empty();
    auto& panel = layout->get<Widget>("player_info_panel");
    panel.get<Widget>("Player_Level_Text_1").setText(text::number(role.level()));
    panel.get<Widget>("Player_Text_02").setText(Global_Config::positionName(row["position"]));
    // Written even for a player without a second position; setVisible() hides it then, slash
    // included.
    panel.get<Widget>("Player_Text_03").setText("/" + Global_Config::positionName(row["position2"]));
    panel.get<Widget>("Player_Text_03").setVisible(playsTwo);
    panel.get<Widget>("Player_Salary_Number").setText(text::number(role.salary()));
}

void PlayerShowPage::showEnergy()
{
    const double energy = screen.myinfo().energy(), full = Global_Config::player_total_tili();
    auto& panel = layout->get<Widget>("Player_Information");
    panel.get<Widget>("Player_Information_Physical_Strength_Number")
        .setText(text::format("%d/%d", {energy, full}));
    // With 30 of 120 the bar stands at 25 percent. A full value of zero gives an empty bar instead
    // of a division by zero.
    panel.get<LoadingBar>("Slice9_Advanced_Background/Slice9_Stamina_Advanced")
        .setPercent(full > 0 ? energy * 100 / full : 0);
}

void PlayerShowPage::showAttributes()
{
    const Value role = screen.myinfo();
    const players::Bonuses bonuses = players::bonusesOf(role);
    // One index runs through places, role_update::attributes and the bonuses, so a change of order
    // in one has to be made in all three. For n = 2, "disturb", the figures go to Label_02 and
    // Label_03 of Avatar_Background_02.
    for (std::size_t n = 0; n < places.size(); ++n) {
        const auto& box = layout->get<Widget>("Panel_Info_Detail/" + std::string(places[n].box));
        box.get<Widget>(places[n].own).setText(text::number(role[role_update::attributes[n]].number()));
        box.get<Widget>(places[n].bonus).setText(text::number(bonuses[n]));
    }
}
