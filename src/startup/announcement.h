// What the publisher tells the users at the login.
#pragma once

#include <string_view>

#include "foundation/screens/basic_layer.h"

// Asks for this channel's announcement and goes on. It is shown as soon as it is there, over whatever scene
// runs then; where there is none, nothing happens.
void requestAnnouncement();

class gamePostLayer : public cUIBaseLayer {
public:
    explicit gamePostLayer(std::string_view text);
};
