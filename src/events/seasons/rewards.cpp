/*
 * Fills the icons of reward rows, either with a currency's own picture or with things and their
 * counts.
 */
#include "events/seasons/rewards.h"

#include <string>

#include "engine/widgets/image.h"
#include "events/claims.h"
#include "foundation/tips/tips_layer.h"

namespace seasons {

void showCurrency(Widget& icon, int currency, std::string_view picture)
{
    // The size is set explicitly before the picture changes, so that the icon keeps the measure of
    // the layout.
    auto& image = icon.get<Image>("Icon_Image");
    image.setSize(image.size()); // the picture is larger than those of things
    image.setPicture(picture);
    for (const std::string_view part : {"Icon_Quality_White", "Icon_Add_Background"})
        icon.get<Widget>(part).setVisible(false);
    tips_layer::explainWhileHeld(icon, currency);
}

void showRewards(const Widget& row, const Value& rewards)
{
    constexpr std::size_t places = 4;
    // Goes through all four places however many rewards there are; places and list both count from
    // 1.
    for (std::size_t n = 1; n <= places; ++n) {
        auto& icon = row.get<Widget>("Background_Icon_" + std::to_string(n));
        claims::showReward(icon, rewards.at(n)["res_id"]);
        icon.get<Widget>("num").setText("x" + rewards.at(n)["res_val"].text());
    }
}

}
