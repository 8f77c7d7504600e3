#pragma once

#include "base/bridge/AndroidPlugin.h"
#include "base/bridge/TextLists.h"
#include "base/port/UiThread.h"

#include <optional>

/// Calls to Android from any thread: they run on the UI thread, and the caller waits. Without Android nothing
/// is called and the answer is `elsewhere`.
namespace tarvex::PluginBase {

/// Throws InvalidCastException when it holds another type. Null is fine for what can be absent.
template <class T>
T To(PlatformValue value) {
    if constexpr (std::same_as<T, PlatformValue>) {
        return value;
    } else if constexpr (std::same_as<T, std::optional<Bytes>>) {
        return std::holds_alternative<std::monostate>(value) ? T() : To<Bytes>(std::move(value));
    } else {
        if (T* held = std::get_if<T>(&value)) return std::move(*held);
        if constexpr (std::same_as<T, std::vector<Text>>) {
            return native::StringUtil::GetStrArray(To<Text>(std::move(value)));
        } else {
            const bool nullable = std::is_constructible_v<T, std::nullptr_t> && !std::is_arithmetic_v<T>;
            if (nullable && std::holds_alternative<std::monostate>(value)) return T();
            throw port::InvalidCastException(Concat(u"answer of type ", value.index()));
        }
    }
}

template <class T = PlatformValue>
T CallStatic(std::u16string_view type, std::u16string_view method, PlatformValues arguments = {},
             T elsewhere = {}) {
    AndroidPlugin* android = AndroidPlugin::GetInstance();
    if (!android) return elsewhere;
    return To<T>(RunOnUiThread([&] { return android->CallStatic(type, method, arguments); }));
}

template <class T>
T GetStatic(std::u16string_view type, std::u16string_view field, T elsewhere = {}) {
    AndroidPlugin* android = AndroidPlugin::GetInstance();
    if (!android) return elsewhere;
    return To<T>(RunOnUiThread([&] { return android->GetStatic(type, field); }));
}

/// A null object is never called.
template <class T = PlatformValue>
T Call(const Ref<PlatformObject>& object, std::u16string_view method, PlatformValues arguments = {},
       T elsewhere = {}) {
    if (!object) return elsewhere;
    return To<T>(RunOnUiThread([&] { return object->Call(method, arguments); }));
}

template <class T>
T Get(const Ref<PlatformObject>& object, std::u16string_view field) {
    return To<T>(RunOnUiThread([&] { return object->Get(field); }));
}

}  // namespace tarvex::PluginBase

/// Nothing in this game uses it.
namespace tarvex::AsyncThread {

/// For work that takes Android long: it returns a worker, which is asked once a frame whether it still runs.
/// Its result, null without one. Not from the UI thread, which would stand still.
Text CallStatic(std::u16string_view type, std::u16string_view method, PlatformValues arguments);

}  // namespace tarvex::AsyncThread
