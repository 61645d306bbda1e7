/*
 * Runs a player's training: his tier's lessons as buttons beside him, the chosen one in detail on
 * the page. showTier() works out the tier from his record and redraws everything, ending in
 * choose(), which leads on to showLesson() and showDone(). train() and breakThrough() send a
 * request and write the reply into the record; a lesson then updates only what it touches, while a
 * breakthrough draws the new tier after its flash. Replies about something else end in askAnew().
 */
#include "players/training/player_lesson_page.h"

#include <algorithm>
#include <string>
#include <utility>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/device/game_config.h"
#include "foundation/device/shader.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/game_common.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/user_data.h"
#include "players/attribute_names.h"
#include "players/role_update.h"
#include "players/training/player_lesson_success.h"
#include "protocol/actions/items.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"
#include "tutorial/guide_overlay.h"

namespace {

constexpr Colour enough{255, 255, 255};
constexpr Vec2 readyPlace{15, -15}; // from the middle of a lesson's button
constexpr int materialSlots = 3;

constexpr std::array<std::array<std::string_view, 2>, 3> attributeRows{
    {{"Label_01", "Label_02"}, {"Label_03", "Label_04"}, {"Label_05", "Label_06"}}};

// How the way out of a tier looks.
struct TierLook {
    // The look holds from the tier after the previous entry's up to this one.
    int last; // tier that looks like this
    std::string_view ready, button, segment;
};
// Has to stay sorted by `last`, since lookOf() does a binary search. Tiers 4 to 6 share the third
// entry.
constexpr std::array<TierLook, 5> tierLooks{{
    {1, "tupo_bai", "Button-Add-Training-Gray-Normal-ip.png",
        "Training-Breakthrough-Debris-Gray-Progressive-ip.png"},
    {3, "tupo_lv", "Button-Add-Training-Green-Normal-ip.png",
        "Training-Breakthrough-Debris-Green-Progressive-ip.png"},
    {6, "tupo_lan", "Button-Add-Training-Blue-Normal-ip.png",
        "Training-Breakthrough-Debris-Blue-Progressive-ip.png"},
    {10, "tupo_zi", "Button-Add-Training-Violet-Normal-ip.png",
        "Training-Breakthrough-Debris-Violet-Progressive-ip.png"},
    {15, "tupo_cheng", "Button-Add-Training-Orange-Normal-ip.png",
        "Training-Breakthrough-Debris-Orange-Progressive-ip.png"},
}};

const TierLook& lookOf(int tier)
{
    // Finds the first entry whose `last` is not below the tier: 5 gives the entry of 6. Higher
    // tiers are cut to the last entry, as the search would otherwise run past the end and be
    // dereferenced there.
    return *std::ranges::lower_bound(tierLooks, std::min(tier, tierLooks.back().last), {}, &TierLook::last);
}

void write(TextLabel& label, std::string_view text, Colour colour)
{
    label.setText(text);
    label.setColour(colour);
}

// Clearing the pointer matters as much as removing the effect: showProgress() makes a new one only
// when it is null, and showMarker() tests it too.
void remove(EffectPtr& effect)
{
    if (effect)
        effect->removeSelf();
    effect = nullptr;
}

std::string iconOf(const Value& row)
{
    return std::string(game_config::PATH_TRAIN_ICON) + row["icon"].text();
}

}

// The lesson buttons and the breakthrough belong to the screen's own layout, not to this page, so
// they stay visible while another page is open.
PlayerLessonPage::PlayerLessonPage(TeamPlayerInfo& owner)
    : PlayerPage(owner, "New_Info_ScrollView_02.json")
    , trench(owner.get<Widget>("Icon_Training_Trench_Background"))
    , breakthroughButton(trench.get<Button>("Training_Blue_Normal"))
{
    mylib::clippingcircleShader(
        layout->get<Image>("Player_Tianfu_Back_01/Icon_Skill_Demo"), cShader::playerMask);
    for (int part = 1; part <= lessons::parts; ++part) {
        auto& button = trench.get<Widget>(text::format("Player_Tianfu/Player_Tianfu_Back_%02d", {part}));
        auto& icon = button.get<Image>("Icon_Skill_Demo");
        mylib::clippingcircleShader(icon, cShader::playerMask);
        // Added in the order of the parts, which spotOf() relies on. Both signs are made once
        // here, and showSpot() only switches them on and off.
        spots.push_back({button, icon, inMiddle(icon, std::make_shared<Image>("Train.png")),
            inMiddle(button, cFX::createPlayerCenter("kezhuangbei_+"), readyPlace)});
        button.onTap([this, part] {
            // A tap may come while another page is open. choose() then leaves the new marker
            // hidden, and choosePage() turns it on.
            choose(part);
            screen.choosePage(TeamPlayerInfo::lesson);
            closeSources();
        });
    }
    breakthroughButton.onTap([this] { breakThrough(); });
    layout->get<Widget>("Button_Train").onTap([this] { train(); });
    // Has to come last: it draws on all four spots.
    showTier();
}

Value PlayerLessonPage::lessonRow(int part) const
{
    // Depends on the current tier, so the same part gives another row once `tier` has changed.
    return lessons::row(lessons::idOf(screen.database, part, tier.number));
}

const PlayerLessonPage::Spot& PlayerLessonPage::spotOf(int part) const
{
    // Takes parts 1 to 4. The breakthrough has no spot, and at() throws for it.
    return spots.at(std::size_t(part) - 1);
}

void PlayerLessonPage::showMarker(bool on)
{
    // There is no marker before the first choose().
    if (xuanzhongFx)
        xuanzhongFx->setVisible(on);
}

// Who has broken through meanwhile begins the next tier with its first lesson.
void PlayerLessonPage::takeOver(const PlayerLessonPage& before)
{
    if (tier.number != before.tier.number)
        return;
    choose(before.chosen);
    // Opens the popup anew from this page's own materials, so it shows the count held now and not
    // that of the old screen. It is matched by item and stays closed if the lesson no longer needs
    // that one.
    if (const auto sources = before.bookout.lock())
        for (const lessons::Material& material : lessons::materials(lessonRow(chosen)))
            if (material.id == sources->item)
                openSources(material);
}

// --- beside the player

void PlayerLessonPage::showTier()
{
    // Comes first, as all rows and looks below are found through the tier.
    tier = lessons::tierOf(screen.myinfo());
    closeSources();
    // Its clip depends on the tier, and showProgress() would keep an effect that is still there.
    remove(xunlianupFx);
    for (int part = 1; part <= lessons::parts; ++part)
        showSpot(part);

    const TierLook& look = lookOf(tier.number);
    breakthroughButton.setPicture(look.button);
    // The pressed state needs the picture too, or a tap would show that of another tier.
    breakthroughButton.setPicture(Button::State::pressed, look.button);
    for (int part = 1; part <= lessons::parts; ++part)
        trench.get<Image>(text::format("Progressive_%02d", {part})).setPicture(look.segment);
    screen.get<Image>("Background/Players_Details_New_Title_Background/Name_Quality_Gray")
        .setPicture(IconManager::title_rank_img(tier.number));
    showProgress();
    choose(1);
}

void PlayerLessonPage::showSpot(int part)
{
    const Spot& spot = spotOf(part);
    const Value row = lessonRow(part);
    const bool done = tier.done[std::size_t(part) - 1];
    spot.icon.setPicture(iconOf(row));
    spot.undone->setVisible(!done);
    spot.canTake->setVisible(!done && lessons::isReady(row, screen.myinfo()));
}

void PlayerLessonPage::showProgress()
{
    // In the highest tier a complete set is not `ready`, since no tier follows.
    const bool highest = tier.number == lessons::highestTier, ready = tier.isComplete() && !highest;
    // The segments tell how many lessons are done, not which: with parts 1 and 3 done, segments 1
    // and 2 light up.
    for (int part = 1; part <= lessons::parts; ++part)
        trench.get<Widget>(text::format("Progressive_%02d", {part})).setVisible(part <= tier.lessonsDone());
    trench.get<Image>("ArtText_Lockable")
        .setPicture(highest ? "ArtText-Training-White-Accomplish-ip.png"
                : ready     ? "ArtText-Training-White-Breakthrough-ip.png"
                            : "ArtText-Training-Breakthrough-Lockable-ip.png");
    // Below the highest tier the button takes taps even when lessons are missing, and
    // breakThrough() then says so.
    breakthroughButton.setTouchable(!highest);
    // Called after each lesson as well, so it must not add a second effect over the first.
    if (ready && !xunlianupFx)
        xunlianupFx = inMiddle(screen.root(), cFX::createPlayerCenter(lookOf(tier.number).ready));
}

void PlayerLessonPage::choose(int part)
{
    chosen = part;
    for (int other = 1; other <= lessons::parts; ++other)
        spotOf(other).button.setZ(other == part); // its effects reach over the others
    // The marker hangs on one button, so it is made anew for the next one instead of being moved.
    remove(xuanzhongFx);
    xuanzhongFx = inMiddle(spotOf(part).button, cFX::createPlayerCenter("xuanzhong"), {0, 1});
    // A new effect is visible at first, and choose() also runs while another page is open.
    showMarker(screen.page() == TeamPlayerInfo::lesson);
    showLesson();
}

// --- the chosen lesson

void PlayerLessonPage::showLesson()
{
    const Value row = lessonRow(chosen);
    const auto& look = IconManager::playerBorder(tier.number);
    const std::string name = row["name"].text();
    layout->get<Image>("Player_Tianfu_Back_01/Icon_Skill_Demo").setPicture(iconOf(row));
    write(layout->get<TextLabel>("Panel_Text/Title"), name.empty() ? "暂时无配置" : name, look.color);
    write(screen.header.get<TextLabel>("player_name_Plus"), look.p, look.color);
    write(trench.get<TextLabel>("Label"), lessonRow(lessons::breakthrough)["name"].text(), look.color);

    const bool highest = tier.number == lessons::highestTier;
    layout->get<Widget>("Panel_Text/Text_04").setVisible(!highest);
    layout->get<Widget>("Panel_Text/Text_09").setVisible(highest);
    // The next tier takes its title from the name of its breakthrough: position 2 in tier 3 reads
    // row 205004. The highest tier has no such row to read.
    if (!highest) {
        const Value next = lessons::idOf(screen.database, lessons::breakthrough, tier.number + 1);
        write(layout->get<TextLabel>("Panel_Text/Text_05"), lessons::row(next)["name"].text(),
            IconManager::title_color(tier.number + 1));
    }
    const double level = row["prelevel"].number();
    write(layout->get<TextLabel>("Panel_Text/Text_03"), text::number(level),
        screen.myinfo().level() >= level ? enough : mylib::redColor);
    showAttributes(row);
    showDone(tier.done[std::size_t(chosen) - 1]);
}

void PlayerLessonPage::showAttributes(const Value& row)
{
    // Shared by both loops below, so the second goes on where the first has stopped.
    std::size_t line = 0;
    const auto show = [&](std::string_view name, const std::string& value) {
        layout->get<Widget>("Panel_Text/" + std::string(attributeRows[line][0])).setText(name);
        layout->get<Widget>("Panel_Text/" + std::string(attributeRows[line][1])).setText(value);
        ++line;
    };
    // Takes at most three attributes, in the order of the name list, and skips those that do not
    // grow.
    for (const auto& [attribute, name] : players::attributeNames)
        if (const double more = row[attribute].number(); more > 0 && line < attributeRows.size())
            show(name, "+" + text::number(more));
    // Empties the rows left over, or the texts of the lesson shown before would remain: with two
    // attributes the third row is cleared.
    while (line < attributeRows.size())
        show("", "");
}

void PlayerLessonPage::showDone(bool done)
{
    for (const std::string_view part : {"Slice9_Data_Background", "Panel_Text/Text_08",
             "Panel_Text/Blue_Background", "Button_Train", "Dark_Background_02"})
        layout->get<Widget>(part).setVisible(!done);
    layout->get<Widget>("Panel_Text/Image_Finish").setVisible(done);
    // All slots go dark first, because the lesson before may have used more of them.
    // showMaterials() lights those that are needed.
    for (int slot = 1; slot <= materialSlots; ++slot)
        layout->get<Widget>(text::format("Equipment%d_bg", {slot})).setVisible(false);
    if (done)
        return;
    const Value row = lessonRow(chosen);
    game_common::showPrice(layout->get<TextLabel>("Slice9_Data_Background/Coins_Number"),
        row["price"].number(), cUserData::user().gold);
    showMaterials(row);
}

void PlayerLessonPage::showMaterials(const Value& row)
{
    // Counts the materials found, not the columns of the row, so the slots fill without gaps. A
    // row has at most three materials, as many as there are slots.
    int slot = 0;
    for (const lessons::Material& material : lessons::materials(row)) {
        auto& icon = layout->get<Widget>(text::format("Equipment%d_bg", {++slot}));
        icon.setVisible(true);
        IconManager::loadItem(icon, material.id);
        // With 3 held and 5 needed it shows 3/5 in red.
        write(icon.get<TextLabel>("Account"), text::format("%d/%d", {material.held, material.needed}),
            material.held >= material.needed ? enough : mylib::redColor);
        // Captures the material by value, since the vector is gone when the tap comes.
        icon.onTap([this, material] { openSources(material); });
    }
}

void PlayerLessonPage::openSources(const lessons::Material& material)
{
    // Only one popup is open at a time, and the old one goes even if the map cannot be had and no
    // new one follows.
    closeSources();
    if (SceneManager::getKeepData("JRVStageMapRes") || Actions::JRVStageMapReq()) {
        const auto sources = std::make_shared<BookOut>(material.id, material.held);
        add(sources);
        bookout = sources;
    }
}

void PlayerLessonPage::closeSources()
{
    // The popup can remove itself with its own button, so the weak pointer may already be empty.
    if (const auto popup = bookout.lock())
        popup->removeSelf();
    bookout.reset();
}

// --- training

// Whether the user has the gold for it is the server's to say.
void PlayerLessonPage::train()
{
    const Value row = lessonRow(chosen);
    if (screen.myinfo().level() < row["prelevel"].number())
        return tips_layer::createFadeTips("球员等级不足");
    for (const lessons::Material& material : lessons::materials(row))
        if (material.held < material.needed)
            return tips_layer::createFadeTips("单项训练材料不足");
    // A failed request changes neither the record nor the page.
    if (!Actions::PracticeRoleReq(row["apart"], row["level"], screen.id))
        return;

    const Value reply = SceneManager::getKeepData("role.PracticeRoleRes");
    Actions::currencyReq(Value::list());
    // The kept reply has to name the same part and level as the request before anything of it is
    // used.
    const bool isThisOne = reply["apart"].number() == row["apart"].number()
        && reply["level"].number() == row["level"].number();
    if (!isThisOne)
        Actions::RoleInfoReq();
    // Short-circuits, so the record in a reply about another lesson is never written.
    if (!isThisOne || !role_update::write(screen.id, reply["role_info"], role_update::attributes))
        return askAnew();
    const Role role = screen.myinfo();
    // A player without lessons may have no list yet, and the push below needs one in the record to
    // land in.
    if (role.lessons().empty())
        role.set("practice_list", Value::list());
    role.lessons().push({{"apart", row["apart"]}, {"level", row["level"]}});
    // Lowers the kept counts here, since this path does not ask for the items again.
    lessons::consume(row);
    showTraining(row);
}

void PlayerLessonPage::showTraining(const Value& row)
{
    // Sets the one flag instead of calling showTier(), which would choose the first lesson and
    // take the user away from the one just finished.
    tier.done[std::size_t(row["apart"].integer()) - 1] = true;
    const Spot& spot = spotOf(chosen);
    spot.undone->setVisible(false);
    spot.canTake->setVisible(false);
    celebrate(spot.button);

    // Makes the stamp visible before it is animated.
    showDone(true);
    auto& stamp = layout->get<Widget>("Panel_Text/Image_Finish");
    stamp.setScale(3);
    // Drops from three times its size to 0.7, springs to 1.2 and settles at 1, in 0.26 seconds
    // together.
    stamp.run(act::sequence({act::scaleTo(0.1, 0.7), act::scaleTo(0.08, 1.2), act::scaleTo(0.08, 1)}));
    // Needs the flag set above: after the fourth lesson this is what announces the breakthrough.
    showProgress();
    screen.showPower(TeamPlayerInfo::Power::celebrated);
    screen.showAttributes();
}

// The words reach from the lesson as far as the next one and the way through, so they stand over these, and
// those of the lesson before go.
void PlayerLessonPage::celebrate(const Widget& lesson)
{
    Widget& root = screen.root();
    const Vec2 place = root.ownPoint(onScreen(lesson).centre());
    // The place is counted from the root's middle: a button at (300, 200) in a root of 1136 by 640
    // gives (-268, -120).
    cFX::playAlone(root, cFX::createPlayerCenter("xunlianchenggong", cFX::once),
        place - Vec2{root.size().width / 2, root.size().height / 2}, 1);
}

// The server has told of another player or lesson, as after a time-out: only it knows what has been done. The
// players have been asked for anew already.
void PlayerLessonPage::askAnew()
{
    // Asked for before the redraw, so that the readiness of the lessons rests on the newer counts.
    Actions::PracticeInfoReq();
    screen.tellRoster();
    showTier();
    screen.showPower(TeamPlayerInfo::Power::shown);
    screen.showAttributes();
}

void PlayerLessonPage::breakThrough()
{
    // Set from the reply until the flash reports back. In that time the page still holds the old,
    // complete tier, so a second tap would pass the next check and send another request.
    if (breaking)
        return;
    if (!tier.isComplete())
        return tips_layer::createFadeTips("单项训练还未全部完成");
    // Read while the old tier is still set; the success screen needs this row after the tier has
    // moved on.
    const Value row = lessonRow(lessons::breakthrough);
    Actions::currencyReq(Value::list());
    if (!Actions::BreakThroughRoleReq(row["apart"], row["level"], screen.id))
        return;
    const Value told = SceneManager::getKeepData("role.BreakThroughRoleRes");
    if (!role_update::isAbout(screen.id, told))
        return askAnew();
    screen.myinfo().set("practice_list", told["practice_list"].copy());
    // Copied between the two writes: it has the new list of lessons but still the old attributes,
    // which the success screen gets beside the new ones.
    const Value before = screen.myinfo().copy();
    role_update::write(screen.id, told, role_update::attributes);
    screen.showPower(TeamPlayerInfo::Power::shown);
    screen.tellRoster(); // now, since the user may leave before the flash has ended

    breaking = true;
    const auto flash = cFX::topoSuccess_bai();
    // `before` and `row` are captured by value, because the event comes after this method has
    // returned.
    cFX::addAnimationHandleByEvent(flash, [this, before, row] {
        // Only the first event finds `breaking` set, and the exchange clears it at once, so the
        // success screen opens once and the button works again.
        if (std::exchange(breaking, false)) // it may have several events
            showBreakthrough(before, row);
    });
    inMiddle(screen, flash, {}, 1);
}

void PlayerLessonPage::showBreakthrough(const Value& before, const Value& row)
{
    screen.showAttributes();
    // The new tier is drawn only now, after the flash, so the old one stays in view while that
    // plays. It has to precede the cover, which then lies over a finished page.
    showTier();
    screen.cover(std::make_shared<PlayerLessonSuccess>(screen.root(), before, screen.myinfo(), row));
}
