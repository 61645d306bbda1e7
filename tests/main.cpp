// Runs a program's tests, from any folder: the paths in them begin at the build's.
#include <filesystem>

#include <gmock/gmock.h>

int main(int count, char** words)
{
    namespace fs = std::filesystem;
    fs::current_path(fs::read_symlink("/proc/self/exe").parent_path().parent_path());
    testing::InitGoogleMock(&count, words);
    return RUN_ALL_TESTS();
}
