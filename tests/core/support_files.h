// A package and a writable folder of their own for each test.
#pragma once

#include <filesystem>
#include <string>

#include <gtest/gtest.h>
#include <stdlib.h>

#include "core/files.h"

class FilesTest : public testing::Test {
protected:
    FilesTest()
    {
        std::string path = testing::TempDir() + "club-XXXXXX";
        folder = std::string(mkdtemp(path.data())) + "/";
        std::filesystem::create_directories(folder + "package");
        files::start(folder + "package", folder + "user");
    }
    ~FilesTest() override { std::filesystem::remove_all(folder); }

    // Puts a file into the package.
    void pack(const std::string& name, const std::string& bytes) const
    {
        const std::filesystem::path path = folder + "package/" + name;
        std::filesystem::create_directories(path.parent_path());
        files::writeExact(path, bytes);
    }

    std::string folder; // ends with "/"
};
