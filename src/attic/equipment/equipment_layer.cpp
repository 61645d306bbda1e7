/*
 * Runs a bag whose pieces can be dragged, marked for sale or picked for an upgrade. touchBegan
 * finds the piece under the finger and acts by the mode, which open and close switch together with
 * the buttons and the sliding panel. A lifted piece leaves its page for this layer, follows the
 * finger and flies back when the touch ends. From lift to putBack the fields equip_click,
 * fromParent, fliesBack and the listener's swallow flag describe that one journey and have to
 * change together.
 */
#include "attic/equipment/equipment_layer.h"

#include <algorithm>
#include <array>
#include <string>
#include <utility>

#include "attic/equipment/back_pack_5by6_layer.h"
#include "core/value.h"
#include "engine/layouts/layout.h"
#include "foundation/popups/offers.h"

namespace {

constexpr int pages = 3;
constexpr int samplePrice = 100; // of each piece
constexpr double panelSeconds = 0.2, flightSeconds = 0.1;
constexpr int slide = 1; // the action's tag
constexpr int topmost = 100;

constexpr std::array<EquipPicture, 5> samples{EquipPicture::shoes, EquipPicture::shoes, EquipPicture::shoes,
    EquipPicture::headgear, EquipPicture::cuff};

constexpr std::array<std::pair<std::string_view, EquipKind>, 7> tabs{{
    {"Button_all", EquipKind::all},
    {"Button_huju", EquipKind::huju},
    {"Button_wenshen", EquipKind::wenshen},
    {"Button_jiezhi", EquipKind::jiezhi},
    {"Button_toudai", EquipKind::toudai},
    {"Button_yifu", EquipKind::yifu},
    {"Button_xiezi", EquipKind::xiezi},
}};

// The label's text is the only record of the count, so it must stay a plain number.
void addTo(Widget& counter, int amount)
{
    counter.setText(std::to_string(Value(counter.text()).integer() + amount));
}

}

EquipmentLayer::EquipmentLayer()
    : BasicLayer(Global_Config::getFileNameWithSuffix("equipmentpage_main.json"))
    , bag(get<ScrollView>("ScrollView_equips"))
    , info(get<ScrollView>("ScrollView_equipinfo"))
    , sellPanel(addPanel("equipmentpage_sell.json"))
    , upgradePanel(addPanel("equipmentpage_upgrade.json"))
    , listener(listen({
          .began = [this](const Touch& touch) { return touchBegan(touch); },
          .moved =
              [this](const Touch& touch) {
                  // On its way back the piece belongs to the action; following the finger as well
                  // would pull it off its path.
                  if (equip_click && !fliesBack)
                      equip_click->setPosition(ownPoint(touch.point));
              },
          .ended = [this](const Touch&) { bringBack(); },
          .cancelled = [this](const Touch&) { bringBack(); },
          .beforeSubtree = true,
      }))
{
    const auto page = layouts::get(Global_Config::getFileNameWithSuffix("equipmentpage_right.json"));
    page->setAnchor({0, 0});
    page->setPosition(0, 0);
    info.setInnerSize(page->size());
    info.add(page);
    fillBag();
    get<Button>(tabs.front().first).setHighlighted(true);

    // Each mode has its two buttons in the same two places.
    for (const std::string_view button : {"Button_sell_all", "Button_upgrade_ok"})
        get<Widget>(button).setPosition(get<Widget>("Button_upgrade").position());
    for (const std::string_view button : {"Button_upgrade_return", "Button_sell_return"})
        get<Widget>(button).setPosition(get<Widget>("Button_sell").position());
    // Needed before the first touch: the buttons of all three modes now lie in the same two
    // places, and this leaves just one pair to be seen and used.
    enableAndUnableButtons(Mode::browse);

    for (const auto& [button, kind] : tabs) // which need only be touched
        get<Widget>(button).onTouch([this, kind = kind](TouchEvent event, const Touch&) {
            if (event == TouchEvent::began)
                showKind(kind);
        });
    get<Widget>("Button_sell").onTap([this] {
        open(*sellPanel, Mode::sell);
        for (const auto& item : tab_all_equips)
            item->setCheckBoxVisible(true);
    });
    // The boxes are hidden but not unticked, and the sums in the panel stay as well, so the two
    // still agree when selling is opened again.
    get<Widget>("Button_sell_return").onTap([this] {
        close(*sellPanel);
        for (const auto& item : tab_all_equips)
            item->setCheckBoxVisible(false);
    });
    get<Widget>("Button_upgrade").onTap([this] { open(*upgradePanel, Mode::upgrade); });
    get<Widget>("Button_upgrade_return").onTap([this] { close(*upgradePanel); });
    get<Widget>("Button_back").onTap([this] { removeSelf(); });
}

void EquipmentLayer::fillBag()
{
    for (const EquipPicture picture : samples)
        tab_all_equips.push_back(std::make_shared<EquipItem>(picture));
    double height = 0;
    // Heights are counted from the bottom, so the first page is made last: with pages of height h,
    // page 3 lies at 0, page 2 at h and page 1 at 2h. Page 1 alone gets the pieces.
    for (int page = pages; page >= 1; --page) { // from the lowest up
        auto& made = bag.make<BackPack5by6Layer>();
        made.setPosition(0, height);
        height += made.size().height;
        if (page == 1)
            made.addEquipmentToLayer(tab_all_equips);
        bag.setInnerSize({made.size().width, height});
    }
    bag.jumpTo({.y = 0});
}

void EquipmentLayer::showKind(EquipKind kind)
{
    for (const auto& [button, shown] : tabs)
        get<Button>(button).setHighlighted(shown == kind);
    std::vector<std::shared_ptr<EquipItem>> shown;
    for (const auto& item : tab_all_equips) {
        // Taken out of the old page before that is removed, so that each piece is free to join the
        // new one. Those of another kind stay without a parent, by which itemAt knows that they
        // aren't shown.
        item->detach();
        if (kind == EquipKind::all || item->kind == kind)
            shown.push_back(item);
    }
    bag.removeChildren();
    auto& page = bag.make<BackPack5by6Layer>();
    page.addEquipmentToLayer(shown);
    bag.setInnerSize(page.size());
}

// --- selling and upgrading: a panel slides over what is told of the pieces

void EquipmentLayer::enableAndUnableButtons(Mode wanted)
{
    mode = wanted;
    const std::pair<std::string_view, Mode> buttons[]{
        {"Button_upgrade", Mode::browse},
        {"Button_sell", Mode::browse},
        {"Button_upgrade_ok", Mode::upgrade},
        {"Button_upgrade_return", Mode::upgrade},
        {"Button_sell_all", Mode::sell},
        {"Button_sell_return", Mode::sell},
    };
    for (const auto& [name, shownIn] : buttons) {
        get<Widget>(name).setVisible(shownIn == mode);
        get<Widget>(name).setEnabled(shownIn == mode);
    }
}

// Runs while the constructor still initialises its members, so it must not use fields declared
// after the panels. The anchor in the middle lets open place a panel by the middle of an area.
std::shared_ptr<Widget> EquipmentLayer::addPanel(std::string_view layoutFile)
{
    const auto panel = layouts::get(Global_Config::getFileNameWithSuffix(layoutFile));
    panel->setAnchor({0.5, 0.5});
    panel->setVisible(false);
    add(panel);
    return panel;
}

void EquipmentLayer::open(Widget& panel, Mode wanted)
{
    panel.setPosition(middleOf(bag));
    panel.setVisible(true);
    // After a quick close and reopening, the slide from before may still be running and would move
    // the panel too. It has to be stopped before the new one starts, as both bear the same tag.
    panel.stopActions(slide);
    panel.run(act::moveTo(panelSeconds, middleOf(info)), slide);
    info.setEnabled(false);
    enableAndUnableButtons(wanted);
}

void EquipmentLayer::close(Widget& panel)
{
    panel.setVisible(false);
    info.setEnabled(true);
    enableAndUnableButtons(Mode::browse);
}

// Goes by way of the screen, because the area and this layer measure from different origins.
Vec2 EquipmentLayer::middleOf(const Widget& area) const
{
    return ownPoint(area.screenPoint({area.size().width / 2, area.size().height / 2}));
}

// --- the pieces under the finger

// True: the touch is ours, too. Only while a piece is lifted nobody else hears of it.
bool EquipmentLayer::touchBegan(const Touch& touch)
{
    // Also true while the piece flies back: a second finger must not lift another, or equip_click
    // and fromParent would be overwritten and the first piece would never get home.
    if (equip_click)
        return true;
    const auto item = itemAt(touch.point);
    if (mode == Mode::browse && item)
        lift(item, touch.point);
    else if (mode == Mode::sell && item)
        mark(*item);
    else if (mode == Mode::upgrade && item)
        equip_upgrade = item;
    // While browsing, a touch beside the pieces is refused, so no move or end of it comes here.
    return item || mode != Mode::browse;
}

// What has been scrolled out of the bag is out of reach.
std::shared_ptr<EquipItem> EquipmentLayer::itemAt(Vec2 finger) const
{
    if (!bag.visibleArea().contains(finger))
        return nullptr;
    // The test for a parent leaves out pieces that showKind has filtered away; they still have a
    // position from their last page.
    const auto found = std::ranges::find_if(
        tab_all_equips, [&](const auto& item) { return item->parent() && item->holds(finger); });
    return found == tab_all_equips.end() ? nullptr : *found;
}

void EquipmentLayer::mark(EquipItem& item)
{
    // The box is turned over first and then read, so change tells of the new state: ticking adds 1
    // and 100, unticking takes the same away.
    item.setCheckBoxSelected(!item.getCheckBoxSelected());
    const int change = item.getCheckBoxSelected() ? 1 : -1;
    addTo(sellPanel->get<Widget>("equip_sell_num"), change);
    addTo(sellPanel->get<Widget>("equip_sell_totalprice"), change * samplePrice);
}

void EquipmentLayer::lift(const std::shared_ptr<EquipItem>& item, Vec2 finger)
{
    // The old parent and the place in it are noted before detach, since neither can be asked for
    // afterwards. The place is turned into this layer's coordinates, in which the flight back will
    // run.
    equip_click = item;
    fromParent = item->parent()->shared_from_this();
    fromPosition = ownPoint(fromParent->screenPoint(item->position()));
    item->detach();
    add(item, topmost);
    item->setPosition(ownPoint(finger));
    listener.swallow = true;
}

void EquipmentLayer::bringBack()
{
    // The order of the tests matters: without a lifted piece the flag must stay false, or the next
    // one could neither follow the finger nor be brought back. With a piece, the exchange lets
    // just the first call start the flight.
    if (!equip_click || std::exchange(fliesBack, true))
        return;
    equip_click->run(
        act::sequence({act::moveTo(flightSeconds, fromPosition), act::call([this] { putBack(); })}));
}

void EquipmentLayer::putBack()
{
    const auto item = std::exchange(equip_click, nullptr);
    item->detach();
    // The flight ended in this layer's coordinates; back in its page the piece needs the place
    // that the page gave it.
    item->setPosition(item->positionInParent);
    std::exchange(fromParent, nullptr)->add(item, 0);
    // From here on a touch can lift a piece again, and others hear of touches once more.
    fliesBack = listener.swallow = false;
}
