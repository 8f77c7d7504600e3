#pragma once

#include "base/io/JarInflater.h"
#include "base/resources/Image.h"
#include "base/resources/ResourceList.h"
#include "base/resources/Seb.h"
#include "base/resources/SoundBase.h"

#include <array>
#include <atomic>
#include <functional>
#include <memory>
#include <vector>

namespace tarvex {

/// A resource package: images, sprite sheets and sounds, each by its index in the package's lists. Loads on
/// any thread, in slices on the UI thread, so that frames go on meanwhile.
class ResourceManager {
  public:
    using enum ResourceList::Type;
    enum { SOUND_MLD, SOUND_MMF, SOUND_SPF, SOUND_MIDI, SOUND_WAVE, SOUND_JET, SOUND_OGG };
    static constexpr std::u16string_view SOUND_EXT[] = {u"mld", u"mmf", u"spf", u"mid",
                                                        u"wav", u"jet", u"ogg"};

    /// Names of list files in place of the usual ones. An empty name: without that list.
    explicit ResourceManager(const std::vector<Text>& listFiles = {});
    ResourceManager(const ResourceManager&) = delete;
    ResourceManager& operator=(const ResourceManager&) = delete;
    ~ResourceManager();

    /// A packed archive. Once loaded, another one adds the files that the lists name outside the package.
    /// A file that can't be read leaves its slot empty; a damaged archive or list throws.
    void Load(Bytes data);
    /// A folder of packaged files.
    void Load(const Text& directory);
    /// An archive in a record. Its images are read when they are used.
    void Load(int rsId, int rcId);
    /// An archive that belongs to the program.
    void LoadLibrary(const Text& name);
    /// An open archive, which stays open.
    void Load(const JarInflater& jar) { Load(jar, -1, -1); }

    // The two steps of a load.
    void LoadReady(const JarInflater& jar);
    /// Between them: another list.
    void SetLoadFileList(int type, const std::vector<Text>& list);
    void LoadStart(const JarInflater& jar);
    /// Whether the next load reads a list's entry: the first one takes the package's own files, later ones
    /// those of other archives.
    bool CheckFileEffective(const Text& entry) const;

    /// What is named after its file: 1 images, 2 sheets, 4 sounds.
    ResourceManager& SetRecordNameBits(int bits) noexcept {
        recordNameBits_ = bits;
        return *this;
    }
    int GetRecordNameBits() const noexcept { return recordNameBits_; }
    /// Comes before the names of the images, where they are looked up in an atlas.
    void SetFolderName(const Text& name);
    const Text& GetFolderName() const noexcept { return folderName_; }

    int GetProgTotal() const noexcept { return loadNum_; }
    int GetProgNow() const noexcept { return loadCnt_; }
    /// In percent.
    int GetProgLevel() const noexcept;

    /// Empties it; it can be loaded again.
    void Dispose(bool keepFileList = false);

    /// Every package that has been loaded.
    static const std::vector<ResourceManager*>& All() noexcept { return all_; }
    /// How long loading may hold up a frame, in milliseconds.
    static inline int YieldTime = 150;

    // One file, from its bytes or a stream.
    template <class Source>
    static Ref<Image> LoadImage(Source&& source, Image::Format format = Image::Format::Default,
                                Image::Filter filter = Image::Filter::Default) {
        return Image::Load(source, format, filter);
    }
    template <class Source>
    static Ref<Seb> LoadSeb(Source&& source) {
        return Make<Seb>(source);
    }
    /// A packaged file; null for every format but SOUND_OGG.
    static Ref<SoundBase> LoadSound(const Text& file, int format);
    /// Sounds come from files only: these throw NotSupportedException.
    static Ref<SoundBase> LoadSound(ByteView data, int format);
    static Ref<SoundBase> LoadSound(InputStream& stream, int format);

    /// An archive in a record stays open until the end of the frame. UI thread.
    static JarInflater& OpenJarCache(int rsId, int rcId);
    static void CloseJarCache();

    /// Calls method(0), method(1)… on the UI thread until it returns false, at most that many milliseconds a
    /// frame.
    static void StartAsyncTask(std::int64_t yieldTime, const std::function<bool(int index)>& method);

    // By index; slots may be null.
    std::vector<Ref<Image>> img;
    std::vector<Ref<Seb>> seb;
    std::vector<Ref<SoundBase>> sound;
    /// The entries of each list.
    std::array<std::vector<Text>, ResourceList::kTypes> list_;

    // --- Images ------------------------------------------------------------------------------------------

    /// Pictures in place of the package's.
    ImageMap CustomImages;
    const Ref<Image>& GetImage(int texId) const;
    void UseAllImages();
    void UnuseAllImages();
    /// From now on they don't expire; those of a record keep their files.
    void LoadJarImages();
    void DisposeJarImages();

    // --- Drawing of sheets by their index; layer -1 means all lines ---------------------------------------

    /// The current frame, which then goes on by itself.
    void DrawSeb(Graphics& g, float x, float y, int seb);
    void DrawSeb(Graphics& g, float x, float y, int seb, int frame, int layer = -1);
    void DrawSebAnchor(Graphics& g, float x, float y, int seb, int anchor);
    void DrawSebAnchor(Graphics& g, float x, float y, int seb, int frame, int anchor);
    void DrawSebAnchor(Graphics& g, float x, float y, int seb, int frame, int layer, int anchor);
    /// By depth groups; a single line at the depth.
    void RenderSeb(Graphics& g, float x, float y, float depth, int seb);
    void RenderSeb(Graphics& g, float x, float y, float depth, int seb, int frame);
    void RenderSeb(Graphics& g, float x, float y, float depth, int seb, int frame, int layer);
    void RenderSebAnchor(Graphics& g, float x, float y, float depth, int seb, int anchor);
    void RenderSebAnchor(Graphics& g, float x, float y, float depth, int seb, int frame, int anchor);
    void RenderSebAnchor(Graphics& g, float x, float y, float depth, int seb, int frame, int layer,
                         int anchor);
    PointF GetSebAnchorPosition(float x, float y, int seb, int frame, int anchor) const;

  private:
    struct Loading;
    struct ReadImage;
    struct ListEntry {
        int index;
        Text text;
    };

    void Load(const JarInflater& jar, int rsId, int rcId);
    static std::vector<Text> ReadList(const JarInflater& jar, const Text& file);
    static std::vector<ListEntry> IndexList(std::vector<Text>& list);
    static std::vector<ListEntry> ListEntries(const std::vector<Text>& list);
    void PrepareImages(Loading& loading);
    void LoadSlice(Loading& loading);
    bool LoadEntry(Loading& loading, std::size_t type, const ListEntry& entry);
    std::unique_ptr<ReadImage> PrepareImage(const JarInflater& jar, const Text& entry) const;
    /// UI thread.
    Ref<Image> MakeImage(const JarInflater& jar, ReadImage& read);
    Ref<Image> MakeTexture(const JarInflater& jar, ReadImage& read) const;
    Ref<Seb> LoadSeb(Loading& loading, const Text& entry);
    Ref<SoundBase> LoadListedSound(const Text& entry);
    void LoadOptions(const JarInflater& jar);
    void PackAtlases();

    std::array<Text, ResourceList::kTypes> listFile_;
    Text directory_;
    Text folderName_;
    int rsId_ = -1, rcId_ = -1;
    std::atomic<int> loadNum_ = 0, loadCnt_ = 0;
    bool loaded_ = false;
    int recordNameBits_ = 255;

    static inline std::vector<ResourceManager*> all_;
};

}  // namespace tarvex
