/*
 * Lets the user contact a sponsor once a day until two contacts are made, which brings the gold.
 * The number of contacts and the time of the last come from the server, on opening and again after
 * each contact; the text, the button and the news are all derived from these two.
 */
#include "events/activity/sponsor_page.h"

#include "events/activity/activitie_main_layer.h"
#include "events/claims.h"
#include "foundation/effects/effects.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/tips/tips_layer.h"
#include "protocol/actions/events.h"
#include "protocol/actions/user.h"

SponsorPage::SponsorPage(ActivitieMainLayer& shownIn)
    : ActivityPage(shownIn, "Activitie_Zanzhu.json")
{
    get<Widget>("Button").onTap([this] { contact(); });
    if (Actions::ActivityInfoReq()) {
        const Value told = SceneManager::getKeepData("ActivityInfoRes");
        contacts = told["click_sponsor_times"].integer();
        last = told["click_time"];
        showState();
    } else
        setAvailable(get<Widget>("Button"), false);
}

// The first contact is open at once, the second only when the first wasn't today, and after two
// there is nothing left.
bool SponsorPage::hasNews() const
{
    return contacts == Value(0) || (contacts == Value(1) && !claims::wasToday(last));
}

void SponsorPage::showState()
{
    const std::string_view second = hasNews()
        ? "已经为你的球队准备了100000金币，今天记得联络我"
        : "已经为你的球队准备了100000金币，明天记得联络我,到时可总共领取200000金币";
    get<Widget>("Text").setText(contacts == Value(0)
            ? "嗨，如果你的球队需要赞助请联络我，作为赞助商我很忙的，你一天只能联系我一次"
            : contacts == Value(1) ? second
                                   : "恭喜获得200000金币，想要金币，记得多联络我哦");
    setAvailable(get<Widget>("Button"), hasNews());
}

void SponsorPage::contact()
{
    if (!Actions::ContactSponsorReq())
        return;
    window.celebrate(cFX::createGetSponsor());
    const Value reply = SceneManager::getKeepData("ContactSponsorRes");
    contacts = reply["times"];
    last = reply["click_time"];
    // The gold comes with the second contact, so the first neither announces it nor asks for the
    // new balance.
    if (contacts == Value(2)) {
        tips_layer::createFadeTips("金币＋200000", {0, 255, 0});
        Actions::currencyReq(Value::list());
    }
    // Both this and showState follow the storing of the reply, because hasNews judges by the new
    // count and time.
    window.markNews();
    showState();
}
