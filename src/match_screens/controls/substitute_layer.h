// The user changes who plays: he drags a player onto the one who waits for the same position, or back. The
// match makes the exchange at its next opportunity.
#pragma once

#include <optional>
#include <vector>

#include "foundation/screens/draggable.h"
#include "match_screens/controls/pausing_layer.h"
#include "match_screens/controls/skill_panel.h"

class SubstituteLayer : public PausingLayer {
public:
    explicit SubstituteLayer(court::Match& match);
    void onEnter() override;

private:
    struct Slot { // in the order of the team's list: five who play, then five who wait
        Draggable* card;
        SkillPanel* panel; // lies on it
        Vec2 home;
    };
    void addSlot(const Widget& courtLayout, std::size_t slot);
    void placeConfirmButton();
    const court::Player& playerIn(std::size_t slot) const { return *team.team_sub_seque[slot]; }
    void refresh();

    void take(std::size_t dragged);
    void move(std::size_t dragged);
    std::optional<std::size_t> slotUnder(std::size_t dragged) const;
    void putBack();
    bool exchange(std::size_t dragged);
    void hideGlows();

    void teachDragging();
    void leave();

    court::Team& team;
    std::vector<Slot> slots;
    std::optional<std::size_t> target; // where the dragged player would go
};
