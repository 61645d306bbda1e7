/*
 * Fills the rows with conditions and gifts, and hands the start of the trial to the caller's
 * function.
 */
#include "modes/trials/vip_trial_start_layer.h"

#include <string>
#include <utility>

#include "engine/widgets/widget.h"

VipTrialStartLayer::VipTrialStartLayer(
    std::string_view trial, std::string_view reward, const Value& rewards, std::function<void()> start)
    : BasicLayer("Game_PlayersTrial_VIP_Start.json")
{
    get<Widget>("Title_Details_Name_Background/Label").setText(trial);
    get<Widget>("Title_Gift").setText(reward);
    // The layout sets the number of rows: it goes on from `Value_01` until a name isn't found. The
    // same n, from 1, indexes both lists.
    for (std::size_t n = 1; const auto* const row = find<Widget>("Value_0" + std::to_string(n)); ++n) {
        row->get<Widget>("Condition").setText(rewards["desc"].at(n).text());
        row->get<Widget>("Gift").setText(rewards["extra"].at(n).text());
    }
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    get<Widget>("Button_Fight").onTap([this, start = std::move(start)] {
        start();
        removeSelf();
    });
}
