#pragma once

#include "game/Prelude.h"
#include "game/data/BaseData.h"

#include <vector>

namespace game {

/// What a customer says and gives when a notice about it has been read: a part of that notice.
class Thanks {
  public:
    Thanks() = default;
    /// A talk of -1 has no words. The script is a row's own.
    Thanks(int talkId, const Script& gift, const Text& args = nullptr);

    bool HasMore() const { return page_ < pages_.size(); }
    /// The next page, in lines that fit a balloon.
    Text Next() { return pages_.at(page_++); }
    /// "<pic=idea>+8", or empty.
    const Text& Gift() const { return giftText_; }
    /// Once, when the notice closes.
    void Receive();

  private:
    std::vector<Text> pages_;
    std::size_t page_ = 0;
    const Script* gift_ = nullptr;
    Text giftText_ = u"";
};

}  // namespace game
