/*
 * Takes the place of the Android side of the plugin layer, so that tests can check which platform
 * calls are made. Constructing one registers it as the AndroidPlugin instance; static calls,
 * constructions and calls on its objects then pass through Note, which logs a line and looks up
 * the reply in the answers. Field reads go straight to Answer and leave no line in the log. Tests
 * set the answers before the call concerned and fetch the log with TakeCalls.
 */
#pragma once

#include "base/bridge/TarvexPlugin.h"

#include <map>
#include <string>
#include <vector>

namespace tarvex {

/// Notes every call as "Class.method(arguments)" and gives the answers it was told.
class FakeAndroid final : public AndroidPlugin {
  public:
    FakeAndroid() { SetInstance(this); }
    ~FakeAndroid() override {
        // Unregistered first, so that Init runs without this fake and adds nothing to its log.
        SetInstance(nullptr);
        TarvexPlugin::Init(0, false);
    }

    // The package is cut from the class name: a call to x.y.Foo is logged as "Foo.method(...)".
    PlatformValue CallStatic(std::u16string_view type, std::u16string_view method,
                             PlatformValues arguments) override {
        return Note(ShortName(type), method, arguments);
    }
    PlatformValue GetStatic(std::u16string_view /*type*/, std::u16string_view field) override {
        return Answer(Utf8(field));
    }
    Ref<PlatformObject> New(std::u16string_view type, PlatformValues arguments) override {
        // Logged as "Class.new(...)". The reply is ignored, so an answer stored under "new" has no
        // effect and an object is made regardless.
        Note(ShortName(type), u"new", arguments);
        return MakeObject(ShortName(type));
    }
    // Gives a new object at each call, without logging it. What is called on it appears as
    // "activity.method(...)".
    Ref<PlatformObject> CurrentActivity() override { return MakeObject("activity"); }

    // The object keeps a plain reference to this fake and must not be used after it is gone.
    Ref<PlatformObject> MakeObject(const std::string& name) { return Make<Object>(*this, name); }
    // Empties the log as it returns it, so the next check sees only later calls.
    std::vector<std::string> TakeCalls() { return std::exchange(calls_, {}); }

    /// By method or field; null where there is none.
    std::map<std::string, PlatformValue> answers{
        {"SDK_INT", 25},
        {"RELEASE", u"7.1"},
        {"MODEL", u"CPH1851"},
        {"getPackageName", u"a.b"},
        {"isTablet", true},
        {"getSystemBarHeight", 48},
        {"getStatusBarPosition", 1},
        {"getStatusBarHeight", 24},
        {"getAppWidth", 240},
        {"getAppHeight", 200},
        {"getScaleRatio", 150.0f},
    };

  private:
    struct Object final : PlatformObject {
        Object(FakeAndroid& android, std::string name) : android(android), name(std::move(name)) {}
        PlatformValue Call(std::u16string_view method, PlatformValues arguments) override {
            return android.Note(name, method, arguments);
        }
        PlatformValue Get(std::u16string_view field) override { return android.Answer(Utf8(field)); }

        FakeAndroid& android;
        std::string name;
    };

    static std::string Utf8(std::u16string_view text) { return Text(text).ToUtf8(); }
    static std::string ShortName(std::u16string_view type) {
        // Without a dot, find_last_of gives npos, and npos + 1 wraps to 0, which keeps the whole
        // name.
        return Utf8(type.substr(type.find_last_of(u'.') + 1));
    }

    static std::string Show(const PlatformValue& value) {
        return std::visit(
            [](const auto& held) -> std::string {
                using T = std::decay_t<decltype(held)>;
                if constexpr (std::same_as<T, std::monostate>) {
                    return "null";
                } else if constexpr (std::same_as<T, Text>) {
                    return held ? held.ToUtf8() : "null";
                } else if constexpr (std::same_as<T, Ref<PlatformObject>>) {
                    // The cast is unchecked: objects passed as arguments must have been made by a
                    // FakeAndroid.
                    return held ? "<" + static_cast<Object&>(*held).name + ">" : "null";
                } else if constexpr (std::is_arithmetic_v<T>) {
                    return ToText(held).ToUtf8();
                } else {
                    std::string list = "[";
                    for (const auto& each : held) {
                        // Items are parted by spaces, unlike the commas between arguments, so a
                        // list of 1 and 2 reads "[1 2]".
                        list += (list.size() > 1 ? " " : "") + ToText(each).ToUtf8();
                    }
                    return list + "]";
                }
            },
            value);
    }

    PlatformValue Answer(const std::string& name) const {
        const auto found = answers.find(name);
        return found == answers.end() ? PlatformValue() : found->second;
    }
    PlatformValue Note(const std::string& on, std::u16string_view method, PlatformValues arguments) {
        std::string call = on + "." + Utf8(method) + "(";
        for (const PlatformValue& argument : arguments) {
            // The first argument is known by its address, as begin() points at it; the others get
            // a comma before them.
            call += (&argument == arguments.begin() ? "" : ", ") + Show(argument);
        }
        calls_.push_back(call + ")");
        // Looked up by method alone, so methods of the same name on different classes share one
        // answer.
        return Answer(Utf8(method));
    }

    std::vector<std::string> calls_;
};

}  // namespace tarvex
