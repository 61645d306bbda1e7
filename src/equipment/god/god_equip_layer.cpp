/*
 * Holds the strengthening and refining pages of one piece in a single window and shows one at a
 * time. create() gives no window for a piece that isn't kept; afterwards just the id is stored,
 * and the pages look up the record themselves. Touching a tab leads to showPage(), which redraws
 * both pages, while news of items or currency leads to showAnew().
 */
#include "equipment/god/god_equip_layer.h"

#include "foundation/data/unlock_ids.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/kept.h"

namespace {

constexpr int strengthening = 1, refining = 2; // the pages

}

std::shared_ptr<Node> GodEquipLayer::create(const Value& argument, const SceneManager::Answer& answer)
{
    const Value id = argument["equip_id"];
    if (!kept::equipment(id))
        return nullptr;
    return std::make_shared<GodEquipLayer>(id, argument["tab"].integer(strengthening), answer);
}

GodEquipLayer::GodEquipLayer(const Value& piece, int tab, const SceneManager::Answer& answer)
    : id(piece)
    , strengthPage(make<GodStrengthPage>(id, answer))
    , refinePage(make<GodRefinePage>(id, answer))
{
    for (GodPage* const page : {static_cast<GodPage*>(&strengthPage), static_cast<GodPage*>(&refinePage)})
        page->get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    // A tab needs only be touched.
    const auto opens = [this](Widget& button, int opened) {
        button.onTouch([this, opened](TouchEvent event, const Touch&) {
            if (event == TouchEvent::began)
                showPage(opened);
        });
    };
    opens(strengthPage.get<Widget>("Select_CutPage_None_02"), refining);
    opens(refinePage.get<Widget>("Select_CutPage_None_01"), strengthening);
    strengthPage.get<Widget>("Select_CutPage_None_02")
        .setVisible(Global_Config::isModeUnLock(unlock_ids::refining, false));
    showPage(tab);
}

// What lies over it may have brought gold, stones or other pieces.
void GodEquipLayer::updateUI(std::string_view event, const Value&)
{
    if (event == "updateItem" || event == "currencyChanged")
        showAnew();
}

bool GodEquipLayer::showAnew()
{
    // The pages read the record by id, so they are redrawn only while it exists, and the window
    // closes otherwise. Unlike showPiece(), renew() keeps the chosen materials that are still
    // there.
    if (kept::equipment(id)) {
        strengthPage.renew();
        refinePage.showPiece();
    } else
        removeSelf();
    return true;
}

// Each page shows what has been done on the other. What was chosen as material is not used.
void GodEquipLayer::showPage(int tab)
{
    // Any tab other than 2 shows the strengthening page, so a tab of 7 does too.
    strengthPage.setVisible(tab != refining);
    refinePage.setVisible(tab == refining);
    strengthPage.showPiece();
    refinePage.showPiece();
}
