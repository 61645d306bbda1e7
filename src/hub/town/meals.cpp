#include "hub/town/meals.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "core/clock.h"
#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/global_config.h"
#include "foundation/scene_manager.h"

namespace {

constexpr std::string_view meals[]{"1501", "1502"}; // in the table `reward_task`

// Their times are told in seconds after midnight, and count in whole minutes.
double minute(const std::string& seconds)
{
    return std::floor(Value(seconds).number() / 60);
}

}

bool isMealTime(double serverTime)
{
    const clocks::Date now = clocks::date(std::int64_t(serverTime), clocks::Zone::device);
    const double seconds = now.hour * 3600 + now.minute * 60 + now.second;
    const Value tasks = SceneManager::getKeepData("RewardTaskInfoRes");
    return std::ranges::any_of(meals, [&](std::string_view meal) {
        const Value task = Global_Config::getTableCell(tasks, "task_id", meal);
        const auto window = text::split(global_data::reward_task[meal]["Receive"].text(), ",");
        return task["status"] == Value("TaskStatusDoing") && window.size() == 3
            && 60 * minute(window[1]) <= seconds && seconds <= 60 * minute(window[2]);
    });
}
