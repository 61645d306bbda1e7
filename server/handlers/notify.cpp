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

const Handlers handlers{
    {"notify.GetNoticeListReq", [](const User& user, const Value&) { return user.world["notify"]; }},
    {"notify.LoginNoticeReq", [](const User& user, const Value&) { return user["notify"]; }},
    {"notify.ChangeTeamFlagReq", forgetReminder},
};

}

}
