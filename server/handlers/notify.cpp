// Notices, reminders, and the summary of what is new.
#include "server/handlers.h"

namespace server {

namespace {

// The arena reminds every user of his defence until he has set out to look after it.
Value forgetReminder(const User& user, const Value&)
{
    user["notify"].set("change_team_flag", false);
    return {};
}

// The client asks when it has logged in. From then on banners scroll over its town.
Value showNotices(const User& user, const Value&)
{
    const Value shared = user.world["notify"];
    user.push("notify.NewNoticeNotify", {{"notice", shared["banners"]}});
    return {{"notice_list", shared["notice_list"]}};
}

const Handlers handlers{
    {"notify.GetNoticeListReq", showNotices},
    {"notify.LoginNoticeReq", [](const User& user, const Value&) { return user["notify"]; }},
    {"notify.ChangeTeamFlagReq", forgetReminder},
};

}

}
