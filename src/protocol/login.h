// The steps of a login that the server's replies lead to.
#pragma once

namespace cNetwork {

void loginGameServer();
void connect2GameServerSuccessfully(); // the user enters the game: the loader goes on from here

}
