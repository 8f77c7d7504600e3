#pragma once

#include "base/types/Rect.h"
#include "game/Prelude.h"
#include "game/state/PlayerState.h"

#include <array>
#include <cstdint>

namespace tarvex {
class Graphics;
}

namespace game {

class Building;
class GameForm;
class Human;

/// The bar along the lower edge of the main screen, which tells of what is under the cursor, of who is
/// followed, or of the day's business; and the boxes of popularity and demand above it.
class BottomBar {
  public:
    static constexpr int LINE_HEIGHT = 18;

    explicit BottomBar(GameForm& form) noexcept : form_(form) {}
    void Reset() { captions_ = {}; }

    void DrawBottomInfo(Graphics& g);
    int Top() const;
    /// What stands in a lower corner stands on this: the bar, or the soft keys where those lie over the view.
    int CornerTop() const;
    /// The boxes of popularity and demand begin there.
    int BoxTop() const;

    int totalBottomInfo = 1;  // its lines

  private:
    /// A text with numbers in it, made again only when they change.
    class Caption {
      public:
        template <class Make>
        const Text& Of(const void* kind, std::int64_t a, std::int64_t b, Make make) {
            if (kind != kind_ || a != a_ || b != b_) text_ = make();
            kind_ = kind, a_ = a, b_ = b;
            return text_;
        }

      private:
        const void* kind_ = nullptr;
        std::int64_t a_ = 0, b_ = 0;
        Text text_;
    };
    enum Slot { LEFT, RIGHT, TOPIC, SLOTS };
    const Text& Count(Slot slot, const Text& source, std::int64_t value);
    const Text& Money(Slot slot, const Text& source, std::int64_t value);

    void Measure();
    void DrawPopularity(Graphics& g);
    void DrawBuilding(Graphics& g, const Building& building);
    void DrawProducts(Graphics& g, const Building& building) const;
    void DrawRemark(Graphics& g, const PlayerState::IncomeLogInfo& log) const;
    void DrawBusiness(Graphics& g);
    void DrawPerson(Graphics& g, const Human& human);

    GameForm& form_;
    Rect line_;          // the lowest one
    Rect left_, right_;  // the room for its texts
    int bottomFrame_ = 0;
    std::array<Caption, SLOTS> captions_;
};

}  // namespace game
