/*
 * Passes values on to the host's settings under keys that carry the game's own prefix. Operations
 * on a single key share one key conversion, so what is set under a key is found and deleted under
 * it too. DeleteAll and Save act on the settings as a whole.
 */
#include "base/io/SettingsStore.h"

#include "base/port/Config.h"
#include "host/Settings.h"

namespace tarvex::SettingsStore {
namespace {

std::string StoredKey(const Text& key) {
    return GetKey(key).ToUtf8();
}

}  // namespace

Text GetKey(const Text& key) {
    // With the root folder "a/b/" the key "volume" becomes "a_b_volume".
    if (!Config::ROOT_FOLDER.IsEmpty()) return Concat(Config::ROOT_FOLDER.Replace(u"/", u"_"), key);
    return Config::MULTIPLE_PACKAGE ? Concat(u"root_", key) : key;
}

int GetInt(const Text& key, int defaultValue) {
    return host::settings::GetInt(StoredKey(key), defaultValue);
}
float GetFloat(const Text& key, float defaultValue) {
    return host::settings::GetFloat(StoredKey(key), defaultValue);
}
Text GetString(const Text& key, const Text& defaultValue) {
    const std::optional<std::string> text = host::settings::FindText(StoredKey(key));
    return text ? Text::FromUtf8(*text) : defaultValue;
}

void SetInt(const Text& key, int value) {
    host::settings::SetInt(StoredKey(key), value);
}
void SetFloat(const Text& key, float value) {
    host::settings::SetFloat(StoredKey(key), value);
}
void SetString(const Text& key, const Text& value) {
    host::settings::SetText(StoredKey(key), value.ToUtf8());
}

bool HasKey(const Text& key) {
    return host::settings::HasKey(StoredKey(key));
}
void DeleteKey(const Text& key) {
    host::settings::DeleteKey(StoredKey(key));
}
void DeleteAll() {
    // No prefix reaches the host here, so the other games' values would go too.
    if (Config::MULTIPLE_PACKAGE) throw Exception(u"DeleteAll は使えません。");
    host::settings::DeleteAll();
}
void Save() {
    host::settings::Save();
}

}  // namespace tarvex::SettingsStore
