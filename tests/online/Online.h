#pragma once

#include "base/port/strings/JString.h"
#include "host/Files.h"
#include "online/client/TfTarvexService.h"
#include "tests/framework/engine/Game.h"
#include "tests/online/StandIn.h"
#include "tests/support/OwnProcess.h"
#include "tests/support/PackedContent.h"
#include "tests/support/PrintText.h"

#include <gmock/gmock.h>

#include <future>

namespace tarvex::framework {

using support::StandIn;

// The assignment runs while the program's globals are initialised, so including this header is
// enough to set the flag before main.
inline const bool kEachInItsOwnProcess = support::needsOwnProcess = true;

inline Bytes BytesOf(std::string_view text) {
    return {text.begin(), text.end()};
}

inline std::string StringOf(ByteView bytes) {
    return {bytes.begin(), bytes.end()};
}

/// A game on the framework whose services are a stand-in.
class Online : public testing::Test {
  protected:
    // Clients that honour no_proxy then go straight to the local server, even on a machine set up
    // with a proxy.
    Online() { setenv("no_proxy", "*", 1); }
    ~Online() override { Quit(); }

    /// Starts the program, again if it runs, up to the point where the boot form has initialised the hub.
    void Launch(const std::string& settings = "") {
        Quit();
        for (const char* file : {"component.bytes", "system.bytes", "tarvexlib.bytes", "language.dat"})
            Package(std::string("Data/") + file,
                    StringOf(host::files::Read(support::PackedContent() + "/Data/" + file).value()));
        // The caller's lines come last, so a key given again, such as networkLevel = 2, replaces
        // the one above.
        Package("SerializedObjects/TarvexServiceInterface.txt",
                "publicHost = " + server_.Url() + "\nnetworkLevel = 0\n" + settings);
        host::assets::Open(content_.Path().string());
        TfTarvexService::BindClasses();
        game_.emplace();
        Hub().Init(100, TfSaveManager::GetInstance()->System()->sysBins[TfSystemData::SYSBIN_TARVEX_SERVICE]);
    }
    /// And through the steps of the start, whose requests are forgotten.
    void Boot(const std::string& settings = "") {
        Launch(settings);
        OnWorker([] { Hub().Start(); });
        server_.TakeScripts();
    }
    void Quit() {
        if (game_) game_->Terminate();
        game_.reset();
    }
    void Package(const std::string& name, std::string_view bytes) {
        host::files::Write((content_.Path() / name).string(), bytes);
    }

    static TfTarvexService& Hub() { return TfTarvexService::GetInstance(); }
    Text Url(const std::string& path) const { return Text::FromUtf8(server_.Url() + path); }

    /// Serves the workers while the clock stands still, so that nothing times out on a busy machine.
    void Await(const std::function<bool()>& condition) {
        // Measured in real time, since the host clock stands still; a condition that is never met
        // ends as an exception instead of a hang.
        const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(2);
        while (!condition()) {
            if (std::chrono::steady_clock::now() > end) throw std::runtime_error("waited in vain");
            game_->ExecuteUIMethods();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    /// The same with frames.
    void AwaitFrames(const std::function<bool()>& condition) {
        Await([&] {
            // The frame comes before the condition, so at least one passes in any case.
            game_->Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            return condition();
        });
    }
    template <class Work>
    static auto Begin(Work work) {
        // A packaged_task can't be copied; sharing it lets the closure be copied and keeps the
        // task alive until the thread has run it.
        const auto task = std::make_shared<std::packaged_task<decltype(work())()>>(std::move(work));
        JThread([task] { (*task)(); }).Start();
        return task->get_future();
    }
    template <class Result>
    Result End(std::future<Result>& work) {
        Await([&] { return work.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
        // An exception thrown by the work comes out here, on the test thread, where EXPECT_THROW
        // can see it.
        return work.get();
    }
    template <class Work>
    auto OnWorker(Work work) -> decltype(work()) {
        auto begun = Begin(std::move(work));
        return End(begun);
    }

    /// The script keeps its callers waiting until the result ends.
    [[nodiscard]] std::shared_ptr<void> Hold(const std::string& script, const std::string& reply = "OK\n") {
        // No value is ever set: destroying the promise makes the future ready with an error, and
        // wait, unlike get, doesn't throw it. Requests after the release are answered at once.
        const auto release = std::make_shared<std::promise<void>>();
        server_.On(script, [reply, released = release->get_future().share()](const StandIn::Request&) {
            released.wait();
            return reply;
        });
        return release;
    }
    // The count runs over the whole test, not from the last call, so earlier requests to the
    // script must be included.
    void AwaitRequest(const std::string& script, std::size_t count = 1) {
        Await([&] { return server_.Requests(script).size() >= count; });
    }
    static void Pass(std::int64_t seconds) { host::clock::Advance(seconds * host::clock::kTicksPerSecond); }

    // Members are destroyed from last to first, so the game goes before the folder and the server
    // it uses.
    StandIn server_;
    support::TempFolder content_;
    std::optional<TestGame> game_;
};

}  // namespace tarvex::framework
