#pragma once

#include "game/screens/base/SubFormEx.h"

#include <array>
#include <vector>

namespace game {

class SpRackData;

class SubFormSpRackList : public SubFormEx {
  public:
    static constexpr int kMembers = 3;

    /// A member is a product, a type or a sub-type.
    struct Row {
        template <class T>
        using PerMember = std::array<T, kMembers>;

        PerMember<bool> showFrame_{}, showProduct_{};
        PerMember<int> productImgId_{}, productAlpha_{}, typeSebFrame_{};
        PerMember<Text> comboText_{};
        Text quality_, income_;
    };

    SubFormSpRackList();

    int GetListSize() const { return static_cast<int>(rows_.size()); }
    bool HasRows() const { return !rows_.empty(); }

    std::vector<Row> rows_;
    Text sortText_ = u"全て";
};

/// The special racks that have been found: all, or those with a product of one temperature class.
class SubFormSpRackListSub : public SubFormSpRackList {
  public:
    bool Init() override;
    bool Update() override;
    bool OnSelectedScrollList(int /*id*/) override { return false; }

  private:
    void CreateSpRackList();
    bool IsShown(const SpRackData& rack) const;
    static Row MakeRow(const SpRackData& rack);

    int sortType_ = -1;  // a temperature class; -1: all
};

}  // namespace game
