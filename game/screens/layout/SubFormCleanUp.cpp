/*
 * Announces that a cleaning tool was bought, with a jingle, the tool's name and a clerk at work
 * with the cleaning motion. The constructor picks the clerk once at random and keeps the id and
 * uniform, so that OnDrawClerk shows the same person on every draw.
 */
#include "game/screens/layout/SubFormCleanUp.h"

#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Util.h"
#include "game/store/AppDraw.h"
#include "game/store/people/BodySet.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"

namespace game::layout::clean_up {

using S = SubFormCleanUp;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 1, 2, 220, 110}, Win::NINE_SLICE_20),
    Sprite(26, {3, LT, 22, 54, 62, 40}, EvSeb::CHIPPLATE),
      Hook(32, {26, CM}, Call<&S::OnDrawClerk>),
    Label(19, {3, CT, 0, 19}, u"購入完了", {12, kHeadline}),
    Box(20, {3, CT, 0, 26, 184, 1}, {222, 222, 222}),
    TextBox(12, {3, LM, 90, -2, 109, 16}, u"掃除の効率がUP", {12, kSky}).Fill({26, 30, 78}),
    TextBox(18, {3, LM, 84, 14, 119, 16}, u"道具が<0>になった", {9}).Args(Var<&S::itemName_>),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormCleanUp",
                                   .elements = kElements,
                                   .jingle = {SoundDefine::Jajan, 10},
                                   .right = SoftLabel::NONE,
                                   .rootKey = Key::BACK,
                                   .backSound = -1});

}  // namespace game::layout::clean_up

namespace game {

SubFormCleanUp::SubFormCleanUp() : SubFormEx(layout::clean_up::kLayout) {}

SubFormCleanUpSub::SubFormCleanUpSub(int itemId) {
    itemName_ = Data::peddlerData[itemId].name_;
    const auto clerks = HumanManager::GetInstance().GetClerkList(-1);
    // With no clerks, clerkId_ stays -1. The window still opens with its text, and OnDrawClerk
    // draws nothing.
    if (clerks.empty()) return;
    const Ref<Clerk> clerk = IListExtension::Random(clerks);
    clerkId_ = clerk->cl_data_id;
    // The uniform depends on the map where this clerk is, which need not be the one on screen.
    uniform_ = AppDraw::UniformOf(clerk->mapId_);
}

// The key is ignored, so whichever one arrives closes the window. The base class isn't called.
bool SubFormCleanUpSub::OnClick(Key::ID /*keyId*/) {
    AppData::PlaySe(SoundDefine::CloseSubForm);
    Pop(false);
    return false;
}

void SubFormCleanUpSub::OnDrawClerk(const OnDrawData& data) {
    if (clerkId_ == -1) return;
    // The sheet is the cleaning motion seen from the front, and frame_ then selects the picture
    // within it, which animates the clerk.
    const int sheet = BodySet::GetSeb(Data::motionData[Clerk::GetCleaningMotionId()].baseSeb_, Dir::DOWN);
    AppDraw::DrawCharacter(data.g_, AppDraw::CLERK, data.x_ + 3, data.y_ + 3, clerkId_, sheet,
                           BodySet::GetFrame(sheet, frame_, true), uniform_);
}

}  // namespace game
