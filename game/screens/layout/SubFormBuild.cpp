/*
 * Lets the player pick something to build from category tabs and a grid of cards, then puts
 * GameForm into the matching mode. InitCategoryList stores one list of models per tab, and
 * setSelectCategory turns the current one into cards_. A card points to its model, or to null if
 * it stands for demolishing or rearranging. In a tutorial one model is free, the other cards are
 * dimmed, and the tabs are locked.
 */
#include "game/screens/layout/SubFormBuild.h"

#include "base/resources/Seb.h"
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/screens/base/Screen.h"
#include "game/screens/main/GameForm.h"
#include "game/state/Helpers.h"
#include "game/store/map/MapManager.h"
#include "resid/thumbnail.h"

namespace game::layout::build {

using S = SubFormBuild;
using T = S::Tab;
using C = S::Card;
// Also turns the index of a card into its row for scrolling: card 5 lies in row 5 / 2 = 2.
constexpr int kColumns = 2;
// A tab reports firstTouchId plus its index, so the third one arrives as CUSTOMKEY_CATEGORY + 2.
// The handlers tell tabs from cards by this, and the index of a card has to stay below
// CUSTOMKEY_CATEGORY.
constexpr ListStyle kTabs{.id = 1,
                          .columns = 4,
                          .cellW = 53,
                          .cellH = 30,
                          .items = Rows<&S::tabs_>,
                          .firstTouchId = S::CUSTOMKEY_CATEGORY,
                          .oneTouch = true,
                          .opening = true,
                          .drawEffect = false};
constexpr Color kCardLine{168, 168, 168};
constexpr ListStyle kCards{.columns = kColumns,
                           .rows = 3,
                           .cellW = 114,
                           .cellH = 60,
                           .items = Rows<&S::cards_>,
                           .autoSelect = false,
                           .effectSize = 1,
                           .frame = kCardLine,
                           .cell = {197, 197, 197},
                           .cellLine = kCardLine,
                           .barGap = 2,
                           .bar = kGreenBar};

// clang-format off
constexpr Element kElements[] = {
  Window(22, {2, LT, 0, 0, 240, 236}, Kit::WINDOW_BASE03).Cancel(),
    List(S::kTabList, {22, LT, 4, 1}, kTabs),
      Sprite(21, {S::kTabList, LT, 0, 0, 53, 30}, UiSeb::TAB_NARROW).Frame(Var<&S::GetCategoryFrame>),
        Sprite(28, {21, CT, 1, 2, 16, 16}, IconSeb::BUILD_SMALL).Frame(Var<&T::categorySebFrame_>),
        TextBox(6, {21, CB, 0, -1, 48, 12}, u"<0>", {11, kWhite}).Args(Var<&T::categoryName_>).Outline(kDark),
        Panel(66, {21, LT, 1, 3, 17, 13}, Win::NINE_SLICE_05),
          TextBox(67, {66, CM, 0, 0, 14, 12}, u"<0>", {10}).Args(Var<&T::availableChip_>).Outline({247, 216, 129}),
        Sprite(75, {21, RT, 3, 2, 24, 12}, GameSeb::NEWMARK00).Every(1).If(Var<&T::showCategoryNew_>),
    Panel(17, {22, CB, 0, -2, 234, 22}, Win::NINE_SLICE_03),
      TextBox(20, {17, RM, -8, 0, 40, 19}, u"<0>", {12, kWhite, RM}).Args(Var<&S::inStoreNum_>).Outline(kDark),
      TextBox(81, {17, LM, 135, 0, 50, 19}, u"設置数", {12, kGold, RM}).Outline(kDark),
    List(S::kModelList, {22, CT, -3, 31}, kCards).DrawFront(Call<&S::OnDrawTutorial>),
      Panel(19, {S::kModelList, LM, 1, 0, 112, 59}, Win::NINE_SLICE_09).Alpha(Var<&C::listAlpha_>),
        Group(72, {19, LM, 0, 0, 112, 59}).Clip(1),
          Sprite(15, {72, CM, -9, -4, 120, 85}, Res::RESTHUMBNAIL_SEB::THUMB).Pic(Var<&C::imageId_>),
          Box(73, {72, CM, 0, 0, 112, 59}, kDark).Alpha(64).If(Var<&C::showAlpha_>),
        Box(10, {19, CB, 0, -1, 110, 12}, {250, 250, 250}).Alpha(215).Draw(Call<&S::OnDrawChipModel>),
        TextBox(11, {19, LB, 3, 0, 63, 14}, u"<0>", {8, {86, 86, 86}, LM}).Args(Var<&C::chipName_>),
        Sprite(36, {19, LT, 2, 3, 24, 12}, GameSeb::NEWMARK00).Every(1).If(Var<&C::showNew_>),
        Number(64, {19, LT, 110, 37}, NumSeb::NUM_6X8_B, RT, Var<&C::buildNumLeft_>).Prefix(u"p").If(Var<&C::showMaxInStore_>),
      Image(85, {S::kModelList, LT, 64, 0, 50, 32}, Win::BUILD_BALLON_0).If(Var<&C::showTempIcon_>),
        Box(86, {85, CT, 0, 3, 44, 12}, kTeal),
        Sprite(84, {85, LT, 6, 4, 14, 14}, IconSeb::SHELF_ICON_00).Frame(Var<&C::tempIconSebFrame_>),
        TextBox(79, {85, RM, -5, -7, 26, 12}, u"商品", {8, kWhite, RM}).Outline(kDark),
        TextBox(87, {85, RM, -5, 4, 26, 11}, u"<0>", {10, kBlack, RM}).Args(Var<&C::availableProductNum_>),
      Sprite(68, {S::kModelList, LB, 76, -2, 14, 14}, IconSeb::ICON_PITOGRAPH).Frame(1).If(Var<&C::showIdeaIcon_>),
      TextBox(13, {S::kModelList, RB, -3, -2, 24, 12}, u"<0>", {10, kBlack, RM}).Args(Var<&C::buildCost_>).Tint(Var<&C::priceColor_>).If(Var<&C::showIdeaIcon_>),
};
// clang-format on
constexpr Layout kLayout =
    For<S>({.name = u"SubFormBuild", .elements = kElements, .firstFocus = S::kModelList});

/// Of the cards that a tutorial doesn't allow.
constexpr int kDimmed = 192;

}  // namespace game::layout::build

namespace game {

SubFormBuild::SubFormBuild() : SubFormEx(layout::build::kLayout) {}

// Only whether tutorialId is -1 matters here. The model that the tutorial wants comes from
// chipModelId.
SubFormBuildSub::SubFormBuildSub(int chipModelId, int tutorialId)
    : chipModelId_(chipModelId), showTutorial_(tutorialId != -1) {}

// The order matters: the check of the tutorial needs the lists, and the cards need its outcome,
// since MakeCard takes price and dimming from showTutorial_.
bool SubFormBuildSub::Init() {
    Trace(u"INIT");
    InitCategoryList();
    const ChipModel* wanted = Data::chipModel.Find(chipModelId_);
    // Without a model, or with a category outside the tabs, the first tab opens. This also keeps
    // the index into buildingList_ below within range.
    const int category = wanted && wanted->category_ < std::ssize(tabs_) ? std::max(wanted->category_, 0) : 0;
    // A step that can't be done mustn't lock the player in.
    showTutorial_ = showTutorial_ && wanted && std::ranges::count(buildingList_[category], wanted) > 0 &&
                    BuildCatalogue::HasStockLeft(*wanted);
    // Cleared only once the step is known to be possible, because the player would miss this key
    // if it weren't.
    if (showTutorial_) defaultSoftId2_ = SoftLabel::NONE;
    SubFormBuild::Init();
    setSelectCategory(category);
    GetList(kTabList).SetSelectId(category);

    const auto card = std::ranges::find(cards_, wanted, &Card::model);
    // The test of wanted isn't spare: a null pointer would match the demolish card, whose model is
    // null too.
    if (!wanted || card == cards_.end()) return true;
    const int row = static_cast<int>(card - cards_.begin());
    GetList(kModelList).SetScroll(row / layout::build::kColumns);
    GetList(kModelList).SetKeyFocusId(row);
    // From now on Update holds the scroll position and OnDrawTutorial draws the arrow.
    if (showTutorial_) tutorialIndex = row;
    return true;
}

// Tab, list and category share one index, so the names in Define::BUILDING_CATEGORY have to stand
// in the order of the category numbers.
void SubFormBuildSub::InitCategoryList() {
    tabs_.clear();
    buildingList_.clear();
    for (const Text& name : Define::BUILDING_CATEGORY) {
        const int category = static_cast<int>(tabs_.size());
        Tab tab{name, category};
        for (const ChipModel* model :
             buildingList_.emplace_back(BuildCatalogue::createBuildingList(category))) {
            // Adds 0 or 1, so a tab with six models of which four can be built shows 4. One new
            // model is enough to mark the whole tab as new.
            tab.availableChip_ += BuildCatalogue::IsBuildable(*model);
            tab.showCategoryNew_ = tab.showCategoryNew_ || model->new_;
        }
        tabs_.push_back(tab);
        Trace(u"category_", category, u" list count : ", buildingList_.back().size());
    }
}

// Builds the cards anew, so pointers or indices into the old cards_ are worthless after this call.
void SubFormBuildSub::setSelectCategory(int index) {
    currentCategory_ = index;
    // No card of the new tab has been chosen yet. OnChangeSelectScrollList puts the number in.
    inStoreNum_ = u"-";
    cards_.clear();
    if (index == ChipModel::CATEGORY_INSIDE) {
        // The tutorial's model is never one of these two cards, so both are dimmed while it runs.
        const int alpha = showTutorial_ ? layout::build::kDimmed : 255;
        // Without a model, the two cards can only be told apart by position. OnSelectedScrollList
        // compares the index with DESTROY, so their order mustn't change.
        cards_.push_back({nullptr, Res::RESTHUMBNAIL_IMG::DEMOLISH, u"撤去", alpha});
        cards_.push_back({nullptr, Res::RESTHUMBNAIL_IMG::REARRANGE, u"配置替え", alpha});
    }
    for (ChipModel* model : buildingList_[index])
        cards_.push_back(MakeCard(*model));
    InitScrollList();
    if (index == ChipModel::CATEGORY_INSIDE) GetList(kModelList).SetKeyFocusId(OFFSET_INDEX);
}

// Two effects can meet on one card: the alpha of 192 marks what the tutorial bars, and the dark
// box marks what can't be paid for or has run out. A price of 1200 reads x1,200, in red if the
// ideas don't suffice, while the tutorial's model is labelled free.
SubFormBuild::Card SubFormBuildSub::MakeCard(ChipModel& model) const {
    const bool isFree = showTutorial_ && model.id_ == chipModelId_, isBarred = showTutorial_ && !isFree;
    const bool canPay = isFree || AppData::CheckIdea(model.build_price_);
    const bool isShelf = model.type_ == ChipModel::TYPE_SHELF;
    // BULID_UNLIMIT stands for no limit and hides the number. 0 darkens the card.
    const int left = MapManager::GetInstance().GetBuildingStock(model.id_, S::CurrentMapId);
    return {.model = &model,
            .imageId_ = model.thumbnail_,
            .chipName_ = model.name_,
            .listAlpha_ = isBarred ? layout::build::kDimmed : 255,
            .showAlpha_ = !canPay || left == 0,
            .showNew_ = model.new_,
            .showMaxInStore_ = left != ChipModel::BULID_UNLIMIT,
            .showTempIcon_ = isShelf,
            .showIdeaIcon_ = model.build_price_ > 0,
            .buildNumLeft_ = left,
            .tempIconSebFrame_ = std::max(model.GetShelfTempSebFrame(), 0),
            .availableProductNum_ = isShelf ? Comma(BuildCatalogue::GetSellableNum(model)) : Text(u""),
            .buildCost_ = isFree ? Text(u"無料") : u"x" + Comma(model.build_price_),
            .priceColor_ = canPay ? layout::kBlack : layout::kRed};
}

Text SubFormBuildSub::GetChipStatText(int chipId) {
    const ChipModel& model = Data::chipModel[chipId];
    if (chipId >= ChipModel::START_ID_TYPE_OUTDOOR) return LT(u"評判 +<0>", model.topic_up_);
    // A single space means that no type has been added yet, so the first gets no slash. Two types
    // A and B give " A / B", and a chip that isn't a shelf keeps the space alone.
    Text text = u" ";
    if (model.type_ != ChipModel::TYPE_SHELF) return text;
    for (const int type : model.SellTypes())
        text = Concat(text, text == u" " ? u"" : u" / ", LT(Data::typeData[type].name_));
    return text;
}

bool SubFormBuildSub::Update() {
    SubFormBuild::Update();
    // Set again after each update of the base class, so the card that the tutorial points at can't
    // be scrolled away.
    if (tutorialIndex != -1) GetList(kModelList).SetScroll(tutorialIndex / layout::build::kColumns);
    return true;
}

// --- Choosing ----------------------------------------------------------------------------------------------

void SubFormBuildSub::OnChangeSelectScrollList(int id) {
    Trace(u"Change ", id);
    // Both lists report here. Values from CUSTOMKEY_CATEGORY up are tabs, and lower ones are
    // indices into cards_.
    if (id >= CUSTOMKEY_CATEGORY) return ChangeCategory(id - CUSTOMKEY_CATEGORY);
    if (IsBarred(id)) return;
    const ChipModel* model = port::At(cards_, id).model;
    // The cards for demolishing and rearranging have no count to show.
    if (!model) return;
    ExecInitialEvent(currentCategory_);
    inStoreNum_ = Comma(MapManager::GetInstance().GetTotalBuilding(model->id_, S::CurrentMapId));
}

void SubFormBuildSub::ChangeCategory(int category) {
    // Choosing the open tab again would rebuild the cards for nothing, and in a tutorial the
    // wanted card has to stay in view.
    if (category == currentCategory_ || showTutorial_) return;
    AppData::PlaySe(SoundDefine::ChangeTab);
    setSelectCategory(category);
}

void SubFormBuildSub::ExecInitialEvent(int category) {
    if (category == ChipModel::CATEGORY_FACILITY) ScriptEvent::ExecEvent(EventData::INIT_INDOOR);
    if (category == ChipModel::CATEGORY_OUTSIDE) ScriptEvent::ExecEvent(EventData::INIT_OUTDOOR);
}

// Stock is checked first, so a model that has run out brings the warning and no demand for ideas.
// In a tutorial the price is skipped altogether.
bool SubFormBuildSub::MayBuild(const ChipModel& model) const {
    if (BuildCatalogue::HasStockLeft(model)) return showTutorial_ || AppData::DemandIdea(model.build_price_);
    AppData::PlaySe(SoundDefine::Warn);
    ScriptEvent::ExecEvent(EventData::CHIP_OUT_OF_STOCK, LT(model.name_));
    return false;
}

bool SubFormBuildSub::OnSelectedScrollList(int id) {
    Trace(u"touch! ID : ", id);
    if (id >= CUSTOMKEY_CATEGORY) {
        ChangeCategory(id - CUSTOMKEY_CATEGORY);
        return false;
    }
    // Has to come before MayBuild, which asks no price of whatever reaches it during a tutorial.
    if (IsBarred(id)) return false;
    GameForm& main = GameForm::GetInstance();
    if (ChipModel* model = port::At(cards_, id).model) {
        // A refusal leaves the form open, so the player can choose something else.
        if (!MayBuild(*model)) return false;
        main.BuildMode(model);
    } else if (id == DESTROY) {
        main.DestructMode();
    } else {
        // Of the cards without a model, only the one for rearranging is left here.
        main.ReplaceMode(nullptr);
    }
    AppData::PlaySe(SoundDefine::ClickButton);
    Pop(false);
    // The mode has been set above, so GameForm is ready for it when it becomes the current form.
    formMan_->ChangeCurrentForm(apdat_->gameForm_);
    return true;
}

/// Facilities stay new until one has been built.
void SubFormBuildSub::OnFinish() {
    // The flags belong to the shared models, so this also clears them in tabs that were never
    // opened.
    for (ChipModel& model : Data::chipModel) {
        if (model.category_ != ChipModel::CATEGORY_FACILITY && model.category_ != ChipModel::CATEGORY_OUTSIDE)
            model.new_ = false;
    }
}

void SubFormBuildSub::OnDrawTutorial(const OnDrawData& data) {
    if (tutorialIndex == -1) return;
    const MyFormEditor::Rect cell = GetList(kModelList).GetCell(tutorialIndex);
    Seb& arrow = *Res::GetSeb(Res::RESICON_SEB::INDUCTION_ANIME_UP);
    // The arrow is drawn at the middle of the cell, 4 above its lower edge. A cell of 114 by 60 at
    // (0, 60) gives (57, 116), counted from the list's corner. The remainder makes the animation
    // start over after its last frame.
    arrow.Draw(data.g_, data.x_ + cell.x + cell.width / 2, data.y_ + cell.y + cell.height - 4,
               loopCounterEx_ % arrow.GetMaxFrame());
}

}  // namespace game
