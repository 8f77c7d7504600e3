/*
 * Moves a customer through a visit and draws people on the map. OnUpdate asks GoOn for new work
 * whenever the task queue is empty, and GoOn uses step_ to pick the next stop, with Choose finding
 * the building. The clerk skips all this and just advances its animation. Drawing takes the
 * pictures from AppData, so the packages must be loaded first.
 */
#include "game/demo/Person.h"

#include "base/graphics/Graphics.h"
#include "base/io/StreamUtil.h"
#include "base/resources/ResourceManager.h"
#include "framework/widgets/TfUtil.h"
#include "game/demo/Demo.h"
#include "resid/body.h"
#include "resid/sound.h"

namespace game::demo {
namespace {

constexpr int kHeight = 36, kHalfWidth = 10;

}  // namespace

// --- Its visit ---------------------------------------------------------------------------------------------

void Person::OnUpdate() {
    frame_++;
    if (IsClerk()) return;
    if (task_->Empty()) GoOn();
    task_->Update();
}

TfBuilding* Person::Choose(bool shelf) const {
    TfBuilding* best = nullptr;
    int count = 0, fewest = 0;
    for (TfBuilding* building : static_cast<StoreMap&>(*Map).Buildings()) {
        const int id = building->ModelId();
        // Shelves are the ids from SHELF up; otherwise the register alone counts.
        if (shelf ? id < ChipModel::SHELF : id != ChipModel::REGISTER) continue;
        const int people = building->GetQueueNum(0, true);
        if (best && people > fewest) continue;
        if (!best || people < fewest) count = 0;
        fewest = people;
        // Picks evenly among the least used in one pass. With queues of 2, 1 and 1, the second
        // replaces the first and restarts the count, then the third replaces the second with a
        // chance of 1 in 2.
        if (TfUtil::Random(++count) == 0) best = building;
    }
    return best;
}

void Person::GoOn() {
    constexpr int kShelves = 2;
    ClearQueue();
    // Steps 0 and 1 visit shelves, 2 the register, and later ones leave. The step advances even
    // when no building is found, so a store without shelves can't hold a customer forever.
    const int step = step_++;
    if (step <= kShelves) {
        if (const TfBuilding* target = Choose(step < kShelves)) {
            task_->AddQueue(target, 0, -1);
            task_->AddWait(step < kShelves ? 30 : 40);
        }
        return;
    }
    if (step == kShelves + 1 && Map->GetModelNum(ChipModel::REGISTER, true) > 0)
        AppData::Get().Play(R::Sound::SE_CASHIER);
    // Gives column 0 or the last one, so customers leave at either end of the street.
    const int side = TfUtil::Random(2) * (Map->Width() - 1);
    task_->AddRoute(Map->GetCellCenter(side, AppData::STREET), false);
    task_->AddRemove();
}

void Person::Speak() {
    static constexpr Text kTexts[] = {u"イイネ！", u"ありがとう", u"最高！", u"やったね！"};
    SetFukidashi(IsClerk() ? Text(u"新商品をつくりましょう！") : kTexts[look_ % std::ssize(kTexts)], 50);
}

// --- Its picture -------------------------------------------------------------------------------------------

bool Person::IsHit(const PointF& point) const {
    // With Y growing downwards, a person at Y 100 is hit from 64 to 104.
    return std::abs(point.X - Position.X) <= kHalfWidth && point.Y <= Position.Y + 4 &&
           point.Y >= Position.Y - kHeight;
}

void Person::OnDynamicRender(Graphics& g) {
    const ResourceManager& people = *AppData::Get().People;
    // Filled once, so look_ must be settled before the first drawing.
    if (clothes_.empty()) clothes_.emplace(0, port::At(people.img, look_));
    const bool walks = Position != LastPosition;
    Seb& body = *port::At(people.seb, (walks ? R::Body::WALK_L_U : R::Body::STAND_L_U) + std::max(dir_, 0));
    // Each picture lasts 4 updates: with 3 frames, a count of 13 shows frame 0. The lower bound of
    // 1 prevents a division by zero.
    const int frame = frame_ / 4 % std::max(body.GetMaxFrame(), 1);

    const TfMapChip* chip = GetMapchip();
    const int light = chip ? static_cast<int>(chip->SurfaceColor) : Graphics::WHITE;
    g.PushBlendMode(Graphics::BLEND_LIGHT, light);
    const Finally pop([&] { g.PopBlendMode(); });
    const float y = Position.Y - Position.H - static_cast<float>(GetFloorHeight());
    // The whole body is drawn once per piece, clipped to it, so that its parts can have different
    // depths.
    for (const RenderPartition& piece : GetRenderPartition(body, frame)) {
        g.SetDepth(piece.Depth);
        g.PushImageClip(piece.Clip.X, piece.Clip.Y, piece.Clip.Width, piece.Clip.Height);
        body.DrawFrame(g, Position.X, y, people.img, &clothes_, frame);
        g.PopImageClip();
    }
}

// --- Its record --------------------------------------------------------------------------------------------

void Person::OnSerialize(OutputStream& stream) const {
    // OnDeserialize must read in this same order.
    StreamUtil::WriteInt(stream, look_);
    StreamUtil::WriteInt(stream, step_);
}

void Person::OnDeserialize(InputStream& stream) {
    look_ = StreamUtil::ReadInt(stream);
    step_ = StreamUtil::ReadInt(stream);
}

}  // namespace game::demo
