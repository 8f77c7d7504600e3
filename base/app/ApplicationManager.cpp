#include "base/app/ApplicationManager.h"

#include "base/app/IApplication.h"
#include "base/io/Encrypter.h"
#include "base/io/RecordStore.h"
#include "base/io/StreamUtil.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/port/UiThread.h"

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

const ApplicationManager::Package* Find(const Text& name) {
    const auto found = std::ranges::find(packages, name, &ApplicationManager::Package::name);
    return found == packages.end() ? nullptr : &*found;
}

/// A package's folder of files and its key, until the scope ends. They may nest.
class Visit {
  public:
    /// A null key leaves the present one.
    Visit(const Text& folder, std::optional<Bytes> key)
        : folder_(Config::ROOT_FOLDER), keyed_(key.has_value()) {
        if (key) Encrypter::PushEncryptionKey(std::move(*key));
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

/// Calls the package's plug-in among its own files. None when there is no such package.
template <class Call>
auto VisitPackage(const Text& name, Call call)
    -> std::optional<decltype(call(std::declval<IContainerPlugin&>()))> {
    return RunOnUiThread([&]() -> std::optional<decltype(call(std::declval<IContainerPlugin&>()))> {
        const ApplicationManager::Package* package = Find(name);
        const auto plugin = package && package->makePlugin ? package->makePlugin() : nullptr;
        if (!plugin) {
            Log::Info(Concat(name, u" に IContainerPlugin を実装したクラスが見つかりません。"));
            return std::nullopt;
        }
        const Visit visit(name + u"/", plugin->GetEncryptionKey());
        return call(*plugin);
    });
}

/// With any package's key: a save may have been written under another one.
Bytes ReadRecord(const RecordStore& store, int id) {
    try {
        return store.ReadRecord(id);
    } catch (const port::Exception&) {
        for (const ApplicationManager::Package& package : packages) {
            const auto plugin = package.makePlugin ? package.makePlugin() : nullptr;
            const auto key = plugin ? plugin->GetEncryptionKey() : std::nullopt;
            if (!key) continue;
            Encrypter::PushEncryptionKey(*key);
            const Finally pop([] { Encrypter::PopEncryptionKey(); });
            try {
                Bytes data = store.ReadRecord(id);
                Log::Info(Concat(u"「", package.name, u"」の暗号化キーが適用されていました。"));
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
        if (toRoot && IsRootApplication()) return;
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

std::optional<std::map<Text, std::any>> ApplicationManager::GetGamePlayData(const Text& assemblyName,
                                                                            const std::vector<Text>& args) {
    return VisitPackage(assemblyName, [&](IContainerPlugin& plugin) { return plugin.GetGamePlayData(args); });
}

std::optional<Bytes> ApplicationManager::ReadSystemRecord(const Text& assemblyName) {
    return VisitPackage(assemblyName, [](IContainerPlugin&) {
        const RecordStore store = RecordStore::OpenRecordStore(0);
        ByteArrayOutputStream stream;
        const int count = store.GetNumRecords();
        StreamUtil::WriteInt(stream, count);
        for (int i = 0; i < count; ++i) {
            StreamUtil::Write(stream, ReadRecord(store, i));
        }
        return stream.ToByteArray();
    });
}

void ApplicationManager::WriteSystemRecord(const Text& assemblyName, ByteView data) {
    // All of it is read before the first record is replaced.
    ByteArrayInputStream stream(data);
    std::vector<Bytes> records;
    for (int left = StreamUtil::ReadInt(stream); left > 0; --left) {
        records.push_back(StreamUtil::Read(stream));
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
    RunOnUiThread([&] {
        const Visit visit(u"", std::nullopt);
        func(port::Checked(rootPlugin.get()));
    });
}

}  // namespace tarvex
