#pragma once

#include "game/Prelude.h"

namespace tarvex {
class Graphics;
}

namespace game {

class MainScreen;
class MapChip;

/// Leads the player through the steps of the tutorial, one at a time. It needs the main screen and does
/// nothing without one.
class TutorialManager {
  public:
    static TutorialManager& GetInstance();
    void Reset() { *this = {}; }
    /// Whenever the main screen starts. A step that was saved while it ran begins again, with its
    /// explanation.
    void Init();

    /// Once a step: starts the first whose terms hold.
    void Ch_Tutorial();
    /// False when the player couldn't do it now. One that its terms begin ends when they don't hold any
    /// longer.
    bool StartTutorial(int tutorialId, bool byTerms = false);
    void EndTutorial(int tutorialId, bool backToGameForm);
    static bool IsRunning();
    /// From the top screen in each frame. True when the step has just ended.
    bool Update();
    /// Going back ends the step, which only shows where something is done.
    static bool CanLeave(int tutorialId);
    /// The spotlight and the pointer.
    void Draw(Graphics& g) const;

    int totalTutorial_ = 0;
    int frame_ = 0;
    int tutorialId_ = -1;              // the running step
    MapChip* tutorialChip_ = nullptr;  // what it points at, on the map that is shown

  private:
    TutorialManager() = default;

    void AbandonSteps();
    void LeaveTutorial(bool backToGameForm);
    void PointAtRegister(MainScreen& main);
    void OpenTouchedTarget(MainScreen& main);

    int explainedId_ = -1;          // the interrupted step that has been explained again
    bool isOpen_ = false;           // the running step has opened its first screen
    bool needsStartTerms_ = false;  // they began the running step, and no script
};

}  // namespace game
