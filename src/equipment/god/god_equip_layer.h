// The window in which one piece of god equipment is strengthened, and on its second page refined.
#pragma once

#include "equipment/god/god_refine_page.h"
#include "equipment/god/god_strength_page.h"

class GodEquipLayer : public BasicLayer {
public:
    // {equip_id, tab}: 1 opens the first page, 2 the second. The answer gets the ids of the pieces that have
    // been used up, each time. None when the user has no such piece.
    static std::shared_ptr<Node> create(const Value& argument, const SceneManager::Answer& answer);

    GodEquipLayer(const Value& id, int tab, const SceneManager::Answer& answer);

    void updateUI(std::string_view event, const Value& data) override;
    bool showAnew() override;

private:
    void showPage(int tab);

    const Value id; // of the piece
    GodStrengthPage& strengthPage;
    GodRefinePage& refinePage;
};
