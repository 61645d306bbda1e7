// Refines god equipment, a step at a time, which raises all its attributes by a share.
#pragma once

#include "engine/widgets/text_label.h"
#include "equipment/god/god_page.h"

class GodRefinePage : public GodPage {
public:
    GodRefinePage(const Value& piece, SceneManager::Answer answer);

    void showPiece(); // as it is now

private:
    void upcandata();
    void refine();
    void send(const Value& used);

    Value copies; // of the piece, which can be used up for it
    TextLabel& price;
};
