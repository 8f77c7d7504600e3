#pragma once

#include "base/port/Core.h"
#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"

namespace tarvex {

class JarInflater;
class VersionInputStream;

/// The version of whole files, which they carry in their first four bytes.
class VersionCode {
  public:
    explicit VersionCode(int latest) : latest_(latest) {}

    /// That of the file being read, else the newest, which is the one written.
    int Version() const noexcept { return versions_.empty() ? latest_ : versions_.back(); }
    operator int() const noexcept { return Version(); }

    /// A stream that begins with the version.
    ByteArrayOutputStream OpenWrite() const;
    /// Throws when the data is newer than the program. The version holds as long as the stream lives, and the
    /// stream must not outlive this object.
    Ref<VersionInputStream> OpenRead(Bytes data);
    /// Null when the archive has no such file.
    Ref<VersionInputStream> OpenRead(const JarInflater& archive, const Text& file);

  private:
    friend class VersionInputStream;

    int latest_;
    std::vector<int> versions_;
};

class VersionInputStream : public ByteArrayInputStream {
  public:
    VersionInputStream(Bytes data, VersionCode& version);
    VersionInputStream(const VersionInputStream&) = delete;
    VersionInputStream& operator=(const VersionInputStream&) = delete;
    ~VersionInputStream();

  private:
    VersionCode& version_;
};

}  // namespace tarvex
