// The diamond shop: props, of which most cost more with each purchase of the day, and packs for VIPs that are
// sold once. vip_shop.VipShopInfoReq and diamond_shop.DiamondShopInfoReq must have been answered before.
#pragma once

#include <memory>
#include <vector>

#include "core/value.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/controls.h"

class VipShop : public BasicLayer {
public:
    // The user has come for "packs", or with true for quiz tickets: it then shows where they are sold, and
    // tells when it has closed after some were bought.
    VipShop(const Value& wanted, SceneManager::Answer onClose);

private:
    using Rows = std::vector<std::shared_ptr<Widget>>;

    void close();
    void openRecharge();
    void showPage(int tab);

    void createVIP();
    void showPack(Widget& row, int pack);
    void buyPack(Widget& row, int pack);

    void createDaoju();
    void showOffer(const Widget& row, const Value& offer) const;
    void buyOffer(const Widget& row, const Value& offer);
    void findQuizTickets(const Value& offers);

    const bool forQuizTickets;
    const SceneManager::Answer onClose;
    const int vipLevel;
    ScrollView& sview;
    Rows VipList, DaojuList; // made when their page is first shown
    Tabs tabs;
    bool needCallback = false;  // quiz tickets were bought
    double scrollToPercent = 0; // to the quiz tickets
};
