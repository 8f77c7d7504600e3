#include "online/hub/NotifyManager.h"

#include "base/app/IApplication.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/port/Config.h"
#include "base/port/UiThread.h"
#include "base/port/strings/Encoding.h"
#include "base/port/strings/JLocale.h"
#include "base/port/strings/JString.h"
#include "base/port/strings/StringUtil.h"
#include "base/text/Language.h"
#include "host/Settings.h"
#include "online/http/Servers.h"
#include "online/hub/TarvexBase.h"

namespace tarvex {
namespace {

Text WithLevel(int level, const Text& customField) {
    for (const char16_t blank : std::u16string_view(u" \t\r\n")) {
        if (customField.Contains(Concat(u"@level", blank))) return customField;
    }
    return Concat(u"@level ", level, u" ", customField);
}

Text AsMultiline(int id, const Text& customField) {
    return Concat(u"@id ", id, u" @multiline on ", customField);
}

void PostPushToken() {
    const Text token = TarvexPlugin::GetGCMRegistrationId();
    if (token.IsEmpty()) return;
    Servers::Require();
    const auto orLanguage = [](const Text& code) {
        return code.IsEmpty() ? Language::GetLanguageCode() : code;
    };
    const auto pair = [](const Text& name, const Text& value) {
        return name + URLEncoder::Encode(Concat(value));
    };
    const Text advertisingId =
        RunOnUiThread([] { return Checked(IApplication::GetCurrentApp()).GetAdvertisingId(); });
    const JLocale& locale = JLocale::GetDefault();
    const Text body = Concat(
        pair(u"fcm=", token), pair(u"&adid=", advertisingId),
        pair(u"&country=", orLanguage(locale.GetCountry())), pair(u"&pkg=", LaunchFacts::GetPackageName()),
        pair(u"&pid=", ToText(Config::PID)), pair(u"&lang=", orLanguage(locale.GetLanguage())));
    Http::Connect(Config::TARVEX_NOTIFICATION_SERVER + u"notification.php", StringEx::GetBytes(body),
                  Http::Options{.retry = false, .postMark = false});
    RunOnUiThread([&] {
        host::settings::SetText("@GCM_ID", token.ToUtf8());
        host::settings::Save();
    });
}

}  // namespace

NotifyManager::NotifyManager()
    : values_(StringUtil::Split(Text::FromUtf8(host::settings::GetText(NOTIFY_DATA_PREFS)), u"\n", true)),
      filterLevel_(FilterLevel(TarvexPlugin::GetNotificationFilter())) {
    instance_ = this;
}

NotifyManager::~NotifyManager() {
    if (instance_ == this) instance_ = nullptr;
}

void NotifyManager::SendString(int id, std::int64_t delay, const Text& text, const Text& customField) {
    TarvexPlugin::SendNotification(delay, text, Concat(u"@id ", id, u" ", WithLevel(0, customField)));
}

void NotifyManager::SendText(int id, std::int64_t delay, const Text& text, const Text& customField) {
    SendString(0, delay, text, AsMultiline(id, customField));
}

void NotifyManager::SendPushString(int id, const Text& friendId, const Text& text, const Text& customField) {
    TarvexBase::GetInstance().ConnectNotificationSend(
        friendId, Concat(u"@id ", id, u"@text ", text, u" ", WithLevel(1, customField)),
        id == -1 ? Text() : ToText(id));
}

void NotifyManager::SendPushText(int id, const Text& friendId, const Text& text, const Text& customField) {
    SendPushString(kPushId, friendId, text, AsMultiline(id, customField));
}

void NotifyManager::RegistFcmToken() {
    JThread([] { Wire::Try(u"push token", PostPushToken); }).Start();
}

void NotifyManager::DoNotify() {
    if (!TarvexBase::GetInstance().IsGamePlaying()) return;
    TarvexPlugin::CancelNotifications(false, true);
    OnNotify();
}

void NotifyManager::DoCancel() {
    TarvexPlugin::CancelNotifications(true, TarvexBase::GetInstance().IsGamePlaying());
}

void NotifyManager::UpdateValues() {
    Wire::Try(u"notifications", [this] {
        const std::vector<Text> received = TarvexPlugin::GetNotificationData();
        if (received.empty()) return;
        values_.insert(values_.end(), received.begin(), received.end());
        SaveValues();
        TarvexPlugin::RemoveNotificationData();
        OnReceiveValue();
    });
}

void NotifyManager::RemoveValues(std::span<const int> indices) {
    for (int i = GetValuesNum(); --i >= 0;) {
        if (std::ranges::find(indices, i) != indices.end()) values_.erase(values_.begin() + i);
    }
    SaveValues();
}

void NotifyManager::ClearValues() {
    values_.clear();
    SaveValues();
}

void NotifyManager::SaveValues() const {
    host::settings::SetText(NOTIFY_DATA_PREFS, StringUtil::Join(u"\n", values_).ToUtf8());
}

void NotifyManager::SetFilterLevel(FilterLevel level) {
    filterLevel_ = level;
    TarvexPlugin::SetNotificationFilter(static_cast<int>(level));
}

}  // namespace tarvex
