/*
 * Fills a list of guilds and carries a tap on a row's button through to membership. The row shows
 * the button that fits the guild's mode. A tap checks the user's level and asks him to confirm,
 * and then the request goes out. The mode travels along as atOnce and settles whether he enters at
 * once or waits.
 */
#include "guild/guild_rows.h"

#include "core/text.h"
#include "foundation/screens/alert_layer.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "guild/guild.h"
#include "protocol/actions/guild.h"
#include "protocol/mode_entries.h"

namespace {

constexpr int byApproval = 1, byAnybody = 2; // values of need_confirm

void join(const Value& brief, bool atOnce)
{
    // The request stands first in the condition so that it is sent in both modes. With atOnce
    // tested first, an application would never go out.
    if (!Actions::GuildApplyReq(brief["association_id"]) || !atOnce)
        return; // on an application the guild decides
    kept::userInfo().set("guild_id", brief["association_id"]);
    sceneGuild::enterGuild();
}

void offerToJoin(const Value& brief, bool atOnce)
{
    // A missing user record is answered like too low a level. The level itself is enough: need_lv
    // 10 turns away 9 and lets 10 through.
    if (!kept::userInfo() || kept::userLevel() < brief["need_lv"].number())
        return tips_layer::createFadeTips(Global_Config::gameText("NOT_ENOUGH_LEVEL"));
    const std::string name = cAlertLayer::plainText(guild::nameOf(brief));
    mylib::showAlert(
        Global_Config::gameText("GUILD_JOIN_CONFIRM", {name}), [] {},
        [brief, atOnce] { join(brief, atOnce); });
}

void fillRow(Widget& row, const Value& brief)
{
    row.get<Widget>("Union_Name").setText(guild::nameOf(brief));
    row.get<Widget>("Union_Member_Num")
        .setText(text::format("(%02d/%02d)", {brief["cur_number"].number(), brief["max_number"].number()}));
    row.get<Widget>("Player_Level_Num").setText(brief["lv"].text("1"));
    row.get<Widget>("Player_Level_Num_0").setText(brief["need_lv"].text("0"));
    row.get<Widget>("Union_Text").setText(guild::manifestoOf(brief));
    guild::showSign(row, brief["logo_id"], brief["background_id"]);
    for (const auto& [name, mode] : {std::pair{"Button_01", byApproval}, std::pair{"Button_02", byAnybody}}) {
        auto& button = row.get<Widget>(name);
        // With need_confirm 2, Button_02 is shown and its tap passes atOnce as true. With 1 it is
        // Button_01 and false, and another value shows neither.
        button.setVisible(brief["need_confirm"].integer() == mode);
        button.onTap([brief, atOnce = mode == byAnybody] { offerToJoin(brief, atOnce); });
    }
}

}

void guild::showGuilds(ScrollView& list, const Value& briefs)
{
    showRows(list, "JRV_Union_PageCut_Join_ScrollView.json", briefs, fillRow);
    sayWhenEmpty(list, "没有找到联盟");
}
