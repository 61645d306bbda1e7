// Where a new user chooses the club that he begins with.
#pragma once

#include <memory>
#include <string_view>

#include "foundation/screens/basic_layer.h"

class ChooseTeamLayer : public BasicLayer {
public:
    ChooseTeamLayer();
    void onEnter() override;
    void updateUI(std::string_view event, const Value& data) override;

private:
    Widget& addPage(std::string_view layout);

    void createTeam(); // lets him choose
    void showCreatePlayer(int team);
    void confirm();

    Widget &badges, &club;
    int chosen = 0;
    TimerHandle reading; // of an alert, before he goes on
};
