// The bar at the top right of most screens: the user's diamonds, gold and action points, with buttons for
// more.
#pragma once

#include <memory>

#include "engine/widgets/widget.h"
#include "foundation/effects/effect.h"

class cUIProperty : public Node {
public:
    static std::shared_ptr<cUIProperty> createUserPropertyOn(Node& parent);
    static bool openChargeLayer(); // asks the server first what can be bought; false when that failed

    cUIProperty();
    void onEnter() override;

private:
    void refresh();
    void settle(double step);

    std::shared_ptr<Widget> bar;
    EffectPtr snow; // at Christmas
    double age = 0;
    bool settled = false;
    std::weak_ptr<Node> seat; // on the scene, where the bar will be: above its contents, below all popups
};
