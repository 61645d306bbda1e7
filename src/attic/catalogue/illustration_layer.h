// The catalogue of players, generals and equipment: a grid whose pages are turned, for each kind of thing.
#pragma once

#include <vector>

#include "attic/catalogue/entries.h"
#include "engine/widgets/button.h"
#include "engine/widgets/image.h"
#include "engine/widgets/page_view.h"
#include "foundation/screens/basic_layer.h"

class IllustrationLayer : public BasicLayer {
public:
    IllustrationLayer();

    bool showAnew() override { return true; } // it says the same to everybody

private:
    void open(catalogue::Page chosen);
    void filter(std::size_t box);
    void list(const std::vector<Value>& entries);
    void turn(int pages);
    void showPlace();

    std::vector<Image*> tabs;
    std::vector<CheckBox*> boxes;
    PageView& grid;
    Widget& counter;
    catalogue::Page page{};
    TimerHandle appearance; // of the grid, once it has been filled
};
