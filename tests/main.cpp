// Runs a program's tests, from any folder: the paths in them begin at the build's.
#include <cstdlib>
#include <filesystem>
#include <string>

#include <gmock/gmock.h>

// What a sanitized build asks for when it starts and when it looks for leaks.
extern "C" const char* __asan_default_options()
{
    // The leak check misreads what the graphics driver keeps for each thread if it intercepts its calls.
    return "detect_stack_use_after_return=1:intercept_tls_get_addr=0";
}

// Memory that the graphics driver and the sound library keep until the process ends.
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:libgallium\nleak:swrast_dri\nleak:libLLVM\nleak:libSDL2\nleak:libdbus\nleak:libglib\n";
}

extern "C" const char* __lsan_default_options()
{
    return "print_suppressions=0";
}

int main(int count, char** words)
{
    namespace fs = std::filesystem;
    static std::string program = fs::read_symlink("/proc/self/exe");
    words[0] = program.data(); // some tests start it anew
    fs::current_path(fs::path(program).parent_path().parent_path());
    setenv("LP_NUM_THREADS", "0", 0);         // else the software renderer starts a thread for each core
    setenv("SDL_NO_SIGNAL_HANDLERS", "1", 0); // else a signal to end only closes the window
    setenv("CLUB_CHANCE", "1", 0);            // a failure comes again; other numbers may find another one
    testing::InitGoogleMock(&count, words);
    return RUN_ALL_TESTS();
}
