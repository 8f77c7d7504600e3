/*
 * Checks that a loader runs its jobs on a worker while the UI thread goes on with its frames,
 * keeps what succeeded when a job fails, and refuses to be waited for on the UI thread. Jobs are
 * added first, and StartLoading then runs those that are not done yet.
 */
#include "base/resources/ResourceLoader.h"

#include "tests/base/resources/Fixture.h"

using namespace tarvex;

TEST(ResourceLoader, RepeatsOnlyWhatFailed) {
    ResourceLoader loader;
    int pictures = 0, sounds = 0;
    loader.Add(u"pictures", [&] { ++pictures; });
    loader.Add(u"sounds", [&] {
        if (++sounds == 1) throw port::IOException(u"none yet");
    });
    UiThread().RunWhile([&] {
        EXPECT_THROW(loader.StartLoading(), port::IOException);
        // One of two jobs is done. The next call runs just the failed one, so pictures stays at 1.
        EXPECT_EQ(loader.Progress(), 50);
        loader.StartLoading();
    });
    EXPECT_EQ(loader.Progress(), 100);
    EXPECT_EQ(pictures, 1);
    EXPECT_EQ(sounds, 2);
}

TEST(ResourceLoader, IsNotWaitedForByTheThreadThatItsJobsMayNeed) {
    const UiThread thread;
    ResourceLoader loader;
    loader.Add(u"log", [] {});
    EXPECT_THROW(loader.StartLoading(), port::InvalidOperationException);
}

TEST_F(ResourcesTest, ResourceLoaderFillsWhatIsEmpty) {
    Package("Data/town/img.txt", "a.png");
    Package("Data/town/a.png", MakePng(4, 4));
    OpenPackaged();
    Ref<ResourceManager> package;
    Ref<int> empty, full = Make<int>(1);
    ResourceLoader loader;
    // The variables are filled during StartLoading and not here, and one that already holds a
    // value keeps it.
    loader.Add(package, u"town");
    loader.Add(empty, [] { return Make<int>(2); });
    loader.Add(full, [] { return Make<int>(2); });
    UiThread().RunWhile([&] { loader.StartLoading(); });
    ASSERT_TRUE(package && empty);
    EXPECT_EQ(package->img.size(), 1u);
    EXPECT_EQ(*empty, 2);
    EXPECT_EQ(*full, 1);
}
