#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "framework/data/DataTable.h"

#include <functional>
#include <vector>

namespace tarvex::framework {

/// All tables of the game, in the order in which it registers them at start-up.
class DataManager {
  public:
    /// `DataManager::Regist<ChipModel>()`
    template <class T>
    static void Regist() {
        Add(T::Table());
    }
    static const std::vector<DataTable*>& Tables() noexcept { return tables_; }
    /// Null for an unknown name.
    static DataTable* Find(const Text& className) noexcept;
    /// The table that the block of a save belongs to, or null.
    static DataTable* FindBlock(int binId) noexcept;

    /// Loads all tables from a packed archive. Once, on the worker of the boot form.
    static void LoadAllData(Bytes data);
    static void LoadAllData(const JarInflater& archive);
    /// The tile map makes its models here: when all tables are loaded, before their OnLoadAll.
    static inline std::function<void()> OnTablesLoaded;

    /// Also before a game is loaded.
    static void NewGame();
    /// A new game puts initial values back into the records.
    static inline bool AutoValueInitialize = true;

  private:
    /// Throws when another table saves into the same block.
    static void Add(DataTable& table);

    static inline std::vector<DataTable*> tables_;
};

}  // namespace tarvex::framework
