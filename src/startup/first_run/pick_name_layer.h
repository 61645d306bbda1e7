// Where a new user finds a name. One is proposed; his own is cleaned of what can't stand in a name.
#pragma once

#include "engine/widgets/edit_box.h"
#include "foundation/screens/basic_layer.h"

class PickNameLayer : public BasicLayer {
public:
    PickNameLayer();
    void onEnter() override;

private:
    EditBox& createBox();
    void prepareConfirming();

    static bool isGreetingLeft();
    void showForm(bool on); // the tutorial speaks first
    void proposeName();
    void cleanName(bool tellsOfSigns);
    void confirm();

    EditBox& name;
    bool confirming = false; // the finger is on the button
};
