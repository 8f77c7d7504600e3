#pragma once

namespace tarvex::framework {

class MapObject;

/// Developers' switches.
struct Debug {
    static inline bool Script = false;               // formulas and scripts log each step
    static inline bool Route = false;                // the search for routes logs its way
    static inline MapObject* DebugObject = nullptr;  // whose routes are logged always
};

}  // namespace tarvex::framework
