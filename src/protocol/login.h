// The later steps of a login. The dispatcher takes them when the server has answered the earlier ones.
#pragma once

namespace cNetwork {

void loginGameServer();
void connect2GameServerSuccessfully(); // shows the loader, which leads into the town

}
