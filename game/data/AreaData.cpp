/*
 * Runs an area's timed effect: StartEffect sets it, and Update counts it down and clears it.
 */
#include "game/data/AreaData.h"

namespace game {

void AreaData::StartEffect(int type, int duration) {
    // The same type keeps the longer time, another type replaces it: with 100 steps of increase
    // left, an increase of 60 leaves 100, but a decrease of 60 leaves 60. The old type is compared
    // here, so it is overwritten only afterwards.
    script_effect_duraion_ =
        script_effect_type_ == type ? std::max(script_effect_duraion_, duration) : duration;
    script_effect_type_ = type;
}

void AreaData::Update() {
    if (script_effect_duraion_ > 0) script_effect_duraion_--;
    if (script_effect_duraion_ <= 0) script_effect_type_ = EFFECT_NONE;
}

void AreaData::OnDeserialized() {
    // Brings an unknown type from a save back into the range of the EFFECT constants.
    script_effect_type_ = std::clamp(script_effect_type_, EFFECT_NONE, EFFECT_DECREASE);
}

}  // namespace game
