/*
 * Checks that a loader keeps its finished jobs when a run fails, repeats only the failed one, and
 * refuses to start on a thread that its jobs may need.
 */
#include "base/io/ResourceLoader.h"

#include "base/port/Exception.h"
#include "base/port/UiThread.h"

#include <gtest/gtest.h>

using namespace tarvex;

TEST(ResourceLoader, RepeatsOnlyWhatFailed) {
    ResourceLoader loader;
    int pictures = 0, sounds = 0;
    loader.Add(u"pictures", [&] { ++pictures; });
    loader.Add(u"sounds", [&] {
        if (++sounds == 1) throw port::IOException(u"none yet");
    });
    EXPECT_THROW(loader.StartLoading(), port::IOException);
    // Progress is the percentage of jobs done: pictures succeeded and sounds threw, so 1 of 2
    // gives 50.
    EXPECT_EQ(loader.Progress(), 50);
    loader.StartLoading();
    EXPECT_EQ(loader.Progress(), 100);
    EXPECT_EQ(pictures, 1);
    EXPECT_EQ(sounds, 2);
}

TEST(ResourceLoader, IsNotWaitedForByTheThreadThatItsJobsMayNeed) {
    SetUiThreadRunner([](const Job& job, bool /*wait*/) { job(); });
    const port::Finally end([] { SetUiThreadRunner(nullptr); });
    ResourceLoader loader;
    loader.Add(u"log", [] {});
    EXPECT_THROW(loader.StartLoading(), port::InvalidOperationException);
}
