// The bag: what the user has, and what he can do with each thing. He uses it, looks at it or sells it.
#pragma once

#include <memory>
#include <vector>

#include "engine/scroll_view.h"
#include "foundation/basic_layer.h"
#include "foundation/effects/effect.h"

class PropsSaleLayer;

class PropsFactoryLayer : public BasicLayer {
public:
    explicit PropsFactoryLayer(const Value& items); // {item_info_vec}, as it is kept
    void updateUI(std::string_view event, const Value& data) override;

private:
    void makeCells();
    void listenToCells();
    void refreshUI();

    void showInfo(std::size_t place);

    void use();
    void view();
    void showSellLayer();

    void receive(const Value& id, double count);
    void showAnew();

    const Value entries = Value::list(); // the kept records, in a list of the bag's own
    ScrollView& grid;
    const std::shared_ptr<Widget> detail;
    std::vector<Widget*> cells; // the first entries.size() are filled
    std::size_t selected = 0;   // counted from 1
    EffectPtr mark;             // on the selected cell
    std::weak_ptr<PropsSaleLayer> sale;
};
