/*
 * Shows the window that welcomes a hired clerk while up to two colleagues applaud. The constructor
 * of SubFormNewClerkSub settles the shop, the names and the shuffled colleagues; the layout then
 * reads these fields, and OnDrawClerks paints the figures from the same ids. OnClick closes the
 * window, but not before the notice has become fixed.
 */
#include "game/screens/clerk/SubFormNewClerk.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/clerk/ClerkRow.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"

namespace game::layout::new_clerk {

using S = SubFormNewClerk;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 217}, Kit::WINDOW_BASE, u"店員雇用"),
    Panel(6, {3, CB, 0, -8, 220, 114}, Win::NINE_SLICE_00),
      TextBox(8, {6, CM, 0, 3, 180, 12}, u"<0>").Args(Var<&S::storeName_>),
      TextBox(7, {6, CB, 0, -23, 180, 12}, u"新しい店員が増えました！"),
    Group(4, {3, LT, 11, 33, 218, 96}).Clip(),
      Sprite(5, {4, LT, 0, 0, 218, 112}, EvSeb::RIVAL_BACK01).Frame(Var<&S::GetStoreFront>),
      Sprite(12, {4, LT, 2, 2, 60, 60}, FxSeb::EFF_CONFETTI).Every(6),
      Sprite(14, {4, LT, 156, 2, 60, 60}, FxSeb::EFF_CONFETTI).Every(6),
      Hook(18, {4, CM, 0, 41}, Call<&S::OnDrawClerks>),
        Sprite(15, {18, CM, 3, -43, 24, 12}, GameSeb::NEWMARK00).Every(3),
    Panel(19, {3, CT, 0, 28, 220, 106}, Win::NINE_SLICE_00COVER),
    Panel(16, {3, CT, 0, 44, 120, 22}, Win::NINE_SLICE_13),
      TextBox(17, {16, CM, 0, 0, 108, 12}, u"<0>さん", {12, kWhite}).Args(Var<&S::clerkName_>),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormNewClerk",
                                   .elements = kElements,
                                   .jingle = {SoundDefine::NewClerk, 10},
                                   .right = SoftLabel::NEXT,
                                   .rootKey = Key::_0});

}  // namespace game::layout::new_clerk

namespace game {

SubFormNewClerk::SubFormNewClerk() : SubFormEx(layout::new_clerk::kLayout) {}

int SubFormNewClerk::GetStoreFront() const {
    return PlayerData::GetInstance().GetLayout(mapId_).sebFrontFrame_;
}

void SubFormNewClerk::OnDrawClerks(const OnDrawData& d) {
    using Pose = Res::RESBODY_SEB;
    DrawClerk(d.g_, clerkId_, mapId_, Pose::HAPPY_D, frame_, d.x_, d.y_);
    // A longer list is cut to two here. With one entry just the left place is filled, and with
    // none the new clerk stands alone.
    for (std::size_t side = 0; side < std::min<std::size_t>(decoClerkId_.size(), 2); ++side) {
        const int id = decoClerkId_[side];
        // The manager is drawn with -1 in place of a shop. The left figure stands 70 to the left
        // and the right one 70 to the right.
        DrawClerk(d.g_, id, id == ClerkData::MANAGER ? -1 : mapId_, side == 0 ? Pose::CLAP_D_U : Pose::CLAP_D,
                  frame_, d.x_ + (side == 0 ? -70 : 70), d.y_ - 1);
    }
}

SubFormNewClerkSub::SubFormNewClerkSub(int mapId, int clerkId) : Notice({.fixedAt = FIXED_SPAN + 1}) {
    if (Zh()) closeLabel_ = SoftLabel::NEXT_TC;
    // An id outside 0 to CountStores() - 1 falls back to the current shop. This has to come before
    // the clerk list, which is asked for by mapId_.
    mapId_ = mapId >= 0 && mapId < CountStores() ? mapId : S::CurrentMapId();
    clerkId_ = clerkId;
    clerkName_ = ClerkRow(Data::clerkData[clerkId]).name_;
    storeName_ = LT(u"<co=00b0f0><0></co>に", S::strName());
    for (const Ref<Clerk>& colleague : HumanManager::GetInstance().GetClerkList(mapId_)) {
        // The newcomer may already be in the shop's list and must not applaud themselves.
        if (colleague->cl_data_id != clerkId) decoClerkId_.push_back(colleague->cl_data_id);
    }
    MyExtensions::Shuffle(decoClerkId_);
    // Added after the shuffle, the manager comes last: with one colleague he takes the right
    // place, with two or more he isn't drawn.
    if (clerkId != ClerkData::MANAGER && !Contains(decoClerkId_, int{ClerkData::MANAGER}))
        decoClerkId_.push_back(ClerkData::MANAGER);
}

bool SubFormNewClerkSub::OnClick(Key::ID keyId) {
    if (isFixed_ && !IsFinished() && (IsTapOrSelect(keyId) || keyId == Key::SOFT2)) {
        AppData::PlaySe(SoundDefine::CloseSubForm);
        Pop(false);
    }
    return false;
}

}  // namespace game
