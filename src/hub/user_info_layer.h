// The user's profile: his portrait, name, id and club, how far he has come, and his guild; with the ways to
// his settings. Whoever opens it has asked for his experience before and, when he is in a guild, for that.
#pragma once

#include "foundation/screens/basic_layer.h"

class UserInfoLayer : public BasicLayer {
public:
    UserInfoLayer();

private:
    void wireButtons();
    void showId();
    void showProgress();
    void showGuild();

    void choosePortrait();
    void quitGuild();
};
