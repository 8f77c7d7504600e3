#pragma once

#include "base/port/Core.h"

/// Small values that outlive the run. Games that share one installation don't see each other's. UI thread.
namespace tarvex::SettingsStore {

/// The key under which a value is stored.
Text GetKey(const Text& key);

int GetInt(const Text& key, int defaultValue = 0);
float GetFloat(const Text& key, float defaultValue = 0);
Text GetString(const Text& key, const Text& defaultValue = u"");

void SetInt(const Text& key, int value);
void SetFloat(const Text& key, float value);
void SetString(const Text& key, const Text& value);

bool HasKey(const Text& key);
void DeleteKey(const Text& key);
/// Throws when several games share the settings.
void DeleteAll();
/// Writes them to the device now.
void Save();

}  // namespace tarvex::SettingsStore
