/*
 * Describes five notices that tell the player what was obtained, and fills them from the data
 * tables. Each layout is a list of elements joined from shared parts; where it needs a name,
 * number or picture, it reads a member of its form through Var. The constructors ending in Sub set
 * these members, and those for an item and a chip model also book the gain through Finds, so such
 * a form must be made once per gain. All five close through ObtainedNotice::OnClick.
 */
#include "game/screens/achieve/ObtainedNotices.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Notice.h"
#include "game/screens/base/Screen.h"
#include "game/store/Finds.h"
#include "resid/chip.h"
#include "resid/thumbnail.h"

namespace game::layout::obtained {

constexpr Jingle kObtained{8, 10};
constexpr int kSoundPop = 16, kSoundPlaced = 20;

// clang-format off
constexpr Element EventWindow(short dy = 0) {
  // The first number is the element's own, the first in braces that of its parent: window 3 lies
  // in 2. Positions count from the parent, so dy moves all that lies in the window.
  return Window(3, {2, LT, 0, dy, 240, 217}, Kit::WINDOW_BASE, u"イベント").OwnSize();
}
// Reaches from y 28 to 139 and so frames the scene, which lies at 33 to 129 in the office and, as
// 36 - 3 = 33, on the stage too.
constexpr Element kCover[] = {Panel(90, {3, LT, 10, 28, 220, 111}, Win::NINE_SLICE_00COVER)};

// --- In the office. The message lies in 36, what was obtained in 8. ----------------------------------------

constexpr Element kOffice[] = {
  Group(33, {3, LT, 10, 33, 220, 96}).Clip(),
    Image(8, {33, CM, 0, 1, 218, 96}, Ev::BACKGROUND00),
};
// All of this lies in 8, so a layout with kHooray needs kOffice as well.
constexpr Element kHooray[] = {
      Panel(38, {8, CM, 0, 0, 62, 50}, Win::NINE_SLICE_00),
      Sprite(9, {8, CM, 0, 0, 82, 82}, FxSeb::CUSTOMER_GET).Every(4),
      Sprite(39, {8, LT, 23, 63, 30, 30}, EvSeb::EV_CAT).Every(5),
      Sprite(40, {8, LT, 182, 92, 30, 30}, ComSeb::CHARA_SECRETARY3B).Every(4),
      Balloon(42, {8, LT, 184, 52}, u"やったー"),
};
constexpr Element kMessagePanel[] = {Panel(36, {3, LT, 10, 106, 220, 103}, Win::NINE_SLICE_00)};

using I = SubFormGetItem;
// 6 and 7 share one place, and so do 32 and 43. Their conditions on showCustomerItem_ are
// opposite, so one of each pair is seen. Args fill the first placeholder with the name and the
// second with the number.
constexpr auto kItem = Join(EventWindow(), kMessagePanel,
    TextBox(6, {36, CB, 0, -8, 199, 64}, u"<0>を<1>個入手しました！\n\n棚に使ってみましょう", {12, kDark})
        .Args(Var<&I::itemName_>, Var<&I::itemRewardNum_>).Space(2).Typed().If(!Var<&I::showCustomerItem_>),
    TextBox(7, {36, CB, 0, -8, 199, 64}, u"<0>を<1>個入手しました！\n\nお客さんに渡しましょう。", {12, kDark})
        .Args(Var<&I::itemName_>, Var<&I::itemRewardNum_>).Space(2).Typed().If(Var<&I::showCustomerItem_>),
  kOffice, kHooray,
      Sprite(32, {8, CM, 0, 0, 28, 28}, IconSeb::ITEM_LARGE).Frame(Var<&I::itemFrameId_>).If(!Var<&I::showCustomerItem_>),
      Sprite(43, {8, CM, 0, 0, 38, 24}, ProductSeb::PRODUCTIMG).Pic(Var<&I::productImgId_>).If(Var<&I::showCustomerItem_>),
  kCover);

using P = SubFormGetProduct;
constexpr auto kProduct = Join(EventWindow(1), kMessagePanel,
    TextBox(6, {36, LM, 1, 8, 219, 24}, u"<0>を入手しました！", {12, kDark}).Args(Var<&P::productName_>).Space(2),
  kOffice, kHooray,
      Sprite(7, {8, CM, 0, 0, 38, 24}, ProductSeb::PRODUCTIMG).Pic(Var<&P::productImgId_>),
  kCover);

constexpr Source kLeftCheers[] = {u"ゲット！", u"わーい"}, kRightCheers[] = {u"うれしい", u"わくわく"};
constexpr auto kPowerup = Join(EventWindow(1), kMessagePanel,
    TextBox(6, {36, LM, 1, 8, 219, 24}, u"掃除の効率が上がりました！", {12, kDark}).Space(2),
  kOffice,
      Sprite(9, {8, CM, 1, 10, 82, 82}, FxSeb::CUSTOMER_GET).Every(4),
      Sprite(7, {8, CM, 0, 18}, ComSeb::CHARA_CLERK2).Every(5),
      Sprite(11, {8, LT, 74, 47, 36, 45}, ComSeb::END_CRACKER_002).Every(5).Flip(),
      Sprite(10, {8, LT, 149, 47, 36, 45}, ComSeb::END_CRACKER_004).Every(5),
      Balloon(28, {8, LT, 47, 58}, kLeftCheers[0]).Pick(kLeftCheers),
      Balloon(29, {8, LT, 175, 58}, kRightCheers[0]).Pick(kRightCheers),
  kCover,
    Balloon(40, {90, LT, 112, 36}, u"掃除がはかどる"));

// --- On a stage: 18 jumps out of smoke in 5, and a halo fades in. The message lies in 4. -------------------

constexpr Element kStage[] = {
  Panel(4, {3, CT, 0, 36, 220, 172}, Win::NINE_SLICE_00),
    Group(19, {4, CT, 0, -3, 220, 96}).Clip(),
      Image(20, {19, LT, -11, -36, 240, 146}, Ev::FACILITY_EV),
      Sprite(34, {19, LT, 110, 54}, FxSeb::HALO_SHINING2).Every(2).Hidden(),
};
constexpr Element kSpot[] = {Group(5, {4, CT, 0, 3, 201, 85})};
constexpr Element kSmoke[] = {
      Sprite(24, {5, CM, 0, 0, 100, 100}, FxSeb::SMOKE_2).Hidden(),
};
// A key gives the element, its first frame and its length. The smoke 24 has six keys of 2 frames
// from 1 to 12; the halo 34 fades in from 21 for 6 frames and holds from 27 for 9, which ends at
// 35, the last of 36 frames.
constexpr KeyFrame kSmokeAndHaloKeys[] = {
  Hold(24, 1, 2).Frame(0), Hold(24, 3, 2).Frame(1), Hold(24, 5, 2).Frame(3), Hold(24, 7, 2).Frame(5),
  Hold(24, 9, 2).Frame(6), Hold(24, 11, 2).Frame(7),
  Hold(34, 20).Alpha(0), Ease(34, 21, 6), Hold(34, 27, 9),
};

using E = SubFormGetReward;
constexpr auto kEquipment = Join(EventWindow(), kStage, kSpot,
      Group(25, {5, LB, 50, 6, 100, 64}),
        Sprite(18, {25, CT, 2, 4, 21, 19}, Res::RESCHIP_SEB::REGISTER_EQUIP).Scale(200).Frame(Var<&E::equipmentFrame_>),
  kSmoke,
    TextBox(6, {4, CM, 0, 45, 176, 52}, u"<co=00B0F0><0></co>が設置できるようになりました！").Args(Var<&E::equipmentName_>).Space(2).Typed(),
  kCover);
// The y of 18 goes from 14 over 12 up to -11 and -9 and back to 12, which makes the jump; it
// begins while the smoke is still shown.
constexpr auto kEquipmentKeys = Join(kSmokeAndHaloKeys,
  Hold(18, 0).At(2, 14), Ease(18, 1, 2).At(2, 12), Ease(18, 3, 6).At(2, -11), Ease(18, 9, 6).At(2, -9),
  Ease(18, 15, 11).At(2, 12), Ease(18, 26, 10));
// 35 is the last frame of the layout, so this number has to change together with .frames.
constexpr MyFrameEvent kEquipmentEvents[] = {{.frame = 0, .stop = false, .sound = kSoundPop}, {35}};

using M = SubFormNewChipModel;
constexpr auto kModel = Join(EventWindow(), kStage,
      Sprite(35, {19, LT, 196, 97, 30, 30}, ComSeb::CHARA_SECRETARY3B).Every(2),
      Sprite(37, {19, LT, 27, 96, 30, 30}, ComSeb::CHARA_CLERK2).Every(2).Flip(),
  kSpot,
      Group(28, {5, LB, 51, -4, 100, 65}),
        Sprite(18, {28, CM, 2, -10, 120, 85}, Res::RESTHUMBNAIL_SEB::THUMB).Pic(Var<&M::chipImgId_>),
  kSmoke,
    TextBox(6, {4, CM, 0, 45, 176, 52}, u"<0>").Args(Var<&M::explain_>).Space(2).Typed(),
  kCover);
// Starts at alpha 0, so that the picture isn't seen before the smoke, whose first key is at frame
// 1.
constexpr auto kModelKeys = Join(kSmokeAndHaloKeys,
  Hold(18, 0).At(2, 0).Alpha(0), Hold(18, 1).At(2, -2).Alpha(60), Ease(18, 2, 7).At(2, -25), Ease(18, 9, 6).At(2, -23),
  Ease(18, 15, 11).At(2, -2), Ease(18, 26, 5));
constexpr MyFrameEvent kModelEvents[] = {{.frame = 9, .stop = false, .sound = kSoundPlaced}, {35}};

constexpr Layout kItemLayout = For<I>({.name = u"SubFormGetItem", .elements = kItem, .jingle = kObtained, .rootKey = Key::_0});
constexpr Layout kProductLayout = For<P>({.name = u"SubFormGetProduct", .elements = kProduct, .jingle = kObtained, .rootKey = Key::_0});
constexpr Layout kPowerupLayout = For<SubFormPowerup>({.name = u"SubFormPowerup", .elements = kPowerup, .rootKey = Key::_0});
// Has no jingle, since kEquipmentEvents plays a sound at frame 0.
constexpr Layout kEquipmentLayout = For<E>({.name = u"SubFormGetReward", .elements = kEquipment, .keys = kEquipmentKeys, .events = kEquipmentEvents, .frames = 36, .rootKey = Key::_0});
constexpr Layout kModelLayout = For<M>({.name = u"SubFormNewChipModel", .elements = kModel, .jingle = {SoundDefine::Jajan, 10, 40}, .keys = kModelKeys, .events = kModelEvents, .frames = 36, .rootKey = Key::_0});
// clang-format on

Text Highlighted(const Text& name) {
    // The tags go in with the name, so the texts that take it have none around their placeholder.
    return u"<co=0070C0FF>" + MyFormBase::LT(name) + u"</co>";
}

}  // namespace game::layout::obtained

namespace game {

// No key arrives while the message is being typed.
bool ObtainedNotice::OnClick(Key::ID keyId) {
    if (IsTapOrSelect(keyId)) {
        AppData::PlaySe(SoundDefine::CloseSubForm);
        Pop(false);
    }
    // The base gets the key even when it has just closed the notice, and the result is false
    // either way.
    SubFormEx::OnClick(keyId);
    return false;
}

SubFormGetItem::SubFormGetItem() : ObtainedNotice(layout::obtained::kItemLayout) {}
SubFormGetProduct::SubFormGetProduct() : ObtainedNotice(layout::obtained::kProductLayout) {}
SubFormPowerup::SubFormPowerup() : ObtainedNotice(layout::obtained::kPowerupLayout) {}
SubFormGetReward::SubFormGetReward() : ObtainedNotice(layout::obtained::kEquipmentLayout) {}
SubFormNewChipModel::SubFormNewChipModel() : ObtainedNotice(layout::obtained::kModelLayout) {}

SubFormGetItemSub::SubFormGetItemSub(int itemId, int rewardNum) {
    const ItemData& item = Data::itemData[itemId];
    itemName_ = layout::obtained::Highlighted(item.name_);
    itemRewardNum_ = YEN(u"", rewardNum);
    itemFrameId_ = item.iconFrame_;
    const ProductData* product = Data::productData.Find(item.product_);
    // Without a product row, even an item for customers is shown by its own icon and the text
    // about shelves.
    showCustomerItem_ = item.itemType_ == ItemData::ITEMTYPE::FOR_CUSTOMER && product;
    if (showCustomerItem_) productImgId_ = product->img_;
    Finds::ReceiveItem(itemId, rewardNum);
}

SubFormGetProductSub::SubFormGetProductSub(int productId) {
    // Just tells of the product; unlike for the item, nothing is booked here.
    const ProductData& product = Data::productData[productId];
    productName_ = layout::obtained::Highlighted(product.name_);
    productImgId_ = product.img_;
}

SubFormGetRewardSub::SubFormGetRewardSub(int equipmentId) {
    const RegiEquipmentData& equipment = Data::regiEquipmentData[equipmentId];
    equipmentFrame_ = equipment.equipFrame_;
    // Stays plain, since the text in kEquipment already has the tags around the placeholder.
    equipmentName_ = equipment.name_;
}

SubFormNewChipModelSub::SubFormNewChipModelSub(int chipModelId, int addValue) {
    const ChipModel& model = Data::chipModel[chipModelId];
    chipImgId_ = model.thumbnail_;
    PlayerData& player = PlayerData::GetInstance();
    // Read before the stock is raised below, so it tells what held before this gain: a new model
    // gives the second text, a known one the first.
    explain_ = LT(port::At(player.chipModel_find, chipModelId)
                      ? Text(u"<co=00B0F0><0></co>の設置できる数が増えました！")
                      : Text(u"新しく<co=00B0F0><0></co>を設置できるようになりました！"),
                  model.name_);
    Finds::AddChipModelMaxStock(chipModelId, addValue);
}

}  // namespace game
