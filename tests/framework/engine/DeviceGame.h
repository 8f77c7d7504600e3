/*
 * Drives a complete game without a window in fixed steps of a twentieth of a second, so a script
 * gives the same timing however fast the machine is. OpenContent stands before TestGame among the
 * bases, so the content is open before the game is built and closes after it is gone.
 */
#pragma once

#include "host/Files.h"
#include "host/Gpu.h"
#include "host/Images.h"
#include "host/Input.h"
#include "host/sdl/InputEvents.h"
#include "tests/framework/engine/Game.h"
#include "tests/support/PackedContent.h"

#include <cstdlib>
#include <fstream>
#include <string>

namespace tarvex::framework {

/// A game with its real surfaces and content on a screen of that size, played by scripts of fingers and keys.
class DeviceGame : support::OpenContent, public TestGame {
  public:
    DeviceGame(int width, int height) : width_(width), height_(height) {
        host::program::StartHeadless(width, height);
        // The host's input is shared by the process, so keys held by an earlier game would carry
        // over.
        host::input::ReleaseAll();
        Canvas::GetInstance().SetInputGuard(0);
    }

    void Frames(int count) {
        while (count-- > 0) {
            // Input and clock move by the same step before the updates, which then see the new
            // time and touches. Drawing comes last.
            host::input::BeginFrame(width_, height_, 1 / 20.0f);
            host::clock::Advance(host::clock::kTicksPerSecond / 20);
            HostUpdate();
            HostLateUpdate();
            HostRenderTargets();
            if (Canvas::IsFingerTouch()) HostGui(false);
            HostGui(true);
        }
    }
    // The frames must cover the script: one of two seconds needs 40.
    void Play(const std::string& script, int frames) {
        host::files::Write("script.txt", script);
        host::input::LoadScript("script.txt");
        Frames(frames);
    }
    /// With the variable PICTURES set to a folder.
    void Keep(const std::string& name) const {
        // Without the variable nothing is read or written. The folder must exist, as a stream
        // doesn't create it.
        const char* folder = std::getenv("PICTURES");
        if (!folder) return;
        const auto png =
            host::images::EncodePng(host::gpu::ReadPixels(host::gpu::kScreen, {0, 0, width_, height_}));
        std::ofstream(std::string(folder) + "/" + name + ".png", std::ios::binary)
            .write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
    }

  private:
    int width_, height_;
};

}  // namespace tarvex::framework
