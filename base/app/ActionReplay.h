#pragma once

#include "base/port/Core.h"

namespace tarvex {

class FormBase;

/// Records and plays back the input of a developer's run. Only the engine's editor does it: a script of the
/// host's input is the way to repeat a run here.
namespace ActionReplay {

enum class Modes { None, Record, Play };

inline Modes Mode() {
    return Modes::None;
}
inline void Start(const Ref<FormBase>& /*form*/) {}

}  // namespace ActionReplay
}  // namespace tarvex
