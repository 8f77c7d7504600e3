/*
 * Plays the end of a successful development in phases: the gauge and the bulb run to the end, a
 * short pause follows, then the success scene shows and the form closes. Update moves the current
 * phase on and starts the next through BeginPhase, while the bindings and the draw hooks read the
 * counters it leaves behind. animFrame_ starts again with each phase, but iconFrame_ runs through
 * all of them, so products that set out in one phase can finish their flight in the next.
 */
#include "game/screens/develop/SubFormDev.h"

#include "base/resources/Seb.h"
#include "base/types/Graph.h"
#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/screens/clerk/SubFormLevelUp.h"
#include "game/screens/develop/SubFormDevGetProduct.h"
#include "game/screens/develop/Workshop.h"
#include "game/shell/Util.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"
#include "resid/sound.h"

namespace game::layout::dev {

using S = SubFormDev;
constexpr Pen kLine{10, kBlack, CT};
// The clerk and the balloons share this binding, so a balloon stays above the clerk wherever
// clerkPosX_ puts them.
constexpr Int kClerkX = Var<&S::clerkPosX_>;
constexpr Source kCheers[] = {u"やったね！", u"大成功！", u"やっぴー！"};
constexpr Source kSighs[] = {u"ざんねん", u"おしかった"};
constexpr Source kExcuses[] = {u"仕事しよう", u"もうひと息…", u"一から出直し"};

// clang-format off
constexpr Element kElements[] = {
  Panel(45, {2, CM, 0, 0, 240, 120}, Win::NINE_SLICE_20),
    Group(46, {45, CT, 0, 27, 208, 46}).Clip(),
      Image(47, {46, LT, -25, -27, 238, 82}, Bg::PRODUCT_DEV),
        Image(48, {47, LT, 51, 27, 36, 45}, Com::DEV_02),
      Sprite(83, {46, CM, 0, 0, 210, 48}, EvSeb::PRODUCT_HAPPY).Alpha(Var<&S::successAlpha_>).Hidden(),
        Sprite(80, {83, CM, 10, 9, 32, 32}, FxSeb::DEV_SHINING).Scale(50).Every(1),
      Hook(114, {46, CM, 0, 20}, Call<&S::OnDrawClerk>).X(kClerkX),
      Box(128, {46, CM, 0, 0, 254, 63}, kWhite).Alpha(128).Hidden(),
      Group(131, {46, CT, 4, -4, 77, 60}).Hidden(),
        Sprite(130, {131, LT, 38, 33, 100, 50}, FxSeb::DESTRUCT_W).Frame(Var<&S::smokeFrame_>).Scale(200).If(Var<&S::showSmokeEffect_>),
        Sprite(127, {131, CM, 0, 0, 14, 14}, IconSeb::ITEM_ICON).Y(Var<&S::itemPosY_>).Frame(Var<&S::itemSebFrame_>).Scale(200),
    Sprite(79, {45, CT, 49, 30, 98, 36}, EvSeb::LIGHTBULB_5).Sheet(Var<&S::lightSebId_>).Frame(Var<&S::lightSebFrame_>).Hidden(),
    Hook(133, {45, CT, 0, 46, 38, 24}, Call<&S::OnDrawProduct>),
    Group(89, {45, LT, 13, 80, 216, 21}).Hidden(),
      Gauge(64, {89, CB, 0, 0, 144, 8}, Bar::LOCATION_GAUGE0X2, Var<&S::gauge_>).Margin(1),
        TextBox(65, {64, CM, 0, 0, 49, 8}, u"<0>%", {8, kDark}).Outline(kWhite).Args(Var<&S::percent_>),
      TextBox(59, {89, CT, 0, 0, 200, 10}, u"<0> 開発中…", {10}).Args(Var<&S::typeName_>),
    Group(94, {45, LM, 13, 31, 216, 24}).Hidden(),
      TextBox(100, {94, CB, 0, 0, 200, 10}, u"開発に成功しました！", kLine),
      TextBox(102, {94, CT, 0, 0, 200, 10}, u"<0> の", kLine).Args(Var<&S::typeName_>),
    Group(104, {45, LM, 13, 31, 216, 24}).Hidden(),
      TextBox(108, {104, CM, 0, 0, 200, 10}, u"開発に失敗しました…", {10, kDark, CT}),
    Group(110, {45, LT, 13, 79, 216, 24}).Hidden(),
      TextBox(112, {110, CM, 0, 0, 200, 10}, u"全然だめでした…", kLine),
    Group(123, {45, LT, 13, 79, 216, 24}).Hidden(),
      TextBox(125, {123, CT, 0, 0, 200, 10}, u"今回の失敗をバネにして", kLine),
      TextBox(126, {123, CB, 0, 0, 200, 10}, u"<0>を入手しました。", kLine).Args(Var<&S::itemName_>),
    Group(121, {45, CM, 0, 0, 216, 99}).Clip(),
      Balloon(116, {121, CM, 0, -20}, kCheers[0], {9, kSky, CB}).Pick(kCheers).X(kClerkX).Hidden(),
      Balloon(118, {121, CM, 0, -20}, kSighs[0], {9, {127, 127, 127}, CB}).Pick(kSighs).X(kClerkX).Hidden(),
      Balloon(120, {121, CM, 0, -20}, kExcuses[0]).Pick(kExcuses).X(kClerkX).Hidden(),
};
// The elements named here are all declared hidden above, so one that is added for a phase needs an
// entry in this table to be seen.
constexpr KeyFrame kKeys[] = {
  Hold(79, S::DEVELOP), Hold(89, S::DEVELOP),
  Hold(83, S::SUCCESS, 2), Hold(94, S::SUCCESS, 2), Hold(116, S::SUCCESS, 2),
  Hold(104, S::FAIL, 2), Hold(118, S::FAIL, 2),
  Hold(110, S::NOT_ENOUGH, 2), Hold(120, S::NOT_ENOUGH, 2),
  Hold(128, S::GET_ITEM), Hold(131, S::GET_ITEM), Hold(123, S::GET_ITEM),
};
// clang-format on
constexpr MyFrameEvent kEvents[] = {{0, S::DEVELOP},     {1, S::PRERESULT},      {2, S::SUCCESS},
                                    {3, S::END_SUCCESS}, {4, S::FAIL},           {5, S::END_FAIL},
                                    {6, S::NOT_ENOUGH},  {7, S::END_NOT_ENOUGH}, {8, S::GET_ITEM}};
// MAX_ID stands after the last phase in the enum and so doubles as the number of frames. A new
// phase has to go before it.
constexpr Layout kLayout = For<S>({.name = u"SubFormDev",
                                   .elements = kElements,
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = S::MAX_ID,
                                   .right = SoftLabel::NONE,
                                   .rootKey = Key::USER1});

}  // namespace game::layout::dev

namespace game {

// lightSebId_ has no default in the class. It must be set here, since the derived constructor
// reads it to measure the bulb's animation.
SubFormDev::SubFormDev() : SubFormEx(layout::dev::kLayout), lightSebId_(layout::EvSeb::LIGHTBULB_5) {}

SubFormDevSub::SubFormDevSub(int typeId, Ref<Clerk> clerk) : clerk_(std::move(clerk)) {
    // Without a clerk from the caller, one is picked from the current map's list. OnDrawClerk
    // tests the pointer again, so the form also runs with none.
    if (!clerk_) clerk_ = workshop::AnyOf(HumanManager::GetInstance().GetClerkList(S::CurrentMapId));
    const TypeData& type = Data::typeData[typeId];
    typeName_ = type.name_;
    // The length is kept at 1 or more, even if the bulb has no frames or isn't there, because
    // UpdateDevelop uses it as the end of the range for the percentage.
    if (const auto& bulb = Res::GetSeb(Res::Package::ev, lightSebId_))
        maxAnimFrame_ = std::max(bulb->GetMaxFrame(), 1);
    // The delays are worked out from maxAnimFrame_, so this has to come after it is set. Called
    // earlier, it would see a length of 1 and start the products one frame apart.
    ScatterIcons(SubFormDevGetProductSub::GetProductList(type));
}

/// Each has its own stretch of time and its own sector of a fan that opens upwards.
void SubFormDevSub::ScatterIcons(const std::vector<ProductData*>& products) {
    constexpr int kFirstStart = 30, kLastStartBeforeEnd = 20, kFanStart = -150, kFanAngle = 120, kRadius = 80;
    const int count = std::ssize(products);
    for (int i = 0; i < count; ++i) {
        // An empty list never gets here, so count isn't zero in the divisions. With a length of
        // 150 and four products, spacing is (150 - 30 - 20) / 4 = 25, and their stretches begin at
        // 30, 55, 80 and 105. The lower limit of 1 matters for a short bulb or a long list, where
        // the division would give zero or less.
        const int spacing = std::max((maxAnimFrame_ - kFirstStart - kLastStartBeforeEnd) / count, 1);
        const int sector = std::max(kFanAngle / count, 1);
        const int delay = kFirstStart + spacing * i + TfUtil::Random(spacing);
        // Four products get sectors of 30 degrees, beginning at -150, -120, -90 and -60. As y
        // grows downwards, negative angles point up: -90 gives an offset of 0, -80.
        const double angle = AppData::ConvertToRadians(kFanStart + sector * i + TfUtil::Random(sector));
        icons_.push_back({products[i]->img_, delay, static_cast<int>(std::cos(angle) * kRadius),
                          static_cast<int>(std::sin(angle) * kRadius)});
    }
}

bool SubFormDevSub::Update() {
    // A held finger only makes the counters take bigger steps. The base's Update still runs once a
    // call.
    const int step = isTouch_ ? 4 : 1;
    switch (currentTimeLineFrameId_) {
        case DEVELOP:
            UpdateDevelop(step);
            break;
        case PRERESULT:
            Advance(step);
            // Steps of 1 and 4 can be mixed, so the counter may jump over the limit, say from 19
            // to 23. The test is therefore for having reached it.
            if (animFrame_ < SPAN_PRERESULT) break;
            AppData::GetInstance().PlayJingle(R::Sound::JINGLE_HAPPY_SHORT_BD);
            BeginPhase(SUCCESS);
            break;
        case SUCCESS:
            Advance(step);
            // The picture goes from clear to opaque over the first 15 frames of the phase.
            successAlpha_ = Util::RateConvert(animFrame_, 0, 15, 0, 255, true);
            if (animFrame_ >= SPAN_SUCCESS) Pop(false);
            break;
        default:
            break;
    }
    return SubFormDev::Update();
}

void SubFormDevSub::Advance(int step) {
    animFrame_ += step;
    iconFrame_ += step;
    // Icons that set out on the same frame share one sound.
    if (std::ranges::count(icons_, iconFrame_, &Icon::delay_) > 0) AppData::PlaySe(R::Sound::SE_4_DO_SP);
}

void SubFormDevSub::UpdateDevelop(int step) {
    // Each call moves animFrame_ on by at least 1, so it is zero only on the first call of this
    // phase and the sound starts once.
    if (animFrame_ == 0) AppData::GetInstance().PlayJingle(R::Sound::SE_KENKYU_HP);
    // The step is cut to what is left, so that the phase ends exactly on its last frame: at 98 of
    // 100, a step of 4 becomes 2 and percent_ comes out at 100.
    Advance(std::min(step, maxAnimFrame_ - animFrame_));
    lightSebFrame_ = animFrame_;
    percent_ = Util::RateConvert(animFrame_, 0, maxAnimFrame_, 0, 100, true);
    // The bar is filled from the whole percentage, so it agrees with the figure printed on it: 37
    // gives 0.37.
    gauge_ = percent_ / 100.0f;
    if (animFrame_ < maxAnimFrame_) return;
    AppData::GetInstance().StopSe(R::Sound::SE_KENKYU_HP);
    BeginPhase(PRERESULT);
}

// Only the clock of the phase is reset. Resetting iconFrame_ too would send products that are in
// flight back to their start.
void SubFormDevSub::BeginPhase(TimeLineEventId phase) {
    animFrame_ = 0;
    GotoTimeLineFrame(phase);
}

// Skips what is left of the success scene, and has no effect in other phases. It doesn't close the
// form itself but moves the counter to the end, and the next Update then pops it. The test against
// SPAN_SUCCESS keeps a second press before that from repeating the sound.
bool SubFormDevSub::OnClick(Key::ID keyId) {
    if ((keyId == Key::USER1 || keyId == Key::SELECT) && IsOnTimeLineFrame(SUCCESS) &&
        animFrame_ < SPAN_SUCCESS) {
        AppData::PlaySe(SoundDefine::CloseSubForm);
        animFrame_ = SPAN_SUCCESS;
    }
    return false;
}

bool SubFormDevSub::OnTouchEvent(TouchEvent& e) {
    // The callback only notes whether the finger is down, which Update turns into its step. The
    // event still goes on to the base.
    SubFormLevelUpSub::UpdateTouchState(e, Key::USER1, [&](bool held) { isTouch_ = held; });
    return SubFormDev::OnTouchEvent(e);
}

void SubFormDevSub::OnDrawClerk(const OnDrawData& feet) {
    if (!clerk_) return;
    const bool cheers = IsOnTimeLineFrame(SUCCESS);
    // The clerk moves with the phase's clock while working and cheering, and stands still on frame
    // 0 in the pause between.
    workshop::DrawClerk(feet.g_, feet.x_, feet.y_, *clerk_,
                        cheers ? R::Body::DEVELOP3_SUCCESS : R::Body::DEVELOP3_D,
                        cheers || IsOnTimeLineFrame(DEVELOP) ? animFrame_ : 0);
}

void SubFormDevSub::OnDrawProduct(const OnDrawData& start) {
    for (const Icon& icon : icons_) {
        // An icon is drawn for 70 frames from its delay on: with a delay of 40, while iconFrame_
        // goes from 40 to 109.
        const int age = iconFrame_ - icon.delay_;
        if (age < 0 || age >= ICON_DURATION) continue;
        const int x = start.x_ + 8 + Graph::Easing(0, icon.dstX_, SPAN_MOVE, age, 0);
        const int y = start.y_ - 4 + Graph::Easing(0, icon.dstY_, SPAN_MOVE, age, 100);
        // The fade is counted from the end of the flight, so it begins with 255 at age 30 and
        // would come to 0 at age 70, when the icon is no longer drawn.
        start.g_.SetRenderMode(Graphics::OP_ADD, Graph::Easing(255, 0, SPAN_STAY, age - SPAN_MOVE, 0));
        // The scale is eased in percent and then made a fraction, so an icon sets out at 0.6 of
        // its size and is full size when it arrives.
        SebImage::Draw(*Res::GetPackage(Res::Package::product), start.g_, x, y, R::Product::PRODUCTIMG, 0,
                       {.img = icon.img_, .scale = Graph::Easing(60, 100, SPAN_MOVE, age, 50) / 100.0f});
    }
}

}  // namespace game
