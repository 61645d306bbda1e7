#include "events/claims.h"

#include <algorithm>
#include <array>
#include <string>

#include "core/text.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"

namespace {

constexpr std::size_t places = 4; // for the gifts of a row

}

namespace claims {

void showReward(Widget& icon, const Value& id)
{
    icon.setVisible(bool(id));
    if (!id)
        return;
    IconManager::loadItem(icon, id);
    tips_layer::explainWhileHeld(icon, id);
}

void showGifts(const Widget& row, const Value& ids, const Value& counts, std::string_view countLabel)
{
    for (std::size_t n = 1; n <= places; ++n) {
        auto& icon = row.get<Widget>("Background_Icon_" + std::to_string(n));
        showReward(icon, ids.at(n));
        const double count = counts.at(n).number();
        auto& label = icon.get<Widget>(countLabel);
        label.setVisible(count != 1);
        label.setText("x" + (count > 10000 ? text::number(count / 10000) + "万" : text::number(count)));
    }
}

void show(Widget& button, State state, std::string_view caption)
{
    constexpr std::array<std::string_view, 3> captions{"领取", "已领取", "待领取"}; // by state
    setAvailable(button, state == State::claimable);
    button.get<Widget>("Get_Label").setText(caption.empty() ? captions[std::size_t(state)] : caption);
}

void showTold(Widget& button, const Value& told)
{
    constexpr std::array<State, 3> states{State::outOfReach, State::claimable, State::claimed};
    const State state = states[std::size_t(std::clamp(told.integer(), 0, 2))];
    show(button, state, state == State::outOfReach ? "领取" : "");
}

void showTier(Widget& button, const Value& record)
{
    showTold(button, record ? 1 + int(record["value"] == Value(1)) : 0);
}

Value rewards(const Value& ids, const Value& counts)
{
    const Value list = Value::list();
    for (std::size_t n = 1; n <= ids.size(); ++n)
        list.push({{"res_id", ids.at(n)}, {"res_val", counts.at(n)}});
    return list;
}

void receive(const Value& rewards)
{
    tips_layer::createGetCodeTips(rewards);
    kept::receive(rewards);
}

bool isTaken(const Value& bits, int gift)
{
    return (unsigned(bits.integer()) >> (gift - 1) & 1) != 0;
}

Value withTaken(const Value& bits, int gift)
{
    return unsigned(bits.integer()) | 1U << (gift - 1);
}

bool wasToday(const Value& time)
{
    return Global_Config::dayOf(time) == Global_Config::dayOf(cUserData::serverNow());
}

Value payRecords(bool areRounds)
{
    const Value records = Value::list();
    for (const Value& record : SceneManager::getKeepData("TotalPayRewardInfoRes"))
        if (!record["reward_list"].empty() == areRounds)
            records.push(record);
    return records;
}

}
