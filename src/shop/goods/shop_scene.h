// A shop for goods: the league's, and those that take what the user earns in the arena, on the back-to-back
// ladder, with the quiz and in his guild. One enters them by sceneShop::tryEnterShop.
#pragma once

#include <memory>
#include <vector>

#include "engine/widgets/scroll_view.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/basic_scene.h"
#include "protocol/mode_entries.h"
#include "shop/goods/goods_cell.h"

class ShopScene : public BasicScene {
public:
    explicit ShopScene(const Value& kind); // a number of sceneShop::SHOP_TYPE

    void updateUI(std::string_view event, const Value& data) override;
    bool showAnew() override;
    void onEnter() override;

private:
    void showHead();
    void showFreeRefreshes();
    void updateHonor();
    void refleshAllItemStatus();
    void recreateItemList(const Value& goods);
    void offer(GoodsCell& cell);

    void showDetail(const Value& goods);
    std::shared_ptr<Node> detailOf(const Value& goods);
    void buy(const Value& goods);
    void offerRefresh();
    void refresh();
    void close();

    const sceneShop::SHOP_TYPE kind;
    BasicLayer& layer;
    ScrollView& list;
    Widget& label_honor;                   // how much he has of what one pays with here
    const std::shared_ptr<Widget> pattern; // of all cells
    std::vector<std::unique_ptr<GoodsCell>> cells;
    Value renewed; // the goods that he has asked for, until the server tells of all anew
};
