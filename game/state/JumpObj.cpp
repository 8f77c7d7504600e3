/*
 * Moves a height up and back down by a steadily falling speed, rests for the pause and starts
 * again.
 */
#include "game/state/JumpObj.h"

#include "base/io/StreamUtil.h"
#include "game/data/SaveStream.h"
#include "game/shell/Util.h"

namespace game {

JumpObj::JumpObj(int restHeight, int jumpHeight, int framesToTop, int pause)
    : init_py(restHeight), DIS(jumpHeight), TIME(framesToTop), wait(pause) {
    Init();
}

void JumpObj::Init() {
    py = init_py;
    // A height of 30000 in 5 frames gives vy = 15000 and ay = -3000; TIME must be above 1, as both
    // formulas divide by t - 1.
    vy = ToInt(Util::SetVStop(static_cast<float>(DIS), TIME));
    ay = ToInt(Util::SetAStop(static_cast<float>(DIS), TIME));
    frame = -wait;
}

bool JumpObj::Update() {
    if (++frame <= 0) return false;
    vy += ay;
    py += vy;
    if (frame < 2 * TIME) return false;
    // With those numbers the ninth moving frame is back at rest and the tenth falls below it, so
    // Init restores the height before the caller sees it.
    Init();
    return true;
}

void JumpObj::Serialize(OutputStream& stream) const {
    WriteValues(stream, py, init_py, vy, ay, DIS);
    for (const int value : {TIME, frame, wait})
        StreamUtil::WriteShort(stream, value);
}

void JumpObj::Deserialize(InputStream& stream) {
    ReadValues(stream, py, init_py, vy, ay, DIS);
    for (int* value : {&TIME, &frame, &wait})
        *value = StreamUtil::ReadShort(stream);
}

}  // namespace game
