/*
 * Fills the page on a player's superstar level: the level itself, the bonus it gives, the stones
 * in stock and the button that leads to training. The values are read once, when the page is
 * built.
 */
#include "players/stars/super_stars_page.h"

#include <cmath>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/data/thing_ids.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/kept.h"
#include "players/stars/star_costs.h"

using thing_ids::superstarStone;

SuperStarsPage::SuperStarsPage(TeamPlayerInfo& owner, std::function<void()> train)
    : PlayerPage(owner, "New_Info_ScrollView_07.json")
{
    const int level = screen.myinfo().superstarLevel();
    layout->get<Widget>("Title/Level").setText(text::number(level));
    // The table holds a fraction, shown as a whole percentage rounded down: 0.125 becomes "12%".
    // All nine attributes share it.
    const std::string bonus
        = text::number(std::floor(global_data::legend[level]["value"].number() * 100)) + "%";
    for (int attribute = 1; attribute <= 9; ++attribute)
        layout->get<Widget>(text::format("Value_Background/Label_%d/Value", {attribute})).setText(bonus);

    auto& props = layout->get<Widget>("Props_Background");
    IconManager::loadItem(props.get<Widget>("Equipment1_bg"), superstarStone);
    props.get<Widget>("Label_2").setText(text::number(kept::itemCount(superstarStone)));
    // The lock is checked at each tap, so a module opened in the meantime works without rebuilding
    // the page.
    layout->get<Widget>("Button_Train").onTap([train = std::move(train)] {
        if (Global_Config::isModeUnLock(unlock_ids::superstars))
            train();
    });
}
