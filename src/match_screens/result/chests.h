// Some wins against other users bring a chest. It drops and opens, and then the user chooses one of three,
// which all hold the same.
#pragma once

#include "foundation/basic_layer.h"

class Chests : public BasicLayer {
public:
    explicit Chests(const Value& content); // {item_template_id, item_count}

private:
    void open(const Value& content);
};
