#pragma once

#include "game/screens/base/SubFormEx.h"

#include <array>
#include <vector>

namespace game {

class MenuData;

class SubFormGameMenu : public SubFormEx {
  public:
    enum TimeLineEventId { Fixed };
    static constexpr int SUBMENU_STARTID = 50;
    static constexpr int MAINMENU_WIDTH = 88, MAINMENU_HEIGHT = 29, SUBMENU_WIDTH = 125, SUBMENU_HEIGHT = 25;

    /// Of either column.
    struct Row {
        int id_ = 0;  // MenuData::ID
        Text name_;
        int iconSeb_ = 0, iconFrame_ = 0;
        int alpha_ = 255;
        int buttonFrame_ = 0;  // 1: pressed
        int num_ = 0;
        bool showNew_ = false, showCallout_ = false;

        bool ShowsNum() const { return num_ > 0; }
    };

    SubFormGameMenu();

    virtual void OnDrawClerk(const OnDrawData& /*data*/) {}
    virtual void OnDrawCustomer(const OnDrawData& /*data*/) {}

    std::vector<Row> mainRows_, subRows_;
    bool showSubMenu_ = false;
    bool arePanelsShut_ = false;  // the log and the goal of the area
    int mainDispX_ = 0, mainDispY_ = 0, subDispX_ = 0, subDispY_ = 0;

    int weatherFrame_ = 0;
    Text businessText_;
    std::array<bool, 2> showGoalStar_{};
    std::array<int, 2> areaGoalFrame_{};

    // The card of the regulars
    Text nextBonusNum_;
    int cardFrameY_ = 0;
    bool showRegularBonus_ = false;
    bool ShowsWaiting() const;

    // The card of the campaign, in its place
    bool showPR_ = false;
    Text prName_, prCost_, prMonthText_;
    int prRank_ = 0;
    std::array<int, 4> prImgId_{-1, -1, -1, -1}, prSebFrame_{};
    std::array<bool, 4> showPrLv_{};
    std::array<Text, 4> prLevel_{};
    std::array<Color, 4> prLvColor_{};
    bool showPrUpdate_ = false;
    int prUpdateAlpha_ = 255, prUpdateY_ = 0;
};

/// The way to every feature. It closes with the screen that it has opened, and comes back with the same
/// column open.
class SubFormGameMenuSub : public SubFormGameMenu {
  public:
    /// In a step of the tutorial only that step's entry can be chosen.
    explicit SubFormGameMenuSub(int tutorialId = -1) : tutorialId_(tutorialId) {}

    /// Whether any of its rows would be marked.
    static bool GetMenuNew();

    bool Init() override;
    void Draw(Graphics& g) override;
    bool OnSelectedScrollList(int id) override;
    int GetNextFocusUid(const KeyFocusRect* current, Key::ID keyId) override;
    bool OnClick(Key::ID keyId) override;
    bool OnTouch(CUSTOM_KEY_ID keyId) override;
    void OnDrawClerk(const OnDrawData& data) override;
    void OnDrawCustomer(const OnDrawData& data) override;

  private:
    bool InTutorial() const { return tutorialId_ != -1; }
    bool IsUnderAnother() const;
    bool IsAllowed(int menuId) const;
    Row MakeRow(const MenuData& entry) const;
    void FillMainRows();
    void OpenColumn(int mainIndex);
    /// The one that is chosen. Its row stays pressed.
    void ShowColumn(bool isOpen);
    void ChooseMain(int index);
    void ChooseSub(int index);
    void OpenBuild();
    Ref<TfFormBase> Start(int menuId) const;
    void Await(const Ref<TfFormBase>& child);

    void InitAreaGoal();
    void UpdatePrInfo();
    void InitBonusCard();
    int GetCardRest() const;
    void UpdateMenuPosition();
    void AnimateCards();
    void DrawTutorial(Graphics& g) const;

    static inline int prevMenuId_ = -1;  // the entry of a column that was chosen last

    int tutorialId_;
    int nowMainIndex_ = -1;
    int prUpdateFrame_ = -1;  // since the campaign's card was first seen
};

}  // namespace game
