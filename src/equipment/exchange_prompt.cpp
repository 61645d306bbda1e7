/*
 * Fills a window that offers one target for a source, and hands the chosen count to a callback.
 * The constructor decides once whether the target is equipment, and that steers the rest:
 * equipment gets its requirement and attributes, while fragments get a description, the amount
 * owned and a count to pick. After its initial 0 the count changes only through choose(), which
 * keeps it in range and redraws it. confirm() passes it on and closes the window.
 */
#include "equipment/exchange_prompt.h"

#include <algorithm>
#include <utility>

#include "core/text.h"
#include "engine/widgets/image.h"
#include "engine/widgets/text_label.h"
#include "equipment/attributes.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"
#include "players/attribute_names.h"

namespace {

constexpr int shadowOpacity = 180;
constexpr Size descriptionBox{280, 250};

}

// The class must declare id before isPiece and owned, since both initialisers read it. held counts
// the source, owned the target.
ExchangePrompt::ExchangePrompt(
    const Value& target, const Value& source, std::function<void(int count)> whenConfirmed)
    : BasicLayer("Equipment_Sure.json")
    , id(target)
    , isPiece(IconManager::isEquippment(id))
    , held(int(kept::countOf(source)))
    , owned(kept::countOf(id))
    , confirmed(std::move(whenConfirmed))
{
    get<Widget>("Background_Shadow").setOpacity(shadowOpacity);
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    get<Widget>("Button_Update").onTap([this] { confirm(); });
    // The handlers read count when they are tapped, so each tap builds on the last choice.
    get<Widget>("Button_Add").onTap([this] { choose(count + 1); });
    get<Widget>("Button_Sub").onTap([this] { choose(count - 1); });
    get<Widget>("Button_Max").onTap([this] { choose(held); });

    showTarget();
    get<Widget>("Text_01").setVisible(isPiece);
    get<Widget>("Panel_159").setVisible(!isPiece);
    if (isPiece)
        showPiece(!IconManager::isEquippment(source));
    else
        showFragments();
    showAttributes();
}

void ExchangePrompt::takeOver(const Screen& before)
{
    // The count from the earlier prompt is clamped again, against what this one holds. The cast to
    // a reference throws std::bad_cast if the earlier screen is of another type.
    if (!isPiece)
        choose(dynamic_cast<const ExchangePrompt&>(before).count);
}

void ExchangePrompt::showTarget()
{
    const Value equipment = equipment::rowOfKind(id);
    auto& icon = get<Widget>("Equipment_Update/Icon");
    IconManager::loadItem(icon, id);
    icon.get<Widget>("Label").setVisible(false);
    auto& name = get<TextLabel>("Equipment_Update/Title");
    name.setText(IconManager::getItemName(id));
    IconManager::colourName(name, IconManager::equipColor(equipment["grade"].integer()));
    get<Widget>("Title_4").setText(
        Global_Config::getTableCell(global_data::posCstr, "pos", equipment["position"])["pos_c"].text());
}

void ExchangePrompt::showPiece(bool fromFragments)
{
    get<Widget>("Title_2").setText(global_data::equip[id]["require"].text("0"));
    get<Widget>("Button_Update_Text").setVisible(fromFragments);
    get<Widget>("Button_Update_Text_02").setVisible(!fromFragments);
    if (fromFragments)
        get<Image>("Equipment_IntensifyArtText_Title").setPicture("Confirm-Compound-ArtText-Title-ip.png");
}

void ExchangePrompt::showFragments()
{
    auto& description = get<TextLabel>("Equipment_Title");
    description.setText(global_data::item[id]["DESCRIBE"].text());
    description.setBox(descriptionBox);
    description.setAnchor({0, 1});
    get<Widget>("Title_1").setText("拥有数量");
    get<Widget>("Title_2").setText(text::number(owned));
    get<Widget>("Button_Update_Text").setVisible(false);
    get<Widget>("Button_Update_Text_02").setVisible(true);
    choose(1);
}

void ExchangePrompt::showAttributes()
{
    int line = 0;
    for (const auto& [attribute, name] : players::attributeNames) {
        // Fragments get 0 for each attribute, so the last loop hides all the panels for them.
        const double value = isPiece ? global_data::equip[id][attribute].number() : 0;
        if (value <= 0)
            continue;
        // line counts only what is shown, so the panels fill without gaps: if just the second and
        // fifth attributes are positive, they go to Panel_SX_1 and Panel_SX_2.
        const auto& panel = get<Widget>(text::format("Panel_SX_%d", {++line}));
        panel.get<Widget>("Equipment_Text_01").setText(name);
        panel.get<Widget>("Equipment_Number_02").setText(text::number(value));
    }
    for (int panel = 1; panel <= int(players::attributeNames.size()); ++panel)
        get<Widget>(text::format("Panel_SX_%d", {panel})).setVisible(panel <= line);
}

void ExchangePrompt::choose(int wanted)
{
    // std::clamp needs an upper bound that isn't below the lower one, hence the max. With 3 held,
    // 4 becomes 3 and -1 becomes 0; with none held, even the initial choose(1) gives 0.
    count = std::clamp(wanted, 0, std::max(held, 0));
    get<Widget>("Lorder_Cost_Text").setText(text::format("%d/%d", {count, held}));
}

void ExchangePrompt::confirm()
{
    if (!isPiece && count > 0 && owned + count >= global_data::item[id]["STACK"].number())
        return mylib::showAlert("兑换数量超过堆叠上限");
    // The callback is a member of this window, so it runs before the window is removed.
    confirmed(count);
    removeSelf();
}
