/*
 * Decides from the table `unlock` and the user's level whether a mode is open, and from the
 * edition alone whether a part exists at all. namesMissing takes the parts' names from the same
 * table and asks isOffered about them.
 */
#include "foundation/tips/unlocking.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/device/native.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"

namespace Global_Config {

bool isModeUnLock(int id, bool showToast, bool generalText)
{
    const Value gate = global_data::unlock[id];
    const int level = kept::userLevel();
    const double needed = gate["level"].number();
    // Exactly the needed level is enough: a user of level 10 passes a gate of 10.
    if (needed <= level)
        return true;
    if (showToast)
        tips_layer::createFadeTips(
            text::format(generalText ? "该功能模块需要%d级开启" : gate["dec"].text(), {needed}));
    return false;
}

bool isOffered(int id)
{
    using namespace unlock_ids;
    constexpr int notForReviews[]{signingIn, leagueShop, honourShop, vipTrials, weeklyTrials, contest};
    if (!cTools::isPubAdminVersion())
        return id != tacticsTraining;
    return std::ranges::find(notForReviews, id) == std::end(notForReviews);
}

bool namesMissing(std::string_view text)
{
    // An empty name has to be skipped, because find reports it in any text.
    for (const auto& [id, part] : global_data::unlock.fields())
        if (const std::string name = part["content"].text();
            !name.empty() && !isOffered(Value(id).integer()) && text.find(name) != std::string_view::npos)
            return true;
    return false;
}

}
