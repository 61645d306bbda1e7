// Others who hold the piece that the user lacks. He challenges one of them for it, as long as he has tries;
// tickets bring more.
#pragma once

#include <string_view>

#include "engine/widgets/scroll_view.h"
#include "foundation/screens/basic_layer.h"
#include "modes/snatch/shields.h"

namespace snatch {

class SearchPanel : public BasicLayer {
public:
    SearchPanel(const Shields& shields, Widget& triesLabel); // the one on the screen itself

    void search(int piece); // and opens, if somebody has it
    void updateUI(std::string_view event, const Value& data) override;
    bool showAnew() override;

private:
    void showTries();
    void showTargets(const Value& targets);
    std::shared_ptr<Widget> rowOf(const Value& target);

    void challenge(const Value& target);
    void attack(const Value& target);
    void offerTicket();
    void takeTicket(const Value& reply);
    void useTicket(const Value& reply);

    const Shields& shields;
    Widget& triesLabel;
    ScrollView& list;
    int wanted = 0; // piece
};

}
