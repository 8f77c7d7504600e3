/*
 * Keeps a component and its web box in step. Before updates and before drawing, the box's state
 * decides whether the component is visible or disposed of, and VisibleChanged passes the
 * visibility back to the box. After disposal webBox_ is null, which the methods here check for.
 */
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

void WebViewComponent::FollowBox() {
    if (!webBox_) return;
    if (webBox_->IsDispose()) return Dispose();
    // A covered form is only painted.
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    // Comes before the loading test, so that a loaded page doesn't show itself again over the
    // covering form.
    if (DisplayMode == DisplayModes::Form && forms && forms->GetTopForm() != Form) return SetVisible(false);
    const bool visible = webBox_->LoadingState == tarvex::WebBox::LoadingStates::Success;
    // With InvisibleLoading the page stays hidden until loading succeeds. SetVisible is called
    // only on a change.
    if (webBox_->InvisibleLoading && visible != Visible()) SetVisible(visible);
}

void WebViewComponent::OnPreUpdate() {
    FollowBox();
}

void WebViewComponent::OnPreDraw(Graphics& /*g*/, SurfaceBase* /*surface*/) {
    FollowBox();
}

void WebViewComponent::OnDraw(Graphics& g, float x, float y, float width, float height) {
    // Passed on with each drawing, so the box follows the component. A fullscreen box gets no
    // rectangle.
    if (webBox_ && !fullscreen_)
        webBox_->SetViewRect(&g, TfGameView::GetInstance(), ToInt(x), ToInt(y), ToInt(width), ToInt(height));
}

void WebViewComponent::VisibleChanged() {
    if (webBox_) webBox_->SetVisible(Visible());
}

void WebViewComponent::OnDispose() {
    // The member is emptied first, so anything that calls back during Dispose finds null. The box
    // itself is freed at the end of this statement.
    if (const std::unique_ptr<tarvex::WebBox> box = std::exchange(webBox_, nullptr)) box->Dispose();
}

}  // namespace tarvex::framework
