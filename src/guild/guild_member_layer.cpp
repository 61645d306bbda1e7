/*
 * Shows the members in three tabs that differ in one figure, and a popup for each member to change
 * his role or remove him. Choosing a tab runs createMemberList, which keeps the ranked records in
 * shown and builds the rows; a tap on a row opens detailOf. Its buttons lead to changeRole or
 * remove. Both ask the server first, then change the kept records, redraw and notify the other
 * screens.
 */
#include "guild/guild_member_layer.h"

#include <array>
#include <functional>
#include <string>

#include "core/clock.h"
#include "core/text.h"
#include "engine/widgets/text_label.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/lists.h"
#include "foundation/user/user_data.h"
#include "guild/guild.h"
#include "protocol/actions/guild.h"

namespace {

using namespace guildMemberLayer;

constexpr double overlap = 20;                   // of the rows, in points
constexpr double day = 86'400, month = 30 * day; // seconds

// Today or yesterday with the time in the server's zone, then days.
std::string lastOnline(const Value& member)
{
    const double time = member["last_online_time"].number();
    // Measured against the server's time, so a wrong clock on the device doesn't matter. A time of
    // 0 lies far more than 30 days back and gives the first text.
    const double ago = cUserData::serverNow() - time;
    if (ago > month)
        return "大于一个月";
    if (ago >= day)
        return text::format("%d 天前", {ago / day});
    // Less than 24 hours ago is either today or the day before. At 09:00, a member last seen at
    // 22:15 was there 10 hours and 45 minutes ago, yet on another date, so he gets yesterday's
    // word.
    const clocks::Date date = clocks::date(std::int64_t(time), clocks::Zone::server);
    return text::format("%s%02d:%02d",
        {mylib::isSameDay(time, cUserData::serverNow()) ? "今日" : "昨日", date.hour, date.minute});
}

std::string challenges(const Value& member)
{
    return member["change_times"].text("0");
}

std::string contribution(const Value& member)
{
    return member["active_contibute"].text("0");
}

// What sets one tab apart: its heading, the unit and the function that reads the figure from a
// record. A new figure needs an entry here and a button in the constructor, at the same place in
// both.
struct Tab {
    std::string_view caption, unit;
    std::string (*value)(const Value& member);
};
constexpr std::array<Tab, 3> contents{{
    {"最后上线时间", "", lastOnline},
    {"最近7日挑战", "次", challenges},
    {"最近7日贡献", "活跃", contribution},
}};

void fillRow(Widget& row, const Value& member, const Tab& tab)
{
    row.get<Widget>("Union_Text_01").setText(tab.caption);
    row.get<Widget>("Union_Text_02").setText(tab.unit);
    row.get<Widget>("Union_Member_Num").setText(tab.value(member));
    guild::showMemberName(row.get<TextLabel>("Union_Name"), member);
    row.get<Widget>("Union_Level").setText(text::format("Lv.%d", {member["player_lv"].number()}));
}

}

GuildMemberLayer::GuildMemberLayer()
    : BasicLayer("JRV_Union_PageCut_Member.json")
    , list(get<ScrollView>("ScrollView"))
    , tabs({&get<Widget>("PageCut_Union_Join"), &get<Widget>("PageCut_Union_Creat"),
               &get<Widget>("PageCut_Union_Find")},
          [this](int tab) { createMemberList(tab); })
{
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    // The first list is made through the tab's callback. Tabs count from 1, so this is the one
    // with the last time online.
    tabs.choose(1);
}

void GuildMemberLayer::createMemberList(int tab)
{
    get<Widget>("Union_Num_02").setText(guild::headCount(guild::brief()));
    // Kept as a member because showRoles later goes through rows and records side by side; the
    // rows must be built from this same order.
    shown = guild::ranked();
    guild::showRows(
        list, "JRV_Union_PageCut_Member_ScrollView_01.json", shown,
        [this, tab](Widget& row, const Value& member) {
            fillRow(row, member, contents.at(std::size_t(tab - 1)));
            // The row keeps the id and not the record, so detailOf looks the member up when tapped
            // and finds nothing if he has gone since.
            row.onTap([this, id = member["member_id"]] {
                SceneManager::openLayer([this, id] { return detailOf(id); }, z());
            });
        },
        -overlap);
    showRoles();
}

// Writes just the role names, so a change of role needs no new rows. The rows keep their places
// until createMemberList sorts them again.
void GuildMemberLayer::showRoles()
{
    std::size_t place = 0;
    for (const auto& row : list.children())
        row->get<Widget>("Player_Level_01").setText(guild::roleName(shown.at(++place)));
}

// None when he has left.
std::shared_ptr<Node> GuildMemberLayer::detailOf(const Value& id)
{
    const Value member = Global_Config::getTableCell(guild::members(), "member_id", id);
    if (!member)
        return nullptr;
    auto detail = std::make_shared<BasicLayer>("JRV_Union_Member_Manage_Detail.json");
    const int role = member["position"].integer(), ownRole = guild::self()["position"].integer();
    // Wires a button so that the popup closes before the action runs, and makes it available when
    // the member isn't the president and the user's role is high enough. The president therefore
    // can't demote or remove himself here.
    const auto offer = [&](std::string_view button, int neededRole, std::function<void()> action) {
        auto& widget = detail->get<Widget>(button);
        widget.onTap([&shown = *detail, action = std::move(action)] {
            shown.removeSelf();
            action();
        });
        setAvailable(widget, role <= ROLE_OFFICER && ownRole >= neededRole);
    };
    // The popup is captured by reference. A shared pointer in the handler of its own button would
    // keep the popup alive for good.
    detail->get<Widget>("Button_Close").onTap([&shown = *detail] { shown.removeSelf(); });
    detail->get<Widget>("Label_Name").setText(member["name"].text());
    detail->get<Widget>("Label_Level").setText(text::format("Lv.%d", {member["player_lv"].number()}));
    detail->get<Widget>("Button_01/Label").setText(role == ROLE_OFFICER ? "降为会员" : "升为官员");
    // The same button works both ways: an officer becomes a member, anybody else on offer an
    // officer.
    offer("Button_01", ROLE_PRESIDENT,
        [this, member, role] { changeRole(member, role == ROLE_OFFICER ? ROLE_MEMBER : ROLE_OFFICER); });
    offer("Button_02", ROLE_PRESIDENT, [this, member] { changeRole(member, ROLE_PRESIDENT); });
    // Removing takes a role above the member's own. An officer (2) can remove a member (1), who
    // needs 2, but not another officer, who needs 3.
    offer("Button_02_0", role + 1, [this, member] { remove(member); });
    return detail;
}

// There is one president: who makes somebody else president becomes a member.
void GuildMemberLayer::changeRole(const Value& member, int role)
{
    // Two conditions: the request has to succeed and the reply's result has to be 1. Otherwise the
    // records stay as they are.
    if (!Actions::GuildSetAssociationPerReq(guild::brief()["association_id"], role, member["member_id"])
        || SceneManager::getKeepData("association.SetAssociationPerRes")["result"].number() != 1)
        return;
    if (role == ROLE_PRESIDENT)
        guild::self().set("position", ROLE_MEMBER);
    // The record is shared with the kept list, so guild::self and the other screens see the new
    // role as well.
    member.set("position", role);
    showRoles();
    SceneManager::notifyUpdateUI(guild::changed);
}

void GuildMemberLayer::remove(const Value& member)
{
    if (!Actions::GuildDeletePlayerReq(member["member_id"]))
        return;
    const Value brief = guild::brief();
    // The kept list and the count are both corrected before the redraw, which reads rows from the
    // one and the head count from the other. The chosen tab stays.
    lists::remove(guild::members(), "member_id", member["member_id"]);
    brief.set("cur_number", brief["cur_number"].number() - 1);
    createMemberList(tabs.chosen());
    SceneManager::notifyUpdateUI(guild::changed);
}
