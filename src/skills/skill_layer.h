// All generals of the Three Kingdoms: whose skills the user has, how far they are, and where the others'
// souls are won. The kept skills and the campaign's stages have just been asked for.
#pragma once

#include <vector>

#include "engine/widgets/scroll_view.h"
#include "foundation/screens/basic_layer.h"
#include "skills/general_skill_panel.h"

class SkillLayer : public BasicLayer {
public:
    SkillLayer();

    void updateUI(std::string_view event, const Value& data) override;
    void takeOver(const Screen& before) override;

private:
    struct Entry {
        Value skill;
        Widget& cell;
    };
    void showList();
    void choose(const Value& skill);
    void upgrade(const Value& skill);
    static void showEntry(const Entry& entry);

    ScrollView& list;
    GeneralSkillPanel& details;
    std::vector<Entry> entries;
};
