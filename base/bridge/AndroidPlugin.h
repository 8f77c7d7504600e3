#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"

#include <cstdint>
#include <initializer_list>
#include <string_view>
#include <variant>
#include <vector>

namespace tarvex {

class PlatformObject;

/// All that crosses the bridge to Android. Lists of texts come back as one text, see native::StringUtil.
using PlatformValue = std::variant<std::monostate, bool, std::int32_t, std::int64_t, float, Text, Bytes,
                                   std::vector<Text>, std::vector<std::int64_t>, Ref<PlatformObject>>;
using PlatformValues = std::initializer_list<PlatformValue>;

/// An object on the other side, released there when nobody here holds it any more.
class PlatformObject {
  public:
    PlatformObject() = default;
    PlatformObject(const PlatformObject&) = delete;
    PlatformObject& operator=(const PlatformObject&) = delete;
    virtual ~PlatformObject() = default;

    virtual PlatformValue Call(std::u16string_view method, PlatformValues arguments) = 0;
    virtual PlatformValue Get(std::u16string_view field) = 0;
};

/// Android's classes and the game's own plug-in there, by name. On the UI thread only, so call them through
/// PluginBase.
class AndroidPlugin {
  public:
    AndroidPlugin() = default;
    AndroidPlugin(const AndroidPlugin&) = delete;
    AndroidPlugin& operator=(const AndroidPlugin&) = delete;
    virtual ~AndroidPlugin() = default;

    /// Null unless the program runs on Android.
    static AndroidPlugin* GetInstance() noexcept { return instance_; }
    /// Before the application starts. The owner takes it away before it goes.
    static void SetInstance(AndroidPlugin* plugin) noexcept { instance_ = plugin; }

    virtual PlatformValue CallStatic(std::u16string_view type, std::u16string_view method,
                                     PlatformValues arguments) = 0;
    virtual PlatformValue GetStatic(std::u16string_view type, std::u16string_view field) = 0;
    virtual Ref<PlatformObject> New(std::u16string_view type, PlatformValues arguments) = 0;
    /// The activity that shows the game.
    virtual Ref<PlatformObject> CurrentActivity() = 0;

  private:
    static inline AndroidPlugin* instance_ = nullptr;
};

}  // namespace tarvex
