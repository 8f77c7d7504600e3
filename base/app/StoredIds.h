#pragma once

#include "base/app/CommonControl.h"
#include "base/app/IApplication.h"
#include "base/io/StreamUtil.h"

/// References to objects that are saved elsewhere, as the numbers that the application's control gives them.
/// Nothing in this game uses it.
namespace tarvex::StreamUtil {

template <class T>
void WriteId(OutputStream& stream, const Ref<T>& data) {
    WriteInt(stream, data ? Checked(IApplication::GetCurrentApp()).GetCommonControl().ToId(data) : -1);
}

template <class T>
Ref<T> ReadId(InputStream& stream) {
    const int id = ReadInt(stream);
    return id == -1 ? nullptr : Checked(IApplication::GetCurrentApp()).GetCommonControl().FromId<T>(id);
}

}  // namespace tarvex::StreamUtil
