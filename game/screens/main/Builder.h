#pragma once

#include "base/types/Location.h"
#include "base/types/Point.h"
#include "base/types/Rect.h"
#include "game/Prelude.h"

#include <optional>
#include <vector>

namespace tarvex {
class Graphics;
}

namespace game {

class Building;
class ChipModel;
class GameForm;
class MapChip;

/// The main screen while the player places, moves and demolishes. The cursor is the centre of the view, and
/// what is placed has its anchor, the lowest of its cells, under it. A finger can take hold of a building
/// that is being moved, and pull it elsewhere; then the view comes to it.
class Builder {
  public:
    explicit Builder(GameForm& form) noexcept : form_(form) {}
    void Reset();

    // --- Modes and places (Builder.cpp) --------------------------------------------------------------------

    void BuildMode(ChipModel* model, int buildFrame);
    void DestructMode();
    void ReplaceMode(MapChip* from);

    void UpdateBuildPermission();
    /// Frame -1: the one that is held.
    bool IsBuildPossible(const ChipModel& model, int xi, int yi, int frame = -1) const;
    /// May lie outside the map.
    Location GetCursorLocation() const;
    MapChip* GetCursorChip() const;
    /// From the first corner of a range to the cursor.
    std::vector<MapChip*> GetBuildRange() const;
    // In ideas, of the range
    int GetBuildPrice(const ChipModel& model) const;
    static int GetDestructPrice(int /*modelNo*/) { return 0; }

    /// Builds what is held, or moves it.
    void BuildRun(const Location& loc);
    void BuildAfter();

    // --- Input (BuildInput.cpp) ---------------------------------------------------------------------------

    void Update();
    // At points of the world
    void OnTouchDown(const Point& at, bool building);
    void OnTouchUp(const Point& at);
    void OnTouchEnd();
    /// A finger has hold of the building that is being moved.
    bool IsDragging() const;

    // --- Drawing (BuildOverlay.cpp) -----------------------------------------------------------------------

    /// In the world.
    void Render(Graphics& g);
    /// The bar and the buttons, on the screen.
    void DrawBuildInfo(Graphics& g) const;
    /// Where the bar ends; 0 without one.
    int BarBottom() const;
    /// The marker around these cells.
    static void DrawMapChipRange(Graphics& g, const Rect& cells, int height);
    /// The same, shining through what stands on them.
    static void DrawMapChipRangeOnTop(Graphics& g, const Rect& cells, int height);
    static void DrawCursor(Graphics& g, const Point& at, const MapChip& chip);

    int buildFrame_ = 0;  // tells which way it faces
    int constructBlinkWait_ = 0;
    Location buildRoadStart_ = Location::Null;  // the first corner of a range
    Location replaceFrom_ = Location::Null;     // where the building that is being moved stands
    Location tmp_loc_;                          // the cell for which the pattern's bonus was worked out

    bool isTouchDrag_ = false;  // the present touch has moved

  private:
    ChipModel*& Model() const noexcept;
    /// Of what is held, or one cell.
    Rect Footprint(const Location& anchor) const;
    bool IsPermitted(const Location& cell) const;
    void BeginMode();
    /// Null unless a building is being moved.
    Building* Moved() const;

    /// The player looks for a building to move or demolish.
    bool IsChoosing() const;
    /// The cell that a point of the world means: that of the building which is seen there while the player
    /// chooses one, else of the ground.
    Location GetLocation(const Point& at) const;
    /// Where the anchor of what is held is.
    Point GetAnchorPoint() const;
    bool IsHeldAt(const Point& at) const;
    /// What is held stays at that point while the view brings it into its centre.
    void BringView(const Point& at);

    void ScrollAtEdges();
    void UpdateBuild();
    void UpdateRange();
    void UpdateDestruct();
    void UpdateReplace();
    void SelectToBuild();
    /// One of the kind that is held, where that would stand; null if there is none.
    MapChip* FindUnfinishedShelf(const Location& cell) const;
    void BuildRange();
    void Demolish(MapChip& chip);
    void SelectToMove(MapChip& chip);
    void PutBack();
    void UpdateHeld(bool quiet);
    void Leave(int modelId = -1);
    void Refuse(const Text& message);

    void RenderMarkers(Graphics& g, const MapChip& marked) const;
    void RenderPreview(Graphics& g, const Location& cell);
    void FaceAutomatically(const Location& cell);
    void RenderDragArrows(Graphics& g, const MapChip& chip);
    bool ShowsBar() const;
    void DrawBuildBar(Graphics& g) const;
    void DrawButtons(Graphics& g) const;
    bool HasShowEmptyToggle() const;
    void DrawShowEmptyToggleButton(Graphics& g) const;

    GameForm& form_;
    int destructRoadModel_ = -1;  // of the range that is being demolished
    int cursorPressCnt_ = 0;      // frames at an edge of the screen
    int touchBuildDragFrame_ = 0;
    std::optional<Point> grip_;   // from the finger that pulls to the anchor
    std::optional<Point> ahead_;  // the anchor, until the view has come to it
    struct Gone {
        Point at;
        Location cell;
        int wait = 30;  // for the second click of two
    };
    /// What was just demolished. A click too many doesn't take what is seen there now.
    std::optional<Gone> gone_;
};

}  // namespace game
