// Fields of the guild's forms get their edit boxes from the code, so these have no names.
#pragma once

#include <stdexcept>

#include "engine/widgets/edit_box.h"

inline EditBox& inputIn(const Node& field)
{
    for (const auto& child : field.children())
        if (auto* const box = dynamic_cast<EditBox*>(child.get()))
            return *box;
    throw std::runtime_error(field.name() + " has no edit box");
}
