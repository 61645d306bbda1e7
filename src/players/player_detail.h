// What the screens of one of the user's players have in common: who he is, his titles, his next star, what he
// wears and carries, and the ways from there to the other players and to the screens that change him.
#pragma once

#include <array>
#include <memory>
#include <string_view>

#include "engine/widgets/button.h"
#include "players/player_screen.h"

class PlayerDetail : public PlayerScreen {
public:
    const Value database; // his row in the table of players

    Widget& root() const; // the whole layout
    void onEnter() override;

protected:
    // What differs from one to the other.
    struct Form {
        std::string_view name, layout;  // the name is the one that it is opened by
        std::string_view power;         // its figure
        std::string_view ground, light; // what changes behind a player who has evolved
        std::string_view firstTitle, secondTitle;
        bool offersAll; // equipment that is free, for whatever position
    };
    PlayerDetail(const Form& form, const Value& argument, SceneManager::Answer roster);

    virtual void close(); // back to the roster
    virtual void GPShow(const Role& role);
    virtual void showStarHint() = 0; // whether he can gain a star
    virtual void teachTalents() = 0; // the tutorial has come to them

    void writePower();
    void showFragments();

private:
    void wireButtons();
    void showTitles();
    void showEvolution();
    void lookEvolved();
    void showEquipment();
    void showHints(const std::array<bool, 8>& filled);
    void showSkill();

    void openSkill();
    void openEvolution();
    void browse(int step);

    const Form form;
    Button& evolution;
};
