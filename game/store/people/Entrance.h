#pragma once

#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "game/Prelude.h"

namespace game {

/// The automatic door of an entrance.
class Entrance {
  public:
    static constexpr int MODE_OPEN = 0, MODE_CLOSE = 1;
    static constexpr int MODE_OPEN_C = 2, MODE_CLOSE_O = 3;  // closing, opening
    static constexpr int MAX_ANIMECNT = 12, MAX_TO_CLOSE = 44;

    void Update();
    void OpenCommand() noexcept;
    void SetAnime();
    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

    int mode = MODE_CLOSE;
    int door_cnt = 0;
    int frame = 0;
    int animeF = 1;  // from 1, closed, to 4
};

}  // namespace game
