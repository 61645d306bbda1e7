// Others whose drinks the user can take: a search finds three, for half a minute. Then he has to wait, or to
// pay.
#pragma once

#include <optional>
#include <string_view>

#include "foundation/screens/basic_layer.h"
#include "foundation/user/countdown.h"

class RobbingPanel : public BasicLayer {
public:
    RobbingPanel(); // hidden at first

    void open();
    void offerRecords(Widget& button); // makes it ask for the user's past robberies
    void updateUI(std::string_view event, const Value& data) override;
    void updateTime() override;
    void takeFactory(); // as the server has told it, and who defends it

private:
    void showSearch();
    void search();
    void updateSearch(const Value& targets);
    void showTarget(Widget& place, const Value& target);
    void takeSearch(const Value& reply);
    void updateBattleTime();
    void showCooldown();
    void offerReset();

    Widget &searchButton, &secondsLabel, &priceLabel, &cooldownBox;
    Value lookedUp; // whose players were asked for: his user_info
    Countdown cooldown;
    std::optional<Countdown> choice; // while somebody can be chosen
};
