#include "framework/widgets/components/WebViewComponent.h"

#include "base/app/forms/FormManagerBase.h"
#include "base/input/Canvas.h"
#include "framework/world/surfaces/TfGameView.h"

#include <utility>

namespace tarvex::framework {

WebViewComponent::WebViewComponent(Text name, bool fullscreen)
    : ComponentBase(std::move(name)),
      webBox_(std::make_unique<tarvex::WebBox>(nullptr, WebBoxFlags::Gree)),
      fullscreen_(fullscreen) {
    webBox_->Fullscreen = fullscreen;
}

void WebViewComponent::LoadUrl(const Text& url) {
    if (webBox_)
        webBox_->LoadUrl(url);
    else
        Canvas::OpenBrowser(url);
}

bool WebViewComponent::FollowBox() {
    if (!webBox_) return false;
    if (webBox_->IsDispose()) {
        Dispose();
        return false;
    }
    const bool visible = webBox_->LoadingState == tarvex::WebBox::LoadingStates::Success;
    if (webBox_->InvisibleLoading && visible != Visible()) SetVisible(visible);
    return true;
}

void WebViewComponent::OnPreUpdate() {
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    const bool isCovered = DisplayMode == DisplayModes::Form && forms && forms->GetTopForm() != Form;
    if (isCovered && webBox_ && !webBox_->IsDispose())
        SetVisible(false);
    else
        FollowBox();
}

void WebViewComponent::OnPreDraw(Graphics& /*g*/, SurfaceBase* /*surface*/) {
    FollowBox();
}

void WebViewComponent::OnDraw(Graphics& g, float x, float y, float width, float height) {
    if (webBox_ && !fullscreen_)
        webBox_->SetViewRect(&g, TfGameView::GetInstance(), ToInt(x), ToInt(y), ToInt(width), ToInt(height));
}

void WebViewComponent::VisibleChanged() {
    if (webBox_) webBox_->SetVisible(Visible());
}

void WebViewComponent::OnDispose() {
    if (const std::unique_ptr<tarvex::WebBox> box = std::exchange(webBox_, nullptr)) box->Dispose();
}

}  // namespace tarvex::framework
