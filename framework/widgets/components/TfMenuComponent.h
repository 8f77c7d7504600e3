#pragma once

#include "base/port/Core.h"
#include "base/resources/Id.h"
#include "base/types/Point.h"
#include "base/types/Rect.h"
#include "base/types/Size.h"
#include "framework/world/surfaces/ComponentBase.h"

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

namespace tarvex::framework {

/// A menu whose entries may open a second one. Entries are registered once; a menu lists those it shows. It
/// draws the tiles, and a class derived from it the labels and icons (TarvexEngine::Types::MenuComponent).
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
        int Icon = -1;
        bool Enable = true;
        int Column = 0;
        MenuItem* Parent = nullptr;                     // null in the first menu
        std::vector<std::unique_ptr<MenuItem>> Childs;  // the second menu
        // Of the last draw
        Rect DisplayRect;
        Styles DisplayStyle = Styles::Classic;
        bool Visible = false;

        /// Translated.
        Text Name() const;
        Text ToString() const;
    };
    using MenuItems = std::vector<std::unique_ptr<MenuItem>>;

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

    /// Throws IndexOutOfRangeException for a column above 9.
    void AddMenu(const Id& menuId, bool enable = true) { AddMenu(0, menuId, enable); }
    void AddMenu(int column, const Id& menuId, bool enable = true);
    /// Under an entry of the first menu.
    void AddMenu(const Id& parentMenuId, const Id& menuId, bool enable);
    void Clear();

    // --- State ------------------------------------------------------------------------------------------

    Styles Style;
    bool RestoreSubMenu = false;  // the next menu opens the second one again
    bool Focused = true;          // takes keys; else it is dark
    Point Offset;
    PointF Scale{1, 1, 1};
    int BorderShadowColor, BorderColor, BorderUpperColor;
    MenuItem* ClickedItem = nullptr;  // in this update
    MenuItem* DecidedItem = nullptr;  // one that opened no form, until CancelDecide
    void CancelDecide() noexcept { DecidedItem = nullptr; }

    /// Null for none.
    MenuItem* GetMenuItem(int id) const;
    MenuItem* SelectedItem() const { return GetMenuItem(select_); }
    Id SelectedItemId() const;
    void Select(int id) noexcept { select_ = id; }
    void Expand(int id);
    void Collapse();
    bool IsExpand() const noexcept { return expand_ != nullptr; }
    bool IsExpand(const Id& menuId) const noexcept { return expand_ && expand_->Id == menuId; }
    bool IsMoving() const noexcept { return openMainFrame_ < OPEN_LENGTH; }
    /// True when it opened a form.
    bool DecideMenu(MenuItem& item);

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

    static TfMenuComponent& GetSample();
    static int MenuColor(int line);
    static bool IsKeyMode();
    bool CheckParam(const Id& menuId, std::u16string_view key);
    std::unique_ptr<MenuItem> MakeItem(const Id& menuId, bool enable) const;

    MenuStates GetState(const MenuItem& item, Styles style) const;
    void DrawMenus(Graphics& g, const Rect& rect, const MenuItems& menus, Styles style, int openRatio);
    void DrawTile(Graphics& g, const MenuItem& item, int left, int top, const tarvex::Size& size,
                  Styles style, MenuStates state);
    void DrawMenuItem(Graphics& g, const Tile& tile);
    void DrawFinger(Graphics& g) const;

    void ForgetClearedItems();
    void RestoreSelection();
    void TakeKeys();
    void MoveSelection(int dx, int dy, bool openKey);

    static inline std::vector<MenuData> menuData_;
    static inline int mainMenuSelect_ = -1, subMenuSelect_ = -1;  // of the last menu
    static inline bool lastExpandOfTouch_ = false;

    MenuItems menuItems_;
    MenuItems cleared_;           // kept while something may point to them
    MenuItem* expand_ = nullptr;  // whose second menu is open
    bool expandOfTouch_ = false;
    int openMainFrame_ = 0, openSubFrame_ = 0, frame_ = 0;
    int select_ = -1;
    bool hasKeyPad_;
};

}  // namespace tarvex::framework
