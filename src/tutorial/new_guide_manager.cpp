/*
 * Decides what is worth announcing and keeps the queue of guides that wait. The checks first make
 * a request and then judge by the data kept from it and by the tables. open() queues a guide and
 * shows its popup; next() brings the highest id to the front, showNext() shows that one and
 * finishNext() drops it. Showing alone takes nothing out of the queue.
 */
#include "tutorial/new_guide_manager.h"

#include <algorithm>
#include <array>
#include <functional>
#include <memory>

#include "engine/stage/stage.h"
#include "foundation/data/global_data.h"
#include "foundation/data/guide_ids.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"
#include "foundation/user/role.h"
#include "protocol/actions/items.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"
#include "tutorial/guide_layer.h"

namespace NewGuideManager {

namespace {

void show(const Guide& guide, int z)
{
    stage::runningScene()->add(std::make_shared<GuidePopup>(guide.id, guide.parameter), z);
}

bool isKnown(int guide)
{
    return mylib::index(SceneManager::getKeepData("UserGuideInfoRes"), guide) != -1;
}

// True when the user holds enough of all that the lesson needs.
bool canBegin(const Value& lesson, const Value& held, const Value& itemId, double more)
{
    constexpr std::array<std::array<std::string_view, 2>, 3> needs{
        {{"item1", "num1"}, {"item2", "num2"}, {"item3", "num3"}}};
    int needed = 0, there = 0;
    // A slot whose item is 0 or less is unused. If a lesson wants 3 of item 7 and the user holds
    // 2, that counts when `itemId` is 7 and `more` is 1, since 2 + 1 reaches 3.
    for (const auto& [item, count] : needs) {
        const double wanted = lesson[item].number();
        if (wanted <= 0)
            continue;
        ++needed;
        for (const Value& entry : held) {
            const double had = entry["item_count"].number() + (wanted == itemId.number() ? more : 0);
            there += entry["item_template_id"].number() == wanted && had >= lesson[count].number();
        }
    }
    // Without the first test a lesson that names no items would pass with 0 >= 0.
    return there > 0 && there >= needed;
}

}

bool isFinish(int guide)
{
    return Actions::UserGuideInfoReq() && isKnown(guide);
}

// This isn't the opposite of isFinish(): when the request fails both are false, so !isFinish()
// can't stand in for it.
bool isNew(int guide)
{
    return Actions::UserGuideInfoReq() && !isKnown(guide);
}

bool canGuidePlayer(const Value& playerId)
{
    if (!Actions::RoleInfoReq())
        return false;
    const Role role = Global_Config::getTableCell(kept::roles(), "role_template_id", playerId);
    const Value rank = global_data::player_data[playerId]["rank_id"];
    const double needed = global_data::star_num[rank]["favor"].at(1).number();
    return role && !role.isSigned() && role.fragments() >= needed;
}

bool canTrain(const Value& itemId, double more)
{
    if (!Actions::PracticeInfoReq())
        return false;
    const Value held = SceneManager::getKeepData("item.PracticeInfoRes")["item_info_vec"];
    return std::ranges::any_of(
        global_data::lesson, [&](const Value& lesson) { return canBegin(lesson, held, itemId, more); });
}

std::vector<Guide>& newGuideId()
{
    static auto& queue = *new std::vector<Guide>;
    return queue;
}

void open(int guide, const Value& parameter)
{
    newGuideId().push_back({guide, parameter});
    // back() is the guide just added, as sorting waits for next(). Its popup is shown even when a
    // higher id is waiting.
    show(newGuideId().back(), heights::popup);
}

void offerNewCard(const Value& playerId)
{
    if (isNew(guide_ids::newCard) && canGuidePlayer(playerId))
        open(guide_ids::newCard, playerId);
}

const Guide* next()
{
    // The sort is stable, so guides with the same id keep the order in which they came. The
    // pointer returned leads into the vector and holds only until the queue changes.
    std::ranges::stable_sort(newGuideId(), std::greater(), &Guide::id);
    return newGuideId().empty() ? nullptr : &newGuideId().front();
}

void showNext(int z)
{
    if (const Guide* const guide = next())
        show(*guide, z);
}

// It is still the first: what has come since then stands behind it until somebody asks for the next one.
void finishNext()
{
    // erase() must not be given the end of an empty vector, so finishing with nothing queued does
    // nothing.
    if (!newGuideId().empty())
        newGuideId().erase(newGuideId().begin());
}

void updateGuide(int guide)
{
    Actions::UserGuideUpdateReq(guide);
}

}
