/*
 * Shows a web page through one of two platform views, or in the player's browser if the phone has
 * neither to offer. The flags chosen at construction decide which plugin each call reaches. A Gree
 * box has no view here: LoadUrl marks it as loading and posts a failure, which arrives through
 * OnError. Dispose ends each kind and also cancels a failure that is still pending.
 */
#include "base/app/dialogs/WebBox.h"

#include "base/app/IApplication.h"
#include "base/bridge/WebBoxPlugin.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/input/SurfaceManagerBase.h"
#include "host/Web.h"

#include <algorithm>
#include <utility>

namespace tarvex {

WebBox::WebBox(OnWebViewClosed callback, WebBoxFlags flag) : callback_(std::move(callback)), flag_(flag) {
    Fullscreen = flag == WebBoxFlags::None;
    const SurfaceManagerBase* surfaces = Canvas::GetInstance().GetSurfaceManager();
    const Ref<SurfaceBase> first = surfaces ? surfaces->GetSurfaceList().FirstElement() : nullptr;
    if (!first) return;
    DisplayRect = {first->GetX(), first->GetY(), first->GetWidth(), first->GetHeight()};
    // The surface's whole game area, given in its own units and turned into pixels by SetViewRect.
    if (IsGree()) SetViewRect(first.Get(), 0, 0, first->GetGameWidth(), first->GetGameHeight());
}

std::unique_ptr<WebBox> WebBox::Create(OnWebViewClosed callback, WebBoxFlags flag) {
    if (!IsGree(flag) && !(IsOld(flag) ? WebBoxPluginOld::Create() : WebBoxPlugin::Create())) return nullptr;
    return std::make_unique<WebBox>(std::move(callback), flag);
}

WebBox::~WebBox() {
    Dispose();
}

void WebBox::SetViewRect(const Graphics* g, const SurfaceBase* surface, int x, int y, int width, int height) {
    if (g) {
        // Added before the scaling below, so with a surface the origin counts in its units too.
        x += g->GetOriginX();
        y += g->GetOriginY();
    }
    DisplayRect = {x, y, width, height};
    DisplaySurface.reset();
    if (surface) {
        const auto scaled = [&](int units) {
            // The ratio is a percentage: 10 units at 150 give 15 pixels. The small addition makes
            // up for a float product that falls just short of a whole number.
            return ToInt(surface->GetScaleRatio() * static_cast<float>(units) / 100 + 0.01f);
        };
        DisplayRect = {surface->GetX() + scaled(x), surface->GetY() + scaled(y), scaled(width),
                       scaled(height)};
        DisplaySurface = surface->weak_from_this();
    }
    // Before the first LoadUrl there is no page to place; ShowOnPhone passes the rectangle on when
    // it opens one.
    if (HasOldView() && Url)
        WebBoxPluginOld::SetViewRect(DisplayRect.X, DisplayRect.Y, DisplayRect.Width, DisplayRect.Height);
}

void WebBox::LoadUrl(const Text& url) {
    Url = url.Replace(u"http://", u"https://");
    if (!IsGree()) {
        // The outcome is known at once and only LoadingState tells it; the load callbacks are not
        // called on this path.
        const bool shown = ShowOnPhone() || host::web::OpenInBrowser(Url.ToUtf8());
        LoadingState = shown ? LoadingStates::Success : LoadingStates::Failure;
        return;
    }
    LoadingState = LoadingStates::Loading;
    SetVisible(!InvisibleLoading && !ShowProgress);
    webList_.push_back(this);
    // There is no view that could show it within the game. Whoever asked learns it as of any failed page.
    page_ = std::make_shared<WebBox*>(this);
    // Posted instead of called directly, so the failure comes through the handler and not from
    // within LoadUrl.
    port::Checked(IApplication::GetCurrentApp())
        .GetHandler()
        .PostDelayed(
            [page = std::weak_ptr<WebBox*>(page_)] {
                // The lock fails once Dispose has cleared page_ or a newer LoadUrl has replaced
                // it, so an outdated post does nothing.
                if (const auto box = page.lock()) (*box)->OnError((*box)->Url);
            },
            0);
}

bool WebBox::ShowOnPhone() const {
    if (flag_ == WebBoxFlags::None) {
        if (!WebBoxPlugin::Create()) return false;
        WebBoxPlugin::LoadUrl(Url);
        return true;
    }
    if (!WebBoxPluginOld::Create()) return false;
    WebBoxPluginOld::SetViewRect(DisplayRect.X, DisplayRect.Y, DisplayRect.Width, DisplayRect.Height);
    WebBoxPluginOld::LoadUrl(Url);
    WebBoxPluginOld::SetVisible(true);
    return true;
}

void WebBox::OnLoaded(const Text& url) {
    // Only the first outcome of a load counts; later reports are ignored until LoadUrl sets
    // Loading again.
    if (LoadingState != LoadingStates::Loading) return;
    LoadingState = LoadingStates::Success;
    // The callback must leave this box alive, since SetVisible still follows.
    if (OnLoadSuccess) OnLoadSuccess(url);
    SetVisible(true);
}

void WebBox::OnError(const Text& url) {
    if (LoadingState != LoadingStates::Loading) return;
    LoadingState = LoadingStates::Failure;
    if (OnLoadFailure) OnLoadFailure(url);
}

void WebBox::OnJS(const Text& message) {
    const int at = message.IndexOf(u'@');
    // Only the first @ separates, so the address may contain more. The word is matched in any
    // case; other messages go to OnMessage whole.
    if (at >= 0 && message.Substring(0, at).ToLower() == u"jump") {
        Canvas::OpenBrowser(message.Substring(at + 1));
    } else if (OnMessage) {
        OnMessage(message);
    }
}

void WebBox::OnWebViewClose(const Text& /*message*/) {
    if (disposed_ || IsGree()) return;
    Dispose();
    // Moved into a local and called last, as no member may be touched once it has run. Closing
    // through Dispose alone does not call it.
    if (const OnWebViewClosed callback = std::exchange(callback_, nullptr)) callback();
}

void WebBox::SetVisible(bool visible) {
    Visibility = visible;
    if (HasOldView()) WebBoxPluginOld::SetVisible(visible);
}

bool WebBox::Visible() const {
    // Asks the platform and not Visibility, which only records the last request.
    return HasOldView() ? WebBoxPluginOld::Visible() : !IsGree() && WebBoxPlugin::Visible();
}

void WebBox::Back() {
    Dispose();
}

void WebBox::Dispose() {
    // The destructor comes here too, so a second call must not close a plugin view that another
    // box may have opened since.
    if (std::exchange(disposed_, true)) return;
    Visibility = false;
    page_ = nullptr;
    std::erase(webList_, this);
    if (flag_ == WebBoxFlags::None) WebBoxPlugin::Dispose();
    if (HasOldView()) WebBoxPluginOld::Dispose();
}

}  // namespace tarvex
