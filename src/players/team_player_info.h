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
//     TeamPlayerChangeSkill {id}
//
// When they close they open this one again with that answer, for the same player. It then shows the page that
// the user has left. PlayerGPLayer {id, item} lies over it instead, and answers with the player's
// new record when the item has evolved him.
#pragma once

#include <array>
#include <string_view>

#include "engine/widgets/scroll_view.h"
#include "players/player_detail.h"

class PlayerLessonPage;
class PlayerShowPage;
class PlayerTalentPage;

class TeamPlayerInfo : public PlayerDetail {
public:
    enum Page { show = 1, lesson, talent, superStars };
    // The page that was open last is kept under this name, until the user closes the screen.
    static constexpr std::string_view lastPage = "TeamPlayerInfo.page";

    TeamPlayerInfo(const Value& argument, SceneManager::Answer roster);
    void takeOver(const Screen& before) override;

    // --- for the pages
    const Value& id = player;
    using PlayerScreen::cover;
    using PlayerScreen::myinfo;
    Widget& header; // his name and how far he is trained
    Page page() const { return shown; }
    void choosePage(Page page); // as if the user had tapped its tab

    enum class Power { shown, celebrated };
    void showPower(Power how);
    void showAttributes();                                     // after they have changed
    void tellRoster() { PlayerScreen::tellRoster("changed"); } // his card has

private:
    void buildPages();
    void showPage(Page page);

    void openStars();
    void GPShow(const Role& role) override;
    void showStarHint() override;
    void close() override;
    void teachTalents() override;

    ScrollView& view;
    std::array<Node*, 4> pages{};
    PlayerShowPage* attributes = nullptr;
    PlayerLessonPage* lessons = nullptr;
    PlayerTalentPage* talents = nullptr;
    Page shown = show;
    std::weak_ptr<Node> floatingPower, starGlow;
};
