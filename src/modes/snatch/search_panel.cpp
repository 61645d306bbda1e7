/*
 * Finds opponents who may hold a wanted piece and starts the match against one of them. search()
 * sends the request and opens the panel; the rows come later, when updateUI() gets the answer. A
 * tap on a row goes through challenge(), which may first warn about the shield or offer a ticket.
 * Tries and bought tickets live in the kept centre data, which the ticket answers change in place,
 * so labels and prices are read from there.
 */
#include "modes/snatch/search_panel.h"

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/icons/portraits.h"
#include "foundation/popups/popups.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/game_common.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "match/court/kinds.h"
#include "modes/snatch/god_pieces.h"
#include "protocol/actions/rivals.h"
#include "protocol/actions/user.h"

namespace snatch {

namespace {

constexpr int snatchMatch = int(court::MATCH_MODE::GOD_EQUIP);
constexpr double rowGap = 5;

// The better it is, the nobler its colour. The table counts from the best one.
void showChance(TextLabel& label, const Value& rate)
{
    // A rate without a row is called low and keeps the label's own colour. Otherwise display 1
    // gives grade 7, 2 gives 5, 3 gives 3 and 4 gives 1.
    const Value row = global_data::god_reward[rate];
    label.setText(row ? row["desc"].text() : "低");
    if (row)
        IconManager::colourName(
            label, IconManager::god_equip_font_color((5 - row["display"].integer()) * 2 - 1));
}

int ticketsAllowed()
{
    return game_common::allowedToday("god_parameter");
}

}

// The panel starts hidden and is opened by search(). The shields and the tries label belong to
// others and are held by reference, so they must outlive it.
SearchPanel::SearchPanel(const Shields& ownShields, Widget& label)
    : BasicLayer("Mystical_Equipment_Goal.json")
    , shields(ownShields)
    , triesLabel(label)
    , list(get<ScrollView>("ScrollView"))
{
    setVisible(false);
    get<Widget>("Button_Close").onTap([this] { setVisible(false); });
    // Asks again for the same piece, which brings another set of opponents through the same
    // answer.
    get<Widget>("Button_Update").onTap([this] { Actions::GodEquipSearchTargetReq(wanted); });
    showTries();
}

void SearchPanel::search(int piece)
{
    // If the request isn't sent, the panel stays as it was and the wanted piece doesn't change.
    if (!Actions::GodEquipSearchTargetReq(piece))
        return;
    wanted = piece;
    IconManager::loadItem(get<Widget>("Background_Icon_Main"), piece);
    get<Widget>("Equipment_Name").setText(global_data::god_component[piece]["name"].text());
    showOnTop(*this);
}

void SearchPanel::updateUI(std::string_view event, const Value& data)
{
    if (event == "healthcenter.GodEquipSearchTargetRes") {
        showTargets(data["target_info_vec"]);
        Actions::currencyReq(Value::list());
    } else if (event == "healthcenter.GodEquipBuyTicketRes")
        takeTicket(data);
    else if (event == "healthcenter.GodEquipUseTicketRes")
        useTicket(data);
}

// The piece may have been won, though the answer was lost.
bool SearchPanel::showAnew()
{
    showTries();
    if (countOf(wanted) > 0)
        setVisible(false);
    return true;
}

void SearchPanel::showTries()
{
    // The same text stands in two places: on the label handed in by the owner and on the panel
    // itself.
    triesLabel.setText(triesText());
    get<Widget>("Text_01").setText(triesText());
}

void SearchPanel::showTargets(const Value& targets)
{
    // The answer replaces the old rows; it isn't added to them.
    list.removeChildren();
    for (const Value& target : targets)
        list.add(rowOf(target));
    list.lineUp(rowGap);
    sayWhenEmpty(list, "没有找到对手，换一批试试");
    list.jumpTo({.y = 0});
}

std::shared_ptr<Widget> SearchPanel::rowOf(const Value& target)
{
    const auto row = layouts::get("Mystical_Equipment_ScrollView.json");
    const Value user = target["user_info"];
    cUserData::showPortrait(row->get<Image>("Icon_Avatar_Background/JRV_Head_Demo"), user["head"]);
    row->get<Widget>("Text_01").setText(text::format("Lv.%d", {user["level"]}));
    row->get<Widget>("Text_02").setText(user["user_name"].text());
    row->get<Widget>("Text_05_3").setText(user["fighting_capacity"].text());
    showChance(row->get<TextLabel>("Text_04"), target["success_rate"]);
    // The row keeps its own copy of the target value, since it is tapped long after the answer has
    // been handled.
    row->get<Widget>("Button_Fight_Objective").onTap([this, target] { challenge(target); });
    return row;
}

// --- the challenge

void SearchPanel::challenge(const Value& target)
{
    // The warning is just for attacks on real players while a shield is up; robots don't call for
    // it.
    if (shields.protect() && !target["robot_flag"].truth())
        mylib::showAlert(
            "攻击玩家您的保护盾将失效， 是否继续？", [] {}, [this, target] { attack(target); });
    else if (triesLeft() <= 0)
        offerTicket();
    else
        attack(target);
}

// The server has decided the match when it answers.
void SearchPanel::attack(const Value& target)
{
    // The scene changes only if the request went out; otherwise the user stays at the list.
    if (Actions::GodEquipChallengeTargetReq(target["user_info"]["user_id"]))
        SceneManager::tranforScene(scene_mode::battle, {{"match", snatchMatch}}, {}, true);
}

// --- tickets

void SearchPanel::offerTicket()
{
    // Read anew at each call, so the terms and the limit follow a purchase made while the popup is
    // open.
    const auto bought = [] { return centre()["buy_count"].integer(); };
    // The price is that of the next ticket. With 2 bought of 5 allowed, it is the third one's
    // price, and the text reads 3/5次.
    const auto terms = [bought]() -> Value {
        return {{"price",
                    global_data::diamondBuyingCost(
                        bought() + 1, global_data::diamond_buying_god_parameter_buying)},
            {"times", text::format("%d/%d次", {ticketsAllowed() - bought(), ticketsAllowed()})}};
    };
    Global_Config::showBuyItem(
        global_data::god_parameter["god_ticket"]["value"], terms,
        [bought] {
            // The limit is checked at the moment of buying; using a ticket that he already holds
            // isn't bound by it.
            if (bought() >= ticketsAllowed())
                mylib::showAlert("神装争夺券购买次数不够");
            else
                Actions::GodEquipBuyTicketReq();
        },
        [] { Actions::GodEquipUseTicketReq(); });
}

void SearchPanel::takeTicket(const Value& reply)
{
    // The answer gives the new total of the item, so it is set and not added.
    kept::setItemCount(reply["item_id"], reply["item_num"].number());
    // Counted here as well, so that the next price and the remaining purchases are right without
    // asking for the centre again.
    centre().set("buy_count", centre()["buy_count"].integer() + 1);
    Actions::currencyReq(Value::list());
    tips_layer::createGetCodeTips(Value::list({{{"res_id", reply["item_id"]}, {"res_val", 1}}}));
}

// There were none left, so the tries that it has brought are all there are.
void SearchPanel::useTicket(const Value& reply)
{
    kept::setItemCount(reply["item_id"], reply["item_num"].number());
    // triesLeft() lifts a negative count to 0 first: with -1 kept and 5 brought, the result is 5
    // and not 4.
    centre().set("search_count", triesLeft() + reply["search_count"].integer());
    showTries();
}

}
