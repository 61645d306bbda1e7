/*
 * Leads from the form to the new guild. confirm() takes a valid name and asks whether the user
 * accepts the price; on his consent found() sends the name with the chosen terms. The reply either
 * names an error or brings the guild's id, which is stored before the guild opens.
 */
#include "guild/create_page.h"

#include <string>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/scenes/price_question.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/alert_layer.h"
#include "foundation/screens/game_common.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "guild/guild.h"
#include "protocol/actions/user.h"
#include "protocol/mode_entries.h"

namespace {

// What the form begins with: the lowest of the levels that can be asked for.
Value newGuild()
{
    return {{"need_lv", global_data::guild_create["guild_pre"]["value"].at(1)}};
}

}

CreatePage::CreatePage(Widget& page)
    : name(guild::addInput(page.get<Widget>("Slice9_Data_Background_01"), "label", "请输入联盟的名字"))
    , terms(page, newGuild())
{
    page.get<Widget>("Union_Text_05").setText("费用");
    page.get<Widget>("Slice9_Data_Background_04/Label").setText(text::number(fee()));
    page.get<Widget>("Panel_Button/Button").onTap([this] { confirm(); });
}

double CreatePage::fee() const
{
    // The label, the question and the gem check all read the price here, so they can't differ.
    return global_data::guild_create["guild_value"]["value"].at(1).number();
}

void CreatePage::confirm()
{
    const std::optional<std::string> chosen = guild::nameIn(name);
    if (!chosen)
        return;
    // Question and answer each hold a copy of the name, so what he types later doesn't change what
    // is founded.
    const auto question = [this, chosen] {
        return Global_Config::gameText("GUILD_CREATE_PROMT", {fee(), cAlertLayer::plainText(*chosen)});
    };
    price_question::ask(question, [this, chosen] { found(*chosen); });
}

void CreatePage::found(const std::string& chosen)
{
    const Value request = terms.chosen();
    request.set("name", chosen);
    // The gems are checked first, and without enough of them the request isn't sent.
    if (!game_common::checkGemSufficence(fee())
        || !SceneManager::sendMessage("association.CreateAssociationReq", request))
        return;
    const Value reply = SceneManager::getKeepData("association.CreateAssociationRes");
    // A request that went through can still be refused, which shows only in the reply. Nothing of
    // the user's data has been changed by then.
    if (const Value error = reply["error_id"]; error.number() > 0)
        return mylib::showAlert("联盟创建失败。ID:" + error.text());
    kept::userInfo().set("guild_id", reply["association_id"]);
    Actions::currencyReq(Value::list());
    sceneGuild::enterGuild();
}
