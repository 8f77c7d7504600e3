/*
 * Turns the hub's lasting state and the state of a single game into bytes and back. Write pairs
 * with Load, and WriteGame with LoadGame; each pair must keep the same order of fields. Both share
 * flag_, whose low 16 bits are the system's and the rest the game's. Load replaces all of flag_,
 * so it has to run before LoadGame.
 */
#include "base/io/StreamUtil.h"
#include "online/hub/TarvexBase.h"
#include "online/platform/Tapjoy.h"

namespace tarvex {
namespace {

constexpr int kStateVersion = 1, kSystemBits = 0xFFFF;

void AskForTickets() {
    if (ITapjoy* wall = TarvexBase::GetTapjoy()) wall->CallBalance();
}

}  // namespace

Bytes TarvexBase::Write() {
    using namespace StreamUtil;
    // Before initialization there is nothing worth keeping, and Load ignores empty data.
    if (!init_) return {};
    OutputStream stream;
    std::unique_lock lock(lock_);
    WriteByte(stream, kStateVersion);
    WriteString(stream, userId_);
    WriteString(stream, friendId_);
    WriteByte(stream, accountType_);
    WriteInt(stream, startCount_);
    WriteInt(stream, flag_ & kSystemBits);
    lock.unlock();
    counters_.Write(stream);
    connectTaskList_.Write(stream);
    OnWrite(stream);
    return std::move(stream).ToByteArray();
}

void TarvexBase::Load(const std::optional<Bytes>& data) {
    using namespace StreamUtil;
    if (!data || data->empty()) return;
    InputStream stream{ByteView(*data)};
    std::unique_lock lock(lock_);
    // The version isn't used, but must be read so that the fields behind it line up.
    ReadByte(stream);
    userId_ = ReadString(stream);
    friendId_ = ReadString(stream);
    // A stored byte outside the known account types is brought to the nearest one.
    accountType_ = std::clamp<int>(ReadByte(stream), Undecided, Production);
    startCount_ = ReadInt(stream);
    flag_ = ReadInt(stream);
    lock.unlock();
    counters_.Read(stream);
    connectTaskList_.Read(stream);
    OnLoad(stream);
}

void TarvexBase::NewGame(int take) {
    AskForTickets();
    // Comes before OnNewGame, so that bits which the game sets there survive.
    Off(~kSystemBits);
    OnNewGame(take);
    SetGameState(true);
}

void TarvexBase::LoadGame(const std::optional<Bytes>& data) {
    AskForTickets();
    if (data && !data->empty()) {
        InputStream stream{ByteView(*data)};
        // With 0x20005 in flag_ and 0x30000 saved, the result is 0x30005: the game's bits come
        // from the data, the system's stay.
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
