/*
 * Puts a checksum of the data in front of it, and when unsealing computes it again over all that
 * follows before giving out a copy.
 */
#include "base/io/Sealed.h"

#include "base/io/CRC64.h"
#include "base/io/StreamUtil.h"
#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"

namespace tarvex {

Bytes Seal(ByteView data) {
    OutputStream sealed(static_cast<int>(data.size()) + CRC64::SIZE);
    StreamUtil::WriteLong(sealed, CRC64::GetValue(data));
    sealed.Write(data);
    return std::move(sealed).ToByteArray();
}

Bytes Unseal(ByteView sealed) {
    // Input of exactly this size holds empty data, whose checksum is still compared.
    if (sealed.size() < CRC64::SIZE) throw IllegalFileException();
    InputStream stream(sealed);
    const std::int64_t checksum = StreamUtil::ReadLong(stream);
    const ByteView data = stream.TakeRest();
    if (CRC64::GetValue(data) != checksum) throw IllegalFileException();
    return Bytes(data.begin(), data.end());
}

}  // namespace tarvex
