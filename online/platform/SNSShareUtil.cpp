/*
 * Passes a text, a link and perhaps a picture to the plug-in's chooser. ShareScreenshot2 has the
 * form manager capture the screen, and its callback leads into Share, which looks for the
 * picture's file frame by frame before it opens the chooser. The waiting is done by routines on
 * the application's updates, so these functions return at once and the frames go on.
 */
#include "online/platform/SNSShareUtil.h"

#include "base/app/forms/FormManagerBase.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/input/Canvas.h"
#include "base/input/SurfaceBase.h"
#include "base/input/SurfaceManagerBase.h"
#include "base/port/Log.h"
#include "base/text/Language.h"
#include "host/Clock.h"
#include "host/Files.h"
#include "online/platform/Routine.h"

namespace tarvex::SNSShareUtil {
namespace {

Text ForChooser(const Text& text) {
    return text.IsEmpty() ? Text(u"") : Language::LT(text).Replace(u"<br>", u"\n");
}

/// On a phone a capture is known by its name alone, and lies beside the application's folders.
Text FindCapture(const Text& file) {
    // A full path stays as it is. A bare name is put beside the part before "/Android": with the
    // data folder "/sdcard/Android/data/x", "a.png" becomes "/sdcard/tarvexsoft/a.png".
    if (file.StartsWith(u"/")) return file;
    const Text data = Text::FromUtf8(host::files::DataFolder());
    return Concat(data.Split(u"/Android").front(), u"/tarvexsoft/", file);
}

}  // namespace

void ShareText(const Text& text, const Text& url) {
    Share(ForChooser(text), Concat(url), nullptr);
}

void Share(const Text& text, const Text& url, const Text& imagePath) {
    if (!imagePath) return TarvexPlugin::ShowShareChooser(text, url, nullptr);
    // `found` keeps the answer of the frame before: the frame that first sees the file only sets
    // it, and the next one shares. When the ten seconds pass without a file, the routine ends and
    // no chooser opens.
    StartRoutine([=, giveUp = host::clock::MonotonicMs() + 10'000, found = false]() mutable {
        // A frame after the file has appeared, so that it is complete.
        if (!std::exchange(found, host::files::IsFile(imagePath.ToUtf8())))
            return !found && host::clock::MonotonicMs() >= giveUp;
        TarvexPlugin::ShowShareChooser(text, url, imagePath);
        return true;
    });
}

void ShareScreenshot(const Text& /*text*/, const Text& /*url*/, OnCaptureCompleted onCompleted) {
    Log::Info(u"ストレージにアクセス出来ないのでこの機能は廃止中");
    if (!onCompleted) return;
    // Without a callback there is nothing to wait for, so a routine is started only for one. It
    // returns true right after the call, which keeps the callback from running twice.
    StartRoutine([onCompleted = std::move(onCompleted), end = host::clock::MonotonicMs() + 2000] {
        if (host::clock::MonotonicMs() < end) return false;
        onCompleted();
        return true;
    });
}

void ShareScreenshot2(const Text& text, const Text& url, OnCaptureCompleted onCompleted) {
    TarvexPlugin::DeleteTmpCaptureDirectory();
    // The callback holds its own text and link, translated now, as the references may be gone by
    // the time the capture is done.
    const auto share = [text = ForChooser(text), link = Concat(url),
                        onCompleted = std::move(onCompleted)](const std::vector<Text>& files) {
        // Completion is told before the chooser opens, and also when the capture gave no file.
        if (onCompleted) onCompleted();
        if (files.empty()) return;
        const Text path = FindCapture(files.front());
        Log::Print(u"[SNSShareUtil.ShareScreenshot] textureUrl = " + path);
        Share(text, link, path);
    };
    SurfaceBase* surface = SurfaceManagerBase::CurrentSurface();
    Checked(FormManagerBase::GetInstance())
        .Capture(surface ? Self(surface) : nullptr, GetCaptureTables(), share, false, true);
}

std::vector<Text> GetCaptureTables() {
    const Canvas& canvas = Canvas::GetInstance();
    // A canvas of 240 by 240 gives the one entry "240:240,_share_screenshot".
    return {Concat(canvas.GetWidth(), u":", canvas.GetHeight(), u",_share_screenshot")};
}

}  // namespace tarvex::SNSShareUtil
