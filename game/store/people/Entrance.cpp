/*
 * Runs an entrance's door through closed, opening, open and closing. OpenCommand starts or
 * prolongs the opening, and Update, called regularly, counts door_cnt on and changes the mode
 * while time passes. The picture follows from both.
 */
#include "game/store/people/Entrance.h"

#include "game/data/SaveStream.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"

namespace game {

void Entrance::Update() {
    if (!CElapsedTime::IsPassing) return;
    frame = (frame + 1) % 1000;
    const auto enter = [&](int next) {
        mode = next;
        door_cnt = 0;
    };
    if (mode == MODE_CLOSE_O) {
        if (--door_cnt <= 0) enter(MODE_OPEN);
    } else if (mode == MODE_OPEN_C) {
        if (++door_cnt >= MAX_ANIMECNT) enter(MODE_CLOSE);
    } else if (mode == MODE_OPEN) {
        if (++door_cnt >= MAX_TO_CLOSE) enter(MODE_OPEN_C);
    }
    SetAnime();
}

void Entrance::OpenCommand() noexcept {
    if (mode == MODE_OPEN) {
        door_cnt = 0;
        return;
    }
    // One that is closing turns back where it is.
    if (mode == MODE_CLOSE) door_cnt = MAX_ANIMECNT;
    mode = MODE_CLOSE_O;
}

void Entrance::SetAnime() {
    animeF = mode == MODE_OPEN    ? 4
             : mode == MODE_CLOSE ? 1
                                  : Util::RateConvert(door_cnt, 0, MAX_ANIMECNT - 1, 4, 1, true);
}

void Entrance::Serialize(OutputStream& stream) const {
    WriteValues(stream, mode, door_cnt);
}

void Entrance::Deserialize(InputStream& stream) {
    ReadValues(stream, mode, door_cnt);
    // The picture isn't saved, so it is worked out anew.
    SetAnime();
}

}  // namespace game
