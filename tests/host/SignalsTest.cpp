/*
 * Raises real signals in the test process and checks that an ignored one stays ignored, that a
 * caught one is reported by Take once, and that a file over its size limit gives an exception
 * instead of ending the process.
 */
#include "host/sdl/Signals.h"

#include "host/Files.h"
#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>

namespace host::signals {
namespace {

TEST(SignalsTest, AskForTheEndOnce) {
    std::signal(SIGINT, SIG_IGN);  // as a shell leaves it in the background
    std::signal(SIGHUP, SIG_DFL);  // which nohup ignores, also for these tests
    Catch();
    EXPECT_FALSE(Take());
    std::raise(SIGINT);
    EXPECT_FALSE(Take());
    std::raise(SIGHUP);
    EXPECT_TRUE(Take());
    EXPECT_FALSE(Take());
    std::raise(SIGTERM);
    EXPECT_TRUE(Take());
    StopWatching();
}

TEST(SignalsTest, AFileThatMayNotGrowIsAnErrorOfTheWrite) {
    std::signal(SIGXFSZ, SIG_DFL);
    Catch();
    const support::TempFolder folder;
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    // Lowers just the soft limit, so it can be raised again afterwards. Writing 2000 bytes then
    // goes past 1000.
    const rlimit limit{1000, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &limit);
    EXPECT_THROW(files::Write(folder.Path().string() + "/save", std::string(2000, 'x')), std::system_error);
    setrlimit(RLIMIT_FSIZE, &before);
}

}  // namespace
}  // namespace host::signals
