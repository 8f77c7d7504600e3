#pragma once

#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"

#include <tuple>

namespace tarvex {

/// The stored form of a value type: its fields one after the other, as std::tie gives them.
template <class... T>
void WriteFields(OutputStream& stream, const std::tuple<const T&...>& fields) {
    std::apply([&](const T&... field) { (stream.WriteNumber(field), ...); }, fields);
}
template <class... T>
void ReadFields(InputStream& stream, const std::tuple<T&...>& fields) {
    std::apply([&](T&... field) { ((field = stream.ReadNumber<T>()), ...); }, fields);
}

}  // namespace tarvex
