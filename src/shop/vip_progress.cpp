/*
 * Works out from the user's VIP level and experience how much the next level still needs, as
 * numbers and as text.
 */
#include "shop/vip_progress.h"

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/user/kept.h"

// Level 0 has a row, too.
int highestVipLevel()
{
    return int(global_data::vip_function.size()) - 1;
}

double vipExperienceFor(int level)
{
    return global_data::vip_function[level]["diamond_quest"].number();
}

VipProgress::VipProgress()
    : level(kept::vipLevel())
{
    const double experience = kept::userInfo()["vip_exp"].number();
    // At the top, or beyond it, next stays empty and percent keeps its 100, so the bar is full.
    if (level >= highestVipLevel()) {
        text = text::number(experience) + "/MAX";
        return;
    }
    next = level + 1;
    const double needed = vipExperienceFor(*next);
    missing = needed - experience;
    // With 350 of 500 this gives 70. A level that needs nothing keeps 100 and avoids a division by
    // 0.
    if (needed > 0)
        percent = experience / needed * 100;
    text = text::number(experience) + "/" + text::number(needed);
}
