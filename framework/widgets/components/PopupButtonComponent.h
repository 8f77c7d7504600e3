#pragma once

#include "base/graphics/text/TextContents.h"
#include "base/port/Core.h"
#include "base/types/Point.h"
#include "framework/widgets/components/SwipeComponent.h"

#include <any>
#include <cstdint>
#include <vector>

namespace tarvex::framework {

/// A row of buttons that rise one after the other from the lower edge.
/// Nothing in this game uses it.
class PopupButtonComponent : public ComponentBase {
  public:
    enum class States { Hide, Open, Close, Show };
    struct ButtonModel {
        int Id;
        TextContents Text;
        int Image;  // a frame of the sheet
    };
    struct Button {
        int Id;  // of a model, or else the frame itself
        bool Enable = true;
        int Frame = 0, Value = 0;  // the owner's

        /// Null when there is none.
        const ButtonModel* Model() const noexcept;
        int Image() const noexcept;
    };

    explicit PopupButtonComponent(Text name, std::any option = {});

    Text ClassName() const override { return u"PopupButtonComponent"; }

    /// A model for all popups.
    static int Regist(TextContents text, int image);

    /// Lives until the list changes.
    Button& Add(int id);
    void Clear();
    std::vector<Button> Buttons;
    int Count() const noexcept { return static_cast<int>(Buttons.size()); }

    /// `skip`: at once.
    void Open(bool skip = false);
    void Close(bool skip = false);
    States State() const noexcept;

    int DecidedIndex = -1;  // -1: none
    const Button* DecidedButton() const noexcept;
    void CancelDecide() noexcept { DecidedIndex = -1; }

    Point TextOffset{8, 7};
    bool AutoClose = false;  // a touch anywhere closes it

  protected:
    virtual void OnItemRender(Graphics& /*g*/, int /*x*/, int /*y*/, int /*width*/, int /*height*/,
                              const Button& /*button*/) {}
    /// True closes it.
    virtual bool OnDecided(const Button& /*button*/) { return false; }

    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
    bool OnTouchEvent(TouchEvent& e) override;

  private:
    void MakeSwipeBox(int margin, int total);
    void DropSwipeBox();
    void PlaceButtons();
    void DrawButton(Graphics& g, int x, int y, int width, int height, const SwipeComponent::Item& item);

    bool open_ = false;
    std::int64_t lastTime_ = 0, openTime_ = 0;
    Ref<SwipeComponent> swipeBox_;  // while it is seen
};

}  // namespace tarvex::framework
