/*
 * Creates a uniquely named temporary folder and deletes it on destruction.
 */
#include "tests/support/TempFolder.h"

#include <cstdlib>
#include <system_error>

namespace support {

TempFolder::TempFolder() {
    std::string name = std::filesystem::temp_directory_path() / "game-test-XXXXXX";
    if (!mkdtemp(name.data())) throw std::system_error(errno, std::generic_category(), name);
    path_ = name;
}

TempFolder::~TempFolder() {
    // Errors are dropped: a destructor must not throw.
    std::error_code ignored;
    std::filesystem::remove_all(path_, ignored);
}

}  // namespace support
