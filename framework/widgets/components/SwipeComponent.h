#pragma once

#include "base/port/Core.h"
#include "base/types/Padding.h"
#include "base/types/Point.h"
#include "base/types/Rect.h"
#include "base/types/Size.h"
#include "framework/world/surfaces/ComponentBase.h"

#include <any>
#include <array>
#include <functional>
#include <vector>

namespace tarvex::framework {

/// A row or a column of items that is dragged, flung and springs back. A touch on an item decides it.
/// Nothing in this game uses it.
class SwipeComponent : public ComponentBase {
  public:
    enum class Directions { Horizontal, Vertical };

    struct Item {
        int Index = 0;       // for the owner
        bool Focus = false;  // while it is drawn under a finger
        int Width = 0, Height = 0;
        bool Enable = true, Visible = true;
        int OffsetX = 0, OffsetY = 0;  // the owner moves it
        std::any Data;
        int x_ = 0, y_ = 0;  // where it was drawn
    };

    using ItemRenderDelegate =
        std::function<void(Graphics& g, int x, int y, int width, int height, const Item& item)>;
    /// True disposes the component.
    using DecidedDelegate = std::function<bool(SwipeComponent& swipe, const Item& item)>;
    using CreateDelegate = std::function<void(SwipeComponent& swipe)>;

    SwipeComponent(Text name, int itemWidth, int itemHeight, int itemMargin, ItemRenderDelegate itemRenderer,
                   Directions direction = Directions::Horizontal);

    Text ClassName() const override { return u"SwipeComponent"; }

    tarvex::Size ItemSize;
    int ItemMargin;  // between the items and around them
    Directions Direction;
    ItemRenderDelegate ItemRenderer;
    ItemRenderDelegate LightingRenderer;  // over the touched item; none: the item again, as light
    DecidedDelegate OnDecided;
    Padding SwipeSpace, ItemSpace;  // by how much the component and each item reach further for touches
    bool Selectable = true, Scollable = true;
    bool FocusLight = true, FocusScale = true;
    bool SingleTouch = false;  // decides when the finger goes down
    bool UserMarker = false;   // a first touch marks an item, a second one decides it
    Ref<Item> MarkingItem;     // with the marker, or null
    Ref<Item> OnMarkingItem;   // that had it when the finger went down, or null

    // --- Items ------------------------------------------------------------------------------------------

    std::vector<Ref<Item>> Items;
    int Count() const noexcept { return static_cast<int>(Items.size()); }
    Ref<Item> AddItem(std::any data, int width, int height);
    Ref<Item> AddItem(std::any data = {}) {
        return AddItem(std::move(data), ItemSize.Width, ItemSize.Height);
    }
    void AddItems(int count);
    /// One for each value.
    void AddItems(std::vector<std::any> list);
    void Clear();
    /// The space that they take.
    tarvex::Size ItemArea() const noexcept;

    // These go by the items' Index.
    int SelectedIndex() const noexcept { return IndexAt(select_); }
    /// Before the first draw: that item will be seen.
    void SetSelectedIndex(int index) noexcept;
    Ref<Item> SelectedItem() const noexcept { return At(select_); }
    /// -1 and null: none yet. It stays until CancelDecide unless OnDecided takes it.
    int DecidedIndex() const noexcept { return decideDelay_ <= 0 ? IndexAt(decide_) : -1; }
    Ref<Item> DecidedItem() const noexcept { return decideDelay_ <= 0 ? At(decide_) : nullptr; }
    void CancelDecide() noexcept;
    /// -1 for none.
    void SetMarker(int index) noexcept;
    bool IsTouch();

    /// For a screen that draws it in each paint.
    static Ref<SwipeComponent> Draw(Graphics& g, const Text& name, const RectF& area, int itemWidth,
                                    int itemHeight, int itemMargin, std::vector<std::any> items,
                                    const ItemRenderDelegate& itemRenderer, const CreateDelegate& onCreate,
                                    const DecidedDelegate& onDecided,
                                    Directions direction = Directions::Horizontal);
    using UIComponent::Draw;

  protected:
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
    void OnUpdate() override;
    bool OnTouchEvent(TouchEvent& e) override;

  private:
    /// Between a position and the Index of the item there; without such an item the number stays.
    int IndexAt(int position) const noexcept;
    int PositionOf(int index) const noexcept;
    /// kNone where there is none.
    template <class Test>
    int FindPosition(Test test) const;
    static constexpr int kNone = -1;  // of the indexes of items below

    Ref<Item> At(int index) const noexcept;

    /// How the strip moves.
    enum class Motion {
        Resting,  // by itself, at most back from beyond an end
        Pressed,  // the finger hasn't moved far enough to scroll
        Dragged,
        Flung,
        Braking,  // flung beyond an end
    };
    bool IsHeld() const noexcept { return motion_ == Motion::Pressed || motion_ == Motion::Dragged; }
    /// A step without a finger.
    void Glide() noexcept;

    void Press(const PointF& point);
    void AddDragPoint(const PointF& point) noexcept;
    void Drag(const TouchEvent& e) noexcept;
    void Fling() noexcept;
    // The item under the finger
    void Select() noexcept;
    void Decide() noexcept;

    void DrawItems(Graphics& g, const RectF& area);
    void ShowFirst(int seen, int lead) noexcept;
    void DrawItem(Graphics& g, int index, Item& item);
    void DrawLight(Graphics& g, int x, int y, const Item& item) const;
    void AddTouch(Graphics& g, const RectF& area, bool mayRegist);

    int scrollBegin_ = 0, scrollValue_ = 0, scrollMaximum_ = 0;
    float scrollSpeed_ = 0;  // a frame, toward the beginning
    Motion motion_ = Motion::Resting;
    int select_ = kNone, decide_ = kNone, focusItem_ = kNone;
    int decideDelay_ = 0;  // draws until the decision counts
    int drawFrame_ = 0, firstSelect_ = 0, focusFrame_ = 0;
    std::array<PointF, 4> dragPoints_;
    int dragCount_ = 0;
    Point offset_;
    float scale_ = 1;
};

}  // namespace tarvex::framework
