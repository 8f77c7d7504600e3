#pragma once

#include <filesystem>
#include <fstream>
#include <set>
#include <string>

namespace game::playthrough {

/// All that a player knows beside what the game shows: words, some with numbers. It outlasts the program.
class Memory {
  public:
    using Numbers = std::initializer_list<int>;

    /// True when that is news.
    bool Note(const std::string& word, Numbers numbers = {}) {
        return facts_.insert(Fact(word, numbers)).second;
    }
    bool Has(const std::string& word, Numbers numbers = {}) const {
        return facts_.contains(Fact(word, numbers));
    }

    void Write(const std::filesystem::path& path) const {
        std::ofstream file(path);
        for (const std::string& fact : facts_)
            file << fact << '\n';
    }
    void Read(const std::filesystem::path& path) {
        std::ifstream file(path);
        for (std::string fact; std::getline(file, fact);)
            facts_.insert(fact);
    }

  private:
    static std::string Fact(std::string word, Numbers numbers) {
        for (const int number : numbers)
            word += " " + std::to_string(number);
        return word;
    }

    std::set<std::string> facts_;
};

}  // namespace game::playthrough
