/*
 * Puts the game's classes, forms and functions into the framework's places for them and makes the
 * application object. MakeApplication demands the data, creates the configuration and sets the
 * title before it builds Application. That class passes BindClasses to TfMain, which thereby gets
 * the bindings, the registrations of resources, data and screens, and the hooks for script lines.
 * On the way out, Application clears the world and the pictures itself.
 */
#include "game/app/Application.h"

#include "base/app/KeyRoom.h"
#include "framework/engine/TarvexEngine.h"
#include "framework/engine/TfMain.h"
#include "framework/world/WorldClasses.h"
#include "game/app/DataPack.h"
#include "game/app/FormEngines.h"
#include "game/app/TarvexService.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/resid/Resource.h"
#include "game/screens/RegisterScreens.h"
#include "game/screens/boot/BootForm.h"
#include "game/screens/boot/TitleForm.h"
#include "game/screens/main/GameForm.h"
#include "game/screens/menu/DebugForm.h"
#include "game/shell/GamePad.h"
#include "game/shell/MyConfig.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/Human.h"
#include "game/turn/SaveManager.h"
#include "game/turn/ScriptLines.h"
#include "host/Assets.h"
#include "host/Display.h"
#include "online/http/Http.h"

namespace game {
namespace {

// The main form is stored twice, as made and as the result of Get, and both must go on meaning the
// same form. Replacing one means replacing the other.
void MakeForms(AppData& data) {
    const auto main = Make<GameForm>();
    data.gameForm_ = main;
    data.frmGame_ = main.Get();
    data.frmTitle_ = Make<TitleForm>();
    data.frmBoot_ = Make<BootForm>();
}

void NameForms() {
    using Info = port::ClassInfo<TfFormBase>;
    TarvexEngine::SetFormType(FormStyles::Boot, Info::Of<BootForm>(u"BootForm"));
    TarvexEngine::SetFormType(FormStyles::Title, Info::Of<TitleForm>(u"TitleForm"));
    TarvexEngine::SetFormType(FormStyles::Game, Info::Of<GameForm>(u"GameForm"));
    TarvexEngine::SetFormType(FormStyles::Dialog, Info::Of<SubForm>(u"SubForm"));
    TarvexEngine::SetFormType(FormStyles::FullDialog, Info::Of<DebugForm>(u"DebugForm"));
}

void BindClasses() {
    using Types = TarvexEngine::Types;
    Types::AppData.Bind<AppData>();
    Types::SaveManager.Bind<SaveManager>();
    Types::GamePad.Bind<GamePad>();
    Types::DataPack.Bind<DataPack>();
    Types::FormEngine::Game.Bind<GameFormEngine>();
    Types::FormEngine::Talk.Bind<TalkFormEngine>();
    Types::FormEngine::Sp.Bind<SpFormEngine>();
    TfTarvexService::BindClasses();
    Types::TarvexService.Bind<TarvexService>();
    Types::Notify.Bind<MyNotify>();
    // Stores the function without calling it, so no form is made at this point.
    AppData::MakeForms = &MakeForms;
    AppData::LastHttpError = &Http::GetErrorText;
    TfSaveManager::UseBackup = true;
    KeyRoom::beside = 64;
    // Where the keys lie below, a window in the middle leaves the status bar's counters free, which reach as
    // far down.
    constexpr int kCounters = 28;
    // The counters' height counts twice because a centred window splits the spare room evenly: 56
    // more in all leaves 28 above and 28 below.
    KeyRoom::below = GamePad::SIZE_PLAIN_MIN + 2 * kCounters;

    Resource::Regist();
    Data::Regist();
    RegisterScreens();
    NameForms();
    ScriptEvent::HoldsLine = &HoldsLine;
    ScriptEvent::RunLine = &RunLine;
    Human::RegisterClass();
    // Looking first keeps the name from being added twice if this runs again or another place has
    // registered it.
    if (!WorldClasses().Find(u"GameMap"))
        WorldClasses().Add(port::ClassInfo<WorldObject>::Of<GameMap>(u"GameMap"));
}

class Application : public TfMain {
  public:
    Application() : TfMain(&BindClasses) {}
    /// The world and the pictures go while the host is still there.
    ~Application() override {
        // A destructor's body runs before that of its base, so TfMain is still whole here. The
        // world is reset before the pictures are disposed of, so no map object outlives the
        // pictures it may draw with.
        MapManager::GetInstance().Reset();
        Resource::DisposeAll();
    }
};

}  // namespace

std::unique_ptr<IApplication> MakeApplication() {
    host::assets::Require("Data/xls");
    MyConfig::Create<MyConfig>();
    host::display::SetTitle(MyConfig::APPLI_TITLE.ToUtf8());
    return std::make_unique<Application>();
}

}  // namespace game
