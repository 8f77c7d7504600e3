/*
 * Packs named entries into one archive: Add keeps a copy of each, and Build writes a header, then
 * names, offsets, sizes and flags as separate columns, then the data, in the order of the Add
 * calls.
 */
#include "base/io/JarWriter.h"

#include "base/io/StreamUtil.h"

namespace tarvex {

void JarWriter::Add(const Text& name, ByteView content) {
    entries_.push_back({name, Bytes(content.begin(), content.end())});
}

Bytes JarWriter::Build() const {
    OutputStream names, offsets, sizes, data;
    for (const Entry& entry : entries_) {
        StreamUtil::WriteString(names, entry.name);
        // Taken before the content goes in. WriteBytes puts a length first, so contents of 3 and 5
        // bytes get offsets 0 and 7.
        StreamUtil::WriteInt(offsets, static_cast<int>(data.Size()));
        StreamUtil::WriteInt(sizes, static_cast<int>(entry.content.size()));
        StreamUtil::WriteBytes(data, entry.content);
    }
    OutputStream archive;
    StreamUtil::WriteInt(archive, 0);
    StreamUtil::WriteInt(archive, static_cast<int>(data.Size()));
    StreamUtil::WriteInt(archive, static_cast<int>(entries_.size()));
    for (const OutputStream* part : {&names, &offsets, &sizes})
        archive.Write(part->View());
    archive.Write(Bytes(entries_.size()));  // no flags
    archive.Write(data.View());
    return std::move(archive).ToByteArray();
}

}  // namespace tarvex
