#pragma once

#include "host/Assets.h"
#include "tests/support/TempFolder.h"

#include <filesystem>
#include <string>

namespace support {

/// What the build has packed for the game, beside the program.
inline std::string PackedContent() {
    return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content";
}

/// Its files are there for the game, until this ends.
class OpenContent {
  public:
    OpenContent() { host::assets::Open(PackedContent()); }
    ~OpenContent() {
        const TempFolder nothing;
        host::assets::Open(nothing.Path().string());
    }
    OpenContent(const OpenContent&) = delete;
    OpenContent& operator=(const OpenContent&) = delete;
};

}  // namespace support
