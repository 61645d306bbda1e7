// The popup that reveals what the user has just received, one by one, and then lets him close it:
//
//     stage::runningScene()->add(get_gift_layer::create({{"items", rewards}}), 999);
#pragma once

#include <memory>
#include <vector>

#include "engine/stage/stage.h"
#include "engine/widgets/widget.h"
#include "foundation/icons/icon_manager.h"

class get_gift_layer : public Layer {
public:
    // `items` is a list of {res_id, res_val}; or `item_info` is {item_template_id, item_count}.
    static std::shared_ptr<get_gift_layer> create(const Value& rewards);
    explicit get_gift_layer(const Value& rewards);

    void onEnter() override;

private:
    void reveal();
    void complete();

    const std::shared_ptr<Widget> root;
    std::vector<IconManager::Gift> gifts; // until their reveal begins
    bool revealed = false;
};
