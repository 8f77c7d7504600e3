/*
 * Announces that a type has gained a level, with its large icon, its name and the level reached.
 * The constructor copies these from the type's record into the members that the layout is bound
 * to, so later changes to the record don't show in an open notice.
 */
#include "game/screens/develop/SubFormDevLevelUp.h"

#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/screens/develop/Workshop.h"

namespace game::layout::dev_level_up {

using S = SubFormDevLevelUp;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 1, 0, 248, 183}, Win::NINE_SLICE_WIDE).Button(Key::_0),
    Group(60, {3, LT, 14, 41, 220, 122}).Clip(),
      Image(59, {60, CT, 0, -4, 240, 132}, Bg::INDOORS).Mode(Fade).Alpha(128),
    Image(66, {3, LT, 13, 35, 221, 40}, Com::GRADATION2).Flip(2),
    Image(65, {3, LT, 13, 123, 221, 40}, Com::GRADATION2),
    TextBox(44, {3, CT, 0, 18, 206, 12}, u"レベルアップ！", {12, kHeadline, CT}),
    Box(45, {3, CT, -1, 34, 216, 1}, {222, 222, 222}),
    Box(64, {3, CT, 0, 139, 220, 16}, kTeal),
    TextBox(63, {3, CT, 0, 141, 198, 12}, u"<0> <1>", {12, kWhite, CT}).Outline(kDark).Args(Var<&S::typeName_>, Var<&S::typeLv_>),
    Sprite(68, {3, CM, 0, 0, 48, 48}, IconSeb::TYPE_HUGE).Frame(Var<&S::typeSebFrame_>),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormDevLevelUp",
                                   .elements = kElements,
                                   .jingle = {SoundDefine::Jajan, 10},
                                   .right = SoftLabel::NONE});

}  // namespace game::layout::dev_level_up

namespace game {

SubFormDevLevelUp::SubFormDevLevelUp() : SubFormEx(layout::dev_level_up::kLayout) {}

// The level is read as it stands, so it has to be raised before the form is made, or the old one
// is shown. The type must exist, as its record is used without a check.
SubFormDevLevelUpSub::SubFormDevLevelUpSub(int typeId) {
    const TypeData& type = Data::typeData[typeId];
    typeName_ = type.name_;
    // The notice of new products uses the same helper, so a level reads alike on both.
    typeLv_ = workshop::LevelText(type.lv_);
    typeSebFrame_ = type.iconFrame_;
}

}  // namespace game
