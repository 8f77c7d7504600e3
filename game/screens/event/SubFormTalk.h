#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/shell/Screens.h"

namespace game {

class SubFormTalk : public SubFormEx {
  public:
    SubFormTalk();

    virtual void OnDrawCharacter(const OnDrawData&) {}

    Text message_, charaName_;
};

/// Somebody speaks, page by page. A tap completes the page, the next one turns it.
class SubFormTalkSub final : public SubFormTalk {
  public:
    explicit SubFormTalkSub(const screens::Talk& talk);

    /// Translated and filled. `word` takes the place of "<r>" unless it is null.
    static std::vector<Text> BuildPages(const std::vector<Text>& texts, const Text& args, const Text& word);

    bool Update() override;
    bool OnClick(Key::ID keyId) override;
    void OnDrawCharacter(const OnDrawData& data) override;

  private:
    int charaType_, charaId_, mapId_, jingleId_;
};

}  // namespace game
