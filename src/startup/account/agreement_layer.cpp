/*
 * Shows the user agreement as one long label in a scroll view with a slider tied to it, until OK
 * takes the layer away.
 */
#include "startup/account/agreement_layer.h"

#include "core/files.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/slider.h"
#include "foundation/device/game_config.h"
#include "foundation/screens/mylib.h"

namespace {

constexpr double fontSize = 22, margin = 8; // points

}

AgreementLayer::AgreementLayer()
    : BasicLayer("Read_Account.json")
{
    auto& view = get<ScrollView>("svbg/sv");
    auto& label = view.make<TextLabel>(files::read("UserAgreement.txt").value_or("用户协议暂时无法显示。"),
        TextStyle{.font = std::string(game_config::GAME_FONT), .size = fontSize},
        Size{view.size().width - 2 * margin, 0});
    // The scrolled area gets its size from the label, so this comes before placing: the label
    // hangs by its top edge at that area's height.
    view.setInnerSize(label.size());
    label.setAnchor({0, 1});
    label.setPosition(margin, view.innerSize().height);
    auto& slider = get<Slider>("svbg/s");
    mylib::bindSlide2ScrollView(slider, view);
    slider.setPercent(0);
    get<Widget>("ok").onTap([this] { removeSelf(); });
}
