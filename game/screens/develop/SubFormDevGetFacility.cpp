/*
 * Announces one new thing for the store with its picture and name. The constructor copies both
 * from the record, and the layout shows them through its bindings; the jingle is a setting of the
 * layout, and the rest of the behaviour comes from the base notice.
 */
#include "game/screens/develop/SubFormDevGetFacility.h"

#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "resid/thumbnail.h"

namespace game::layout::dev_get_facility {

using S = SubFormDevGetFacility;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 1, 0, 248, 183}, Win::NINE_SLICE_WIDE),
    Group(60, {3, LT, 14, 41, 220, 122}).Clip(),
      Image(59, {60, CT, 0, -4, 240, 132}, Bg::INDOORS).Mode(Fade).Alpha(128),
    Image(66, {3, LT, 13, 35, 221, 40}, Com::GRADATION2).Flip(2),
    Image(65, {3, LT, 13, 123, 221, 40}, Com::GRADATION2),
    TextBox(44, {3, CT, 0, 18, 206, 12}, u"新しい設備が増えました", {12, kHeadline, CT}),
    Box(45, {3, CT, -1, 34, 216, 1}, {222, 222, 222}),
    Sprite(62, {3, LT, 15, 12, 24, 12}, GameSeb::NEWMARK00).Every(1),
    Box(64, {3, CT, 0, 139, 220, 16}, kTeal),
    TextBox(63, {3, CT, 0, 141, 198, 12}, u"<0>", {12, kWhite, CT}).Outline(kDark).Args(Var<&S::facilityName_>),
    Sprite(9, {3, CM, 0, -5, 120, 85}, Res::RESTHUMBNAIL_SEB::THUMB).Pic(Var<&S::imgId_>),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormDevGetFacility",
                                   .elements = kElements,
                                   .jingle = {SoundDefine::Jajan, 10},
                                   .right = SoftLabel::NONE,
                                   .rootKey = Key::_0});

}  // namespace game::layout::dev_get_facility

namespace game {

SubFormDevGetFacility::SubFormDevGetFacility() : SubFormEx(layout::dev_get_facility::kLayout) {}

// The id means nothing without facilityType, which says which of the two tables it belongs to. Any
// type other than FACILITY_CHIPMODEL is taken as equipment for the counter. The id has to be one
// that the chosen table has, since the record is used without a check.
SubFormDevGetFacilitySub::SubFormDevGetFacilitySub(int facilityType, int id) {
    if (facilityType == FACILITY_CHIPMODEL) {
        imgId_ = Data::chipModel[id].thumbnail_;
        facilityName_ = Data::chipModel[id].name_;
    } else {
        imgId_ = Data::regiEquipmentData[id].thumbnailImg_;
        facilityName_ = Data::regiEquipmentData[id].name_;
    }
}

}  // namespace game
