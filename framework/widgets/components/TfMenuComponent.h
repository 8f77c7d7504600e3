#pragma once

#include "base/port/Core.h"
#include "base/resources/Id.h"
#include "base/types/Point.h"
#include "base/types/Rect.h"
#include "base/types/Size.h"
#include "framework/world/surfaces/ComponentBase.h"

#include <functional>
#include <string_view>
#include <vector>

namespace tarvex::framework {

/// A menu whose entries may open a second one. Entries are registered once; a menu lists those it shows. It
/// draws the tiles, and a class derived from it the labels and icons (EngineTypes::MenuComponent).
class TfMenuComponent : public ComponentBase {
  public:
    enum class Styles {
        Classic,  // rows at the top left
        Icon,     // tiles that slide in at the lower right
        Sub,      // of every second menu
        Command,  // rows at the lower left
    };
    enum class MenuStates { Normal, Active, Dark };
    /// Returns the form to open, or null.
    using OnDecideDelegate = std::function<Ref<FormBase>()>;

    static constexpr int OPEN_LENGTH = 3;  // updates
    static constexpr int kColumns = 10;    // at most

    struct MenuItem {
        tarvex::Id Id;
        int Icon;
        bool Enable;
        int Column = 0;
        MenuItem* Parent = nullptr;         // null in the first menu, and once that entry has gone
        std::vector<Ref<MenuItem>> Childs;  // the second menu
        // Of the last draw
        Rect DisplayRect;
        Styles DisplayStyle = Styles::Classic;
        bool Visible = false;

        MenuItem(const tarvex::Id& id, Text name, int icon, bool enable)
            : Id(id), Icon(icon), Enable(enable), name_(std::move(name)) {}
        MenuItem(const MenuItem&) = delete;
        MenuItem& operator=(const MenuItem&) = delete;
        ~MenuItem();

        /// Translated.
        Text Name() const;
        void SetName(Text name) { name_ = std::move(name); }
        Text ToString() const;

      private:
        Text name_;
    };
    using MenuItems = std::vector<Ref<MenuItem>>;

    explicit TfMenuComponent(Text name = u"", Styles style = Styles::Classic);
    ~TfMenuComponent() override;

    Text ClassName() const override { return u"TfMenuComponent"; }

    // --- Entries ----------------------------------------------------------------------------------------

    static Id Regist(Text name, int icon, OnDecideDelegate onDecide);
    static Id Regist(Text name, OnDecideDelegate onDecide) {
        return Regist(std::move(name), -1, std::move(onDecide));
    }
    // As the game's class answers
    static bool IsVisible(const Id& menuId);
    static bool IsNew(const Id& menuId);
    static bool IsGuide(const Id& menuId);
    /// The menu of that class which gives these answers.
    static TfMenuComponent& GetSample();
    /// An entry that isn't open speaks for its second menu.
    bool CheckParam(const Id& menuId, std::u16string_view key);

    /// Throws IndexOutOfRangeException for a column above 9.
    void AddMenu(const Id& menuId, bool enable = true) { AddMenu(0, menuId, enable); }
    void AddMenu(int column, const Id& menuId, bool enable = true);
    /// Under an entry of the first menu.
    void AddMenu(const Id& parentMenuId, const Id& menuId, bool enable);
    /// A second menu that is open stays so when its entries are added again.
    void Clear() noexcept { menuItems_.clear(); }

    // --- State ------------------------------------------------------------------------------------------

    Styles Style;
    bool RestoreSubMenu = false;  // the next menu opens the second one again
    bool Focused = true;          // takes keys; else it is dark
    Point Offset;
    PointF Scale{1, 1, 1};
    int BorderShadowColor, BorderColor, BorderUpperColor;
    Ref<MenuItem> ClickedItem;  // in this update
    Ref<MenuItem> DecidedItem;  // one that opened no form, until CancelDecide
    void CancelDecide() noexcept { DecidedItem = nullptr; }

    /// Null for none.
    Ref<MenuItem> GetMenuItem(int id) const;
    Ref<MenuItem> SelectedItem() const { return GetMenuItem(select_); }
    Id SelectedItemId() const;
    void Select(int id) noexcept { select_ = id; }
    void Expand(int id);
    void Collapse();
    bool IsExpand() const { return bool(ExpandedItem()); }
    bool IsExpand(const Id& menuId) const { return expand_ == menuId.Value && IsExpand(); }
    bool IsMoving() const noexcept { return openMainFrame_ < OPEN_LENGTH; }
    /// True when it opened a form.
    bool DecideMenu(Ref<MenuItem> item);

    // --- Layout -----------------------------------------------------------------------------------------

    struct Cells {
        int columns, rows;
    };
    static Cells GetItemCellNum(const MenuItems& menus);
    Cells GetItemCellNum() const { return GetItemCellNum(menuItems_); }
    struct Cell {
        int column, row;
    };
    /// -1 for an entry that isn't there.
    Cell GetCell(const Id& menuId) const;
    Id GetItemId(int column, int row) const;
    virtual tarvex::Size GetMenuSize(Styles style) const;
    tarvex::Size GetMenuMargin() const;
    Rect GetMenuRect() const { return GetMenuRect(openMainFrame_); }
    Rect GetMenuRect(int openFrame) const;
    /// Empty while it isn't open.
    Rect GetSubRect() const;
    /// One box with its tiles, which can be touched. `openRatio`: from 0 to 100.
    void DrawMenus(Graphics& g, const Rect& rect, const MenuItems& menus, Styles style, int openRatio);

  protected:
    /// The label and the icon of a tile.
    virtual void OnDrawMenuItem(Graphics& /*g*/, float /*x*/, float /*y*/, int /*width*/, int /*height*/,
                                const MenuItem& /*menu*/, const RectF& /*textRect*/, Styles /*style*/,
                                MenuStates /*state*/) {}
    virtual void Decide(const Id& /*menuId*/) {}
    /// Keys: "visible", "new" and "guide".
    virtual bool OnCheckParam(const Id& menuId, std::u16string_view key);

    void OnDispose() override;
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
    void OnUpdate() override;
    bool OnTouchEvent(TouchEvent& e) override;

  private:
    struct MenuData {
        Text Name;
        int Icon;
        OnDecideDelegate OnDecide;
    };
    struct Tile;

    static int MenuColor(int line);
    static bool IsKeyMode();
    static Ref<MenuItem> MakeItem(const Id& menuId, bool enable);
    /// Whose second menu is open, or null.
    Ref<MenuItem> ExpandedItem() const;

    MenuStates GetState(const MenuItem& item, Styles style) const;
    void DrawTile(Graphics& g, const MenuItem& item, const Rect& cell, Styles style, MenuStates state);
    void DrawMenuItem(Graphics& g, const Tile& tile);
    void DrawFinger(Graphics& g) const;

    void RestoreSelection();
    void TakeKeys();
    void MoveSelection(int dx, int dy, bool openKey);
    /// Opens its second menu and goes into it.
    void Enter(const MenuItem& item);

    static inline std::vector<MenuData> menuData_;
    static inline int mainMenuSelect_ = -1, subMenuSelect_ = -1;  // of the last menu
    static inline bool lastExpandOfTouch_ = false;

    MenuItems menuItems_;
    Ref<MenuItem> decidedParent_;  // of DecidedItem, which may outlast the entries
    int expand_ = -1;              // the entry whose second menu is open
    bool expandOfTouch_ = false;
    int openMainFrame_ = 0, openSubFrame_ = 0, frame_ = 0;
    int select_ = -1;
    bool hasKeyPad_;
};

}  // namespace tarvex::framework
