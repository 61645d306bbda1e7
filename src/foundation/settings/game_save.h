// The user's settings, kept in the file "save.bin".
#pragma once

#include <array>
#include <string>

namespace cGameSave {

struct Settings {
    std::array<int, 2> cur_server{1, 1}; // area and place in the server list, both from 1
    bool bMusic = true;
    bool bSfx = true;
    bool bAutoSkill = false; // skills are released automatically in matches
    int match_speed = 1;     // 1 to 3
    std::string serverid;
};

Settings& settings(); // read from the file when first asked for
void save_record();
void reload();

}
