// What a player can wear in one place: the user puts a piece on him, takes it off, or makes it better. It
// takes the place of the player's own screen (players/team_player_info.h).
#pragma once

#include <list>

#include "engine/widgets/scroll_view.h"
#include "equipment/strength_panel.h"
#include "equipment/team_player_change_equipment_node.h"
#include "players/player_screen.h"

class TeamPlayerChangeEquipment : public PlayerScreen {
public:
    TeamPlayerChangeEquipment(const Value& slot, const SceneManager::Answer& roster);

    void onEnter() override;
    void takeOver(const Screen& before) override;

private:
    Value wornPiece() const; // its id; nothing while he wears none of these
    void showHeader();
    void setData();
    bool isListed(const Value& piece) const;
    void addEntry(const Value& id);
    void updateList();

    bool isGrownUpFor(const Value& id) const;
    void putOn(const Value& id);
    void takeOff(const Value& id);
    void showWearer(const Value& id, const Value& wearer);

    void improve(const Value& id);
    void showStrength(const Value& id);
    void strengthen();

    const int type;   // of the pieces, 1 to 7
    const Value card; // his row in the table of players
    Value worn;       // by him when the screen was opened
    ScrollView& list;
    StrengthPanel& strengthPanel;
    std::list<TeamPlayerChangeEquipmentNode> entries; // in the order in which they are shown
    Value strengthened;                               // the piece that the panel is about
};
