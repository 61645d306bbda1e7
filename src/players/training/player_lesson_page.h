// Training. The four lessons of the player's tier and the breakthrough to the next one stand beside him on
// every page; this page shows what the chosen lesson brings and what it takes.
#pragma once

#include <array>

#include "engine/widgets/image.h"
#include "foundation/effects/effect.h"
#include "players/player_page.h"
#include "players/training/book_out.h"
#include "players/training/lessons.h"

class PlayerLessonPage : public PlayerPage {
public:
    explicit PlayerLessonPage(TeamPlayerInfo& screen);

    void showMarker(bool on);                      // around the chosen lesson, while this page is open
    void takeOver(const PlayerLessonPage& before); // what the user had chosen there

private:
    struct Spot { // of a lesson, beside the player
        Widget& button;
        Image& icon;
        std::shared_ptr<Image> undone; // lies over the icon
        EffectPtr canTake;             // there is all that it needs
    };

    Value lessonRow(int part) const;
    const Spot& spotOf(int part) const;

    void showTier(); // the present one, from its first lesson on
    void showSpot(int part);
    void showProgress();
    void choose(int part);
    void showLesson();
    void showAttributes(const Value& row);
    void showMaterials(const Value& row);
    void showDone(bool done);

    void openSources(const lessons::Material& material);
    void closeSources();
    void train();
    void showTraining(const Value& row);
    void celebrate(const Widget& lesson);
    void breakThrough();
    void showBreakthrough(const Value& before, const Value& row);
    void askAnew();

    Widget& trench;
    Button& breakthroughButton;
    std::vector<Spot> spots;
    lessons::Tier tier;
    int chosen = 1; // part
    EffectPtr xuanzhongFx, xunlianupFx;
    std::weak_ptr<BookOut> bookout; // where a material is found
    bool breaking = false;          // through: the next tier is about to be shown
};
