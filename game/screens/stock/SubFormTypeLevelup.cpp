/*
 * Asks whether to raise a type's level for a price in ideas, and after a yes shows that
 * development is starting. Init prepares the price, the time and the number of free places, or
 * asks to end if the type is at its highest level. A yes sets result_ to 0 and moves to the second
 * frame, where the large group acts as the close button.
 */
#include "game/screens/stock/SubFormTypeLevelup.h"

#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/state/CElapsedTime.h"
#include "game/store/business/TypeDevelopManager.h"

namespace game::layout::type_levelup {

using S = SubFormTypeLevelup;
constexpr Key::ID kStart = Key::_0, kClose = Key::_1;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 220}, Kit::WINDOW_BASE, u"新商品"),
    Image(14, {3, CT, -1, 29, 218, 96}, Ev::RESEARCH_BG),
      Panel(16, {14, CM, 0, -3, 42, 42}, Win::NINE_SLICE_02B),
        Sprite(17, {16, CM, 0, 0, 36, 36}, IconSeb::TYPE_LARGE).Frame(Var<&S::sebFrame_>),
      Balloon(22, {14, CT, 86, 32}, u"<0>", {9, kBlue, RB}).Args(Var<&S::devNumText_>),
    Group(23, {3, CT, 0, 28, 227, 189}),
      Panel(11, {23, CT, 1, 100, 220, 50}, Win::NINE_SLICE_02),
        TextBox(12, {11, CM, 0, -11, 206, 24}, u"<pic=idea><0>ptでレベルアップしますか").Args(Var<&S::requireCost_>),
        TextBox(21, {11, CM, 0, 11, 200, 24}, u"約 <0>時間かかります").Args(Var<&S::devHour_>),
      Panel(4, {23, CT, 0, 154, 118, 34}, Win::BUTTON_01).Button(kStart, {40, 40, 40, 20}),
        Label(15, {4, CM}, u"開始"),
    Group(25, {3, CT, 0, 28, 227, 189}).Button(kClose).NoFocus(),
      Panel(28, {25, CB, 0, -2, 220, 87}, Win::NINE_SLICE_02),
        TextBox(30, {28, CM, 0, -2, 200, 60}, u"開発をスタートします。\nしばらくお待ちください").Space(3).Typed(),
    Sprite(31, {3, LT, 168, 66, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(17).Scale(200),
};
// clang-format on
constexpr KeyFrame kKeys[] = {Hide(23, S::Page2), Hide(25, S::Page1), Hide(22, S::Page1),
                              Hold(31, S::Page2).Frame(22)};
// Frame 0 holds the question and frame 1 the message and the balloon. The two groups cover the
// same area, so just one of them may show at a time.
constexpr MyFrameEvent kEvents[] = {{0, S::Page1}, {1, S::Page2}};
constexpr Layout kLayout = For<S>(
    {.name = u"SubFormTypeLevelup", .elements = kElements, .keys = kKeys, .events = kEvents, .frames = 2});

}  // namespace game::layout::type_levelup

namespace game {

SubFormTypeLevelup::SubFormTypeLevelup() : SubFormEx(layout::type_levelup::kLayout) {}

int SubFormTypeLevelupSub::Cost() const {
    // The current level is the index of the price for the next one.
    return port::At(typeData_.levelUp_cost_, typeData_.lv_);
}

bool SubFormTypeLevelupSub::Init() {
    const TypeDevelopManager& manager = TypeDevelopManager::GetInstance();
    if (manager.IsMaxLv(typeData_.id_)) {
        RequestEnd();
    } else {
        sebFrame_ = typeData_.iconFrame_;
        requireCost_ = Comma(Cost());
        devHour_ = manager.GetDevelopFrame(typeData_.id_) / CElapsedTime::HOUR_FRAME;
        // The extra 1 counts the development being confirmed, as the balloon appears only after
        // the yes. With a maximum of 3 and 1 running, 1 more is possible.
        devNumLeft_ = TypeDevelopManager::MAX_DEVELOPING - 1 - manager.GetDevelopingNum();
        devNumText_ =
            devNumLeft_ < 1 ? LT(u"完了までお待ちください") : LT(u"あと <0>つ同時にできます", devNumLeft_);
    }
    return SubFormTypeLevelup::Init();
}

bool SubFormTypeLevelupSub::OnClick(Key::ID keyId) {
    namespace keys = layout::type_levelup;
    // The ideas are checked last, so only for a press on start while the question shows. If they
    // don't suffice, the question stays; on the second frame a repeated press does nothing.
    if (keyId == keys::kStart && IsOnTimeLineFrame(Page1) && AppData::CheckIdea(Cost())) {
        AppData::PlaySe(SoundDefine::Decide);
        result_ = 0;
        GotoTimeLineFrame(Page2);
    } else if (keyId == keys::kClose) {
        // Leaves result_ alone, so the 0 set by the yes survives the closing.
        AppData::PlaySe(SoundDefine::CloseSubForm);
        Pop(false);
    }
    return false;
}

}  // namespace game
