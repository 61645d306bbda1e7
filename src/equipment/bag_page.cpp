/*
 * Fills a grid with the kept equipment of one tab and lets the user strengthen, exchange or sell
 * it. The methods share `listed`, the pieces in the cells, `selectedIndex`, a place in that list
 * counted from 1, and `marked`, the ids for the sale. Strengthening, selling and enlarging the bag
 * only send a request here; the answer comes in through updateUI, which has the page drawn again
 * from what is kept. Then fitGrid must run before showList, and showList before showInfo, since
 * each relies on what the one before has set.
 */
#include "equipment/bag_page.h"

#include <algorithm>
#include <array>
#include <string>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "equipment/attributes.h"
#include "foundation/data/global_data.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/price_question.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "protocol/actions/items.h"
#include "protocol/actions/user.h"
#include "tutorial/guide_manager.h"

using equipment::placeOf;
using GuideManager::mode;

namespace {

// Compared with the number of cells, which is more than the number of places when there are more
// ordinary pieces than those.
constexpr int largestBag = 300;
constexpr int strengthPage = 1, refiningPage = 2; // of the window for god equipment

constexpr std::string_view isStrongest = "已强化到最高等级";

// Buttons that mark all listed pieces of some grades.
struct Band {
    std::string_view button;
    int lowest, highest;
};
// The ranges don't overlap, so a grade belongs to one button at most. Blue takes in both 3 and 4,
// purple 5 and 6.
constexpr std::array<Band, 4> bands{{
    {"Button_Grey_Quality", 1, 1},
    {"Button_Green_Quality", 2, 2},
    {"Button_Blue_Quality", 3, 4},
    {"Button_Purple_Quality", 5, 6},
}};

// Read anew from the kept answer at each call, so that fitGrid notices when the number has
// changed.
int places()
{
    return SceneManager::getKeepData("EquipInfoRes")["max_equip_count"].integer();
}

bool isGod(const Value& piece)
{
    return IconManager::isGodMysical(equipment::rowOf(piece));
}

}

// The cells must exist before anything is listed. setMode comes last because it shows and hides
// the buttons by way of showButtons, which at this point finds an empty list and no chosen piece.
// The pieces themselves appear only with showPieces.
BagPage::BagPage(const std::function<void(EquipTab)>& onTab, const std::function<void(int)>& onFilter)
    : BasicLayer("Equipment.json")
    , boxes(*this, onTab, onFilter)
    , info(get<Node>("ImageView_rightbg"))
    , salePanel(inMiddle(get<Node>("ImageView_rightbg"), layouts::get("Equipment_Sold_3.json")))
    , grid(get<ScrollView>("ScrollView_Equip"), [this](int cell) { choose(cell); })
    , strengthPanel(make<StrengthPanel>())
{
    fitGrid();
    get<Widget>("Button_back").onTap([] { SceneManager::tranforScene(scene_mode::main); });
    get<Widget>("Button_upgrade").onTap([this] { openStrength(); });
    get<Widget>("Button_Change").onTap([this] { changeEquip(); });
    get<Widget>("Button_upgrade_01").onTap([this] { openGodEquipment(strengthPage); });
    get<Widget>("Button_upgrade_02").onTap([this] { openGodEquipment(refiningPage); });
    get<Widget>("Button_sell").onTap([this] { startSelling(); });
    get<Widget>("Button_upgrade_ok").onTap([this] { sellMarked(); });
    // Leaving the sale goes through showPieces, since the list has to take in the worn pieces
    // again that were left out. The first piece is chosen then.
    get<Widget>("Button_show").onTap([this] {
        setMode(ShowMode::show);
        showPieces(curTab, filterIndex);
    });
    get<Widget>("Button_addpackage").onTap([this] { offerPlaces(); });
    for (const Band& band : bands)
        salePanel->get<Widget>(band.button).onTap([this, band] { markGrades(band.lowest, band.highest); });
    strengthPanel.strengthBtn.onTap([this] { strengthen(); });
    strengthPanel.closeButton.onTap([this] {
        strengthPanel.setVisible(false);
        showInfo(selectedIndex);
    });

    GuideManager::offer("equip_layer.checkButton", boxes.filterBox(2));
    GuideManager::offer("equip_layer.strengthButton", get<Widget>("Button_upgrade"));
    setMode(ShowMode::show);
}

// --- the list and the chosen piece

// Those of the chosen tab.
std::vector<Value> BagPage::pieces() const
{
    // A piece is on one side or the other: the god tab has the god equipment, any other tab all
    // the rest, before the type filter is applied.
    std::vector<Value> found;
    for (const Value& piece : kept::equipment())
        if (isGod(piece) == (curTab == EquipTab::god))
            found.push_back(piece);
    return found;
}

// It has a cell for each place, and one for each ordinary piece.
void BagPage::fitGrid()
{
    const Value all = kept::equipment();
    // With 60 places and 63 ordinary pieces there are 63 cells, with 40 pieces there are 60. God
    // equipment doesn't add to them.
    const int cells = std::max(places(), int(std::count_if(all.begin(), all.end(), std::not_fn(isGod))));
    // New cells are empty, so whoever calls this has to call showList afterwards. They are made
    // only when the number differs, which spares the effects that are running in the old ones.
    if (cells != grid.size())
        grid.resetList(cells);
}

// The tab and the filter are set first because showList reads them. It would keep the former
// choice, so showInfo(1) comes after it and takes the first piece, or none when the list is empty.
void BagPage::showPieces(EquipTab tab, int filter)
{
    curTab = tab;
    filterIndex = filter;
    showList();
    showInfo(1);
    showBag();
    grid.scrollToTop();
}

bool BagPage::isListed(const Value& piece) const
{
    // Leaving worn pieces out of the list keeps them from being marked, by a tap as well as by a
    // grade button.
    if (showMode == ShowMode::sell && equipment::isWorn(piece))
        return false;
    // The filter counts one higher than the types: filterIndex 3 lets through type_id 2. God
    // equipment is listed whatever the filter.
    return curTab == EquipTab::god || filterIndex == allTypes
        || equipment::rowOf(piece)["type_id"].integer() == filterIndex - 1;
}

void BagPage::showList()
{
    // The old list is needed to find out where the choice goes, so it is held until the new one is
    // complete.
    const Value before = listed;
    listed = Value::list();
    for (const Value& piece : pieces())
        if (isListed(piece) && int(listed.size()) < grid.size())
            listed.push(piece);
    selectedIndex = placeAfter(before);

    using Mark = BagCell::Mark;
    // Goes through all cells, not just the filled ones, so that those behind a list that has
    // become shorter are emptied.
    for (int cell = 1; cell <= grid.size(); ++cell) {
        const Value piece = listed.at(std::size_t(cell));
        if (!piece) {
            grid.at(cell).clear();
            continue;
        }
        grid.at(cell).showEquipment(piece);
        grid.at(cell).setMark(showMode == ShowMode::show ? Mark::none
                : isMarked(piece)                        ? Mark::on
                                                         : Mark::off);
        grid.at(cell).setChosen(cell == selectedIndex);
    }
    showTotals();
}

// The chosen piece stays chosen. When it has left the list, the next one behind it follows, or else the last.
int BagPage::placeAfter(const Value& listedBefore) const
{
    if (selectedIndex == 0)
        return 0;
    // From A, B, C, D with B chosen, let B and C be sold: places 2 and 3 of the old list aren't
    // found, D is, and its new place 2 is returned. If D went too, it would be 1, for A. An empty
    // list gives 0. Going by ids finds a piece even when the order has changed.
    for (auto cell = std::size_t(selectedIndex); cell <= listedBefore.size(); ++cell)
        if (const std::size_t place = placeOf(listed, listedBefore.at(cell)["equip_id"]))
            return int(place);
    return int(listed.size());
}

void BagPage::showInfo(int cell)
{
    // A number behind the end means no choice, which is also how showInfo(1) copes with an empty
    // list.
    selectedIndex = cell <= int(listed.size()) ? cell : 0;
    // This overrides the cell that was asked for, so a tap on another piece doesn't change the
    // choice during the tutorial as long as a worn one is listed.
    if (GuideManager::isGuide()) // which is about the piece that somebody wears
        for (std::size_t place = 1; place <= listed.size(); ++place)
            if (equipment::isWorn(listed.at(place)))
                selectedIndex = int(place);
    for (int each = 1; each <= int(listed.size()); ++each)
        grid.at(each).setChosen(each == selectedIndex);
    if (const Value piece = selected())
        info.show(piece);
    else
        info.clear();
    showButtons();
}

// What is strengthened stays on its panel, at its new level and price.
void BagPage::showAgain()
{
    // Remembered before the list is renewed, because the same selectedIndex may then stand for
    // another piece.
    const Value before = selected()["equip_id"];
    fitGrid();
    showBag();
    showList();
    showInfo(selectedIndex);
    if (!strengthPanel.visible())
        return;
    // When the choice has moved on to a neighbour, the panel closes instead of offering to
    // strengthen a piece that the user didn't pick.
    if (selected()["equip_id"] == before)
        showStrength();
    else
        strengthPanel.setVisible(false);
}

void BagPage::showButtons()
{
    const bool selling = showMode == ShowMode::sell, god = curTab == EquipTab::god;
    get<Widget>("Text_Empty").setVisible(!selling && listed.empty());
    const Value piece = selected();
    const bool exchangeable = piece && equipment::isExchangeable(piece);
    // While selling, only the last two are shown. Otherwise the chosen piece decides between
    // strengthening, exchange and the two pages for god equipment, and the sale is offered as soon
    // as something is listed.
    const std::pair<std::string_view, bool> buttons[]{
        {"Button_upgrade", !selling && piece && !god && !exchangeable},
        {"Button_Change", !selling && !god && exchangeable},
        {"Button_upgrade_01", !selling && piece && god},
        {"Button_upgrade_02", !selling && piece && god},
        {"Button_sell", !selling && !listed.empty()},
        {"Button_upgrade_ok", selling},
        {"Button_show", selling},
    };
    for (const auto& [name, shown] : buttons)
        get<Widget>(name).setVisible(shown);
}

void BagPage::showBag()
{
    get<Widget>("Button_addpackage").setVisible(curTab != EquipTab::god);
    get<Widget>("Label_55").setText(text::format("%d/%d", {kept::equipment().size(), grid.size()}));
}

void BagPage::choose(int cell)
{
    const Value piece = listed.at(std::size_t(cell));
    if (!piece)
        return;
    showInfo(cell);
    if (showMode == ShowMode::sell) {
        stage::ignoreDoubleClick();
        // A second tap takes the mark away: erase returns 0 only when the id wasn't there, and
        // then it is added. The list is drawn again for the tick and the totals.
        if (std::erase(marked, piece["equip_id"]) == 0)
            marked.push_back(piece["equip_id"]);
        showList();
    }
}

void BagPage::guideToStrength()
{
    if (!GuideManager::isGuide())
        return;
    const Widget& button = get<Widget>("Button_upgrade"); // some pieces are exchanged instead
    // Strengthening uses up a second piece, so the button is pointed at only when at least two are
    // listed. Otherwise the script goes on, if it has come to that step.
    if (listed.size() >= 2 && button.visible())
        GuideManager::guideMainScene(button);
    else if (GuideManager::isGuide(mode::strength_finish))
        GuideManager::guideScript();
}

// --- strengthening and exchange

void BagPage::openStrength()
{
    const Value piece = selected();
    if (!piece || equipment::isExchangeable(piece))
        return;
    // Equipment at its highest level doesn't get the panel but a message, and the tutorial goes on
    // if it was waiting at this step.
    if (piece["level"].integer() < equipment::highestLevel(equipment::rowOf(piece)))
        return showStrength();
    if (GuideManager::isGuide(mode::strength_finish))
        GuideManager::guideScript();
    mylib::showAlert(isStrongest);
}

void BagPage::showStrength()
{
    const Value piece = selected();
    // The material is looked for each time, as the piece used last is gone after a strengthening.
    strengthPanel.showStrength(piece, equipment::materialFor(piece));
    if (GuideManager::isSection(mode::strength_begin))
        GuideManager::guideMainScene(strengthPanel.strengthBtn);
}

void BagPage::strengthen()
{
    if (GuideManager::isGuide(mode::strength_finish))
        GuideManager::guideScript();
    const Value piece = selected();
    // Checked here again, since the panel stays open after a strengthening and that may have
    // brought the piece to its highest level.
    if (piece["level"].integer() >= equipment::highestLevel(equipment::rowOf(piece)))
        mylib::showAlert(isStrongest);
    else
        Actions::UpgradeEquipReq(piece["equip_id"], 0);
}

void BagPage::openGodEquipment(int page)
{
    const Value piece = selected();
    // Only refining can be locked; the strength page opens for any chosen piece.
    if (!piece || (page == refiningPage && !Global_Config::isModeUnLock(unlock_ids::refining)))
        return;
    // The window opens only when the request for the equipment has succeeded.
    if (Actions::EquipInfoReq())
        SceneManager::openLayer("god_equip_layer", {{"equip_id", piece["equip_id"]}, {"tab", page}}, {},
            heights::belowCurrencies); // its pages cost gold
}

void BagPage::changeEquip()
{
    const Value piece = selected();
    if (!piece || !equipment::isExchangeable(piece))
        return;
    SceneManager::openLayer(
        "equip_change_layer", {{"equip_id", piece["equip_id"]}}, [this](const Value&) { showAgain(); });
}

// --- selling

void BagPage::setMode(ShowMode wanted)
{
    // Must be set before showButtons, which reads it. The list isn't drawn here, so the callers do
    // that next; until then it still has the pieces and marks of the former mode.
    showMode = wanted;
    const bool selling = wanted == ShowMode::sell;
    info.setOpen(!selling);
    salePanel->setVisible(selling);
    get<Widget>("ImageView_1754").setVisible(selling);
    get<Widget>("Equipment_ArtText_Title").setVisible(!selling);
    showButtons();
}

bool BagPage::isMarked(const Value& piece) const
{
    return std::ranges::find(marked, piece["equip_id"]) != marked.end();
}

// The marks of god equipment stay.
void BagPage::startSelling()
{
    // Marks of ordinary pieces from an earlier sale are dropped, so that they aren't sold by an
    // oversight.
    std::erase_if(marked, [](const Value& id) { return !isGod(kept::equipment(id)); });
    setMode(ShowMode::sell);
    showList();
}

void BagPage::markGrades(int lowest, int highest)
{
    // Only adds marks, and only to what is listed: a second tap on the button changes nothing, and
    // pieces hidden by the filter are left alone.
    for (const Value& piece : listed) {
        const int grade = equipment::rowOf(piece)["grade"].integer();
        if (grade >= lowest && grade <= highest && !isMarked(piece))
            marked.push_back(piece["equip_id"]);
    }
    showList();
}

// Also of pieces that the filter hides.
void BagPage::showTotals()
{
    int count = 0;
    double price = 0;
    for (const Value& piece : pieces())
        if (isMarked(piece)) {
            ++count;
            price += equipment::sellingPrice(piece);
        }
    salePanel->get<Widget>("Equipment_Number").setText(std::to_string(count));
    salePanel->get<Widget>("Label_2197").setText(text::format("%d", {price}));
}

void BagPage::sellMarked()
{
    if (!Global_Config::isModeUnLock(unlock_ids::sellingEquipment))
        return;
    const Value sold = Value::list();
    // Going through the pieces rather than the marks leaves out ids of the other tab and of pieces
    // already sold, which may still be in `marked`. It is the same choice that showTotals has
    // counted.
    for (const Value& piece : pieces())
        if (isMarked(piece))
            sold.push(piece["equip_id"]);
    Actions::SellEquipReq(sold);
}

void BagPage::offerPlaces()
{
    if (grid.size() >= largestBag)
        return mylib::showAlert("无法扩充");
    const auto question = [] {
        const auto setting = [](std::string_view name) { return global_data::initial[name]["value"]; };
        return Global_Config::gameText("PURCHASE_BAG_TIMES",
            {setting("UNLOCK_EQUIP_BAG_BASE_CONSUME"), setting("ONCE_UNLOCK_EQUIP_BAG_SLOTS")});
    };
    price_question::ask(question, [] { Actions::UnlockEquipBagReq(0); });
}

// --- what the server has changed

void BagPage::updateUI(std::string_view event, const Value&)
{
    // The money may have changed while the panel is open, so it is drawn again with the same
    // piece.
    if (event == "currencyChanged" && strengthPanel.visible())
        strengthPanel.showStrength(selected(), equipment::materialFor(selected()));
    // The effect is started before the page is drawn again, as that may close the panel.
    if (event == "UpgradeEquipRes") {
        strengthPanel.showStrengthEffect();
        afterPayment();
    } else if (event == "SellEquipRes" || event == "equip.UnlockEquipBagRes")
        afterPayment();
    else if (event == "equip.StrengthenGoldEquipRes" || event == "equip.RefineGoldEquipRes"
        || event == "equip.ComposeEquipPieceRes" || event == "updateItem")
        showAgain();
}

void BagPage::afterPayment()
{
    Actions::currencyReq(Value::list());
    showAgain();
}
