#pragma once

#include <filesystem>
#include <string>

namespace support {

/// What the build has packed for the game, beside the program.
inline std::string PackedContent() {
    return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content";
}

}  // namespace support
