// Draws a match with the figures, effects and sounds of the asset package. It is plain: whoever wants more of
// the court derives from it, or writes a View of his own.
//
//     const auto view = std::make_shared<court::CourtView>();
//     court::Match match({.report = report, .tables = court::Tables::ofGame(), .view = view.get()});
//     view->show(match);                     // the players come in
//     match.update(seconds), view->follow(); // every frame
#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/skeleton.h"
#include "engine/sprite.h"
#include "foundation/effects/effect.h"
#include "match/court/match.h"

namespace court {

class CourtView : public Node, public View {
public:
    struct Look {
        int floorClub = 1;      // 1 to 30
        bool userAtHome = true; // team 0 wears the home kit
    };
    CourtView();
    explicit CourtView(const Look& look);
    void show(const Match& match);
    void follow(); // after each Match::update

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
    virtual std::shared_ptr<Skeleton> createPlayerSkeleton(const Player& player) const; // dressed
    virtual void hideGameUI() { } // what lies around the court makes room for a skill
    virtual void showGameUI() { }

private:
    // Somebody or something on the court: its place on the floor, and what its height lifts.
    struct Figure {
        explicit Figure(Node& pitch);
        void place(const Actor& actor, double between);

        Node& actor;
        Node& shadow;
        Node& spr;
    };
    struct PlayerFigure : Figure {
        PlayerFigure(Node& pitch, const Player& player, const std::shared_ptr<Skeleton>& figure);
        void animate(double between);

        const Player& player;
        Skeleton& skeleton;
        EffectPtr aura;
        int clip = 0; // which of his clips it plays
        double clipTime = 0;
    };

    void addHoops();
    std::string hoopClip(int hoop, std::string_view clip) const;
    void hang(int hoop); // as it does while nobody scores
    PlayerFigure& of(const Player& player);
    void cameraFollow();
    void endShows();

    const Look look;
    const Match* match = nullptr;
    Node& shaken;
    Node& pitch;
    ColourLayer& dark;
    Skeleton& flash;
    std::array<Skeleton*, 2> hoops{};
    std::vector<std::unique_ptr<PlayerFigure>> players;
    std::unique_ptr<Figure> ball;
    double camera = 0, lastCamera = 0; // how far the court is moved to the side
    std::vector<std::shared_ptr<Node>> skillLayers;
    std::shared_ptr<Node> strategistLayer;
};

}
