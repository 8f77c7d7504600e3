#pragma once

#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "game/Prelude.h"

namespace game {

/// A hop and a pause, over and over. Heights count ten-thousandths of a pixel.
class JumpObj {
  public:
    JumpObj(int restHeight, int jumpHeight, int framesToTop, int pause);

    void Init();
    /// True in the frame in which it lands.
    bool Update();
    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

    int py = 0, init_py, vy = 0, ay = 0;
    int DIS, TIME;
    int frame = 0;  // negative during the pause
    int wait;
};

}  // namespace game
