#pragma once

#include "base/io/JarWriter.h"
#include "base/io/RecordStore.h"
#include "base/port/Config.h"
#include "base/port/JThread.h"
#include "base/port/UiThread.h"
#include "base/resources/ResourceManager.h"
#include "host/Assets.h"
#include "host/Files.h"
#include "host/Images.h"
#include "host/Program.h"
#include "tests/support/TempFolder.h"

#include <gmock/gmock.h>

#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace tarvex {

/// Every pixel tells the seed and its place, so that none can be mixed up.
inline host::Bitmap MakePattern(int width, int height, int seed) {
    host::Bitmap bitmap{width, height, {}};
    // The bitmap takes its rows from the bottom up, while HasPattern reads them back from the top
    // down.
    for (int y = height - 1; y >= 0; y--) {
        for (int x = 0; x < width; x++)
            bitmap.pixels.push_back({static_cast<std::uint8_t>(seed), static_cast<std::uint8_t>(x),
                                     static_cast<std::uint8_t>(y), 255});
    }
    return bitmap;
}
inline Bytes MakePng(int width, int height, int seed = 1) {
    return host::images::EncodePng(MakePattern(width, height, seed));
}
// Seed 1 at (2, 3) is 0xFF010203. Seed, x and y must stay below 256, or they run into the next
// byte and no longer equal what MakePattern has cut to a byte.
inline int PatternAt(int seed, int x, int y) {
    return 0xFF << 24 | seed << 16 | x << 8 | y;
}
inline bool HasPattern(const Image& image, int width, int height, int seed) {
    if (image.GetWidth() != width || image.GetHeight() != height) return false;
    const std::vector<int> pixels = image.GetARGBPixels(0, 0, width, height);
    if (std::ssize(pixels) != width * height) return false;
    for (int y = 0; y < height; y++) {
        for (int x = 0; x < width; x++) {
            if (pixels[static_cast<std::size_t>(y * width + x)] != PatternAt(seed, x, y)) return false;
        }
    }
    return true;
}

inline Bytes ToBytes(std::string_view text) {
    return {text.begin(), text.end()};
}

// The members are ready before the constructor's body runs, so the folder exists when the program
// opens its data folder. They end in reverse order: the changed settings first, the folder last.
class ResourcesTest : public testing::Test {
  protected:
    ResourcesTest() {
        host::program::StartHeadless(64, 64);
        host::files::OpenDataFolder((folder_.Path() / "save").string());
        RecordStore::Setup();
    }

    /// A packaged file.
    void Package(const std::string& name, std::string_view content) {
        host::files::Write((folder_.Path() / "content" / name).string(), content);
    }
    void Package(const std::string& name, const Bytes& content) {
        host::files::Write((folder_.Path() / "content" / name).string(), content);
    }
    void OpenPackaged() { host::assets::Open((folder_.Path() / "content").string()); }

    support::TempFolder folder_;
    const Temporarily<bool> quiet_{Config::PRINT, false};
    const Temporarily<int> frame_{Config::checkCount_, 100};
};

/// While it lives, this thread is the UI thread and runs the jobs of others only in its frames.
class UiThread {
  public:
    UiThread() {
        // The runner is set once for the whole process and finds the shared queue by itself, so
        // later objects only open the queue again.
        static const bool isRunner = [] {
            SetUiThreadRunner([](const Job& job, bool) { Jobs::Get().Run(job); });
            return true;
        }();
        Jobs::Get().isOpen = isRunner;
    }
    ~UiThread() {
        {
            // The order matters. Closing first lets no new job into the queue, and emptying it
            // then frees the threads that wait for theirs. Only after that can StopAll see them
            // end.
            const std::scoped_lock lock(Jobs::Get().mutex);
            Jobs::Get().isOpen = false;
        }
        while (RunFrame()) {
        }
        // What still works would use what ends with the program.
        EXPECT_TRUE(JThread::StopAll(60'000));
        JThread::AllowAll();
    }

    /// One job a frame. False when there was none.
    bool RunFrame() {
        Jobs& jobs = Jobs::Get();
        std::unique_lock lock(jobs.mutex);
        if (!jobs.changed.wait_for(lock, std::chrono::milliseconds(1), [&] { return !jobs.queue.empty(); }))
            return false;
        // The job runs under the lock and before it is removed. What it refers to lives in the
        // waiting thread's Run, which cannot go on until the lock is free.
        jobs.queue.front()();
        jobs.queue.pop_front();
        jobs.changed.notify_all();
        return true;
    }
    /// Runs frames until the work on another thread has ended, and returns how many had something to do.
    int RunWhile(const std::function<void()>& work) {
        int frames = 0;
        std::atomic<bool> done = false;
        const JThread worker([&] {
            // Set even when the work throws, or the loop below would never end.
            const Finally end([&] { done = true; });
            work();
        });
        worker.Start();
        while (!done)
            frames += RunFrame();
        worker.Join();
        return frames;
    }

  private:
    /// Threads may outlive the test that started them.
    struct Jobs {
        std::mutex mutex;
        std::condition_variable changed;
        std::deque<Job> queue;
        bool isOpen = false;
        // The thread that first asks for the queue counts as the UI thread from then on, so this
        // has to be the one that runs the frames.
        const std::thread::id thread = std::this_thread::get_id();

        static Jobs& Get() {
            // Never deleted, so that a late thread still finds a valid lock while the program
            // ends.
            static Jobs& jobs = *new Jobs;
            return jobs;
        }
        void Run(const Job& job) {
            // Needed for jobs that ask for a further job: RunFrame holds the lock while they run,
            // so queueing here would block for good.
            if (std::this_thread::get_id() == thread) {
                job();
                return;
            }
            std::unique_lock lock(mutex);
            if (!isOpen) {
                job();
                return;
            }
            bool done = false;
            // References are enough, because this call does not return before the job is done.
            queue.push_back([&] {
                job();
                done = true;
            });
            changed.notify_all();
            changed.wait(lock, [&] { return done; });
        }
    };
};

}  // namespace tarvex
