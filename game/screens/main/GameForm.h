#pragma once

#include "game/screens/base/MyFormBase.h"
#include "game/screens/main/BottomBar.h"
#include "game/screens/main/Builder.h"
#include "game/screens/main/InfoBarController.h"
#include "game/shell/MainScreen.h"
#include "game/store/map/BuildPreview.h"
#include "game/turn/Simulation.h"

#include <optional>
#include <span>

namespace tarvex::framework {
class Camera;
class WorldComponent;
}  // namespace tarvex::framework

namespace game {

class SubFormStatusBarSub;
class Building;
class GameMap;
class SubFormWeatherBgSub;

/// The main screen: the store with its people and the bars around it. Time passes only while it is on top.
/// There is one for the whole run; its Init begins each game.
class GameForm : public MyFormBase, public MainScreen {
  public:
    using MainScreen::frame_;
    static constexpr int CURSOR_HIDE_WAIT = 40;
    static constexpr int ButtonIdSelect = 0, ButtonIdRotate = 1, ButtonIdShowEmptyToggle = 2;
    static constexpr int VIEW_BUTTON_KEY = Canvas::KEY_SOFT3;  // for the button at the edge of the view

    GameForm();
    ~GameForm() override;
    static GameForm& GetInstance() { return static_cast<GameForm&>(Checked(Current())); }

    Text ClassName() const override { return u"GameForm"; }
    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;

    // --- For the simulation -------------------------------------------------------------------------------

    TfFormBase& Form() override { return *this; }
    void AddInfoBar(int id, const Text& argS1 = u"", int argI1 = -1) override;
    void AddNotice(int noticeType, int mapId, int charaType, int charaId, int argI4,
                   const Text& argS1) override;
    void AddTutorialBar(int id) override { infoBarController_.AddTutorial(id); }
    void AddSpShelfBar(int id, int buildingUid, int spId) override;
    void DeleteInfoBar(int id, const Text& argS1) override { infoBarController_.DeleteInfo(id, argS1); }
    void ClearInfoBars() override { infoBarController_.Clear(); }
    void SerializeInfoBars(OutputStream& stream) const override { infoBarController_.Serialize(stream); }
    void DeserializeInfoBars(InputStream& stream) override { infoBarController_.Deserialize(stream); }
    void ResetOffscreen() override;
    void StartMoveCamera(TfMapChip& mapChip) override;
    void GlideTo(const Point& corner) override { tmp_targetPos.push_back(corner); }
    void StopGliding() override { tmp_targetPos.clear(); }
    MapChip* TouchedChip() const override { return onTouchChip_; }
    void ForgetTouch() override;
    void ForgetChips() override;
    void AddGarbageButton(MapChip& chip) override;
    void UpdateStatusBar() override;
    void UpdateCurrentWeather() override;
    bool FollowWorld() override;
    void OnTouchCamera(TouchEvent& e) override;
    void OnDynamicRender(Graphics& g) override;

    // --- For other screens --------------------------------------------------------------------------------

    /// Frame -1: the model's own.
    void BuildMode(ChipModel* model, int buildFrame = -1) { builder_.BuildMode(model, buildFrame); }
    void DestructMode() { builder_.DestructMode(); }
    /// Null: the player is still to pick a building.
    void ReplaceMode(MapChip* from) { builder_.ReplaceMode(from); }

    /// Hands out the samples that these products have earned.
    void GetRewardItem(std::span<const int> productIds);
    /// The same for all that the shelves of the store sell.
    void GetRewardItemsOfStore();
    void FinishCapture();

    // Only developers' builds take new values.
    bool FpsTestEnabled() const noexcept { return fpsTestEnabled_; }
    void SetFpsTestEnabled(bool enabled);
    int MiddleSpeedModeFps() const noexcept { return middleSpeedModeFps_; }
    void SetMiddleSpeedModeFps(int fps);

    // --- For its own parts --------------------------------------------------------------------------------

    static WorldComponent& World();
    static Camera& GetCamera();
    static GameMap& Map();
    template <class... States>
    bool InState(const States&... states) const noexcept {
        return ((state_.Value == states.Value) || ...);
    }
    /// In one of the states in which the player places, moves or demolishes.
    bool IsBuilding() const noexcept {
        return InState(STATE_BUILD, STATE_BUILD_RANGE, STATE_DESTRUCT, STATE_REPLACE);
    }
    /// What the player is placing or moving, or null.
    static const ChipModel* Held() noexcept { return BuildPreview::Current().buildModel_; }
    /// The chip under the point that was touched last; null outside the map.
    static MapChip* SavedCursorChip();
    /// The edges of the view that a dragged building is near, a bit for each Dir.
    int CheckTouchScreenEnd() const;
    void UpdateCameraLimit(bool isUnLimit);
    /// What the player sees at a point of the world: a building, a person, or the ground. The chip is where
    /// it stands; null outside the map. A building comes before whoever stands on its chip.
    struct Sight {
        MapChip* chip;
        Ref<Human> human;
    };
    static Sight Look(const Point& at);
    /// The clerk or customer nearest to a point of the world, or null.
    static Ref<Human> GetHuman(int x, int y);

    Builder builder_{*this};
    BottomBar bottomBar_{*this};
    InfoBarController infoBarController_;

    MapChip* selectedChip_ = nullptr;          // whose screen was opened
    std::optional<PointF> selectTouchCamera_;  // its position since the last touch, until it moves
    MapChip* onTouchChip_ = nullptr;
    Weak<Human> onTouchHuman_;
    std::vector<Point> tmp_targetPos;        // where the camera is still to go
    std::vector<MapChip*> garbageButton_l_;  // whose litter got a sign in this paint
    int cursorHideWait_ = 0;                 // frames for which the cursor still shows
    bool isKeyCursor_ = false;               // keys moved it last, so what they will open is lit
    bool showShelvesEmptyNum_ = true;

    static inline bool autoSave_ = false;    // at the end of the frame
    static inline bool packForEnd_ = false;  // at the begin of the next one
    std::int64_t autoSaveTime_ = 0;          // when the last one was asked for
    bool isUnsaved_ = false;                 // the game has been packed since then
    static void PackForEnd();
    /// The player has changed the game while its time passes.
    static void NoteDeed();

  protected:
    bool OnTouchEvent(TouchEvent& e) override;
    void OnUpdateSoftLabel(int& softL, int& softR, int& softM) override;
    void OnChangeState(const FormState& before) override;

  private:
    // The frame (GameForm.cpp)
    void ApplyDisplaySettings();
    static void ClearStaleNewMarks();
    int ChooseFrameRate() const;
    void Ch_ScreenSizeChange();
    void UpdateSoftKeys();
    void UpdateShare();
    void Capture();
    static void RestockShelves();

    // A step of the simulation (GameStep.cpp)
    void StateMain(int frameCount, const Simulation::Turned& turned);
    void ExplainEmptyShelf();
    void OnSelect();
    void OnTapHuman(const Ref<Human>& human);
    void OnTapChip(MapChip& chip);
    void OnTapShelf(MapChip& chip, Building& shelf);
    void OpenCard(const Ref<Human>& human);

    // States (GameStates.cpp)
    void _update(int frameCount);
    void GlideCamera();
    void UpdateTutorialCamera();
    void UpdateShowCamera();
    void AimAtTutorialChip();
    void AimAtChips(const std::vector<MapChip*>& chips);

    // The camera (GameCamera.cpp)
    void OnCameraDown(const Point& at);
    static void SaveCursor(const Point& at);
    static void Select(const MapChip* chip, const Point& at);
    void FitView();
    void MoveCursor();
    void LetGo();
    void EndMoveCamera();

    // Drawing (ScreenOverlay.cpp)
    void _draw(Graphics& g);
    void DrawSky(Graphics& g) const;
    void DrawScreenEdges(Graphics& g) const;
    /// Since it began; -1 without a fever.
    int FeverSteps() const;
    bool MayShowFever() const;
    void UpdateFeverMessage();
    void DrawFeverCutIn(Graphics& g) const;
    void DrawDebugInfo(Graphics& g) const;

    Ref<WorldComponent> world_;
    Ref<SubFormStatusBarSub> subFormStatusBar_;
    Ref<SubFormWeatherBgSub> subFormWeatherBg_;
    Ref<TfFormBase> subFormShare_;

    int middleSpeedModeFps_ = 40;
    bool fpsTestEnabled_ = false;
    bool feverAnnounced_ = false;
    Point origin_cameraPos;  // where the present glide began

    // What a script's move of the camera interrupted
    FormState stateBeforeMove_;
    bool touchBeforeMove_ = true;
    bool captured_ = false;  // its screenshot is being shared
};

}  // namespace game
