/*
 * Lets the user edit the current manifesto and hands it to save() if it isn't empty and the check
 * has left it unchanged.
 */
#include "guild/board/guild_notice_layer.h"

#include <string>

#include "foundation/tips/tips_layer.h"
#include "guild/guild.h"

namespace {

constexpr int longest = 25; // Chinese characters

}

GuildNoticeLayer::GuildNoticeLayer()
    : GuildEditor("JRV_Union_Notice.json")
    , manifesto(
          guild::addInput(get<Widget>("Slice9_Data_Background"), "label", guild::manifestoOf(guild::brief())))
{
    // addInput() got the manifesto as its hint; here it becomes the text itself, which he can
    // edit.
    manifesto.setText(guild::manifestoOf(guild::brief()));
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    get<Widget>("Button_03_1").onTap([this] { confirm(); });
}

// When something had to go from the text, the user sees first what is left.
void GuildNoticeLayer::confirm()
{
    // The check works on the input itself, so the comparison needs this earlier copy.
    const std::string written = manifesto.text();
    if (written.empty())
        return tips_layer::createFadeTips("联盟宣言不可以为空");
    sceneNoGuild::illegalChech(manifesto, longest, "联盟宣言");
    if (manifesto.text() != written)
        return;
    save({{"manifesto", written}});
}
