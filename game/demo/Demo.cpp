/*
 * Starts the demo and carries it from loading to play. MakeApplication hands BindClasses to the
 * framework, which needs the bound types before it can create or restore objects. Construct opens
 * the boot form, which queues the packages and the data tables, and once they are loaded Play
 * restores or begins a game and shows the store form. The loaded packages and the current store
 * live in AppData, which the other demo classes read.
 */
#include "game/demo/Demo.h"

#include "base/graphics/Graphics.h"
#include "base/io/AssetReader.h"
#include "base/io/RecordStore.h"
#include "base/resources/SoundPlayer.h"
#include "framework/core/FormManager.h"
#include "framework/core/TarvexEngine.h"
#include "framework/core/TfBootFormEngine.h"
#include "framework/core/TfFormBase.h"
#include "framework/core/TfMain.h"
#include "framework/data/DataManager.h"
#include "framework/data/TfSaveManager.h"
#include "framework/world/WorldClasses.h"
#include "framework/world/surfaces/TfGameView.h"
#include "game/demo/Person.h"
#include "game/demo/StoreForm.h"
#include "host/Display.h"

namespace game::demo {
namespace {

constexpr int kSlot = 0;
// SAVEB_END is the number of sections and must stay last, since SaveData sizes its list of binary
// sections by it.
constexpr int SAVEB_STORE = 0, SAVEB_END = 1;

class SaveData : public TfSaveData {
  public:
    SaveData() : TfSaveData({{}, {}, {}, {}, std::vector<std::optional<Bytes>>(SAVEB_END)}) {}
};

class SaveManager : public SaveManagerOf<TfSystemData, SaveData> {
  protected:
    void OnNewGame(const std::any& /*arguments*/) override {
        // The store is opened before AppData points to it, so code run by Open can't reach it
        // through AppData.
        const auto store = Make<Store>();
        store->Open();
        AppData::Get().Store = store;
    }
    void OnLoadGame() override {
        const auto store = Make<Store>();
        // A save without this section makes value() throw. AppData then keeps its former store, as
        // it is assigned after reading succeeds.
        InputStream stream(port::At(Save()->bins, SAVEB_STORE).value());
        store->Deserialize(stream);
        AppData::Get().Store = store;
    }
    // There is one section, so the index isn't needed. A second one would have to be told apart
    // here.
    Bytes OnPack(int /*index*/) override {
        OutputStream stream;
        AppData::Get().Store->Serialize(stream);
        return std::move(stream).ToByteArray();
    }
};

class BootForm : public TfFormBase {
  public:
    BootForm() : TfFormBase(FormStyles::Boot) {}

    Text ClassName() const override { return u"BootForm"; }
    bool Init() override {
        TfBootFormEngine& engine = *GetEngine<TfBootFormEngine>();
        AppData& data = AppData::Get();
        const auto load = [&](Ref<ResourceManager>& slot, const Text& file) {
            // The callback keeps a reference to the slot, which therefore must outlive Init, as a
            // member of AppData does.
            engine.AddLoading(
                [&slot](const Text& name) {
                    auto package = Make<ResourceManager>();
                    package->Load(AssetReader::GetData(name).value());
                    // Filled after Load returns, so a failed load leaves no half-read package in
                    // the slot.
                    slot = std::move(package);
                },
                file, 0);
        };
        load(data.Chips, u"chip.dat");
        load(data.People, u"body.dat");
        load(data.Sounds, u"sound.dat");
        engine.AddLoading(
            [](const Text& name) { DataManager::LoadAllData(AssetReader::GetData(name).value()); },
            u"xls.dat", 0);
        engine.OnLoadComplete = &Play;
        return true;
    }
    void Draw(Graphics& g) override {
        const Size view = TfGameView::GameSize();
        // The bar is half the view wide. Multiplying before dividing keeps the precision: a view
        // of 800 gives 400, and 25 percent of that is 100.
        const int width = view.Width / 2,
                  done = width * GetEngine<TfBootFormEngine>()->LoadingProgress() / 100;
        const auto x = static_cast<float>(view.Width / 4), y = static_cast<float>(view.Height / 2);
        g.FillRect(x, y, static_cast<float>(width), 4, Color(60, 60, 60));
        g.FillRect(x, y, static_cast<float>(done), 4, Color(255, 255, 255));
    }

  private:
    static void Play() {
        // The record of a slot is numbered one higher than the slot, and an empty record means
        // that there is no game to load.
        if (RecordStore::OpenRecordStore(0).GetRecordSize(kSlot + 1) > 0)
            TfAppData::LoadGame(kSlot);
        else
            TfAppData::NewGame(kSlot);
        // The form comes last, when AppData already has its store.
        FormManager::GetInstance().ChangeCurrentForm(Make<StoreForm>());
    }
};

template <class T>
void AddWorldClass(const Text& name) {
    // The check lets BindClasses run again without registering a name twice.
    if (!WorldClasses().Find(name)) WorldClasses().Add(port::ClassInfo<WorldObject>::Of<T>(name));
}

void BindClasses() {
    TarvexEngine::Types::SaveManager.Bind<SaveManager>();
    TarvexEngine::Types::AppData.Bind<AppData>();
    if (!DataManager::Find(u"demo.ChipModel")) DataManager::Regist<ChipModel>();
    AddWorldClass<StoreMap>(u"demo.StoreMap");
    AddWorldClass<Person>(u"demo.Person");
}

}  // namespace

void AppData::Construct() {
    host::display::SetTitle("Game");
    TarvexEngine::GetInstance().Start(Make<BootForm>());
}

void AppData::Play(int sound) const {
    // A number without a clip stays silent, but the sound package itself must be loaded.
    if (const Ref<SoundBase>& clip = port::At(Sounds->sound, sound)) SoundPlayer::GetInstance().Play(clip);
}

std::unique_ptr<IApplication> MakeApplication() {
    return std::make_unique<TfMain>(&BindClasses);
}

}  // namespace game::demo
