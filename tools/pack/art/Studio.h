#pragma once

#include "tools/pack/Sources.h"
#include "tools/pack/art/Drawing.h"

#include <memory>
#include <span>
#include <typeindex>

namespace pack {

/// What a manifest asks of a generator: `… =GENERATOR WORD…`.
struct Request {
    Line line;                        // its words are those after the generator's name
    std::span<const Line> rows = {};  // the indented lines below, when the line has no size
    int width = 0, height = 0;        // of the cell to fill; 0 when the generator decides
    int frame = 0;                    // the cell's, among those of its line
    int number = 0;                   // of the image or sheet
};

/// Where the pictures of one package are made, on several threads at once.
class Studio {
  public:
    explicit Studio(Sources& sources) : sources_(sources) {}

    Sources& GetSources() { return sources_; }

    /// The one `T(Studio&)`, made at its first use: what a generator has read from its texts.
    template <class T>
    const T& Get() {
        const std::lock_guard lock(mutex_);
        std::shared_ptr<const void>& kept = kept_[typeid(T)];
        if (!kept) kept = std::make_shared<const T>(*this);
        return *static_cast<const T*>(kept.get());
    }

  private:
    Sources& sources_;
    std::recursive_mutex mutex_;
    std::map<std::type_index, std::shared_ptr<const void>> kept_;
};

/// For a cell, the image's point is the cell's top left corner, and what lies outside is cut off.
using Generator = Drawing (*)(Studio& studio, const Request& request);

}  // namespace pack
