#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/store/business/BuildCatalogue.h"

#include <vector>

namespace game {

class SubFormBuild : public SubFormEx {
  public:
    static constexpr int CUSTOMKEY_CATEGORY = 1000;
    static constexpr short kTabList = 8, kModelList = 4;

    struct Tab {
        Text categoryName_;
        int categorySebFrame_ = 0, availableChip_ = 0;
        bool showCategoryNew_ = false;
    };
    struct Card {
        ChipModel* model = nullptr;  // null for demolishing and moving
        int imageId_ = 0;
        Text chipName_;
        int listAlpha_ = 255;
        bool showAlpha_ = false;  // it can't be built now
        bool showNew_ = false, showMaxInStore_ = false, showTempIcon_ = false, showIdeaIcon_ = false;
        int buildNumLeft_ = 0, tempIconSebFrame_ = 0;
        Text availableProductNum_ = u"", buildCost_ = u"";
        Color priceColor_{0, 0, 0};
    };

    SubFormBuild();

    int GetCategoryFrame(int tab) const { return tab == currentCategory_ ? 1 : 0; }
    virtual void OnDrawTutorial(const OnDrawData& /*data*/) {}
    /// Over the band behind a model's name.
    virtual void OnDrawChipModel(const OnDrawData& /*data*/) {}

    std::vector<Tab> tabs_;
    std::vector<Card> cards_;
    int currentCategory_ = 0;
    Text inStoreNum_ = u"-";
};

/// The build menu. What is chosen puts the main screen into that mode; nothing is paid here.
class SubFormBuildSub : public SubFormBuild {
  public:
    /// The first rows of the first category.
    static constexpr int DESTROY = 0, MOVE_CHIP = 1, OFFSET_INDEX = 2;

    /// It opens on that model. In a tutorial nothing else can be chosen.
    explicit SubFormBuildSub(int chipModelId = -1, int tutorialId = -1);

    static bool GetMenuState() { return BuildCatalogue::GetMenuState(); }
    static int GetAvailableNum() { return BuildCatalogue::GetAvailableNum(); }
    /// What a shelf sells, or the reputation that an outdoor facility brings. Nothing in this game shows it.
    static Text GetChipStatText(int chipId);

    bool Init() override;
    bool Update() override;
    void OnChangeSelectScrollList(int id) override;
    bool OnSelectedScrollList(int id) override;
    void OnFinish() override;
    void OnDrawTutorial(const OnDrawData& data) override;

  private:
    void InitCategoryList();
    void setSelectCategory(int index);
    Card MakeCard(ChipModel& model) const;
    void ChangeCategory(int category);
    /// By the tutorial.
    bool IsBarred(int card) const { return showTutorial_ && card != tutorialIndex; }
    static void ExecInitialEvent(int category);
    /// Tells the player why not.
    bool MayBuild(const ChipModel& model) const;

    std::vector<std::vector<ChipModel*>> buildingList_;  // by category
    int chipModelId_;
    bool showTutorial_;
    int tutorialIndex = -1;  // the row that it points at
};

}  // namespace game
