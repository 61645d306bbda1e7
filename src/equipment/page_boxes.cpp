/*
 * Connects the tab and filter boxes of a page to two callbacks and sets their ticks. Both rows of
 * boxes are numbered from 1 in the order of the name tables.
 */
#include "equipment/page_boxes.h"

#include <string_view>

namespace {

// The order must follow EquipTab, as the place becomes its value.
constexpr std::string_view tabNames[]{"CheckBox_Equip", "CheckBox_God", "CheckBox_Train"};
// The first must stay allTypes and the eighth onlyFragments.
constexpr std::string_view filterNames[]{"CheckBox_all", "CheckBox_huju", "CheckBox_wenshen",
    "CheckBox_jiezhi", "CheckBox_toudai", "CheckBox_yifu", "CheckBox_xiezi", "CheckBox_suipian"};

void tickAlone(const std::vector<CheckBox*>& boxes, int ticked)
{
    for (std::size_t n = 0; n < boxes.size(); ++n)
        boxes[n]->setChecked(int(n) + 1 == ticked);
}

}

PageBoxes::PageBoxes(
    Node& page, const std::function<void(EquipTab)>& onTab, const std::function<void(int)>& onFilter)
    : filterPanel(page.get<Widget>("Panel_equip_buttons"))
{
    for (const std::string_view name : tabNames) {
        tabs.push_back(&page.get<CheckBox>(name));
        // The size is read after the push, so the first box gets 1. The new tick state is ignored;
        // tick sets it.
        tabs.back()->onChange([onTab, tab = EquipTab(tabs.size())](bool) { onTab(tab); });
    }
    for (const std::string_view name : filterNames) {
        filters.push_back(&page.get<CheckBox>(name));
        filters.back()->onChange([onFilter, box = int(filters.size())](bool) { onFilter(box); });
    }
}

void PageBoxes::tick(EquipTab tab, int filterIndex)
{
    tickAlone(tabs, int(tab));
    tickAlone(filters, filterIndex);
    filterPanel.setVisible(tab == EquipTab::equip);
}
