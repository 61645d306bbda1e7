// Which of the timed events are on. The server says which ones run, the table `activitie_mode` of what kind
// they are. Whoever finds one over tells the town, which takes its button away:
//
//     SceneManager::notifyUpdateUI("activityEnded", 10003);
#pragma once

#include "core/value.h"

namespace ModeOpenManager {

enum class Kind { normal = 1, xmas = 2, newYear = 3, roll = 5, star = 6 };

Value activitie_mode(Kind kind); // a list of their ids, as texts
bool isOpen(Kind kind);          // any of that kind
bool isOpen(Kind kind, int id);

void createRollActivitie(); // opens the carnival of the new server
void createStarActivitie(); // and the limited draw of star cards

}
