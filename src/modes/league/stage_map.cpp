/*
 * Joins three sources into the stages of a chapter: the table of stages, the schedule of matches
 * and the server's reply. A StageMap holds the reply and answers from it; chapter() builds a
 * Chapter afresh at each call, in which the stages that were given a record are open. Claims are
 * written into the reply, where claimedChests() finds them at once.
 */
#include "modes/league/stage_map.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "foundation/data/global_data.h"
#include "foundation/scenes/scene_manager.h"

namespace league {

namespace {

constexpr int chests = 3;

const Value& stageTable(Campaign campaign)
{
    return campaign == Campaign::elite ? global_data::elite_stage : global_data::pve_jrv_data;
}

Value schedule(Campaign campaign)
{
    return campaign == Campaign::elite ? global_data::data_jingying_match_schedule()
                                       : global_data::data_match_schedule();
}

std::string_view chestList(Campaign campaign)
{
    return campaign == Campaign::elite ? "elite_chapter_award_vec" : "narmal_chapter_award_vec";
}

}

Value Stage::club() const
{
    return global_data::all_club_data[opponent()];
}

int Chapter::stars() const
{
    int sum = 0;
    for (const Stage& stage : stages)
        sum += stage.stars();
    return sum;
}

const Stage* Chapter::newest() const
{
    const auto found
        = std::find_if(stages.rbegin(), stages.rend(), [](const Stage& s) { return s.isOpen(); });
    // The pointer leads into stages, so it holds only while the vector is left alone.
    return found == stages.rend() ? nullptr : &*found;
}

const Stage* Chapter::open(int id) const
{
    const auto found = std::ranges::find(stages, id, &Stage::id);
    return found == stages.end() || !found->isOpen() ? nullptr : &*found;
}

// A chest needs as many stars more than the one before as there are stages.
int Chapter::reachedChests() const
{
    int reached = 0;
    // With 8 stages and 17 stars the first two are reached, at 8 and 16, and the result is 1 | 2 =
    // 3.
    for (int chest = 1; chest <= chests; ++chest)
        if (stars() >= chest * int(stages.size()))
            reached |= 1 << (chest - 1);
    return reached;
}

StageMap::StageMap()
    : StageMap(SceneManager::getKeepData("JRVStageMapRes"))
{
}

StageMap::StageMap(Value stageMap)
    : reply(std::move(stageMap))
{
}

Value StageMap::records(Campaign campaign) const
{
    return reply[campaign == Campaign::elite ? "elite_stage_info_vec" : "normal_stage_info_vec"];
}

Value StageMap::newest(Campaign campaign) const
{
    const Value all = records(campaign);
    // Lists count from 1, so the size is the place of the last record.
    return all.at(all.size())["stage_id"];
}

bool StageMap::holds(Campaign campaign, const Value& stage) const
{
    // Emptiness is tested before the first record is read. The id must lie between the first and
    // the newest record, and the table must know it.
    return !records(campaign).empty() && stage.number() >= records(campaign).at(1)["stage_id"].number()
        && stage.number() <= newest(campaign).number() && chapterOf(campaign, stage) > 0;
}

int StageMap::chapterOf(Campaign campaign, const Value& stage)
{
    // The column named StageID holds the number of the chapter; the row is found by the stage's
    // id.
    return stageTable(campaign)[stage]["StageID"].integer();
}

int StageMap::firstChapter(Campaign campaign)
{
    return campaign == Campaign::elite ? 2 : 1;
}

int StageMap::lastChapter(Campaign campaign) const
{
    // Without records the chapter found is 0, and the first one is given instead.
    return std::max(firstChapter(campaign), chapterOf(campaign, newest(campaign)));
}

// The server tells of the stages in the order in which they are played: its first record of a chapter belongs
// to the chapter's first stage.
Chapter StageMap::chapter(Campaign campaign, int number) const
{
    Chapter chapter;
    const Value matches = schedule(campaign);
    for (const auto& [id, row] : stageTable(campaign).fields())
        if (row["StageID"].integer() == number)
            chapter.stages.push_back({campaign, row, matches[id], {}});
    // Records are dealt out by place below, so the stages must be in the order of their ids first.
    // With 8 stages and 3 records the first three are open and the rest stay locked.
    std::ranges::sort(chapter.stages, {}, &Stage::id);

    auto stage = chapter.stages.begin();
    for (const Value& record : records(campaign))
        if (stage != chapter.stages.end() && chapterOf(campaign, record["stage_id"]) == number)
            (stage++)->record = record;
    return chapter;
}

int StageMap::claimedChests(Campaign campaign, int chapter) const
{
    return reply[chestList(campaign)].at(std::size_t(chapter)).integer();
}

void StageMap::claimChest(Campaign campaign, int chapter, int chest) const
{
    if (!reply[chestList(campaign)])
        reply.set(chestList(campaign), Value::list());
    // Adds one bit to the mask: claimed 1 and chest 2 give 1 | 4 = 5. Claiming twice changes
    // nothing.
    reply[chestList(campaign)].setAt(std::size_t(chapter), claimedChests(campaign, chapter) | 1 << chest);
}

}
