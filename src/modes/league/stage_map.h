// The league campaign as it stands for the user: its chapters, the stages in them, and what he has won there.
// The elite campaign lies beside the normal one, with stages of its own.
#pragma once

#include <cstddef>
#include <vector>

#include "core/value.h"

namespace league {

enum class Campaign { normal = 1, elite = 2 }; // as requests number them

inline constexpr int dailyTries = 3; // of an elite stage
inline constexpr int mostStars = 3;  // of any stage

struct Stage {
    Campaign campaign;
    Value row;    // of the table of stages
    Value match;  // who plays whom
    Value record; // what the server has told of it; nothing while it is locked

    int id() const { return match["ID"].integer(); }
    bool isOpen() const { return bool(record); }
    int stars() const { return record["star_rating"].integer(); }
    int triesLeft() const { return dailyTries - record["stage_action_count"].integer(); }
    bool isHome() const { return match["HOME"].number() == 0; }
    Value opponent() const { return match[isHome() ? "AWAY" : "HOME"]; }
    Value club() const; // the opponent's row
};

// All stages of a chapter, in the order in which they are played.
struct Chapter {
    std::vector<Stage> stages;

    int stars() const;
    int mostStars() const { return league::mostStars * int(stages.size()); }
    const Stage* newest() const; // that is open; none when all are locked
    const Stage* open(int id) const;
    int reachedChests() const; // as claimed ones are told: a bit for each of the three
};

// Reads the reply to "pve.JRVStageMapReq", the kept one unless another is given. What changes in it is
// written there, so that whoever else reads the kept reply knows it too.
class StageMap {
public:
    StageMap();
    explicit StageMap(Value reply);

    Value records(Campaign campaign) const; // of the open stages, the newest last
    Value newest(Campaign campaign) const;  // its id
    bool holds(Campaign campaign, const Value& stage) const;

    static int chapterOf(Campaign campaign, const Value& stage); // 0 for an unknown one
    static int firstChapter(Campaign campaign);
    int lastChapter(Campaign campaign) const; // that is open
    Chapter chapter(Campaign campaign, int number) const;

    int claimedChests(Campaign campaign, int chapter) const;
    void claimChest(Campaign campaign, int chapter, int chest) const; // 0 to 2

private:
    Value reply;
};

}
