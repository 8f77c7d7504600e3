/*
 * Settles overlaps between remarks, amounts, goods and gauges by comparing rectangles on the map.
 * One MakeRoom takes an effect and moves or removes it, or what is in its way; the other decides
 * whether a remark may appear and clears its area. Both walk the live objects of the world through
 * ForOthers, change positions directly and dispose of goods that lose. Gauges are raised last,
 * when the area they must clear is settled.
 */
#include "game/store/map/Overhead.h"

#include "base/graphics/Font.h"
#include "base/text/Language.h"
#include "framework/world/BalloonObject.h"
#include "framework/world/TfFukidashi.h"
#include "framework/world/WorldComponent.h"
#include "game/store/map/MapManager.h"
#include "game/store/map/MyEffect.h"

namespace game::overhead {
namespace {

// Rectangles that merely share an edge don't touch, so lifting something by exactly its overlap is
// enough to part it from the other.
bool Touch(const RectF& a, const RectF& b) {
    return a.X < b.Right() && b.X < a.Right() && a.Y < b.Bottom() && b.Y < a.Bottom();
}

// Measured from the translated text at size 9, centred on the remark and ending at its height. A
// text 48 wide gives an area 60 wide that begins 30 left of the position.
RectF AreaOf(const BalloonObject& remark) {
    constexpr float kFrame = 12, kHeight = 18;
    Font font;
    font.SetSize(9);
    const float width = font.StringWidthF(Language::LT(TfFukidashi::GetText(remark.balloonId_))) + kFrame;
    return {remark.Position.X - width / 2, remark.Position.Y - remark.Position.H - kHeight, width, kHeight};
}

/// `act` gets each other one that can be read in the area, and ends the search by returning true.
template <class Thing>
void ForOthers(const WorldObject& self, const auto& act) {
    for (const Ref<Thing>& other : MapManager::GetInstance().world_->GetObjects<Thing>()) {
        // Disposed objects can still be in the list, so they are passed over here.
        if (other.Get() != &self && !other->IsDisposed() && act(*other)) return;
    }
}

/// With what lies above it of the same basket.
void Remove(MyEffect& goods) {
    goods.Dispose();
    // Goods without a human belong to no basket, and matching on -1 would take unrelated ones
    // along.
    if (goods.Option.human == -1) return;
    ForOthers<MyEffect>(goods, [&](MyEffect& other) {
        if (other.Option.human == goods.Option.human && other.Type == goods.Type &&
            other.Position.Y < goods.Position.Y)
            other.Dispose();
        return false;
    });
}

void RaiseGauges(const WorldObject& sign, const RectF& taken) {
    ForOthers<MyEffect>(sign, [&](MyEffect& gauge) {
        if (gauge.Type == MyEffect::Types::Gauge && Touch(gauge.Area(), taken))
            gauge.Position.Y -= gauge.Area().Bottom() - taken.Y;
        return false;
    });
}

}  // namespace

void MakeRoom(MyEffect& sign) {
    const bool isGauge = sign.Type == MyEffect::Types::Gauge;
    // Gauges go on even when IsRead is false.
    if (!isGauge && !sign.IsRead()) return;
    const bool isGoods = sign.Type == MyEffect::Types::ProductIcon;
    // True ends the search, which happens only for goods: they are gone after the first hit, while
    // an amount or gauge is lifted and must still be tested against the rest.
    const auto avoid = [&](const RectF& taken) {
        if (!Touch(sign.Area(), taken)) return false;
        if (isGoods)
            Remove(sign);
        else
            sign.Position.Y -= sign.Area().Bottom() - taken.Y;
        return isGoods;
    };
    ForOthers<BalloonObject>(sign, [&](const BalloonObject& remark) { return avoid(AreaOf(remark)); });
    if (sign.IsDisposed()) return;
    ForOthers<MyEffect>(sign, [&](MyEffect& other) {
        if (!other.IsRead()) return false;
        // Goods yield to an amount that arrives, but not to other goods or to a gauge; in those
        // cases the newcomer is the one to go or rise.
        const bool givesWay = !isGoods && !isGauge && other.Type == MyEffect::Types::ProductIcon;
        if (!givesWay) return avoid(other.Area());
        if (Touch(sign.Area(), other.Area())) Remove(other);
        return false;
    });
    if (!isGauge && !sign.IsDisposed()) RaiseGauges(sign, sign.Area());
}

bool MakeRoom(const BalloonObject& remark, bool isUrgent) {
    const RectF area = AreaOf(remark);
    const auto isIn = [&](const MyEffect& sign) { return sign.IsRead() && Touch(area, sign.Area()); };
    bool isFree = true;
    ForOthers<BalloonObject>(remark, [&](const BalloonObject& other) {
        // Overwritten for each remark, which works because the search stops at the first one that
        // touches.
        isFree = !Touch(area, AreaOf(other));
        return !isFree;
    });
    ForOthers<MyEffect>(remark, [&](const MyEffect& sign) {
        if (sign.Type != MyEffect::Types::ProductIcon && isIn(sign)) isFree = false;
        return !isFree;
    });
    // Nothing has been changed up to here, so a refused remark leaves the others as they were. An
    // urgent one goes on and leaves the amounts in its area alone.
    if (!isFree && !isUrgent) return false;

    ForOthers<MyEffect>(remark, [&](MyEffect& sign) {
        if (sign.Type == MyEffect::Types::ProductIcon && isIn(sign)) Remove(sign);
        return false;
    });
    RaiseGauges(remark, area);
    return true;
}

}  // namespace game::overhead
