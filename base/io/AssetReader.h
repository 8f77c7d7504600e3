#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "base/port/InputStream.h"

#include <optional>

/// The data files packaged with the application. A file may have variants for screen densities and languages;
/// the first one that exists is taken. Any thread.
namespace tarvex::AssetReader {

/// Packaged ".dat" and ".bytes" files of the top folder are scrambled by the current key.
void SetSecurity(bool encrypt);

/// Whether there is a file of exactly this name; the extension doesn't count.
bool Exist(const Text& file);
std::optional<Bytes> GetData(const Text& file);
/// Null for a missing file.
Ref<ByteArrayInputStream> GetInputStream(const Text& file);
/// A variant under another folder, as it is packaged.
std::optional<Bytes> GetCustomResource(const Text& folder, const Text& file);

/// The variants of a file in the order in which they are tried.
std::vector<Text> GetAccessFilesList(const Text& file);

}  // namespace tarvex::AssetReader
