// Screenshots of given sizes.

#include "base/app/IApplication.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/input/Canvas.h"
#include "base/input/SurfaceBase.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/port/strings/JNumber.h"
#include "host/Clock.h"
#include "host/Files.h"
#include "host/Gpu.h"
#include "host/Images.h"
#include "host/Program.h"

#include <memory>
#include <utility>

namespace tarvex {
namespace {

using host::Bitmap;

/// So many frames are drawn before a new size is on the screen.
constexpr int kFrames = 10;
constexpr std::int64_t kFileMs = 10'000;
constexpr int kTries = 3;

std::vector<Text> GetDefaultTable() {
    if (Config::LANDSCAPE_GAME) return {u"2688:1242,_i65", u"2208:1242,_i55", u"2732:2048,_iPro"};
    return {u"1242:2688,_i65", u"1242:2208,_i55", u"2048:2732,_iPro"};
}

/// The picture from (x, y) of its top left on, so many times larger, on black.
Bitmap Redraw(const Bitmap& picture, int x, int y, float scaleX, float scaleY, int width, int height) {
    using namespace host::gpu;
    const TextureId source = CreateTexture(picture), target = CreateTarget(width, height, Format::Rgb24);
    const Finally end([&] {
        SetTarget(kScreen);
        Destroy(source);
        Destroy(target);
    });
    SetTarget(target);
    Clear({.depth = true, .color = true, .stencil = true});
    const float shownHeight = static_cast<float>(picture.height) * scaleY;
    DrawRect({.texture = source, .blend = Blend::Off},
             {-static_cast<float>(x) * scaleX,
              static_cast<float>(height) - shownHeight + static_cast<float>(y) * scaleY,
              static_cast<float>(picture.width) * scaleX, shownHeight});
    return ReadPixels(target, {0, 0, width, height});
}

/// Takes one picture after the other; the host calls Step once a frame.
class CaptureJob {
  public:
    CaptureJob(Ref<SurfaceBase> view, std::vector<Text> table, bool saveToTmpDirectory)
        : view_(std::move(view)), table_(std::move(table)), saveToTmp_(saveToTmpDirectory) {}

    /// True when all are done.
    bool Step() {
        if (entry_ == table_.size()) return true;
        if (!file_.empty()) {
            WaitForFile();
            return entry_ == table_.size();
        }
        if (IApplication::TotalFrames() - stopFrame_ < kFrames) return false;
        stopFrame_ = IApplication::TotalFrames();
        if (!std::exchange(sized_, true)) {
            ReadEntry();
            if (width_ > 0) Canvas::GetInstance().SetAspectRatio(width_, height_);
            return false;
        }
        file_ = host::files::TempFolder() + "/temporary_screenshot.png";
        time_ = host::clock::MonotonicMs();
        host::program::SaveScreenshot(file_);
        return false;
    }

    const std::vector<Text>& Files() const noexcept { return files_; }

  private:
    void ReadEntry() {
        const std::vector<Text> parts = table_[entry_].Split(u","), sides = parts[0].Split(u":");
        suffix_ = parts.size() > 1 ? parts[1].Trim() : Text(u"");
        width_ = height_ = 0;
        if (parts[0].Trim().IsEmpty()) return;
        width_ = Parse<std::int32_t>(sides[0]);
        height_ = Parse<std::int32_t>(port::At(sides, 1));
        if (width_ < 1 || height_ < 1) throw port::FormatException(table_[entry_]);
    }

    void WaitForFile() {
        const auto data = host::files::Read(file_);
        if (!data && host::clock::MonotonicMs() - time_ < kFileMs) return;
        file_.clear();
        host::files::Remove(host::files::TempFolder() + "/temporary_screenshot.png");
        const auto picture = data ? host::images::Decode(*data) : std::nullopt;
        if (!picture || (picture->width < 100 && picture->height < 100)) {
            if (++tries_ < kTries) return;
            throw port::IOException(u"no screenshot");
        }
        try {
            Store(*picture);
        } catch (const std::exception& e) {
            Log::Info(table_[entry_], e);
        }
        ++entry_;
        sized_ = false;
        tries_ = 0;
        stopFrame_ = IApplication::TotalFrames();
    }

    void Store(const Bitmap& picture) {
        Bitmap result;
        if (width_ > 0) {
            // The whole width; what is missing below stays black.
            const float scale = static_cast<float>(width_) / static_cast<float>(picture.width);
            result = Redraw(picture, 0, 0, scale, scale, width_, height_);
        } else {
            const float ratio = port::Checked(IApplication::GetCurrentApp()).GetScaleRatio() / 100;
            const int width = ToInt(static_cast<float>(view_->GetWidth()) / ratio + 0.1f);
            const int height = ToInt(static_cast<float>(view_->GetHeight()) / ratio - 1 + 0.1f);
            result = Redraw(picture, view_->GetX(), view_->GetY(), 1 / ratio, 1 / ratio, width, height);
        }
        const Text number = ToText(Config::PID);
        const Text name = Concat(u"{date}_gm",
                                 number.Length() < 2   ? u"00"
                                 : number.Length() < 3 ? u"0"
                                                       : u"",
                                 number, suffix_, u".png");
        const Bytes png = host::images::EncodePng(result);
        const Text path = saveToTmp_ ? TarvexPlugin::SaveToTmpCaptureDirectory(name, png)
                                     : TarvexPlugin::SaveToSd(name, png);
        if (path) files_.push_back(path);
    }

    Ref<SurfaceBase> view_;
    std::vector<Text> table_;
    bool saveToTmp_;
    std::size_t entry_ = 0;
    bool sized_ = false;
    int tries_ = 0, stopFrame_ = IApplication::TotalFrames();
    int width_ = 0, height_ = 0;  // 0: the surface as it is
    Text suffix_;
    std::string file_;  // being written
    std::int64_t time_ = 0;
    std::vector<Text> files_;
};

}  // namespace

void FormManagerBase::Capture(const Ref<SurfaceBase>& view,
                              const std::optional<std::vector<Text>>& captureTables,
                              OnCaptureCompleted method, bool saveToTmpDirectory, bool fullscreen) {
    port::Checked(IApplication::GetCurrentApp())
        .RequestPermission(LaunchFacts::Permissions::WRITE_EXTERNAL_STORAGE, nullptr, false,
                           [=, this](bool granted) {
                               if (granted)
                                   Capture2(view, captureTables, method, saveToTmpDirectory, fullscreen);
                               return false;
                           });
}

void FormManagerBase::Capture2(const Ref<SurfaceBase>& view,
                               const std::optional<std::vector<Text>>& captureTables,
                               OnCaptureCompleted method, bool saveToTmpDirectory, bool fullscreen) {
    const bool paused = pause_, wasFullscreen = Canvas::GetInstance().IsFullscreen();
    const bool adverts = Config::ADMOB_ENABLE;
    if (Config::ENGINE_EDITOR) Config::ADMOB_ENABLE = false;
    SetPause(true);
    if (fullscreen) Canvas::GetInstance().Fullscreen(true);
    capturing_ = true;
    const auto job = std::make_shared<CaptureJob>(view, captureTables ? *captureTables : GetDefaultTable(),
                                                  saveToTmpDirectory);
    host::program::StartStep([=, this] {
        try {
            if (!job->Step()) return false;
            if (method) method(job->Files());
        } catch (const std::exception& e) {
            TarvexPlugin::ShowToast(port::Describe(e));
        }
        if (!paused) pause_ = false;
        capturing_ = false;
        Canvas::GetInstance().Fullscreen(wasFullscreen);
        Canvas::GetInstance().SetAspectRatio();
        if (Config::ENGINE_EDITOR) Config::ADMOB_ENABLE = adverts;
        return true;
    });
}

}  // namespace tarvex
