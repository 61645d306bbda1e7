// Where a user founds a guild: its name and sign, and who may join it.
#pragma once

#include <cstddef>

#include "engine/edit_box.h"
#include "engine/widget.h"

class CreatePage {
public:
    explicit CreatePage(Widget& page);
    CreatePage(const CreatePage&) = delete;
    CreatePage& operator=(const CreatePage&) = delete;

private:
    void wireButtons();
    void showSign();
    void showTerms();
    void changeMode();
    void changeLevel(int step);

    Value minimumLevel() const;
    double fee() const;
    void confirm();
    void found(const std::string& name);

    Widget& page;
    EditBox& name;
    int logo = 1, colour = 1;
    int mode = 1;          // 1: the guild decides on applications, 2: everybody with the level is welcome
    std::size_t level = 1; // its place among the levels that can be asked for
};
