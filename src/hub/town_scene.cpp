/*
 * Builds a plain town screen from its layout: who the user is, his first items, and buttons for
 * notices, server time, signing in, a team effect and the club. What is shown comes from the kept
 * answers of the server, which sendMessage renews; when a request fails, the handler stops and the
 * screen stays as it was. Items are drawn twice, at once from what is kept and again after a fresh
 * answer.
 */
#include "hub/town_scene.h"

#include "core/text.h"
#include "engine/bars.h"
#include "engine/button.h"
#include "engine/image.h"
#include "foundation/backdrop.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/get_gift_layer.h"
#include "foundation/icon_manager.h"
#include "foundation/mylib.h"
#include "foundation/scene_manager.h"
#include "foundation/tips_layer.h"
#include "foundation/ui_property.h"
#include "foundation/user_data.h"
#include "startup/login_loading.h"

namespace {

constexpr int itemsShown = 3;
constexpr double askForItems = 0.4; // seconds; when the town has faded in
constexpr int rewardOrder = 999;    // below alerts

void showNotice()
{
    const Value notices = SceneManager::getKeepData("GetNoticeListRes");
    // Shows the first notice alone, as the list counts from 1. An empty list gets a text saying
    // there is none.
    mylib::showAlert(notices.empty() ? "暂无公告" : notices.at(1)["context"].text());
}

void showClock()
{
    // If the request fails, no time is shown at all.
    if (!SceneManager::sendMessage("server_time.ServerTimeReq"))
        return;
    const auto time = mylib::getServerTime(-cUserData::user().client_server_time_dt);
    tips_layer::createFadeTips(
        text::format("服务器时间 %02d:%02d:%02d", {time.hour, time.minute, time.second}), mylib::greenColor);
}

void celebrate()
{
    inMiddle(*stage::runningScene(), cFX::createTeamUpgrade(), {}, rewardOrder);
}

}

TownScene::TownScene()
    : BasicScene("MainScene")
{
    addBackdrop(*this, "Town-Background.png");
    // layer has no value before this line, and all that follows, showUser and showItems included,
    // goes through it.
    layer = &make<BasicLayer>("Town.json");
    cUIProperty::createUserPropertyOn(*this);

    layer->get<Button>("Button_Notice").onTap(showNotice);
    layer->get<Button>("Button_Clock").onTap(showClock);
    layer->get<Button>("Button_Sign").onTap([this] { signIn(); });
    layer->get<Button>("Button_Cheer").onTap(celebrate);
    layer->get<Button>("Button_Club").onTap([] { SceneManager::tranforScene(scene_mode::player_cover); });
    showUser();
    showItems();
    // The request waits for the fade. If it fails, the items drawn from the kept answer remain.
    after(askForItems, [this] {
        if (SceneManager::sendMessage("item.ItemInfoReq"))
            showItems();
    });
}

void TownScene::onTransitionFinish()
{
    BasicScene::onTransitionFinish();
    LoginLoading::isLoginLoading = false;
}

void TownScene::showUser()
{
    const cUserData::User& user = cUserData::user();
    const Value info = SceneManager::getKeepData("UserInfoRes")["user_info"];
    const double needed = global_data::exp[info["level"]]["exp"].number();
    layer->get<Image>("Image_Club").setPicture(cUserData::clubLogo(user.jrv_team_id, true), From::file);
    setText(layer->get<TextLabel>("Text_Name"), user.user_name);
    setText(layer->get<TextLabel>("Text_Level"), "Lv." + info["level"].text());
    // 150 points of 600 needed fill the bar to 25 percent. If the table gives no need above 0 for
    // the level, the bar stays empty instead of dividing by zero.
    layer->get<LoadingBar>("LoadingBar_Exp").setPercent(needed > 0 ? info["exp"].number() / needed * 100 : 0);
}

// The first of the user's things; holding one explains it.
void TownScene::showItems()
{
    const Value items = SceneManager::getKeepData("ItemInfoRes")["item_info_vec"];
    // Places count from 1, matching both the widgets' names and the list.
    for (int place = 1; place <= itemsShown; ++place) {
        auto& icon = layer->get<Widget>("Item_" + std::to_string(place));
        const Value id = items.at(std::size_t(place))["item_template_id"];
        // A place past the end of the list has no id and is hidden. Because this runs again after
        // the request, visibility is set both ways, so an icon that was hidden can come back.
        IconManager::setVisible(icon, bool(id));
        if (!id)
            continue;
        IconManager::loadItem(icon, id);
        tips_layer::explainWhileHeld(icon, id);
    }
}

void TownScene::signIn()
{
    // Signing comes first and the calendar second, so the calendar read below is the one from
    // after the signing. If either fails, no reward is shown.
    if (!SceneManager::sendMessage("sign.SignReq") || !SceneManager::sendMessage("sign.SignInfoReq"))
        return;
    const Value calendar = SceneManager::getKeepData("SignInfoRes");
    // Index 0 selects the first table, anything else the second. The row is then found by the
    // day's number as text: cur_idx 5 reads row "5".
    const Value& days = calendar["cfg_idx"] == Value(0) ? global_data::check_in : global_data::check_in_1;
    const Value day = days[calendar["cur_idx"].text()];
    // The gift window takes a list of items, so the day's single reward is packed into a list of
    // one.
    const Value reward{{"res_id", day["normal_id"]}, {"res_val", day["normal_num"]}};
    add(get_gift_layer::create({{"items", Value::list({reward})}}), rewardOrder);
}
