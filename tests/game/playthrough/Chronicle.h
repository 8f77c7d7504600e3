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
        int regulars = 0, dreams = 0, rivalsBeaten = 0, contests = 0, grandPrix = 0, achievements = 0;
        int visitsADay = 0;
        int finds = 0;  // products, things to build, clerks, customers, partners and areas
        int racks = 0, celebrities = 0;
        int regularsOfLateTowns = 0;  // of the last four
        int visitsByNeighbours = 0;   // of a hundred
        int seasonsWon = 0, seasonsLost = 0;
        int quietWeeks = 0, fullestWeek = 0;  // by what was new in them
        int windows = 0;                      // that opened by themselves
        int interruptions = 0;                // by one of them, or by several in a row
        std::int64_t sales = 0, money = 0, lowestMoney = 0, ideas = 0, points = 0, score = 0;
        // What the levels of the products on sale, and the developments, would still cost
        std::int64_t moneyWanted = 0, ideasWanted = 0;
    };

    /// At each step.
    void Glance();
    void Note(const std::string& screen, bool opensByItself);
    /// At least once an hour. Throws when something is wrong.
    void Check();
    /// Those that the game has and that never opened.
    std::vector<std::string> UnseenScreens() const;
    /// A line for each year.
    std::string Table() const;

    std::vector<Year> years;             // those whose end it has seen
    std::map<std::string, int> screens;  // how often each has opened
    int daysWithFees = 0;
    bool sawRivalArrive = false;

  private:
    void CloseDay();
    void CloseYear();
    void CheckCustomers();
    void WatchRival();
    void WatchWeek();
    int ShareOfNeighbours();

    std::map<int, int> arrivals_;  // by person: when a customer was first seen
    std::int64_t lowestMoney_ = INT64_MAX;
    std::size_t longestQueue_ = 0;  // of payments
    int closedDay_ = -1;
    Year running_;  // what is counted in the course of a year
    bool isSeasonJudged_ = false;
    int week_ = -1, known_ = 0;
    int lastWindow_ = 0;               // when it opened
    std::map<int, int> visits_;        // by customer, at the end of the last year
    std::vector<std::string> broken_;  // rules
};

}  // namespace game::playthrough
