/*
 * Runs the main screen. Init builds the world through MapManager, enters STATE_MAIN and makes the
 * bars around the view; from then on Update leads each frame through packing, the camera, one or
 * two steps of the game, saving and the keys. Changes are packed with SaveManager first and
 * written by an automatic save later, and a few flags carry such work over to a frame in which it
 * can be done. Work that belongs to this screen alone waits until no other form lies on top.
 */
#include "game/screens/main/GameForm.h"

#include "base/app/IApplication.h"
#include "base/port/Config.h"
#include "framework/core/FormManager.h"
#include "framework/world/WorldComponent.h"
#include "game/data/Data.h"
#include "game/data/SoundDefine.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/SubFormDialog.h"
#include "game/screens/boot/SubFormStatusBar.h"
#include "game/screens/event/SubFormWeatherBg.h"
#include "game/screens/menu/SubFormShare.h"
#include "game/shell/GamePad.h"
#include "game/shell/GameView.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MapManager.h"
#include "game/store/map/Purchasing.h"
#include "game/store/people/Human.h"
#include "game/turn/SaveManager.h"
#include "game/turn/TutorialManager.h"
#include "host/Clock.h"
#include "online/platform/SNSShareUtil.h"

namespace game {
namespace {

constexpr int kNormalFps = 30, kMiddleFps = 40, kSlowFps = 10;
constexpr int kRestockButton = TfGameView::KEYID_USER3;  // of the status bar
/// The other automatic saves come at hours of the game, which stands still while the player builds or is in
/// its screens. In play they are never so far apart.
constexpr std::int64_t kLongestUnsavedMs = 4 * 60 * 1000;

}  // namespace

GameForm::GameForm() : MyFormBase(FormStyles::Game) {
    Current() = this;
}

GameForm::~GameForm() {
    // A newer form may already have taken the place, and must keep it.
    if (Current() == this) Current() = nullptr;
}

WorldComponent& GameForm::World() {
    // Needs a world, which MapManager has to have made by then.
    return *MapManager::GetInstance().world_;
}

Camera& GameForm::GetCamera() {
    return World().Camera;
}

GameMap& GameForm::Map() {
    return MapManager::GetInstance().currentMap_();
}

void GameForm::ForgetChips() {
    TutorialManager::GetInstance().tutorialChip_ = nullptr;
    // Plain pointers to chips, which is why Init drops them before MapManager sets up its maps
    // again.
    onTouchChip_ = selectedChip_ = nullptr;
    garbageButton_l_.clear();
}

void GameForm::ForgetTouch() {
    onTouchChip_ = nullptr;
    onTouchHuman_.reset();
}

void GameForm::AddGarbageButton(MapChip& chip) {
    // Keeps each chip in the list once; a second request is only traced.
    if (IListExtension::IndexOf(garbageButton_l_, &chip) == -1)
        garbageButton_l_.push_back(&chip);
    else
        Trace(u"ゴミボタンのリストに重複があったので避けました。");
}

bool GameForm::Init() {
    MyFormBase::Init();
    ForgetChips();
    ForgetTouch();
    builder_.Reset();
    bottomBar_.Reset();
    tmp_targetPos.clear();
    loopCounter_ = cursorHideWait_ = 0;
    isKeyCursor_ = false;
    TutorialManager::GetInstance().tutorialId_ = -1;
    showShelvesEmptyNum_ = true;
    middleSpeedModeFps_ = kMiddleFps;
    autoSave_ = eventCheck_ = false;
    packForEnd_ = true;
    // The time without a save counts from here, not from the start of the program.
    autoSaveTime_ = host::clock::MonotonicMs();

    MapManager& maps = MapManager::GetInstance();
    maps.Init();
    // Only after maps.Init(). The view's size has to be known too before the world is given its
    // place.
    world_ = maps.world_;
    Ch_ScreenSizeChange();
    world_->SetPosition(VIEW_X, VIEW_Y, VIEW_W, VIEW_H);
    state_ = {};  // so that the new world's camera is set up, whatever the last game ended in
    ChangeState(STATE_MAIN);
    ApplyDisplaySettings();
    TutorialManager::GetInstance().Init();

    const PlayerData& player = PlayerData::GetInstance();
    // A game that is loaded in the middle of a fever, past its cut-in, counts as announced, so the
    // message isn't shown again.
    feverAnnounced_ = player.flg_fever && FeverSteps() >= PlayerData::FEVER_CUTIN_FRAME;
    UpdateCurrentWeather();
    subFormStatusBar_ = Make<SubFormStatusBarSub>();
    UpdateStatusBar();  // the store is seen before its first step
    subFormShare_ = Make<SubFormShareSub>();

    AppData::GetInstance().isUpdateBGM_ = true;
    ClearStaleNewMarks();
    GamePad::UpdateMenuNew();
    ScriptEvent::ExecEvent(EventData::GAME_START);
    return true;
}

void GameForm::ApplyDisplaySettings() {
    IApplication& app = app_();
    app.SetOrientation(app.GetOrientation());
    AppData::UpdateResolutionScaleRatio();
}

void GameForm::ClearStaleNewMarks() {
    const PlayerData& player = PlayerData::GetInstance();
    for (ChipModel& model : Data::chipModel) {
        // Only a model that has been found, is still marked new and already stands on the current
        // map loses its mark.
        if (!player.chipModel_find[model.id_] || !model.new_ ||
            MapManager::GetInstance().GetTotalBuilding(model.id_, S::CurrentMapId) == 0)
            continue;
        Trace(model.name_, u"は設置済みなのでNEWを消しました。");
        model.new_ = false;
    }
}

bool GameForm::Update() {
    SaveManager* saves = SaveManager::GetInstance();
    // At 0 this is the first update since the screen came back to the front.
    if (saves && continuousUpdate_ == 0) saves->CurrentVisit().NoteReturn();
    // Before a step opens the next screen. While a save is written, it can't be packed.
    if (packForEnd_ && !(saves && saves->IsWriting())) {
        PackForEnd();
        packForEnd_ = false;
        isUnsaved_ = true;
    }
    // Adds to a request that was made elsewhere and never takes one back. The limit is 240000 ms:
    // with something unsaved, a save is asked for at 240001.
    autoSave_ |= isUnsaved_ && host::clock::MonotonicMs() - autoSaveTime_ > kLongestUnsavedMs;
    MyFormBase::Update();
    if (cursorHideWait_ > 0) --cursorHideWait_;
    // The screen that has just closed may have shown what was new.
    if (continuousUpdate_ == 0) GamePad::UpdateMenuNew();
    MoveCursor();
    LetGo();
    // After the keys and the follow target have had their say, so that the view they leave is
    // brought back inside the limits.
    UpdateCameraLimit(PlayerData::GetInstance().flg_game.Has(PlayerData::GAME_TUTORIAL));

    AppData& data = AppData::GetInstance();
    data.UpdateMainBGM();
    if (IsTop()) data.UpdateBGMVolumn();
    FormManager::GetInstance().FrameRate = ChooseFrameRate();

    const bool twoSteps = S::System::GameSpeed == AppData::GAME_SPEED_HIGH && InState(STATE_MAIN);
    _update(0);
    // Asks again, since the first step may have opened a screen over this one.
    if (twoSteps && IsActive()) _update(1);

    Ch_ScreenSizeChange();
    UpdateFeverMessage();
    // Screens that have just opened may still owe their rewards.
    if (AppData::IsTopForm(this) && std::exchange(autoSave_, false)) {
        Trace(u" >>  [ AUTO SAVE ] ");
        AppData::AutoSave();
        isUnsaved_ = false;
        autoSaveTime_ = host::clock::MonotonicMs();
    }
    TutorialManager::GetInstance().Update();
    if (!AppData::IsTopForm(this)) ForgetTouch();  // or a key would open it later

    if (InState(STATE_CAPTURE)) Capture();
    if (InState(STATE_SHARE)) UpdateShare();
    if (InState(STATE_MAIN) && AppData::IsTopForm(this)) UpdateSoftKeys();  // not over an event
    if (Config::DEBUG && InState(STATE_TUTORIAL) && canvas_().CheckKeyPulse(Canvas::KEY_5))
        ChangeState(STATE_MAIN);
    if (Config::DEBUG && !IsTop()) FormManager::GetInstance().FrameRate = kNormalFps;
    // Keeps asking for as long as another form covers this one.
    packForEnd_ |= !AppData::IsTopForm(this);  // once the screen that has opened has closed
    return true;
}

int GameForm::ChooseFrameRate() const {
    if (Config::DEBUG && (canvas_().IsGameSkip() || canvas_().CheckKeyState(Canvas::KEY_4))) return kSlowFps;
    const bool middle = fpsTestEnabled_ || S::System::GameSpeed == AppData::GAME_SPEED_MID;
    // High speed stays at 30 frames and gets its pace from the second step in Update: 60 steps a
    // second, against 40 at middle speed.
    return middle ? middleSpeedModeFps_ : kNormalFps;
}

void GameForm::SetFpsTestEnabled(bool enabled) {
    if (Config::DEBUG) fpsTestEnabled_ = enabled;
}

void GameForm::SetMiddleSpeedModeFps(int fps) {
    if (Config::DEBUG) middleSpeedModeFps_ = fps;
}

void GameForm::Ch_ScreenSizeChange() {
    // What is left to the right of the view's origin: a game 480 wide with VIEW_X at 20 gives 460.
    VIEW_W = GameView::GetGameWidth() - VIEW_X;
    VIEW_H = GameView::GetGameHeight() - VIEW_Y;
}

/// Should the program end while a screen covers this one. What is done in that screen is packed when it has
/// closed.
void GameForm::PackForEnd() {
    // Packs at once what has been done so far. The flag set below has Update pack again later,
    // with what the covering screen changed.
    if (SaveManager* saves = SaveManager::GetInstance()) saves->PackForEnd();
    packForEnd_ = true;
}

void GameForm::UpdateSoftKeys() {
    // One chain, so that a frame answers at most one key, the earlier before the later.
    if (Config::DEBUG && canvas_().CheckKeyPulse(Canvas::KEY_0)) {
        screens::Open(screens::Debug{});
    } else if (Soft::MENU.IsPush()) {
        AppData::PlaySe(SoundDefine::ClickAndOpen);
        // Before the menu opens, so that the pack holds the state of play as the player left it.
        PackForEnd();
        screens::Open(screens::GameMenu{});
    } else if (Soft::DETAIL.IsPush()) {
        // The key does nothing unless the camera follows a person.
        if (const Ref<Human> human = As<Human>(GetCamera().FollowTarget())) OpenCard(human);
    } else if (Soft::SAVE.IsPush()) {
        AppData::GetInstance().PlayJingle(SoundDefine::SaveStart);
        Push(SubFormDialogSaveSub::MakeSaveDialog());
    } else if (canvas_().CheckKeyPulse(VIEW_BUTTON_KEY)) {
        RestockShelves();
    }
}

void GameForm::OnUpdateSoftLabel(int& softL, int& softR, int& /*softM*/) {
    if (InState(STATE_MAIN)) softL = GetCamera().FollowTarget() ? Soft::DETAIL : Soft::SAVE;
    // Overrides the label chosen above, but only for a held chip that can be turned. One that fits
    // neither case below keeps the label it came with.
    if (InState(STATE_BUILD, STATE_REPLACE) && Held() && Held()->Core->CheckRotate()) {
        if (Held()->Check(ChipModel::FLAG_SELECT) && Held()->type_ == ChipModel::TYPE_FACILITY)
            softL = Soft::DETAIL;
        else if (Held()->Check(ChipModel::FLAG_INDOOR))
            softL = Zh() ? Soft::NONE : Soft::ROTATE;
    }
    // Comes last and touches the right key alone: a tutorial offers the way back only where it may
    // be left.
    if (PlayerData::GetInstance().flg_game.Has(PlayerData::GAME_TUTORIAL))
        softR =
            TutorialManager::CanLeave(TutorialManager::GetInstance().tutorialId_) ? Soft::MODORU : Soft::NONE;
}

bool GameForm::OnTouchEvent(TouchEvent& e) {
    if (!e.component) return true;
    Trace(u"Ontouch event ", e.component->id, u" : ", e.x, u" : ", e.y, u" : ", e.component->value);
    // Buttons are answered with false before their value is looked at; every other component gives
    // true.
    if (e.component->id == TfGameView::ID_BUTTON) return false;
    if (e.component->value == kRestockButton) RestockShelves();
    return true;
}

void GameForm::NoteDeed() {
    if (SaveManager* saves = SaveManager::GetInstance()) saves->CurrentVisit().NoteDeed();
}

void GameForm::RestockShelves() {
    // Comes before NoteDeed, so a press that finds nothing to restock doesn't count as a deed.
    if (!Map().hasRestockableShelf()) return;
    NoteDeed();
    BackRoom::RestockShelves();
}

void GameForm::UpdateShare() {
    // Returns at once, so that the shoot button isn't looked at in a frame that leaves the
    // sharing.
    if (Soft::MODORU.IsPush()) return ChangeState(STATE_MAIN);
    if (canvas_().CheckKeyPulse(Canvas::KEY_0)) ChangeState(STATE_CAPTURE);  // the shoot button
}

void GameForm::Capture() {
    // Update calls this in each frame of STATE_CAPTURE, but one screenshot is enough. The flag is
    // freed when the sharing reports back.
    if (std::exchange(captured_, true)) return;
    SNSShareUtil::ShareScreenshot(Config::APPLI_TITLE, u"", [self = Self(this)] {
        self->captured_ = false;
        // The state may have changed before the answer came, and then it is left as it is.
        if (self->InState(STATE_CAPTURE)) self->FinishCapture();
    });
}

void GameForm::FinishCapture() {
    ChangeState(STATE_MAIN);
    // After the change of state, so that the forms are drawn as they look in play.
    FormManager::GetInstance().DrawAllForms();
}

void GameForm::AddInfoBar(int id, const Text& argS1, int argI1) {
    infoBarController_.AddInfo(id, argS1, argI1);
}

void GameForm::AddNotice(int noticeType, int mapId, int charaType, int charaId, int argI4,
                         const Text& argS1) {
    infoBarController_.AddNotice(noticeType, mapId, charaType, charaId, argI4, argS1);
}

void GameForm::AddSpShelfBar(int id, int buildingUid, int spId) {
    infoBarController_.AddSpShelf(id, buildingUid, spId);
}

void GameForm::ResetOffscreen() {
    // Can be called before Init has set the world, and then does nothing.
    if (world_) world_->Refresh();
}

void GameForm::UpdateStatusBar() {
    if (subFormStatusBar_) subFormStatusBar_->UpdateInfo();
}

void GameForm::UpdateCurrentWeather() {
    // Made on first use, which is in Init, and kept for later changes of the weather.
    if (!subFormWeatherBg_) subFormWeatherBg_ = Make<SubFormWeatherBgSub>();
    subFormWeatherBg_->UpdateCurrentWeather();
}

}  // namespace game
