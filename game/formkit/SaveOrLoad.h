#pragma once

#include "base/io/StreamUtil.h"
#include "base/port/Vector.h"
#include "base/types/Vector3D.h"
#include "game/formkit/Kit.h"

#include <type_traits>
#include <vector>

namespace MyFormEditor {

/// A stream that is either read or written.
class Stream {
  public:
    Stream(port::InputStream& input) : in(&input) {}
    Stream(port::OutputStream& output) : out(&output) {}

    port::InputStream* in = nullptr;
    port::OutputStream* out = nullptr;
};

/// Writes variables or reads them back, as the stream says, so that one routine of a widget serves both ways.
/// Nothing in this game uses it.
class SaveOrLoad {
  public:
    /// Numbers, booleans, texts, vectors in space, enumerations, and lists of these to any depth. Of a list
    /// of objects only the count is stored; their own routines follow.
    template <class... T>
    static void Set(Stream stream, T&... variables) {
        (SetOne(stream, variables), ...);
    }
    /// One that is longer than what is read keeps its length and the rest.
    template <class T>
    static void SetArray(Stream stream, std::vector<T>& array) {
        const std::size_t count = Count(stream, array.size(), true);
        if (array.size() < count) array = std::vector<T>(count);
        SetElements(stream, array, count);
    }
    /// The value that was written or read.
    template <class T>
    static T Pass(Stream stream, T value) {
        SetOne(stream, value);
        return value;
    }
    /// Stores the object's ClassName(); reading makes a new one of that class. Only registered classes can be
    /// made.
    template <class Base>
    static void SetWithClassName(Stream stream, Ref<Base>& object, const port::ClassRegistry<Base>& classes) {
        const Text name = Pass<Text>(stream, object ? object->ClassName() : Text(u""));
        if (stream.in) object = name.IsEmpty() ? nullptr : classes.Create(name);
    }
    template <class Base>
    static void SetWithClassName(Stream stream, std::vector<Ref<Base>>& list,
                                 const port::ClassRegistry<Base>& classes) {
        const std::size_t count = Count(stream, list.size(), true);
        if (stream.in) list.assign(count, nullptr);
        for (Ref<Base>& object : list)
            SetWithClassName(stream, object, classes);
    }

  private:
    /// Throws for a count that is negative or that the rest of the stream can't hold.
    static std::size_t Count(Stream stream, std::size_t size, bool elementsFollow);

    template <class T>
    static constexpr bool kIsObject = std::is_class_v<T> && !std::is_same_v<T, Text> &&
                                      !std::is_same_v<T, tarvex::Vector3D> && !requires(T list) {
        list.push_back(list.front());
    };

    template <class T>
    static void SetOne(Stream stream, T& variable) {
        if constexpr (std::is_enum_v<T>) {
            variable = static_cast<T>(Pass(stream, static_cast<int>(variable)));
        } else if (stream.in) {
            variable = tarvex::StreamUtil::ReadObject<T>(*stream.in);
        } else {
            tarvex::StreamUtil::WriteObject(*stream.out, variable);
        }
    }
    static void SetOne(Stream stream, tarvex::Vector3D& variable) {
        Set(stream, variable.x, variable.y, variable.z);
    }
    template <class T>
    static void SetOne(Stream stream, std::vector<T>& list) {
        const std::size_t count = Count(stream, list.size(), !kIsObject<T>);
        if (stream.in) list = std::vector<T>(count);
        if constexpr (!kIsObject<T>) SetElements(stream, list, count);
    }
    template <class T>
    static void SetOne(Stream stream, port::Vector<T>& list) {
        SetOne(stream, list.List());
    }
    template <class T>
    static void SetElements(Stream stream, std::vector<T>& list, std::size_t count) {
        for (std::size_t i = 0; i < count; ++i)
            list[i] = Pass<T>(stream, std::move(list[i]));
    }
};

}  // namespace MyFormEditor
