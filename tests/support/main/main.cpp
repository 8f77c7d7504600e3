#include <gmock/gmock.h>
#include <unistd.h>

#include <cstdlib>
#include <iostream>

#include "host/Files.h"
#include "tests/support/OwnProcess.h"
#include "tests/support/TempFolder.h"

namespace {

/// Passes its output on, but for the summary.
bool PassesAlone(const std::string& test) {
    const std::string command = "'" + std::filesystem::read_symlink("/proc/self/exe").string() +
                                "' --gtest_brief=1 '--gtest_filter=" + test + "' 2>&1";
    FILE* child = popen(command.c_str(), "r");
    if (!child) return false;
    char line[4096];
    while (std::fgets(line, sizeof line, child)) {
        if (!std::string_view(line).starts_with("[==") && !std::string_view(line).starts_with("[  PASSED"))
            std::cout << line;
    }
    const bool passed = pclose(child) == 0;
    std::cout << (passed ? "ok     " : "FAILED ") << test << std::endl;
    return passed;
}

class OneProcessEach : public testing::EmptyTestEventListener {
  public:
    explicit OneProcessEach(std::filesystem::path home) : home_(std::move(home)) {}

    void OnTestIterationStart(const testing::UnitTest& all, int) override {
        if (all.test_to_run_count() < 2) return;
        int failed = 0;
        for (int s = 0; s < all.total_test_suite_count(); ++s) {
            const testing::TestSuite& suite = *all.GetTestSuite(s);
            for (int t = 0; t < suite.total_test_count(); ++t) {
                const testing::TestInfo& test = *suite.GetTestInfo(t);
                if (test.should_run() && !PassesAlone(std::string(suite.name()) + "." + test.name()))
                    ++failed;
            }
        }
        std::cout << all.test_to_run_count() << " tests, " << failed << " failed" << std::endl;
        std::filesystem::remove_all(home_);
        std::_Exit(failed > 0);
    }

  private:
    std::filesystem::path home_;
};

}  // namespace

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
    if (support::needsOwnProcess)
        testing::UnitTest::GetInstance()->listeners().Append(new OneProcessEach(home.Path()));
    return RUN_ALL_TESTS();
}
