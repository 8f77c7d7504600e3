/*
 * Keeps the list of bonus texts in the record of each game, written and read as one array, and
 * passes pushed gifts on to the queue of TfTarvexService.
 */
#include "online/client/TfNotify.h"

#include "base/io/StreamUtil.h"
#include "online/client/TfTarvexService.h"

namespace tarvex {

void TfNotify::LoadGame(ByteView data) {
    InputStream stream(data);
    notifyBonus_ = StreamUtil::ReadArray<Text>(stream);
}

Bytes TfNotify::WriteGame() {
    OutputStream stream;
    StreamUtil::WriteArray(stream, notifyBonus_);
    return std::move(stream).ToByteArray();
}

void TfNotify::AddPushGift(const Text& data) {
    framework::TfTarvexService::AddGift(framework::Gift::Creators::Push, data);
}

}  // namespace tarvex
