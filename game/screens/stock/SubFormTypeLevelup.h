#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class TypeData;

class SubFormTypeLevelup : public SubFormEx {
  public:
    enum TimeLineEventId { Page1, Page2 };

    SubFormTypeLevelup();

    int sebFrame_ = 0, devHour_ = 0, devNumLeft_ = 0;
    Text requireCost_, devNumText_;
};

/// Asks whether to develop a type's next level. Its result is 0 for yes; the opener then starts and pays.
class SubFormTypeLevelupSub final : public SubFormTypeLevelup {
  public:
    explicit SubFormTypeLevelupSub(const TypeData& type) : typeData_(type) {}

    bool Init() override;
    bool OnClick(Key::ID keyId) override;

  private:
    int Cost() const;

    const TypeData& typeData_;
};

}  // namespace game
