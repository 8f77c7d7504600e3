#pragma once

#include "base/port/Core.h"
#include "base/types/Color.h"
#include "base/types/Rect.h"

#include <cstdint>
#include <functional>
#include <vector>

namespace tarvex {

/// Settings that the game's authors give in the text resource "SerializedObjects/" + class name, a line
/// `field = value` each. A derived class lists its fields in the constructor; their values are handed on when
/// the application is created, or those added so when it starts.
class InterfaceBase {
  public:
    InterfaceBase(const InterfaceBase&) = delete;
    InterfaceBase& operator=(const InterfaceBase&) = delete;
    virtual ~InterfaceBase() = default;

    /// Reads the settings and hands on what belongs to the creation. Only the first call does.
    void OnCreate();
    void OnStart() { InitField(false); }

    /// What the application creates and starts, in this order. Filled before it is created.
    static std::vector<InterfaceBase*>& GetAll();

  protected:
    explicit InterfaceBase(Text className) : className_(std::move(className)) {}

    virtual void Init() { InitField(true); }

    /// T is int, int64, float, double, bool, Text, RectF or ColorF, or an enumeration.
    template <class T>
    void Add(Text name, T& field, std::function<void(const T&)> set, bool onCreate = true) {
        fields_.push_back({std::move(name), onCreate, [&field](const Text& value) { Parse(value, field); },
                           [&field, set = std::move(set)] { set(field); }});
    }

  private:
    struct Field {
        Text name;
        bool onCreate;
        std::function<void(const Text& value)> read;
        std::function<void()> push;
    };
    void InitField(bool onCreate);
    void ReadSettings(const Text& lines);

    // Each throws FormatException for what is no such value.
    static void Parse(const Text& value, int& field);
    static void Parse(const Text& value, std::int64_t& field);
    static void Parse(const Text& value, float& field);
    static void Parse(const Text& value, double& field);
    static void Parse(const Text& value, bool& field);
    static void Parse(const Text& value, Text& field);
    static void Parse(const Text& value, RectF& field);
    static void Parse(const Text& value, ColorF& field);
    template <class Enum>
    requires std::is_enum_v<Enum>
    static void Parse(const Text& value, Enum& field) {
        int number = 0;
        Parse(value, number);
        field = static_cast<Enum>(number);
    }

    Text className_;
    bool initialized_ = false;
    std::vector<Field> fields_;
};

}  // namespace tarvex
