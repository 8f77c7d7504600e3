#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormNews : public SubFormEx {
  public:
    SubFormNews();

    Text title_, newsText_, buttonName_;
    int currentPage_ = 0, totalPage_ = 0;
};

/// One issue of the newsletter. Its button turns the page, and closes the last one.
class SubFormNewsSub final : public SubFormNews {
  public:
    /// An issue that doesn't exist has one empty page.
    explicit SubFormNewsSub(int newsId = -1, const Text& arg = nullptr);

    bool OnClick(Key::ID keyId) override;
    bool OnTouch(Key::ID keyId) override;
    void UpdatePage() override;

  private:
    bool IsLastPage() const { return pageNum_ >= maxPage_ - 1; }
    void ShowPage();
};

}  // namespace game
