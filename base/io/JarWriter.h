#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"

namespace tarvex {

/// Makes the archives that JarInflater reads.
class JarWriter {
  public:
    void Add(const Text& name, ByteView content);
    Bytes Build() const;

  private:
    struct Entry {
        Text name;
        Bytes content;
    };
    std::vector<Entry> entries_;
};

}  // namespace tarvex
