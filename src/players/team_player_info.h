// One of the user's players, and all that can be done for him: training, talents, stars, equipment, a skill.
// The pages stand beside what is always shown of him. The user opens it from the roster:
//
//     SceneManager::openLayer("TeamPlayerInfo", {{"id", player}}, answer, z);
//
// It answers "changed" when the players' cards have to be shown anew, and "closed" when the user goes back.
//
// These screens take its place, and get the same answer and the same z:
//
//     TeamPlayerUpStarLayer {id}
//     bigStar_layer {id}
//     TeamPlayerChangeEquipment {id, type}      type: of the pieces to choose from, 1 to 7
//     TeamPlayerChangeSkill {id, skill}         skill: the one that he carries, or -1
//
// When they close they open this one again with that answer, for the same player. It then shows the page that
// the user has left. PlayerGPLayer {id, item} lies over it instead, and answers with the player's
// new record when the item has evolved him.
#pragma once

#include <array>
#include <string_view>

#include "engine/button.h"
#include "engine/scroll_view.h"
#include "foundation/basic_layer.h"
#include "foundation/scene_manager.h"

class PlayerLessonPage;
class PlayerShowPage;

class TeamPlayerInfo : public BasicLayer {
public:
    enum Page { show = 1, lesson, talent, superStars };
    // The page that was open last is kept under this name, until the user closes the screen.
    static constexpr std::string_view lastPage = "TeamPlayerInfo.page";

    TeamPlayerInfo(const Value& player, SceneManager::Answer parent);

    // --- for the pages
    const Value id;
    const Value database; // his row in the table of players
    Value myinfo() const; // his record as it is kept now: a request may have brought another one

    Widget& root() const; // the whole layout
    Widget& header;       // his name and how far he is trained
    Page page() const { return shown; }
    void choosePage(Page page); // as if the user had tapped its tab

    enum class Power { shown, celebrated };
    void showPower(Power how);
    void showAttributes(); // after they have changed
    void tellRoster();     // his card has changed

private:
    void buildPages();
    void showPage(Page page);
    void wireButtons();

    void initData();
    void showEvolution();
    void lookEvolved();
    void showBadges();
    void updateData();
    void showFragments();
    void showEquipment();
    void showHints(const std::array<bool, 8>& filled);
    void showSkill();
    Value skill() const; // the one that he carries; nothing without one

    void openInstead(std::string_view screen, const Value& argument);
    void openSkill();
    void openStars();
    void openEvolution();
    void GPShow(const Value& role);
    void browse(int step);
    void close();

    const SceneManager::Answer parent;
    ScrollView& view;
    Widget& power;
    Button& evolution;
    std::array<Node*, 4> pages{};
    PlayerShowPage* attributes = nullptr;
    PlayerLessonPage* lessons = nullptr;
    Page shown = show;
    const bool canUpstar;
    std::weak_ptr<Node> floatingPower;
};
