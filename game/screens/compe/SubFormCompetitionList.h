/*
 * Declares the form that pairs a clerk with a shelf to enter a contest. The base class carries
 * what a layout can show, namely the slots, texts, colours and flags, along with drawing hooks
 * that do nothing. The derived form adds the candidate clerks and shelves with a current index
 * into each, and overrides the click handler and the hooks.
 */
#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class Building;
class CompeData;
class Clerk;

class SubFormCompetitionList : public SubFormEx {
  public:
    static constexpr int kSlots = 172;
    static constexpr Key::ID ENTER = Key::_0, REWARDS = Key::_1, PREVIOUS_CLERK = Key::_2,
                             NEXT_CLERK = Key::_3, PREVIOUS_SHELF = Key::_5, NEXT_SHELF = Key::_6,
                             CHOOSE_SHELF = Key::USER1;
    // A slot left at its defaults shows the cross and no check mark, so showing a match means
    // changing both flags.
    struct Slot {
        int productImgId_ = 0;
        bool isMaxLv_ = false;
        bool showCheckMark_ = false, showCrossMark_ = true;
    };

    SubFormCompetitionList();
    virtual void OnDrawClerk(const OnDrawData&) {}
    virtual void OnDrawDrawChip(const OnDrawData&) {}

    std::vector<Slot> slots_;
    Text themeName_, clerkName_, compatibleText_, chipName_ = u"--", quality_ = u"--";
    Text will_;
    Color compatitbleColor_, willColor_;  // green when the contest judges it
    int totalClerk_ = 0, clerkIndex_ = 0;
    bool canJoin_ = false, showNoClerk_ = true, showNoChip_ = true;
};

/// Enters a contest with a clerk and a shelf; its result is AppData::Yes then.
class SubFormCompetitionListSub : public SubFormCompetitionList {
  public:
    /// For the current contest. Who works in several places is listed for each.
    SubFormCompetitionListSub();
    explicit SubFormCompetitionListSub(int compeId);

    bool Init() override;
    bool OnClick(Key::ID keyId) override;
    bool OnSelectedScrollList(int /*id*/) override { return false; }
    void OnDrawClerk(const OnDrawData& data) override;
    void OnDrawDrawChip(const OnDrawData& data) override;

    int GetShelfSortValue(const Building& shelf) const;

    std::vector<Ref<Clerk>> clerkList_;
    // Raw pointers own nothing, so an entry must not be used after its building is gone.
    std::vector<Building*> shelf_l_;
    int clerkListIndex_ = 0, shelfListIndex_ = 0;

  private:
    void ListClerks();
    void ListShelves();
    void SetClerkData();
    void SetShelfData();
    Slot MakeSlot(int productId) const;
    void AskToEnter();
    void Enter();
    void TakeShelf(int index);

    const CompeData* compe_;
    bool listsClerksOnce_ = true;
};

}  // namespace game
