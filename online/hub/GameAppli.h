#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"

#include <vector>

namespace tarvex {

/// One of the maker's games.
struct GameAppli {
    int Pid = 0;
    Text Language;  // "ja", "en", or empty for any
    Text Name, AndPkg, IOSPkg, IOSId;
    int AndPrice = 0, IOSPrice = 0;
    int AndDate = -1, IOSDate = -1;

    bool IsReleaseAndroid() const noexcept { return AndDate != -1; }
    bool IsReleaseIOS() const noexcept { return IOSDate != -1; }
};

struct GameAppliList {
    int date = -1;
    std::vector<GameAppli> games = {};

    /// The date and a table of cells between commas, whose first line numbers its columns.
    static GameAppliList Read(ByteView file);
};

}  // namespace tarvex
