#include "match_screens/result/chests.h"

#include <string>

#include "foundation/effects/effects.h"
#include "foundation/get_gift_layer.h"
#include "foundation/tips_layer.h"

namespace {

constexpr int chests = 3;

}

Chests::Chests(const Value& content)
    : BasicLayer("Gift.json")
{
    auto& gifts = get<Widget>("Panel_Gifts");
    gifts.setVisible(false);
    for (int n = 1; n <= chests; ++n)
        get<Widget>("Button_Gift_" + std::to_string(n)).onTap([this, content] { open(content); });
    const EffectPtr dropping = inMiddle(*this, cFX::createBattleBox());
    cFX::addAnimationEndEventHandle(dropping, [&gifts] { gifts.setVisible(true); });
}

void Chests::open(const Value& content)
{
    const auto found = get_gift_layer::create({{"item_info", content}});
    auto& icon = found->get<Widget>("Equipment");
    icon.get<Widget>("Account").setText("X" + content["item_count"].text());
    tips_layer::explainWhileHeld(icon, content["item_template_id"]);
    parent()->add(found, 1);
    removeSelf();
}
