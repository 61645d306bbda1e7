#include "guild/board/guild_notice_layer.h"

#include <string>

#include "foundation/scene_manager.h"
#include "foundation/tips_layer.h"
#include "guild/guild.h"
#include "guild/guild_scene.h"

namespace {

constexpr int longest = 25; // Chinese characters

}

GuildNoticeLayer::GuildNoticeLayer()
    : BasicLayer("JRV_Union_Notice.json")
    , manifesto(
          guild::addInput(get<Widget>("Slice9_Data_Background"), "label", guild::manifestoOf(guild::brief())))
{
    manifesto.setText(guild::manifestoOf(guild::brief()));
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    get<Widget>("Button_03_1").onTap([this] { save(); });
}

// When something had to go from the text, the user sees first what is left.
void GuildNoticeLayer::save()
{
    const std::string written = manifesto.text();
    if (written.empty())
        return tips_layer::createFadeTips("联盟宣言不可以为空");
    sceneNoGuild::illegalChech(manifesto, longest, "联盟宣言");
    if (manifesto.text() != written)
        return;
    if (!SceneManager::sendMessage("association.SetAssociationReq",
            {{"association_id", guild::brief()["association_id"]}, {"manifesto", written}}))
        return;
    if (const auto home = GuildScene::shown())
        home->showManifesto(written);
    removeSelf();
}
