/*
 * Makes the short-lived pictures that float, flash or smoke over the map, ages them and draws
 * them. The Add functions pack their arguments into an EffectOptions, Make builds the effect and
 * its label from that, and Add hands it to the world. Ageing follows the rule table: OnUpdate
 * counts the wait down, then raises Frame until Lifetime is reached and the effect disposes of
 * itself. Drawing derives positions, opacity and sheet frames from the same Frame, in OnDraw for
 * amounts, icons and flashes and in OnDynamicRender for clouds and blown buildings. Clouds have no
 * rule, so their Frame moves only when they are drawn.
 */
#include "game/store/map/MyEffect.h"

#include "base/graphics/Graphics.h"
#include "base/graphics/text/TextLayout.h"
#include "base/text/Language.h"
#include "base/types/Graph.h"
#include "framework/core/FormManager.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/resid/Res.h"
#include "game/shell/Easing.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Util.h"
#include "game/state/S.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/Human.h"
#include "resid/com.h"
#include "resid/effect.h"
#include "resid/icon.h"
#include "resid/num.h"
#include "resid/product.h"

namespace game {
namespace {

using EffectType = MyEffect::Types;

// How long one type lasts under OnUpdate. The two lengths add up: a life of 30 with a flash of 8
// frames gives 38 updates after the wait.
struct EffectRule {
    EffectType type;
    int life;        // in updates after the wait; beside those of its flash
    int flash = -1;  // a sheet of the effect package, which plays once and is shown during the wait too
};

// A type that isn't listed here is neither aged nor shown by OnDraw, because OnUpdate and IsShown
// both give up without a rule. Gauge needs its entry for that reason, although its length comes
// from Option.showTime and the 0 is never used.
constexpr EffectRule kEffectRules[] = {
    {EffectType::Money, 30},
    {EffectType::BlowBuilding, 4},
    {EffectType::Human, 10},
    {EffectType::Point, 20},
    {EffectType::ProductIcon, 30},
    {EffectType::KPoint, 20},
    {EffectType::Idea, 20},
    {EffectType::Item, 20},
    {EffectType::Gauge, 0},
    {EffectType::Number, 10},
    {EffectType::BestSales, 30},
    {EffectType::SpRack, 30, Res::RESEFFECT_SEB::CHIP_EFFECT},
    {EffectType::SpRack2, 30, Res::RESEFFECT_SEB::CHIP_EFFECT},
    {EffectType::CharmBonus, 0, Res::RESEFFECT_SEB::EFF_PATTERN},
    {EffectType::StoreTap, 0, Res::RESEFFECT_SEB::STORE_TAP},
    {EffectType::Restock, 0, Res::RESEFFECT_SEB::CHIP_EFFECT},
};

/// Null for a type that the updates leave alone.
const EffectRule* RuleOf(EffectType type) {
    // The search is linear and returns the first match, so a second entry for the same type would
    // have no effect.
    const auto rule = std::ranges::find(kEffectRules, type, &EffectRule::type);
    return rule == std::end(kEffectRules) ? nullptr : rule;
}

// Passes no object to track, so the effect isn't tied to anything that moves.
Ref<MyEffect> AddEffectAt(EffectType type, int x, int y, int h, const EffectOptions& options = {}) {
    return MyEffect::Add(type, PointF(x, y, h), nullptr, options);
}

/// With a length its characters hop.
void DrawFloatingText(Graphics& g, const Text& text, float x, float y, int frame = 0, int hopLength = -1,
                      int img = Res::RESNUM_IMG::NUM_8X10_Y) {
    // A hopLength of -1 keeps the characters still. The frame is handed on one lower than the
    // effect's own.
    AppData::DrawNumImage(g, Res::RESNUM_SEB::NUM_8X10, img, text, x, y, Graphics::ANCHOR_LEFT, -1, -1,
                          frame - 1, hopLength);
}

// Maps the frames 0 to length onto 0 to height, so RiseOf(6, 12, 10) is 5 pixels.
int RiseOf(int frame, int length, int height) {
    return Util::RateConvert(frame, 0, length, 0, height, true);
}

int BounceOf(int frame) {
    return Easing::InBounce(frame, 20, 10, 0);
}

}  // namespace

// --- Making them -------------------------------------------------------------------------------------------

Ref<MyEffect> MyEffect::Make(Types type, const PointF& pos, const Ref<WorldObject>& track,
                             const EffectOptions& options) {
    // The effect belongs to the current map whatever Option.mapId says; that field only decides in
    // IsShown where it can be seen.
    const auto effect = port::Make<MyEffect>(Self(&MapManager::GetInstance().currentMap_()));
    effect->Type = type;
    effect->Position = pos;
    effect->Option = options;
    // Must follow Type and Option, which MakeLabel reads. The text is built this once, so a later
    // change to Option.amount doesn't reach the label.
    effect->label_ = effect->MakeLabel();
    // Tracking keeps the distance the effect had from the object when it was made.
    if (track) effect->SetTracking(track, pos - track->Position);
    if (type == Types::Levelup) effect->Seb = Res::GetSeb(Res::RESCOM_SEB::LEVELUP);
    return effect;
}

Ref<MyEffect> MyEffect::Add(Types type, const PointF& pos, const Ref<WorldObject>& track,
                            const EffectOptions& options) {
    return MapManager::GetInstance().world_->Add(Make(type, pos, track, options));
}

Ref<MyEffect> MyEffect::AddSurplus(int x, int y, int h, std::int64_t amount, int mapId, bool showCurrency) {
    return AddEffectAt(Types::Money, x, y, h,
                       {.mapId = mapId, .amount = amount, .showCurrency = showCurrency});
}

// Height 0, seen on any map, and without the currency sign.
Ref<MyEffect> MyEffect::AddSurplus(int x, int y, std::int64_t amount) {
    return AddSurplus(x, y, 0, amount, -1, false);
}

Ref<MyEffect> MyEffect::AddProductIcon(int x, int y, int h, int wait, int productId, int buyNum, int mapId) {
    return AddEffectAt(Types::ProductIcon, x, y, h,
                       {.mapId = mapId, .wait = wait, .id = productId, .amount = buyNum});
}

Ref<MyEffect> MyEffect::AddKpoint(int x, int y, int h, int wait, int amount, int mapId) {
    return AddEffectAt(Types::KPoint, x, y, h, {.mapId = mapId, .wait = wait, .amount = amount});
}

Ref<MyEffect> MyEffect::AddIdea(int x, int y, int h, int wait, int amount, int mapId) {
    return AddEffectAt(Types::Idea, x, y, h, {.mapId = mapId, .wait = wait, .amount = amount});
}

Ref<MyEffect> MyEffect::AddItem(int x, int y, int h, int wait, int itemId, int num, int mapId) {
    return AddEffectAt(Types::Item, x, y, h, {.mapId = mapId, .wait = wait, .id = itemId, .amount = num});
}

Ref<MyEffect> MyEffect::AddBestSales(int x, int y, int h, int mapId) {
    return AddEffectAt(Types::BestSales, x, y, h, {.mapId = mapId});
}

Ref<MyEffect> MyEffect::AddPoint(int x, int y, int h, int value) {
    return AddEffectAt(Types::Point, x, y, h, {.amount = value});
}

// The coordinates are ignored: the effect starts at the human's own position and so tracks them
// with no offset.
Ref<MyEffect> MyEffect::AddLevelUp(int /*x*/, int /*y*/, Human& human) {
    return Add(Types::Levelup, human.Position, Self(&human));
}

Ref<MyEffect> MyEffect::AddKirakira(int x, int y, int h) {
    return AddEffectAt(Types::Kirakira, x, y, h);
}

Ref<MyEffect> MyEffect::AddDestruct(int x, int y, int h) {
    return AddEffectAt(Types::Destruct, x, y, h);
}

Ref<MyEffect> MyEffect::AddRestock(int x, int y, int h) {
    return AddEffectAt(Types::Restock, x, y, h);
}

Ref<MyEffect> MyEffect::AddSmoke(int x, int y, int h) {
    const auto smoke = AddEffectAt(Types::Smoke, x, y, h);
    // Smoke shows sheet frame Frame / 2, so starting at 2 skips the first picture of the sheet.
    smoke->Frame = 2;
    return smoke;
}

// Stores the human's id, not a reference, and DrawHuman looks it up at each draw, so the human may
// leave the world before the effect ends.
Ref<MyEffect> MyEffect::AddHuman(Human& human) {
    const auto effect = Add(Types::Human, human.Position + PointF(0, 0, human.GetFloorHeight()), nullptr,
                            {.human = human.Id});
    // Ties the effect to the form that is on top now; OnDraw disposes of it once another form is.
    // The other makers leave form_ null and skip that test.
    effect->form_ = FormManager::GetInstance().GetCurrentForm().Get();
    return effect;
}

Ref<MyEffect> MyEffect::AddGauge(int x, int y, int h, int wait, int showTime, int gaugeImg, int startPercent,
                                 int endPercent, int mapId) {
    return AddEffectAt(Types::Gauge, x, y, h,
                       {.mapId = mapId,
                        .wait = wait,
                        .img = gaugeImg,
                        .showTime = showTime,
                        .startPercent = startPercent,
                        .endPercent = endPercent});
}

Ref<MyEffect> MyEffect::AddNumber(int x, int y, int h, std::int64_t value, int numImg, int mapId) {
    return AddEffectAt(Types::Number, x, y, h, {.mapId = mapId, .amount = value, .img = numImg});
}

Ref<MyEffect> MyEffect::AddSpRack(int x, int y, int h, int wait, int spRackId) {
    return AddEffectAt(Types::SpRack, x, y, h, {.wait = wait, .id = spRackId});
}

Ref<MyEffect> MyEffect::AddSpRack2(int x, int y, int h, int wait, int spRackNum) {
    return AddEffectAt(Types::SpRack2, x, y, h, {.wait = wait, .amount = spRackNum});
}

Ref<MyEffect> MyEffect::AddCharmBonus(int x, int y, int h, int wait, int patternId) {
    return AddEffectAt(Types::CharmBonus, x, y, h, {.wait = wait, .id = patternId});
}

Ref<MyEffect> MyEffect::AddStoreTap(int x, int y, int h, int wait, int rewardType, int itemId,
                                    int rewardValue, bool byCleanUp) {
    // The popup is queued at once, whatever the wait of the flash. A reward of 0 or less queues
    // none, but the flash still plays.
    if (rewardValue > 0) PlayerData::GetInstance().AddPlayerGarbagePopup(rewardType, itemId, rewardValue);
    // Goes into Option.flash, which FlashSheet prefers to the sheet in the rule, so drawing and
    // lifetime both follow the chosen sheet.
    const int sheet = byCleanUp ? Res::RESEFFECT_SEB::STORE_TAP2 : Res::RESEFFECT_SEB::STORE_TAP;
    return AddEffectAt(Types::StoreTap, x, y, h, {.wait = wait, .flash = sheet});
}

// Uses Make, so the caller gets an effect that isn't in the world yet. The model is kept by id and
// looked up again when drawn.
Ref<MyEffect> MyEffect::MakeBlowBuilding(int x, int y, int h, const ChipModel& model, int frame) {
    return Make(Types::BlowBuilding, PointF(x, y, h), nullptr, {.id = model.id_, .frame = frame});
}

// --- Their life --------------------------------------------------------------------------------------------

Text MyEffect::MakeLabel() const {
    switch (Type) {
        case Types::Money:
            return Concat(Util::Comma(Option.amount), Option.showCurrency ? u"円" : u"");
        case Types::Number:
            return Util::Comma(Option.amount);
        case Types::ProductIcon:
        case Types::KPoint:
        case Types::Idea:
        case Types::Item:
            // With an amount of 0 or less the label is empty and the icon stands alone; 3 gives
            // X3.
            return Option.amount > 0 ? Concat(u"X", Util::Comma(Option.amount)) : u"";
        case Types::SpRack:
            return Language::LT(Data::spRackData[Option.id].name_);
        case Types::SpRack2:
            return Language::LT(u"専門ﾗｯｸﾎﾞｰﾅｽ <0>件！", Option.amount);
        default:
            return u"";
    }
}

// Call it only for a type that has a rule, since the rule is dereferenced when Option.flash is -1;
// one of the two must then name a sheet.
Seb& MyEffect::FlashSheet() const {
    return *Res::GetSeb(Res::Package::effect, Option.flash != -1 ? Option.flash : RuleOf(Type)->flash);
}

int MyEffect::Lifetime() const {
    if (Type == Types::Gauge) return Option.showTime;
    const EffectRule& rule = *RuleOf(Type);
    // Whether a flash counts is decided by the rule alone; Option.flash can replace the sheet but
    // can't add one to a type without it.
    return rule.life + (rule.flash == -1 ? 0 : FlashSheet().GetMaxFrame());
}

void MyEffect::OnUpdate() {
    if (!RuleOf(Type)) return;
    // The update that brings the wait to 0 doesn't touch Frame. With a wait of 2 and a lifetime of
    // 4, two updates count down, the next three set Frame to 1, 2 and 3, and the sixth disposes of
    // it.
    if (Option.wait > 0)
        --Option.wait;
    else if (++Frame >= Lifetime())
        Dispose();
}

bool MyEffect::IsShown() const {
    const EffectRule* rule = RuleOf(Type);
    // During the wait Frame stays as it was made, so a flash rests on its first picture and a
    // gauge at its starting percentage. The other types stay hidden until the wait is over.
    if (!rule || (Option.wait > 0 && rule->flash == -1 && Type != Types::Gauge)) return false;
    // KPoint and Idea don't get the "anywhere" meaning of -1: they are compared with the current
    // map's id like any other number.
    const bool isAnywhere = Option.mapId == -1 && Type != Types::KPoint && Type != Types::Idea;
    return isAnywhere || Option.mapId == S::CurrentMapId();
}

// --- Over the finished picture -----------------------------------------------------------------------------

void MyEffect::OnDraw(Graphics& g) {
    // Comes before IsShown, so the effect also goes when it is hidden at that moment.
    if (form_ && !AppData::IsTopForm(form_)) return Dispose();
    if (!IsShown()) return;
    const float x = Position.X, y = Position.Y - Position.H;
    switch (Type) {
        case Types::Money:
            return DrawMoney(g, x, y);
        case Types::Human:
            return DrawHuman(g);
        case Types::ProductIcon:
            return DrawProduct(g, x, y);
        case Types::KPoint:
            return DrawReward(g, x, y, 2);
        case Types::Idea:
            return DrawReward(g, x, y, 1);
        case Types::Item:
            return DrawItem(g, x, y);
        case Types::Gauge:
            return DrawGauge(g);
        case Types::Number:
            return DrawFloatingText(g, label_, x, y - BounceOf(Frame), 0, -1, Option.img);
        case Types::BestSales:
            return Res::GetSeb(Res::RESCOM_SEB::BEST)->Draw(g, x + 14, y - 16 + Hop(10), Frame);
        case Types::SpRack:
        case Types::SpRack2:
            return DrawSpRack(g, x, y);
        case Types::CharmBonus:
        case Types::StoreTap:
            return FlashSheet().Draw(g, x, y, std::min(Frame, FlashSheet().GetMaxFrame() - 1));
        case Types::Restock:
            return FlashSheet().Draw(g, x, y, Frame, 2);
        default:
            return;
    }
}

// Splits the length into four steps and then rests on the last offset. With a length of 10, frames
// 0 to 2 give 0, frame 3 gives -2, frame 5 gives -4, frame 8 gives -3, and from frame 10 on it
// stays at -2.
int MyEffect::Hop(int length) const {
    return ANIM_PRODUCT_OFFSET[std::clamp(Frame * 4 / length, 0, 4)];
}

// Icon and digits hop one by one where the picture is favoured, and else rise together.

void MyEffect::DrawMoney(Graphics& g, float x, float y) const {
    const bool rich = AppData::IsPriorityDrawing();
    Res::GetSeb(Res::RESICON_SEB::REGI_ICON)
        ->Draw(g, x, rich ? y - 14 + Hop(10) : y - 3 - BounceOf(Frame), 2);
    // In the plain form the label uses the same bounce as the icon, which keeps the icon 3 pixels
    // above it throughout.
    DrawFloatingText(g, label_, x + 14, y - (rich ? 12 : BounceOf(Frame)), Frame, rich ? 10 : -1);
}

void MyEffect::DrawProduct(Graphics& g, float x, float y) const {
    constexpr int kHeight = 18;
    // Shared by icon and label in the plain form, so they climb together, 9 pixels apart.
    const int rise = RiseOf(Frame, 12, 10);
    const bool rich = AppData::IsPriorityDrawing();
    Res::GetSeb(Res::RESPRODUCT_SEB::MEDIUM)
        ->Draw(g, x, rich ? y - kHeight + Hop(5) : y - 12 - rise, Data::productData[Option.id].img_);
    DrawFloatingText(g, label_, x + 28, y - (rich ? 12 : 3 + rise), Frame, rich ? 5 : -1);
}

void MyEffect::DrawReward(Graphics& g, float x, float y, int iconFrame) const {
    const bool rich = AppData::IsPriorityDrawing();
    // Zero in the favoured form, where the hop replaces the climb and the label keeps its height.
    const int rise = rich ? 0 : RiseOf(Frame, 20, 15);
    Res::GetSeb(Res::RESICON_SEB::ICON_PITOGRAPH)->Draw(g, x, y - 3 - rise + (rich ? Hop(10) : 0), iconFrame);
    DrawFloatingText(g, label_, x + 16, y - rise, Frame, rich ? 10 : -1);
}

void MyEffect::DrawItem(Graphics& g, float x, float y) const {
    const ItemData& item = Data::itemData[Option.id];
    tarvex::Seb& icons = *Res::GetSeb(Res::Package::icon, item.seb_);
    // The first sprite only supplies the size, which places the label to the right of icons of
    // differing widths.
    const Sprite icon = icons.GetSprite(0, 0);
    if (AppData::IsPriorityDrawing()) {
        icons.Draw(g, x, y - icon.H / 2 + Hop(5), item.iconFrame_);
        DrawFloatingText(g, label_, x + icon.W + 2, y - icon.H / 2, Frame, 5);
    } else {
        icons.Draw(g, x, y - 1 - RiseOf(Frame, 12, 10), item.iconFrame_);
        DrawFloatingText(g, label_, x + icon.W, y - 3 - RiseOf(Frame, 12, 10), Frame, -1);
    }
}

void MyEffect::DrawGauge(Graphics& g) const {
    const Ref<Image>& gauge = Res::GetImage(Res::Package::gauge, Option.img);
    const int percent =
        Util::RateConvert(Frame, 0, Option.showTime - 10, Option.startPercent, Option.endPercent, true);
    AppData::DrawGauge(g, gauge, Position.X - gauge->GetWidth() / 2, Position.Y + 3,
                       percent * gauge->GetWidth() / 100);
}

void MyEffect::DrawSpRack(Graphics& g, float x, float y) const {
    tarvex::Seb& flash = FlashSheet();
    const int last = flash.GetMaxFrame() - 1;
    // The effect outlives its flash by the life in its rule, so the frame is held at the last
    // picture.
    flash.Draw(g, x, y, std::min(Frame, last));
    // The text waits for that last picture, because its first sprite is the box the text is fitted
    // into, with a margin of 2 pixels on each side.
    if (Frame < last) return;
    const Sprite box = flash.GetSprite(last, 0);
    TextLayout::Draw(g, label_, x + box.TransX + 2, y + box.TransY + 2, box.W - 4, box.H - 4, Graphics::WHITE,
                     0, Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
}

void MyEffect::DrawHuman(Graphics& g) {
    const Ref<Human> human = World->GetObject<Human>(Option.human);
    // Falls from 128 by 15 a frame: 8 is left at frame 8, and from frame 9 on nothing is drawn.
    const int opacity = 128 - 15 * Frame;
    if (human && opacity > 0) {
        // The part above 1 is divided by the zoom, so the swelling is weaker the closer the camera
        // is. At frame 5 the scale is 2.5 with a zoom of 100 and 1.75 with 200.
        const float scale = (0.2f * Frame + 0.5f) * 100 / World->Camera.Zoom() + 1;
        g.PushRenderMode(Graphics::OP_ADD, opacity, 255 - opacity);
        // Scales around the point (0, 4), which stays where it is.
        g.PushMatrix(Matrix::Translate(0, -4).PostScale(scale, scale).PostTranslate(0, 4));
        // Pops in the reverse order of the pushes, when the block is left after the human is
        // drawn.
        const Finally pop([&] {
            g.PopMatrix();
            g.PopRenderMode();
        });
        human->DrawHuman(g, human->Position.X,
                         human->Position.Y - human->Position.H - human->GetFloorHeight());
    }
    // Also ends the effect when the main screen exists but is covered by another form.
    if (MainScreen* screen = MainScreen::Current(); screen && !AppData::IsTopForm(&screen->Form())) Dispose();
}

// --- Among the things on the map ---------------------------------------------------------------------------

// Clouds count their frames as they are drawn, since the world stands still while the player builds.
void MyEffect::OnDynamicRender(Graphics& g) {
    // Tests the map the effect was made on; Option.mapId and the wait play no part here.
    if (!Map || Map->Id != S::CurrentMapId()) return;
    // Draws `frame` and disposes of the effect once `next` is past the sheet. With Frame / 2 and
    // (Frame + 1) / 2 each picture stays for two draws, and a sheet of 3 ends with the draw at
    // Frame 5.
    const auto play = [&](Res::RESEFFECT_SEB::Id id, int frame, int next) {
        tarvex::Seb& sheet = *Res::GetSeb(id);
        g.SetDepth(GetDepth());
        if (frame < sheet.GetMaxFrame()) sheet.Draw(g, Position.X, Position.Y - Position.H, frame);
        if (next >= sheet.GetMaxFrame()) Dispose();
        Frame++;
    };
    switch (Type) {
        case Types::BlowBuilding:
            return DrawBlownBuilding(g);
        case Types::Kirakira:
            return play(Res::RESEFFECT_SEB::KIRAKIRA, Frame / 2, (Frame + 1) / 2);
        case Types::Smoke:
            return play(Res::RESEFFECT_SEB::SMOKE, Frame / 2, (Frame + 1) / 2);
        case Types::Destruct:
            // Starts with the sheet's second picture and moves on at each draw; the draw that
            // finds no picture left only disposes.
            return play(Res::RESEFFECT_SEB::DESTRUCT, Frame + 1, Frame + 1);
        default:
            return;
    }
}

// Needs a Map, which OnDynamicRender has checked. Frame raises the building by adding to its
// height, and Frame itself is moved by OnUpdate, not here.
void MyEffect::DrawBlownBuilding(Graphics& g) const {
    const int opacity = Frame < 6 ? 255 : Graph::Easing(255, 0, 4, Frame, 0);
    g.PushRenderMode(Graphics::OP_ADD, opacity, 255 - opacity);
    const Finally pop([&] { g.PopRenderMode(); });
    Data::chipModel[Option.id].Render(g, Position.X, Position.Y,
                                      Position.H + Graph::Easing(0, 140, 6, Frame, 80), Option.frame,
                                      static_cast<TfMap&>(*Map));
}

}  // namespace game
