#pragma once

#include "base/app/dialogs/WebBox.h"
#include "base/port/Core.h"
#include "framework/world/surfaces/ComponentBase.h"

#include <memory>

namespace tarvex::framework {

/// A web page in the component's rectangle or over the whole screen.
/// Nothing in this game uses it.
class WebViewComponent : public ComponentBase {
  public:
    WebViewComponent(Text name, bool fullscreen);

    Text ClassName() const override { return u"WebViewComponent"; }

    Text Url;  // the owner's
    /// In the player's browser when the view has been closed.
    void LoadUrl(const Text& url);
    /// Its loading state, switches and handlers. Throws when the view has been closed.
    tarvex::WebBox& WebBox() const { return Checked(webBox_.get()); }

  protected:
    void VisibleChanged() override;
    void OnDispose() override;
    void OnPreDraw(Graphics& g, SurfaceBase* surface) override;
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
    void OnPreUpdate() override;

  private:
    /// Hidden while another form is on top. Goes with its view.
    void FollowBox();

    std::unique_ptr<tarvex::WebBox> webBox_;
    bool fullscreen_;
};

}  // namespace tarvex::framework
