// The rules of the arena, what the user's rank brings him, and what the first three places bring.
#pragma once

#include "engine/widgets/scroll_view.h"
#include "foundation/screens/basic_layer.h"

class RuleExplainLayer : public BasicLayer {
public:
    RuleExplainLayer();

private:
    void showRank(const Widget& content, int rank);
    void addRules(const Widget& content);
    void addRewards();

    ScrollView& list;
};
