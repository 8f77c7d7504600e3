/*
 * Draws the information bar at the bottom of the main view and the popularity box above its
 * corner. DrawBottomInfo finds the building under the cursor, sets the number of lines, has
 * Measure work out line_, left_ and right_, and then picks one content: a building, a question, a
 * person, a remark or the day's business. The order matters, because Top and Measure depend on
 * totalBottomInfo and the drawing methods on the measured boxes. Texts with numbers go through
 * captions_, one slot for each place.
 */
#include "game/screens/main/BottomBar.h"

#include "framework/world/WorldComponent.h"
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/main/GameForm.h"
#include "game/screens/main/MainDrawing.h"
#include "game/shell/GamePad.h"
#include "game/shell/GameView.h"
#include "game/shell/ResourceManagerExtension.h"
#include "game/shell/Util.h"
#include "game/state/S.h"
#include "game/store/AppDraw.h"
#include "game/store/Topics.h"
#include "game/store/business/DemandManager.h"
#include "game/store/map/GameMap.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/Customer.h"
#include "resid/com.h"
#include "resid/icon.h"
#include "resid/product.h"
#include "resid/uisozai.h"
#include "resid/window.h"

namespace game {
namespace {

constexpr int kBarBlue = Color(66, 133, 225), kNameBlue = Color(0, 112, 192);
constexpr int kSoftKeyHeight = 47;  // with its plate, where it lies over the view
constexpr int kTurnFrames = 30;     // for which each of a shelf's two texts shows

const Seb& BottomSheet() {
    return *Res::GetSeb(Res::RESWINDOW_SEB::INFO_BAR_SPSHELF);
}

// Decides two things that must agree: whether the bar gets a second line, and whether DrawBuilding
// uses it.
bool SellsGoods(const Building& building) {
    return building.IsShelf() || building.IsRegiEquipment();
}

// Takes the box by value and moves the copy up; 0 lines leaves it where it is.
Rect Raised(Rect box, int lines) {
    box.Y -= BottomBar::LINE_HEIGHT * lines;
    return box;
}

void DrawBestMark(Graphics& g, int x, int y) {
    g.DrawImage(Res::GetImage(Res::RESCOM_IMG::BEST_SMALL), x, y);
}

}  // namespace

// Depends on totalBottomInfo: with two lines the top is one LINE_HEIGHT higher.
int BottomBar::Top() const {
    const int safe = GameView::GetInstance()->GetBezellessSafeArea().Bottom;
    return GameView::GetGameHeight() - safe - LINE_HEIGHT * totalBottomInfo;
}

// Where soft keys lie over the view, their plate of 47 pixels sets the corner, whatever the number
// of lines.
int BottomBar::CornerTop() const {
    const GamePad* pad = GamePad::GetInstance();
    return pad && pad->IsOverlapStyle() ? GameView::GetGameHeight() - kSoftKeyHeight : Top();
}

// The box stands directly on the corner, so its own height is subtracted.
int BottomBar::BoxTop() const {
    return CornerTop() - Res::GetSeb(Res::RESUISOZAI_SEB::UNDER_POPULARITY)->GetSprite(0, 0).H;
}

// Passes the address of the source's characters, the value and a maker of the finished text to the
// slot. The address tells different captions in one slot apart: LEFT serves both the visitors and
// a clerk's level. The result is a reference, which the callers here draw at once.
const Text& BottomBar::Count(Slot slot, const Text& source, std::int64_t value) {
    return captions_[slot].Of(source.View().data(), value, 0,
                              [&] { return Language::LT(source, Util::Comma(value)); });
}

const Text& BottomBar::Money(Slot slot, const Text& source, std::int64_t value) {
    return captions_[slot].Of(source.View().data(), value, 0,
                              [&] { return Language::LT(source, MyFormBase::YEN(value)); });
}

// Lays out the lowest line and its two halves; Raised derives the upper line from them. Keys that
// lie over the view take their widths from both ends. Call it after totalBottomInfo is set.
void BottomBar::Measure() {
    const GamePad* pad = GamePad::GetInstance();
    const bool hasKeysBeside = pad && pad->IsOverlapStyle();
    const int left = hasKeysBeside ? pad->LeftSoftRect.Width : 0;
    const int right = hasKeysBeside ? pad->RightSoftRect.Width : 0;
    // Top moves up by one line height for each line and the second term moves down again, so line_
    // is the lowest line with one line or with two.
    line_ = {left, Top() + LINE_HEIGHT * (totalBottomInfo - 1), GameView::GetGameWidth() - left - right,
             LINE_HEIGHT};

    constexpr int kPadding = 6;
    // A line of 240 gives 114, raised to 116; one of 300 gives 144; one of 400 gives 194, cut to
    // 146.
    const int kRightWidth = std::clamp(line_.Width / 2 - kPadding, 116, 146);
    right_ = {line_.Right() - kPadding - kRightWidth, line_.Y, kRightWidth, LINE_HEIGHT};
    // Ends 2 pixels before the right half. In a line of 240 from x 0, right_ starts at 118 and
    // left_ covers 6 to 116.
    left_ = {line_.X + kPadding, line_.Y, right_.X - line_.X - kPadding - 2, LINE_HEIGHT};
}

void BottomBar::DrawBottomInfo(Graphics& g) {
    const bool running = form_.InState(GameForm::STATE_MAIN);
    const bool placing = form_.IsBuilding() && !form_.InState(GameForm::STATE_DESTRUCT);
    // While the game runs the saved cursor counts, otherwise that of the builder. A rival's chip
    // is treated as no building.
    const MapChip* chip = running ? GameForm::SavedCursorChip() : form_.builder_.GetCursorChip();
    const Building* building = chip && !chip->isRival() ? chip->GetBuilding() : nullptr;
    // Set before the early return, so Top and CornerTop match the current building even when no
    // bar is drawn.
    totalBottomInfo = building && SellsGoods(*building) ? 2 : 1;
    // Outside the running game and placing, the bar appears just for a building that sells goods,
    // a register or a facility.
    if (!running && !placing &&
        !(building &&
          (SellsGoods(*building) || building->IsRegister() || building->Type() == ChipModel::TYPE_FACILITY)))
        return;

    Measure();
    GameView::Cover(g, {line_.X, Top(), line_.Width, LINE_HEIGHT * totalBottomInfo});
    const Seb& sheet = BottomSheet();
    // What is left between the two end pieces; held at 0 for a line narrower than both together.
    const int middle = std::max(line_.Width - sheet.GetSprite(0, 0).W - sheet.GetSprite(0, 2).W, 0);
    drawing::Bar(g, sheet, {line_.X, line_.Y + 1}, middle);  // the screen may end within a unit
    for (int line = 0; line < totalBottomInfo; ++line)
        drawing::Bar(g, sheet, {line_.X, Raised(line_, line).Y}, middle);
    const auto font = drawing::WithFont(g, 12);
    // The box gives way while a popup rises from the bottom.
    if (form_.infoBarController_.GetTotalBottomUpPopup() < 1) DrawPopularity(g);

    // The first match wins, from the cursor's building down to the day's business. A building
    // outside the lots that CheckLot accepts is passed over, unless it is an alliance. chip needs
    // no test here, as building is null without it.
    if (building &&
        (GameForm::Map().CheckLot(chip->Xi(), chip->Yi()) || building->Type() == ChipModel::TYPE_ALLIANCE)) {
        DrawBuilding(g, *building);
    } else if (placing) {
        const Text question = form_.Held() ? Text(u"どこに設置しますか") : Text(u"なにを移動しますか");
        // As gives null when the camera follows something other than a person, and the chain goes
        // on.
        drawing::Label(g, Language::LT(question), line_, kBarBlue, drawing::CENTER_MIDDLE);
    } else if (const Ref<Human> followed = As<Human>(GameForm::GetCamera().FollowTarget())) {
        // log is filled by the call in the condition itself. A logId_ of -1 is no remark and falls
        // through to the business figures.
        DrawPerson(g, *followed);
    } else if (PlayerData::IncomeLogInfo log; PlayerData::GetInstance().TryGetLog(log) && log.logId_ != -1) {
        DrawRemark(g, log);
    } else {
        DrawBusiness(g);
    }
}

void BottomBar::DrawPopularity(Graphics& g) {
    using Ui = Res::RESUISOZAI_SEB;
    const PlayerData& player = PlayerData::GetInstance();
    const Sprite box = Res::GetSeb(Ui::UNDER_POPULARITY)->GetSprite(0, 0);
    const bool portrait = AppData::IsPortrait();
    const int right = GameView::GetGameWidth() - GameView::GetInstance()->GetBezellessSafeArea().Right;
    const Point at(right - box.W, BoxTop());
    GameView::Cover(g, {at.X, at.Y, box.W, box.H});
    drawing::Sheet(g, Ui::UNDER_POPULARITY, at);

    int topic = Topics::GetMapTopic(S::CurrentMapId);
    // The last entry alone is considered. The pointer leads into the vector, and the empty case
    // must be caught before back().
    const auto* rise = player.offset_topic_l_.empty() ? nullptr : &player.offset_topic_l_.back();
    const bool hasBegun = player.offset_topic_anim_frame_ > 0;
    if (rise && hasBegun && rise->mapId == S::CurrentMapId && rise->offset > 0) {
        const Seb& flash = *Res::GetSeb(Ui::UNDER_POPULARITY_FLASH);
        // The counter is read as frames left: with a length of 30, a counter of 30 is frame 0 and
        // a counter of 1 is frame 29. A counter above the length makes frame negative, hence the
        // clamp for the sheet.
        const int length = flash.GetMaxFrame(), frame = length - player.offset_topic_anim_frame_;
        drawing::Sheet(g, Ui::UNDER_POPULARITY_FLASH, {right - flash.GetSprite(0, 0).W, at.Y},
                       std::clamp(frame, 0, length - 1));
        AppData::DrawNumImage(g, drawing::kLargeWhite.sheet, drawing::kLargeWhite.image,
                              Concat(u"+", rise->offset), right - 1, at.Y + 2, drawing::RIGHT, -1, -1, frame,
                              length);
        // topic is the value before the rise: with 100 and a rise of 20 the number starts at 100
        // and moves towards 120.
        topic = Util::RateConvert(frame, 0, length, topic, topic + rise->offset, true);
    } else {
        // The rise needs the title's place: there is no room for both in every language.
        drawing::Label(g, Language::LT(u"評判"), {at.X + 4, at.Y + 1, box.W - 8, 11}, Graphics::BLACK,
                       drawing::LEFT_MIDDLE);
    }
    drawing::Number(g, drawing::kBlueDigits, Count(TOPIC, u"<0>", topic), {right - 3, at.Y + 14},
                    drawing::RIGHT);

    // The second box needs a demand with a sub-type; with no demand, or -1, drawing ends here.
    const DemandData* demand = Data::demandData.Find(DemandManager::GetInstance().GetCurrentDemandId());
    if (!demand || demand->subType_ == -1) return;
    // Left of the popularity box in portrait, above it otherwise.
    const Point beside = at - (portrait ? Point(box.W, 0) : Point(0, box.H));
    drawing::Sheet(g, Ui::UNDER_POPULARITY, beside, 1);
    drawing::Label(g, Language::LT(u"需要UP"), {beside.X + 3, beside.Y + 1, box.W - 6, 11}, Graphics::BLACK,
                   drawing::LEFT_MIDDLE);
    drawing::Label(g, Language::LT(Data::subTypeData[demand->subType_].name_),
                   {beside.X + 2, beside.Y + box.H / 2, box.W - 5, 11}, Graphics::BLACK,
                   drawing::RIGHT_MIDDLE);
}

void BottomBar::DrawBuilding(Graphics& g, const Building& building) {
    // A register with equipment goes by the name of that equipment.
    const bool equipped = building.IsRegister() && building.equipmentId_ != -1;
    const Text name = equipped ? building.GetRegiEquimentName() : building.GetBuildingName();
    if (!SellsGoods(building)) {
        // With no goods there is just one line, so the name may run across both halves.
        drawing::Label(g, name, {left_.X, left_.Y, right_.Right() - left_.X, LINE_HEIGHT}, kBarBlue,
                       drawing::LEFT_MIDDLE);
        return;
    }
    DrawProducts(g, building);
    drawing::Label(g, name, Raised(left_, 1), kBarBlue, drawing::LEFT_MIDDLE);

    // Counts draws from 0 to 59: the sales show from 0 to 29, purchase and stock from 30 to 59. It
    // stands still while no such building is drawn.
    bottomFrame_ = (bottomFrame_ + 1) % (2 * kTurnFrames);
    const auto stock = [&] {
        // The tab separates the two arguments that fill <0> and <1>.
        return Language::LT(u"入荷 <0> 在庫 <1> ", Concat(building.GetMonthlyPurchaseText(false), u"\t",
                                                          Util::Comma(building.monthly_restockLeft_)));
    };
    // Both texts share one slot. The second is keyed by the building and both its numbers, so a
    // change of any of them counts as a different text.
    const Text& figures = bottomFrame_ < kTurnFrames
                              ? Money(RIGHT, u"本日売上 <0>", building.GetReportMonth(-1))
                              : captions_[RIGHT].Of(&building, building.GetMonthlyPurchaseNum(),
                                                    building.monthly_restockLeft_, stock);
    drawing::Label(g, figures, Raised(right_, 1), kBarBlue, drawing::RIGHT_MIDDLE);
}

void BottomBar::DrawProducts(Graphics& g, const Building& building) const {
    constexpr int kMostBesideTitle = 9, kProductWidth = 31;
    const int slots = static_cast<int>(building.sellProductId.size());
    // The largest shelves need the whole line, and their pictures stand above the numbers.
    const bool isCrowded = slots > kMostBesideTitle;
    const int titleWidth = isCrowded ? 0 : 25;
    if (!isCrowded)
        drawing::Label(g, Language::LT(u"陳列 "), {left_.X, left_.Y, titleWidth, LINE_HEIGHT}, kBarBlue,
                       drawing::LEFT_MIDDLE);
    for (int slot = 0; slot < slots; ++slot) {
        // Stands inside the loop so that a building with no slots does not divide by zero. From 6
        // to 234 there are 228 pixels: nine slots beside the title get 22 each, twelve without it
        // 19.
        const int pitch = (right_.Right() - left_.X - titleWidth) / slots;
        const int x = left_.X + titleWidth + slot * pitch;
        const ProductData* product = Data::productData.Find(building.sellProductId[slot]);
        const Point picture = isCrowded ? Point(x - 3, line_.Y) : Point(x - 1, line_.Y + 1);
        // An empty slot is drawn too, with frame 0.
        drawing::Sheet(g, Res::RESPRODUCT_SEB::SMALL, picture, product ? product->img_ : 0);
        if (product && product->isMaxLv())
            g.DrawImage(Res::GetImage(Res::RESPRODUCT_IMG::SMALL_UP), picture.X, picture.Y - 4);
        // The number ends at the slot's edge, but at most 31 pixels from x, so it stays by its
        // picture when a few products have wide slots.
        if (product)
            drawing::Number(g, drawing::kSmallOrange, ToText(building.stock[slot]),
                            {x + std::min(kProductWidth, pitch), line_.Y + (isCrowded ? 10 : 9)},
                            drawing::RIGHT_BOTTOM);
    }
}

// Expects a log with a valid logId_, which DrawBottomInfo has checked.
void BottomBar::DrawRemark(Graphics& g, const PlayerData::IncomeLogInfo& log) const {
    const CustomerData& customer = Data::customerData[log.customerId_];
    const int x = line_.X, bottom = line_.Bottom();
    const Point picture(x + 18, bottom - 17);
    // Starts 43 pixels into the line and ends 30 before its right end, which keeps room for the
    // heart.
    const Rect words(picture.X + 25, line_.Y, line_.Width - 73, LINE_HEIGHT);  // a product has 24 pixels
    {
        // The character is placed 9 pixels below the line and is cut off by the clip. The block
        // ends the clip before the name plate is drawn, which reaches up to 30 pixels above the
        // bottom.
        g.PushClip(x + 1, line_.Y + 1, line_.Width - 2, LINE_HEIGHT - 1);
        const Finally unclip([&] { g.PopClip(); });
        AppDraw::DrawCharacter(g, AppDraw::CUSTOMER, x + 12, bottom + 9, customer.id_, 1, 0);
        // The product is optional; without one the customer and the words are still drawn.
        if (const ProductData* product = Data::productData.Find(log.productId_)) {
            drawing::Sheet(g, Res::RESPRODUCT_SEB::SMALL, picture, product->img_);
            if (product->isMaxLv())
                g.DrawImage(Res::GetImage(Res::RESPRODUCT_IMG::SMALL_UP), picture.X, picture.Y);
        }
    }
    drawing::Label(g, Language::LT(Data::logData[log.logId_].comment_), words, Graphics::BLACK,
                   drawing::MIDDLE, 2);
    constexpr int kPlateEdge = 2;  // of the soft key beside it
    Res::GetSeb(Res::RESICON_SEB::ICON_HEART_FRAME)
        ->DrawAnchor(g, line_.Right() - kPlateEdge, bottom, customer.GetConditionCompletedNum(),
                     drawing::RIGHT_BOTTOM);
    drawing::Sheet(g, Res::RESUISOZAI_SEB::BOTTOM_FUKIDASHI0, {x, bottom - 30});
    drawing::Label(g, customer.nickName_, {x + 2, bottom - 28, 60, 9}, kNameBlue, drawing::CENTER_MIDDLE, 2);
}

void BottomBar::DrawBusiness(Graphics& g) {
    const PlayerData& player = PlayerData::GetInstance();
    const int visitors = player.GetCustomerComeNum(S::Month, S::CurrentMapId);
    const std::int64_t sales = player.GetMonthlyReportInfo(
        PlayerData::REPORTTYPE_BENEFIT, PlayerData::REPORT_PLUS, S::Month, S::CurrentMapId);
    drawing::Label(g, Count(LEFT, u"本日来客 <0>人", visitors), left_, kBarBlue, drawing::LEFT_MIDDLE);
    drawing::Label(g, Money(RIGHT, u"本日売上 <0>", sales), right_, kBarBlue, drawing::RIGHT_MIDDLE);
    // Equalling the record earns the mark as well. The test for more than 0 keeps it away while
    // both the record and the count are 0.
    if (visitors > 0 && visitors >= player.player_best_monthly_customerCome_)
        DrawBestMark(g, left_.X - 4, line_.Y - 6);
    if (sales > 0 && sales >= player.player_best_monthly_sales_) DrawBestMark(g, right_.X + 15, line_.Y - 6);
}

void BottomBar::DrawPerson(Graphics& g, const Human& human) {
    const auto* visitor = dynamic_cast<const Customer*>(&human);
    const auto* worker = dynamic_cast<const Clerk*>(&human);
    // Beyond this point exactly one of the two is set; other kinds of people leave the bar empty.
    if (!visitor && !worker) return;
    const CustomerData* customer = visitor ? visitor->c_data_ : nullptr;
    const ClerkData* clerk = worker ? worker->cl_data_ : nullptr;
    g.SetFlipMode(Graphics::FLIP_HORIZONTAL);
    g.DrawImage(Res::GetImage(Res::Package::head, customer ? customer->imgHead_ : clerk->imgHead_), left_.X,
                line_.Y - 6, 0, 24, 24, 24);
    // Without this reset, what follows would be mirrored too.
    g.SetFlipMode(Graphics::FLIP_NONE);
    // overhang lets the name run into the right half. A customer's name gets 30 and ends at
    // right_.X + 28, just before the figure that starts at right_.X + 30.
    const auto name = [&](const Text& text, int indent, int overhang) {
        drawing::Label(g, text, {left_.X + indent, left_.Y, left_.Width - indent + overhang, LINE_HEIGHT},
                       kBarBlue, drawing::LEFT_MIDDLE);
    };

    if (customer) {
        const int pitch = Res::GetSeb(Res::RESICON_SEB::ICON_HEART)->GetSprite(0, 0).W + 1;
        // The comparison serves as the frame number: with one condition met, the first heart uses
        // frame 1 and the rest frame 0.
        for (int heart = 0; heart < CustomerData::TOTAL_CONDITION; ++heart)
            drawing::Sheet(g, Res::RESICON_SEB::ICON_HEART, {left_.X + 23 + heart * pitch, line_.Y + 4},
                           heart < customer->GetConditionCompletedNum());
        name(customer->nickName_, 25 + 2 * pitch, 30);
        drawing::Label(g, Money(RIGHT, u"本日 <0>", customer->monthly_buy_[S::Month]),
                       {right_.X + 30, right_.Y, right_.Width - 30, LINE_HEIGHT}, kBarBlue,
                       drawing::RIGHT_MIDDLE);
        return;
    }
    name(clerk->nickName_, 26, 0);
    // lv_ counts from 0, so 0 is shown as Lv.1. The text stands in the right half but uses the
    // slot LEFT, because the stamina takes RIGHT.
    drawing::Label(g, Count(LEFT, u"Lv.<0>", clerk->lv_ + 1), {right_.X, right_.Y, 30, LINE_HEIGHT}, kBarBlue,
                   drawing::RIGHT_MIDDLE);
    const int now = worker->GetCurrentStamina(), most = clerk->GetMaxStamina();
    // Keyed by the clerk and both numbers, so the text follows a change of the current or the
    // greatest stamina, or of the person.
    const Text& stamina = captions_[RIGHT].Of(
        clerk, now, most, [&] { return Language::LT(u"体力  <0>/<1>", Concat(now, u"\t", most)); });
    drawing::Label(g, stamina, {right_.X + 34, right_.Y, right_.Width - 34, LINE_HEIGHT}, kBarBlue,
                   drawing::RIGHT_MIDDLE);
}

}  // namespace game
