// What layouts need to know of the pictures: how large they are, and where they lie.
#pragma once

#include <map>
#include <string>

#include "core/value.h"

struct PictureFact {
    double width = 0, height = 0;
    std::string sheet; // the ".plist" that it lies in, "" for a file of its own
    Value insets;      // left, bottom, right, top; none when it isn't made for stretching
};
using PictureFacts = std::map<std::string, PictureFact, std::less<>>;

PictureFacts readPictureFacts(const std::string& assets); // of all that the lists in assets/pictures/ have
