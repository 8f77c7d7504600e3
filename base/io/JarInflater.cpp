/*
 * Loads an archive of named entries into memory and answers requests by name. The constructors
 * pass their data to Load, which fills the index and data_. A request first has its extension
 * converted; Find and GetSize then try the packaged files of directory_, if there is one, and
 * after them the index, where a file in customFolder_ goes before the archive's own bytes.
 */
#include "base/io/JarInflater.h"

#include "base/io/AssetReader.h"
#include "base/io/Codec.h"
#include "base/io/StreamUtil.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/port/TarvexException.h"
#include "base/port/strings/JString.h"
#include "base/port/strings/Localisation.h"
#include "base/port/strings/StringUtil.h"

namespace tarvex {
namespace {

constexpr int kDeflated = 1;  // a flag

constexpr int kLeastEntry = 4 + 4 + 4 + 1;  // the length of a name, offset, size and flag

Text WithoutExtension(const Text& name) {
    const int dot = name.LastIndexOf(u'.');
    return dot < 0 ? name : name.Substring(0, dot);
}

/// A packaged file of this name, or with ".bytes" after it.
Text FindPackaged(const Text& file) {
    for (const Text& name : {file, Concat(file, u".bytes")}) {
        if (AssetReader::Exist(name)) return name;
    }
    return nullptr;
}

}  // namespace

JarInflater::JarInflater(std::optional<Bytes> data) {
    if (!data) port::ThrowNullReference();
    InputStream stream(std::move(*data));
    Load(stream);
}

JarInflater::JarInflater(InputStream& stream) {
    Load(stream);
}

JarInflater::JarInflater(const Text& directory)
    : directory_(directory.EndsWith(u"/") ? directory : Concat(directory, u"/")) {
    // "menu" makes the directory "menu/" and tries "menu.dat", then "menu/menu.dat". If neither
    // exists, the index stays empty and only the packaged files answer. directory_ is set before
    // Load, which looks at it.
    const Text index = Concat(directory_.Substring(0, directory_.Length() - 1), u".dat");
    for (const Text& file : {index, Concat(directory_, index)}) {
        if (const std::optional<Bytes> data = ReadPackaged(file)) {
            InputStream stream{ByteView(*data)};
            Load(stream);
            return;
        }
    }
}

JarInflater JarInflater::OpenLibrary(const Text& name) {
    std::optional<Bytes> data = AssetReader::GetData(name);
    if (!data) throw Exception(Concat(u"No resource assmbly. \"", name, u"\""));
    try {
        JarInflater archive(std::move(data));
        // Library "menu.jar" takes its replacements from "lib/menu".
        archive.customFolder_ = Concat(u"lib/", WithoutExtension(name));
        return archive;
    } catch (const Exception& error) {
        throw IllegalFileException(Concat(name, u": ", port::Describe(error)), std::current_exception());
    }
}

void JarInflater::Load(InputStream& stream) {
    StreamUtil::ReadInt(stream);  // of no meaning
    const std::int32_t dataSize = StreamUtil::ReadInt(stream);
    // The count is looked at before ReadCount reads it again, because ReadCount lets -1 pass for
    // an absent list, and as a size_t that would be a huge number of entries.
    stream.Mark();
    if (StreamUtil::ReadInt(stream) < 0) throw Exception(u"Jarファイルが破損しています");
    stream.Reset();
    const auto count = static_cast<std::size_t>(ReadCount(stream, kLeastEntry));

    // The table is stored by columns, all names, then all offsets, sizes and flags, so these loops
    // can't be merged into one.
    std::vector<FileInfo> files(count);
    for (FileInfo& file : files)
        file.name = JString::New(stream.Take(StreamUtil::ReadInt(stream)));
    for (FileInfo& file : files)
        file.offset = StreamUtil::ReadInt(stream);
    for (FileInfo& file : files)
        file.size = StreamUtil::ReadInt(stream);
    for (FileInfo& file : files)
        file.flag = StreamUtil::ReadUnsignedByte(stream);
    const ByteView data = stream.Take(dataSize);
    // A copy, because requests come after a constructor's local stream is gone.
    data_.assign(data.begin(), data.end());

    for (FileInfo& file : files) {
        Text key = file.name.ToLower();
        // Of names that differ only in case the last entry wins, and names_ gets the name once, at
        // its first place. The entry itself keeps its spelling for the look-up in customFolder_.
        const bool isNew = files_.insert_or_assign(key, std::move(file)).second;
        if (isNew && !directory_) names_.push_back(std::move(key));
    }
}

void JarInflater::Close() {
    // With neither entries nor a directory, later requests find nothing. customFolder_ can stay,
    // since it is asked only after the index has a hit.
    names_.clear();
    files_.clear();
    data_.clear();
    directory_ = nullptr;
}

Text JarInflater::ConvertExtension(const Text& file) const {
    if (!file) return nullptr;
    const Text name = Config::ConvertExtension(file);
    if (directory_) {
        // In a directory "Setup.INI" is looked up as "Setup.txt"; the test ignores case, the rest
        // of the name keeps it.
        const Text lower = name.ToLower();
        if (lower.EndsWith(u".inf") || lower.EndsWith(u".ini"))
            return Concat(WithoutExtension(name), u".txt");
    }
    return name;
}

std::optional<Bytes> JarInflater::ReadPackaged(const Text& name) const {
    // A file may be there only for a language.
    std::optional<Bytes> data = AssetReader::GetData(name);
    return data ? data : AssetReader::GetData(Concat(name, u".bytes"));
}

const JarInflater::FileInfo* JarInflater::Search(const Text& name) const {
    if (!name || files_.empty()) return nullptr;
    for (const Text& variant : AssetReader::GetAccessFilesList(name.ToLower().Trim())) {
        // The keys are in lower case, so each variant is lowered too. The pointer returned points
        // into files_ and ends with it.
        const auto found = files_.find(variant.ToLower());
        if (found != files_.end()) return &found->second;
    }
    return nullptr;
}

bool JarInflater::Exist(const Text& name) const {
    const Text file = ConvertExtension(name);
    return directory_ ? FindPackaged(Concat(directory_, file)) != nullptr : Search(file) != nullptr;
}

std::optional<Bytes> JarInflater::GetData(const Text& name) const {
    std::optional<Bytes> data = Find(name);
    if (!data && Config::PRINT) Log::Info(Concat(u"JarInflater.getData: [", name, u"]が見つかりません"));
    return data;
}

std::optional<Bytes> JarInflater::Find(const Text& name) const {
    const Text file = ConvertExtension(name);
    if (directory_) {
        if (std::optional<Bytes> data = ReadPackaged(Concat(directory_, file))) return data;
    }
    const FileInfo* info = Search(file);
    if (!info) return std::nullopt;
    if (customFolder_) {
        if (std::optional<Bytes> data = AssetReader::GetCustomResource(customFolder_, info->name))
            return data;
    }
    // A negative offset would become a huge index in the cast below.
    if (info->offset < 0 || info->offset > static_cast<int>(data_.size()))
        throw port::IndexOutOfRangeException(Concat(file, u": offset ", info->offset));
    InputStream stream(ByteView(data_).subspan(static_cast<std::size_t>(info->offset)));
    // The content follows its own 4-byte length. With 10 bytes in data_, offset 2 leaves room for
    // 4 bytes of content; offset 8 leaves too few for a length, and the largest number makes the
    // next check throw.
    const std::uint32_t length = stream.Available() < 4 ? 0xFFFFFFFF : StreamUtil::ReadUnsignedInt(stream);
    if (length > static_cast<std::uint32_t>(stream.Available()))
        throw port::IndexOutOfRangeException(Concat(file, u": length ", length));
    const ByteView content = stream.Take(length);
    if ((info->flag & kDeflated) && info->size > 0)
        throw Exception(u"JarInflater.getInputStream() 圧縮には対応していません");
    Bytes data(content.begin(), content.end());
    // Only the archive's own bytes go through the language pack; packaged and custom files were
    // returned above as they are.
    return UseLanguagePack ? GetLocalisation().ConvertLanguagePack(file, std::move(data)) : std::move(data);
}

Ref<ByteArrayInputStream> JarInflater::GetInputStream(const Text& name) const {
    std::optional<Bytes> data = Find(name);
    return data ? Make<ByteArrayInputStream>(std::move(*data)) : nullptr;
}

std::int64_t JarInflater::GetSize(const Text& name) const {
    const Text file = ConvertExtension(name);
    if (directory_) {
        if (const std::optional<Bytes> data = ReadPackaged(Concat(directory_, file)))
            return static_cast<std::int64_t>(data->size());
    }
    const FileInfo* info = Search(file);
    if (!info) return -1;
    if (customFolder_) {
        if (const std::optional<Bytes> data = AssetReader::GetCustomResource(customFolder_, info->name))
            return static_cast<std::int64_t>(data->size());
    }
    // The size comes from the table, without a look at data_.
    return info->size;
}

std::optional<std::vector<Text>> StringUtil::LoadStringArray(const JarInflater& jar, const Text& fileName,
                                                             bool zeroSkip) {
    // GetData, unlike Find, logs a missing file when printing is on.
    const std::optional<Bytes> file = jar.GetData(fileName);
    if (!file) return std::nullopt;
    return LoadStringArray(*file, zeroSkip);
}

}  // namespace tarvex
