#include "guild/create_page.h"

#include <string>

#include "core/text.h"
#include "engine/image.h"
#include "foundation/alert_layer.h"
#include "foundation/data/global_data.h"
#include "foundation/game_common.h"
#include "foundation/global_config.h"
#include "foundation/kept.h"
#include "foundation/mylib.h"
#include "foundation/scene_manager.h"
#include "guild/guild.h"
#include "protocol/actions.h"
#include "protocol/mode_entries.h"

namespace {

Value levels()
{
    return global_data::guild_create["guild_pre"]["value"];
}

}

CreatePage::CreatePage(Widget& ownPage)
    : page(ownPage)
    , name(guild::addInput(page.get<Widget>("Slice9_Data_Background_01"), "label", "请输入联盟的名字"))
{
    wireButtons();
    page.get<Widget>("Union_Text_05").setText("费用");
    page.get<Widget>("Slice9_Data_Background_04/Label").setText(text::number(fee()));
    showSign();
    showTerms();
}

void CreatePage::wireButtons()
{
    const auto on = [this](std::string_view button, std::function<void()> action) {
        page.get<Widget>(button).onTap(std::move(action));
    };
    on("Button_01", [this] {
        logo = guild::nextSign(guild::SignPart::logo, logo);
        showSign();
    });
    on("Button_02", [this] {
        colour = guild::nextSign(guild::SignPart::colour, colour);
        showSign();
    });
    on("Button_Left_01", [this] { changeMode(); });
    on("Button_Right_01", [this] { changeMode(); });
    on("Button_Left_02", [this] { changeLevel(-1); });
    on("Button_Right_02", [this] { changeLevel(1); });
    on("Panel_Button/Button", [this] { confirm(); });
}

void CreatePage::showSign()
{
    guild::showSign(page.get<Image>("Union_Logo"), guild::SignPart::logo, logo);
    guild::showSign(page.get<Image>("Color"), guild::SignPart::colour, colour);
}

void CreatePage::showTerms()
{
    page.get<Widget>("Slice9_Data_Background_02/Label")
        .setText(Global_Config::gameText("GUILD_APPLY_COMFIRM_" + std::to_string(mode)));
    page.get<Widget>("Union_Text_06").setVisible(mode == 1);
    page.get<Widget>("Slice9_Data_Background_03/Label").setText(minimumLevel().text());
}

void CreatePage::changeMode()
{
    mode = mode == 1 ? 2 : 1;
    showTerms();
}

void CreatePage::changeLevel(int step)
{
    const std::size_t count = levels().size();
    if (count == 0)
        return;
    level = (level - 1 + count + std::size_t(step)) % count + 1;
    showTerms();
}

Value CreatePage::minimumLevel() const
{
    return levels().at(level);
}

double CreatePage::fee() const
{
    return global_data::guild_create["guild_value"]["value"].at(1).number();
}

void CreatePage::confirm()
{
    const std::optional<std::string> chosen = guild::nameIn(name);
    if (!chosen)
        return;
    mylib::showAlert(
        Global_Config::gameText("GUILD_CREATE_PROMT", {fee(), cAlertLayer::plainText(*chosen)}), [] {},
        [this, chosen] { found(*chosen); });
}

void CreatePage::found(const std::string& chosen)
{
    if (!game_common::checkGemSufficence(fee())
        || !Actions::GuildCreateReq(chosen, logo, colour, minimumLevel().number(), mode))
        return;
    const Value reply = SceneManager::getKeepData("association.CreateAssociationRes");
    if (const Value error = reply["error_id"]; error.number() > 0)
        return mylib::showAlert("联盟创建失败。ID:" + error.text());
    kept::userInfo().set("guild_id", reply["association_id"]);
    Actions::currencyReq(Value::list());
    sceneGuild::enterGuild();
}
