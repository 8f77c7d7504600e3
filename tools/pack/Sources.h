#pragma once

#include "base/port/Bytes.h"
#include "tools/pack/Source.h"

#include <map>
#include <mutex>
#include <optional>

namespace pack {

/// The folder content/, as one package reads it. It remembers what was read, and what was looked for in vain,
/// so that the package is made again only when one of those has changed. Any thread may read.
class Sources {
  public:
    explicit Sources(std::string folder) : folder_(std::move(folder)) {}

    /// Names count from the folder: "art/chip/door.png".
    std::optional<port::Bytes> Read(const std::string& name);
    /// Of one text, or of all texts in a folder when the name ends with "/".
    std::vector<Line> ReadLines(const std::string& name);

    /// A line for each thing that was read, with a digest of it.
    std::string Describe() const;
    /// Whether all that a description names is still the same.
    bool Match(std::string_view description);

  private:
    std::vector<std::string> List(const std::string& folder);
    void Remember(const std::string& name, std::string_view content);

    std::string folder_;
    mutable std::mutex mutex_;
    std::map<std::string, std::size_t> digests_;
};

}  // namespace pack
