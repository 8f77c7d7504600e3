#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class TitleForm;

class SubFormTitle : public SubFormEx {
  public:
    static constexpr int kMusic = 35;

    SubFormTitle();

    int GetLogo() const;
    /// The one over the door, below a logo that hangs in the sky of a high window.
    bool ShowsSign() const;
    /// Then the ground shows at the sides.
    bool IsWiderThanStreet() const;
    void OnDrawBehindLogo(const OnDrawData& d);
    void OnDrawFromLogo(const OnDrawData& d);
    virtual void OnDrawLumika(const OnDrawData& /*d*/) {}
    /// In front of the logo.
    virtual void OnDrawFrontTitle2(const OnDrawData& /*d*/) {}

    bool showTarvex_ = false;  // a bird crosses the sky now and then
};

/// The title, which the title form updates and draws. Lumika is who floats by on a balloon.
class SubFormTitleSub : public SubFormTitle {
  public:
    bool Update() override;
    void Draw(Graphics& g) override;
    bool OnTouch(Key::ID keyId) override;
    void OnDrawLumika(const OnDrawData& d) override;
    void OnDrawFrontTitle2(const OnDrawData& d) override;

  private:
    enum class STATE { WAIT, DOWN, UP };

    /// What it opens lies above the title form, with or without the title under it.
    TitleForm& Host(bool drawTitle) const;
    /// flightFrame_ counts from 0 in each.
    void BeginFlight(STATE next);

    STATE state = STATE::WAIT;
    int flightFrame_ = 0, lumikaFrame_ = 0;  // the length of the state
    double startX = 0, startY = 0;
    int angle = 0;
};

}  // namespace game
