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
    bool IsInContract(int row) const;
    Text GetContractText(int row) const;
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
    enum class CONFIRM_TYPE { NEW_CONTRACT, SET_SHIFT, REMOVE_SHIFT, CLERK_INFO };

    ClerkData& Selected() const;
    void CreateClerkList();
    void UpdateClerkList();
    void Open(CONFIRM_TYPE type, const Ref<TfFormBase>& form);
    void ConfirmShift();
    void ReadResult(int result);

    int shift_;
    int selectIndex_ = -1;
    CONFIRM_TYPE confirmType_ = CONFIRM_TYPE::CLERK_INFO;  // what dialog_ is for
};

}  // namespace game
