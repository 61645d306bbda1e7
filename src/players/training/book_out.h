// The matches in which a training material is won. A tap on one leads there.
#pragma once

#include <vector>

#include "engine/widgets/scroll_view.h"
#include "modes/league/stage_map.h"

class BookOut : public Node {
public:
    BookOut(const Value& item, double held);

    const Value item;

private:
    void showItem(double held);
    void showStages(const std::vector<league::Stage>& stages);
};
