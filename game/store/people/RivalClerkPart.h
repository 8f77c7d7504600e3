#pragma once

#include "game/store/people/HumanBase.h"

namespace game {

class RivalClerkData;

/// What a clerk of a rival's does: it serves at its register.
class RivalClerkPart : public virtual HumanBase {
  public:
    int rv_data_id = -1;
    RivalClerkData* rv_data_ = nullptr;

  protected:
    bool RunTask(Task& task);
    void UpdateRivalClerk();

  private:
    bool Task_MoveRivalEntranceIn(Task& task);
    bool Task_Cashier(Task& task);
};

}  // namespace game
