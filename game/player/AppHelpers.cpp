// Small things that the store and many screens need.

#include "base/app/IApplication.h"
#include "base/graphics/Balloon.h"
#include "base/graphics/Graphics.h"
#include "base/graphics/TextPlaces.h"
#include "base/input/Canvas.h"
#include "base/io/AssetReader.h"
#include "base/port/strings/JString.h"
#include "base/resources/ImageAtlasManager.h"
#include "base/text/Language.h"
#include "framework/core/FormManager.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/resid/Res.h"
#include "game/shell/GameView.h"
#include "game/shell/MainScreen.h"
#include "game/shell/MyConfig.h"
#include "game/shell/ResourceManagerExtension.h"
#include "game/state/S.h"

namespace game {
namespace {

// A comma is narrower than a digit: it takes 5 pixels less than a full step and is drawn 4 further
// left.
constexpr int kCommaSaves = 5, kCommaShift = 4;
constexpr std::int64_t kPackedField = 1'000'000;

// The sheet has its frames in the order of kFrames, so '7' is 7 and '/' is 10. The currency's
// signs follow at 16 and 17.
int NumberFrameOf(char16_t c) {
    constexpr std::u16string_view kFrames = u"0123456789/-+%,X";
    if (const auto frame = kFrames.find(c); frame != kFrames.npos) return static_cast<int>(frame);
    constexpr int kMoney = kFrames.size(), kYen = kMoney + 1;
    if (c == u'円') return Language::Japanese() ? kYen : kMoney;
    // The first letter of the translated 円 also stands for the money sign, so texts in other
    // languages find it.
    return c == u'G' || Language::LT(u"円").View().starts_with(c) ? kMoney : c - u'0';
}

}  // namespace

// --- Drawing -----------------------------------------------------------------------------------------------

void AppData::DrawNumImage(Graphics& g, int seb, int img, const Text& text, float x, float y, int anchor,
                           int width, int height, int animFrame, int animLength) {
    const int step = width != -1 ? width : Res::GetSeb(Res::Package::num, seb)->GetSprite(0, 0).W;
    const auto characters = text.View();
    // "1,234" with a step of 10 is 50 - 5 = 45 wide. This must agree with the steps in the loop,
    // or the anchor would be off.
    const int total = step * static_cast<int>(characters.size()) -
                      kCommaSaves * static_cast<int>(std::ranges::count(characters, u','));
    const Point shift = Graphics::GetAnchorPosition(0, 0, total, height, anchor);
    const bool hops = animFrame != -1 && animLength > 0;
    x += shift.X;
    TextPlaces::Note(g, x, y + shift.Y, total, Res::GetSeb(Res::Package::num, seb)->GetSprite(0, 0).H);
    for (int i = 0; const char16_t c : characters) {
        // Each character starts one frame after the one before. With a length of 12 at frame 8,
        // the first has 8 * 3 / 12 = 2 and is 3 pixels up, while the sixth has 0 and still rests.
        // The clamp holds those not yet started at 0 and those that are through at the last
        // offset.
        const int hop = hops ? ANIM_NUM_OFFSET[std::clamp((animFrame - i) * 3 / animLength, 0, 3)] : 0;
        // A space isn't drawn but still takes its step and its turn in the hopping.
        if (c != u' ')
            ResourceManagerExtension::DrawSebImg(Resource::num, g, ToInt(x) - (c == u',' ? kCommaShift : 0),
                                                 ToInt(y + shift.Y) + hop, seb, NumberFrameOf(c), img);
        x += step - (c == u',' ? kCommaSaves : 0);
        i++;
    }
}

void AppData::DrawFukidashi(Graphics& g, float x, float y, int fukidashiId) {
    const FukidashiData& remark = Data::fukidashiData[fukidashiId];
    DrawFukidashi(g, x, y, remark.text, remark.color);
}

void AppData::DrawFukidashi(Graphics& g, float x, float y, const Text& text, int color) {
    // -1 stands for the usual blue.
    Balloon balloon(text, color == -1 ? Graphics::GetColorOfRGB(0, 112, 192) : color);
    balloon.SetSpace(0, 0, 0, 0, nullptr);
    balloon.Draw(g, x, y);
}

void AppData::DrawGauge(Graphics& g, const Ref<Image>& gauge, float x, float y, int filled) {
    const int height = gauge->GetHeight() / 2;
    g.DrawImage(gauge, x, y, 0, 0, gauge->GetWidth(), height);
    // The full gauge is drawn over the empty one, from the left. `filled` isn't limited here, so
    // it should be no more than the picture's width.
    if (filled > 0) g.DrawImage(gauge, x, y, 0, height, filled, height);
}

Rect AppData::GetBRectSeb(const Seb& seb, int x, int y, int /*frame*/) {
    const Rect bounds = seb.GetBRect();
    return {x + bounds.X, y + bounds.Y, bounds.Width, bounds.Height};
}

void AppData::InitImageAtlas() {
    // Atlases are made from scratch just in a debug build that asks for it; LoadImageAtlas has its
    // own switch.
    if (!MyConfig::DEBUG || !MyConfig::CREATE_ATLAS) return;
    ImageAtlasManager::GetInstance().SetEnable(true);
    for (const AtlasSetting& atlas : ImageAtlasSettings)
        ImageAtlasManager::GetInstance().CreateImageAtlas(atlas.id, atlas.width, atlas.height,
                                                          Image::Format::ARGB32);
}

void AppData::LoadImageAtlas() {
    if (!MyConfig::LOAD_ATLAS) return;
    ImageAtlasManager::GetInstance().SetEnable(true);
    for (const AtlasSetting& atlas : ImageAtlasSettings) {
        const Text name = Concat(u"atlas/ImageAtlas", atlas.id);
        // Picture and layout share a name, as in ImageAtlas0.png and ImageAtlas0.txt, and belong
        // together: one without the other isn't used.
        const auto picture = AssetReader::GetData(Concat(name, u".png"));
        const auto layout = AssetReader::GetData(Concat(name, u".txt"));
        // Without a finished atlas the packages pack their own.
        if (picture && layout)
            ImageAtlasManager::GetInstance().LoadImageAtlas(atlas.id, Image::Load(*picture),
                                                            JString::New(*layout));
    }
}

// --- Forms and settings ------------------------------------------------------------------------------------

bool AppData::IsTopForm(const FormBase* form) {
    return FormManager::GetInstance().GetTopForm() == form;
}

bool AppData::Push(const Ref<FormBase>& form) {
    FormManager& forms = FormManager::GetInstance();
    // A null form is turned down before the form manager is asked to push it.
    return form && forms.Push(forms.GetCurrentForm(), form);
}

bool AppData::IsPushSoftLabel(const Text& label, int keyMask) {
    Canvas& canvas = Canvas::GetInstance();
    const auto pressed = [&](const Text& shown, int key) {
        // A soft key without a label never matches, even when the label asked for is empty too.
        return !shown.IsEmpty() && shown == label && canvas.CheckKeyPulse(key);
    };
    return pressed(canvas.GetSoftLabelL(), Canvas::KEY_SOFT1) || canvas.CheckKeyPulse(keyMask) ||
           pressed(canvas.GetSoftLabelR(), Canvas::KEY_SOFT2);
}

bool AppData::IsPriorityDrawing() {
    // Without a current S there is no setting to read, so the game counts as set to performance;
    // IsPriorityPerformance must give the opposite answer then.
    return S::Current() && S::System::Quality() == PRIORITY_DRAW;
}

bool AppData::IsPriorityPerformance() {
    return !S::Current() || S::System::Quality() == PRIORITY_PERFORMANCE;
}

void AppData::UpdateResolutionScaleRatio() {
    // So it is 80 as well while there is no current S.
    Checked(IApplication::GetCurrentApp()).SetResolutionScaleRatio(IsPriorityPerformance() ? 80 : 100);
}

bool AppData::IsPortrait() {
    // A square screen isn't portrait.
    return GameView::GetGameWidth() < GameView::GetGameHeight();
}

Text AppData::GetHttpErrorText() {
    const Text error = LastHttpError ? LastHttpError() : nullptr;
    // With no service set, or no error from it, the player is asked to allow the connection and
    // check the signal.
    return error.IsEmpty() ? Text(u"通信を許可し電波状況\nを確認して下さい") : error;
}

// --- Arithmetic --------------------------------------------------------------------------------------------

int AppData::GetDirectionFromLocation(int x1, int y1, int x2, int y2) noexcept {
    const int dir = Dir::GetDirect(x1, y1, x2, y2, false);
    return dir == -1 ? Dir::LEFT : dir;
}

// (3, 1) becomes (-1, 3), (-3, -1) and (1, -3) for 1, 2 and 3. Other values of dir turn like 3.
Point AppData::RotatePoint(int x, int y, int dir) noexcept {
    switch (dir) {
        case 0:
            return {x, y};
        case 1:
            return {-y, x};
        case 2:
            return {-x, -y};
        default:
            return {y, -x};
    }
}

// (2, -3, 4) gives 2000003000004. A y or z of a million or more would run into the field before
// it, and x has to stay below about 9.2 million for the result to fit in 64 bits.
std::int64_t AppData::PackXYZ(int x, int y, int z) noexcept {
    // Widened first, as the lowest int has no positive counterpart of its own type.
    const auto size = [](std::int64_t value) { return std::abs(value); };
    return (size(x) * kPackedField + size(y)) * kPackedField + size(z);
}

// Takes the fields apart from the top down; 2000003000004 gives 2, 3 and 4, so a sign lost in
// packing doesn't come back.
std::array<int, 3> AppData::UnPackXYZ(std::int64_t value) noexcept {
    return {static_cast<int>(value / kPackedField / kPackedField),
            static_cast<int>(value / kPackedField % kPackedField), static_cast<int>(value % kPackedField)};
}

}  // namespace game
