/*
 * Shows a player's peak form and, if the subject has an id, lets the user evolve him. The
 * constructor settles on one of three looks: the gains alone without an id, the gains under a
 * single tab for an evolved player, or a price tab and a gains tab with the button. sxShow() has
 * to build the gains page before createUp() runs, because choosePage() switches the pages.
 * evolve() sends the request, writes the reply into the kept record and starts the celebration, at
 * whose end the popup closes.
 */
#include "growth/player_gp_layer.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <string>
#include <utility>
#include <vector>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/popups/show_layer.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "lineup/looks.h"
#include "players/attribute_names.h"
#include "players/portrait.h"
#include "players/role_update.h"
#include "protocol/actions/team.h"

using players::AttributeName;

namespace {

constexpr Colour chosenTab{255, 255, 255}, otherTab{113, 165, 222};
constexpr double badgeScale = 0.7;
constexpr std::size_t lines = 3; // there is room for so many attributes

}

// The members build on one another in the order of their declaration: `card` finds `form`, `form`
// names `player`, and his kept record decides `offersEvolution`. Of the subject's id only the
// presence counts; the player himself comes from relation_id.
PlayerGPLayer::PlayerGPLayer(const Value& subject, SceneManager::Answer evolved)
    : BasicLayer("Player_GP.json")
    , answer(std::move(evolved))
    , card(subject["item"])
    , form(global_data::gp_player_data[card])
    , player(form["relation_id"])
    , offersEvolution(subject["id"] && !Role(kept::role(player)).isEvolved())
    , evolveButton(get<Widget>("Button_Act"))
    , priceTab(get<Image>("Image_Part1"))
    , attributesTab(get<Image>("Image_Part2"))
{
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    showForm();
    sxShow();
    if (subject["id"])
        createUp(kept::role(player));
    else
        onlySxShow();
    // The test reads the kept record afresh, not the state that the constructor saw. What goes
    // with it tells the opener and closes the popup, without the celebration.
    if (offersEvolution)
        offers([this] { return Role(kept::role(player)).isEvolved(); },
            [this] {
                if (answer)
                    answer(kept::role(player));
                removeSelf();
            });
}

// Keeps the user's tab when this popup takes the place of an earlier one. A popup that doesn't
// offer the evolution has no choice of tabs and is left as built. The cast to a reference throws
// std::bad_cast if the earlier screen is of another class.
void PlayerGPLayer::takeOver(const Screen& before)
{
    if (offersEvolution)
        choosePage(dynamic_cast<const PlayerGPLayer&>(before).shownPage);
}

void PlayerGPLayer::showForm()
{
    get<Widget>("Avatar_GP_Name_Background/Label").setText(form["new_name"].text());
    get<Widget>("Slice9_GP_Players_Text_Background/Label").setText(form["describe"].text());
    portrait::showPicture(get<Image>("Jrvplayer_Show"), player);
    get<Image>("GP_Players_Background")
        .setPicture(text::format("GP-Players-Avatar-Show-%d-Background-ip.png", {player}));
}

Widget& PlayerGPLayer::addPage(std::string_view layoutFile)
{
    // The panel holds the page as its child, so the reference outlives the local pointer. Both
    // pages lie in the same middle, which is why choosePage() has to hide one of them.
    const auto page = inMiddle(get<Widget>("Panel_40"), layouts::get(layoutFile));
    page->setAnchor({0.5, 0.5});
    return *page;
}

// --- what it adds

// The greatest gains come first: there may be more of them than lines.
void PlayerGPLayer::sxShow()
{
    attributes = &addPage("Player_GP_Part02.json");
    std::vector<AttributeName> gains;
    std::ranges::copy_if(players::attributeNames, std::back_inserter(gains),
        [this](const AttributeName& attribute) { return form[attribute.attribute].number() > 0; });
    // Stable, so that equal gains keep the order of attributeNames: 5, 9, 5 become 9, 5, 5 with
    // the earlier 5 still ahead.
    std::ranges::stable_sort(gains, std::greater(),
        [this](const AttributeName& attribute) { return form[attribute.attribute].number(); });

    // Two gains leave the third label hidden; of five gains the two smallest aren't shown. The
    // labels count from 01, hence `line + 1`.
    for (std::size_t line = 0; line < lines; ++line) {
        auto& name = attributes->get<Widget>(text::format("Label_%02d", {line + 1}));
        name.setVisible(line < gains.size());
        if (line >= gains.size())
            continue;
        // A string of its own, because the growth per level stands in the column of the same name
        // with _up2 behind it.
        const std::string column(gains[line].attribute);
        name.setText(gains[line].name);
        name.get<Widget>("Label").setText("+" + text::number(form[column].number()) + " (每级属性成长 +"
            + text::number(form[column + "_up2"].number()) + " )");
    }
}

// The gains page is visible already and createUp() isn't called in this case, so hiding the button
// and the tabs is all it takes.
void PlayerGPLayer::onlySxShow()
{
    for (const std::string_view part : {"Button_Act", "Image_Part1", "Image_Part2"})
        get<Widget>(part).setVisible(false);
}

// --- what it takes

void PlayerGPLayer::createUp(const Role& role)
{
    inMiddle(get<Widget>("Panel_FX"), lineup::evolvedMark(badgeScale));
    if (role.isEvolved())
        return lookEvolved();
    useShow();
    priceTab.onTap([this] { choosePage(1); });
    attributesTab.onTap([this] { choosePage(2); });
    choosePage(1);
    evolveButton.onTap([this] { evolve(); });
    // It takes one card and the full number of fragments: at a cost of 50, 50 will do and 49
    // won't. This is judged once, when the popup is built.
    setAvailable(evolveButton, kept::itemCount(card) > 0 && role.fragments() >= form["cost_favor"].number());
}

void PlayerGPLayer::lookEvolved()
{
    // The gains tab moves into the place of the price tab, which would otherwise leave a hole, and
    // stops taking touches because there is nothing to switch to.
    attributesTab.setPosition(priceTab.position());
    choosePage(2);
    attributesTab.setTouchable(false);
    priceTab.setVisible(false);
    evolveButton.setVisible(false);
}

void PlayerGPLayer::choosePage(int page)
{
    // Remembered for takeOver().
    shownPage = page;
    const auto show = [](Image& tab, Widget* content, bool chosen) {
        tab.setPicture(chosen ? "9slice-GP-Page-Frame-Press-Background-ip.png"
                              : "9slice-GP-Page-Frame-Normal-Background-ip.png");
        tab.get<TextLabel>("Label_35").setColour(chosen ? chosenTab : otherTab);
        // The price page is null for an evolved player, for whom useShow() is never called.
        if (content)
            content->setVisible(chosen);
    };
    show(priceTab, price, page == 1);
    show(attributesTab, attributes, page == 2);
}

void PlayerGPLayer::useShow()
{
    price = &addPage("Player_GP_Part01.json");
    const double held = Role(kept::role(player)).fragments(), needed = form["cost_favor"].number();
    // Returns the icon so that the call for the fragments can go on to its count label.
    const auto showIcon = [this](std::string_view name, const Value& id, bool enough) -> Widget& {
        auto& icon = price->get<Widget>(name);
        IconManager::setVisible(icon, true);
        IconManager::loadItem(icon, id);
        setGrey(icon, !enough);
        icon.setTag(id.integer());
        tips_layer::explainWhileHeld(icon);
        return icon;
    };
    showIcon("Equipment1_bg", card, kept::itemCount(card) > 0);
    auto& count = showIcon("Equipment2_bg", player, held >= needed).get<TextLabel>("Account");
    count.setText(text::format("%d/%d", {held, needed}));
    // 50/50 is green and 49/50 red. The same comparison greys the icon and is the fragments' part
    // of the button's test in createUp().
    count.setColour(held >= needed ? mylib::greenColor : mylib::redColor);
    // The layout has a third slot, but only the card and the fragments are asked for.
    price->get<Widget>("Equipment3_bg").setVisible(false);
}

// --- the evolution

void PlayerGPLayer::evolve()
{
    // On failure nothing is written, answered or closed, so the user can try again.
    if (!Actions::EvolutionGpReq(card))
        return;
    writeRecord(SceneManager::getKeepData("EvolutionGpRes")["role_info"]);
    const Role role = kept::role(player);
    if (role.isEvolved()) { // else it was a late reply for somebody else, and he has been refused
        // Another tap during the celebration must not send a second request.
        evolveButton.setTouchable(false);
        celebrate();
    }
    if (answer)
        answer(role);
}

// An attribute that the server doesn't name is 0 from now on.
void PlayerGPLayer::writeRecord(const Value& told) const
{
    // The attributes are touched only if write() returns true; without this condition, a reply
    // that lacks them would set them all to 0.
    if (role_update::write(player, told, {"same_role_num", "gp_list"}))
        for (const std::string_view attribute : role_update::attributes)
            kept::role(player).set(attribute, told[attribute].number());
}

// The popup goes in the flash, and the player stands there in his new light.
void PlayerGPLayer::celebrate()
{
    ShowLayer::open()->play([this, self = weak_from_this()](Node& stand) {
        const auto effect = inMiddle(stand, cFX::createGPPlayer(player));
        // The popup may be gone before the effect ends, so the weak pointer is asked before `this`
        // is used.
        cFX::addAnimationHandleByEvent(effect, [this, self] {
            if (!self.expired())
                removeSelf();
        });
        return effect;
    });
}
