// Covers the screen from the login until the town is there: loads the large icon sheets and asks the server
// for what the town can't do without.
#pragma once

#include <memory>

#include "foundation/screens/basic_layer.h"

class LoginLoading : public BasicLayer {
public:
    static void install();                 // fills the hooks; nothing is loading yet
    static std::shared_ptr<Node> create(); // and begins
    static void enterTown();               // when the sheets are there
    static void end();                     // when the town has faded in

    // From create() to end(). Requests leave the picture alone meanwhile.
    static bool isLoginLoading();

private:
    void loaded();

    int sheetsLoaded = 0;
};
