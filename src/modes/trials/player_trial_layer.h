// The weekly trials: an inner and an outer line of stages, which the server opens and closes. Here the user
// chooses one of them.
#pragma once

#include <memory>

#include "engine/widgets/widget.h"
#include "foundation/screens/basic_layer.h"
#include "modes/trials/trial_stages_layer.h"

class PlayerTrialLayer : public BasicLayer {
public:
    // With `goesOn` the line that was opened last is open at once.
    explicit PlayerTrialLayer(bool goesOn = false);

    bool showAnew() override;

private:
    void showLines();
    void open(std::size_t line);

    const Value visit; // the line that was opened last, and what the lines remember
    Widget& choice;
    std::weak_ptr<TrialStagesLayer> stages; // of the line that is open
};
