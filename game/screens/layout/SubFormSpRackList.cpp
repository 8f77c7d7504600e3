/*
 * Lists the special racks that have been found, with their members and the bonus to quality and
 * income. CreateSpRackList filters Data::spRackData through IsShown and lets MakeRow turn each
 * rack that passes into a row for the layout. It runs on Init and whenever the soft key moves
 * sortType_ on, after which the scroll list is set up again.
 */
#include "game/screens/layout/SubFormSpRackList.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"

namespace game::layout::sp_rack_list {

using S = SubFormSpRackList;
using R = S::Row;
constexpr Color kFrame{214, 214, 214};
constexpr Pen kHead{10, kHeadline}, kBonus{12, kBlack, RM};
constexpr ListStyle kRacks{.rows = 5,
                           .cellW = 219,
                           .cellH = 39,
                           .items = Rows<&S::rows_>,
                           .frame = kFrame,
                           .back = kWhite,
                           .cellLine = kFrame,
                           .barGap = 2};

// clang-format off
/// One of the three products or types that make a rack.
template <int I, short Uid = 10 + 10 * I>
constexpr auto Member() {
  // The panels are 42 wide: the first ends at 45 before the next at 48, the second at 90 before
  // the third at 94. Their ids are 10, 20 and 30 with the parts at +1 to +4; the "X" labels hang
  // on 20 and 30, so the numbering must hold.
  constexpr short kX[]{3, 48, 94};
  return Join(
      Panel(Uid, {4, LM, kX[I], 0, 42, 38}, Win::NINE_SLICE_15_OPT).If(Var<&R::showFrame_, I>),
        Sprite(Uid + 1, {Uid, LT, I == 0 ? 2 : 0, 2}, ProductSeb::PRODUCTIMG).Pic(Var<&R::productImgId_, I>).Alpha(Var<&R::productAlpha_, I>).If(Var<&R::showProduct_, I>),
        Sprite(Uid + 2, {Uid, LT, 13, 8, 16, 16}, IconSeb::TYPE_SMALL).Frame(Var<&R::typeSebFrame_, I>).If(!Var<&R::showProduct_, I>),
          TextBox(Uid + 3, {Uid + 2, LT, -11, -7, 29, 7}, u"種類", {7, kBlack, LM}),
        TextBox(Uid + 4, {Uid, CM, 0, 13, 42, 8}, u"<0>", {8}).Args(Var<&R::comboText_, I>));
}

constexpr auto kElements = Join(
  Window(3, {2, LT, 0, 0, 240, 240}, Kit::WINDOW_BASE, u"専門ラック"),
    List(4, {3, CT, -4, 40}, kRacks).If(Var<&S::HasRows>),
      Member<0>(),
      Member<1>(),
        Label(43, {20, LT, -4, 14}, u"X", {9, kWhite, LT}).Outline(kBlack),
      Member<2>(),
        Label(45, {30, LT, -4, 14}, u"X", {9, kWhite, LT}).Outline(kBlack),
      TextBox(50, {4, LM, 137, 0, 38, 18}, u"+<0>", kBonus).Args(Var<&R::quality_>),
      TextBox(51, {4, LM, 178, 0, 39, 19}, u"+<0>", kBonus).Args(Var<&R::income_>),
    TextBox(5, {3, LT, 21, 26, 100, 12}, u"発見 <0>種", kHead).Args(Var<&S::GetListSize>),
    TextBox(6, {3, LT, 141, 26, 40, 12}, u"品質", kHead),
    TextBox(8, {3, LT, 183, 26, 40, 12}, u"単価", kHead),
    TextBox(42, {3, CM, 0, 6, 200, 12}, u"発見した専門ラックがありません。").If(!Var<&S::HasRows>),
    TextBox(49, {3, LT, 170, 8, 65, 12}, u"ｿｰﾄ:<0>", {10, kWhite, LM}).Args(Var<&S::sortText_>)
);
// clang-format on
constexpr Layout kLayout =
    For<S>({.name = u"SubFormSpRackList", .elements = kElements, .left = SoftLabel::SORT});

}  // namespace game::layout::sp_rack_list

namespace game {

SubFormSpRackList::SubFormSpRackList() : SubFormEx(layout::sp_rack_list::kLayout) {}

bool SubFormSpRackListSub::Init() {
    CreateSpRackList();
    return SubFormSpRackList::Init();
}

bool SubFormSpRackListSub::Update() {
    if (SoftLabelControll::IsPushSoftLabel(SoftLabel::SORT)) {
        // Steps from -1 through 0 to MAX - 1 and back to -1, so MAX itself is not used as a class.
        if (++sortType_ == ProductData::TEMPERATURE_TYPE::MAX) sortType_ = -1;
        CreateSpRackList();
        // The number of rows may have changed, so the list is set up again after the rebuild.
        InitScrollList();
    }
    return SubFormSpRackList::Update();
}

void SubFormSpRackListSub::CreateSpRackList() {
    // -1 has no entry in TEMPERATURE_NAME and must be caught first. Despite the caption, the
    // choice filters: rows keep the order of the table.
    sortText_ = sortType_ == -1 ? Text(u"全て") : ProductData::TEMPERATURE_NAME[sortType_];
    rows_.clear();
    for (const SpRackData& rack : Data::spRackData) {
        if (IsShown(rack)) rows_.push_back(MakeRow(rack));
    }
}

/// Only racks of three products have a temperature.
bool SubFormSpRackListSub::IsShown(const SpRackData& rack) const {
    if (!port::At(PlayerData::GetInstance().spRack_find, rack.id_)) return false;
    if (sortType_ == -1) return true;
    // A rack with a -1, such as {12, -1, 40}, is refused before its ids are used as indices. One
    // matching product is enough, so a rack with the classes 0, 1 and 1 is listed under both 0 and
    // 1.
    return std::ranges::count(rack.productId_, -1) == 0 && std::ranges::any_of(rack.productId_, [&](int id) {
               return Data::productData[id].temperature_ == sortType_;
           });
}

SubFormSpRackList::Row SubFormSpRackListSub::MakeRow(const SpRackData& rack) {
    // Holds what is on sale on the current map, as pointers; products are matched by address.
    const auto& onSale = port::At(PlayerData::GetInstance().sellProduct_, S::CurrentMapId());
    Row row{.quality_ = Comma(rack.quality_), .income_ = YEN(rack.income_)};
    for (int i = 0; i < kMembers; ++i) {
        // A list shorter than three gives -1 for the rest, which is meant to match no entry in the
        // tables.
        const auto member = [&](const std::vector<int>& ids) { return i < std::ssize(ids) ? ids[i] : -1; };
        // The tables are tried in a fixed order: a product wins over a type, a type over a
        // sub-type. Only the product branch sets showProduct_, which switches the panel from the
        // type icon to the picture.
        if (const ProductData* product = Data::productData.Find(member(rack.productId_))) {
            row.showProduct_[i] = true;
            row.productImgId_[i] = product->img_;
            // 255 when the product is on sale on this map, otherwise 0.
            row.productAlpha_[i] = std::ranges::count(onSale, product) > 0 ? 255 : 0;
            row.comboText_[i] = product->name_;
        } else if (const TypeData* type = Data::typeData.Find(member(rack.typeId_))) {
            row.typeSebFrame_[i] = type->iconFrame_;
            row.comboText_[i] = type->name_;
        } else if (const SubTypeData* subType = Data::subTypeData.Find(member(rack.subTypeId_))) {
            row.typeSebFrame_[i] = subType->iconFrame_;
            row.comboText_[i] = subType->name_;
        } else {
            // Skips showFrame_, so a rack of two members leaves its third panel hidden.
            continue;
        }
        row.showFrame_[i] = true;
    }
    return row;
}

}  // namespace game
