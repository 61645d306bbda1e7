// The tactics editor: the user drags tactics that he knows onto the two halves of a match, one for the attack
// and one for the defence.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string_view>

#include "engine/widgets/image.h"
#include "foundation/screens/controls.h"
#include "foundation/user/kept.h"
#include "lineup/lineup_editor.h"

class TeamZhanShuChoiceLayer : public LineupEditor {
public:
    // Whoever opens it has asked the server for the user's tactics.
    explicit TeamZhanShuChoiceLayer(std::function<void()> start = {},
        std::string_view teamType = kept::attackTeam, const std::shared_ptr<Node>& hidden = {});
    void onEnter() override;
    void takeOver(const Screen& before) override;

    // The screens hear of this when a part of the tutorial has ended here, for which the roster stood still.
    static constexpr std::string_view tutorialEnded = "tactics_tutorial_ended";

private:
    enum Kind : std::size_t { attack, defence };
    struct Slot {
        Image* icon;
        Widget* name;
        Node* light; // while it would take what is dragged
        int tactic = 0, saved = 0;
    };

    void findSlots();
    static void fill(Slot& slot, int tactic);
    void addPanel(Kind kind);
    void letDrag(Image& icon, int tactic, Kind kind);
    void showTab(int tab);

    std::size_t usableSlots() const;
    void showTargets(Kind kind);
    void hideTargets();
    bool drop(int tactic, Kind kind, Vec2 finger);

    Value tactics() const;
    bool save() const;
    void confirm();

    void teachTarget();
    void teachNext();
    void teachAgain();

    std::array<Slot, 4> slots{};              // attack and defence of the first half, then of the second
    std::array<Node*, 2> panels{}, lessons{}; // by kind; a lesson is the icon that the tutorial has dragged
    Tabs tabs;
};
