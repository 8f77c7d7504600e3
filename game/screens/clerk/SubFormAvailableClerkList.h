#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/screens/clerk/ClerkRow.h"

namespace game {

class SubFormAvailableClerkList : public SubFormEx {
  public:
    static constexpr int kList = 5;

    SubFormAvailableClerkList();

    bool HasClerks() const { return !rows_.empty(); }
    bool IsSeated(int row) const { return rows_[row].id_ == clerkId_; }
    void OnDrawClerk(const OnDrawData& d);

    std::vector<ClerkRow> rows_;
    int clerkId_ = -1;  // who has the seat
    Text shiftText_, removeText_;
};

/// Fills one seat of a shift in this store, hiring first if need be, or empties it.
class SubFormAvailableClerkListSub : public SubFormAvailableClerkList {
  public:
    /// clerkId -1: the seat is empty.
    SubFormAvailableClerkListSub(int clerkId, int shift);

    bool Init() override;
    bool Update() override;
    bool OnTouch(Key::ID keyId) override;
    void OnChangeSelectScrollList(int id) override { selectIndex_ = id; }
    bool OnSelectedScrollList(int id) override;

  private:
    ClerkData& Selected() const;
    void CreateClerkList();
    void UpdateClerkList();
    void Ask(const Ref<TfFormBase>& question, std::function<void()> onYes);
    void ConfirmShift(bool isHiredForIt = false);

    int shift_;
    int selectIndex_ = -1;
};

}  // namespace game
