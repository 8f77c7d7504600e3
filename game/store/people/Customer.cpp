// What a customer does each step, how it goes from one thing to the next, and what is shown above it.
#include "game/store/people/Customer.h"

#include "base/graphics/Graphics.h"
#include "base/graphics/text/TextLayout.h"
#include "base/resources/Seb.h"
#include "base/text/Language.h"
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/PlayerData.h"
#include "game/resid/Res.h"
#include "game/shell/Easing.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/AppDraw.h"
#include "game/store/map/GameMap.h"
#include "game/store/people/HumanManager.h"
#include "resid/gauge.h"
#include "resid/icon.h"

namespace game {
namespace {

// The first of four body sheets each
constexpr int kWalkWithBag = 36, kStandWithUmbrella = 90, kWalkWithUmbrella = 94;

// The enter, no-enter and rare icons are all drawn this far above Position.
constexpr float kIconHeight = 28;

// The sizes run from NONE = -1 to LARGE = 2, so adding 1 turns them into indices from 0 to 3. NONE
// lands on the -1 entry and gets the base sheet, and so does a size for which the motion has no
// sheet of its own.
int SheetWithBasket(const MotionData& motion, Customer::BASKET_SIZE size) {
    const int sheets[] = {-1, motion.small_basket_seb_, motion.mediuml_basket_seb_, motion.large_basket_seb_};
    const int sheet = sheets[static_cast<int>(size) + 1];
    return sheet != -1 ? sheet : motion.baseSeb_;
}

}  // namespace

Customer::Customer() : Human(TYPE_CUSTOMER) {
    InitUsedChipIds();
}

// Runs the default constructor first, which sets up the used chip ids. `dataId` has to be a valid
// row, since the number of outdoor uses is read from that record at once.
Customer::Customer(GameMap& map, int dataId) : Customer() {
    Enter(map);
    c_data_id = dataId;
    c_data_ = &Data::customerData[dataId];
    outDoorUseNumleft_ = c_data_->outsideChipUseNum_;
}

// Finds the record again from c_data_id and checks the other ids the customer holds. An umbrella
// or product id of -1 means none and passes. Any other id that is not in its table makes the
// result false, as does a negative usedChipNum_.
bool Customer::Link() {
    c_data_ = Data::customerData.Find(c_data_id);
    return c_data_ && usedChipNum_ >= 0 && (umbrellaId_ == -1 || Data::umbrellaData.Find(umbrellaId_)) &&
           std::ranges::all_of(inChip_buyList, [](const BuyProductInfo& unit) {
               return unit.productId == -1 || Data::productData.Find(unit.productId);
           });
}

void Customer::UpdateKind() {
    Update_getPresentGauge();
    Update_regularIcon();
}

// Speed levels 0 to 5 are spread over speeds 2 to 3.5, so a level of 2 gives 2.6.
void Customer::UpdateMoveSpeed() {
    const int level = c_data_->itemBonus_[ItemData::SPEEDLV];
    v_.x = Util::RateConvert(static_cast<float>(level), 0.f, 5.f, 2.f, 3.5f, true);
}

// Moves the points waiting in getPresentGauge_ into the customer's record bit by bit, so that the
// gauge is seen to fill. A negative counter is a delay: it climbs to 0 first, and the result is
// false until then.
bool Customer::Update_getPresentGauge() {
    if (!flag_effect_.Has(FLAG_EFFECT_PRESENT_GAUGE)) return false;
    if (cnt_getPresentGauge_ < 0) {
        cnt_getPresentGauge_++;
        return false;
    }
    // The transfer takes the first 42 - 10 = 32 steps, and the last 10 only show the result.
    // Dividing what is left by the steps left loses nothing to rounding: of 100 points the first
    // step moves 100 / 32 = 3, the next 97 / 31 = 3, and the step with framesLeft 1 moves all the
    // rest.
    const int framesLeft = GET_PRESENT_GAUGE_END_TIME - GET_PRESENT_GAUGE_TIME_P4 - cnt_getPresentGauge_;
    if (framesLeft > 0) {
        const int share = getPresentGauge_ / framesLeft;
        c_data_->presentGauge_ += share;
        getPresentGauge_ -= share;
        // What goes beyond the maximum stays in the gauge: 105 of 100 becomes 5 and counts as one
        // present.
        if (c_data_->presentGauge_ >= c_data_->GetPresentGaugeMax()) {
            c_data_->presentGauge_ -= c_data_->GetPresentGaugeMax();
            c_data_->presentGaugeGetNum_++;
            present_overLine_ = true;
            present_getNum_++;
        }
    }
    if (++cnt_getPresentGauge_ < GET_PRESENT_GAUGE_END_TIME) return true;

    flag_effect_.Clear(FLAG_EFFECT_PRESENT_GAUGE);
    cnt_getPresentGauge_ = 0;
    // The present appears only when the gauge has run its time. It is a single one, however often
    // the gauge went over its maximum on the way.
    if (present_overLine_) {
        map_().garbageManager_->CreatePresent(*this, -1);
        c_data_->flag2_ |= CustomerData::FLAG2_MONTHLY_DROP_PRESENT;
    }
    return true;
}

bool Customer::Update_regularIcon() {
    if (!flag_effect_.Has(FLAG_EFFECT_REGULAR_ICON)) return false;
    Tick(regular_frame_);
    return true;
}

// --- Drawing ---------------------------------------------------------------------------------------------

Human::Looks Customer::GetLooks() const {
    return {.type = AppDraw::CUSTOMER, .charaId = c_data_id, .umbrella = umbrellaId_};
}

// The umbrella comes before the bag, and the bag before the basket. A bag shows only while
// walking; someone who stands with one gets the sheet of the current motion. Each sheet number is
// the first of four, to which dir_ is added: walking with an umbrella in direction 2 gives 96.
int Customer::GetMotionSebId() const {
    const bool walks = flag_.Has(FLAG_MOVE_DISTANCE);
    if (flag_move_.Has(FLAG_MOVE_UMBRELLA)) return (walks ? kWalkWithUmbrella : kStandWithUmbrella) + dir_;
    if (walks && flag_move_.Has(FLAG_MOVE_BAG)) return kWalkWithBag + dir_;
    return SheetWithBasket(Data::motionData[walks ? int{MotionData::WALK} : motionId_], GetBasketSize()) +
           dir_;
}

void Customer::DrawMarks(Graphics& g, float depth) const {
    DrawPresentGauge(g, depth);
    DrawRegularHeartGauge(g, depth);
    DrawRegularIcon(g);
    DrawEnterIcon(g);
    DrawRareIcon(g);
}

void Customer::DrawPresentGauge(Graphics& g, float depth) const {
    if (!flag_effect_.Has(FLAG_EFFECT_PRESENT_GAUGE)) return;
    const Point feet(Position);
    g.SetDepth(depth + DEPTH_OFFSET_PRESENT);
    AppDraw::DrawGauge(g, Res::GetImage(Res::RESGAUGE_IMG::GAUGE_STAMINA2), feet.X, feet.Y + 1,
                       c_data_->presentGauge_, c_data_->GetPresentGaugeMax());
}

// Shows the heart gauge only during the last purchase at a shelf, when inChip_loopNum is down to
// 1.
void Customer::DrawRegularHeartGauge(Graphics& g, float depth) const {
    if (!targetBuild_ || inChip_loopNum != 1 ||
        !flag_effect_.Has(FLAG_EFFECT_HEART_GAUGE_CONDITION1, FLAG_EFFECT_HEART_GAUGE_CONDITION2))
        return;
    Seb& sheet = *Res::GetSeb(Res::RESICON_SEB::HEART_GAUGE_00);
    const Sprite bar = sheet.GetSprite(0, 1);
    const int charge = GetHeartChargeValue();
    const int full = Util::RateConvert(charge, 0, GetHeartRequireValue(), 0, bar.H, true);
    // The bar grows with the motion and is at its full height 10 frames before the end. With a
    // full height of 10 and a motion of 40 frames, frame 15 shows 5 rows. Any charge above zero
    // shows at least one row.
    const int shown = std::max(Util::RateConvert(cnt_anime_, 0, GetMotionMaxFrame() - 10, 0, full, true),
                               charge != 0 ? 1 : 0);
    const Point at = Point(Position) + Point(dir_ < DIR_DOWN ? -(bar.W / 2) - bar.W : bar.W / 2,
                                             -bar.H - (dir_ == DIR_DOWN ? 4 : 10));

    g.SetDepth(depth + DEPTH_OFFSET_HEART_GAUGE);
    sheet.Draw(g, at.X, at.Y, 0, 0);
    // The mode is restored on leaving the method, so that the additive drawing of a full bar does
    // not spill over to what is drawn next.
    g.PushRenderMode();
    const Finally pop([&] { g.PopRenderMode(); });
    if (shown >= bar.H) g.SetRenderMode(Graphics::OP_ADD, 255, 255);
    // The bar fills from the bottom, so the empty rows are skipped in the image and on the screen
    // alike: with a height of 20 and 5 rows shown, both start 15 rows down.
    const int empty = bar.H - shown;
    g.DrawImage(Res::GetImage(Res::RESICON_IMG::HEART_GAUGE_00), at.X + bar.TransX, at.Y + bar.TransY + empty,
                bar.U, bar.V + empty, bar.W, shown);
}

void Customer::DrawRegularIcon(Graphics& g) const {
    if (!flag_effect_.Has(FLAG_EFFECT_REGULAR_ICON)) return;
    // The bounce ends at frame 20, and the cap keeps the icon at rest from then on. The frame of
    // the sheet is the number of conditions completed.
    const int bounce = Easing::OutBounce(std::min(regular_frame_, 20), 20, 12, 0);
    Res::GetSeb(Res::RESICON_SEB::ICON_HEART_FRAME)
        ->Draw(g, Position.X, Position.Y - bounce - 15, c_data_->GetConditionCompletedNum());
}

void Customer::DrawEnterIcon(Graphics& g) const {
    if (flag_effect_.Has(FLAG_EFFECT_ENTER_ICON))
        Res::GetSeb(Res::RESICON_SEB::ICON_ENTER)->Draw(g, Position.X, Position.Y - kIconHeight);
}

void Customer::DrawNoEnterIcon(Graphics& g) const {
    if (flag_effect_.Has(FLAG_EFFECT_NO_ENTER_ICON))
        Res::GetSeb(Res::RESICON_SEB::ICON_NO_ENTER)->Draw(g, Position.X, Position.Y - kIconHeight);
}

void Customer::DrawRareIcon(Graphics& g) const {
    if (!c_data_->Check(CustomerData::FLAG_RARE)) return;
    Seb& sheet = *Res::GetSeb(Res::RESICON_SEB::ICON_RARE);
    const Sprite sign = sheet.GetSprite(0, 0);
    const float y = Position.Y - kIconHeight;
    sheet.Draw(g, Position.X, y);
    TextLayout::Draw(g, Language::LT(u"有名人"), Position.X - 7, y - sign.H + 5, sign.W - 17, 8,
                     Graphics::WHITE, 0, Graphics::ANCHOR_LEFT | Graphics::ANCHOR_MIDDLE);
}

}  // namespace game
