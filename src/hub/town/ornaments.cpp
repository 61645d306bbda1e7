/*
 * Puts the moving effects onto the places in the town's layout, and in a festive version covers
 * the sky and some buildings with festive clips. Both parts work from tables that pair a widget's
 * name in the layout with an effect, so a new ornament takes only a new row. The layout has to
 * contain each name that is listed.
 */
#include "hub/town/ornaments.h"

#include "engine/widgets/widget.h"
#include "foundation/device/game_config.h"
#include "foundation/effects/effects.h"

namespace {

struct Ornament {
    std::string_view place;
    const cFX::Creator& create;
};
// A name with a slash leads through a parent to its child.
constexpr Ornament ornaments[]{
    {"Node_Sea", cFX::createMainInterfaceSeaAnim},
    {"Node_Wheel", cFX::createMainInterfaceMotianlunAnim},
    {"Node_Fountain", cFX::createMainInterfacePenquanAnim},
    {"Node_Tree", cFX::createMainInterfaceShuAnim},
    {"Node_Gate", cFX::createMainInterfaceSanguoDoorAnim},
    {"Button_drink_factory", cFX::createMainInterfaceDrinkFactoryAnim},
    {"Button_scout_center", cFX::createMainInterfaceScoutCenterAnim},
    {"Panel_team/Icon_Prompt_Point", cFX::createMailAni},
    {"ImageView_114", cFX::createVIPEffect},
};

// Buildings in their festive dress take the place of the everyday ones.
struct Dress {
    std::string_view building, clip;
};
constexpr Dress dresses[]{{"Button_jrv_stadium", "pve"}, {"Button_team", "youju"},
    {"Button_jrv_store", "shangdian"}, {"Button_qualifying", "pvp"}, {"Button_battle_east_west", "dongxibu"},
    {"Panel_equip_menu/Button_equip_menu", "gonghui"}, {"Button_training_camp", "zhanshuguan"}};
constexpr double stadiumLabelShift = 35;

void dressForFeast(const Node& layout)
{
    inMiddle(layout.get<Widget>("Image_sky_bg"), cFX::createMainInterfaceXMAS("xingkong"));
    for (const auto& [name, clip] : dresses) {
        auto& building = layout.get<Widget>(name);
        const EffectPtr dress = cFX::createMainInterfaceXMAS(clip);
        dress->setPosition(building.position());
        // The dress becomes the building's sibling, not its child: the building turns transparent
        // below, and the dress has to stay visible. It takes the building's own position, so both
        // need the same parent.
        building.parent()->add(dress, -1);
        // Only the opacity changes; the widget stays in the layout, where other code finds it by
        // name.
        building.setOpacity(0);
    }
    auto& label = layout.get<Widget>("Panel_jrv_stadium/Image_text_background");
    label.setPosition(label.position() + Vec2{stadiumLabelShift, 0});
}

}

void adornTown(const Node& layout)
{
    for (const auto& [place, create] : ornaments)
        inMiddle(layout.get<Widget>(place), create());
    // Either feast brings the same dress.
    if (game_config::IS_XMAS_VERSION || game_config::IS_NEWYEAR_VERSION)
        dressForFeast(layout);
}
