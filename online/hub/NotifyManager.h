#pragma once

#include "base/port/Core.h"

#include <atomic>
#include <span>
#include <vector>

namespace tarvex {

/// The device's notifications: those that the game schedules while it is left, those pushed to other players,
/// and the values of those by which it was opened. A custom field holds options such as "@level 2".
class NotifyManager {
  public:
    enum class FilterLevel { None, Important, Middle, All };
    static constexpr std::string_view NOTIFY_DATA_PREFS = "_notification_data";

    NotifyManager();
    NotifyManager(const NotifyManager&) = delete;
    NotifyManager& operator=(const NotifyManager&) = delete;
    virtual ~NotifyManager();

    /// May be null.
    static NotifyManager* GetInstance() noexcept { return instance_; }

    // After so many milliseconds; a Text may have several lines.
    static void SendString(int id, std::int64_t delay, const Text& text, const Text& customField);
    static void SendString(std::int64_t delay, const Text& text, const Text& customField) {
        SendString(0, delay, text, customField);
    }
    static void SendText(int id, std::int64_t delay, const Text& text, const Text& customField);
    static void SendText(std::int64_t delay, const Text& text, const Text& customField) {
        SendText(0, delay, text, customField);
    }

    // Through the server, on a worker
    static void SendPushString(int id, const Text& friendId, const Text& text, const Text& customField);
    static void SendPushString(const Text& friendId, const Text& text, const Text& customField) {
        SendPushString(kPushId, friendId, text, customField);
    }
    static void SendPushText(int id, const Text& friendId, const Text& text, const Text& customField);
    static void SendPushText(const Text& friendId, const Text& text, const Text& customField) {
        SendPushText(kPushId, friendId, text, customField);
    }
    void SetPushEnable(bool enable) noexcept { pushEnable_ = enable; }
    bool IsPushEnable() const noexcept { return pushEnable_; }
    /// Tells the server where to push, in the background.
    static void RegistFcmToken();

    /// The player leaves, and comes back.
    void DoNotify();
    void DoCancel();

    /// Once a frame.
    void UpdateValues();
    int GetValuesNum() const noexcept { return static_cast<int>(values_.size()); }
    /// Null outside the list.
    Text GetValue(int index) const { return index >= 0 && index < GetValuesNum() ? values_[index] : Text(); }
    void RemoveValues(std::span<const int> indices);
    void ClearValues();
    void SaveValues() const;

    FilterLevel GetFilterLevel() const noexcept { return filterLevel_; }
    void SetFilterLevel(FilterLevel level);

  protected:
    /// Here a game schedules its notifications.
    virtual void OnNotify() {}
    virtual void OnReceiveValue() {}

  private:
    static constexpr int kPushId = 100;

    static inline NotifyManager* instance_ = nullptr;
    std::vector<Text> values_;  // the oldest first
    std::atomic<bool> pushEnable_ = false;
    FilterLevel filterLevel_;
};

}  // namespace tarvex
