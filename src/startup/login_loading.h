// Covers the screen from the login until the town is there: loads the large icon sheets and asks the server
// for what the town can't do without.
#pragma once

#include <memory>

#include "foundation/basic_layer.h"

class LoginLoading : public BasicLayer {
public:
    static std::shared_ptr<Node> create(); // and begins
    static void enterTown();               // when the sheets are there

    // From then until the town has faded in, and tells us so. Requests leave the picture alone meanwhile.
    static inline bool isLoginLoading = false;

private:
    void loaded();

    int sheetsLoaded = 0;
};
