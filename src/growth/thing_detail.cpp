/*
 * Fills a panel with the icon, name, number, description and price of one entry, or blanks it when
 * the entry has no id.
 */
#include "growth/thing_detail.h"

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"

void showThing(const Widget& panel, const Value& entry)
{
    const Value id = entry["item_template_id"], row = global_data::item[id];
    auto& icon = panel.get<Widget>("Image_Equipment_Icon");
    IconManager::setVisible(icon, bool(id));
    if (id)
        IconManager::loadItem(icon, id);
    auto& name = panel.get<TextLabel>("Label_Equipment_Name");
    name.setText(id ? IconManager::getItemName(id) : "");
    IconManager::colourName(name, IconManager::equipColor(row["QUALITY"].integer()));
    const auto show = [&](std::string_view label, const std::string& text) {
        // The numbers need this check most: an entry without an id still yields a count and a
        // price, which would stand in the empty panel as figures.
        panel.get<Widget>(label).setText(id ? text : "");
    };
    show("Label_Equipment_Number", text::number(entry["item_count"].number()));
    show("Label_Equipment_Detail", row["DESCRIBE"].text());
    show("Label_Sell", text::number(row["GOLD"].number()));
}
