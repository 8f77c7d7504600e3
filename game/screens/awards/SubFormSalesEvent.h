#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormSalesEvent : public SubFormEx {
  public:
    SubFormSalesEvent();
};

/// The frame of a list of awards. Nothing fills it.
class SubFormSalesEventSub : public SubFormSalesEvent {
  public:
    bool OnSelectedScrollList(int /*id*/) override { return false; }
};

}  // namespace game
