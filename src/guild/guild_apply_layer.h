// Who would like to join the guild. Officers and the president decide on each of them. Whoever opens the
// popup has asked for the applications before.
#pragma once

#include "engine/widgets/scroll_view.h"
#include "foundation/screens/basic_layer.h"

class GuildApplyLayer : public BasicLayer {
public:
    GuildApplyLayer();

private:
    void createApplyList();
    void approve(const Value& applicant);
    void refuse(const Value& applicant);

    ScrollView& list;
};
