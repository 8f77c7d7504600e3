#pragma once

#include "base/port/Core.h"

#include <functional>
#include <vector>

/// Hands a text, a link and a picture to the platform's chooser. UI thread.
namespace tarvex::SNSShareUtil {

using OnCaptureCompleted = std::function<void()>;

/// Translates the text.
void ShareText(const Text& text, const Text& url);
/// Waits up to ten seconds for the picture's file, if there is to be one.
void Share(const Text& text, const Text& url, const Text& imagePath);
/// Switched off: shares nothing, and is complete after two seconds.
void ShareScreenshot(const Text& text, const Text& url, OnCaptureCompleted onCompleted);
/// Captures the screen and shares that.
void ShareScreenshot2(const Text& text, const Text& url, OnCaptureCompleted onCompleted);
std::vector<Text> GetCaptureTables();

}  // namespace tarvex::SNSShareUtil
