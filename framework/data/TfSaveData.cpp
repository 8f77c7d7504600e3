/*
 * Adds to a saved game its time zone, the time offset, a second copy of the system blocks and the
 * waiting scripts. Reading has to take them in the order of writing, as nothing here marks them.
 */
#include "framework/data/TfSaveData.h"

#include "base/io/StreamUtil.h"
#include "base/port/time/TimeUtil.h"
#include "framework/data/ScriptEngine.h"
#include "framework/data/TfSaveManager.h"
#include "host/Device.h"

namespace tarvex::framework {

TfSaveData::TfSaveData(const Property& values)
    : SaveDataBase(values, SYSBIN_END), timezone_(JTimeZone::GetDefault().GetID()) {}

TfSaveData* TfSaveData::Current() noexcept {
    const TfSaveManager* saves = TfSaveManager::GetInstance();
    return saves ? saves->Save().Get() : nullptr;
}

void TfSaveData::SetTimeZone(const Text& id) {
    timezone_ = id;
    // An id that the device doesn't know stays in timezone_ and so in the next save, while the
    // calendar falls back to the device's zone.
    TimeUtil::SetTimeZone(host::device::IsKnownZone(id.ToUtf8()) ? JTimeZone::GetTimeZone(id)
                                                                 : JTimeZone::GetDefault());
}

void TfSaveData::OnInnerSerialize(OutputStream& stream) const {
    StreamUtil::WriteInt(stream, 0);
    StreamUtil::WriteInt(stream, 0);
    StreamUtil::WriteString(stream, TimeZone());
    StreamUtil::WriteLong(stream, TimeUtil::TimeOffset);
    WriteSysBins(stream);  // once more: part of the format
    ScriptEngine::GetInstance().Serialize(stream);
}

void TfSaveData::OnInnerDeserialize(InputStream& stream) {
    // Read just to get past them.
    StreamUtil::ReadInt(stream);
    StreamUtil::ReadInt(stream);
    SetTimeZone(StreamUtil::ReadString(stream));
    TimeUtil::TimeOffset = StreamUtil::ReadLong(stream);
    ReadSysBins(stream);
    ScriptEngine::GetInstance().Deserialize(stream);
}

}  // namespace tarvex::framework
