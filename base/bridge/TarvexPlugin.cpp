#include "base/bridge/TarvexPlugin.h"

#include "base/app/Dialog.h"
#include "base/app/FormManagerBase.h"
#include "base/app/IApplication.h"
#include "base/app/LanguageSelectForm.h"
#include "base/input/FepPanel.h"
#include "base/port/Config.h"
#include "base/port/UiThread.h"
#include "base/text/Language.h"
#include "base/types/Size.h"
#include "host/Clock.h"
#include "host/Device.h"
#include "host/Dialogs.h"
#include "host/Display.h"
#include "host/Files.h"

#include <algorithm>
#include <cstdio>
#include <string>
#include <utility>

namespace tarvex {
namespace {

Ref<LanguageSelectForm> languageDialog;

Text ToText8(std::string_view text) {
    return Text::FromUtf8(text);
}

Size ScreenSize() {
    static Size size;
    if (!FepPanel::Current()) size = {host::display::Width(), host::display::Height()};
    return size;
}

void Deactivate() {
    if (IApplication* app = IApplication::GetCurrentApp()) app->Deactivate();
}

/// Saves under a name that nobody else has.
Text Save(std::string folder, const Text& file, ByteView data) {
    const host::clock::LocalTime t = host::clock::Local();
    char date[32];
    std::snprintf(date, sizeof date, "%04d%02d%02d-%02d%02d%02d", t.year, t.month, t.day, t.hour, t.minute,
                  t.second);
    const std::string path = folder + "/" + file.Replace(u"{date}", ToText8(date)).ToUtf8();
    host::files::Write(path, data);
    return ToText8(path);
}

}  // namespace

void TarvexPlugin::Init(int /*language*/, bool /*log*/) {}
void TarvexPlugin::Finish() {}

// --- Device ----------------------------------------------------------------------------------------------

int TarvexPlugin::GetSDK() {
    return host::device::kSdk;
}

int TarvexPlugin::GetEngineVarsion() {
    int number = 0;
    for (const char c : host::device::kEngineVersion) {
        if (c == '.') continue;
        if (c < '0' || c > '9') break;
        number = number * 10 + (c - '0');
    }
    return number;
}

Text TarvexPlugin::GetPackageName() {
    return ToText8(host::device::kPackageName);
}

Text TarvexPlugin::GetModel() {
    return ToText8(host::device::kModel);
}

Text TarvexPlugin::GetLaunchArguments() {
    return u"";
}

bool TarvexPlugin::IsTablet() {
    return host::device::kTablet;
}

TarvexPlugin::BatteryInfo TarvexPlugin::GetBatteryInfo() {
    return {host::device::kBattery.status, host::device::kBattery.level};
}

void TarvexPlugin::Vibrator(std::span<const std::int64_t> /*pattern*/) {}

// --- Screen ----------------------------------------------------------------------------------------------

int TarvexPlugin::GetWidth() {
    return ScreenSize().Width;
}

int TarvexPlugin::GetHeight() {
    return ScreenSize().Height;
}

int TarvexPlugin::GetAppWidth() {
    return ScreenSize().Width;
}

int TarvexPlugin::GetAppHeight() {
    return ScreenSize().Height;
}

float TarvexPlugin::GetScaleRatio(int width, int height) {
    const Size size = ScreenSize();
    return std::min(static_cast<float>(size.Width * 100) / static_cast<float>(std::max(width, 1)),
                    static_cast<float>(size.Height * 100) / static_cast<float>(std::max(height, 1)));
}

int TarvexPlugin::GetSystemBarHeight() {
    return 0;
}

int TarvexPlugin::GetStatusBarHeight() {
    return 0;
}

int TarvexPlugin::GetStatusBarPosition() {
    return 0;
}

bool TarvexPlugin::IsFullscreen() {
    return host::display::FullScreen();
}

void TarvexPlugin::Fullscreen(bool enable) {
    if (Config::FULLSCREEN) return;
    RunOnUiThread([=] { host::display::SetFullScreen(enable); });
}

float TarvexPlugin::GetDpi() {
    return static_cast<float>(host::device::kDpi);
}

float TarvexPlugin::GetDensity() {
    return host::device::kDensity;
}

bool TarvexPlugin::IsBezelless() {
    return false;
}

std::optional<Padding> TarvexPlugin::GetSafeArea(bool /*asymmetrical*/) {
    return std::nullopt;
}

Alignment TarvexPlugin::GetSensorHousing() {
    return Alignment::None;
}

// --- Dialogs and text --------------------------------------------------------------------------------------

int TarvexPlugin::ShowDialog(int type, const Text& title, const Text& msg, const Text& buttons) {
    return RunOnUiThread([&] {
        Deactivate();
        if (Config::GUI_DIALOG) return -1;
        const Dialog::Buttons shown = Dialog::GetButtons(type, buttons);
        std::vector<std::string> captions;
        for (const Text& caption : shown.captions) {
            captions.push_back(caption.ToUtf8());
        }
        const int answer = host::dialogs::Show(title.ToUtf8(), msg.ToUtf8(), captions);
        return port::At(shown.results, answer);
    });
}

void TarvexPlugin::ShowToast(const Text& text, int /*duration*/) {
    RunOnUiThread([&] { host::dialogs::Toast(text.ToUtf8()); });
}

TarvexPlugin::PanelResult TarvexPlugin::ShowFepPanel(const Text& /*title*/, const Text& text, int /*mode*/,
                                                     const Text& /*positive*/, const Text& /*negative*/,
                                                     int /*maxLength*/) {
    Deactivate();
    if (Config::GUI_INPUTPANEL)
        throw port::NotSupportedException(u"The panel is drawn by the game, which can't wait for it");
    return {text, text};
}

void TarvexPlugin::StartFepPanel(const Text& title, const Text& text, int mode, const Text& positive,
                                 const Text& negative, int /*maxLength*/) {
    RunOnUiThread([&] {
        port::Checked(IApplication::GetCurrentApp()).StartGUI_Input(title, text, mode, positive, negative);
    });
}

bool TarvexPlugin::IsFepPanelFinish() {
    return RunOnUiThread([] { return port::Checked(IApplication::GetCurrentApp()).IsEndGUI(); });
}

TarvexPlugin::PanelResult TarvexPlugin::GetFepPanelResult() {
    return RunOnUiThread([] {
        const IApplication& app = port::Checked(IApplication::GetCurrentApp());
        if (app.GetGUI_Result() != Dialog::BUTTON_OK) return PanelResult{};
        return PanelResult{app.GetGUI_InputText(), app.GetGUI_InputText()};
    });
}

Text TarvexPlugin::ImeOnBlock(const Text& text, int /*displayMode*/, int /*inputMode*/) {
    Deactivate();
    return text;
}

void TarvexPlugin::StartLanguagePanel(const std::vector<Text>& languages, int index,
                                      const Text& customPackLocation, int /*mode*/) {
    RunOnUiThread([&] {
        Deactivate();
        languageDialog = Make<LanguageSelectForm>(languages, index, customPackLocation);
        port::Checked(FormManagerBase::GetInstance()).Push(languageDialog);
    });
    Language::SaveNewLanguage();
}

bool TarvexPlugin::IsLanguagePanelFinish() {
    return true;
}

std::array<Text, 2> TarvexPlugin::GetLanguagePanelResult() {
    return RunOnUiThread([] {
        const Ref<LanguageSelectForm> form = std::exchange(languageDialog, nullptr);
        return form ? form->GetResults() : std::array<Text, 2>();
    });
}

// --- Permissions and notifications -------------------------------------------------------------------------

bool TarvexPlugin::HasPermission(const Text& /*name*/) {
    return true;
}

bool TarvexPlugin::CheckPermissionConfirmAfter(const Text& /*name*/) {
    return false;
}

void TarvexPlugin::RequestPermission2(const Text& /*name*/) {}
void TarvexPlugin::ShowDetailsSettings() {}
void TarvexPlugin::CancelNotifications(bool /*notify*/, bool /*alarm*/) {}
void TarvexPlugin::SetNotificationBackground(bool /*background*/) {}

// --- Files
// ---------------------------------------------------------------------------------------------------

Text TarvexPlugin::SaveToSd(const Text& file, ByteView data) {
    return Save(host::files::DataFolder() + "/pictures", file, data);
}

Text TarvexPlugin::SaveToTmpCaptureDirectory(const Text& file, ByteView data) {
    return Save(host::files::TempFolder() + "/capture", file, data);
}

// --- What other platforms have
// ---------------------------------------------------------------------------------

bool TarvexPlugin::IsEndArcadeSplash() {
    return true;
}

bool TarvexPlugin::iCloudCheckUpdateSync() {
    return false;
}

}  // namespace tarvex
