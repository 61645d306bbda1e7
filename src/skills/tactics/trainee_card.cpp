/*
 * Fills a player's card with his portrait, quality, power and positions, and marks whether he
 * starts or sits on the bench in the club's team. The board makes the cards through the page's
 * factory; fill() is the step that they add to PlayerCard.
 */
#include "skills/tactics/trainee_card.h"

#include <algorithm>
#include <array>
#include <string_view>

#include "core/text.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"
#include "foundation/user/power.h"
#include "lineup/team_record.h"

namespace {

struct Position {
    std::string_view code, name;
};
constexpr std::array<Position, 5> positions{
    {{"C", "中锋"}, {"PF", "大前"}, {"PG", "控卫"}, {"SF", "小前"}, {"SG", "分卫"}}};

std::string_view nameOf(const Value& position)
{
    const std::string code = position.text();
    const auto* const found = std::ranges::find(positions, code, &Position::code);
    // An unknown code, such as that of a second position he doesn't have, gives an empty label.
    // The view returned points into the constant table, not into the local text.
    return found == positions.end() ? "" : found->name;
}

}

TraineeCard::TraineeCard(Node& page)
    : PlayerCard(page, "player_node_1.json")
{
}

void TraineeCard::fill(const Role& role)
{
    const int id = role.id();
    const Value row = role.card();
    auto& ground = card->get<Widget>("Players_Avatar_Background");
    IconManager::loadPlayer(*card, id);
    IconManager::loadQualityPlayer(ground, id);
    ground.get<Widget>("Player_Power_Number").setText(text::number(role.power()));
    ground.get<Widget>("Player_Text_1").setText(nameOf(row["position"]));
    ground.get<Widget>("Player_Text_2").setText(nameOf(row["position2"]));
    // Places count from 1, and 0 means that he isn't in the team. With five starters place 5 shows
    // red and place 6 green; beyond the lineup's last place neither is shown.
    const std::size_t place = lists::placeOf(kept::teamOrFirst()["role_info_vec"], "role_template_id", id);
    ground.get<Widget>("Image_Red").setVisible(place > 0 && place <= lineup::starters);
    ground.get<Widget>("Image_Green").setVisible(place > lineup::starters && place <= lineup::places);
}
