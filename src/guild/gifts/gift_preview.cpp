/*
 * Covers the visible screen with a widget that shows a row of gifts on a panel in its middle and
 * goes away when tapped. tipsShow() is the way in from table cells: it pairs ids with counts,
 * drops what is void and puts the preview on the running scene. The constructor measures a cell
 * first, because the panel's width depends on it.
 */
#include "guild/gifts/gift_preview.h"

#include <string>

#include "engine/layouts/layout.h"
#include "engine/stage/stage.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/table_cells.h"
#include "foundation/device/game_config.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/heights.h"
#include "foundation/tips/tips_layer.h"

namespace {

constexpr double height = 150, gap = 50; // of the panel, and around its things
constexpr double thingsAbove = 15;       // the panel's lower edge
constexpr double titleHeight = 25, titleBelow = 35, titleLeft = 12, titleSize = 21;

std::shared_ptr<Panel> createPanel(Size size, std::string_view picture)
{
    auto panel = std::make_shared<Panel>(size);
    panel->setPicture(picture);
    panel->setInsets(Insets{});
    return panel;
}

std::shared_ptr<Panel> createTitle(double width)
{
    auto strip = createPanel({width, titleHeight}, "Figure-Property-Background-ip.png");
    strip->setPosition(0, height - titleBelow);
    auto& words = strip->make<TextLabel>();
    words.setStyle({.font = std::string(game_config::GAME_FONT), .size = titleSize});
    words.setText("礼包奖励");
    words.setAnchor({0, 0.5});
    words.setPosition(titleLeft, titleHeight / 2);
    return strip;
}

std::shared_ptr<Widget> createCell(const Value& gift)
{
    auto cell = layouts::get("Item_Style.json");
    auto& icon = cell->get<Widget>("Icon");
    IconManager::loadItem(icon, gift["id"]);
    // The explanation lies one step above the preview, which itself stands at heights::popup.
    tips_layer::explainWhileHeld(icon, gift["id"], {}, heights::popup + 1);
    cell->get<Widget>("Label").setText("x" + gift["num"].text());
    // The constructor places cells by their left and lower edges, which needs this anchor.
    cell->setAnchor({0, 0});
    return cell;
}

}

GiftPreview::GiftPreview(const Value& gifts)
{
    setAnchor({0.5, 0.5});
    // The widget is as large as the screen so that a tap beside the panel closes it too.
    setSize(stage::visibleSize());
    setPosition(stage::middle());
    onTap([this] { removeSelf(); });

    const double cellWidth = layouts::get("Item_Style.json")->size().width;
    // Each cell brings a gap after it, and one more stands before the first: three cells of 80
    // give 130 * 3 + 50 = 440.
    const double width = (cellWidth + gap) * double(gifts.size()) + gap;
    const auto panel = createPanel({width, height}, "Outline-Double-Folio-Tips-ip.png");
    panel->setAnchor({0.5, 0.5});
    panel->setPosition(size().width / 2, size().height / 2);
    add(panel);
    panel->add(createTitle(width));
    double x = gap;
    for (const Value& gift : gifts) {
        const auto cell = createCell(gift);
        cell->setPosition(x, thingsAbove);
        panel->add(cell);
        x += cellWidth + gap;
    }
}

void GiftPreview::tipsShow(const Value& ids, const Value& counts)
{
    const Value things = global_data::cells(ids), numbers = global_data::cells(counts);
    const Value gifts = Value::list();
    for (std::size_t n = 1; n <= things.size(); ++n)
        if (things.at(n).number() > 0 && numbers.at(n).number() > 0)
            gifts.push({{"id", things.at(n)}, {"num", numbers.at(n)}});
    stage::runningScene()->make<GiftPreview>(gifts).setZ(heights::popup);
}
