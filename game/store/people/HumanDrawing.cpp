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
#include "game/store/business/VehicleManager.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/BodySet.h"

#include <cmath>

namespace game {
namespace {

// The first of four body sheets each
constexpr int kWalkWithBag = 36, kStandWithUmbrella = 90, kWalkWithUmbrella = 94;

/// The piece of the body knows it best.
constexpr float kOwnDepth = std::numeric_limits<float>::quiet_NaN();

int SheetWithBasket(const MotionData& motion, Human::BASKET_SIZE size) {
    const int sheets[] = {-1, motion.small_basket_seb_, motion.mediuml_basket_seb_, motion.large_basket_seb_};
    const int sheet = sheets[static_cast<int>(size) + 1];
    return sheet != -1 ? sheet : motion.baseSeb_;
}

}  // namespace

// --- Its body --------------------------------------------------------------------------------------------

int Human::GetMotionSebId() {
    const MotionData& motion = Data::motionData[motionId_];
    anim_loop_ = motion.Check(MotionData::FLAG_LOOP);
    const bool isCustomer = type_ == TYPE_CUSTOMER, underUmbrella = flag_move_.Has(FLAG_MOVE_UMBRELLA);
    if (flag_.Has(FLAG_MOVE_DISTANCE) && (isCustomer || type_ == TYPE_CLERK)) {
        if (underUmbrella) return kWalkWithUmbrella + dir_;
        if (flag_move_.Has(FLAG_MOVE_BAG)) return kWalkWithBag + dir_;
        return SheetWithBasket(Data::motionData[MotionData::WALK], GetBasketSize()) + dir_;
    }
    if (!isCustomer) return motion.baseSeb_ + dir_;
    return (underUmbrella ? kStandWithUmbrella : SheetWithBasket(motion, GetBasketSize())) + dir_;
}

int Human::GetMotionMaxFrame() const {
    const std::vector<int>& length = Data::motionData[motionId_].animFrame_;
    if (type_ == TYPE_CLERK && (motionId_ == MotionData::SCAN || motionId_ == MotionData::STOCK))
        return Util::RateConvert(cl_data_->GetDevelop(), 0, 999, port::At(length, 1), port::At(length, 0),
                                 true);
    return port::At(length, 1);
}

float Human::GetBodyDepth(const MapChip* chip) const {
    if (!chip) return kOwnDepth;
    const float normal = chip->GetDepth(DepthLayer::Normal), top = chip->GetDepth(DepthLayer::Top);
    const Building* building = chip->GetBuilding();
    if ((type_ == TYPE_CLERK || type_ == TYPE_RIVALCLERK) && building && building->IsRegister() &&
        chip->Xi() == building->Lxi_ && chip->Yi() == building->Tyi_)
        return normal + DEPTH_OFFSET_REGISTER;
    using Vehicle = VehicleManager::VEHICLE_TYPE;
    if (vehicleType_ == Vehicle::DELIVERY_TRUCK || vehicleType_ == Vehicle::BUS)
        return top + DEPTH_OFFSET_VEHICLE + (dir_ == DIR_RIGHT ? GameMap::DEPTH_OFFSET_FENCE + 15 : 0);
    if (vehicleType_ != Vehicle::NONE) return top + DEPTH_OFFSET_VEHICLE + 1;
    if (task_->Current() == HumanTask::ID_EAT)
        return IsInStore() ? top : normal + DEPTH_OFFSET_OUTDOOR + DEPTH_OFFSET_EAT_OUT;
    return IsInStore() ? GetIndoorDepth(*chip) : GetOutdoorDepth(*chip);
}

float Human::GetIndoorDepth(const MapChip& chip) const {
    const ChipModel* model = chip.Model();
    if (!model || (model->sizeWidth_ == 1 && model->sizeHeight_ == 1)) return kOwnDepth;
    const int rotation = chip.GetRotation();
    const float depth = chip.GetDepth(rotation == 0 || rotation == 3 ? DepthLayer::Back : DepthLayer::Top);
    const PointF in = Position - PointF(Point(chip.X(), chip.Y()));
    if (model->type_ == ChipModel::TYPE_REGISTER) return depth + in.Y * 0.1f;
    if (model->type_ != ChipModel::TYPE_BREAK_ROOM && model->type_ != ChipModel::TYPE_TOILET) return depth;
    return depth + (rotation == 2 ? in.X * 0.2f : rotation == 1 ? in.Y * 0.15f : 0);
}

float Human::GetOutdoorDepth(const MapChip& chip) const {
    const auto isAlliance = [&](int dx, int dy) {
        const MapChip* other = map_().GetMapChipFromLocation(chip.Xi() + dx, chip.Yi() + dy);
        return other && other->Type() == ChipModel::TYPE_ALLIANCE;
    };
    const float depth = chip.GetDepth(DepthLayer::Normal) + DEPTH_OFFSET_OUTDOOR;
    if (isAlliance(0, -1) || isAlliance(-1, 0) || isAlliance(-1, 1)) return depth + DEPTH_OFFSET_ALLIANCE;
    return chip.Check(ChipModel::FLAG_INNER_WALL) ? depth + DEPTH_OFFSET_BACK_OUTSIDE_WALL : depth;
}

void Human::OnDynamicRender(Graphics& g) {
    const bool behindDoor = flag_.Has(FLAG_IN_TOILET) || flag_cl_.Has(FLAG_CL_IN_BREAK);
    if (mapId_ != S::CurrentMapId || behindDoor || type_ == TYPE_ALIIANCECLERK ||
        type_ == TYPE_EVENTCUSTOMER || !GameMap::Ch_drawOutdoorWall())
        return;
    const Ref<Seb>& sheet = Res::GetSeb(Res::Package::body, GetMotionSebId());
    if (!sheet) return;
    lastRenderSeb_ = GetMotionSebId();
    lastRenderFrame_ = BodySet::GetFrame(lastRenderSeb_, frame_, anim_loop_);

    const float x = Position.X, y = Position.Y - Position.H - static_cast<float>(GetFloorHeight());
    const float fixedDepth = GetBodyDepth(map_().GetMapChip(Position.X, Position.Y));
    float depth = fixedDepth;
    {
        g.PushRenderMode(Graphics::OP_REPL, alpha, 255 - alpha);
        if (type_ == TYPE_CLERK || type_ == TYPE_CUSTOMER) g.SetSubject(this);
        const Finally popMode([&] {
            g.SetSubject(nullptr);
            g.PopRenderMode();
        });
        if (std::isnan(fixedDepth)) {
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
    if (type_ == TYPE_CUSTOMER) DrawMarks(g, depth);
    if (type_ == TYPE_CLERK) DrawStaminaGuage(g, depth);
    DrawLight(g, x, y, depth, lastRenderSeb_, lastRenderFrame_);
    if (type_ == TYPE_CLERK) DrawAura(g, depth);
}

void Human::DrawHuman(Graphics& g, float x, float y) {
    const bool showName = PlayerData::GetInstance().showDebugInfo[type_ == TYPE_CLERK ? 2 : 1];
    AppDraw::DrawHuman(g, ToInt(x), ToInt(y), lastRenderSeb_, lastRenderFrame_, *this, showName);
}

void Human::DrawLight(Graphics& g, float x, float y, float depth, int seb, int frame) const {
    if (!GameMap::IsNight()) return;
    Seb& sheet = *Res::GetSeb(Res::Package::body, seb);
    for (const Sprite& sprite : sheet.GetSprites(frame)) {
        if (!AppDraw::IsLight(sprite.TexId)) continue;
        g.SetDepth(dir_ == DIR_LEFT ? depth - DEPTH_OFFSET_VEHICLE_LIGHT
                                    : depth + DEPTH_OFFSET_VEHICLE_LIGHT);
        sheet.Draw(g, x, y, Resource::body->img, nullptr, sprite);
    }
}

}  // namespace game
