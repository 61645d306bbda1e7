/*
 * Helpers for reward rows: some read a pair such as an id and a count from a table cell, others
 * put the result into a row's widgets. A caller builds the row with create, parses its cells with
 * thing and passes the rewards to showRewards.
 */
#include "events/reward_rows.h"

#include "engine/layouts/layout.h"
#include "engine/widgets/image.h"
#include "foundation/data/table_cells.h"
#include "foundation/icons/icon_manager.h"

namespace {

void show(const Widget& row, const reward_rows::Place& place, const reward_rows::Reward* reward)
{
    auto& icon = row.get<Widget>(place.icon);
    auto& amount = row.get<Widget>(place.amount);
    // Visibility is set either way, so a row that is filled again doesn't keep an earlier reward.
    icon.setVisible(reward != nullptr);
    amount.setVisible(reward != nullptr);
    if (!reward)
        return;
    IconManager::loadItem(icon, reward->id);
    amount.setText(reward->count.text());
}

}

namespace reward_rows {

std::optional<Reward> thing(const Value& cell)
{
    const Value idAndCount = global_data::cells(cell);
    // Cells count from 1: "406014,2" gives id 406014 and count 2, and fewer than two parts give no
    // reward.
    if (idAndCount.size() < 2)
        return {};
    return Reward{idAndCount.at(1), idAndCount.at(2)};
}

std::shared_ptr<Widget> create(std::string_view layout, const Value& picture)
{
    const auto row = layouts::get(layout);
    inMiddle(row->get<Widget>("Image_Icon"), std::make_shared<Image>(picture.text(), From::file));
    return row;
}

void showRewards(const Widget& row, const Places& places, const std::vector<Reward>& rewards)
{
    show(row, places[0], rewards.empty() ? nullptr : &rewards.front());
    // With a single reward front and back are the same, so the second place is hidden instead of
    // repeating it. With three, the first and the third are seen.
    show(row, places[1], rewards.size() < 2 ? nullptr : &rewards.back());
}

void showThing(const Widget& row, const Value& id)
{
    auto& icon = row.get<Widget>("Button");
    IconManager::loadItem(icon, id);
    icon.setVisible(true);
}

std::optional<double> target(const Value& condition)
{
    const Value kindAndTarget = global_data::cells(condition);
    if (kindAndTarget.size() < 2)
        return {};
    // "2011,5" gives 5; the part before the comma isn't used.
    return kindAndTarget.at(2).number();
}

}
