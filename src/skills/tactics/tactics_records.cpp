/*
 * Turns the user's tactic records and the table of levels into what the tactics screens show.
 * Nothing is stored here, so a screen that asks again sees the records as they are then.
 */
#include "skills/tactics/tactics_records.h"

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/user/user_data.h"
#include "lineup/team_record.h"

namespace skills {

Value tactic(int id)
{
    return cUserData::user().user_tactics_inuse[id];
}

int tacticInTraining()
{
    int id = 0;
    // A tactic is in training as long as its record lists trainees.
    for (const Value& tactic : cUserData::user().user_tactics_inuse)
        if (!tactic["train_player_vec"].empty())
            id = tactic["id"].integer();
    return id;
}

std::size_t trainingPlace(std::size_t trainee)
{
    // With five starters trainee 0 stands at place 4 and trainee 4 at place 0. The same sum turns
    // a place back into a trainee.
    return lineup::starters - 1 - trainee;
}

bool isHighest(const Value& tactic)
{
    const Value levels = global_data::tactics_level;
    return levels[tactic["level"]] && !levels[tactic["level"].number() + 1];
}

double progress(const Value& experience, const Value& needed)
{
    // 30 of 120 gives 25. The check also keeps the division from a zero.
    return needed.number() > 0 ? experience.number() / needed.number() * 100 : 0;
}

void showExperience(Widget& label, LoadingBar& bar, const Value& tactic)
{
    if (isHighest(tactic)) {
        label.setText("MAX");
        return bar.setPercent(100);
    }
    const Value experience = tactic["tactics_exp"],
                needed = global_data::tactics_level[tactic["level"]]["exp"];
    label.setText(text::format("%d/%d", {experience.number(), needed.number()}));
    bar.setPercent(progress(experience, needed));
}

}
