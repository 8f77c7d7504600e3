/*
 * Routes operations on whole files to packaged assets, a list in memory or a folder on the device.
 * Open settles the medium and its folder, and the operations then branch on the medium. Names get
 * their extension converted before they are looked up, so a file is found under the name it was
 * written with. Device work runs inside OnDevice, which translates the host's errors. The list in
 * memory belongs to the process, not to one Storage, so separately opened objects see the same
 * files.
 */
#include "base/io/Storage.h"

#include "base/io/AssetReader.h"
#include "base/port/Config.h"
#include "base/port/TarvexException.h"
#include "host/Files.h"

#include <algorithm>

namespace tarvex {
namespace {

struct HeapFile {
    Text name;
    Bytes data;
};
std::vector<HeapFile> heap;

auto FindInHeap(const Text& name) {
    return std::ranges::find(heap, name, &HeapFile::name);
}

void WriteToHeap(const Text& name, ByteView data) {
    const auto found = FindInHeap(name);
    // A new name gets an empty entry first; a known one keeps its place in the list and has its
    // content replaced.
    HeapFile& file = found == heap.end() ? heap.emplace_back(HeapFile{name, {}}) : *found;
    file.data.assign(data.begin(), data.end());
}

bool NamesFolder(std::string_view path) {
    return path.empty() || path.back() == '/';
}

/// Runs a file operation and turns the host's errors into ours.
template <class Operation>
auto OnDevice(Operation operation) {
    try {
        return operation();
    } catch (const host::files::AccessDenied& error) {
        throw NotPermitException(NotPermitException::PermissionType::Storage, Text::FromUtf8(error.what()),
                                 std::current_exception());
    } catch (const std::system_error& error) {
        throw port::IOException(Text::FromUtf8(error.what()), std::current_exception());
    }
}

/// A name must not lead out of its folder.
void RequireInside(const Text& name) {
    // The system would cut it there.
    if (name.IndexOf(u'\0') >= 0) throw port::ArgumentException(u"a file name with U+0000");
    // Only whole parts are compared: "a\..\b" is refused just as "a/../b" is, while "a..b" passes.
    for (const Text& part : name.Replace(u"\\", u"/").Split(u"/")) {
        if (part == u"." || part == u"..") throw port::ArgumentException(Concat(u"bad file name: ", name));
    }
}

// Turns Open's empty result, as for MEDIA_MEMORY, into an exception. A heap that is switched off
// has already thrown in Open.
Storage OpenKnown(int media) {
    std::optional<Storage> storage = Storage::Open(media);
    if (!storage) port::ThrowNullReference();
    return std::move(*storage);
}

}  // namespace

void Storage::Setup(int access, int share, const Text& root) {
    access_ = access;
    share_ = share;
    root_ = root.EndsWith(u"/") ? root : root + u"/";
}

bool Storage::_filenameCheck(const Text& name) {
    const int dot = name.LastIndexOf(u'.');
    // Without a dot the extension's length comes out as -1, which passes, so "savedata" fits.
    // "save.data" fails with 4 characters after the dot, and ".dat" fails for its empty stem.
    const int stem = dot < 0 ? name.Length() : dot;
    return stem >= 1 && stem <= FILENAME_MAX_LENGTH && name.Length() - stem - 1 <= FILEEXT_MAX;
}

std::optional<Storage> Storage::Open(int media, const Text& package) {
    switch (media) {
        case MEDIA_HEAP:
            if (!Config::USE_HEAP_STORAGE) throw port::IOException(u"media not found");
            [[fallthrough]];
        case MEDIA_RESOURCE:
            return Storage(media, {});
        case MEDIA_DATAFOLDER:
        case MEDIA_RECORDSTORE: {
            // All slashes are dropped, so a game gets a single folder level: "a/b/" leads to
            // "/files/ab" below the data folder. If nothing remains, the medium's own folder is
            // used.
            const Text root = (package.IsEmpty() ? Config::ROOT_FOLDER : package).Replace(u"/", u"");
            RequireInside(root);
            return Storage(media, GetFolder(media) + (root.IsEmpty() ? "" : "/" + root.ToUtf8()));
        }
        default:
            return std::nullopt;
    }
}

std::string Storage::GetFolder(int media) {
    if (media != MEDIA_DATAFOLDER && media != MEDIA_RECORDSTORE) return {};
    return host::files::DataFolder() + (media == MEDIA_RECORDSTORE ? "/rs" : "/files");
}

std::string Storage::PathOf(const Text& name) const {
    RequireInside(name);
    // A complete path ignores folder_, but its parts have passed RequireInside like those of a
    // relative name.
    if (name.StartsWith(u"/")) return name.ToUtf8();
    return folder_ + "/" + name.ToUtf8();
}

std::optional<Bytes> Storage::Read(const Text& name) const {
    const Text file = Config::ConvertExtension(name);
    if (media_ == MEDIA_RESOURCE) return AssetReader::GetData(file);
    if (media_ == MEDIA_HEAP) {
        const auto found = FindInHeap(file);
        // The caller gets a copy, which later writes to the heap don't change.
        return found == heap.end() ? std::nullopt : std::optional(found->data);
    }
    return OnDevice([&]() -> std::optional<Bytes> {
        const std::string path = PathOf(file);
        // A missing file, or a name that belongs to a folder, gives none instead of reaching the
        // host's Read.
        return host::files::IsFile(path) ? host::files::Read(path) : std::nullopt;
    });
}

void Storage::Write(const Text& name, ByteView data) const {
    const Text file = Config::ConvertExtension(name);
    // This comes before the check for write protection, because the heap isn't on the device and
    // stays writable.
    if (media_ == MEDIA_HEAP) return WriteToHeap(file, data);
    // Writes to packaged files are dropped without an error, unlike Rename, which throws for them.
    if (!HasFolder() || IsWriteProtected) return;
    OnDevice([&] {
        const std::string path = PathOf(file);
        if (NamesFolder(path))
            host::files::MakeFolder(path);
        else
            host::files::Write(path, data);
    });
}

void Storage::Rename(const Text& from, const Text& to) const {
    // Checked before write protection, so a medium without a folder throws in either case.
    if (!HasFolder()) throw port::NotSupportedException(u"only files can be renamed");
    if (IsWriteProtected) return;
    OnDevice([&] {
        host::files::Rename(PathOf(Config::ConvertExtension(from)), PathOf(Config::ConvertExtension(to)));
    });
}

bool Storage::Exists(const Text& name) const {
    const Text file = Config::ConvertExtension(name);
    if (media_ == MEDIA_RESOURCE) return AssetReader::Exist(file);
    // The heap has no folders: a name that ends in "/" is compared like any other.
    if (media_ == MEDIA_HEAP) return FindInHeap(file) != heap.end();
    return OnDevice([&] {
        const std::string path = PathOf(file);
        return NamesFolder(path) ? host::files::IsFolder(path) : host::files::IsFile(path);
    });
}

void Storage::Delete(const Text& name) const {
    const Text file = Config::ConvertExtension(name);
    // On the device an empty name would give the medium's folder followed by "/", which names a
    // folder, and RemoveTree would take everything in it. "/" and "//" are refused as well.
    if (file.Replace(u"/", u"").IsEmpty()) throw port::ArgumentException(u"no file name");
    if (media_ == MEDIA_HEAP) {
        std::erase_if(heap, [&](const HeapFile& entry) { return entry.name == file; });
        return;
    }
    if (!HasFolder() || IsWriteProtected) return;
    OnDevice([&] {
        const std::string path = PathOf(file);
        if (NamesFolder(path))
            host::files::RemoveTree(path);
        else if (host::files::IsFile(path))
            host::files::Remove(path);
    });
}

int Storage::GetSize(const Text& name) const {
    // Packaged and heap files are read whole just to be measured.
    if (!HasFolder()) {
        const std::optional<Bytes> data = Read(name);
        return data ? static_cast<int>(data->size()) : -1;
    }
    return OnDevice(
        [&] { return static_cast<int>(host::files::Size(PathOf(Config::ConvertExtension(name)))); });
}

std::vector<Text> Storage::GetFiles() const {
    std::vector<Text> names;
    if (media_ == MEDIA_HEAP) {
        for (const HeapFile& file : heap)
            names.push_back(file.name);
    }
    if (HasFolder()) {
        for (const std::string& name : OnDevice([&] { return host::files::List(folder_); }))
            names.push_back(Text::FromUtf8(name));
    }
    return names;
}

// The number goes before a closing slash but after an extension: if "a/" is taken, "a-2/" is tried
// next, and for "save.dat" it is "save.dat-2". The name isn't reserved, so it is free only until
// something else is written there.
Text Storage::GetFreeName(const Text& name) const {
    const Text folder = name.EndsWith(u"/") ? Text(u"/") : Text(u"");
    const Text stem = name.Substring(0, name.Length() - folder.Length());
    Text free = name;
    for (int number = 2; Exists(free); ++number)
        free = Concat(stem, u"-", number, folder);
    return free;
}

std::optional<Bytes> Storage::Read(int media, const Text& name) {
    return OpenKnown(media).Read(name);
}
void Storage::Write(int media, const Text& name, ByteView data) {
    OpenKnown(media).Write(name, data);
}
bool Storage::Exists(int media, const Text& name) {
    return OpenKnown(media).Exists(name);
}
void Storage::Delete(int media, const Text& name) {
    OpenKnown(media).Delete(name);
}

}  // namespace tarvex
