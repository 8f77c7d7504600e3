#pragma once

#include "base/port/Bytes.h"
#include "base/types/Size.h"
#include "game/Prelude.h"

#include <map>
#include <set>
#include <string>
#include <vector>

namespace game::check {

/// The tables, and all that they may name.
struct Content {
    struct Sheet {
        int frames = 0, layers = 0;
        Bytes file = {};
    };
    struct Package {
        std::set<int> images;
        std::map<int, Sheet> sheets;
    };

    /// From the folder of the sources, and the one that they were packed into.
    static Content Read(const std::string& source, const std::string& packed);

    std::map<Text, Bytes> tables;  // by file name
    std::map<Text, Text> english;
    std::map<Text, Package> packages;
    std::set<Text> maps;
    std::map<int, Size> modelSizes;  // of those that maps may use
};

/// Loads the tables into the game's records and tells what is wrong with them, each with its place.
std::vector<Text> FindProblems(const Content& content);

}  // namespace game::check
