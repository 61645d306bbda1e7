// All about one of the user's generals' skills: what it does, how far it is, and who carries it. Here it is
// raised with souls and gold. The screen below owns the panel, and asks the server.
#pragma once

#include <functional>
#include <string_view>

#include "engine/widgets/image.h"
#include "foundation/screens/basic_layer.h"

class GeneralSkillPanel : public BasicLayer {
public:
    struct Screen {
        std::string_view noSouls; // what the user reads then
        std::function<void(const Value&skill)> upgrade, showSources;
    };
    explicit GeneralSkillPanel(Screen screen); // hidden until a skill is shown

    void show(const Value& skill);
    void renew(); // after the skill shown has changed: a new level is celebrated
    void showSameAs(const GeneralSkillPanel& before); // what the user had chosen there
    void showCost();

private:
    void showGeneral();
    void showProgress();
    void upgrade();
    Value record() const; // of the skill, as it is kept now
    bool isHighest() const;
    Value price() const; // the row of its level; nothing at the highest one

    const Screen screen;
    Value skill;
    int level = 0; // that is shown
};
