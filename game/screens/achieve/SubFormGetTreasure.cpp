/*
 * Lists the samples just collected and leads on to the choice of customers who get them. Init
 * turns the items into rows and counts the vacant customers, and the button's opacity and number
 * come from that count. Pressing the button either reports that nobody can take a sample or runs
 * the treasure event and opens the customer list with the item ids.
 */
#include "game/screens/achieve/SubFormGetTreasure.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Screens.h"
#include "game/store/business/MenuState.h"

namespace game::layout::get_treasure {

using S = SubFormGetTreasure;
using R = S::Row;
constexpr Color kGrid{226, 226, 226};
// Four rows of 21 make 84 pixels, which fit the panel of 95 from y 5.
constexpr ListStyle kSamples{.rows = 4,
                             .cellW = 180,
                             .cellH = 21,
                             .items = Rows<&S::rows_>,
                             .frame = kGrid,
                             .back = kWhite,
                             .cellLine = kGrid};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 228, 157}, Win::NINE_SLICE_00),
    Panel(7, {3, CT, 0, 29, 216, 95}, Win::NINE_SLICE_02),
      List(10, {7, LT, 17, 5}, kSamples),
        TextBox(14, {10, LT, 28, 6, 151, 10}, u"「<0>」の試供品を獲得", {10, kBlack, LT}).Args(Var<&R::itemNames_>),
        Sprite(15, {10, LT, 3, 3, 24, 15}, ProductSeb::SMALL).Frame(Var<&R::itemImgIds_>),
    Panel(6, {3, CB, 0, -4, 127, 27}, Win::NINE_SLICE_11).Alpha(Var<&S::GetButtonAlpha>).Button(Key::_1, {40, 0, 40, 20}),
      TextBox(11, {6, CM, 0, -1, 82, 12}, u"お客さんに提供"),
      Panel(22, {6, LT, 5, -7, 20, 13}, Win::NINE_SLICE_05),
        TextBox(23, {22, LT, 3, 1, 14, 12}, u"<0>", {10}).Args(Var<&S::customerNum_>).Outline({247, 216, 129}),
    Panel(16, {3, CT, 0, -3, 234, 30}, Win::NINE_SLICE_25),
      Sprite(4, {16, LT, 56, 2, 24, 24}, WinSeb::LEARNING),
        TextBox(17, {4, LM, 27, 2, 93, 19}, u"試供品の獲得", {12, kWhite, LM}).Outline(kBlack),
    Sprite(18, {3, LT, 193, 126, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(13),
    Sprite(19, {3, LT, 19, 156, 36, 45}, ComSeb::FIGURE_CLERK).Flip(),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormGetTreasure", .elements = kElements, .firstFocus = 6});

}  // namespace game::layout::get_treasure

namespace game {

SubFormGetTreasure::SubFormGetTreasure() : SubFormEx(layout::get_treasure::kLayout) {}

bool SubFormGetTreasureSub::Init() {
    rows_.clear();
    for (const ItemData* item : items_) {
        // The picture belongs to the item's product. When no product is found the row stays, with
        // -1 as its picture frame, so the item's name is still listed.
        const ProductData* product = Data::productData.Find(item->product_);
        rows_.push_back({product ? product->img_ : -1, item->name_});
    }
    // Counted once here, before the base class sets up the screen. OnTouch relies on this number
    // and doesn't count again.
    customerNum_ = MenuState::GetVacantCustomerNum();
    return SubFormGetTreasure::Init();
}

bool SubFormGetTreasureSub::OnTouch(Key::ID keyId) {
    constexpr int kBySamples = 2;
    if (keyId != Key::_1) return false;
    // The button is dimmed to 128 with no customers but still takes presses, so this case needs an
    // answer. The dialog opens on top, and the event isn't run.
    if (customerNum_ < 1) {
        AppData::PlaySe(SoundDefine::Warn);
        Push(SubFormDialogOKSub::MakeOKDialog(
            u"試供品を受け取ってくれそうな<br>お客さんが見当たりませんでした。"));
        return false;
    }
    screens::CustomerInfo customers{kBySamples};
    for (const ItemData* item : items_)
        customers.priorItemIds.push_back(item->id_);
    ScriptEvent::ExecEvent(EventData::INIT_GET_TREASURE);
    AppData::PlaySe(SoundDefine::CloseSubForm);
    // The list may come back null; the form then still ends with true, just without a next screen.
    if (const Ref<TfFormBase> list = screens::Create(customers)) Push(list);
    return true;
}

}  // namespace game
