// A package with only the tables that a test writes, and those without which nothing loads.
#pragma once

#include <string>
#include <string_view>

#include "core/datafile.h"
#include "core/support_files.h"

class TablesTest : public FilesTest {
protected:
    TablesTest()
    {
        for (const std::string_view file :
            {"playerlist_pve", "player_data", "skill", "general_player_mapping"})
            table(file, "{}");
        table("avatar", R"({"1": {}})");
        table("censor", R"({"FORBIDDEN": {"TEXT": []}})");
    }

    void table(std::string_view file, std::string_view json) const
    {
        pack(std::string(file) + ".txt", datafile::pack(json));
        files::forget();
    }
};
