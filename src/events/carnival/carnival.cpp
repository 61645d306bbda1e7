/*
 * Turns the server's reply about the carnival into records that can be looked up by day and by
 * task, and joins them with the table of tasks. The records remain those of the kept reply, so a
 * claim written into one is seen by the next check for news.
 */
#include "events/carnival/carnival.h"

#include <algorithm>

#include "foundation/data/global_data.h"
#include "foundation/data/table_cells.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/tips/tips_layer.h"
#include "protocol/actions/user.h"

Carnival::Carnival()
    : info(SceneManager::getKeepData("OptOpenServerInfoRes"))
    , reached(std::min(days, int(info["data_list"].size())))
{
    // These blanks are laid down first and replaced below where the server has sent a record. In a
    // blank one the gifts count as unclaimed.
    for (int day = 1; day <= reached; ++day)
        dayRecords.set(day, Value::record()); // for one that the server has left out
    for (const Value& record : info["data_list"])
        dayRecords.set(record["day_index"].number(), record);
    for (const Value& record : info["day_task_info"])
        taskRecords.set(record["task_id"].number(), record);
}

Value Carnival::day(int number) const
{
    return dayRecords[number];
}

Value Carnival::task(const Value& id) const
{
    return taskRecords[id];
}

bool Carnival::hasNews(int number) const
{
    const Value record = day(number);
    // Any of the three still at 0 is enough for news, before the tasks are looked at.
    for (const std::string_view claimed : {"daily_gift", "pay_info", "sale_item_state"})
        if (record[claimed].number() == 0)
            return true;
    for (const auto& [id, row] : global_data::newserver_operations.fields())
        if (const Value known = task(id);
            row["day"].integer() == number && known && known["status"] != Value("TaskStatusClose"))
            return true;
    return false;
}

std::vector<Carnival::Task> Carnival::tasks(int day, int kind)
{
    std::vector<Task> found;
    for (const auto& [id, row] : global_data::inOrder(global_data::newserver_operations))
        if (row["day"].integer() == day && row["class"].integer() == kind)
            found.push_back({id, row});
    return found;
}

void Carnival::welcome(const Value& rewards)
{
    tips_layer::createGetCodeTips(rewards);
    Actions::currencyReq(Value::list({Actions::CURRENCY_ID::player_energy}));
}
