/*
 * Shows how far a piece is refined, what the next step brings and costs, and carries that step
 * out. showPiece() redraws everything and ends in upcandata(), which also renews the list of
 * copies. refine() checks the limit, gold and materials, picks copies from that list and asks
 * first if one of them has been improved. send() makes the request and redraws the page if it
 * succeeds.
 */
#include "equipment/god/god_refine_page.h"

#include <algorithm>
#include <string>
#include <utility>

#include "core/text.h"
#include "equipment/attributes.h"
#include "equipment/god/god_rules.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/game_common.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/items.h"

using namespace god_equipment;

namespace {

constexpr Colour affordable{255, 180, 0};

std::string percentText(double share)
{
    // The share is a fraction, so 0.05 gives 5.0%; the doubled percent sign prints one.
    return text::format("%0.1f%%", {share * 100});
}

}

GodRefinePage::GodRefinePage(const Value& ownId, SceneManager::Answer openersAnswer)
    : GodPage(Kind::refining, "Mystical_Equipment_Update_02.json", ownId, std::move(openersAnswer))
    , price(get<TextLabel>("Figure_Property_Background/Text"))
{
    const Value row = equipment::rowOf(piece());
    // The material is a further copy of the same piece, so it has the piece's own icon and name.
    IconManager::loadItem(get<Widget>("Background_Icon_02"), piece()["equip_template_id"]);
    auto& name = get<TextLabel>("Figure_Property_Background_01_1/Text_01");
    name.setText(row["equip"].text());
    IconManager::colourName(name, IconManager::god_equip_font_color(row["grade"].integer()));
    get<Widget>("Button_Update").onTap([this] { refine(); });
    showPiece();
}

void GodRefinePage::showPiece()
{
    const bool finished = isMostRefined(piece());
    // own() is needed because the panel below has a widget of the same name.
    own("Equipment_Text_02").setText(std::to_string(piece()["level"].integer()));
    const auto& refinement = get<Widget>("Blue_Half_Transparent_Background");
    refinement.get<Widget>("Equipment_Text_02").setText(piece()["refine_level"].text("0") + "阶");
    for (const std::string_view part : {"Equipment_Text_03", "Equipment_Text_04"})
        refinement.get<Widget>(part).setVisible(!finished);

    const Value row = equipment::rowOf(piece());
    for (const Line& line : lines) {
        const double share = row[std::string(line.attribute) + "_percentage"].number();
        // The base share of the attribute and the share from refining are added: 0.10 and 0.05
        // show as 15.0%.
        line.now.setText(percentText(share + refinementShare(piece())));
        line.gain.setText(percentText(refiningStep(piece(), "refine_value").number()));
        for (Widget* const part : {&line.marker, &line.gain})
            part->setVisible(!finished);
    }
    upcandata();
}

// What the next step takes, and what the user has of it.
void GodRefinePage::upcandata()
{
    // refine() takes its material from this list, so it has to be renewed whenever the piece or
    // the user's equipment changes.
    copies = copiesOf(piece());
    const bool finished = isMostRefined(piece());
    const Value stone = refiningStone(piece());
    IconManager::loadItem(get<Widget>("Background_Icon_01"), stone);
    get<Widget>("Figure_Property_Background_01/Text_01").setText(global_data::item[stone]["NAME"].text());

    const auto show = [&](std::string_view material, double owned, std::string_view column) {
        auto& number = get<Widget>(material).get<Widget>("Number_01");
        // At the limit there is no next step: needed becomes 0, which hides the number.
        const double needed = finished ? 0 : refiningStep(piece(), column).number();
        number.setVisible(needed > 0);
        number.setText(text::format("%d/%d", {owned, needed}));
    };
    show("Figure_Property_Background_01", kept::itemCount(stone), "stone_number");
    show("Figure_Property_Background_01_1", double(copies.size()), "refine_cost");
    for (const std::string_view part : {"Background_Icon_02", "Figure_Property_Background_01_1"})
        get<Widget>(part).setVisible(refiningStep(piece(), "refine_cost").number() > 0);
    const double cost = finished ? 0 : refiningStep(piece(), "gold_cost").number();
    game_common::showPrice(price, cost, cUserData::user().gold, affordable);
}

void GodRefinePage::refine()
{
    const auto needed = [this](std::string_view column) { return refiningStep(piece(), column).number(); };
    if (isMostRefined(piece()))
        return tips_layer::createFadeTips("精炼等级已达上限");
    if (needed("gold_cost") > cUserData::user().gold)
        return tips_layer::createFadeTips("金币不足");
    // A negative number must not be converted to an unsigned type, hence the max. If the step
    // takes no copies, count is 0 and the loop below adds nothing.
    const auto count = std::size_t(std::max(0.0, needed("refine_cost")));
    if (copies.size() < count || kept::itemCount(refiningStone(piece())) < needed("stone_number"))
        return tips_layer::createFadeTips("精炼材料不足");

    const Value used = Value::list();
    bool improved = false;
    // at() counts from 1 here. The copies are sorted with the least refined and strengthened
    // first, so the first ones are the smallest loss: if 2 are needed and their refinements are 0,
    // 0 and 1, the refined one is spared and no question is asked.
    for (std::size_t n = 1; n <= count; ++n) {
        used.push(copies.at(n)["equip_id"]);
        improved = improved || isImproved(copies.at(n));
    }
    if (improved)
        mylib::showAlert("材料中含有强化或者精炼过的装备,是否继续?", {}, [this, used] { send(used); });
    else
        send(used);
}

void GodRefinePage::send(const Value& used)
{
    // A failed request leaves the page as it was, with its list of copies, so the user can try
    // again.
    if (!Actions::RefineGoldEquipReq(id, used))
        return;
    celebrate();
    finish(used); // which tells how much gold is left for the next step
    showPiece();
}
