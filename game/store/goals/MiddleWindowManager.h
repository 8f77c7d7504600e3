#pragma once

#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "game/Prelude.h"
#include "game/player/MonthFigures.h"

#include <functional>
#include <optional>

namespace tarvex {
class Graphics;
}

namespace game {

/// The report that lies over the running game shortly before each month ends: three panels, one after the
/// other.
class MiddleWindowManager {
  public:
    enum class PHASE { PRODUCT_RANKING, PROFIT, WEATHER, MAX };

    /// Drawn by the window, never pushed. It is made anew for each showing, and updated before it is drawn.
    class Panel {
      public:
        virtual ~Panel() = default;
        virtual void UpdatePanel() = 0;
        virtual void DrawPanel(Graphics& g) = 0;
        /// The ranking's.
        virtual void SetShowProfit(bool /*show*/) {}
    };
    /// Set by the panels' screens, by PHASE. Without one its stage shows nothing.
    static inline std::function<Ref<Panel>()> MakePanel[static_cast<int>(PHASE::MAX)];

    static MiddleWindowManager& GetInstance();
    void Reset() { *this = {}; }

    /// MIDDLEWINDOW_MODE_REPORT in the step in which it is due, which it notes as done; else -1.
    int GetMiddleWindowMode();
    /// Draws the forecast and pays the clerks.
    static void Update_priMiddleWindow();
    void Regist_middleWindow();
    /// Once a step. False when it isn't showing.
    bool Update();
    void Draw(Graphics& g);
    /// It is open and nothing lies over it.
    static bool Ch_DrawMiddleWindow();
    /// The day's, for all panels. While they are shown the store goes on selling.
    MonthFigures GetFigures();

    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

    int max_middleWindowCnt_ = 0;
    int frame_ = 0;
    PHASE phase_ = PHASE::PRODUCT_RANKING;

  private:
    MiddleWindowManager() = default;

    void SkipOnKey() const;
    void UpdatePhase();
    void Close();

    Ref<Panel> panel_;  // of the phase; null until it is needed
    std::optional<MonthFigures> figures_;
};

}  // namespace game
