/*
 * Looks up the first position of the role's template and counts the lessons for it; the number
 * goes into a debug message.
 */
#include "attic/players/player_train_layer.h"

#include "foundation/data/global_data.h"
#include "foundation/screens/mylib.h"

PlayerTrainLayer::PlayerTrainLayer(const Value& role)
{
    const Value position = global_data::player_data[role["role_template_id"]]["pos_1"];
    int lessons = 0;
    for (const auto& [id, lesson] : global_data::lesson.fields())
        lessons += int(lesson["position"].number() == position.number());
    DEBUG_LOG("%d lessons for position %d", {lessons, position});
}
