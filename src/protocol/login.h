// The later steps of a login. The dispatcher takes them when the server has answered the earlier ones.
#pragma once

namespace cNetwork {

void loginGameServer();
void connect2GameServerSuccessfully(); // shows the loader, which leads into the town

// Tries once to log in again over a new connection, for at most so many seconds, and says nothing about it.
bool takeBack(double limit);

}
