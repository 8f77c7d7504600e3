#pragma once

#include <map>

namespace tarvex {

/// Buttons of a developer's game controller as keys. The file engine_joystick.ini of the data folder has
/// lines such as "A = 1": the name of a key, and a button counted from 1.
class EditorPad {
  public:
    /// Without the file no button is a key.
    void Load();
    /// The button for this key of the keyboard is held.
    bool IsHeld(int keyCode) const;

  private:
    std::map<int, int> buttons_;  // by key code; from 0
};

}  // namespace tarvex
