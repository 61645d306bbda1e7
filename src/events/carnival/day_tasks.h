// A list of a carnival day's tasks, each of which gives something once it is done.
#pragma once

#include <vector>

#include "engine/widgets/scroll_view.h"
#include "events/carnival/carnival.h"

void showDayTasks(ScrollView& list, const Carnival& carnival, const std::vector<Carnival::Task>& tasks);
