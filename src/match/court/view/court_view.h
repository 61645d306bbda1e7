// A match as players see and hear it: the arena, ten players and a ball, skills, light and sounds. The
// match's screen derives from it, and adds what stands around the court.
//
//     const auto view = std::make_shared<court::CourtView>();
//     court::Match match({.report = report, .tables = court::Tables::ofGame(), .view = view.get(),
//         .clips = court::clipsOfFigure});
//     view->show(match, {.place = {.club = 7}}); // the players come in
//     match.start();
//     match.update(seconds), view->follow(seconds); // every frame
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/sprites/sprite.h"
#include "engine/stage/stage.h"
#include "match/court/match.h"
#include "match/court/view/arena.h"
#include "match/court/view/figures.h"

namespace court {

// When things happen in the clips of his figure, so that a ball leaves the hand that is seen to throw it.
std::shared_ptr<const ClipTimings> clipsOfFigure(const Player& player);

class CourtView : public Layer, public View {
public:
    struct Look {
        Arena::Place place = {};
        bool home = true; // the user's team wears its home kit
    };
    CourtView();
    void show(const Match& match, const Look& look);
    // The same in small steps, for who loads it while something else is on the screen: the arena, and then
    // player by player, until everybody is there.
    void showArena(const Match& match, const Look& look);
    bool showNextPlayer();
    void follow(double seconds); // of real time, since the last frame
    void goThere();              // at once to where the ball is

    void playSound(Sound sound) override;
    void playSkillSound(int skillId) override;
    void step() override;
    void playHoop(int hoop, HoopClip clip) override;
    void flashLight() override;
    void showStatus(const Player& player, std::string_view text) override;
    void showPassiveSkill(const Player& player, int effect) override;
    void showDizzy(const Player& player) override;
    void showAura(const Player& player, Aura aura) override;
    void showAttribute(const Player& player, int kind, int number, bool rises) override;
    void showSkill(const Player& player, int skillId) override;
    void showJunshiSkill(int skillId, const Ended& ended) override;

protected:
    // The panels around the court make room for skills, and come back.
    virtual void hideGameUI() { }
    virtual void showGameUI() { }
    // Where on the screen somebody's skill panel is, if he has one.
    virtual std::optional<Vec2> skillPanel(const Player&) const { return std::nullopt; }

private:
    PlayerFigure* figureOf(const Player* player) const;
    void addPlayer(const Player& player);
    void begin();
    void playSkillLayer(Node& parent, const std::string& skeleton, std::string_view clip, Vec2 at, int z);
    void moveCamera();
    Vec2 roomAbove(const PlayerFigure& figure); // on the court's picture

    const Match* match = nullptr;
    bool home = true;        // as Look says
    std::size_t arrived = 0; // players, of both teams
    Node& shaken;            // the court, which trembles
    Node& pitch;             // the court's picture, around its middle
    ColourLayer& dark;
    std::unique_ptr<Arena> arena;
    std::vector<PlayerFigure*> players;
    BallFigure* ball = nullptr;
    struct Caption { // of an attribute that a skill has changed
        std::weak_ptr<Node> effect;
        Vec2 place;
    };
    std::vector<Caption> captions;
    Skeleton& flashes;
    double camera = 0, lastCamera = 0; // how far the court is moved to the right
};

}
