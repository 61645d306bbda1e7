/*
 * Closes on either button, and the one with the purchase tag first opens the popup that raises the
 * cap, handing `raised` on so that the caller still hears of a purchase after this alert is gone.
 */
#include "lineup/team_gong_zi_mao_alert.h"

#include "foundation/scenes/scene_manager.h"
#include "lineup/team_add_gong_zi_mao_layer.h"

namespace {

constexpr int purchaseTag = 478; // layouts differ in which of the two buttons it is

}

TeamGongZiMaoAlert::TeamGongZiMaoAlert(const std::function<void()>& raised)
    : BasicLayer("Salary_mention.json")
{
    for (const std::string_view name : {"Button_Sure", "Button_Sure_0"}) {
        auto& button = get<Widget>(name);
        button.onTap([this, raised, buys = button.tag() == purchaseTag] {
            if (buys)
                SceneManager::openLayer<TeamAddGongZiMaoLayer>(raised);
            removeSelf();
        });
    }
}
