/*
 * Tells how much energy a lineup lacks and which drinks make that up, and lets the players drink
 * when the user agrees. The constructor works everything out once, and the confirming button
 * remembers whether the drinks suffice; it closes the popup either way. drink() asks the server
 * first, then fills up the kept records, and calls `refreshed` last.
 */
#include "lineup/team_one_key_add_power.h"

#include <utility>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/data/sports_drinks.h"
#include "foundation/settings/sound_manager.h"
#include "foundation/user/roster.h"
#include "lineup/team_record.h"
#include "protocol/actions/items.h"
#include "protocol/actions/team.h"

namespace {

// These parts make sense only when there are enough drinks, so showShortage() hides them together.
// The last three hold the amounts.
constexpr std::string_view drinkParts[]{"Drink_1", "Drink_2", "Drink_3", "Consume_Text_05", "Consume_Text_06",
    "Consume_Text_07", "Consume_Text_08", "Consume_Text_03", "Consume_Text_04"};
constexpr Colour shortageColour{255, 40, 40};

}

TeamOneKeyAddPower::TeamOneKeyAddPower(std::string_view type, std::function<void()> onRefreshed)
    : BasicLayer("Quick_Drink.json")
    , teamType(type)
    , refreshed(std::move(onRefreshed))
{
    const double missing = lineup::missingEnergy(lineup::lineUp(teamType));
    // This is empty when the drinks he has can't cover what is missing; then the shortage text
    // takes the place of the amounts.
    const auto drinks = sports_drinks::needed(missing, global_data::item, kept::itemCount);
    const auto show
        = [this](std::string_view label, double number) { get<Widget>(label).setText(text::number(number)); };
    show("Consume_Text_02", missing);
    if (drinks) {
        const auto [small, middle, large] = *drinks;
        show("Consume_Text_08", small);
        show("Consume_Text_03", middle);
        show("Consume_Text_04", large);
    } else
        showShortage();
    get<Widget>("Consume_Button/Button_Close").onTap([this] { removeSelf(); });
    get<Widget>("Consume_Button/Button_Blue_Normal_Define").onTap([this, enough = drinks.has_value()] {
        if (enough)
            drink();
        removeSelf();
    });
}

void TeamOneKeyAddPower::showShortage()
{
    for (const std::string_view part : drinkParts)
        get<Widget>(part).setVisible(false);
    auto& text = get<TextLabel>("Consume_Number");
    text.setText("当前体力药水不足（无法补充）");
    text.setColour(shortageColour);
}

// The reply doesn't tell of the players, so their kept records are changed here.
void TeamOneKeyAddPower::drink()
{
    // If either request fails, the kept energy stays as it was and `refreshed` isn't called.
    if (!Actions::IncTeamEnergyReq(teamType) || !Actions::ItemInfoReq())
        return;
    soundManager::playSound_drink();
    // Players in training are passed over, just as missingEnergy() leaves them out of the figure
    // shown.
    for (const Value& player : lineup::lineUp(teamType))
        if (player && !Global_Config::isTraining(player))
            player.set("energy", Global_Config::player_total_tili());
    refreshed();
}
