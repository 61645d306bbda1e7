/*
 * Answers which events are on by matching the server's kept list of ids with the table, afresh at
 * each call. It sends no request for that list, so the answer is as old as the last reply.
 */
#include "hub/mode_open_manager.h"

#include <string>

#include "foundation/data/global_data.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "protocol/actions/events.h"
#include "protocol/actions/user.h"

namespace ModeOpenManager {

Value activitie_mode(Kind kind)
{
    const Value open = Value::list();
    for (const Value& id : SceneManager::getKeepData("ActivityInfoRes")["activity_list"])
        if (global_data::activitie_mode[id]["type"] == Value(int(kind)))
            open.push(id.text());
    return open;
}

bool isOpen(Kind kind)
{
    return !activitie_mode(kind).empty();
}

bool isOpen(Kind kind, int id)
{
    // The list holds texts, so the number has to become one before it is looked for. Places count
    // from 1.
    return mylib::index(activitie_mode(kind), std::to_string(id)) > 0;
}

void createRollActivitie()
{
    // Both replies have to be there before the window opens.
    if (Actions::OptOpenServerInfoReq() && Actions::ServerTimeReq())
        SceneManager::openLayer("scroll_activitie_main_layer", {}, {}, heights::window);
}

void createStarActivitie()
{
    SceneManager::tranforScene(scene_mode::time_card);
}

}
