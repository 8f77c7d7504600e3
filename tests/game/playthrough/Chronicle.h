#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace game::playthrough {

/// Watches a game: what must hold at any time, and the figures of each year.
class Chronicle {
  public:
    struct Year {
        int rank = 0, area = 0, stores = 0, clerks = 0, types = 0, products = 0, shelves = 0, quality = 0;
        int regulars = 0, rivalsBeaten = 0, contests = 0, achievements = 0, visitsADay = 0;
        std::int64_t sales = 0, money = 0, ideas = 0, points = 0, score = 0;
    };

    /// At least once an hour. Throws when something is wrong.
    void Check();
    /// In its last hour.
    void CloseYear();
    /// Those that the game has and that never opened.
    std::string UnseenScreens() const;

    std::vector<Year> years;
    std::map<std::string, int> screens;  // how often each has opened
    std::int64_t lowestMoney = 0;

  private:
    void CheckCustomers();

    std::map<int, int> arrivals_;  // by person: when a customer was first seen
};

}  // namespace game::playthrough
