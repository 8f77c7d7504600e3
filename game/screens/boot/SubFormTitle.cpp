/*
 * Draws the title scene from a table of layered elements and key frames, and runs the balloon
 * flight and the exit and start actions on top of it. Update counts flightFrame_ and picks a
 * random length whenever it is 0; OnDrawLumika, called while the scene is drawn, places the figure
 * and moves the state on from WAIT to DOWN to UP and back. So an Update must have picked the
 * length before a flight can end. The exit question and the save slots are pushed through Host,
 * which first tells the title form whether to keep drawing the title below them.
 */
#include "game/screens/boot/SubFormTitle.h"

#include "base/port/Config.h"
#include "base/text/Language.h"
#include "game/screens/boot/BootPictures.h"
#include "game/screens/boot/SubFormSaveSlot.h"
#include "game/screens/boot/TitleForm.h"
#include "game/shell/GameView.h"
#include "game/shell/Util.h"
#include "online/http/Servers.h"

#include <cmath>

namespace game::layout::title {

using S = SubFormTitle;
constexpr short kLogoY = -20, kLogoHeight = 158;
constexpr short kStreetHeight = 400, kSignY = 198;  // over the door
constexpr short kStreetX = -6, kStreetWidth = 600;
// clang-format off
constexpr EmitterStyle kLeftward{.every = 150, .life = 400, .first = 40, .path = EmitterStyle::Left, .spreadX = 15, .keepOnReset = true};
constexpr EmitterStyle kRightward{.every = 150, .life = 400, .first = 40, .path = EmitterStyle::Right, .spreadX = 15, .keepOnReset = true};
constexpr EmitterStyle kRunning{.every = 150, .life = 150, .first = 20, .path = EmitterStyle::Left, .spreadX = 10, .keepOnReset = true};
constexpr EmitterStyle kLights{.every = 5, .life = 200, .first = 5, .most = 41, .endAlpha = 0, .path = EmitterStyle::Still, .spreadY = 15};
constexpr EmitterStyle kFlying{.every = 2000, .life = 200, .path = EmitterStyle::Left, .spreadX = 20, .step = std::numbers::pi / 20, .swayY = 15, .keepOnReset = true};

// The order matters: hook 62 sets the cover before the scenery is drawn, and hook 63 lifts it just
// before logo 52. Copies at -600 and +600 extend the street and the backdrop on a wide view.
constexpr Element kElements[] = {
  Hook(62, {2, CT, 0, kLogoY, 240, 160}, Call<&S::OnDrawBehindLogo>),
  Image(42, kScreen, Boot::BG02),
    Pattern(44, {42, LT, 0, 0, kFull, 230}, Boot::BG03).Mode(Fade).Alpha(96).Drift(0.18f, 0),
  Image(46, {2, CB, -6, 31, 600, 400}, Boot::BG04).Mode(Fade).Alpha(192),
    Image(60, {46, LT, -kStreetWidth, 0, 600, 400}, Boot::BG04).Mode(Fade).Alpha(192).If(Var<&S::IsWiderThanStreet>),
    Image(64, {46, LT, kStreetWidth, 0, 600, 400}, Boot::BG04).Mode(Fade).Alpha(192).If(Var<&S::IsWiderThanStreet>),
  Sprite(54, {2, CB, 9, -72, 48, 53}, BootSeb::DOOR_00).Every(6),
  Image(10, {2, CB, kStreetX, 0, kStreetWidth, 400}, Boot::BG0),
    Image(65, {10, LT, -kStreetWidth, 0, 600, 400}, Boot::SIDE_STREET).If(Var<&S::IsWiderThanStreet>),
    Image(66, {10, LT, kStreetWidth, 0, 600, 400}, Boot::SIDE_STREET).If(Var<&S::IsWiderThanStreet>),
    Image(61, {10, LT, 271, kSignY, 88, 42}, Boot::STORE_SIGN).If(Var<&S::ShowsSign>),
    Sprite(18, {10, LT, 349, 309}, BootSeb::TITLE_C010).Every(6),
    Sprite(26, {10, LT, 118, 306}, BootSeb::CAT_001).Every(11),
    Group(58, {10, CM, 0, 0, 540, 400}),
      Emitter(29, {58, CB, 0, -45, 600, 15}, kLeftward),
        Sprite(30, {29, LT, -107, -30}, BootSeb::TITLE_C005).Every(1),
        Sprite(32, {29, LT, -89, -30}, BootSeb::TITLE_C008).Every(1),
      Emitter(33, {58, CB, 0, -27, 600, 15}, kRightward),
        Sprite(34, {33, LT, 85, -30}, BootSeb::TITLE_C007).Flip().Every(1),
        Sprite(35, {33, LT, 110, -30}, BootSeb::TITLE_C006).Flip().Every(1),
        Sprite(36, {33, LT, 66, -30}, BootSeb::TITLE_C009).Flip().Every(1),
      Image(43, {58, CB, 0, -14, 600, 50}, Boot::BG01),
      Emitter(37, {58, CB, 0, -2, 600, 10}, kRunning),
        Sprite(19, {37, LT, -43, -24}, BootSeb::TITLE_C004).Every(3),
    Sprite(50, {10, CM, 11, 156, 150, 40}, BootSeb::BUTTON_TITLE).Every(1).Button(Key::_0, {50, 80, 50, 50}).PressFrame(9),
      Label(8, {50, CM, 0, 1}, u"スタート", {16, kWhite}).Outline({77, 150, 203}),
  Emitter(47, {2, LT, 0, 1, kFull, 15}, kLights),
    Image(49, {47, LT, -157, -122, 320, 367}, Boot::TITLE_EFF1).Mode(Light).Alpha(29),
  Emitter(38, {2, CT, 0, 60, 600, 20}, kFlying).If(Var<&S::showTarvex_>),
    Sprite(20, {38, LT, -33, -4}, BootSeb::TITLE_C003).Every(3),
  Hook(39, {2, LT, 0, 60}, Call<&S::OnDrawLumika>).Lying(0, -60),  // out from behind the logo, or beside it
  Image(48, {2, LB, 0, 0, kFull, 50}, Boot::TITLE_EFF0).Mode(Fade).Alpha(234),
  Hook(63, kScreen, Call<&S::OnDrawFromLogo>),
  Sprite(52, {2, CT, 0, kLogoY, 240, 160}, BootSeb::LOGO).Sheet(Var<&S::GetLogo>).Every(1).DrawFront(Call<&S::OnDrawFrontTitle2>),
    Sprite(57, {52, CT, 0, 0, 240, 160}, BootSeb::LOGO).Sheet(Var<&S::GetLogo>).Mode(Light).Pulse(60, 100, 0, 160),
  Box(53, kScreen, kWhite).Mode(Light).Hidden(),
};
// Hook 62 stays hidden until 41, past the logo's ease to its place at 40: the cover is fixed to
// the resting place and would leave a hole in the scene while the logo is still above.
constexpr KeyFrame kKeys[] = {
  Hide(46, 0), Hold(46, 1).At(-6, 89), Ease(46, 2, 30),
  Hide(54, 0), Hold(54, 1).At(9, 20).Frame(0), Ease(54, 2, 40).Frame(0),
  Hide(10, 0), Hold(10, 1).At(-6, 93), Ease(10, 2, 40),
  Hide(50, 0, 25),
  Hide(62, 0, 41),
  Hold(52, 0).At(0, -145).Frame(0), Ease(52, 1, 40).Frame(0),
  Hold(53, 0), Ease(53, 1, 90).Alpha(0),
};
constexpr MyFrameEvent kEvents[] = {{.frame = 119}};
constexpr Layout kLayout = For<S>({.name = u"SubFormTitle", .elements = kElements, .keys = kKeys, .events = kEvents, .frames = 120,
                                   .left = SoftLabel::SITE, .right = SoftLabel::SYURYOU, .bgm = S::kMusic, .counter = 5,
                                   .finishStep = false, .blur = false});
// clang-format on

}  // namespace game::layout::title

namespace game {

SubFormTitle::SubFormTitle() : SubFormEx(layout::title::kLayout) {}

TitleForm& SubFormTitleSub::Host(bool drawTitle) const {
    TitleForm& title = *As<TitleForm>(apdat_->frmTitle_);
    title.drawTitle_ = drawTitle;
    return title;
}

int SubFormTitle::GetLogo() const {
    return Jp() ? Res::RESBOOT_SEB::LOGO_JAPANESE : Res::RESBOOT_SEB::LOGO;
}

bool SubFormTitle::ShowsSign() const {
    namespace title = layout::title;
    // The street stands on the bottom edge, so the sign moves down as the view grows. At a height
    // of 400 its top is 198, below the logo's end at -20 + 158 = 138; at 340 it is exactly 138 and
    // stays hidden.
    const int top = GetGameHeight() - title::kStreetHeight + title::kSignY;
    return top > title::kLogoY + title::kLogoHeight;
}

/// The logo hides a third of the light, which costs more to draw than all the rest.
void SubFormTitle::OnDrawBehindLogo(const OnDrawData& d) {
    // The part of the 240 by 160 logo that hides what is behind it, measured from the logo's
    // corner: it ends at 214 across and 157 down. A larger one would leave gaps around the logo's
    // edges.
    constexpr int kSolidX = 26, kSolidY = 45, kSolidWidth = 188, kSolidHeight = 112;
    d.g_.SetCover({d.x_ + kSolidX, d.y_ + kSolidY, kSolidWidth, kSolidHeight});
}

void SubFormTitle::OnDrawFromLogo(const OnDrawData& d) {
    d.g_.SetCover({});
}

bool SubFormTitle::IsWiderThanStreet() const {
    namespace title = layout::title;
    // Moved 6 to the left, the street ends 294 right of the middle, so that side runs out first.
    // The - 1 brings the side pictures in from a width of 588, because 589 also halves to 294 and
    // would leave a column bare.
    return GetGameWidth() / 2 > title::kStreetWidth / 2 + title::kStreetX - 1;
}

bool SubFormTitleSub::Update() {
    if (IsPushSoftLabel(SoftLabel::SYURYOU)) {
        AppData::PlaySe(SoundDefine::ClickAndOpen);
        // Returns before the flight is counted, with the title left visible under the question. A
        // yes empties the form manager.
        return Host(true).Push(SubFormDialogSub::MakeEndDialog(), [this](TfFormBase& answer) {
            if (answer.result_ == AppData::Yes) formMan_->RemoveAllForms();
        });
    }
    // 0 means that a state has just begun, so its length is picked here once: from 800 up for the
    // wait, 300 for the way down, 200 for the way up.
    if (flightFrame_ == 0) {
        lumikaFrame_ = state == STATE::WAIT ? 800 + Util::Random(200)
                                            : (state == STATE::DOWN ? 300 : 200) + Util::Random(100);
    }
    flightFrame_ = (flightFrame_ + 1) % std::numeric_limits<int>::max();
    return SubFormTitle::Update();
}

bool SubFormTitleSub::OnTouch(Key::ID keyId) {
    if (keyId == Key::SOFT1) Servers::OpenPage(Config::URL_SITE);
    if (keyId == Key::_0) {
        AppData::PlaySe(SoundDefine::Start);
        Host(false).Push(Make<SubFormSaveSlotSub>());
    }
    return false;
}

void SubFormTitleSub::Draw(Graphics& g) {
    SubFormTitle::Draw(g);
    if (!Config::DEBUG || !Config::SHOW_DEBUG || formMan_->IsPause() || formMan_->IsCapturing()) return;
    const Text code = Language::GetLanguageCode();
    g.SetColor(255, 0, 0);
    g.DrawString(Concat(u"DEBUG MODE[", code ? code : Text(u" null "), u"]"), 2, 2, Graphics::ANCHOR_LEFT);
}

void SubFormTitleSub::BeginFlight(STATE next) {
    state = next;
    // Going back to 0 is what makes the next Update pick a length for the new state.
    flightFrame_ = angle = 0;
}

void SubFormTitleSub::OnDrawLumika(const OnDrawData& d) {
    // The test for 0 holds the first wait open until Update has picked its length; without it, 0
    // >= 0 would end that wait at once.
    const bool isOver = flightFrame_ > 0 && flightFrame_ >= lumikaFrame_;
    if (state == STATE::WAIT) {
        if (!isOver) return;
        showTarvex_ = true;
        startX = d.x_ + 60 + Util::Random(60);
        return BeginFlight(STATE::DOWN);
    }
    const bool sinks = state == STATE::DOWN;
    // 3 degrees a draw make a sway of 120 draws on the way down, 5 make one of 72 on the way up.
    angle = (angle + (sinks ? 3 : 5)) % 360;
    const double wobble = AppData::ConvertToRadians(angle);
    // Drifts to the left, from startX to half of it: with the hook at 0, a start at 100 ends at
    // 50, before the sway is added.
    double x = d.x_ +
               Util::RateConvert(flightFrame_, 0, lumikaFrame_, ToInt(startX), ToInt(startX * 0.5), true),
           y;
    if (sinks) {
        x += 20 * std::cos(wobble);
        y = Util::RateConvert(flightFrame_, 0, lumikaFrame_ - 20, d.y_, d.y_ + 100, true);
    } else {
        y = Util::RateConvert(flightFrame_, 0, lumikaFrame_, ToInt(startY), d.y_, true) -
            15 * std::sin(wobble);
    }
    const Ref<Seb>& lumika = Res::GetSeb(Res::RESBOOT_SEB::TITLE_C002);
    lumika->Draw(d.g_, static_cast<float>(x), static_cast<float>(y), flightFrame_ % lumika->GetMaxFrame());
    if (!isOver) return;
    // The last place drawn on the way down is where the rise begins. With the angle back at 0 the
    // sine adds nothing, so the figure doesn't jump.
    startX = x;
    startY = y;
    BeginFlight(sinks ? STATE::UP : STATE::WAIT);
}

/// A language pack gets the title in its own words.
void SubFormTitleSub::OnDrawFrontTitle2(const OnDrawData& d) {
    const Text code = Language::GetLanguageCode();
    if (Jp() || !code || code == u"en-US" || code.StartsWith(u"*")) return;
    Graphics& g = d.g_;
    const Text caption = LT(u"ほしぞら商会");
    g.PushFont(9);
    // At least 80 wide, so that a short caption still gets a visible strip: one of 50 is centred
    // in a strip of 82.
    const int width = std::max(g.StringWidth(caption), 80), middle = GetGameWidth() / 2;
    const float y = d.y_ + Res::GetSeb(Res::RESBOOT_SEB::LOGO)->GetSprite(0, 0).H;
    g.FillRect(middle - width / 2 - 1, y - (TH() ? 2 : 0.5f), width + 2,
               g.GetFont().GetHeight() + (TH() ? 6 : 1), Color(0, 0, 0, 96));
    g.SetColor(Graphics::WHITE);
    g.DrawString(caption, middle, y, Graphics::ANCHOR_CENTER);
    g.PopFont();
}

}  // namespace game
