/*
 * Joins the hub to the framework: its settings, its saved records and the gifts. Construct has to
 * come before the rest, since it applies the settings and makes the parts listed in data_, to
 * which starting, finishing, loading and writing are passed on. In a game's save the records of
 * the parts come first and the gifts follow. Gifts wait in gifts_ until the notice opened by
 * ShowGifts takes them from the front, so that queue is shared with TfNoticeFormEngine.
 */
#include "online/client/TfTarvexService.h"

#include "base/app/dialogs/Dialog.h"
#include "base/io/StreamUtil.h"
#include "base/port/UiThread.h"
#include "base/text/LanguageHooks.h"
#include "framework/core/FormManager.h"
#include "framework/data/TfSaveManager.h"
#include "framework/engine/TarvexEngine.h"
#include "online/client/LanguageForm.h"
#include "online/client/TarvexServiceInterface.h"
#include "online/client/TfNoticeFormEngine.h"
#include "online/client/TfNotify.h"
#include "online/http/AnalyticsTracker.h"
#include "online/platform/Achievements.h"
#include "online/platform/TarvexClub.h"

namespace tarvex::framework {
namespace {

constexpr Text kVersionStep = u"version";

Text VersionText(int version) {
    // The last two digits are the minor number and are not padded: 205 gives "2.5" and 210 gives
    // "2.10".
    return Concat(version / 100, u".", version % 100);
}

void StartAnalytics() {
    Language::Hooks& hooks = Language::GetHooks();
    hooks.trackPageView = [](const std::vector<Text>& path) {
        tarvex::AnalyticsTracker::TrackPageView(true, u"language", path);
    };
    hooks.dispatchPageView = tarvex::AnalyticsTracker::DispatchPageView;
    tarvex::AnalyticsTracker::Setup();
}

}  // namespace

void Gift::Serialize(OutputStream& stream) const {
    // Deserialize reads in this same order. The creator is saved as its number, so reordering
    // Creators would change the meaning of existing saves.
    StreamUtil::WriteInt(stream, static_cast<int>(Creator));
    StreamUtil::WriteString(stream, Data);
}

void Gift::Deserialize(InputStream& stream) {
    Creator = Creators(StreamUtil::ReadInt(stream));
    Data = StreamUtil::ReadString(stream);
}

// --- Life --------------------------------------------------------------------------------------------------

void TfTarvexService::BindClasses() {
    TarvexEngine::Types::TarvexService.SetDefault<TfTarvexService>();
    TarvexEngine::Types::Notify.SetDefault<TfNotify>();
    TarvexEngine::Types::FormEngine::Notice.SetDefault<TfNoticeFormEngine>();
}

TfTarvexService& TfTarvexService::GetInstance() {
    // The instance is made through the bound type, so a game's subclass appears here. An instance
    // of another kind of hub makes the cast fail and throws.
    if (!instance_) CreateInstance();
    auto* service = dynamic_cast<TfTarvexService*>(instance_);
    if (!service) throw port::InvalidCastException(u"TfTarvexService");
    return *service;
}

void TfTarvexService::CreateInstance() {
    // The holder is allocated and never deleted, so the service is not destroyed among the statics
    // at exit. Calling this again releases the former service only after the new one has been
    // made.
    static auto& owned = *new Ref<ServiceHub>;
    owned = TarvexEngine::Types::TarvexService.Create();
}

TfTarvexService::TfTarvexService() {
    BecomeInstance();
}

TfTarvexService::~TfTarvexService() {
    // A service that has been replaced must not end the analytics that its successor is using.
    if (instance_ == this) tarvex::AnalyticsTracker::Finish();
}

void TfTarvexService::Construct() {
    RunOnUiThread([this] {
        // The settings come first because they fill in the hosts and the analytics id that the
        // later steps may read.
        TarvexServiceInterface().OnCreate();
        InstallGameServices();
        TarvexClub::Install();
        StartAnalytics();
        notify_ = TarvexEngine::Types::Notify.Create();
        // The list holds plain pointers; notify_ is what keeps the part alive.
        data_ = {notify_.Get()};
    });
}

void TfTarvexService::Init(int appliVersion, const std::optional<Bytes>& state) {
    // An enabled service uses its own hosts and level, the others the defaults that the settings
    // have filled in.
    if (Enable)
        Init(appliVersion, DevHost, PubHost, state, NetworkLevel);
    else
        Init(appliVersion, DefaultDevHost, DefaultPubHost, state, DefaultNetworkLevel);
}

void TfTarvexService::OnInit() {
    // OnStart recognises the step by this name.
    AddStartProcess(kVersionStep);
    std::ranges::for_each(data_, &ITarvexServiceData::Init);
}

void TfTarvexService::OnStart(const Text& processName) {
    // Steps with other names pass through here too and are ignored. With 205 installed and 210 the
    // latest, the dialog shows "2.5 => 2.10".
    if (processName != kVersionStep || GetAppliVersion() >= GetLatestVersion()) return;
    RunOnUiThread([this] {
        Dialog::Ask(Dialog::DIALOG_WARNING,
                    Concat(VersionText(GetAppliVersion()), u" => ", VersionText(GetLatestVersion())),
                    u"新しいバージョンがあります。");
    });
}

void TfTarvexService::Finish() {
    TarvexBase::Finish();
    std::ranges::for_each(data_, &ITarvexServiceData::Finish);
}

// --- Saves -------------------------------------------------------------------------------------------------

void TfTarvexService::Save() {
    Checked(TfSaveManager::GetInstance()).SaveSystem();
}

void TfTarvexService::SaveAll() {
    Checked(TfSaveManager::GetInstance()).SaveGame(false);
}

/// Records of unknown parts are skipped, so that parts can come and go with the versions.
void TfTarvexService::ReadRecords(InputStream& stream, void (ITarvexServiceData::*load)(ByteView)) {
    const auto version = StreamUtil::ReadVersion(stream);
    for (int left = StreamUtil::ReadInt(stream); left > 0; left--) {
        const auto part = std::ranges::find(data_, StreamUtil::ReadString(stream), &ITarvexServiceData::TAG);
        // The bytes are read even when no part has the name, as the stream must stand at the next
        // record afterwards.
        const Bytes record = StreamUtil::ReadBytes(stream).value_or(Bytes());
        if (part != data_.end()) ((*part)->*load)(record);
    }
}

void TfTarvexService::WriteRecords(OutputStream& stream, Bytes (ITarvexServiceData::*write)()) {
    // The layout is a version, the number of parts, then a name and a block of bytes for each.
    // ReadRecords depends on this order.
    StreamUtil::WriteVersion(stream, 0);
    StreamUtil::WriteInt(stream, static_cast<int>(data_.size()));
    for (ITarvexServiceData* part : data_) {
        StreamUtil::WriteString(stream, part->TAG());
        StreamUtil::WriteBytes(stream, (part->*write)());
    }
}

void TfTarvexService::OnLoad(InputStream& stream) {
    ReadRecords(stream, &ITarvexServiceData::LoadSystem);
}

void TfTarvexService::OnWrite(OutputStream& stream) {
    WriteRecords(stream, &ITarvexServiceData::WriteSystem);
}

void TfTarvexService::OnNewGame(int take) {
    for (ITarvexServiceData* part : data_)
        part->NewGame(take);
}

void TfTarvexService::OnLoadGame(InputStream& stream) {
    ReadRecords(stream, &ITarvexServiceData::LoadGame);
    // Gifts of the game played before must not carry over into the loaded one.
    gifts_.clear();
    for (int left = StreamUtil::ReadInt(stream); left > 0; left--) {
        // Each entry begins with a mark; a false one has no gift behind it, but still counts.
        if (StreamUtil::ReadBoolean(stream)) gifts_.emplace_back().Deserialize(stream);
    }
}

void TfTarvexService::OnWriteGame(OutputStream& stream) {
    WriteRecords(stream, &ITarvexServiceData::WriteGame);
    StreamUtil::WriteInt(stream, GetGiftsNum());
    for (const Gift& gift : gifts_) {
        StreamUtil::WriteBoolean(stream, true);
        gift.Serialize(stream);
    }
}

// --- Gifts -------------------------------------------------------------------------------------------------

void TfTarvexService::AddGift(Gift::Creators creator, std::span<const Text> data) {
    TfTarvexService& service = GetInstance();
    for (const Text& text : data)
        service.gifts_.push_back({creator, text});
    // The queue is tested, not the new data, so even an empty call opens the notice when older
    // gifts are waiting.
    if (!service.gifts_.empty()) service.ShowGifts();
}

/// The engine of the game's form opens the notice, once for all of them.
void TfTarvexService::AddPushGift(const Text& gift) {
    // CanGrant refuses everything unless a game overrides it, so by default no gift gets in this
    // way.
    if (CanGrant(gift)) gifts_.push_back({Gift::Creators::Push, gift});
}

void TfTarvexService::ShowGifts() {
    // A notice that is open hands these over, too.
    const FormManager& forms = FormManager::GetInstance();
    for (int i = 0; i < forms.GetFormsNum(); i++) {
        const Ref<TfFormBase> form = As<TfFormBase>(forms.GetForm(i));
        const Ref<TfNoticeFormEngine> open = form ? form->GetEngine<TfNoticeFormEngine>() : nullptr;
        // A report in another mode does not empty the queue, and one that is no longer alive will
        // not take further gifts; neither counts as open.
        if (open && open->Mode == TfNoticeFormEngine::Modes::Gift && form->IsAlive()) return;
    }
    const auto notice = As<TfNoticeFormEngine>(TarvexEngine::Types::FormEngine::Notice.Create());
    // PostInit looks at the mode, so it is set before the form is shown.
    notice->Mode = TfNoticeFormEngine::Modes::Gift;
    notice->ShowForm(FormStyles::Dialog);
}

int TfTarvexService::GetValuesNum() const {
    return notify_->GetValuesNum();
}

Text TfTarvexService::GetValue(int index) const {
    return notify_->GetValue(index);
}

void TfTarvexService::RemoveValue(int index) {
    notify_->RemoveValues(std::span(&index, 1));
}

// --- Languages ---------------------------------------------------------------------------------------------

void TfTarvexService::DrawLanguageButton(Graphics& g, float x, float y,
                                         const std::function<void()>& onChanged) {
    LanguageForm::DrawButton(g, x, y, onChanged);
}

bool TfTarvexService::TouchLanguageButton(TouchEvent& e) {
    // OnButtonTouch answers false when the touch belongs to the button, so the result is turned
    // round: true here means the button took it.
    return !LanguageForm::OnButtonTouch(e, [this] { ShowLanguageForm(); });
}

void TfTarvexService::ShowLanguageForm() {
    FormManager::GetInstance().Push(Make<LanguageForm>());
}

}  // namespace tarvex::framework
