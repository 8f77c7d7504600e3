/*
 * Shows the template slots of a shelf's model with the price of applying each, and saves or loads
 * the selected one. UpdateTemplateList builds one row per template, on Init and again after a
 * save. templateIndex_ is shared by the selection, the buttons and the dialogs; CanSave and
 * CanLoad guard it against -1 and empty slots. Prices come from the ShelfEdit, which this screen
 * reads but does not change.
 */
#include "game/screens/layout/SubFormShelfTemplate.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/layout/ProductStrip.h"
#include "game/state/Helpers.h"
#include "game/store/map/ShelfEdit.h"

namespace game::layout::shelf_template {

using S = SubFormShelfTemplate;
using R = S::Row;
constexpr Color kFrame{245, 245, 245};
constexpr ListStyle kSlots{.rows = 4,
                           .cellW = 226,
                           .cellH = 40,
                           .items = Rows<&S::rows_>,
                           .firstRow = 0,
                           .frame = kFrame,
                           .back = kWhite,
                           .selected = {224, 255, 165},
                           .cellLine = kFrame,
                           .barGap = 2};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 238}, Kit::WINDOW_BASE, u"<0>用テンプレート").Args(Var<&S::chipName_>),
    List(4, {3, CM, -4, 8}, kSlots),
      TextBox(5, {4, LT, 2, 2, 80, 12}, u"スロット <0>", {10, kBlack, LM}).Args(Var<&R::templateNum_>),
      Hook(6, {4, CB, 0, -1, 215, 24}, Call<&S::OnDrawFrontSellingProduct>).Clip(),
      TextBox(11, {4, RT, -2, 2, 60, 12}, u"<0>", {10, kBlack, RM}).Args(Var<&R::requirePayment_>).Tint(Var<&R::paymentColor>),
      Sprite(12, {4, LT, 137, 1, 14, 14}, IconSeb::ICON_PITOGRAPH).If(Var<&R::isUsed>),
      Image(16, {4, LT, 90, 1, 42, 14}, Icon::ICON_SPRACK).If(Var<&R::isUsed>),
        Number(17, {16, RM, -11, 0}, NumSeb::NUM_6X8_B, RM, Var<&R::totalSpRack_>).Prefix(u"p"),
    Panel(7, {3, CB, -57, -2, 96, 28}, Win::BUTTON_03).Button(Key::USER1, {10, 0, 0, 20}).If(Var<&S::CanSave>),
      TextBox(9, {7, CM, 6, 0, 60, 12}, u"保存"),
      Sprite(13, {7, LT, 3, 4, 20, 20}, IconSeb::TEMPLATE_ICON).Frame(0),
    Panel(8, {3, CB, 57, -2, 96, 28}, Win::BUTTON_03).Button(Key::USER2, {0, 0, 10, 20}).If(Var<&S::CanLoad>),
      TextBox(10, {8, CM, 8, 0, 60, 12}, u"読込"),
      Sprite(14, {8, LT, 3, 5, 20, 20}, IconSeb::TEMPLATE_ICON).Frame(1),
    TextBox(15, {3, CT, 0, 29, 228, 16}, u"商品の配置を保存・読込できます"),
};
// clang-format on
constexpr Layout kLayout =
    For<S>({.name = u"SubFormShelfTemplate", .elements = kElements, .hidesWhenCovered = true});

}  // namespace game::layout::shelf_template

namespace game {

SubFormShelfTemplate::SubFormShelfTemplate() : SubFormEx(layout::shelf_template::kLayout) {}

// The edit is kept by reference and must outlive the screen. Templates belong to the model and not
// to the one shelf, so a save here changes the shared ChipModel.
SubFormShelfTemplateSub::SubFormShelfTemplateSub(const ShelfEdit& edit)
    : edit_(edit), cm_(Checked(edit.Shelf().Model())) {}

bool SubFormShelfTemplateSub::Init() {
    chipName_ = cm_.name_;
    // The rows are ready before the base Init runs.
    UpdateTemplateList();
    return SubFormShelfTemplate::Init();
}

void SubFormShelfTemplateSub::UpdateTemplateList() {
    rows_.clear();
    for (int index = 0; index < std::ssize(cm_.template_); ++index) {
        // Row and template share the index; the number shown is one higher, so index 0 is slot 1.
        Row& row = rows_.emplace_back(Row{index + 1, !cm_.IsEmptyTemplateIndex(index)});
        // An empty template keeps the defaults of Row: "--" as the price, black, no racks.
        if (!row.isUsed) continue;
        const std::int64_t payment = GetRequirePayment(index);
        row.requirePayment_ = YEN(payment);
        // Red is just a hint. The slot can still be chosen, and Load makes the demand for the
        // money.
        if (!AppData::CheckMoney(payment)) row.paymentColor = layout::kRed;
        for (const int racks : port::At(cm_.template_spRackNum_, index))
            row.totalSpRack_ += racks;
    }
}

std::int64_t SubFormShelfTemplateSub::GetRequirePayment(int index) const {
    // Prices the shelf as it would be with the template. Worked out anew on each call, so Load
    // does not depend on the figure in the row.
    const std::int64_t total = edit_.CostOf(edit_.WithTemplate(port::At(cm_.template_, index)));
    Trace(u"TotalPayment >> ", total);
    return total;
}

bool SubFormShelfTemplateSub::OnClick(Key::ID keyId) {
    if (keyId == Key::USER1) AskToSave();
    if (keyId == Key::USER2) AskToLoad();
    SubFormShelfTemplate::OnClick(keyId);
    return false;
}

bool SubFormShelfTemplateSub::OnSelectedScrollList(int id) {
    // The index is stored before asking, since CanLoad reads it. Choosing an empty slot opens no
    // dialog but leaves it selected for a save.
    templateIndex_ = id;
    AskToLoad();
    return false;
}

void SubFormShelfTemplateSub::AskToSave() {
    // CanSave comes first: the index is used below and must not be -1. A shelf with no product set
    // is not saved.
    if (!CanSave() || edit_.Shelf().isNoProductSetShelf()) return;
    AppData::PlaySe(SoundDefine::ClickButton);
    // Nothing is lost in an empty slot, so the question is asked just for an overwrite.
    if (cm_.IsEmptyTemplateIndex(templateIndex_)) return Save();
    Push(SubFormDialogSub::MakeDialog(LT(u"スロット <0>に上書きします", templateIndex_ + 1)),
         [this](TfFormBase& answer) {
             if (answer.result_ == AppData::YES) Save();
         });
}

void SubFormShelfTemplateSub::AskToLoad() {
    // CanLoad also demands a used slot, so Load finds a template that was filled.
    if (!CanLoad()) return;
    AppData::PlaySe(SoundDefine::ClickButton);
    Push(SubFormDialogSub::MakeDialog(LT(u"スロット <0>を読み込みます", templateIndex_ + 1)),
         [this](TfFormBase& answer) {
             if (answer.result_ == AppData::YES) Load();
         });
}

void SubFormShelfTemplateSub::Save() {
    cm_.SaveTemplate(templateIndex_, edit_.Shelf());
    // Turns the row to used and fills in its price and racks.
    UpdateTemplateList();
}

void SubFormShelfTemplateSub::Load() {
    // Has to come first: when the demand is refused, the screen stays open and PlayerData keeps
    // its old template products.
    if (!AppData::DemandMoney(GetRequirePayment(templateIndex_))) return;
    PlayerData::GetInstance().template_productId_l = cm_.template_[templateIndex_];
    result_ = 0;
    Pop(false);
}

void SubFormShelfTemplateSub::OnDrawFrontSellingProduct(const OnDrawData& data) {
    Graphics& g = data.g_;
    for (int slot = 0; slot < edit_.Shelf().GetTotalSellProduct(); ++slot) {
        const int id = port::At(port::At(cm_.template_, data.id_), slot);
        // The test for -1 must precede the lookup, as the id is used as an index.
        const bool isUnknown = id != -1 && !port::At(PlayerData::GetInstance().product_find, id);
        const float x = ProductStrip::SlotX(data.x_, slot);
        // A product not yet found is drawn by adding at strength 64. The mode is reset within the
        // same pass, so the mark below and the next slot are drawn normally.
        if (isUnknown) g.SetRenderMode(Graphics::OP_ADD, 64);
        ProductStrip::DrawProduct(g, id, x, data.y_);
        g.SetRenderMode();
        if (edit_.IsOnOtherShelf(id))
            g.DrawImage(Res::GetImage(Res::RESICON_IMG::MOVE_SMALL), x + 9, data.y_);
    }
}

}  // namespace game
