/*
 * The results of a sweep are shown as a chain of delayed steps, each of which adds a row and
 * schedules the next: title, items, the next match, and finally the end and the extras. What was
 * won and the energy spent are booked in the constructor, so the kept data don't wait for the
 * rows. The matches come from the reply kept under "SweepBattleRes", which must be there before
 * the layer is made. Two static helpers serve the time before a sweep: one limits the number by
 * energy, the other asks about missing tickets.
 */
#include "modes/sweep_layer.h"

#include <algorithm>

#include "core/log.h"
#include "core/text.h"
#include "engine/layouts/layout.h"
#include "foundation/data/global_data.h"
#include "foundation/data/thing_ids.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/price_question.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"
#include "foundation/user/roster.h"
#include "protocol/actions/user.h"
#include "tutorial/guide_manager.h"

namespace {

constexpr int mostSweeps = 10;
constexpr std::size_t places = 5; // for items, in a row
constexpr double rowGap = 5;

// Seconds until the next row comes.
constexpr double afterTitle = 0.1, afterItems = 0.3, afterLimit = 0.1, afterEnd = 0.2;
constexpr double scrollSeconds = 0.1, beforeSoul = 0.01;

Value reply()
{
    return SceneManager::getKeepData("SweepBattleRes");
}

std::shared_ptr<Widget> itemRow()
{
    // Everything is hidden at first, so a row shows just the places that showItem() fills. Places
    // count from 1.
    const auto row = layouts::get("Sweep_Battle_Conquest_Award.json");
    row->get<Widget>("Label").setVisible(false);
    for (std::size_t place = 1; place <= places; ++place)
        row->get<Widget>("Award_0/Equipment_Icon_" + std::to_string(place)).setVisible(false);
    return row;
}

Widget& showItem(const Widget& row, std::size_t place, const Value& item)
{
    auto& icon = row.get<Widget>("Award_0/Equipment_Icon_" + std::to_string(place));
    icon.setVisible(true);
    IconManager::loadItem(icon, item["item_template_id"]);
    icon.get<Widget>("Account").setText(item["item_count"].text());
    return icon;
}

}

int SweepLayer::comSweepCount(int wanted)
{
    // If a match costs 6 and the lowest energy is 45, 45 / 6 is cut to 7, so 10 wanted become 7. A
    // cost of zero sets no limit and must not be divided by.
    const double tiring = global_data::initial["BATTLE_CONSUME_HP"]["value"].number();
    return tiring > 0 ? std::min(wanted, int(Global_Config::getRoleMinEnergy() / tiring)) : wanted;
}

void SweepLayer::confirm(const std::function<int()>& sweeps, const std::function<void()>& sweep)
{
    // This is worked out at each call, because tickets or the wanted number may change while the
    // question is open. Ten sweeps with seven tickets lack three.
    const auto missing = [sweeps] { return sweeps() - kept::itemCount(thing_ids::sweepTicket); };
    if (missing() <= 0)
        return sweep();
    // The text is made by a function, so it names the number that is lacking when it is called,
    // and is empty once nothing is lacking.
    const auto question = [missing]() -> Value {
        if (missing() <= 0)
            return {};
        return Global_Config::gameText("SWEEP_CHALLENGE_TIMES", {missing()});
    };
    price_question::ask(question, sweep);
}

// `expected` is capped, so 15 asked for count as 10. It is later compared with sweeps() to find
// out whether fewer were run.
SweepLayer::SweepLayer(int asked)
    : BasicLayer("Sweep_Battle_Conquest.json")
    , settlements(reply()["settlement_info_vec"])
    , extras(reply()["extra_award_item_vec"])
    , expected(std::min(asked, mostSweeps))
    , list(get<ScrollView>("Background/Slice9_Background_Shade_One/ScrollView"))
    , closeButton(get<Widget>("Equipment_Button_Close"))
{
    Actions::currencyReq(Value::list());
    closeButton.onTap([this] { close(); });
    closeButton.setVisible(settlements.empty());
    GuideManager::offer("sweep_layer.closeBUtton", closeButton);
    // Matches count from 1, as at() does. The 0 means that none has been shown, and leads straight
    // to what comes after the last match.
    settlements.empty() ? showWhatFollows(0) : showMatch(1);
    tirePlayers();
    receiveWon();
}

// The server tells their energies only when it is asked.
void SweepLayer::tirePlayers() const
{
    // Four matches at a cost of 6 take 24 from each role. One that has only 20 ends at zero, not
    // below.
    const double spent = global_data::initial["BATTLE_CONSUME_HP"]["value"].number() * sweeps();
    for (const Value& role : kept::roles())
        role.set("energy", std::max(0.0, role["energy"].number() - spent));
}

// At once: while the rows still come, the server may tell all that the user has.
void SweepLayer::receiveWon() const
{
    // The items are rewritten from item_template_id and item_count to the res_id and res_val that
    // are handed to kept::receive().
    const Value won = Value::list();
    for (const Value& match : settlements)
        for (const Value& item : match["item_tempalte_id_vec"])
            won.push({{"res_id", item["item_template_id"]}, {"res_val", item["item_count"]}});
    kept::receive(won);
}

void SweepLayer::append(const std::shared_ptr<Widget>& row)
{
    list.add(row);
    list.lineUp(rowGap);
    // There is nothing to scroll until the rows are higher than the view.
    if (list.innerSize().height > list.size().height)
        list.scrollTo({.y = 100}, scrollSeconds);
}

// The button that closes it comes with the last row. When there is no next one, it comes at once.
void SweepLayer::follow(double seconds, const std::function<void()>& step)
{
    after(seconds, [this, step](const Tick&) {
        // Each step schedules the next, so a failed one ends the chain and showExtras() would
        // never bring the button.
        if (!errors::guard("sweep", step))
            closeButton.setVisible(true);
    });
}

void SweepLayer::showMatch(std::size_t number)
{
    const Value won = settlements.at(number);
    const auto row = layouts::get("Sweep_Battle_Conquest_Title.json");
    row->get<Widget>("Sweep_Battle_Title_01").setText(text::format("第%d场", {double(number)}));
    row->get<Widget>("Experience_Number_0").setText(text::format("%d", {won["award_user_exp"].number()}));
    row->get<Widget>("Coins_Number_0").setText(text::format("%d", {won["award_money"].number()}));
    // Without prestige its caption and number are both hidden, rather than showing a zero.
    const double prestige = won["award_prestige"].number();
    row->get<Widget>("Weiwang_Text_0").setVisible(prestige > 0);
    row->get<Widget>("Weiwang_Number_0_0").setVisible(prestige > 0);
    row->get<Widget>("Weiwang_Number_0_0").setText(text::format("%d", {prestige}));
    append(row);
    follow(afterTitle, [this, number] { showItems(number); });
}

void SweepLayer::showItems(std::size_t number)
{
    const Value items = lists::merged(settlements.at(number)["item_tempalte_id_vec"]);
    // A match without items still gets a row, with the label in place of the icons. It also keeps
    // addItemRows() from being called with an empty list, where it would append a null row.
    if (items.empty()) {
        const auto row = itemRow();
        row->get<Widget>("Label").setVisible(true);
        row->get<Widget>("Award_0").setVisible(false);
        append(row);
    } else
        addItemRows(items);
    follow(afterItems, [this, number] { showWhatFollows(number); });
}

void SweepLayer::addItemRows(const Value& items)
{
    std::shared_ptr<Widget> row;
    for (std::size_t n = 0; n < items.size(); ++n) {
        const Value item = items.at(n + 1), id = item["item_template_id"];
        // A full row is appended when the next one begins, and the last after the loop. With seven
        // items the first row goes in at n = 5, the second at the end.
        if (n % places == 0) {
            if (row)
                append(row);
            row = itemRow();
        }
        // Places restart in each row: n = 6 gives 6 % 5 + 1, the second place of the second row.
        Widget& icon = showItem(*row, n % places + 1, item);
        icon.setTag(id.integer());
        tips_layer::explainWhileHeld(icon, id);
        // insert() reports true only for an id that is new, so the same soul in a later match
        // brings no second introduction. The delay lets this method finish its rows first.
        if (IconManager::isSanguoSoul(id) && introduced.insert(id.integer()).second)
            after(beforeSoul, [this, id] { introduce(id); });
    }
    append(row);
}

// One after the other, however fast the rows come. There may be several, so a touch leads to the next.
void SweepLayer::introduce(const Value& soul)
{
    // The layer doesn't own the show, so it may be gone by now. A running one is reused, which
    // puts the generals into one sequence.
    auto show = generals.lock();
    if (!show || show->isOver()) {
        show = ShowLayer::open();
        show->letTouchesHurry();
        generals = show;
    }
    show->playGeneral(soul);
}

void SweepLayer::showWhatFollows(std::size_t number)
{
    // If three of five expected matches were run, the third is followed by the row about the limit
    // and then by the end. If all five were run, the end comes directly.
    if (number < settlements.size())
        showMatch(number + 1);
    else if (sweeps() < expected) {
        append(layouts::get("Sweep_Battle_Conquest_ArtText.json"));
        follow(afterLimit, [this] { showEnd(); });
    } else
        showEnd();
}

void SweepLayer::showEnd()
{
    const auto end = layouts::get("Sweep_Battle_Conquest_Warning.json");
    if (extras.empty()) // as on every elite stage
        end->get<Widget>("Text").setText("扫荡结束");
    append(end);
    Actions::currencyReq(Value::list());
    SceneManager::notifyUpdateUI("sweepItemBegin", "");
    follow(afterEnd, [this] { showExtras(); });
}

void SweepLayer::showExtras()
{
    const auto row = itemRow();
    // One row is all there is for the extras, so at most five are shown.
    for (std::size_t place = 1; place <= std::min(places, extras.size()); ++place)
        showItem(*row, place, extras.at(place));
    append(row);
    closeButton.setVisible(true);
}

void SweepLayer::updateUI(std::string_view event, const Value&)
{
    // In the tutorial the guide points to the close button again after the level-up popup has been
    // closed.
    if (event == "closeLevelUp" && GuideManager::isGuide())
        GuideManager::guideMainScene(closeButton);
}

void SweepLayer::close()
{
    SceneManager::removeCurLayer();
    if (GuideManager::isGuide())
        SceneManager::tranforScene(scene_mode::main);
}
