#pragma once

#include "game/screens/main/InfoBar.h"

#include <vector>

namespace game {

/// The notices of the main screen in the order of their coming. Each waits until there is room for it.
class InfoBarController {
  public:
    static constexpr int MAX_BOTTOMUP_DISPLAY = 3, MAX_LEFTRIGHT_DISPLAY = 1;

    void AddInfo(int id, const Text& argS1, int argI1);
    void AddNotice(int noticeType, int mapId, int charaType, int charaId, int argI4, const Text& argS1);
    void AddTutorial(int id) { popupBars_.push_back(InfoBar::Tutorial(id)); }
    void AddSpShelf(int id, int buildingUid, int spId) {
        popupBars_.push_back(InfoBar::SpShelf(id, buildingUid, spId));
    }
    /// Those of a row of the popup table with this argument, or with any if it is null.
    void DeleteInfo(int id, const Text& argS1);
    void Clear() noexcept { popupBars_.clear(); }

    /// They stand between `top` and `bottom`.
    void Update(int top, int bottom);
    void Draw(Graphics& g) const;

    const std::vector<InfoBar>& Bars() const noexcept { return popupBars_; }
    // Shown or waiting, and those that wait
    int GetTotalBottomUpPopup() const noexcept { return Count(InfoBar::PopupStyles::BottomUp, false); }
    int GetTotalLeftRight() const noexcept { return Count(InfoBar::PopupStyles::LeftRight, false); }
    int GetTotalWaitBottomUpPopup() const noexcept { return Count(InfoBar::PopupStyles::BottomUp, true); }
    int GetTotalWaitLeftRight() const noexcept { return Count(InfoBar::PopupStyles::LeftRight, true); }

    void Serialize(OutputStream& stream) const;
    /// Bars that name what isn't there are dropped.
    void Deserialize(InputStream& stream);

  private:
    int Count(InfoBar::PopupStyles style, bool onlyWaiting) const noexcept;
    void UpdateStopY(int top, int bottom);
    void StartNext();

    std::vector<InfoBar> popupBars_;
    std::size_t placed_ = 0;  // how many there were when they got their places
};

}  // namespace game
