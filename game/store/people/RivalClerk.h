#pragma once

#include "game/store/people/Human.h"

namespace game {

class RivalClerkData;

/// A clerk of a rival's, who serves at its register.
class RivalClerk final : public Human {
  public:
    RivalClerk() : Human(TYPE_RIVALCLERK) {}
    /// `dataId` is its row in Data::rivalClerkData. The caller adds it to the world.
    RivalClerk(GameMap& map, int dataId);

    int rv_data_id = -1;
    RivalClerkData* rv_data_ = nullptr;

    void Clerk_comeRivalConvenience();

    Looks GetLooks() const override;
    bool IsPostedAt(const Building& cashRegister) const noexcept override;

  private:
    bool RunTask(Task& task) override;
    void UpdateKind() override;
    void Vanish() override {}  // its register needs somebody
    bool Link() override;
    bool IsStaff() const noexcept override { return true; }

    bool Task_MoveRivalEntranceIn(Task& task);
    bool Task_Cashier(Task& task);
};

}  // namespace game
