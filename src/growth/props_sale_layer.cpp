/*
 * Lets the user choose how many of one item to sell and sends the sale. The amount is set only
 * through choose(), which clamps it and redraws amount and proceeds, so the buttons pass on count
 * + 1 or count - 1 unchecked. sell() closes the popup once its request has succeeded.
 */
#include "growth/props_sale_layer.h"

#include <algorithm>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/user/kept.h"
#include "protocol/actions/items.h"

PropsSaleLayer::PropsSaleLayer(const Value& item)
    : BasicLayer("Props_Sale_Prompt.json")
    , id(item)
    , owned(kept::countOf(id))
    , price(global_data::item[id]["GOLD"].number())
{
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    get<Widget>("Button_Max").onTap([this] { choose(owned); });
    get<Widget>("Button_Add").onTap([this] { choose(count + 1); });
    get<Widget>("Button_Sub").onTap([this] { choose(count - 1); });
    get<Widget>("Button_Ok").onTap([this] { sell(); });

    get<Widget>("Equipment_name").setText(IconManager::getItemName(id));
    IconManager::loadItem(get<Widget>("Icon_Skill_Background"), id);
    get<Widget>("Equipment_Level_Number").setText(text::number(owned));
    get<Widget>("Slice9_Background_Difficulty_Selection_0/Coins_Number").setText(text::number(price));
    choose(1);
    // The limit was read once, at construction, so a smaller number held now means that the
    // popup's figures are out of date.
    offers([this] { return kept::countOf(id) < owned; }, [this] { removeSelf(); });
}

void PropsSaleLayer::takeOver(const Screen& before)
{
    choose(dynamic_cast<const PropsSaleLayer&>(before).count);
}

void PropsSaleLayer::choose(double wanted)
{
    // The upper limit is applied last and wins: with 5 owned, 6 becomes 5 and 0 becomes 1, but
    // with none owned the count is 0 and sell() sends nothing.
    count = std::min(std::max(wanted, 1.0), owned);
    get<Widget>("Lorder_Cost_Text").setText(text::format("%d/%d", {count, owned}));
    get<Widget>("Slice9_Background_Difficulty_Selection/Coins_Number").setText(text::number(count * price));
}

void PropsSaleLayer::sell()
{
    if (count > 0 && Actions::SellItemReq(id, count))
        removeSelf();
}
