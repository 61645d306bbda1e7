/*
 * Packs a table into the stored form and back, and checks that foreign, cut or changed bytes give
 * none.
 */
#include "core/datafile.h"

#include <gtest/gtest.h>

#include "core/codecs.h"

TEST(DataFile, TablesComeBackAsTheyWere)
{
    const std::string table = R"({"100001":{"name":"詹姆","point3":[1,2]}})";
    const std::string stored = datafile::pack(table);
    EXPECT_EQ(datafile::unpack(stored), table);
    // stream() takes off the outer layer and leaves a zlib stream for the codecs.
    EXPECT_EQ(codecs::inflate(*datafile::stream(stored)), table);
}

TEST(DataFile, OtherAndDamagedFilesGiveNone)
{
    const std::string table(5000, 'x');
    const std::string stored = datafile::pack(table);
    EXPECT_EQ(datafile::unpack(""), std::nullopt);
    // A table that was never packed isn't passed through as it is.
    EXPECT_EQ(datafile::unpack(table), std::nullopt);
    EXPECT_EQ(datafile::unpack(stored.substr(0, stored.size() - 3)), std::nullopt);
    std::string changed = stored;
    changed[stored.size() / 2] ^= 0x10;
    EXPECT_EQ(datafile::unpack(changed), std::nullopt);
}
