#pragma once

#include "base/port/Core.h"
#include "base/types/Rect.h"

#include <functional>
#include <memory>
#include <vector>

namespace tarvex {

class Graphics;
class SurfaceBase;

enum class WebBoxFlags : int { None = 0, Old = 1, Gree = 2 };
constexpr bool HasFlag(WebBoxFlags source, WebBoxFlags flag) noexcept {
    return (static_cast<int>(source) & static_cast<int>(flag)) == static_cast<int>(flag);
}

/// A web page over the game: in the player's browser, or (Gree) in a view of its own that tells how loading
/// went and sends messages.
class WebBox {
  public:
    enum class LoadingStates { None, Loading, Success, Failure };
    using OnWebViewClosed = std::function<void()>;
    using OnLoadSuccessDelegate = std::function<void(const Text& url)>;
    using OnLoadFailureDelegate = std::function<void(const Text& url)>;
    using OnMessageDelegate = std::function<void(const Text& msg)>;

    explicit WebBox(OnWebViewClosed callback = nullptr, WebBoxFlags flag = WebBoxFlags::None);
    /// Null where the phone has no such view.
    static std::unique_ptr<WebBox> Create(OnWebViewClosed callback = nullptr,
                                          WebBoxFlags flag = WebBoxFlags::None);
    WebBox(const WebBox&) = delete;
    WebBox& operator=(const WebBox&) = delete;
    ~WebBox();

    /// Units of the surface, or without one pixels; moved by the context's origin if there is one.
    void SetViewRect(const Graphics* g, const SurfaceBase* surface, int x, int y, int width, int height);
    void SetViewRect(const SurfaceBase* surface, int x, int y, int width, int height) {
        SetViewRect(nullptr, surface, x, y, width, height);
    }
    void LoadUrl(const Text& url);
    void SetVisible(bool visible);
    /// False for a view of its own: there is none that could show a page.
    bool Visible() const;
    /// One page back, or closes the view.
    void Back();
    void Dispose();
    bool IsDispose() const noexcept { return disposed_; }
    static constexpr bool IsOld(WebBoxFlags flag) noexcept { return HasFlag(flag, WebBoxFlags::Old); }
    static constexpr bool IsGree(WebBoxFlags flag) noexcept { return HasFlag(flag, WebBoxFlags::Gree); }
    bool IsGree() const noexcept { return IsGree(flag_); }
    // No kind of view takes notice of these.
    static void UpdateGreeMargin() {}
    static void SetJavaScriptEnabled(bool /*enabled*/) {}
    static void OpenAuthWebView(const Text& /*url*/, WebBoxFlags /*flag*/ = WebBoxFlags::None) {}

    Rect DisplayRect;                        // pixels
    Weak<const SurfaceBase> DisplaySurface;  // in whose units it was last placed
    Text Url;
    bool Visibility = false;  // as it was last set
    bool Fullscreen = true;
    bool InvisibleLoading = false, ShowProgress = false;  // hidden while a page loads
    LoadingStates LoadingState = LoadingStates::None;
    OnLoadSuccessDelegate OnLoadSuccess;
    OnLoadFailureDelegate OnLoadFailure;
    OnMessageDelegate OnMessage;

    /// The views of their own that are open, in the order of their pages.
    static const std::vector<WebBox*>& WebList() noexcept { return webList_; }

    // The view calls these: how loading went, and what the page's script sends.
    void OnLoaded(const Text& url);
    void OnError(const Text& url);
    /// "jump@" and an address open the player's browser.
    void OnJS(const Text& message);
    /// The platform calls this: the player has closed its view. The callback may destroy this.
    void OnWebViewClose(const Text& message);

  private:
    static inline std::vector<WebBox*> webList_;

    bool HasOldView() const noexcept { return !IsGree() && IsOld(flag_); }
    /// False where there are no such views.
    bool ShowOnPhone() const;

    OnWebViewClosed callback_;
    WebBoxFlags flag_;
    bool disposed_ = false;
    std::shared_ptr<WebBox*> page_;  // the one that loads
};

}  // namespace tarvex
