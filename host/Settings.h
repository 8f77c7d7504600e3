#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// Small values that outlive the run. A value read as another kind than it was stored gives the default. UI
/// thread.
namespace host::settings {

/// Reads the settings of the data folder. A damaged file is kept under another name, one line in the log says
/// so, and the run starts with defaults.
void Open();

std::int32_t GetInt(std::string_view key, std::int32_t fallback = 0);
float GetFloat(std::string_view key, float fallback = 0);
std::string GetText(std::string_view key, std::string_view fallback = "");
/// None when there is no text under that key: for callers whose default is no text at all.
std::optional<std::string> FindText(std::string_view key);

void SetInt(std::string_view key, std::int32_t value);
void SetFloat(std::string_view key, float value);
void SetText(std::string_view key, std::string_view value);

bool HasKey(std::string_view key);
void DeleteKey(std::string_view key);
void DeleteAll();

/// Writes what changed since the last time. The program also calls it when it ends.
void Save();

}  // namespace host::settings
