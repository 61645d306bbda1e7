#include "equipment/bag_page.h"

#include <algorithm>
#include <array>
#include <string>

#include "core/text.h"
#include "engine/layout.h"
#include "equipment/attributes.h"
#include "foundation/data/global_data.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/game_texts.h"
#include "foundation/icon_manager.h"
#include "foundation/kept.h"
#include "foundation/lists.h"
#include "foundation/mylib.h"
#include "foundation/scene_manager.h"
#include "foundation/unlocking.h"
#include "protocol/actions/items.h"
#include "protocol/actions/user.h"
#include "tutorial/guide_manager.h"

using equipment::placeOf;
using GuideManager::mode;

namespace {

constexpr int largestBag = 300;
constexpr int strengthPage = 1, refiningPage = 2; // of the window for god equipment

constexpr std::string_view isStrongest = "已强化到最高等级";

// Buttons that mark all listed pieces of some grades.
struct Band {
    std::string_view button;
    int lowest, highest;
};
constexpr std::array<Band, 4> bands{{
    {"Button_Grey_Quality", 1, 1},
    {"Button_Green_Quality", 2, 2},
    {"Button_Blue_Quality", 3, 4},
    {"Button_Purple_Quality", 5, 6},
}};

void update(const Value& list, const Value& piece)
{
    if (const std::size_t place = placeOf(list, piece["equip_id"]))
        for (const auto& [field, value] : piece.fields())
            list.at(place).set(field, value);
}

}

BagPage::BagPage(const std::function<void(EquipTab)>& onTab, const std::function<void(int)>& onFilter)
    : BasicLayer("Equipment.json")
    , boxes(*this, onTab, onFilter)
    , info(get<Node>("ImageView_rightbg"))
    , salePanel(inMiddle(get<Node>("ImageView_rightbg"), layouts::get("Equipment_Sold_3.json")))
    , grid(get<ScrollView>("ScrollView_Equip"), [this](int cell) { choose(cell); })
    , strengthPanel(make<StrengthPanel>())
{
    readBag();
    grid.resetList(bagCapacity);

    get<Widget>("Button_back").onTap([] { SceneManager::tranforScene(scene_mode::main); });
    get<Widget>("Button_upgrade").onTap([this] { openStrength(); });
    get<Widget>("Button_Change").onTap([this] { changeEquip(); });
    get<Widget>("Button_upgrade_01").onTap([this] { openGodEquipment(strengthPage); });
    get<Widget>("Button_upgrade_02").onTap([this] { openGodEquipment(refiningPage); });
    get<Widget>("Button_sell").onTap([this] { startSelling(); });
    get<Widget>("Button_upgrade_ok").onTap([this] { sellMarked(); });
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

// The lists hold the kept records themselves, so that what changes in one shows in the other.
void BagPage::readBag()
{
    equipList.clear();
    godList.clear();
    const int places = SceneManager::getKeepData("EquipInfoRes")["max_equip_count"].integer();
    for (const Value& piece : kept::equipment()) {
        piece.set("select", false);
        if (!IconManager::isGodMysical(equipment::rowOf(piece)))
            equipList.push(piece);
        else if (int(godList.size()) < places)
            godList.push(piece);
    }
    bagCapacity = std::max(places, int(equipList.size()));
}

// --- the list and the chosen piece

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
    if (showMode == ShowMode::sell && equipment::isWorn(piece))
        return false;
    return curTab == EquipTab::god || filterIndex == allTypes
        || equipment::rowOf(piece)["type_id"].integer() == filterIndex - 1;
}

void BagPage::showList()
{
    const Value before = listed;
    listed = Value::list();
    for (const Value& piece : pieces())
        if (isListed(piece) && int(listed.size()) < grid.size())
            listed.push(piece);
    selectedIndex = placeAfter(before);

    using Mark = BagCell::Mark;
    for (int cell = 1; cell <= grid.size(); ++cell) {
        const Value piece = listed.at(std::size_t(cell));
        if (!piece) {
            grid.at(cell).clear();
            continue;
        }
        grid.at(cell).showEquipment(piece);
        grid.at(cell).setMark(showMode == ShowMode::show ? Mark::none
                : piece["select"]                        ? Mark::on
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
    for (auto cell = std::size_t(selectedIndex); cell <= listedBefore.size(); ++cell)
        if (const std::size_t place = placeOf(listed, listedBefore.at(cell)["equip_id"]))
            return int(place);
    return int(listed.size());
}

void BagPage::showInfo(int cell)
{
    selectedIndex = cell <= int(listed.size()) ? cell : 0;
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

void BagPage::showAgain()
{
    showBag();
    showList();
    showInfo(selectedIndex);
}

void BagPage::showButtons()
{
    const bool selling = showMode == ShowMode::sell, god = curTab == EquipTab::god;
    get<Widget>("Text_Empty").setVisible(!selling && listed.empty());
    const Value piece = selected();
    const bool exchangeable = piece && equipment::isExchangeable(piece);
    const std::pair<std::string_view, bool> buttons[]{
        {"Button_upgrade", !selling && !god && !exchangeable},
        {"Button_Change", !selling && !god && exchangeable},
        {"Button_upgrade_01", !selling && god},
        {"Button_upgrade_02", !selling && god},
        {"Button_sell", !selling},
        {"Button_upgrade_ok", selling},
        {"Button_show", selling},
    };
    for (const auto& [name, shown] : buttons)
        get<Widget>(name).setVisible(shown);
}

void BagPage::showBag()
{
    get<Widget>("Button_addpackage").setVisible(curTab != EquipTab::god);
    get<Widget>("Label_55").setText(text::format("%d/%d", {bagCount(), bagCapacity}));
}

void BagPage::choose(int cell)
{
    const Value piece = listed.at(std::size_t(cell));
    if (!piece)
        return;
    showInfo(cell);
    if (showMode == ShowMode::sell) {
        piece.set("select", !piece["select"]);
        showList();
    }
}

void BagPage::guideToStrength()
{
    if (!GuideManager::isGuide())
        return;
    const Widget& button = get<Widget>("Button_upgrade"); // some pieces are exchanged instead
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
    if (piece["level"].integer() < equipment::highestLevel(equipment::rowOf(piece)))
        return showStrength();
    if (GuideManager::isGuide(mode::strength_finish))
        GuideManager::guideScript();
    mylib::showAlert(isStrongest);
}

void BagPage::showStrength()
{
    const Value piece = selected();
    strengthPanel.showStrength(piece, equipment::materialFor(piece));
    if (GuideManager::isSection(mode::strength_begin))
        GuideManager::guideMainScene(strengthPanel.strengthBtn);
}

void BagPage::strengthen()
{
    if (GuideManager::isGuide(mode::strength_finish))
        GuideManager::guideScript();
    const Value piece = selected();
    if (piece["level"].integer() >= equipment::highestLevel(equipment::rowOf(piece)))
        mylib::showAlert(isStrongest);
    else
        Actions::UpgradeEquipReq(piece["equip_id"], 0);
}

void BagPage::openGodEquipment(int page)
{
    const Value piece = selected();
    if (!piece || (page == refiningPage && !Global_Config::isModeUnLock(unlock_ids::refining)))
        return;
    if (Actions::EquipInfoReq())
        SceneManager::openLayer("god_equip_layer", {{"equip_id", piece["equip_id"]}, {"tab", page}});
}

void BagPage::changeEquip()
{
    const Value piece = selected();
    if (!piece || !equipment::isExchangeable(piece))
        return;
    SceneManager::openLayer("equip_change_layer", {{"id", piece["equip_template_id"]}, {"record", piece}},
        [this](const Value& exchanged) {
            update(equipList, exchanged);
            showAgain();
        });
}

// --- selling

void BagPage::setMode(ShowMode wanted)
{
    showMode = wanted;
    const bool selling = wanted == ShowMode::sell;
    info.setOpen(!selling);
    salePanel->setVisible(selling);
    get<Widget>("ImageView_1754").setVisible(selling);
    get<Widget>("Equipment_ArtText_Title").setVisible(!selling);
    showButtons();
}

void BagPage::startSelling()
{
    for (const Value& piece : equipList)
        piece.set("select", false);
    setMode(ShowMode::sell);
    showList();
}

void BagPage::markGrades(int lowest, int highest)
{
    for (const Value& piece : listed) {
        const int grade = equipment::rowOf(piece)["grade"].integer();
        if (grade >= lowest && grade <= highest)
            piece.set("select", true);
    }
    showList();
}

// Also of pieces that the filter hides.
void BagPage::showTotals()
{
    int count = 0;
    double price = 0;
    for (const Value& piece : pieces())
        if (piece["select"]) {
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
    const Value marked = Value::list();
    for (const Value& piece : pieces())
        if (piece["select"])
            marked.push(piece["equip_id"]);
    Actions::SellEquipReq(marked);
}

void BagPage::offerPlaces()
{
    if (bagCapacity >= largestBag)
        return mylib::showAlert("无法扩充");
    const auto setting = [](std::string_view name) { return global_data::initial[name]["value"]; };
    const std::string question = Global_Config::gameText("PURCHASE_BAG_TIMES",
        {setting("UNLOCK_EQUIP_BAG_BASE_CONSUME"), setting("ONCE_UNLOCK_EQUIP_BAG_SLOTS")});
    mylib::showAlert(question, {}, [] { Actions::UnlockEquipBagReq(0); });
}

// --- what the server has changed

void BagPage::updateUI(std::string_view event, const Value& data)
{
    if (event == "SellEquipRes")
        afterSale(data);
    else if (event == "UpgradeEquipRes")
        afterStrengthening(data);
    else if (event == "equip.StrengthenGoldEquipRes")
        afterGodEquipment(data["equip_info"], data["use_equip_id"]);
    else if (event == "equip.RefineGoldEquipRes")
        afterGodEquipment(data["equip_info"], data["consume_equip_id"]);
    else if (event == "equip.UnlockEquipBagRes")
        afterEnlarging(data);
    else if (event == "equip.ComposeEquipPieceRes")
        afterComposing(data);
    else if (event == "updateItem")
        readAgain();
    else if (event == "animation")
        onAnimationEvent(data);
}

bool BagPage::showAnew()
{
    readBag();
    showAgain();
    if (strengthPanel.visible())
        showStrength();
    return true;
}

void BagPage::afterSale(const Value& reply)
{
    for (const Value& id : reply["equip_id_vec"])
        lists::remove(pieces(), "equip_id", id);
    Actions::currencyReq(Value::list());
    showAgain();
}

void BagPage::afterStrengthening(const Value& reply)
{
    update(equipList, reply["equip_info"]);
    lists::remove(equipList, "equip_id", reply["use_equip_id"]);
    strengthPanel.showStrengthEffect();
    Actions::currencyReq(Value::list());
    showAgain();
}

// The panel shows the new level when the light has gone. By then the user may have closed it.
void BagPage::onAnimationEvent(const Value& event)
{
    if (event["type"] == Value("end") && event["animation"] == Value(StrengthPanel::strengthened)
        && strengthPanel.visible() && selected())
        showStrength();
}

// The window for god equipment lies over this page, which shows what has been done there.
void BagPage::afterGodEquipment(const Value& piece, const Value& consumed)
{
    update(godList, piece);
    for (const Value& id : consumed)
        lists::remove(godList, "equip_id", id);
    showAgain();
}

void BagPage::afterEnlarging(const Value& reply)
{
    bagCapacity = std::max(bagCapacity, reply["max_slot"].integer());
    grid.resetList(bagCapacity);
    Actions::currencyReq(Value::list());
    showAgain();
}

void BagPage::afterComposing(const Value& reply)
{
    const Value piece = reply["equip_info"];
    piece.set("select", false);
    equipList.push(piece);
    if (bagCount() > bagCapacity) {
        bagCapacity = bagCount();
        grid.resetList(bagCapacity);
    }
    showAgain();
}

// The user has got more, as in the diamond shop, which lies over this page.
void BagPage::readAgain()
{
    readBag();
    grid.resetList(bagCapacity);
    showAgain();
}
