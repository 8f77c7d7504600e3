#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"

#include <vector>

namespace tarvex {

/// What a build allows for each language, as "config.inf" in the language archive says it.
class LanguageConfig {
  public:
    enum Flag : int {
        Switch = 1,   // the player may change to the language in the game
        Create = 2,   // packs may be made for it in the game
        Disable = 4,  // not offered
        Empty = 255,  // not set: the global flag or the build's default applies
    };

    struct Settings {
        Text code_;  // lower case
        int priority_ = -1;
        int flag_ = Empty;

        bool Check(int flag) const noexcept { return (flag_ & flag) != 0; }
    };

    /// Replaces the entries and the global flag. Throws FormatException naming the malformed line.
    void Load(ByteView source);

    /// The settings of a code, else of its language, else the build's defaults; never Empty.
    Settings GetLanguageSettings(const Text& code) const;

    int version_ = 0;
    int flag_ = Empty;
    std::vector<Settings> settings_;
    bool switchable_ = false;  // some offered language has Switch
    bool creatable_ = false;   // some offered language has Create
    bool enable_ = false;      // there is a language archive

  private:
    enum class Section { None, Config, Global, Language };
    /// False for a malformed line.
    bool ReadValue(Section section, const Text& line);
};

}  // namespace tarvex
