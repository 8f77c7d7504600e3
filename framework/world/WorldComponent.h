#pragma once

#include "base/graphics/Rectangle.h"
#include "base/port/Core.h"
#include "base/types/Point.h"
#include "base/types/Rect.h"
#include "framework/core/GameScreen.h"
#include "framework/world/Camera.h"
#include "framework/world/WorldObject.h"
#include "framework/world/surfaces/ComponentBase.h"

#include <cstdint>
#include <functional>
#include <limits>
#include <memory>
#include <vector>

namespace tarvex::framework {

/// The objects of one class in a world, as they were when it was asked for them.
template <class T>
class WorldList {
  public:
    using value_type = Ref<T>;
    using const_iterator = typename std::vector<Ref<T>>::const_iterator;

    explicit WorldList(std::shared_ptr<const std::vector<Ref<T>>> list) noexcept : list_(std::move(list)) {}

    auto begin() const noexcept { return list_->begin(); }
    auto end() const noexcept { return list_->end(); }
    std::size_t size() const noexcept { return list_->size(); }
    bool empty() const noexcept { return list_->empty(); }
    const Ref<T>& operator[](std::size_t index) const noexcept { return (*list_)[index]; }
    /// They are one list.
    friend bool operator==(const WorldList&, const WorldList&) noexcept = default;

  private:
    std::shared_ptr<const std::vector<Ref<T>>> list_;
};

/// A world on the screen: it holds the objects, runs their steps, draws them as the camera sees them, and is
/// saved with the game.
///
/// Objects may add and remove others, and themselves, at any time, also while they are drawn.
class WorldComponent : public ComponentBase {
  public:
    enum class Border { Left, Top, Right, Bottom };
    using RenderMethodDelegate = std::function<void(Graphics& g)>;

    explicit WorldComponent(Text name, int density = GameScreen::DefaultDensity);
    ~WorldComponent() override;

    Text ClassName() const override { return u"WorldComponent"; }

    static constexpr int Density = 1;  // of the world's own units, whatever that of its picture is

    framework::Camera Camera{*this};
    bool IsPlaying = true;      // while it is false the objects stand still
    bool StepsByItself = true;  // with its form; else whoever owns it calls StepObjects
    int ZScale = 100;           // the owner's; saved
    PointF Offset;              // of the picture on the screen

    // --- Objects ----------------------------------------------------------------------------------------

    template <std::derived_from<WorldObject> T>
    Ref<T> Add(const Ref<T>& object) {
        AddObject(object);
        return object;
    }
    /// Disposes it and takes it out at once.
    void Remove(const Ref<WorldObject>& object);
    /// At once; a step ends with it.
    void RemoveDisposedObjects();

    /// Each moves on, unless they stand still.
    void StepObjects() {
        if (IsPlaying) RunObjects();
    }

    /// In the order in which they were added; disposed ones stay until the end of the step.
    const std::vector<Ref<WorldObject>>& Objects() const noexcept { return objects_; }

    // These leave out disposed ones. Null when there is none.
    Ref<WorldObject> GetObject(std::int64_t id) const;
    template <class T>
    Ref<T> GetObject(std::int64_t id) const {
        for (const Ref<WorldObject>& object : objects_) {
            if (object->Id != id || object->IsDisposed()) continue;
            if (Ref<T> match = As<T>(object)) return match;
        }
        return nullptr;
    }
    template <class T>
    Ref<T> GetObject() const {
        const auto list = GetObjects<T>();
        return list.empty() ? nullptr : list[0];
    }
    /// The same list until objects of that class come or go. It stays as it is while the caller goes through
    /// it: `for (const Ref<Person>& person : world.GetObjects<Person>())`
    template <class T>
    WorldList<T> GetObjects() const {
        std::shared_ptr<void>& list = CachedList(port::KeyOf<T>(), &ChangeList<T>);
        if (!list) {
            auto found = std::make_shared<std::vector<Ref<T>>>();
            for (const Ref<WorldObject>& object : objects_) {
                if (object->IsDisposed()) continue;
                if (Ref<T> match = As<T>(object)) found->push_back(std::move(match));
            }
            list = std::move(found);
        }
        return WorldList<T>(std::static_pointer_cast<const std::vector<Ref<T>>>(list));
    }
    /// The tile map that is seen, else the first one, or null.
    WorldMap* GetMap() const;

    // --- Border and cursor ------------------------------------------------------------------------------

    static constexpr float kOpen = std::numeric_limits<float>::quiet_NaN();
    /// kOpen for a side without an end.
    const RectangleF& GetBorder() const noexcept { return border_; }
    void SetBorder(Border side, float position);

    const Point& Cursor() const noexcept { return cursor_; }
    /// Stays inside the border; H stays.
    void SetCursor(const Point& cursor);
    /// With the camera's centre.
    void SetCursor(int x, int y);
    /// To the camera's centre.
    void ResetCursor();
    /// As it is; the camera's.
    void PlaceCursor(const Point& cursor) noexcept { cursor_ = cursor; }

    // --- Drawing and positions --------------------------------------------------------------------------

    /// Drawn after the objects of the layer.
    void SetStaticRender(RenderMethodDelegate render) { staticRender_ = std::move(render); }
    void SetDynamicRender(RenderMethodDelegate render) { dynamicRender_ = std::move(render); }
    /// What a part of a sprite has that stands there.
    float DepthMethod(float x, float y) const;
    /// What the last picture shows at a point of the world, of all that was named to Graphics::SetSubject;
    /// null when there is none. Small gaps in it count as filled.
    const void* FindSubject(const PointF& at) const;
    /// Nothing behind the view can be seen.
    bool CoversView() const noexcept;

    /// Between the world and the view's corner on the screen.
    virtual PointF GetScreenPosition(float x, float y) const;
    virtual RectF GetScreenPosition(const RectF& rc) const;
    virtual PointF GetWorldPosition(float x, float y) const;
    /// Without the zoom; the height lifts the point.
    Point PointToScreen(const PointF& pts) const;
    Rect RectToScreen(const RectF& rc) const;

    virtual void Serialize(OutputStream& stream) const;
    /// Into a new world. Throws for damaged data and for unknown classes.
    virtual void Deserialize(InputStream& stream);

  protected:
    /// Before the objects' control, and between that and their updates.
    virtual void OnPreControl() {}
    void OnPreUpdate() override {}
    /// For a derived world that tests collisions; this one never does.
    virtual void OnPreCollision() {}

    void PositionChanged() override;
    void SizeChanged() override;
    void OnUpdate() override;
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
    bool OnTouchEvent(TouchEvent& e) override;
    void OnOffscreenLayout(int& width, int& height, int& format, int& filterMode) override;
    void OnStaticRender(Graphics& g, tarvex::Offscreen& offscreen) override;
    void OnDynamicRender(Graphics& g, tarvex::Offscreen& offscreen) override;

  private:
    friend class WorldObject;

    using ObjectList = std::vector<WorldObject*>;
    using ListChange = void (*)(std::shared_ptr<void>& list, WorldObject& object);
    struct Cache {
        port::TypeKey type;
        ListChange change;
        std::shared_ptr<void> list;  // null: to be made
    };
    struct Pass;

    void AddObject(const Ref<WorldObject>& object);
    void RegistBuffer(WorldObject& object);
    void Clear();
    /// With each list that the flags name.
    template <class Action>
    void ForEachRole(int flags, Action action);
    void ObjectDisposed(WorldObject& object);
    void ChangeCaches(WorldObject& object);
    std::shared_ptr<void>& CachedList(port::TypeKey type, ListChange change) const;
    /// Lets an object that has come into the list of its class, and a disposed one out of it.
    template <class T>
    static void ChangeList(std::shared_ptr<void>& list, WorldObject& object) {
        T* member = dynamic_cast<T*>(&object);
        if (!member) return;
        using List = std::vector<Ref<T>>;
        // Somebody may be going through it.
        if (list.use_count() > 1) list = std::make_shared<List>(*static_cast<List*>(list.get()));
        List& members = *static_cast<List*>(list.get());
        if (object.IsDisposed())
            std::erase(members, member);
        else
            members.push_back(std::shared_ptr<T>(object.shared_from_this(), member));
    }

    void RunObjects();
    template <class Step>
    void ForEachLive(const ObjectList& list, Step step);
    static void Report(const WorldObject& object);
    void DrawObjects(Graphics& g, const RectF& view);
    tarvex::Size SeenSize() const noexcept;
    void AddCameraTouch(Graphics& g, const RectF& view);

    std::int64_t nextObjectId_ = 0;
    RectangleF border_{kOpen, kOpen, kOpen, kOpen};
    Point cursor_;
    std::vector<Ref<WorldObject>> objects_;
    // Those with the flag of the same name
    ObjectList update_, draw_, static_, dynamic_, collision_, control_;
    std::vector<ObjectList> buffers_;  // of the passes that run, one inside the other
    std::size_t passes_ = 0;
    bool added_ = false;                      // objects, since the step began
    std::vector<Ref<WorldObject>> released_;  // taken out during a pass
    mutable std::vector<Cache> caches_;
    int disposeCount_ = 0;  // since they were taken out last
    RenderMethodDelegate staticRender_, dynamicRender_;
};

}  // namespace tarvex::framework
