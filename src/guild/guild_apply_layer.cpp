/*
 * Lists the applicants with a button to refuse and one to approve each. The rows are built from
 * the kept reply. After the server has agreed to a decision, the applicant is removed from that
 * reply and createApplyList builds everything again, so list and head count follow the kept data.
 */
#include "guild/guild_apply_layer.h"

#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/lists.h"
#include "guild/guild.h"
#include "protocol/actions/guild.h"

namespace {

Value applicants()
{
    return SceneManager::getKeepData("association.GetApplyListMessageRes")["association_player"];
}

bool hasHigherLevel(const Value& a, const Value& b)
{
    // A missing level counts as 1, the same as the row shows.
    return a["player_lv"].number(1) > b["player_lv"].number(1);
}

}

GuildApplyLayer::GuildApplyLayer()
    : BasicLayer("JRV_Union_Apply.json")
    , list(get<ScrollView>("ScrollView"))
{
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    createApplyList();
}

void GuildApplyLayer::createApplyList()
{
    get<Widget>("Union_Num_02").setText(guild::headCount(guild::brief()));
    guild::showRows(list, "JRV_Union_Apply_ScrollView_02.json", mylib::sorted(applicants(), hasHigherLevel),
        [this](Widget& row, const Value& applicant) {
            row.get<Widget>("Player_Name").setText(applicant["name"].text());
            row.get<Widget>("Player_Level").setText(applicant["player_lv"].text("1"));
            // Each handler holds its own applicant, since the reference passed in ends with the
            // filling of the row.
            row.get<Widget>("Button_01").onTap([this, applicant] { refuse(applicant); });
            row.get<Widget>("Button_02").onTap([this, applicant] { approve(applicant); });
        });
    sayWhenEmpty(list, "现在没有人申请加入");
}

void GuildApplyLayer::refuse(const Value& applicant)
{
    if (!Actions::GuildRefuseJoinReq(guild::brief()["association_id"], applicant["member_id"]))
        return;
    lists::remove(applicants(), "member_id", applicant["member_id"]);
    createApplyList();
}

void GuildApplyLayer::approve(const Value& applicant)
{
    const Value brief = guild::brief(), id = brief["association_id"];
    // The count is compared before anything is sent: at 30 of 30 the user gets the alert and the
    // applicant stays in the list.
    const double members = brief["cur_number"].number();
    if (members >= brief["max_number"].number())
        return mylib::showAlert(Global_Config::gameText("GUILD_FULL_MEMBER"));
    if (!Actions::GuildAgreeJoinReq(id, applicant["member_id"]))
        return;
    // The new count has to be in the kept brief before createApplyList, which writes the head
    // count from it.
    brief.set("cur_number", members + 1);
    lists::remove(applicants(), "member_id", applicant["member_id"]);
    createApplyList();
    // Sent before the other screens are told, so that they draw after the request. Its result
    // isn't looked at; they are told either way.
    Actions::GuildPlayerInfoReq(id);
    SceneManager::notifyUpdateUI(guild::changed);
}
