// The bag: what the user has, and what he can do with each thing. He uses it, looks at it or sells it.
#pragma once

#include <memory>
#include <vector>

#include "engine/widgets/scroll_view.h"
#include "foundation/effects/effect.h"
#include "foundation/screens/basic_layer.h"

class PropsFactoryLayer : public BasicLayer {
public:
    PropsFactoryLayer();
    void updateUI(std::string_view event, const Value& data) override;
    bool showAnew() override;

private:
    void makeCells();
    void listenToCells();
    void refreshUI();

    void showInfo(std::size_t place);

    void use();
    void view();
    void showSellLayer();

    void showChange();

    Value entries; // of all that the user has
    ScrollView& grid;
    const std::shared_ptr<Widget> detail;
    std::vector<Widget*> cells; // the first entries.size() are filled
    std::size_t selected = 0;   // counted from 1
    EffectPtr mark;             // on the selected cell
};
