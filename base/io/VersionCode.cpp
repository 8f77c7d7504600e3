/*
 * Puts a version number in front of a file's data and checks it again on reading. A read stream
 * takes the number off its data and pushes it on the VersionCode's stack, so Version() answers for
 * that file until the destructor pops it.
 */
#include "base/io/VersionCode.h"

#include "base/io/JarInflater.h"
#include "base/io/StreamUtil.h"

namespace tarvex {

ByteArrayOutputStream VersionCode::OpenWrite() const {
    ByteArrayOutputStream stream;
    StreamUtil::WriteInt(stream, Version());
    // Version() is the newest version only while no read stream is alive.
    return stream;
}

Ref<VersionInputStream> VersionCode::OpenRead(Bytes data) {
    return Make<VersionInputStream>(std::move(data), *this);
}

Ref<VersionInputStream> VersionCode::OpenRead(const JarInflater& archive, const Text& file) {
    if (!archive.Exist(file)) return nullptr;
    return OpenRead(archive.GetData(file).value());
}

VersionInputStream::VersionInputStream(Bytes data, VersionCode& version)
    : ByteArrayInputStream(std::move(data)), version_(version) {
    const std::int32_t code = StreamUtil::ReadInt(*this);
    // Throwing before the push leaves the stack as it was, since the destructor doesn't run for a
    // half-built stream.
    if (code > version_.latest_)
        throw Exception(
            Concat(u"書き込まれているバージョンが新しすぎるため読み込めません。アップデートが必要です。データ"
                   u"バージョン[",
                   code, u"] > アプリバージョン[", version_.latest_, u"]"));
    version_.versions_.push_back(code);
}

VersionInputStream::~VersionInputStream() {
    // Takes off the last entry, whoever pushed it, so nested streams must end in reverse order of
    // opening.
    if (!version_.versions_.empty()) version_.versions_.pop_back();
}

}  // namespace tarvex
