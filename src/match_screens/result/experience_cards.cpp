/*
 * Each call of update() moves one card on. When no learner is at work, revealNext() uncovers the
 * next card and, if a player stands in its slot, starts a learner with his level, his experience
 * and his share of the match. The learner takes in a part of the share per frame and is dropped
 * when nothing is left, which frees the way for the next card. It counts on its own copy of the
 * figures; nothing is written back to the role.
 */
#include "match_screens/result/experience_cards.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <string>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/settings/sound_manager.h"
#include "foundation/user/kept.h"
#include "foundation/user/role.h"

namespace {

constexpr double learningTime = 0.5; // seconds, of each player
constexpr double effectScale = 0.5;  // ten cards stand side by side

double neededAt(int level)
{
    return global_data::player_exp[level]["exp"].number();
}

// The user's own level limits that of his players.
int highestLevel()
{
    // Where the table names no limit, the largest int stands for none.
    return global_data::exp[kept::userLevel()]["player_level"].integer(std::numeric_limits<int>::max());
}

}

ExperienceCards::ExperienceCards(const Node& shownOn, const MatchOutcome& played)
    : page(shownOn)
    , match(played)
{
    for (int slot = 1; slot <= MatchOutcome::slots; ++slot)
        card(slot).setVisible(false);
}

Widget& ExperienceCards::card(int slot) const
{
    return page.get<Widget>(text::format("Tactics_Update_Scrollview_%02d", {slot}));
}

void ExperienceCards::update(double seconds)
{
    // An empty slot leaves no learner behind, so it takes one frame and the next card follows in
    // the next one.
    if (!learner && revealed < MatchOutcome::slots)
        revealNext();
    if (!learner)
        return;
    // With a share of 100, a frame of 0.05 seconds brings 100 * 0.05 / 0.5 = 10. A share of 0 ends
    // the learner in the frame that started him.
    learner->learn(match.roleExperience() * seconds / learningTime);
    if (learner->toCome <= 0)
        learner.reset();
}

// An empty place in the lineup is only a frame.
void ExperienceCards::revealNext()
{
    const int slot = ++revealed, player = match.player(0, slot);
    Widget& shown = card(slot);
    shown.setVisible(true);
    for (const std::string_view part : {"Players_Avatar_Background", "Panel_Star", "EXP_Frame", "Level"})
        shown.get<Widget>(part).setVisible(player != 0);
    if (player == 0)
        return;
    showHead(shown, match, 0, slot);
    const Role role = kept::role(player);
    learner.emplace(Learner{shown, shown.get<Widget>("Level_Data"), shown.get<LoadingBar>("EXP_Data"),
        role.level(), role.level(), role.experience(), match.roleExperience()});
    learner->show();
}

void ExperienceCards::Learner::learn(double amount)
{
    const double now = std::min(amount, toCome);
    // Has to be read before rise(), so that effect and sound come with a player's first new level
    // and not again with later ones.
    const bool hasRisen = level > firstLevel;
    experience += now;
    toCome -= now;
    if (toCome <= 0)
        experience = std::round(experience); // the many small steps may miss a full level by a hair
    rise();
    show();
    if (hasRisen || level <= firstLevel)
        return;
    inMiddle(card, cFX::playerLevelUP())->setScale(effectScale);
    soundManager::playSound_levelup();
}

void ExperienceCards::Learner::rise()
{
    const int highest = highestLevel();
    // One step may bring several levels: 250 at level 3, with 100 needed there and 120 at level 4,
    // leaves 150 and then 30 at level 5. A need of 0 ends the loop.
    for (double needed = neededAt(level); needed > 0 && experience >= needed; needed = neededAt(level)) {
        if (level >= highest) {
            level = highest;
            // A player at his limit keeps a full bar, and what goes beyond it is dropped.
            experience = needed;
            return;
        }
        experience -= needed;
        if (!global_data::player_exp[level + 1])
            return;
        ++level;
    }
}

void ExperienceCards::Learner::show() const
{
    const double needed = neededAt(level);
    levelText.setText(std::to_string(level));
    bar.setPercent(needed > 0 ? experience / needed * 100 : 0);
}
