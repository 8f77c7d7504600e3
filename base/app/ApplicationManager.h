#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "base/types/XString.h"

#include <any>
#include <functional>
#include <map>
#include <optional>
#include <vector>

namespace tarvex {

class IApplication;

enum class BootFlags : int { None = 0, Default = 1, AdMob = 4, BackToRoot = 32 };
constexpr BootFlags operator|(BootFlags a, BootFlags b) noexcept {
    return static_cast<BootFlags>(static_cast<int>(a) | static_cast<int>(b));
}
constexpr bool HasFlag(BootFlags source, BootFlags flag) noexcept {
    return (static_cast<int>(source) & static_cast<int>(flag)) == static_cast<int>(flag);
}

/// What another game asks of a package without starting it.
class IContainerPlugin {
  public:
    virtual ~IContainerPlugin() = default;
    virtual std::map<Text, std::any> GetGamePlayData(const std::vector<Text>& args) = 0;
    /// For its saved records; null for the usual one.
    virtual SecureByteArray GetEncryptionKey() = 0;
};

/// What packages ask of the game that started them.
class IRootPlugin {
  public:
    virtual ~IRootPlugin() = default;
    virtual int GetCoin() = 0;
    virtual bool CheckCoin(int num) = 0;
    virtual bool UseCoin(int num) = 0;
};

/// Several games in one program: the root application starts the others, each with its own folder of files
/// and its own key. All of them are registered at start-up. UI thread.
/// Nothing in this game uses it.
namespace ApplicationManager {

struct Package {
    Text name;  // also its folder: letters, digits, ".", "_" and "-"
    std::function<std::unique_ptr<IApplication>()> make;
    std::function<std::unique_ptr<IContainerPlugin>()> makePlugin;
    /// Puts its class-wide state back to that of a new run.
    std::function<void()> reset;
};
/// Throws ArgumentException for a bad or a taken name.
void Register(Package package);
void RegisterRootPlugin(std::unique_ptr<IRootPlugin> plugin);

/// Starts a package, or with an empty name returns to the root application, which starts anew. Before any
/// package was started, nothing happens then.
void Boot(const Text& assemblyName, int arg = 0, BootFlags bootFlags = BootFlags::Default);
bool IsRootApplication();
/// Null while the root application runs.
Text Current();
int BootArg();
BootFlags BootFlag();
void ResetBootFlag();

/// Keys of saved records by package: that of its plug-in, or one of a package that isn't part of this
/// program. The first key for a name stays.
void RegisterEncryptionKey(const Text& assemblyName);
void RegisterEncryptionKey(const Text& assemblyName, SecureByteArray key);
/// Null for an unknown package.
SecureByteArray GetEncryptionKey(const Text& assemblyName);
/// The first package with that key, or null.
Text SearchKeyAssembly(const SecureByteArray& key);

/// A new one; null when there is no such package.
std::unique_ptr<IContainerPlugin> GetContainerPlugin(const Text& assemblyName);
/// The same, among the package's files and with its key until EndAssemblyCall.
std::unique_ptr<IContainerPlugin> BeginContainerPlugin(const Text& assemblyName);
/// After each call that gave a plug-in.
void EndAssemblyCall();
/// That of the root application, or null.
IRootPlugin* GetRootPlugin();

/// None when there is no such package.
std::optional<std::map<Text, std::any>> GetGamePlayData(const Text& assemblyName,
                                                        const std::vector<Text>& args);
/// All of a package's record store 0: the count, then each record with its length. Records that were written
/// under another package's key are read, too.
std::optional<Bytes> ReadSystemRecord(const Text& assemblyName);
void WriteSystemRecord(const Text& assemblyName, ByteView data);
/// With the root application's files and key.
void InvokeRootPlugin(const std::function<void(IRootPlugin&)>& func);
template <std::invocable<IRootPlugin&> Func, class Result = std::invoke_result_t<Func, IRootPlugin&>>
requires(!std::is_void_v<Result>) Result InvokeRootPlugin(Func func) {
    std::optional<Result> result;
    InvokeRootPlugin([&](IRootPlugin& plugin) { result.emplace(func(plugin)); });
    return std::move(*result);
}

/// Stops all sounds, and disposes of every package of resources and every image.
void ReleaseAllResource();

}  // namespace ApplicationManager

/// The client of the desktop store, which isn't there.
/// Nothing in this game uses it.
struct SteamManager {
    static constexpr bool Initialized = false;
};

}  // namespace tarvex
