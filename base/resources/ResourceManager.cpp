/*
 * Loads the images, sheets and sounds named by an archive's list files and gives them back in
 * slices, so that frames can run in between. LoadReady reads the lists, then LoadStart lets the
 * loading thread prepare image data while the UI thread makes the objects and stores them at their
 * list indexes. The first archive brings the lists and its own files; after that loaded_ is set,
 * and further archives fill in the entries that begin with "../". Dispose ends this cycle, and the
 * next load reads the lists anew.
 */
#include "base/resources/ResourceManager.h"

#include "base/io/RecordStore.h"
#include "base/port/ArrayUtil.h"
#include "base/port/Config.h"
#include "base/port/JSystem.h"
#include "base/port/Log.h"
#include "base/port/UiThread.h"
#include "base/resources/ImageAtlasManager.h"
#include "base/text/Language.h"

#include <algorithm>
#include <deque>
#include <filesystem>
#include <map>
#include <optional>
#include <utility>

namespace tarvex {
namespace {

// Bits of recordNameBits_, to be combined: 5 records the names of images and sounds.
constexpr int kNameImages = 1, kNameSheets = 2, kNameSounds = 4;
// Milliseconds that one slice of ForEachInSlices may hold the UI thread before it returns.
constexpr std::int64_t kBatchTime = 200;

// Cuts at the last unit only: "a.b.zip" becomes "a.b" at a dot. A name without the unit comes back
// unchanged.
Text BeforeLast(const Text& name, char16_t unit) {
    const int end = name.LastIndexOf(unit);
    return end < 0 ? name : name.Substring(0, end);
}

// Turns a missing file into an exception, which LoadOrLog can report together with the file's
// name.
Bytes Get(const JarInflater& jar, const Text& file) {
    std::optional<Bytes> data = jar.GetData(file);
    if (!data) throw port::IOException(Concat(u"no file: ", file));
    return std::move(*data);
}

Bytes ReadArchive(int rsId, int rcId) {
    std::optional<Bytes> data = RecordStore::ReadOptionalRecord(rsId, rcId);
    if (!data) throw port::IOException(Concat(u"no file: ", RecordStore::GetFileName(rsId, rcId)));
    return std::move(*data);
}

/// What can't be loaded is logged and left out.
template <class Load>
auto LoadOrLog(std::u16string_view failure, const Text& file, Load load) -> decltype(load()) {
    // Only a std::exception is turned into null; anything else that is thrown passes through and
    // ends the whole load.
    try {
        return load();
    } catch (const std::exception& error) {
        Log::Error(Concat(failure, file), error);
        return nullptr;
    }
}
constexpr std::u16string_view kNoImage = u"loadImageに失敗:", kNoSheet = u"loadSebに失敗:",
                              kNoSound = u"loadSoundに失敗:";

// The pointer keeps each JarInflater at its address when the vector grows, so references from
// OpenJarCache outlast further openings.
struct JarCache {
    int RsId, RcId;
    std::unique_ptr<JarInflater> Jar;
};
std::vector<JarCache>& JarCaches() {
    // Allocated and never deleted, so no destructor runs for it while the program exits.
    static auto& caches = *new std::vector<JarCache>;
    return caches;
}

}  // namespace

/// A listed image as the loading thread leaves it: its texture is still to be made.
struct ResourceManager::ReadImage {
    ResourceList::ImageOptions options;
    // Neither, where the image reads its file itself
    Bytes data;
    // Filled where the pixels could be decoded on the loading thread; data is empty then.
    std::optional<Image::Decoded> picture;
};

/// What is left of a load.
struct ResourceManager::Loading {
    // Only a reference: the archive has to outlive the load.
    const JarInflater& jar;
    struct Task {
        std::vector<ListEntry> entries;
        // The next entry to be made. It moves past entries that were skipped or failed too.
        std::size_t position = 0;

        bool IsDone() const noexcept { return position == entries.size(); }
    };
    std::array<Task, 3> tasks;                      // images, sheets, sounds
    std::deque<std::unique_ptr<ReadImage>> images;  // the next ones; null for those that aren't here
    // Lets several entries with the same file share one reading of it during this load.
    std::map<Text, Ref<Seb>> sheets;                // by file

    bool IsDone() const { return std::ranges::all_of(tasks, &Task::IsDone); }
};

ResourceManager::ResourceManager(const std::vector<Text>& listFiles) {
    for (std::size_t i = 0; i < listFile_.size(); ++i) {
        // A missing or null name takes the default. An empty one stays empty, and LoadReady skips
        // its type. "foo" becomes "foo.inf", while "foo.txt" is kept.
        const Text name = i < listFiles.size() ? listFiles[i] : nullptr;
        if (!name)
            listFile_[i] = Text(ResourceList::LIST_FILE[i]);
        else
            listFile_[i] = name.IsEmpty() || name.Contains(u".") ? name : Concat(name, u".inf");
    }
}

ResourceManager::~ResourceManager() {
    // An exception that left a destructor would end the program, so both kinds stop here.
    try {
        Dispose();
    } catch (const std::exception& error) {
        Log::Info(u"~ResourceManager", error);
    } catch (const port::ThreadAbort&) {
        // On a worker while the program ends, which gives everything back.
    }
}

void ResourceManager::SetFolderName(const Text& name) {
    // "pack/res.zip" and "pack/res/" both give "pack/res". Null clears the name, and LoadReady
    // then takes the archive's folder.
    folderName_ = !name ? nullptr : BeforeLast(name, name.Contains(u".") ? u'.' : u'/');
}

int ResourceManager::GetProgLevel() const noexcept {
    const int total = loadNum_;
    // Multiplied in 64 bits, so a large count can't overflow before the division. One of three
    // entries gives 33, and an empty total gives 0 instead of a division by zero.
    return total == 0 ? 0 : static_cast<int>(std::int64_t{loadCnt_} * 100 / total);
}

// --- Loading -----------------------------------------------------------------------------------------------

void ResourceManager::Load(Bytes data) {
    Load(JarInflater(std::move(data)));
}

void ResourceManager::Load(const Text& directory) {
    Load(JarInflater(BeforeLast(directory, u'.')));
}

void ResourceManager::Load(int rsId, int rcId) {
    Load(JarInflater(ReadArchive(rsId, rcId)), rsId, rcId);
}

void ResourceManager::LoadLibrary(const Text& name) {
    Load(JarInflater::OpenLibrary(name));
}

void ResourceManager::Load(const JarInflater& jar, int rsId, int rcId) {
    // These decide how MakeTexture builds images: any rsId_ but -1 makes them from the record
    // instead of from data read here.
    rsId_ = rsId;
    rcId_ = rcId;
    LoadReady(jar);
    LoadStart(jar);
}

void ResourceManager::LoadReady(const JarInflater& jar) {
    // A further archive keeps the lists and objects of the first and only adds files to them.
    if (loaded_) return;
    Dispose();
    if (const Text& folder = jar.GetDirectory()) {
        directory_ = Concat(u"Data/", Config::ROOT_FOLDER, folder);
        if (!folderName_) SetFolderName(folder);
    }
    for (std::size_t type = 0; type < list_.size(); ++type) {
        if (listFile_[type].IsEmpty()) continue;
        list_[type] = ReadList(jar, listFile_[type]);
        loadNum_ += static_cast<int>(list_[type].size());
    }
}

std::vector<Text> ResourceManager::ReadList(const JarInflater& jar, const Text& file) {
    // A package needn't have every kind of list; a missing file just means no entries.
    if (!jar.Exist(file)) return {};
    std::vector<Text> list = ResourceList::Read(Get(jar, file));
    if (Language::GetLanguagePackFolders().empty()) return list;
    // What was read may be the list of a language pack.
    try {
        // With the language pack switched off, the same name is read again for the package's own
        // list, whose lines fill the indexes the pack leaves out. If that fails, the list already
        // read is used alone.
        const Temporarily own(Language::UseResourceLanguage, false);
        ResourceList::AddMissing(list, ResourceList::Read(Get(jar, file)));
    } catch (const std::exception& error) {
        Log::Info(file, error);
    }
    return list;
}

void ResourceManager::SetLoadFileList(int type, const std::vector<Text>& list) {
    std::vector<Text>& target = port::At(list_, type);
    // The total moves by the difference: 12 lines in place of 10 add 2.
    loadNum_ += static_cast<int>(list.size()) - static_cast<int>(target.size());
    target.clear();
    for (const Text& line : list)
        target.push_back(line.Trim());
}

void ResourceManager::LoadStart(const JarInflater& jar) {
    // The shown code changes all_ on the UI thread only. The search keeps a second archive from
    // registering the same manager twice.
    RunOnUiThread([this] {
        if (std::ranges::find(all_, this) == all_.end()) all_.push_back(this);
    });

    Loading loading{jar, {}, {}, {}};
    for (std::size_t type = 0; type < list_.size(); ++type) {
        // The first load sorts the lines to their indexes. Later ones find the list in that order
        // already, and parsing it again would lose the numbers that were cut off. Types beyond the
        // first three get indexed lists too, but no task.
        std::vector<ListEntry> entries = loaded_ ? ListEntries(list_[type]) : IndexList(list_[type]);
        if (type < loading.tasks.size()) loading.tasks[type].entries = std::move(entries);
    }
    // IndexList may have made the lists longer, so the object lists get their size only now. With
    // a further archive they must keep what they hold.
    if (!loaded_) {
        loadCnt_ = 0;
        img.assign(list_[RES_IMAGE].size(), nullptr);
        seb.assign(list_[RES_SEB].size(), nullptr);
        sound.assign(list_[RES_SOUND].size(), nullptr);
    }

    // Both steps change the same Loading without a lock, so a slice has to be over before the next
    // images are prepared.
    while (!loading.IsDone()) {
        PrepareImages(loading);
        RunOnUiThread([&] { LoadSlice(loading); });
    }
    // Both steps go through the whole of img, so they wait until every entry has had its turn.
    // CheckFileEffective depends on loaded_, which therefore changes last.
    LoadOptions(jar);
    PackAtlases();
    loaded_ = true;
}

/// Puts the entries of a list at their indexes and returns them in the order they are written.
std::vector<ResourceManager::ListEntry> ResourceManager::IndexList(std::vector<Text>& list) {
    std::vector<ResourceList::Entry> lines;
    for (const Text& line : list)
        lines.push_back(ResourceList::ParseLine(line));
    // The lines "3 TAB a.png" and "b.png" get the indexes 3 and 0. The list grows to four places
    // with b.png first, two blanks and a.png last, while the returned entries keep the order
    // a.png, b.png.
    const std::vector<int> indexes = ResourceList::AssignIndexes(lines);

    std::vector<ListEntry> entries;
    for (std::size_t i = 0; i < lines.size(); ++i) {
        const auto index = static_cast<std::size_t>(indexes[i]);
        if (index >= list.size()) list.resize(index + 1);
        entries.push_back({indexes[i], lines[i].text});
    }
    // The old lines are wiped only after their texts went into entries. Places that no line claims
    // stay blank.
    std::ranges::fill(list, Text());
    for (const ListEntry& entry : entries)
        list[static_cast<std::size_t>(entry.index)] = entry.text;
    // Of two lines with one index the later one counts, even if its file is missing.
    for (ListEntry& entry : entries) {
        // The texts are compared, not the positions, so two identical lines with one index both
        // stay.
        if (entry.text != list[static_cast<std::size_t>(entry.index)]) entry.text = nullptr;
    }
    return entries;
}

std::vector<ResourceManager::ListEntry> ResourceManager::ListEntries(const std::vector<Text>& list) {
    std::vector<ListEntry> entries;
    // Blank places are kept as entries, because the position in the list is the index.
    for (const Text& text : list)
        entries.push_back({static_cast<int>(entries.size()), text});
    return entries;
}

/// The files of this archive first, those of others with the archives that hold them.
bool ResourceManager::CheckFileEffective(const Text& entry) const {
    // Before loaded_ is set, only names without "../" pass, afterwards only names with it. Blank
    // entries never do.
    return !entry.IsEmpty() && ResourceList::IsExternal(entry) == loaded_;
}

/// On the loading thread, so that frames wait only for the textures.
void ResourceManager::PrepareImages(Loading& loading) {
    const std::int64_t start = JSystem::CurrentTimeMillis();
    const Loading::Task& task = loading.tasks[RES_IMAGE];
    // Entries already waiting in the queue are skipped: at position 4 with three images waiting,
    // it goes on at 7.
    for (std::size_t i = task.position + loading.images.size(); i < task.entries.size(); ++i) {
        loading.images.push_back(PrepareImage(loading.jar, task.entries[i].text));
        // Tested after the work, so each call prepares at least one image if there are any left,
        // and LoadStart's loop can't stall.
        if (JSystem::CurrentTimeMillis() - start >= YieldTime) return;
    }
}

void ResourceManager::LoadSlice(Loading& loading) {
    const std::int64_t start = JSystem::CurrentTimeMillis();
    for (std::size_t type = 0; type < loading.tasks.size(); ++type) {
        Loading::Task& task = loading.tasks[type];
        while (!task.IsDone()) {
            // The prepared images are used up, so the loading thread has to deliver more. As the
            // types run in order, sheets and sounds wait until the last image is through.
            if (type == RES_IMAGE && loading.images.empty()) return;
            const ListEntry& entry = task.entries[task.position];
            const bool loaded = LoadEntry(loading, type, entry);
            ++task.position;
            ++loadCnt_;
            // Entries that loaded nothing don't end the slice, so a long run of skipped ones
            // doesn't cost a frame each.
            if (loaded && JSystem::CurrentTimeMillis() - start >= YieldTime) return;
        }
    }
}

bool ResourceManager::LoadEntry(Loading& loading, std::size_t type, const ListEntry& entry) {
    const auto put = [&](auto& list, auto object) {
        // A failed load leaves the place as it is instead of overwriting it with null.
        if (!object) return false;
        list[static_cast<std::size_t>(entry.index)] = std::move(object);
        return true;
    };
    if (type == RES_IMAGE) {
        // Taken from the queue even if it is null, or the queue would no longer match the task's
        // position.
        const std::unique_ptr<ReadImage> read = std::move(loading.images.front());
        loading.images.pop_front();
        return read && put(img, MakeImage(loading.jar, *read));
    }
    if (!CheckFileEffective(entry.text)) return false;
    return type == RES_SEB ? put(seb, LoadSeb(loading, entry.text)) : put(sound, LoadListedSound(entry.text));
}

/// Null for what isn't here, or can't be read.
std::unique_ptr<ResourceManager::ReadImage> ResourceManager::PrepareImage(const JarInflater& jar,
                                                                          const Text& entry) const {
    if (!CheckFileEffective(entry)) return nullptr;
    const ResourceList::ImageOptions options = ResourceList::ParseImage(entry, Language::English());
    if (options.hasUnknown && Config::PRINT)
        Log::Info(
            Concat(u"ｲﾒｰｼﾞのｵﾌﾟｼｮﾝが[bin][res][pt][bi][tri][24][32][565][4444][*.pal][q][@]"
                   u"のどれにも当てはまりません:",
                   entry));
    return LoadOrLog(kNoImage, options.file, [&]() -> std::unique_ptr<ReadImage> {
        auto read = std::make_unique<ReadImage>(ReadImage{options, {}, {}});
        // These images read their file themselves, so nothing is fetched here. With both options
        // set, "bin" wins over "res", which matches the order of the cases in MakeTexture.
        if (rsId_ != -1 || (options.res && !options.bin)) return read;
        // Tested before Get, which would throw and fill the log with files that aren't errors.
        if (loaded_ && !jar.Exist(options.file)) return nullptr;  // it may come with another archive

        read->data = Get(jar, options.file);
        // The palette goes into the encoded bytes, so it has to come before decoding.
        if (options.paletteFile) Image::OverwritePaletteData(read->data, Get(jar, options.paletteFile));
        // Decoding here spares the UI thread the work. Once an atlas is loaded the encoded bytes
        // are kept instead, because LoadImageFromAtlas takes them.
        if (!options.bin && !ImageAtlasManager::GetInstance().HasLoadedAtlas())
            read->picture = Image::Decode(std::exchange(read->data, {}));
        return read;
    });
}

// Called from LoadSlice on the UI thread. An exception leaves only this image out.
Ref<Image> ResourceManager::MakeImage(const JarInflater& jar, ReadImage& read) {
    const ResourceList::ImageOptions& options = read.options;
    return LoadOrLog(kNoImage, options.file, [&] {
        Ref<Image> image = MakeTexture(jar, read);
        image->Resource = this;
        image->SetStandardResolution(options.standardWidth, options.standardHeight);
        image->SetListOptions({options.bin, options.atlasId, options.renderQueue});
        if (recordNameBits_ & kNameImages) image->SetName(options.file);
        return image;
    });
}

Ref<Image> ResourceManager::MakeTexture(const JarInflater& jar, ReadImage& read) const {
    const ResourceList::ImageOptions& options = read.options;
    const Text &file = options.file, &palette = options.paletteFile;
    // The order of the cases has to match PrepareImage, which decides whether data or picture is
    // filled. A change to one needs the same change in the other.
    if (rsId_ != -1) return Make<Image>(rsId_, rcId_, file, palette);
    if (options.bin) return Make<Image>(std::move(read.data));
    if (options.res) {
        // The image gets a path below the archive's folder, not its bytes; a palette is placed in
        // the same folder.
        const Text& folder = jar.GetDirectory();
        return Make<Image>(Concat(folder, file), palette ? Concat(folder, palette) : nullptr);
    }
    if (read.picture) return Image::Load(*read.picture, options.format, options.filter);

    ImageAtlasManager& atlases = ImageAtlasManager::GetInstance();
    Ref<Image> image;
    // The name with its folder is tried first, as packages may hold files of the same name. The
    // bare name comes next, and an image found in no atlas is loaded from its own data.
    if (!folderName_.IsEmpty())
        image = atlases.LoadImageFromAtlas(Concat(folderName_, u"/", file), read.data);
    if (!image) image = atlases.LoadImageFromAtlas(file, read.data);
    return image ? image : LoadImage(read.data, options.format, options.filter);
}

Ref<Seb> ResourceManager::LoadSeb(Loading& loading, const Text& entry) {
    const ResourceList::SebOptions options = ResourceList::ParseSeb(entry);
    return LoadOrLog(kNoSheet, options.file, [&] {
        // The first entry with a file reads it, and later ones are made from that sheet. If the
        // reading throws, the place in the map stays null, and the next entry with this file tries
        // again.
        Ref<Seb>& first = loading.sheets[options.file];
        Ref<Seb> sheet = first ? Make<Seb>(first) : LoadSeb(Get(loading.jar, options.file));
        if (!first) first = sheet;
        if (recordNameBits_ & kNameSheets) sheet->SetName(options.file);
        sheet->Resource = this;
        sheet->Reverse(options.reverseU, options.reverseV);
        if (options.cacheSize > 0) sheet->SetCacheSize(options.cacheSize);
        return sheet;
    });
}

Ref<SoundBase> ResourceManager::LoadListedSound(const Text& entry) {
    // Sound entries have no options: the whole line is the file's name, in lower case.
    const Text file = Config::ConvertExtension(entry.ToLower());
    // The position in SOUND_EXT serves as the format, which LoadSound compares with SOUND_OGG.
    const int format =
        ArrayUtil::SearchIf(SOUND_EXT, [&](std::u16string_view end) { return file.EndsWith(end); });
    return LoadOrLog(kNoSound, file, [&] {
        // Sounds are opened by path and not through the archive. Normalizing resolves the "../" of
        // external entries: "Data/a/../b/c.ogg" becomes "Data/b/c.ogg".
        const std::filesystem::path path(Concat(directory_, file).ToUtf8());
        Ref<SoundBase> loaded = LoadSound(Text::FromUtf8(path.lexically_normal().string()), format);
        if (loaded && (recordNameBits_ & kNameSounds)) loaded->SetName(file);
        return loaded;
    });
}

Ref<SoundBase> ResourceManager::LoadSound(const Text& file, int format) {
    // Other formats give null without an error, so their place in the list stays empty.
    return format == SOUND_OGG ? SoundOGG::Load(Config::ConvertExtension(file)) : nullptr;
}

Ref<SoundBase> ResourceManager::LoadSound(ByteView, int) {
    throw port::NotSupportedException(u"loadSound:バイナリからのロードは対応していません。");
}

Ref<SoundBase> ResourceManager::LoadSound(InputStream&, int) {
    throw port::NotSupportedException(u"loadSound:ストリームからのロードは対応していません。");
}

void ResourceManager::LoadOptions(const JarInflater& jar) {
    for (std::size_t i = 0; i < img.size(); ++i) {
        if (!img[i]) continue;
        // img and the image list share their indexes, so the entry at i names the file of the
        // image at i.
        const Text file = Image::GetOptionFile(ResourceList::GetFileName(list_[RES_IMAGE][i]));
        if (file && jar.Exist(file)) img[i]->LoadOptimize(Get(jar, file), img);
    }
}

void ResourceManager::PackAtlases() {
    std::map<int, std::vector<Ref<Image>>> groups;
    for (const Ref<Image>& image : img) {
        // Images that already have a region were packed before, so a further archive adds only the
        // new ones. An id of -1 means no atlas.
        if (image && image->ImageAtlasId() != -1 && !image->GetAtlasRegion())
            groups[image->ImageAtlasId()].push_back(image);
    }
    for (const auto& [id, images] : groups)
        ImageAtlasManager::GetInstance().ImageToAtlas(id, -1, images);
}

// --- The end -----------------------------------------------------------------------------------------------

namespace {

/// Calls the action for each object of a list that isn't null, with pauses for the frames.
template <class T, class Action>
void ForEachInSlices(const std::vector<Ref<T>>& list, Action action) {
    // Saves a trip to the UI thread when there is nothing to do.
    if (list.empty()) return;
    ResourceManager::StartAsyncTask(kBatchTime, [&](int index) {
        if (index >= std::ssize(list)) return false;
        if (const Ref<T>& object = list[static_cast<std::size_t>(index)]) action(*object);
        // True for null objects as well, since false would end the whole run at the first gap.
        return true;
    });
}

}  // namespace

void ResourceManager::Dispose(bool keepFileList) {
    ForEachInSlices(sound, [](SoundBase& object) { object.Dispose(); });
    const auto dispose = [](auto& object) {
        object.Dispose();
        // Others may still hold the object, and it must not point to a manager that is gone.
        object.Resource = nullptr;
    };
    ForEachInSlices(seb, dispose);
    ForEachInSlices(img, dispose);
    // The lists are emptied only after all slices are through, because ForEachInSlices reads them
    // by index until then.
    RunOnUiThread([this] {
        std::erase(all_, this);
        Seb::ForgetResource(*this);
        sound.clear();
        seb.clear();
        img.clear();
    });
    if (!keepFileList) list_ = {};
    loadNum_ = loadCnt_ = 0;
    loaded_ = false;
    CustomImages.clear();
}

// Returns only once the method has said false. The time is tested after each call, so every slice
// makes at least one: with a limit of 200 and calls of 90 milliseconds, a slice ends after the
// third, and the next one starts at index 3.
void ResourceManager::StartAsyncTask(std::int64_t yieldTime, const std::function<bool(int index)>& method) {
    int index = 0;
    for (bool more = true; more;) {
        RunOnUiThread([&] {
            const std::int64_t start = JSystem::CurrentTimeMillis();
            while ((more = method(index))) {
                ++index;
                if (JSystem::CurrentTimeMillis() - start >= yieldTime) return;
            }
        });
    }
}

// --- Archives in records -----------------------------------------------------------------------------------

JarInflater& ResourceManager::OpenJarCache(int rsId, int rcId) {
    // An archive is read from its record once and then stays open until CloseJarCache.
    for (const JarCache& cache : JarCaches()) {
        if (cache.RsId == rsId && cache.RcId == rcId) return *cache.Jar;
    }
    auto jar = std::make_unique<JarInflater>(ReadArchive(rsId, rcId));
    return *JarCaches().emplace_back(JarCache{rsId, rcId, std::move(jar)}).Jar;
}

void ResourceManager::CloseJarCache() {
    // Destroys the archives, so references from OpenJarCache must not be used after this.
    JarCaches().clear();
}

// --- Images ------------------------------------------------------------------------------------------------

const Ref<Image>& ResourceManager::GetImage(int texId) const {
    const auto custom = CustomImages.find(texId);
    // A custom image hides the listed one with the same index until it is disposed; then the
    // listed one shows again. The result is a reference into the map or the list, so it holds only
    // while they stay unchanged.
    if (custom != CustomImages.end() && custom->second && !custom->second->IsDisposed())
        return custom->second;
    return port::At(img, texId);
}

void ResourceManager::UseAllImages() {
    // Like the three methods below, this skips empty places and lets frames run between slices.
    ForEachInSlices(img, [](Image& image) { image.Use(); });
}

void ResourceManager::UnuseAllImages() {
    ForEachInSlices(img, [](Image& image) { image.Unuse(); });
}

void ResourceManager::LoadJarImages() {
    ForEachInSlices(img, [](Image& image) { image.KeepLoaded(); });
}

void ResourceManager::DisposeJarImages() {
    ForEachInSlices(img, [](Image& image) { image.DropLoaded(); });
}

}  // namespace tarvex
