/*
 * Fills the card from the equipment's table row and tells its opener when it goes. The back button
 * merely removes the layer; the callback hangs on the cleanup, so other ways of closing reach it
 * too.
 */
#include "modes/snatch/god_detail_layer.h"

#include <utility>

#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"

GodDetailLayer::GodDetailLayer(const Value& equipment, std::function<void()> onClose)
    : BasicLayer("Mystical_Equipment_Detail.json")
    , closed(std::move(onClose))
{
    const Value row = global_data::equip[equipment];
    IconManager::loadItem(get<Widget>("Background_Icon"), equipment);
    auto& name = get<TextLabel>("Label_name");
    name.setText(row["equip"].text());
    IconManager::colourName(name, IconManager::god_equip_font_color(row["grade"].integer()));
    get<Widget>("Label_1").setText(IconManager::getEquipDesc(equipment, 0).text);
    get<Widget>("Label_Desc").setText(row["dec"].text());
    get<Widget>("Button_back").onTap([] { SceneManager::removeCurLayer(); });
}

void GodDetailLayer::savePicture()
{
    IconManager::savePng(get<Widget>("Card"), "tmp/compose_widget.png");
}

void GodDetailLayer::onCleanup()
{
    // The callback may be left out, and calling an empty std::function would throw.
    if (closed)
        closed();
    BasicLayer::onCleanup();
}
