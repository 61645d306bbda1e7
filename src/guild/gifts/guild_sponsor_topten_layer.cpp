/*
 * Fills a popup with the members ranked by what they have given. The constructor asks the server
 * for the ranking and, when that succeeds, passes the member list of the kept reply to
 * createToptenList, which sorts it and hands it to guild::showRows. After a failed request no rows
 * are made.
 */
#include "guild/gifts/guild_sponsor_topten_layer.h"

#include <string>

#include "engine/widgets/image.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "guild/guild.h"
#include "protocol/actions/guild.h"

GuildSponsorToptenLayer::GuildSponsorToptenLayer()
    : BasicLayer("JRV_Union_Sponsor.json")
{
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    if (Actions::GuildGetSponsorRankReq(guild::brief()["association_id"]))
        createToptenList(SceneManager::getKeepData("association.GetSponsorRankRes")["association_player"]);
}

void GuildSponsorToptenLayer::createToptenList(const Value& members)
{
    // Sorted here by falling total, so the order in the reply doesn't matter. Nothing cuts the
    // list at ten: each member in the reply gets a row.
    const Value ranking = mylib::sorted(members, [](const Value& a, const Value& b) {
        return a["total_sponsor_exp"].number() > b["total_sponsor_exp"].number();
    });
    // showRows fills the rows before it returns, so the lambda may count in this local by
    // reference: 1, 2, 3 in sorted order.
    int place = 0;
    guild::showRows(get<ScrollView>("ScrollView"), "JRV_Union_Sponsor_ScrollView.json", ranking,
        [&place](Widget& row, const Value& member) {
            const bool isOdd = ++place % 2 == 1;
            row.get<Image>("Data_BG").setPicture(
                isOdd ? "Progress-Double-Background-Quality-ip.png" : "Progress-Background-Quality-ip.png");
            row.get<Widget>("Data_Team_Num").setText(std::to_string(place) + ".");
            row.get<Widget>("Data_Team_Name").setText(member["name"].text());
            row.get<Widget>("Data_Team_Time").setText(member["junior_sponsor_times"].text("0"));
            row.get<Widget>("Data_Team_Zhugong").setText(member["middle_sponsor_times"].text("0"));
            row.get<Widget>("Data_Team_Gaimao").setText(member["advanced_sponsor_times"].text("0"));
            row.get<Widget>("Data_Team_Defen").setText(member["total_sponsor_exp"].text("0"));
        });
}
