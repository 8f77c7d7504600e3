// A person on the map: its body and its light, at the right depth.
#include "game/store/people/Human.h"

#include "base/graphics/Graphics.h"
#include "base/resources/ResourceManager.h"
#include "base/resources/Seb.h"
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/resid/Res.h"
#include "game/resid/Resource.h"
#include "game/shell/Util.h"
#include "game/state/S.h"
#include "game/store/AppDraw.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/BodySet.h"

#include <cmath>

namespace game {
namespace {

/// The piece of the body knows it best.
constexpr float kOwnDepth = std::numeric_limits<float>::quiet_NaN();

}  // namespace

// --- Its body --------------------------------------------------------------------------------------------

int Human::GetMotionSebId() const {
    // The sheets of a motion lie in a row, one for each direction: with a base of 40, a person
    // facing left (3) uses 43.
    return Data::motionData[motionId_].baseSeb_ + dir_;
}

int Human::GetMotionMaxFrame() const {
    return port::At(Data::motionData[motionId_].animFrame_, 1);
}

// The first case that fits decides: staff at the register's chip (Lxi_, Tyi_), then eating, then
// indoors or outdoors. The answer may be kOwnDepth, so test it with std::isnan before reckoning
// with it.
float Human::GetBodyDepth(const MapChip& chip) const {
    const Building* building = chip.GetBuilding();
    const float normal = chip.GetDepth(DepthLayer::Normal);
    if (IsStaff() && building && building->IsRegister() && chip.Xi() == building->Lxi_ &&
        chip.Yi() == building->Tyi_)
        return normal + DEPTH_OFFSET_REGISTER;
    if (task_->Current() == HumanTask::ID_EAT)
        return IsInStore() ? chip.GetDepth(DepthLayer::Top)
                           : normal + DEPTH_OFFSET_OUTDOOR + DEPTH_OFFSET_EAT_OUT;
    return IsInStore() ? GetIndoorDepth(chip) : GetOutdoorDepth(chip);
}

float Human::GetIndoorDepth(const MapChip& chip) const {
    const ChipModel* model = chip.Model();
    // On bare floor or furniture of a single chip the pieces of the body bring their own depth;
    // larger things need one depth for the whole body.
    if (!model || (model->sizeWidth_ == 1 && model->sizeHeight_ == 1)) return kOwnDepth;
    const int rotation = chip.GetRotation();
    const float depth = chip.GetDepth(rotation == 0 || rotation == 3 ? DepthLayer::Back : DepthLayer::Top);
    const PointF in = Position - PointF(Point(chip.X(), chip.Y()));
    // The depth grows as the person goes further down the chip: 20 below its origin adds 2.
    if (model->type_ == ChipModel::TYPE_REGISTER) return depth + in.Y * 0.1f;
    if (model->type_ != ChipModel::TYPE_BREAK_ROOM && model->type_ != ChipModel::TYPE_TOILET) return depth;
    // Only two rotations shift it: 30 to the right at rotation 2 adds 6, and 20 down at rotation 1
    // adds 3.
    return depth + (rotation == 2 ? in.X * 0.2f : rotation == 1 ? in.Y * 0.15f : 0);
}

float Human::GetOutdoorDepth(const MapChip& chip) const {
    const auto isAlliance = [&](int dx, int dy) {
        const MapChip* other = map_().GetMapChipFromLocation(chip.Xi() + dx, chip.Yi() + dy);
        return other && other->Type() == ChipModel::TYPE_ALLIANCE;
    };
    const float depth = chip.GetDepth(DepthLayer::Normal) + DEPTH_OFFSET_OUTDOOR;
    // A neighbouring alliance building wins over an inner wall: the first gives 29.9 above the
    // normal depth, the second 2.1 below it.
    if (isAlliance(0, -1) || isAlliance(-1, 0) || isAlliance(-1, 1)) return depth + DEPTH_OFFSET_ALLIANCE;
    return chip.Check(ChipModel::FLAG_INNER_WALL) ? depth + DEPTH_OFFSET_BACK_OUTSIDE_WALL : depth;
}

void Human::OnDynamicRender(Graphics& g) {
    if (mapId_ != S::CurrentMapId || IsBehindDoor() || !GameMap::Ch_drawOutdoorWall()) return;
    const Ref<Seb>& sheet = Res::GetSeb(Res::Package::body, GetMotionSebId());
    if (!sheet) return;
    // Stored before anything is drawn, since DrawHuman takes sheet and frame from these fields and
    // not as arguments. When nothing is drawn they keep their last values.
    lastRenderSeb_ = GetMotionSebId();
    lastRenderFrame_ =
        BodySet::GetFrame(lastRenderSeb_, frame_, Data::motionData[motionId_].Check(MotionData::FLAG_LOOP));

    // Only the drawn y is raised by the person's height and the floor's; the chip is looked up by
    // the place on the ground, so the depth doesn't change with the height.
    const float x = Position.X, y = Position.Y - Position.H - static_cast<float>(GetFloorHeight());
    const MapChip* chip = map_().GetMapChip(Position.X, Position.Y);
    const float fixedDepth = chip ? GetBodyDepth(*chip) : kOwnDepth;
    float depth = fixedDepth;
    {
        // The two weights add up to 255, so an alpha of 160 mixes the body with 95 parts of what
        // is behind it.
        g.PushRenderMode(Graphics::OP_REPL, alpha, 255 - alpha);
        if (HasCard()) g.SetSubject(this);
        // Undoes both settings when the block ends, so the marks and the light below are neither
        // faded nor tied to the tap.
        const Finally popMode([&] {
            g.SetSubject(nullptr);
            g.PopRenderMode();
        });
        // A comparison with == would never hold here, because NaN isn't equal even to itself.
        if (std::isnan(fixedDepth)) {
            // Draws the whole body once for each piece, clipped to that piece, so that parts of
            // one person can lie before and behind the same thing. The last piece's depth stays in
            // `depth` for the marks and the light.
            for (const RenderPartition& piece : GetRenderPartition(*sheet, lastRenderFrame_)) {
                g.SetDepth(depth = piece.Depth);
                g.PushImageClip(piece.Clip.X, piece.Clip.Y, piece.Clip.Width, piece.Clip.Height);
                const Finally popClip([&] { g.PopImageClip(); });
                DrawHuman(g, x, y);
            }
        } else {
            g.SetDepth(depth);
            DrawHuman(g, x, y);
        }
    }
    DrawMarks(g, depth);
    DrawLight(g, x, y, depth, lastRenderSeb_, lastRenderFrame_);
}

void Human::DrawHuman(Graphics& g, float x, float y) {
    const bool showName = PlayerData::GetInstance().showDebugInfo[GetLooks().type == AppDraw::CLERK ? 2 : 1];
    AppDraw::DrawHuman(g, ToInt(x), ToInt(y), lastRenderSeb_, lastRenderFrame_, *this, showName);
}

void Human::DrawLight(Graphics& g, float x, float y, float depth, int seb, int frame) const {
    if (!GameMap::IsNight()) return;
    Seb& sheet = *Res::GetSeb(Res::Package::body, seb);
    for (const Sprite& sprite : sheet.GetSprites(frame)) {
        // The body has been drawn already; only the sprites that are lights are drawn again, at a
        // depth of their own.
        if (!AppDraw::IsLight(sprite.TexId)) continue;
        // Facing left the light goes 28 to the back, otherwise 28 to the front.
        g.SetDepth(dir_ == DIR_LEFT ? depth - DEPTH_OFFSET_VEHICLE_LIGHT
                                    : depth + DEPTH_OFFSET_VEHICLE_LIGHT);
        sheet.Draw(g, x, y, Resource::body->img, nullptr, sprite);
    }
}

}  // namespace game
