/*
 * Brings the framework up and takes it down. Awake binds the classes, Init creates the save
 * manager, the service and the application data from those bindings, and Start opens the storage,
 * gets a system record and shows the boot form. They have to run in this order, for Init creates
 * what Awake has bound, and Start uses the save manager without asking whether it is there. Finish
 * lets go of what Init and Start have stored.
 */
#include "framework/engine/TarvexEngine.h"

#include "base/app/IApplication.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/io/AssetReader.h"
#include "base/io/Encrypter.h"
#include "base/io/RecordStore.h"
#include "base/io/Storage.h"
#include "base/port/Config.h"
#include "base/text/Language.h"
#include "base/types/Color.h"
#include "framework/core/FormManager.h"
#include "framework/core/GameScreen.h"
#include "framework/core/ServiceHub.h"
#include "framework/core/TfAppData.h"
#include "framework/core/TfFormBase.h"
#include "framework/data/DataManager.h"
#include "framework/data/ScriptEngine.h"
#include "framework/data/TfDataPack.h"
#include "framework/data/TfSaveManager.h"
#include "framework/engine/TfBootFormEngine.h"
#include "framework/engine/TfDebugFormEngine.h"
#include "framework/engine/TfGameFormEngine.h"
#include "framework/engine/TfSpFormEngine.h"
#include "framework/engine/TfTalkFormEngine.h"
#include "framework/engine/TfTitleFormEngine.h"
#include "framework/map/models/ModelCore.h"
#include "framework/widgets/TfCommonControl.h"
#include "framework/widgets/TfTouchGuide.h"
#include "framework/widgets/components/TfMenuComponent.h"
#include "framework/widgets/components/TfPopupMessageComponent.h"
#include "framework/world/TfFukidashi.h"
#include "framework/world/surfaces/SurfaceManager.h"
#include "framework/world/surfaces/TfGameBanner.h"
#include "framework/world/surfaces/TfGamePad.h"
#include "framework/world/surfaces/TfGameView.h"
#include "framework/world/surfaces/TfTouchEffect.h"

namespace tarvex::framework {
namespace {

/// A game may come with a key of its own for its files.
void ReadKeyFile() {
    // Without the file the encrypter keeps the key it has.
    const std::optional<Bytes> file = Storage::Read(Storage::MEDIA_RESOURCE, u"encrypt_key.inf");
    if (!file) return;
    const Text key = Text::FromUtf8({reinterpret_cast<const char*>(file->data()), file->size()});
    Encrypter::SetEncryptionKey(Encrypter::ParseKey(key));
}

/// A game may come with saves; they never replace the player's.
void CopyShippedSaves() {
    // Counts up from the system's record, 0, and ends at the first number that has no shipped
    // file. The numbers must therefore have no gap: with 0, 1 and 3 shipped, 3 is never reached.
    for (int record = 0;; record++) {
        const Text name = RecordStore::GetFileName(0, record);
        const std::optional<Bytes> shipped =
            Storage::Read(Storage::MEDIA_RESOURCE, Concat(u"save/", name, u".dat"));
        if (!shipped) return;
        if (!Storage::Exists(Storage::MEDIA_RECORDSTORE, name))
            Storage::Write(Storage::MEDIA_RECORDSTORE, name, *shipped);
    }
}

}  // namespace

TarvexEngine& TarvexEngine::GetInstance() {
    // Made at the first call; the language sees to it that this happens once, even with several
    // threads.
    static TarvexEngine engine;
    return engine;
}

// The pointer leads into the table. Adding other styles doesn't move the entry, but setting the
// same style again changes what the pointer shows.
const port::ClassInfo<TfFormBase>* TarvexEngine::GetFormType(FormStyles formType) {
    const auto type = formTypeTable_.find(formType);
    return type == formTypeTable_.end() ? nullptr : &type->second;
}

void TarvexEngine::SetFormType(FormStyles formType, port::ClassInfo<TfFormBase> type) {
    formTypeTable_.insert_or_assign(formType, std::move(type));
}

void TarvexEngine::Awake() {
    Types::AppData.SetDefault<TfAppData>();
    Types::DataPack.SetDefault<TfDataPack>();
    Types::CommonControl.SetDefault<TfCommonControl>();
    Types::EventProcedure.SetDefault<TfCommonControl>();
    Types::Coin.SetDefault<TfCoin>();
    Types::GameView.SetDefault<TfGameView>();
    Types::GamePad.SetDefault<TfGamePad>();
    Types::GameBanner.SetDefault<TfGameBanner>();
    Types::TouchEffect.SetDefault<TfTouchEffect>();
    Types::Fukidashi.SetDefault<TfFukidashi>();
    Types::TouchGuide.SetDefault<TfTouchGuide>();
    Types::MenuComponent.SetDefault<TfMenuComponent>();
    Types::PopupMessageComponent.SetDefault<TfPopupMessageComponent>();

    // The one style that gets a form class here. For the others GetFormType returns null until
    // SetFormType is called for them.
    SetFormType(FormStyles::Dialog, port::ClassInfo<TfFormBase>::Of<WaitForm>(u"WaitForm"));
    Types::FormEngine::Boot.SetDefault<TfBootFormEngine>();
    Types::FormEngine::Dialog.SetDefault<TfDialogFormEngine>();
    Types::FormEngine::Game.SetDefault<TfGameFormEngine>();
    Types::FormEngine::Title.SetDefault<TfTitleFormEngine>();
    Types::FormEngine::Action.SetDefault<TfActionFormEngine>();
    Types::FormEngine::Talk.SetDefault<TfTalkFormEngine>();
    Types::FormEngine::Sp.SetDefault<TfSpFormEngine>();
    Types::FormEngine::Debug.SetDefault<TfDebugFormEngine>();

    SurfaceManager::Install();
    DataManager::OnTablesLoaded = ModelCore::MakeAll;
}

void TarvexEngine::Init() {
    saveManager_ = Types::SaveManager.Create();
    // A game without a service type leaves service_ null.
    if (Types::TarvexService) service_ = Types::TarvexService.Create();
    Checked(IApplication::GetCurrentApp()).SetCommonControl(Types::CommonControl.Create());
    // Comes after the save manager, because Start, which the application data calls, relies on
    // saveManager_.
    apdat_ = Types::AppData.Create();
}

void TarvexEngine::Start(const Ref<TfFormBase>& boot) {
    Config::FRAMEWORK = true;
    Config::ASIA_FONT_SCALE = true;
    Canvas::GetInstance().SetBackground(Color(0, 0, 0));

    // The folder is made from APPLI_NAME, so the name has to be final before Start; a later change
    // would not move the folder.
    Storage::Setup(Storage::ACCESS_PLATFORM, Storage::SHARE_APPLICATION, u"tarvexsoft/" + Config::APPLI_NAME);
    RecordStore::Setup();
    // A game's own key is in place before the asset security is switched on and before the
    // system's record is loaded.
    ReadKeyFile();
    AssetReader::SetSecurity(true);
    // Must come before the question below. A shipped record 0 then counts as present at the first
    // start and is loaded; otherwise NewSystem would make a fresh one instead.
    CopyShippedSaves();
    if (saveManager_->ExistsSystem()) {
        saveManager_->LoadSystem();
    } else {
        saveManager_->NewSystem();
    }

    GameScreen::GetInstance().Setup();
    Language::LoadTranslateTable();
    Graphics::SetAutoTextLayout(true);
    // The service gets its block out of sysBins, so the system's record must have been loaded or
    // made by now.
    ServiceHub& service = ServiceHub::GetInstance();
    if (service.IsEnabled())
        service.Init(Config::APPLI_VERSION,
                     port::At(saveManager_->System()->sysBins, TfSystemData::SYSBIN_TARVEX_SERVICE));

    // Kept even when it is null, since Reboot goes back to this same form object. With null, Start
    // ends here and leaves the current form alone.
    bootForm_ = boot;
    if (!boot) return;
    // Set before the change of forms, so that the form already knows it while it becomes the
    // current one.
    boot->IsBootForm = true;
    FormManager::GetInstance().ChangeCurrentForm(boot);
}

void TarvexEngine::Reboot() {
    FormManager::GetInstance().ChangeCurrentForm(bootForm_);
}

void TarvexEngine::NewGame() {
    ScriptEngine::GetInstance().NewGame();
}

void TarvexEngine::Finish() {
    // The test covers a Finish without an Init, or a second one.
    if (saveManager_) saveManager_->CancelAutoSave();  // what is being written still asks the game
    bootForm_ = nullptr;
    apdat_ = nullptr;
    service_ = nullptr;
    saveManager_ = nullptr;
    // The counterpart of Install in Awake. The table of form types is static and isn't cleared
    // here, so its entries outlast the run.
    SurfaceManager::Uninstall();
}

}  // namespace tarvex::framework
