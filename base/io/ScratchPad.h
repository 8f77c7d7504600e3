#pragma once

#include "base/io/DataStreams.h"
#include "base/port/Core.h"

#include <optional>

/// The old handsets' numbered memory. There is none: nothing is kept and nothing is found.
/// Nothing in this game uses it.
namespace tarvex::ScratchPad {

inline Ref<InputStream> Open(int /*spid*/, int /*pos*/, int /*length*/, int /*mode*/) {
    return nullptr;
}
inline Ref<port::DataInputStream> OpenDataInputStream(int /*spid*/, int /*pos*/, int /*length*/) {
    return nullptr;
}
inline Ref<port::DataOutputStream> OpenDataOutputStream(int /*spid*/, int /*pos*/, int /*length*/) {
    return nullptr;
}
inline int GetSPSize(int /*spid*/) {
    return 0;
}

inline std::optional<Bytes> ReadByteArray(int /*spid*/, int /*pos*/, int /*length*/) {
    return std::nullopt;
}
inline int ReadInt(int /*spid*/, int /*pos*/) {
    return 0;
}
inline std::int64_t ReadLong(int /*spid*/, int /*pos*/) {
    return 0;
}
inline void WriteByteArray(int /*spid*/, int /*pos*/, ByteView /*data*/) {}
inline void WriteInt(int /*spid*/, int /*pos*/, int /*value*/) {}
inline void WriteLong(int /*spid*/, int /*pos*/, std::int64_t /*value*/) {}

}  // namespace tarvex::ScratchPad

namespace tarvex::RecordUtil {

/// No earlier edition has left a save.
inline std::optional<Bytes> GetOldSave(const Text& /*path*/) {
    return std::nullopt;
}

}  // namespace tarvex::RecordUtil
