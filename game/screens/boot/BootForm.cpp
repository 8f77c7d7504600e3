/*
 * Queues the game's packages, the table loading, the map check and the atlas packing on the boot
 * engine, and switches to the title form when the engine calls OnLoadComplete. Init registers this
 * work and sets up sound, screen and keys, while the sub form shows the progress. The order of the
 * queue matters: CheckMaps reads the area table that LoadTables fills, and PackAtlas takes its
 * images from packages queued before it.
 */
#include "game/screens/boot/BootForm.h"

#include "base/app/IApplication.h"
#include "base/graphics/Graphics.h"
#include "base/graphics/text/TextLayout.h"
#include "base/io/RecordStore.h"
#include "base/io/Storage.h"
#include "base/port/Log.h"
#include "base/resources/ImageAtlasManager.h"
#include "base/resources/SoundPlayer.h"
#include "framework/core/FormManager.h"
#include "framework/engine/TfBootFormEngine.h"
#include "game/data/Data.h"
#include "game/formkit/FormEditorInitialize.h"
#include "game/player/AppData.h"
#include "game/resid/Res.h"
#include "game/screens/boot/SubFormBoot.h"
#include "game/shell/MyConfig.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/map/GameMap.h"
#include "resid/num.h"

namespace game {
namespace {

using Res::Package;

// The package of the loading screen is there before these.
constexpr Package kBootPackages[] = {
    Package::bg,      Package::body,     Package::build, Package::chip,        Package::com,
    Package::compe,   Package::effect,   Package::ev,    Package::form_editor, Package::game,
    Package::gauge,   Package::head,     Package::icon,  Package::moji,        Package::num,
    Package::product, Package::resident, Package::sound, Package::thumbnail,   Package::uisozai,
    Package::window};
// Each of these must also be in kBootPackages, since PackAtlas reads their images straight from
// the loaded packages.
constexpr Package kAtlasPackages[] = {Package::body, Package::chip, Package::com,    Package::gauge,
                                      Package::head, Package::icon, Package::product};

void LoadTables(const Text& /*step*/) {
    try {
        Data::LoadAll(JarInflater(RecordStore::ReadRecord(AppData::RS_RESOURCE, Resource::RSRES_XLS)));
    } catch (const std::exception& error) {
        // The log entry is extra; rethrowing keeps a boot without tables from passing as a
        // finished step.
        Log::Info(u"xls load err : ", error);
        throw;
    }
}

/// They are read when a game begins or is loaded, and then a save would be blamed for what they lack.
void CheckMaps(const Text& /*step*/) {
    std::vector<Text> names;
    for (const AreaData& area : Data::areaData)
        names.push_back(area.mapName_);
    GameMap::RequireFiles(ChipModel::FOLDER, names);
}

void PackAtlas(const Text& /*step*/) {
    std::vector<Ref<Image>> images;
    for (const Package package : kAtlasPackages) {
        for (const Ref<Image>& image : Res::GetPackage(package)->img) {
            // Null entries, images with atlas id -1 and images already collected are left out, so
            // one that turns up twice is packed once.
            if (image && image->ImageAtlasId() != -1 && std::ranges::count(images, image) == 0)
                images.push_back(image);
        }
    }
    const std::optional<Bytes> layout = Storage::Read(Storage::MEDIA_RESOURCE, u"atlas/ImageAtlas0.txt");
    // The stored layout goes along as a hint only if it could be read and CREATE_ATLAS is off;
    // otherwise the hint is null.
    const Text hint = layout && !MyConfig::CREATE_ATLAS
                          ? Text::FromUtf8({reinterpret_cast<const char*>(layout->data()), layout->size()})
                          : nullptr;
    // Init has switched the atlas off. In this code only this step switches it on again, so
    // without LOAD_ATLAS it stays off here.
    ImageAtlasManager::GetInstance().SetEnable(true);
    ImageAtlasManager::GetInstance().ImageToAtlas(0, AppData::ImageAtlasSettings[0].width, std::move(images),
                                                  hint);
}

/// What "<pic=idea>" and its like show in texts.
void AddPictographs() {
    // The digit is appended to the name, so 3 registers "num_8x103", and the same 3 is handed on
    // as an argument.
    for (int digit = 0; digit < 10; ++digit)
        TextLayout::AddPictograph(Concat(u"num_8x10", digit), Res::GetSeb(Res::RESNUM_SEB::NUM_8X10), digit,
                                  1, 2, 1, -2, 100, false);
    MyFormEditor::FormEditorInitialize::AddPictograms();
}

void OnLoadComplete() {
    // The digit pictures come out of the loaded resources, which is why this waits for the end of
    // loading and isn't part of Init.
    AddPictographs();
    FukidashiData::SetFukidashiData();
    Image::SetSourceImageValidateFrames(10);
    // Ends the rate of 120 that Init sets for the time of loading.
    FormManager::GetInstance().FrameRate = 30;
    FormManager::GetInstance().ChangeCurrentForm(AppData::GetInstance().frmTitle_);
    Trace(u"Resource.form_editor.img=", Res::GetPackage(Package::form_editor)->img.size());
    Trace(u"Resource.com.img=", Res::GetPackage(Package::com)->img.size());
}

void ApplySoundLevels() {
    SoundPlayer& player = SoundPlayer::GetInstance();
    for (const auto& [type, level] : {std::pair{SoundPlayer::TYPE_BGM, S::System::BgmLevel()},
                                      {SoundPlayer::TYPE_SE, S::System::SeLevel()}}) {
        player.SetVolume(type, level * AppData::kFullVolumn);
        // Level 0 also mutes the type, besides giving it a volume of 0.
        player.SetMute(type, level == 0);
    }
    // Called once after the loop, when music and effects both have their new values.
    player.ReflectVolumeAndMute();
}

}  // namespace

bool BootForm::Init() {
    MyFormBase::Init();
    FormManager::GetInstance().FrameRate = 120;
    ImageAtlasManager::GetInstance().SetEnable(false);
    // Loaded at once and not queued, because the loading screen draws from this package while the
    // others are still coming.
    Resource::Load(Package::boot);

    TfBootFormEngine& engine = *GetEngine<TfBootFormEngine>();
    for (const Package package : kBootPackages)
        engine.AddLoading(Resource::Slot(package), Resource::RecordOf(package), 0);
    // Must stay ahead of CheckMaps, which would otherwise look through an area table that isn't
    // filled yet.
    engine.AddLoading(&LoadTables, u"xls.dat", 0);
    engine.AddLoading(&CheckMaps, Concat(ChipModel::FOLDER, u".dat"), 0);
    if (MyConfig::LOAD_ATLAS) engine.AddLoading(&PackAtlas, u"atlas", 0);
    engine.OnLoadComplete = &OnLoadComplete;

    ApplySoundLevels();
    Graphics::SetOutlineWidth(0.5f);
    app_().SetOrientation(S::System::ScreenOrientation);
    MyFormEditor::FormEditorInitialize::Init();
    canvas_().SetKeyRepeatInterval(15);
    canvas_().SetKeyDoubleInterval(6);

    subFormBoot_ = Make<SubFormBootSub>();
    subFormBoot_->Init();
    return true;
}

bool BootForm::Update() {
    MyFormBase::Update();
    subFormBoot_->Update();
    return true;
}

void BootForm::Draw(Graphics& g) {
    // The base draws first, so the loading screen lies on top of it.
    MyFormBase::Draw(g);
    subFormBoot_->Draw(g);
}

bool BootForm::Finish() {
    // The sub form is finished before the base, the reverse of the order in Init.
    subFormBoot_->Finish();
    return MyFormBase::Finish();
}

}  // namespace game
