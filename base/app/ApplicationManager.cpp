#include "base/app/ApplicationManager.h"

#include "base/app/IApplication.h"
#include "base/io/Encrypter.h"
#include "base/io/RecordStore.h"
#include "base/io/StreamUtil.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/port/UiThread.h"
#include "base/resources/Image.h"
#include "base/resources/ImageAtlasManager.h"
#include "base/resources/ResourceManager.h"
#include "base/resources/SoundPlayer.h"

#include <algorithm>
#include <memory>
#include <utility>

namespace tarvex {
namespace {

std::vector<ApplicationManager::Package> packages;
std::unique_ptr<IRootPlugin> rootPlugin;
Text current;
int bootArg = 0;
BootFlags bootFlag = BootFlags::None;
bool hasBooted = false;  // a package, in this run

struct PackageKey {
    Text name;
    SecureByteArray key;
};
std::vector<PackageKey> encryptionKeys;

const ApplicationManager::Package* Find(const Text& name) {
    const auto found = std::ranges::find(packages, name, &ApplicationManager::Package::name);
    return found == packages.end() ? nullptr : &*found;
}

/// A package's folder of files and its key, until the scope ends. They may nest.
class Visit {
  public:
    /// A null key leaves the present one.
    Visit(const Text& folder, const SecureByteArray& key)
        : folder_(Config::ROOT_FOLDER), keyed_(!key.IsNull()) {
        if (keyed_) Encrypter::PushEncryptionKey(key.ToArray());
        SetFolder(folder);
    }
    Visit(const Visit&) = delete;
    Visit& operator=(const Visit&) = delete;
    ~Visit() {
        SetFolder(folder_);
        if (keyed_) Encrypter::PopEncryptionKey();
    }

  private:
    static void SetFolder(const Text& folder) {
        Config::ROOT_FOLDER = folder;
        RecordStore::Setup();
    }

    Text folder_;
    bool keyed_;
};

std::vector<std::unique_ptr<Visit>> visits;  // to packages whose plug-ins are called

/// Calls the package's plug-in among its own files. None when there is no such package.
template <class Call>
auto VisitPackage(const Text& name, Call call)
    -> std::optional<decltype(call(std::declval<IContainerPlugin&>()))> {
    return RunOnUiThread([&]() -> std::optional<decltype(call(std::declval<IContainerPlugin&>()))> {
        const auto plugin = ApplicationManager::BeginContainerPlugin(name);
        if (!plugin) return std::nullopt;
        const Finally end(ApplicationManager::EndAssemblyCall);
        return call(*plugin);
    });
}

/// A save may have been written under another package's key. The store then keeps the key that fits.
Bytes ReadRecord(RecordStore& store, int id, const Text& package) {
    try {
        return store.ReadRecord(id);
    } catch (const port::Exception&) {
        for (const PackageKey& other : encryptionKeys) {
            const RecordStore opened = RecordStore::OpenRecordStore(0, nullptr, other.key.ToArray());
            try {
                Bytes data = opened.ReadRecord(id);
                Log::Info(Concat(u"[ApplicationManager.ReadSystemRecord] ", package, u"「", other.name,
                                 u"」の暗号化キーが適用されていました。"));
                store = opened;
                return data;
            } catch (const port::Exception&) {
                continue;
            }
        }
        throw;
    }
}

}  // namespace

void ApplicationManager::Register(Package package) {
    const auto allowed = [](char16_t c) {
        return (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z') || (c >= u'0' && c <= u'9') ||
               c == u'.' || c == u'_' || c == u'-';
    };
    const Text& name = package.name;
    if (name.IsEmpty() || name == u"." || name == u".." || !std::ranges::all_of(name.View(), allowed) ||
        Find(name))
        throw port::ArgumentException(Concat(u"package name ", name));
    packages.push_back(std::move(package));
}

void ApplicationManager::RegisterRootPlugin(std::unique_ptr<IRootPlugin> plugin) {
    rootPlugin = std::move(plugin);
}

void ApplicationManager::Boot(const Text& assemblyName, int arg, BootFlags bootFlags) {
    RunOnUiThread([&] {
        const bool toRoot = assemblyName.IsEmpty();
        const Package* package = toRoot ? nullptr : Find(assemblyName);
        if (!toRoot && !package)
            throw port::ArgumentException(Concat(u"「", assemblyName, u"」のDLLが見つかりません。"));
        bootArg = arg;
        bootFlag = toRoot ? bootFlags | BootFlags::BackToRoot : bootFlags;
        if (toRoot && !hasBooted) return;
        hasBooted = true;
        ReplaceApplication(package ? package->make : nullptr,
                           [package, name = toRoot ? Text() : assemblyName] {
                               current = name;
                               Config::ROOT_FOLDER = package ? name + u"/" : Text(u"");
                               RecordStore::Setup();
                               if (!package) return;
                               Config::ADMOB_ENABLE = HasFlag(bootFlag, BootFlags::AdMob);
                               if (package->reset) package->reset();
                           });
    });
}

bool ApplicationManager::IsRootApplication() {
    return current.IsNull();
}

Text ApplicationManager::Current() {
    return current;
}

int ApplicationManager::BootArg() {
    return bootArg;
}

BootFlags ApplicationManager::BootFlag() {
    return bootFlag;
}

void ApplicationManager::ResetBootFlag() {
    bootFlag = BootFlags::Default;
}

std::unique_ptr<IContainerPlugin> ApplicationManager::GetContainerPlugin(const Text& assemblyName) {
    const Package* package = Find(assemblyName);
    auto plugin = package && package->makePlugin ? package->makePlugin() : nullptr;
    if (!plugin)
        Log::Info(Concat(u"[ApplicationManager.GetContainerPlugin] ", assemblyName,
                         u" に IContainerPlugin を実装したクラスが見つかりません。"));
    return plugin;
}

std::unique_ptr<IContainerPlugin> ApplicationManager::BeginContainerPlugin(const Text& assemblyName) {
    auto plugin = GetContainerPlugin(assemblyName);
    if (!plugin) return nullptr;
    const SecureByteArray key = GetEncryptionKey(assemblyName);
    visits.push_back(std::make_unique<Visit>(assemblyName + u"/", key ? key : plugin->GetEncryptionKey()));
    return plugin;
}

void ApplicationManager::EndAssemblyCall() {
    if (!visits.empty()) visits.pop_back();
}

IRootPlugin* ApplicationManager::GetRootPlugin() {
    return rootPlugin.get();
}

void ApplicationManager::RegisterEncryptionKey(const Text& assemblyName) {
    if (assemblyName.IsNull() || GetEncryptionKey(assemblyName)) return;
    if (const auto plugin = GetContainerPlugin(assemblyName))
        RegisterEncryptionKey(assemblyName, plugin->GetEncryptionKey());
}

void ApplicationManager::RegisterEncryptionKey(const Text& assemblyName, SecureByteArray key) {
    if (assemblyName.IsNull() || assemblyName.Trim().IsEmpty() || !key || GetEncryptionKey(assemblyName))
        return;
    encryptionKeys.push_back({assemblyName, std::move(key)});
}

SecureByteArray ApplicationManager::GetEncryptionKey(const Text& assemblyName) {
    const auto found = std::ranges::find(encryptionKeys, assemblyName, &PackageKey::name);
    return found == encryptionKeys.end() ? SecureByteArray(nullptr) : found->key;
}

Text ApplicationManager::SearchKeyAssembly(const SecureByteArray& key) {
    const auto found = std::ranges::find(encryptionKeys, key, &PackageKey::key);
    return found == encryptionKeys.end() ? Text() : found->name;
}

std::optional<std::map<Text, std::any>> ApplicationManager::GetGamePlayData(const Text& assemblyName,
                                                                            const std::vector<Text>& args) {
    return VisitPackage(assemblyName, [&](IContainerPlugin& plugin) { return plugin.GetGamePlayData(args); });
}

std::optional<Bytes> ApplicationManager::ReadSystemRecord(const Text& assemblyName) {
    return VisitPackage(assemblyName, [&](IContainerPlugin&) {
        RecordStore store = RecordStore::OpenRecordStore(0);
        ByteArrayOutputStream stream;
        const int count = store.GetNumRecords();
        StreamUtil::WriteInt(stream, count);
        for (int i = 0; i < count; ++i) {
            StreamUtil::WriteBytes(stream, ReadRecord(store, i, assemblyName));
        }
        return stream.ToByteArray();
    });
}

void ApplicationManager::WriteSystemRecord(const Text& assemblyName, ByteView data) {
    // All of it is read before the first record is replaced.
    ByteArrayInputStream stream(data);
    std::vector<Bytes> records;
    for (int left = StreamUtil::ReadInt(stream); left > 0; --left) {
        records.push_back(StreamUtil::ReadBytes(stream).value_or(Bytes()));
    }
    VisitPackage(assemblyName, [&](IContainerPlugin&) {
        const RecordStore store = RecordStore::OpenRecordStore(0);
        for (std::size_t i = 0; i < records.size(); ++i) {
            store.WriteRecord(static_cast<int>(i), records[i]);
        }
        return true;
    });
}

void ApplicationManager::InvokeRootPlugin(const std::function<void(IRootPlugin&)>& func) {
    if (!func) throw port::ArgumentException(u"func");
    RunOnUiThread([&] {
        const Visit visit(u"", nullptr);
        func(port::Checked(GetRootPlugin()));
    });
}

void ApplicationManager::ReleaseAllResource() {
    SoundPlayer::GetInstance().StopAll();
    // Each leaves its list, and may take others with it.
    while (!ResourceManager::All().empty())
        ResourceManager::All().back()->Dispose();
    ImageAtlasManager::GetInstance().Dispose();
    for (std::vector<Image*> images = Image::All(); !images.empty(); images = Image::All())
        images.back()->Dispose();
}

}  // namespace tarvex
