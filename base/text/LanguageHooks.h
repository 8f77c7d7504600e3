#pragma once

#include "base/port/Core.h"

#include <functional>
#include <vector>

namespace tarvex {
class Graphics;
}

namespace tarvex::Language {

/// What translation asks of the packages above it. Each fills in its functions at start-up; one that is
/// missing is passed over.
struct Hooks {
    // Drawing
    std::function<void()> clearTextLayouts;
    std::function<Text(const Text&)> removeTags;
    std::function<int(const Text&)> stringWidth;  // in the default font
    std::function<void(int scale, int offset)> setFontScale;
    /// The "new" label of the library's resources.
    std::function<void(Graphics&, float x, float y, int frame, float scale)> drawNewText;

    // Application and platform
    std::function<Text()> packageName;
    std::function<bool(const Text& title, const Text& message)> confirm;
    std::function<void(const Text& title, const Text& message)> showError;
    std::function<void(const Text& title, const Text& message)> showInfo;
    std::function<void(const std::vector<Text>& path)> trackPageView;
    std::function<void()> dispatchPageView;
};

Hooks& GetHooks();

}  // namespace tarvex::Language
