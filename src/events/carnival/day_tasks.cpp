/*
 * Adds a row to the list for each task, with its text, its reward and a button. The button's look
 * follows from the user's record of the task, and a tap on it claims the reward and brings that
 * record up to date.
 */
#include "events/carnival/day_tasks.h"

#include "engine/layouts/layout.h"
#include "events/claims.h"
#include "foundation/data/table_cells.h"
#include "foundation/scenes/scene_manager.h"
#include "protocol/actions/events.h"

namespace {

void showState(Widget& button, const Value& record)
{
    using claims::State;
    // The order matters: a closed task whose two counts are equal would otherwise read as not
    // reached. While it is open, counts of 2 and 2 leave nothing to claim, and 3 and 2 do.
    if (!record)
        claims::show(button, State::outOfReach, "已过期");
    else if (record["status"] == Value("TaskStatusClose"))
        claims::show(button, State::claimed);
    else if (record["cur_idx"].number() == record["cur_award_idx"].number())
        claims::show(button, State::outOfReach, "未达成");
    else
        claims::show(button, State::claimable);
}

void claim(Widget& button, const Value& record)
{
    if (!Actions::GetNewserverRewardReq(record["task_id"]))
        return;
    const Value reply = SceneManager::getKeepData("GetNewserverRewardRes");
    for (const std::string_view field : {"status", "cur_idx", "cur_award_idx", "value", "task_type"})
        record.set(field, reply["task_info"][field]);
    claims::show(button, claims::State::claimed); // whatever the reply says
    Carnival::welcome(reply["items"]);
}

}

void showDayTasks(ScrollView& list, const Carnival& carnival, const std::vector<Carnival::Task>& tasks)
{
    for (const auto& [id, task] : tasks) {
        const auto row = layouts::get("Scroll_Activitie_Auto_Gift_Unit.json");
        row->get<Widget>("Label_28").setText(task["details"].text());
        // Just the first thing of the task's reward is shown, with its count.
        claims::showReward(row->get<Widget>("Background_Icon_1"), global_data::cells(task["item_id"]).at(1));
        row->get<Widget>("Label_31").setText("x" + global_data::cells(task["item_num"]).at(1).text());

        const Value record = carnival.task(id);
        auto& button = row->get<Widget>("Button_Receive");
        // The record is captured by value, as the loop's own variable ends with each turn.
        button.onTap([&button, record] { claim(button, record); });
        showState(button, record);
        list.add(row);
    }
}
