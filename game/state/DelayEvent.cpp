#include "game/state/DelayEvent.h"

#include "base/io/StreamUtil.h"

namespace game {

// The outcome has no field of its own in the record: it lies above the line.
constexpr int kDelayOutcomeShift = 24;

void DelayEvent::Serialize(OutputStream& stream) const {
    for (const int value : {delayId_, line_ | outcome_ << kDelayOutcomeShift, wait_, talkChara_})
        StreamUtil::WriteInt(stream, value);
    StreamUtil::WriteString(stream, args_ == nullptr ? Text(u"") : args_);
    StreamUtil::WriteArray(stream, argi_);
}

void DelayEvent::Deserialize(InputStream& stream) {
    for (int* value : {&delayId_, &line_, &wait_, &talkChara_})
        *value = StreamUtil::ReadInt(stream);
    outcome_ = line_ >> kDelayOutcomeShift;
    line_ &= (1 << kDelayOutcomeShift) - 1;
    args_ = StreamUtil::ReadString(stream);
    argi_ = ArrayCodec<std::vector<int>>::Read(stream);
}

}  // namespace game
