// Signs a player whose fragments the user has collected: who he is and what he costs, and then the reveal of
// his card.
#pragma once

#include <functional>

#include "foundation/screens/basic_layer.h"

class PlayerRecruitLayer : public BasicLayer {
public:
    // `recruited` is called before the reveal; the user's players are told anew by then.
    PlayerRecruitLayer(const Value& player, std::function<void()> recruited);

    void onEnter() override;
    void updateUI(std::string_view event, const Value& data) override;

private:
    void showPrice(const Value& row);
    void recruit();
    void teachNext();

    const Value player;
    const std::function<void()> recruited;
    Widget& commitButton;
};
