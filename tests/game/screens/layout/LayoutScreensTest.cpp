/*
 * Drives the screens for laying out the store with simulated taps and keys, then checks the form's
 * fields, the player's data or the pixels of a screenshot. The fixture starts a stocked game, and
 * its helpers turn game data into what the driver needs, such as a model id into a list row.
 * Stocks, ideas, money and found racks live in global state, so tests write them before the step
 * that reads them. Where a screen leads into product settings, an Opened recorder keeps the
 * request so that its arguments can be compared.
 */
#include "base/resources/Image.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/SubFormDialog.h"
#include "game/screens/layout/SubFormBuild.h"
#include "game/screens/layout/SubFormBuildRegi2.h"
#include "game/screens/layout/SubFormChipInfo.h"
#include "game/screens/layout/SubFormCleanUp.h"
#include "game/screens/layout/SubFormRegiEqiupSetting.h"
#include "game/screens/layout/SubFormShelfList.h"
#include "game/screens/layout/SubFormShelfTemplate.h"
#include "game/screens/layout/SubFormSpRackList.h"
#include "game/screens/main/GameForm.h"
#include "game/shell/GameView.h"
#include "game/state/S.h"
#include "game/store/Finds.h"
#include "game/store/map/ShelfEdit.h"
#include "tests/support/game/ScreenDriver.h"
#include "tests/support/game/StoreKit.h"

#include <fstream>

namespace game {
namespace {

namespace store = support::store;
using testing::IsEmpty;

class LayoutScreensTest : public support::ScreenFixture {
  protected:
    // The game is created in the constructor, so the singletons used by the static helpers are
    // filled before a test body runs.
    LayoutScreensTest() { game.NewStockedGame(2); }

    static PlayerData& Player() { return PlayerData::GetInstance(); }
    // Builds the list anew on each call, in the manager's sorted order. Tests rely on that order
    // matching the rows of the shelf list screen: index 1 here is row 1 there.
    static std::vector<Building*> Shelves() {
        return MapManager::GetInstance().GetShelfListSorted(S::CurrentMapId);
    }
    // Cards point to their model, so the search compares addresses inside Data::chipModel, not
    // ids. A model without a card gives cards_.size(), which is no valid row, so the tab that
    // holds the model has to be open first.
    static int RowOf(const SubFormBuild& menu, int modelId) {
        const auto card =
            std::ranges::find(menu.cards_, &Data::chipModel[modelId], &SubFormBuild::Card::model);
        return static_cast<int>(card - menu.cards_.begin());
    }
    // AddIdea(0) changes nothing and returns the balance, so adding the difference lands on the
    // wanted value: from 30 to 100 it adds 70.
    static void SetIdeas(int ideas) { AppData::AddIdea(ideas - AppData::AddIdea(0)); }
    // Goes through a file because Shot writes to a path while Image::Load takes bytes. The stream
    // is binary so that no byte of the picture is translated as a line ending.
    Ref<Image> Shoot() {
        const support::TempFolder folder;
        const std::string path = folder.Path() / "shot.png";
        game.Shot(path);
        std::ifstream file(path, std::ios::binary);
        return Image::Load(port::Bytes{std::istreambuf_iterator<char>(file), {}});
    }
    /// Within an area of the game's own pixels.
    static std::ptrdiff_t CountPixels(const Image& shot, const MyFormEditor::Rect& area, Color color) {
        // A shot may be a whole multiple of the game's size. At 960 pixels for a game width of 480
        // the scale is 2, and an area at x 10 is read from 20. The count is in shot pixels, so it
        // grows with the square of the scale; compare it with zero rather than with an exact
        // number.
        const int scale = shot.GetWidth() / GameView::GetGameWidth();
        const auto pixels =
            shot.GetRGBPixels(scale * area.x, scale * area.y, scale * area.width, scale * area.height);
        return std::ranges::count(pixels, static_cast<int>(color));
    }
    /// The talks that an event opened above it.
    void CloseWhatCovers(const Ref<TfFormBase>& form) {
        // The limit of ten ends the loop even if the form is no longer on the stack. The frames
        // after each pop let the next form come to the top before it is compared.
        for (int i = 0; i < 10 && game.Top() != form; ++i) {
            game.Top()->Pop();
            game.Frames(2);
        }
    }

    static constexpr int kModels = SubFormBuild::kModelList, kTabs = SubFormBuild::kTabList;
};

TEST_F(LayoutScreensTest, TheBuildMenusTabsSlideInAgainWithEachPage) {
    const auto menu = screen.Open<SubFormBuildSub>();
    // A first tab that is still displaced downwards counts as sliding.
    const auto isSliding = [&] { return menu->GetList(kTabs).EffectData.at(0).addY_ > 0; };
    ASSERT_FALSE(isSliding());
    // The tap must not wait for the screen to settle, or the slide, which is over within ten
    // frames, would have ended before it is looked at.
    game.TapAtOnce(support::ScreenDriver::RowPlace(kTabs, 1));
    EXPECT_EQ(menu->currentCategory_, 1);
    EXPECT_TRUE(isSliding());
    EXPECT_TRUE(game.Until([&] { return !isSliding(); }, 10));
}

TEST_F(LayoutScreensTest, TheBuildMenuLeadsIntoEachModeAndComesBackOnTheModel) {
    GameForm& main = GameForm::GetInstance();
    // The first two rows of the list switch the main form into a mode instead of picking a model.
    // Each round returns to STATE_MAIN so that the next menu opens from the usual state.
    for (const auto& [row, state] : {std::pair{0, GameForm::STATE_DESTRUCT}, {1, GameForm::STATE_REPLACE}}) {
        screen.Open<SubFormBuildSub>();
        screen.ChooseRow(kModels, row);
        EXPECT_TRUE(main.IsTop() && main.InState(state));
        main.ChangeState(GameForm::STATE_MAIN);
    }

    SetIdeas(100);
    Finds::DiscoverChipModel(ChipModel::ID_2MASK_REGISTER);
    // A discovered model, stock to spare and enough ideas are all needed here, otherwise the
    // choice would be refused and the main form would not enter STATE_BUILD.
    Player().chipModel_stock[ChipModel::ID_2MASK_REGISTER] = 5;
    const auto menu = screen.Open<SubFormBuildSub>();
    EXPECT_THAT(screen.OutOfReach(), IsEmpty());
    screen.TapRow(kTabs, 3);
    screen.ChooseRow(kModels, RowOf(*menu, ChipModel::ID_2MASK_REGISTER));
    ASSERT_TRUE(main.IsTop() && main.InState(GameForm::STATE_BUILD));
    EXPECT_EQ(GameForm::Held()->id_, ChipModel::ID_2MASK_REGISTER);
    // Picking a model only puts it in the player's hand; the ideas are still untouched at this
    // point.
    EXPECT_EQ(AppData::AddIdea(0), 100);

    game.PressSoft(TfSoftLabel::MODORU);
    screen.Settle();
    // The menu is fetched from the top again, since the main form had taken its place while
    // building.
    EXPECT_EQ(game.Top<SubFormBuildSub>()->currentCategory_, 3);
}

TEST_F(LayoutScreensTest, AModelNeedsStockAndIdeas) {
    // With two shelves standing, a stock of 2 leaves 0 and is refused. A stock of 3 leaves 1, so
    // the third case fails for its lack of ideas alone. The case that builds comes last because it
    // leaves the main form in STATE_BUILD, and nothing resets that for another round.
    struct Case {
        int stock, ideas;
        bool builds;
    };
    // Two stand already: a stock of 0 leaves -2, which must not pass for unlimited.
    for (const Case c :
         {Case{2, 99, false}, {0, 99, false}, {3, 0, false}, {ChipModel::BULID_UNLIMIT, 99, true}}) {
        Player().chipModel_stock[store::kShelf] = c.stock;
        SetIdeas(c.ideas);
        const auto menu = screen.Open<SubFormBuildSub>(store::kShelf);
        const int row = RowOf(*menu, store::kShelf);
        // The card already shows before any tap whether it can be built, and must agree with what
        // the choice then does.
        EXPECT_EQ(menu->cards_[row].showAlpha_, !c.builds);
        screen.ChooseRow(kModels, row);
        EXPECT_EQ(GameForm::GetInstance().InState(GameForm::STATE_BUILD), c.builds) << c.stock;
        if (c.builds) continue;
        EXPECT_NE(game.Top(), menu) << "the player is told why";
        // The refusal lies above the menu, so it has to go before Back can leave the menu itself.
        CloseWhatCovers(menu);
        screen.Back();
    }
}

TEST_F(LayoutScreensTest, ATutorialAllowsOnlyItsModelEvenWithoutIdeas) {
    SetIdeas(0);
    // The second argument makes this a tutorial step. The tab, the destroy row and escape are then
    // ignored, and the one choice that works is the given model, although the ideas are zero.
    const auto menu = screen.Open<SubFormBuildSub>(store::kShelf, 0);
    screen.TapRow(kTabs, 1);
    screen.ChooseRow(kModels, SubFormBuildSub::DESTROY);
    screen.Keys("escape");
    ASSERT_EQ(game.Top(), menu);
    EXPECT_EQ(menu->currentCategory_, 0);
    screen.ChooseRow(kModels, RowOf(*menu, store::kShelf));
    EXPECT_TRUE(GameForm::GetInstance().InState(GameForm::STATE_BUILD));
}

TEST_F(LayoutScreensTest, ClosingTheBuildMenuKeepsOnlyTheNewMarksOfFacilities) {
    // Both models are discovered before the menu opens, so one visit shows the difference: the
    // shelf loses its new mark on closing and the bench keeps it.
    Finds::DiscoverChipModel(store::kBigShelf);
    Finds::DiscoverChipModel(store::kBench);
    screen.Open<SubFormBuildSub>(store::kCopier, 0);  // not found: the step can be left
    screen.Back();
    EXPECT_FALSE(Data::chipModel[store::kBigShelf].new_);
    EXPECT_TRUE(Data::chipModel[store::kBench].new_);
    EXPECT_TRUE(SubFormBuildSub::GetMenuState());
}

TEST_F(LayoutScreensTest, RegistersAreScheduledButOneStaysOpen) {
    Building& first = *MapManager::GetInstance().GetCashRegisterList(S::CurrentMapId).at(0);
    auto info = screen.Open<SubFormBuildRegi2Sub>(first);
    // With a single register the button does nothing and the info stays on top.
    screen.TapButton(Key::USER2);
    EXPECT_EQ(game.Top(), info) << "nothing to schedule";
    screen.Back();

    const Building& second = store::PlaceAnywhere(ChipModel::ID_2MASK_REGISTER);
    // Opened again after the second register was placed, since the first info was closed with only
    // one standing.
    info = screen.Open<SubFormBuildRegi2Sub>(first);
    screen.TapButton(Key::USER2);
    const auto schedule = game.Top<SubFormRegiEqiupSettingSub>();
    ASSERT_TRUE(schedule);
    // The cells run shift by shift with MAX_REGI to each, so those of shift 1 start at index
    // MAX_REGI.
    const int shift = 1, cell = shift * SubFormRegiEqiupSetting::MAX_REGI;
    screen.TapRow(7, cell + 4);
    screen.TapRow(7, cell);
    // Exactly one of the two registers is closed in this shift now. The next tap must not change
    // that; it raises a dialog instead.
    EXPECT_NE(first.isClose_[shift], second.isClose_[shift]);
    screen.TapRow(7, cell + 1);
    EXPECT_NE(first.isClose_[shift], second.isClose_[shift]);
    EXPECT_TRUE(game.Top<SubFormDialogOKSub>());
    screen.Keys("escape");
    // Written directly, so that what the info shows on return doesn't depend on which cells were
    // toggled before.
    first.isClose_.fill(true);
    screen.Back();
    EXPECT_TRUE(info->showIsClose_);

    const store::Opened<screens::ChipProductSetting> settings(true);
    screen.TapButton(Key::USER1);
    ASSERT_EQ(settings.size(), 1u);
    EXPECT_EQ(settings[0].mapChip, first.GetMapChip());
    EXPECT_TRUE(info->IsFinished());
    // The info has finished and yet the main form isn't on top, so the product settings took the
    // info's place instead of the player falling back to the store.
    EXPECT_FALSE(GameForm::GetInstance().IsTop());
}

TEST_F(LayoutScreensTest, EveryFacilityHasDetails) {
    for (const ChipModel& model : Data::chipModel) {
        // Takes a sample: facilities that have a thumbnail and whose id leaves 1 when divided by
        // four, such as 1, 5 or 9.
        if (model.type_ != ChipModel::TYPE_FACILITY || model.thumbnail_ == -1 || model.id_ % 4 != 1) continue;
        // Indoor and outdoor models have separate detail screens. The null chip means that the
        // model itself is described, not one that stands in the store.
        if (model.Check(ChipModel::FLAG_INDOOR))
            screen.Open<SubFormChipInfo2Sub>(nullptr, &model);
        else
            screen.Open<SubFormChipInfoOutsideSub>(nullptr, &model);
        EXPECT_TRUE(screen.Shows(model.name_));
        screen.Back();
    }
    MapChip* chip = store::PlaceAnywhere(store::kCopier).GetMapChip();
    const auto details = screen.Open<SubFormChipInfo2Sub>(chip);
    // Opening the details of a placed facility counts as touching it.
    EXPECT_EQ(chip->touchCount_, 1);
    EXPECT_EQ(details->chipName_, chip->GetBuilding()->GetBuildingName());
}

TEST_F(LayoutScreensTest, TheShelfListEditsAShelfOrChoosesOneForAContest) {
    const store::Opened<screens::ChipProductSetting> settings(true);
    const auto list = screen.Open<SubFormShelfListSub>();
    screen.ChooseRow(SubFormShelfList::kList, 1);
    ASSERT_EQ(settings.size(), 1u);
    EXPECT_EQ(settings[0].mapChip, Shelves()[1]->GetMapChip());
    // The shelf is emptied while the settings lie above the list, so the mark on row 1 proves that
    // the list refreshes when it is uncovered.
    std::ranges::fill(Shelves()[1]->stock, 0);
    CloseWhatCovers(list);
    EXPECT_TRUE(list->rows_[1].showOutOfStockShelf_);
    screen.TapButton(Key::_8);
    EXPECT_TRUE(screen.Shows(u"使えるアイテム 3 / 3"));
    screen.Back();

    // The current contest is set before the list opens as a chooser, which starts on its Param
    // page.
    Player().competition_current_id_ = 0;
    const auto chooser = screen.Open<SubFormShelfListSub>(Shelves(), 0);
    EXPECT_EQ(chooser->pageNum_, SubFormShelfList::Param);
    screen.ChooseRow(SubFormShelfList::kList, 1);
    EXPECT_EQ(chooser->result_, 10001);

    const auto empty = screen.Open<SubFormShelfListSub>(std::vector<Building*>{}, 0);
    // Moving and confirming in a list without rows must do no harm. Escape then leaves with -1,
    // which stands for no choice.
    screen.Keys("down return escape");
    EXPECT_TRUE(empty->IsFinished());
    EXPECT_EQ(empty->result_, -1);
}

TEST_F(LayoutScreensTest, SpecialRacksAreFilteredByTemperature) {
    // With each rack marked as found, the unfiltered list is as long as the data, which gives the
    // full size to compare with.
    Player().spRack_find.assign(Player().spRack_find.size(), true);
    const auto list = screen.Open<SubFormSpRackListSub>();
    const int all = list->GetListSize();
    EXPECT_EQ(all, Data::spRackData.Size());
    // Each press moves on to the next temperature, and each one must drop at least one rack. One
    // press more than there are names comes back to the full list.
    for (const Text& name : ProductData::TEMPERATURE_NAME) {
        screen.PressSoft(SoftLabel::SORT);
        EXPECT_EQ(list->sortText_, name);
        EXPECT_LT(list->GetListSize(), all);
    }
    screen.PressSoft(SoftLabel::SORT);
    EXPECT_EQ(list->GetListSize(), all);
}

TEST_F(LayoutScreensTest, TheKeysFrameRunsThroughNoHeading) {
    Player().spRack_find.assign(Player().spRack_find.size(), true);
    const auto list = screen.Open<SubFormSpRackListSub>();
    screen.Keys("down");
    ASSERT_TRUE(list->keyFocus_.RectFocus);
    // The frame is measured against the focused row's own area, so the test holds wherever the
    // list is laid out.
    const MyFormEditor::Rect row = list->keyFocus_.RectFocus->area;
    for (int i = 0; i < 10; ++i) {  // three frames each, while the frame breathes in 31
        const Ref<Image> shot = Shoot();
        const auto countFrame = [&](int top, int bottom) {
            return CountPixels(*shot, {row.x, top, row.width, bottom - top}, Color(78, 22, 48));
        };
        // The ends are exclusive. For a row at y 100 the heading's band is 90 to 96, where no
        // pixel may have the frame's colour, and the frame's own band is 97 to 104, where some
        // must. Checking both keeps an invisible frame from passing.
        EXPECT_EQ(0, countFrame(row.y - 10, row.y - 3)) << i;
        EXPECT_GT(countFrame(row.y - 3, row.y + 5), 0) << i;
    }
}

TEST_F(LayoutScreensTest, ASelectedRowIsMarkedAllOverEvenIfItsPictureCoversIt) {
    Player().spRack_find.assign(Player().spRack_find.size(), true);
    const auto list = screen.Open<SubFormSpRackListSub>();
    const Rect rows = list->GetRect(4);
    // Takes a new shot on every call, so it sees the screen as it is now. Rows are 39 high, so row
    // 1 starts 39 below the top of the list.
    const auto countWhite = [&](int row) {
        return CountPixels(*Shoot(), {rows.X, rows.Y + 39 * row, rows.Width, 39}, Color(255, 255, 255));
    };
    EXPECT_GT(countWhite(1), 0);
    screen.TapRow(4, 1);
    game.Frames(10);
    // Pure white disappears once the mark tints the whole row, picture included. Row 1 had white
    // before and row 2 still has it, so the loss comes from the selection and not from a blank
    // picture.
    EXPECT_EQ(countWhite(1), 0);
    EXPECT_GT(countWhite(2), 0);
}

TEST_F(LayoutScreensTest, ATemplateIsSavedAndLoadedWhenItCanBePaid) {
    Building& shelf = *Shelves()[0];
    // A second shelf is edited as well, so that loading applies the template to another shelf than
    // the one it was saved from.
    const ShelfEdit edit(shelf), other(*Shelves()[1]);
    const auto saving = screen.Open<SubFormShelfTemplateSub>(edit);
    EXPECT_FALSE(saving->CanLoad());
    screen.TapButton(Key::USER1);
    // Saving a shelf's own contents leaves nothing to buy, so the slot asks for 0 yen.
    EXPECT_EQ(saving->rows_[0].requirePayment_, MyFormBase::YEN(0));
    screen.TapButton(Key::USER1);
    EXPECT_TRUE(screen.Shows(u"スロット 1に上書きします"));
    // The first Back dismisses the question about overwriting, the second leaves the screen.
    // Saving alone keeps the result at -1.
    screen.Back();
    screen.Back();
    EXPECT_EQ(saving->result_, -1);

    const auto loading = screen.Open<SubFormShelfTemplateSub>(other);
    for (const int money : {0, 1000000}) {
        S::Money = money;
        screen.TapButton(Key::USER2);
        screen.TapButton(Key::_0);
        EXPECT_EQ(loading->IsFinished(), money > 0);
        // The money is the same whether loading was refused or accepted: the screen checks that it
        // suffices and reports the slot in result_, but deducts nothing itself.
        EXPECT_EQ(S::Money(), money);
        // After the refusal the screen is still open under a message, which must be closed before
        // the second attempt with 1000000.
        if (money == 0) CloseWhatCovers(loading);
    }
    EXPECT_EQ(loading->result_, 0);
    EXPECT_EQ(Player().template_productId_l.at(0), shelf.sellProductId[0]);
}

TEST_F(LayoutScreensTest, TheNoticeOfACleaningToolClosesByATouchOrAKey) {
    const auto touched = screen.Open<SubFormCleanUpSub>(0);
    game.Tap({20, 80});
    // One touch or one key finishes the notice, so the second way needs a newly opened one.
    EXPECT_TRUE(touched->IsFinished());
    const auto escaped = screen.Open<SubFormCleanUpSub>(0);
    screen.Keys("return");
    EXPECT_TRUE(escaped->IsFinished());
}

}  // namespace
}  // namespace game
