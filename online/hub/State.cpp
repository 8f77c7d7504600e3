#include "base/io/StreamUtil.h"
#include "online/hub/TarvexBase.h"
#include "online/platform/Tapjoy.h"

namespace tarvex {
namespace {

constexpr int kStateVersion = 1, kSystemBits = 0xFFFF;
constexpr std::size_t kMostCounters = 127;  // their number is a signed byte

void AskForTickets() {
    if (ITapjoy* wall = TarvexBase::GetTapjoy()) wall->CallBalance();
}

}  // namespace

Bytes TarvexBase::Write() {
    using namespace StreamUtil;
    if (!init_) return {};
    OutputStream stream;
    std::unique_lock lock(lock_);
    WriteByte(stream, kStateVersion);
    WriteString(stream, userId_);
    WriteString(stream, friendId_);
    WriteByte(stream, accountType_);
    WriteInt(stream, startCount_);
    WriteInt(stream, flag_ & kSystemBits);
    for (const std::vector<AccessCount>& counters : counters_) {
        const auto kept = std::span(counters).first(std::min(counters.size(), kMostCounters));
        WriteByte(stream, static_cast<int>(kept.size()));
        for (const AccessCount& counter : kept) {
            WriteString(stream, counter.name_);
            WriteLong(stream, counter.value_);
        }
    }
    WriteInt(stream, static_cast<int>(connectTaskList_.size()));
    for (const auto& task : connectTaskList_) {
        WriteString(stream, task->url_);
        WriteBoolean(stream, task->send_.has_value());
        if (task->send_) WriteBytes(stream, *task->send_);
        WriteLong(stream, task->time_);
        for (const int number : {task->count_, task->dayMax_, task->countMax_})
            WriteByte(stream, std::clamp(number, INT8_MIN, INT8_MAX));
    }
    lock.unlock();
    OnWrite(stream);
    return std::move(stream).ToByteArray();
}

void TarvexBase::Load(const std::optional<Bytes>& data) {
    using namespace StreamUtil;
    if (!data || data->empty()) return;
    InputStream stream{ByteView(*data)};
    std::unique_lock lock(lock_);
    ReadByte(stream);
    userId_ = ReadString(stream);
    friendId_ = ReadString(stream);
    accountType_ = std::clamp<int>(ReadByte(stream), Undecided, Production);
    startCount_ = ReadInt(stream);
    flag_ = ReadInt(stream);
    for (std::vector<AccessCount>& counters : counters_)
        ReadCounters(stream, counters);
    connectTaskList_.clear();
    for (int left = ReadInt(stream); left > 0; left--) {
        const auto task = std::make_shared<ConnectTask>();
        task->url_ = ReadString(stream);
        if (ReadBoolean(stream)) task->send_ = ReadBytes(stream);
        task->time_ = ReadLong(stream);
        for (int* number : {&task->count_, &task->dayMax_, &task->countMax_})
            *number = ReadByte(stream);
        connectTaskList_.push_back(task);
    }
    lock.unlock();
    OnLoad(stream);
}

void TarvexBase::ReadCounters(InputStream& stream, std::vector<AccessCount>& counters) {
    counters.clear();
    for (int left = StreamUtil::ReadByte(stream); left > 0; left--)
        counters.push_back({StreamUtil::ReadString(stream), StreamUtil::ReadLong(stream)});
}

void TarvexBase::NewGame(int take) {
    AskForTickets();
    Off(~kSystemBits);
    OnNewGame(take);
    SetGameState(true);
}

void TarvexBase::LoadGame(const std::optional<Bytes>& data) {
    AskForTickets();
    if (data && !data->empty()) {
        InputStream stream{ByteView(*data)};
        flag_ = StreamUtil::ReadInt(stream) | (flag_ & kSystemBits);
        OnLoadGame(stream);
    }
    SetGameState(true);
}

Bytes TarvexBase::WriteGame() {
    OutputStream stream;
    StreamUtil::WriteInt(stream, flag_ & ~kSystemBits);
    OnWriteGame(stream);
    return std::move(stream).ToByteArray();
}

}  // namespace tarvex
