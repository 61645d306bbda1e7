/*
 * Three popups lead the user from a kind of shield to buying or using one, while a countdown tells
 * how long he is still protected. choose() stores the kind in `chosen`, and the requests as well
 * as their answers work with that value. An answer changes the kept count or the end of the
 * protection, and the popups are refreshed from there. The end is kept in the data of centre();
 * setEnd() makes it the countdown that protect() and showTime() read.
 */
#include "modes/snatch/shields.h"

#include "core/text.h"
#include "engine/widgets/image.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/data/thing_ids.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "modes/snatch/god_pieces.h"
#include "protocol/actions/rivals.h"
#include "protocol/actions/user.h"

namespace snatch {

namespace {

constexpr int silver = thing_ids::silverShield, golden = thing_ids::goldenShield;
constexpr Colour silverHours{100, 240, 95}, goldenHours{245, 0, 240};

std::string ofShield(std::string_view what, int shield)
{
    // A golden shield reads the rows that end in _2, anything else those in _1: "protection_time"
    // becomes "protection_time_2" for golden.
    const std::string row = std::string(what) + (shield == golden ? "_2" : "_1");
    return global_data::god_parameter[row]["value"].text();
}

std::string_view iconOf(int shield)
{
    return shield == golden ? "Icon_Golden_Shield" : "Icon_Silver_Shield";
}

BasicLayer& popup(Scene& scene, std::string_view layout, std::initializer_list<std::string_view> closing)
{
    auto& made = scene.make<BasicLayer>(layout);
    // Closing only hides the popup as well. It stays in the scene, so the references held by
    // Shields and by the tap handlers remain good.
    made.setVisible(false);
    for (const std::string_view button : closing)
        made.get<Widget>(button).onTap([&made] { made.setVisible(false); });
    return made;
}

}

void showOnTop(Node& popup)
{
    // This pointer keeps the popup alive between detach() and add(). The parent has to be read
    // first too, since a detached node has none.
    const auto kept = popup.shared_from_this();
    Node& scene = *popup.parent();
    popup.detach();
    scene.add(kept);
    popup.setVisible(true);
}

Shields::Shields(Scene& scene, Widget& label)
    : timeLabel(label)
    , kinds(popup(scene, "Mystical_Equipment_Tips_01.json", {"Button_Close"}))
    , offer(popup(scene, "Mystical_Equipment_Tips_02.json", {"Button_Close"}))
    , confirmation(popup(scene, "Mystical_Equipment_Tips_03.json", {"Button_Close", "Button_Choose_01"}))
{
    for (const int shield : {silver, golden})
        kinds.get<Widget>(std::string(iconOf(shield)) + "/Text_02")
            .setText(ofShield("protection_time", shield));
    kinds.get<Widget>("Button_Choose_01").onTap([this] { choose(silver); });
    kinds.get<Widget>("Button_Choose_02").onTap([this] { choose(golden); });
    offer.get<Widget>("Button_Choose_01").onTap([this] { Actions::GodEquipBuyProtectionReq(chosen); });
    offer.get<Widget>("Button_Choose_02").onTap([this] { confirmUse(); });
    confirmation.get<Widget>("Button_Choose_02").onTap([this] { Actions::GodEquipUseProtectionReq(chosen); });
    setEnd(centre()["protect_end_time"]);
    showTime();
}

void Shields::open()
{
    if (kept::askItems())
        showOnTop(kinds);
}

void Shields::choose(int shield)
{
    chosen = shield;
    // The offer has a single set of widgets, named after the silver shield, and it is filled anew
    // for either kind.
    const auto& from = kinds.get<Image>(std::string(iconOf(shield)) + "/Image_Shield");
    offer.get<Image>("Icon_Silver_Shield/Image_Shield").setPicture(*from.picture());
    auto& hours = offer.get<TextLabel>("Icon_Silver_Shield/Text_04");
    hours.setText(ofShield("protection_time", shield));
    hours.setColour(shield == golden ? goldenHours : silverHours);
    offer.get<Widget>("Button_Choose_01/Label_money").setText(ofShield("protection_cost", shield));
    showCount();
    showOnTop(offer);
}

void Shields::showCount()
{
    offer.get<Widget>("Text_03").setText(text::format("%d个", {kept::itemCount(chosen)}));
}

void Shields::confirmUse()
{
    confirmation.get<Widget>("Text_01").setText(
        text::format("保护时间将延长%s小时", {ofShield("protection_time", chosen)}));
    showOnTop(confirmation);
}

void Shields::updateUI(std::string_view event, const Value& data)
{
    // The answer isn't asked which kind was bought: it is counted under `chosen`.
    if (event == "healthcenter.GodEquipBuyProtectionRes") {
        kept::changeItemCount(chosen, 1);
        showCount();
        Actions::currencyReq(Value::list());
        tips_layer::createGetCodeTips(Value::list({{{"res_id", chosen}, {"res_val", 1}}}));
    } else if (event == "healthcenter.GodEquipUseProtectionRes") {
        kept::changeItemCount(chosen, -1);
        showCount();
        // showAnew() reads the end from here, so it must be stored and not only shown.
        centre().set("protect_end_time", data["protect_end_time"]);
        setEnd(data["protect_end_time"]);
        confirmation.setVisible(false);
    }
}

// The one that he was asked about may have been used, though the answer was lost.
void Shields::showAnew()
{
    const Value end = centre()["protect_end_time"];
    // An end later than the one told before means that a shield has been used, so the question is
    // settled. This comes before setEnd(), which overwrites toldEnd.
    if (end.number() > toldEnd)
        confirmation.setVisible(false);
    setEnd(end);
    showCount();
}

// --- time

void Shields::setEnd(const Value& serverTime)
{
    toldEnd = serverTime.number();
    // With an end at 5000 and the server's clock at 1400, 3600 seconds are left. An end that has
    // passed makes no first countdown, but it does replace an existing one, which would otherwise
    // run on.
    const double seconds = serverTime.number() - cUserData::serverNow();
    if (seconds > 0 || protection) // an attack may have ended it
        protection = Countdown(seconds);
}

void Shields::showTime()
{
    if (protection)
        timeLabel.setText(Global_Config::getTimerShow(protection->left(), true));
}

}
