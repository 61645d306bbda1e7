/*
 * Lays three pages over each other in one frame and lets the tabs show one at a time. The pages
 * for joining and searching both draw their guilds from the same kept reply, so a list is drawn
 * right after its request has succeeded. The scene remembers which page asked last, and that page
 * is drawn again when the scene is shown anew.
 */
#include "guild/no_guild_scene.h"

#include <string>

#include "engine/layouts/layout.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/popups/ui_property.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "guild/guild.h"
#include "guild/guild_rows.h"
#include "protocol/actions/guild.h"
#include "protocol/mode_entries.h"

namespace {

// A double holds every whole number of twelve digits exactly, while an int of 32 bits ends at
// 2147483647.
constexpr int longestNumber = 12; // digits

Value toldGuilds()
{
    return SceneManager::getKeepData("association.FindAssociationRes")["asso_brief"];
}

double ownGuild()
{
    return kept::userInfo()["guild_id"].number();
}

bool isNumber(std::string_view text)
{
    // Signs, spaces and points are refused as well as letters: "12a" fails at its third character.
    // Leading zeros pass.
    return !text.empty() && text.find_first_not_of("0123456789") == std::string_view::npos;
}

}

// The order of the members matters: addPage() needs the layer, and founding and number need their
// pages.
NoGuildScene::NoGuildScene()
    : BasicScene("sceneNoGuild")
    , layer(make<BasicLayer>("JRV_Union_PageCut_Common.json"))
    , guildJoin(addPage("JRV_Union_PageCut_Join.json"))
    , guildCreate(addPage("JRV_Union_PageCut_Creat.json"))
    , guildFind(addPage("JRV_Union_PageCut_Find.json"))
    , guildBefore(ownGuild())
    , founding(guildCreate)
    , number(guild::addInput(guildFind.get<Widget>("Slice9_Tactic_Details_Experience_Background_Area"),
          "Label", "请输入联盟的ID"))
    , tabs({&layer.get<Widget>("PageCut_Union_Join"), &layer.get<Widget>("PageCut_Union_Creat"),
               &layer.get<Widget>("PageCut_Union_Find")},
          [this](int tab) {
              // Tabs count from 1, in the order in which they are listed above.
              guildJoin.setVisible(tab == 1);
              guildCreate.setVisible(tab == 2);
              guildFind.setVisible(tab == 3);
          })
{
    cUIProperty::createUserPropertyOn(layer);
    layer.get<Widget>("Button_Close").onTap([] { SceneManager::tranforScene(scene_mode::main); });
    prepareJoining();
    prepareSearch();
    tabs.choose(1);
}

Widget& NoGuildScene::addPage(std::string_view layout)
{
    auto& frame = layer.get<Widget>("Panel_Page");
    const std::shared_ptr<Widget> page = layouts::get(layout);
    page->setAnchor({0.5, 0.5});
    page->setPosition(frame.size().width / 2, frame.size().height / 2);
    // The frame owns the page from here on, and the reference that is returned lives only as long
    // as the page stays in it.
    mylib::addFX2Widget(*page);
    frame.add(page);
    return *page;
}

void NoGuildScene::showGuilds(const Widget& page)
{
    asked = &page;
    guild::showGuilds(page.get<ScrollView>("ScrollView"), toldGuilds());
}

// Whoever has got into a guild meanwhile is led there.
bool NoGuildScene::showAnew()
{
    // Compared with the guild at the scene's start, since an old guild_id may still be there. From
    // 0 to 12 leads into the guild, but 7 that is still 7 stays here and gets its list again.
    if (ownGuild() > 0 && ownGuild() != guildBefore)
        sceneGuild::enterGuild();
    else
        showGuilds(*asked);
    return true;
}

void NoGuildScene::prepareJoining()
{
    // Drawn without a request, from the reply that was there before the scene opened. The button
    // asks for a new one.
    showGuilds(guildJoin);
    guildJoin.get<Widget>("Panel_Button/Button").onTap([this] {
        if (Actions::GuildInfoReq())
            showGuilds(guildJoin);
    });
}

void NoGuildScene::prepareSearch()
{
    number.setMaxLength(longestNumber);
    guildFind.get<Widget>("Button_01").onTap([this] { search(); });
}

void NoGuildScene::search()
{
    const std::string typed = number.text();
    if (!isNumber(typed))
        return tips_layer::createFadeTips(Global_Config::gameText("ILLEGAL_GUILD_ID"));
    // When the request fails, the list of the last search stays as it is.
    if (Actions::GuildInfoReq(Value(typed).number()))
        showGuilds(guildFind);
}
