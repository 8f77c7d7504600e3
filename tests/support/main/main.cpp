#include <gmock/gmock.h>
#include <unistd.h>

#include <cstdlib>

#include "host/Files.h"
#include "tests/support/TempFolder.h"

// Every test program starts in an empty folder of its own, which is also its home: a test can't touch a
// player's saves, nor what another test left.
int main(int argc, char** argv) {
    testing::InitGoogleMock(&argc, argv);
    // Saves are written through to the disk; in memory that takes no time.
    if (access("/dev/shm", W_OK) == 0) setenv("TMPDIR", "/dev/shm", 0);
    support::TempFolder home;
    std::filesystem::current_path(home.Path());
    for (const char* name : {"HOME", "XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_CACHE_HOME"})
        setenv(name, home.Path().c_str(), 1);
    // Japanese, in which the texts are written, whoever runs the tests.
    unsetenv("LC_ALL");
    unsetenv("LC_MESSAGES");
    setenv("LANG", "ja_JP.UTF-8", 1);
    host::files::OpenDataFolder(home.Path().string());
    return RUN_ALL_TESTS();
}
