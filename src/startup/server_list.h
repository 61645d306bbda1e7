// The game servers that a user can choose from, in areas. The update server of his channel knows them.
#pragma once

namespace sceneLaunchLoaing {

// Fetches the list, which takes up to 8 s, and chooses a server: the one that was chosen last, else the
// default or a recommended one. What can't be fetched leaves a list without any address. The first call loads
// the design tables, and so may throw global_data::MissingTable.
void refreshServerList();

}
