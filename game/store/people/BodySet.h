#pragma once

#include "framework/widgets/SebSet.h"
#include "game/Prelude.h"

namespace game {

/// How fast each body sheet runs, and which four show one motion: up, right, down, left.
class BodySet : public SebSetOf<BodySet> {
  public:
    BodySet();
    ResourceManager* GetResource() const override;
};

}  // namespace game
