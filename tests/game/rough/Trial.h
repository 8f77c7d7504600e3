// Rough handling: random input, damaged saves and kills. Each trial is a row of numbered cases, and a case's
// number decides all that happens in it. The environment sets the dose:
//
//     ROUGH_FRAMES, ROUGH_DAMAGES, ROUGH_WRECKS, ROUGH_KILLS   how many
//     ROUGH_FIRST   the number of the first case, to repeat one or try others
//     ROUGH_SAVES   a folder with a career's data folders, year1 … year11
#pragma once

#include "tests/support/TempFolder.h"

#include <sys/types.h>

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

namespace game::rough {

int Setting(const char* name, int otherwise);

void* MapShared(std::size_t bytes);
/// Seen by the processes that are started afterwards. It lasts as long as the program.
template <class T>
T& Shared() {
    return *new (MapShared(sizeof(T))) T{};
}

/// Runs it in a new process, which fails when it throws or crashes, and tells where.
pid_t StartProcess(const std::function<void()>& work);
bool EndsWell(pid_t process);
/// Ends this process, and tells the last error and where it was thrown.
[[noreturn]] void Fail(const std::string& why);
/// Ends this process as failed when it hangs or takes far too much memory before the next call.
void Watch();

/// Data folders with a game in the first slot.
class Saves {
  public:
    Saves();

    /// Takes the place of the last copy.
    std::string Copy(const std::filesystem::path& save) const;

    std::vector<std::filesystem::path> early, late;

  private:
    support::TempFolder folder_;
};

}  // namespace game::rough
