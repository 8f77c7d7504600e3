#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// The read-only files packaged with the game. Names are relative to the content folder, "/" between the
/// parts: "Data/filelist", "Fonts/default-ja". A file answers to its exact name and to its name without
/// extension; where two files differ only in the extension, the bare name means the first of them in
/// alphabetical order.
namespace host::assets {

/// Lists the content folder once; what is added later isn't seen. Throws std::runtime_error when it is
/// missing.
void Open(std::string_view folder);

/// The asset of exactly that name, else the one of that name without its extension, else none.
std::optional<std::vector<std::uint8_t>> Load(std::string_view name);
/// The path of the asset of exactly that name, for what is read bit by bit.
std::optional<std::string> Path(std::string_view name);
/// Whether `Load(name)` would find something.
bool Exists(std::string_view name);
/// Throws Error, with advice for the player, when there is no such asset.
void Require(std::string_view name);

}  // namespace host::assets
