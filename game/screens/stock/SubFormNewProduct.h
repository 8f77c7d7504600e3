#pragma once

#include "game/screens/base/Notice.h"
#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormNewProduct : public SubFormEx {
  public:
    SubFormNewProduct();

    int productImgId_ = 0;
};

/// Celebrates a contest's prize when it is first put on a shelf.
class SubFormNewProductSub final : public Notice<SubFormNewProduct> {
  public:
    explicit SubFormNewProductSub(int productId);

    bool OnTouch(Key::ID keyId) override { return Notice::OnTouch(keyId == Key::SELECT ? Key::_0 : keyId); }
};

}  // namespace game
