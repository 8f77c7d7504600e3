#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"

#include <functional>
#include <optional>
#include <vector>

namespace tarvex {

class CommonControl;
class ResourceManager;

/// What the application knows of its start and its device, and the permissions it asks the player for. UI
/// thread.
class LaunchFacts {
  public:
    enum class Permissions { WRITE_EXTERNAL_STORAGE };
    /// Told the answer. True after a refusal: the player is shown how to allow it.
    using OnRequestPermissionResult = std::function<bool(bool granted)>;

    LaunchFacts(const LaunchFacts&) = delete;
    LaunchFacts& operator=(const LaunchFacts&) = delete;

    /// With `reboot` the player is asked to start again once it is granted. The message, which may be null,
    /// tells why.
    void RequestPermission(Permissions permission, const Text& message, bool reboot,
                           OnRequestPermissionResult method);
    void RequestPermission(const Text& permissionName, const Text& message, bool reboot,
                           OnRequestPermissionResult method);
    /// The platform reports the player's answer.
    void OnPermit(const Text& permissionName);
    void OnNotPermit(const Text& permissionName);
    static Text GetPermissionName(Permissions p);
    static void ShowPermissionError(const Text& message);
    const Text& GetLastPermitPermissionName() const noexcept { return lastPermitPermissionName_; }
    const Text& GetLastNotPermitPermissionName() const noexcept { return lastNotPermitPermissionName_; }

    const std::vector<Text>& GetLaunchArguments();
    /// At blanks outside double quotes.
    static std::vector<Text> SplitArguments(const Text& line);
    static Text GetProperty(const Text& key);
    static Text GetPackageName();
    /// The folder of the player's files.
    const Text& GetDataPath() const noexcept { return dataPath_; }
    static Text GetSourceURL();
    static Bytes LoadBytes(const Text& path);
    /// A folder with all it holds. An existing file in the target is an error.
    static void CopyDirectory(const Text& src, const Text& dst);
    /// The library's own pictures and sounds; null when they are missing.
    static ResourceManager* GetResource();
    const Text& GetAdvertisingId() const noexcept { return advertisingId_; }
    /// A full-screen advert may be shown.
    static void SetReadyAd(bool ready) noexcept { readyAd_ = ready; }
    static bool GetReadyAd() noexcept { return readyAd_; }
    bool HasBattery() const;
    int GetBattery() const;
    bool IsBatteryCharging() const;

    // Developers' switches, from the stored settings; without Config::ENGINE_EDITOR they are fixed
    static bool IsPaintModeEnable();
    static bool IsMetaKeyEnable();
    static bool IsTimeSkipEnable();

  protected:
    LaunchFacts() = default;
    ~LaunchFacts() = default;

    Text dataPath_;
    Text advertisingId_ = u"";

  private:
    struct RequestPermissionRecord {
        Text name_;
        bool reboot_;
        OnRequestPermissionResult method_;
    };
    std::optional<RequestPermissionRecord> TakeRequest(const Text& permissionName);

    std::vector<RequestPermissionRecord> requestPermissionTable_;  // wait for the player, oldest first
    Text lastPermitPermissionName_ = u"", lastNotPermitPermissionName_ = u"";
    std::optional<std::vector<Text>> launchArguments_;

    static inline bool readyAd_ = true;
};

}  // namespace tarvex
