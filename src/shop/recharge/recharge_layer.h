// The popup in which the user buys diamonds for money. It shows the packages of this build's payment channel,
// what the first payment brings, and how far he is from the next VIP level.
//
// Whoever opens it has asked for his purchases and the server's time: cUIProperty::openChargeLayer does so.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "foundation/screens/basic_layer.h"

class RechargeLayer : public BasicLayer {
public:
    RechargeLayer();

    void updateUI(std::string_view event, const Value& data) override;

private:
    struct Package {
        Value row; // in the table vip_buy
        std::shared_ptr<Widget> node;
    };

    void showFirstGifts();
    void initView(); // also when something has changed
    void makePackages();
    std::shared_ptr<Widget> createNode(const Value& package) const;
    void UpdateNode(const Package& package) const;
    void showVip();
    void openPrivileges();

    std::vector<Package> packages;
};
