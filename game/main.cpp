#include "base/app/Dialog.h"
#include "base/app/IApplication.h"
#include "base/graphics/Graphics.h"
#include "base/input/TouchEvent.h"
#include "base/input/TouchOption.h"
#include "base/io/AssetReader.h"
#include "base/port/Config.h"
#include "base/resources/ResourceManager.h"
#include "base/resources/Seb.h"
#include "framework/core/FormManager.h"
#include "framework/core/TarvexEngine.h"
#include "framework/core/TfAppData.h"
#include "framework/core/TfBootFormEngine.h"
#include "framework/core/TfFormBase.h"
#include "framework/core/TfMain.h"
#include "framework/core/TfTalkFormEngine.h"
#include "framework/data/TfSaveManager.h"
#include "framework/widgets/Window.h"
#include "framework/world/surfaces/TfGameView.h"
#include "game/TestCard.h"
#include "host/Assets.h"
#include "host/Display.h"
#include "resid/chip.h"

#include <algorithm>
#include <memory>
#include <string_view>

namespace game {
namespace {

using namespace tarvex;
using namespace tarvex::framework;

struct MyConfig : Config {
    static constexpr bool ENGINE_EDITOR = false, DEBUG = false, DEBUG_CMD = false, SHOW_DEBUG = false,
                          SHOW_FPS = false;
    static constexpr bool GUI_INPUTPANEL = true, FORM_LANGUAGESELECT = true;
    static constexpr int TOUCH_EFFECT_FPS = 30;
};

Ref<ResourceManager> chips;

/// The site where the shop will stand.
class Site : public TfFormBase {
  public:
    static constexpr FormState STATE_MAIN{0, u"STATE_MAIN", u"Site", TfSoftLabel::HELP, TfSoftLabel::SYURYOU};

    Site() : TfFormBase(FormStyles::Game) {}

    Text ClassName() const override { return u"Site"; }
    bool Init() override {
        ChangeState(STATE_MAIN);
        return true;
    }
    bool Update() override {
        if (TfSoftLabel::HELP.IsPush()) ShowHelp();
        if (TfSoftLabel::SYURYOU.IsPush()) AskToQuit();
        return true;
    }
    void Draw(Graphics& g) override {
        const Size view = TfGameView::GameSize();
        const Ref<Seb>& ground = chips->seb[R::Chip::GROUND];
        for (int y = -16, row = 0; y < view.Height; y += 16, row++) {
            for (int x = row % 2 * 32 - 64; x < view.Width; x += 64)
                ground->Draw(g, static_cast<float>(x), static_cast<float>(y), 0);
        }
        const WindowInfo window =
            Window::Draw(&g, 160, 40, {.title = u"開店準備中", .flag = Window::HideBox});
        g.SetColor(Window::TextColor());
        g.DrawString(Concat(u"応援 ", cheers_, u" 回"), static_cast<float>(window.Center()),
                     static_cast<float>(window.Area.Y + window.Area.Height / 2),
                     Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
        TfGameView::AddTouch(&g, TfGameView::ID_BUTTON, static_cast<float>(window.Left),
                             static_cast<float>(window.Top), static_cast<float>(window.Width()),
                             static_cast<float>(window.Height()), 0,
                             TouchOption::Create()->OnTouchEvent([this](TouchEvent& e) {
                                 if (e.type == TouchEvent::TYPE_CLICK) ++cheers_;
                             }));
    }

  private:
    static void ShowHelp() {
        const Ref<TfTalkFormEngine> talk = TarvexEngine::Types::FormEngine::Talk.Create();
        talk->SetText(Ref<TfDataPack>(), {u"ここにお店が建ちます。"});
        talk->ShowForm(FormStyles::Dialog);
    }
    static void AskToQuit() {
        const auto dialog = Make<Dialog>(Dialog::DIALOG_YESNO, u"確認");
        dialog->SetText(u"ゲームを終了します");
        if (dialog->Show() == Dialog::BUTTON_YES) FormManager::GetInstance().RemoveAllForms();
    }

    int cheers_ = 0;
};

class Boot : public TfFormBase {
  public:
    Boot() : TfFormBase(FormStyles::Boot) {}

    Text ClassName() const override { return u"Boot"; }
    bool Init() override {
        const Ref<TfBootFormEngine> engine = GetEngine<TfBootFormEngine>();
        engine->AddLoading(
            [](const Text& name) {
                auto package = Make<ResourceManager>();
                package->Load(AssetReader::GetData(name).value());
                chips = std::move(package);
            },
            u"chip.dat", 0);
        engine->OnLoadComplete = [] { FormManager::GetInstance().ChangeCurrentForm(Make<Site>()); };
        return true;
    }
    void Draw(Graphics& g) override {
        const Size view = TfGameView::GameSize();
        g.DrawString(Concat(GetEngine<TfBootFormEngine>()->LoadingProgress(), u"%"),
                     static_cast<float>(view.Width / 2), static_cast<float>(view.Height / 2),
                     Graphics::ANCHOR_CENTER, Graphics::WHITE);
    }
};

class SaveManager : public SaveManagerOf<TfSystemData, TfSaveData> {
  protected:
    Bytes OnPack(int /*index*/) override { return {}; }
};

class AppData : public TfAppData {
  public:
    void Construct() {
        host::display::SetTitle("Game");
        TarvexEngine::GetInstance().Start(Make<Boot>());
    }
    ~AppData() override { chips = nullptr; }
};

}  // namespace
}  // namespace game

int main(int argc, char** argv) {
    char** const end = argv + argc;
    if (std::remove(argv, end, std::string_view("--card")) != end) return game::RunTestCard(argc - 1, argv);
    game::MyConfig::Create<game::MyConfig>();
    return tarvex::RunApplication(argc, argv, [] {
        host::assets::Require("Data/xls");
        return std::make_unique<tarvex::framework::TfMain>([] {
            tarvex::framework::TarvexEngine::Types::SaveManager.Bind<game::SaveManager>();
            tarvex::framework::TarvexEngine::Types::AppData.Bind<game::AppData>();
        });
    });
}
