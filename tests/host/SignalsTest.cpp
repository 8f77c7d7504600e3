#include "host/sdl/Signals.h"

#include <gtest/gtest.h>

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

}  // namespace
}  // namespace host::signals
