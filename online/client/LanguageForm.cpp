/*
 * Lets the player choose a language pack, and draws the button that leads there. The first Update
 * opens the platform's panel, later ones wait until it is finished, pass its answer to Choose and
 * close the form. A listed pack is switched to at once; sending a template or fetching the
 * player's own pack goes through an HttpForm, whose first method runs on a worker. DrawButton
 * stores the callback that SwitchTo runs after a change.
 */
#include "online/client/LanguageForm.h"

#include "base/bridge/TarvexPlugin.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/input/TouchComponent.h"
#include "base/input/TouchEvent.h"
#include "base/io/Storage.h"
#include "base/port/Config.h"
#include "base/port/UiThread.h"
#include "base/port/strings/JNumber.h"
#include "base/resources/Seb.h"
#include "base/resources/Tarvexlib.h"
#include "base/text/Language.h"
#include "framework/core/FormManager.h"
#include "framework/engine/TfTitleFormEngine.h"
#include "framework/world/surfaces/TfGameView.h"
#include "online/http/Servers.h"
#include "online/hub/TarvexBase.h"

namespace tarvex::framework {
namespace {

// Negative, because answers from 0 on are places in the list of languages.
enum PanelCode { OwnPack = -1, Template = -2, WebPage = -3 };

/// "title@author"; null without such a pack.
Text NameOfOwnPack() {
    Text name;
    Wire::Try(u"own language pack", [&] {
        const std::optional<Bytes> file = Storage::Read(Storage::MEDIA_DATAFOLDER, u"_custom_lang_pack.csv");
        if (!file) return;
        const Language::LanguagePackInfo info = Language::GetLanguagePackInfo(*file);
        name = Concat(info.Title, info.Author.IsEmpty() ? u"" : u"@", info.Author);
    });
    return name;
}

// The hub is asked with the hash first, and gets the whole text only if it answers true.
void OfferTemplate(const Text& file, const Text& text) {
    int hash = 0;
    for (const char16_t unit : text)
        hash = hash * 31 + unit;
    TarvexBase& hub = TarvexBase::GetInstance();
    if (hub.ConnectLangPackCheck(file, Config::APPLI_VERSION, hash))
        hub.ConnectLangPackSet(file, Config::APPLI_VERSION, hash, text);
}

/// The address is whatever the player has typed.
Bytes FetchOwnPack(const Text& url) {
    // 8388608 bytes; a pack of exactly that size is still accepted.
    constexpr std::size_t kMostBytes = 8 << 20;
    if (!url.StartsWith(u"http://") && !url.StartsWith(u"https://"))
        throw port::IOException(u"no web address");
    Bytes pack = Http::Connect(url, std::nullopt, false);
    if (pack.size() > kMostBytes) throw port::IOException(u"too large for a language pack");
    return pack;
}

void WarnOfManualLayout() {
    static bool warningTextLayout_ = false;
    // Outside debugging the flag isn't touched. Otherwise the first call sets it, even if the
    // layout is automatic, and later calls return here.
    if (!Config::DEBUG || std::exchange(warningTextLayout_, true) || Graphics::IsAutoTextLayout()) return;
    TarvexPlugin::ShowToast(
        u"自動テキストレイアウトが無効になっています。\n"
        u"Graphics.SetAutoTextLayout() を使って有効にする事を推奨します。");
}

}  // namespace

bool LanguageForm::Init() {
    if (mode_ == MayCreate && !Language::IsLanguageCreate()) mode_ = Normal;
    return true;
}

bool LanguageForm::Update() {
    // True from the first call on, so the panel is opened once.
    if (!std::exchange(start_, true)) {
        OpenPanel();
    } else if (TarvexPlugin::IsLanguagePanelFinish()) {
        const auto [code, parameter] = TarvexPlugin::GetLanguagePanelResult();
        // Without a code nothing was chosen, and the form just closes.
        if (code) Choose(Parse<int>(code), parameter);
        Pop();
    }
    return true;
}

void LanguageForm::OpenPanel() {
    for (const Language::LanguagePackFile& pack : Language::GetSystemLanguagePackFiles())
        languages_.push_back({pack.title, pack.file});
    const Text location = Language::GetCustomLanguagePackLocation();
    // The player's own pack comes after the system's, and only if its name could be read.
    if (const Text name = location ? NameOfOwnPack() : Text()) languages_.push_back({name, location});
    // An address that is already set stays; otherwise the panel offers the one in use.
    if (!langDownloadUrl_) langDownloadUrl_ = location;

    std::vector<Text> names;
    // Stays at the first entry if none of them is the pack in use.
    int current = 0;
    for (const Choice& choice : languages_) {
        if (choice.file == Language::GetLanguagePackFile()) current = static_cast<int>(names.size());
        names.push_back(choice.name);
    }
    TarvexPlugin::StartLanguagePanel(names, current, langDownloadUrl_, mode_);
}

void LanguageForm::Choose(int code, const Text& parameter) {
    if (code == Template) {
        UploadTemplate(parameter == u"ja");
    } else if (code == OwnPack) {
        langDownloadUrl_ = parameter;
        DownloadPack();
    } else if (code == WebPage) {
        Servers::OpenPage(Config::SERVER + u"/language_pack_en.html");
    } else if (code >= 0 && code < std::ssize(languages_)) {
        // The pack in use isn't loaded again, and the callback doesn't run for it.
        if (languages_[code].file != Language::GetLanguagePackFile())
            SwitchTo(languages_[code].file, std::nullopt);
    }
}

void LanguageForm::SwitchTo(const Text& file, const std::optional<Bytes>& data) {
    // Runs a copy, since a DrawButton during the call may replace callback_ while it is still at
    // work.
    if (Language::SetLanguagePack(file, data, true) && callback_) Callback{callback_}();
}

void LanguageForm::UploadTemplate(bool japanese) {
    const Ref<HttpForm> form = MakeHttpForm();
    // Takes the flag by value and nothing of this form, which Update closes right after Choose.
    form->SetConnectMethod([japanese](HttpForm&, HttpForm::ResultData& result) {
        // The worker waits here while the UI thread makes the template; the requests below then
        // run on the worker.
        const Language::LanguagePackTemplate made = RunOnUiThread(
            [&] { return Language::MakeLangPackTemplate(japanese, Config::APPLI_VERSION, true); });
        const int dot = made.file.LastIndexOf(u'.');
        const Text stem = dot < 0 ? made.file : made.file.Substring(0, dot);
        // With a copy both get names of their own: "a.csv" becomes "a(org).csv" and "a(cpy).csv".
        // Without one the file keeps its name, and copyFile is empty.
        const Text orgFile = made.copyData ? stem + u"(org).csv" : made.file;
        const Text copyFile = made.copyData ? stem + u"(cpy).csv" : Text();
        OfferTemplate(orgFile, made.orgData);
        if (copyFile) OfferTemplate(copyFile, made.copyData);
        result.Add(u"orgFile", orgFile);
        // Added even when it is empty: the cast below would throw on a missing entry.
        result.Add(u"copyFile", copyFile);
    });
    form->SetResultMethod([](HttpForm&, HttpForm::ResultData& result) {
        TarvexBase::GetInstance().ConnectLangPackWeb(std::any_cast<Text>(result.Get(u"orgFile")),
                                                     std::any_cast<Text>(result.Get(u"copyFile")));
    });
    Push(form);
}

void LanguageForm::DownloadPack() {
    const Ref<HttpForm> form = MakeHttpForm();
    // A failure has to reach the result method, which offers another try.
    form->ProcessError = false;
    form->SetConnectMethod([url = langDownloadUrl_](HttpForm&, HttpForm::ResultData& result) {
        result.Add(u"pack", FetchOwnPack(url));
    });
    // The address and the form for another try are captured now, as this form may be gone when the
    // answer comes.
    form->SetResultMethod([url = langDownloadUrl_, again = MakeAnother(AfterFailedDownload)](
                              HttpForm& http, HttpForm::ResultData& result) {
        // The address serves as the pack's file name too, so OpenPanel can find it again as the
        // pack in use.
        if (result.Succeed) return SwitchTo(url, std::any_cast<Bytes>(result.Get(u"pack")));
        FormManager::GetInstance().Push(again);
        http.ShowError(result.Error);
    });
    Push(form);
}

// --- The button --------------------------------------------------------------------------------------------

void LanguageForm::DrawButton(Graphics& g, const Callback& callback, int anchor) {
    const Size view = TfGameView::GameSize();
    const Point place = TfTitleFormEngine::GetLanguageButtonPlace(view.Width, view.Height, anchor);
    DrawButton(g, place.X, place.Y, callback);
}

void LanguageForm::DrawButton(Graphics& g, float x, float y, const Callback& callback) {
    const Ref<Seb> button = Tarvexlib::GetSeb(Tarvexlib::BUTTON_LANGUAGE);
    const TfGameView* view = TfGameView::GetInstance();
    // If the button can't be shown, the callback stays as it was and no touch area is added.
    if (!Language::IsLanguageSwitch() || !button || !view) return;
    callback_ = callback;
    // The same id and value as in AddTouch below and in OnButtonTouch; the three have to agree.
    const bool pressed = view->CheckTouch(TfGameView::ID_DLGSEL, kButtonValue);
    g.PushOrigin(0, 0, false);
    const Finally pop([&] { g.PopOrigin(); });
    {
        // Drawn at half the size of its picture, and a little larger while it is pressed.
        const float scale = pressed ? 0.55f : 0.5f;
        g.PushBlendMode(pressed ? Graphics::BLEND_COLOR : Graphics::BLEND_NONE, 255, 255, 255, 128);
        g.PushMatrix(Matrix::Scale(scale, scale));
        const Finally restore([&] {
            g.PopMatrix();
            g.PopBlendMode();
        });
        button->Draw(g, x, y, 0);
    }
    // The hint is placed in the canvas's own units, by a ratio in percent: at 150, 114 units
    // become 171.
    const auto hint = [view](float units) { return ToInt(view->GetScaleRatio() * units / 100); };
    Canvas::GetInstance().SetJoystickButtonDraw(Canvas::JOYSTICK_INDEX_ZR, hint(x + 14), hint(y - 14), -1,
                                                100);
    const Sprite picture = button->GetSprite(0, 0);
    // Halved like the drawing. The area doesn't grow with the pressed button, so its edge stays
    // put under the finger.
    TfGameView::AddTouch(&g, TfGameView::ID_DLGSEL, x + picture.TransX / 2, y + picture.TransY / 2,
                         picture.W / 2, picture.H / 2, kButtonValue);
    WarnOfManualLayout();
}

// False for any touch of this button, true for those that are meant for something else.
bool LanguageForm::OnButtonTouch(const TouchEvent& e, const Callback& open) {
    if (!e.component || e.component->id != TfGameView::ID_DLGSEL || e.component->value != kButtonValue)
        return true;
    // Opens on release only; the other events of the button are just kept from going further.
    if (e.type == TouchEvent::TYPE_UP) open();
    return false;
}

}  // namespace tarvex::framework
