/*
 * Shows the clerks on their break in a balloon above their room, a panel for each with condition,
 * portrait and a gauge of the recovery. InitBreakRoom finds the balloon's place from the room's
 * building or, without one, from the clerks' floor; panels start at its left edge and slide to the
 * stops that UpdateStopY hands out. Update moves the panels, drops clerks whose break is over and
 * renews the count that DrawBreakRoomInfo goes by.
 */
#include "game/store/people/BreakRoom.h"

#include "base/graphics/Graphics.h"
#include "base/resources/Image.h"
#include "base/resources/Seb.h"
#include "framework/map/Reading.h"
#include "game/data/Data.h"
#include "game/data/SaveStream.h"
#include "game/player/AppData.h"
#include "game/resid/Res.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/AppDraw.h"
#include "game/store/map/GameMap.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"
#include "resid/com.h"
#include "resid/gauge.h"
#include "resid/icon.h"
#include "resid/window.h"

namespace game {
namespace {

// The seven values that ClerkPanel::Serialize writes, at four bytes each. A field added there and
// in Deserialize has to be added here too.
constexpr int kPanelBytes = 28;
constexpr int kPanelTop = 50;  // in the balloon

const Ref<Image>& BalloonImage() {
    return Res::GetImage(Res::RESCOM_IMG::TALK_04);
}

const Ref<Image>& PanelImage() {
    return Res::GetImage(Res::RESWINDOW_IMG::WINDOW_CLERK_03);
}

/// Without its package a picture takes no room.
Size SizeOf(const Ref<Image>& image) {
    return image ? Size(image->GetWidth(), image->GetHeight()) : Size();
}

}  // namespace

// --- A panel ---------------------------------------------------------------------------------------------

void ClerkPanel::Update() {
    Tick(frame_);
    if (state_ == STATE::FADE_OUT || (state_ == STATE::STAY && x_ == stopX_)) return;
    // The way starts from the present x_ and not from where the slide began, so each step covers a
    // part of what is left. Reaching MOVE_FRAME ends the entrance, with its sound, once.
    x_ = Util::RateConvert(++anim_frame_, 0, MOVE_FRAME, x_, stopX_, true);
    if (state_ != STATE::FRAME_IN || anim_frame_ < MOVE_FRAME) return;
    AppData::PlaySe(SoundDefine::BreakRoomStart, 50);
    anim_frame_ = 0;
    state_ = STATE::STAY;
}

void ClerkPanel::Draw(Graphics& g) const {
    const int recovery = Data::clerkData[clerkId_].GetStaminaRecoveryTime();
    const Size window = SizeOf(PanelImage());
    const int center = x_ + window.Width / 2;

    Seb& condition = *Res::GetSeb(Res::RESICON_SEB::CONDITION);
    const int side = condition.GetSprite(0, 0).H;
    // The icon runs backwards through its sheet as the clerk recovers: with 5 frames it begins at
    // frame 4 and ends at 0 when frame_ reaches the recovery time.
    condition.Draw(g, center - side / 2, y_ - side,
                   Util::RateConvert(frame_, 0, recovery, condition.GetMaxFrame() - 1, 0, true));
    g.DrawImage(PanelImage(), x_, y_);
    {
        // Cuts the figure off below the panel's top 25 rows. The block ends the clip before the
        // gauge is drawn, which lies beneath the panel and would otherwise vanish.
        g.PushImageClip(x_, y_, window.Width, 25);
        const Finally pop([&] { g.PopImageClip(); });
        AppDraw::DrawCharacter(g, AppDraw::CLERK, center, y_ + window.Height, clerkId_, 1, 0,
                               AppDraw::UniformOf(S::CurrentMapId));
    }
    AppDraw::DrawGauge(g, Res::GetImage(Res::RESGAUGE_IMG::GAUGE_00), center, y_ + window.Height + 2, frame_,
                       recovery);
}

void ClerkPanel::Serialize(OutputStream& stream) const {
    WriteValues(stream, static_cast<int>(state_), clerkId_, x_, y_, stopX_, frame_, anim_frame_);
}

void ClerkPanel::Deserialize(InputStream& stream) {
    state_ = ReadEnum(stream, STATE::FADE_OUT);
    ReadValues(stream, clerkId_, x_, y_, stopX_, frame_, anim_frame_);
}

// --- The room --------------------------------------------------------------------------------------------

BreakRoom::BreakRoom(GameMap& map, Building* building) : parent_(&map) {
    if (building) UpdateInfo(*building);
}

void BreakRoom::UpdateInfo(Building& building) {
    parentBuilding_ = Self(&building);
    xi_ = building.xi_;
    yi_ = building.yi_;
    dx_ = dy_ = 0;
    // Has to run before the loop, which puts the panels at the new dx_ and dy_. They start again
    // from the left edge and slide to fresh stops.
    InitBreakRoom();
    for (ClerkPanel& panel : clerkPanels) {
        panel.x_ = dx_;
        panel.y_ = dy_ + kPanelTop;
    }
    UpdateStopY();
}

void BreakRoom::InitBreakRoom() {
    Point anchor;
    if (parentBuilding_) {
        const int rotation = parentBuilding_->GetRotation();
        anchor = parent_->GetCellPosition(parentBuilding_->xi_, parentBuilding_->yi_);
        anchor.X -= rotation == 0 ? GameMap::SIZE_W : rotation == 3 ? 0 : GameMap::SIZE_W / 2;
        // So that the tail points at the room and not at its neighbour.
        anchor.X += GameMap::SIZE_W - SizeOf(BalloonImage()).Width / 2;
    } else if (const auto& floor = parent_->clerkfloorList_; !floor.empty()) {
        const auto [left, right] = std::ranges::minmax(floor, {}, &MapChip::Xi);
        const auto [top, bottom] = std::ranges::minmax(floor, {}, &MapChip::Yi);
        breakRoomStartXi = left->Xi();
        breakRoomStartYi = top->Yi();
        breakRoomWidth = right->Xi() - left->Xi() + 1;
        breakRoomHeight = bottom->Yi() - top->Yi() + 1;
        // Aims at the middle of the floor. From column 6, a width of 4 gives 6 + 2 - 1 = 7; a
        // width of 5 gives 7 as well, and the odd cell is made up for by STEP_X below.
        anchor = parent_->GetCellPosition(breakRoomStartXi + breakRoomWidth / 2 - 1,
                                          breakRoomStartYi + breakRoomHeight / 2);
        anchor.X += breakRoomWidth % 2 * GameMap::STEP_X;
    } else {
        return;
    }
    dx_ = anchor.X;
    dy_ = anchor.Y - SizeOf(BalloonImage()).Height - 40;
}

void BreakRoom::Update() {
    for (ClerkPanel& panel : clerkPanels)
        panel.Update();
    const auto hasLeft = [](const ClerkPanel& panel) {
        const Ref<Clerk> clerk = HumanManager::GetInstance().GetClerk(panel.clerkId_);
        return !clerk || clerk->isInvisible() || !clerk->flag_cl_.Has(Clerk::FLAG_CL_IN_BREAK);
    };
    // When one clerk leaves, the stops are dealt out again, so a remaining second panel moves over
    // to the first place.
    if (std::erase_if(clerkPanels, hasLeft) > 0) UpdateStopY();
    UpdateMapChange();
}

void BreakRoom::UpdateMapChange() noexcept {
    // A copy of the panel count. Adding or removing a clerk doesn't touch it, so the balloon
    // appears or goes with the next Update.
    totalClerkInbreak = static_cast<int>(clerkPanels.size());
}

bool BreakRoom::isBreakRoomAvailable() const noexcept {
    return std::ssize(clerkPanels) < Define::MAX_CLERK_BREAK_ROOM;
}

bool BreakRoom::IsClerkInPanel(int clerkId) const noexcept {
    return std::ranges::find(clerkPanels, clerkId, &ClerkPanel::clerkId_) != clerkPanels.end();
}

void BreakRoom::AddClerkInBreak(int clerkId) {
    // Neither a full room nor a clerk who is already here is turned away, so isBreakRoomAvailable
    // and IsClerkInPanel have to be asked beforehand.
    clerkPanels.emplace_back(clerkId, dx_, dy_ + kPanelTop);
    UpdateStopY();
}

void BreakRoom::RemoveClerkInBreak(int clerkId) {
    std::erase_if(clerkPanels, [&](const ClerkPanel& panel) { return panel.clerkId_ == clerkId; });
    UpdateStopY();
}

/// The first stops at the balloon's right side, the other at its left.
void BreakRoom::UpdateStopY() {
    constexpr int kMargin = 5;
    int stop = dx_ + SizeOf(BalloonImage()).Width - SizeOf(PanelImage()).Width - kMargin;
    for (ClerkPanel& panel : clerkPanels) {
        // The exchange hands out the right stop once and the left one from then on. With dx_ at
        // 100, a balloon 120 wide and panels of 50, the first stops at 165 and the second at 105.
        panel.SetStopX(std::exchange(stop, dx_ + kMargin));
        Trace(u"Start X ", dx_, u" Stop X ", panel.stopX_);
    }
}

void BreakRoom::DrawBreakRoomInfo(Graphics& g) const {
    if (totalClerkInbreak < 1) return;
    g.PushDepthOffset(1000);
    const Finally pop([&] { g.PopDepthOffset(); });
    g.DrawImage(BalloonImage(), dx_, dy_);
    for (const ClerkPanel& panel : clerkPanels)
        panel.Draw(g);
}

void BreakRoom::Serialize(OutputStream& stream) const {
    WriteValues(stream, static_cast<int>(clerkPanels.size()), xi_, yi_, dx_, dy_);
    for (const ClerkPanel& panel : clerkPanels)
        panel.Serialize(stream);
}

void BreakRoom::Deserialize(InputStream& stream) {
    clerkPanels.assign(static_cast<std::size_t>(ReadLength(stream, kPanelBytes)), {});
    ReadValues(stream, xi_, yi_, dx_, dy_);
    for (ClerkPanel& panel : clerkPanels)
        panel.Deserialize(stream);
    // Draw looks up the clerk's data by this id, so panels with an unknown one must go before the
    // count is taken.
    std::erase_if(clerkPanels, [](const ClerkPanel& panel) { return !Data::clerkData.Find(panel.clerkId_); });
    UpdateMapChange();
}

}  // namespace game
