/*
 * Works out what a model on the map needs and yields at its level, keeps its shelf templates
 * usable through new games and loads, and hands its drawing to a ModelCore. MakeCore builds that
 * core from the table's columns. The size and drawing methods go straight to Core without a check,
 * so it has to be set before they are called.
 */
#include "game/data/ChipModel.h"

#include "base/port/Log.h"
#include "base/text/Language.h"
#include "framework/map/TfMapChip.h"
#include "framework/map/models/ModelCore.h"
#include "game/data/Data.h"
#include "game/resid/Resource.h"
#include "game/shell/Util.h"

#include <bit>

namespace game {
namespace {

// The first entry of the range belongs to level 0 and the second to MAX_LV, so a column needs
// both.
int AtModelLevel(const std::vector<int>& range, int lv) {
    return Util::RateConvert(lv, 0, ChipModel::MAX_LV, port::At(range, 0), port::At(range, 1), true);
}

// Keeps the values that fit, cuts the rest and fills the gaps: a row of 10 slots brought to 12
// gains two fillings at its end. Missing rows start empty and so are filled whole.
void Reshape(std::vector<std::vector<int>>& rows, int columns, int filling) {
    rows.resize(ChipModel::TEMPLATE_NUM);
    for (std::vector<int>& row : rows)
        row.resize(columns, filling);
}

}  // namespace

int ChipModel::GetRequireUseNum() const {
    return AtModelLevel(requireUseNum_, lv_);
}
int ChipModel::GetRewardNum() const {
    return AtModelLevel(rewardNum_, lv_);
}
int ChipModel::GetRewardMoney() const {
    return AtModelLevel(rewardMoney_, lv_);
}

bool ChipModel::IsMidnightLighting() const {
    return IListExtension::IndexOf(Define::MIDNIGHT_LIGHTING_CHIP_MODELS, id_) >= 0;
}

int ChipModel::GetShelfTempSebFrame() const {
    // The bit functions take unsigned types only.
    const auto bits = static_cast<unsigned>(flag_temperature_);
    // FLAGTEMP_FROZEN, 4, gives 2 and FLAGTEMP_HOT, 16, gives 4. No bit, two bits such as 3, or a
    // bit above FLAGTEMP_HOT gives -1.
    return std::has_single_bit(bits) && bits <= FLAGTEMP_HOT ? std::countr_zero(bits) : -1;
}

Text ChipModel::GetUseTypeText() const {
    static constexpr Text kTexts[] = {u"利用する", u"癒される", u"安心する", u"利用する"};
    // The texts stand in the order of the USETYPE constants; a type outside them gives an empty
    // text.
    return Lib::CheckLength(kTexts, useType_) ? Language::LT(kTexts[useType_]) : u"";
}

// --- Templates ---------------------------------------------------------------------------------------------

std::span<const int> ChipModel::SellTypes() const {
    // The count is held to the length of the list, as first() must not ask for more than there is.
    // The span looks into sellProductType_ itself, so it is valid only while that vector isn't
    // resized.
    return std::span(sellProductType_).first(std::clamp<int>(sellTypeNum_, 0, std::ssize(sellProductType_)));
}

// An empty slot is -1 and a row without special racks is 0. The flag tells a later load that the
// templates are real and must be kept.
void ChipModel::InitSellProductTemplate() {
    template_.assign(TEMPLATE_NUM, std::vector(TEMPLATE_SLOTS, -1));
    template_spRackNum_.assign(TEMPLATE_NUM, std::vector(TEMPLATE_ROWS, 0));
    SetFlag2(FLAG2_IS_INIT_SELLPRODUCT_TEMPLATE);
}

bool ChipModel::IsEmptyTemplateIndex(int index) const {
    // Relies on the row having exactly TEMPLATE_SLOTS entries, which the set-up and Reshape
    // ensure.
    return std::ranges::count(port::At(template_, index), -1) == TEMPLATE_SLOTS;
}

void ChipModel::OnNewGame() {
    // The flags are cleared first, because the set-up below sets one of them.
    flag2_ = lv_ = exp_ = 0;
    InitSellProductTemplate();
}

void ChipModel::OnDeserialize(InputStream& /*stream*/) {
    // The level scales the rewards between their two ends, so one from a save must not go past
    // MAX_LV.
    lv_ = std::clamp(lv_, 0, MAX_LV);
    // A save without the flag holds no templates to trust, so they are made anew.
    if (!Check2(FLAG2_IS_INIT_SELLPRODUCT_TEMPLATE)) {
        InitSellProductTemplate();
        Log::Info(Concat(u"Init Sell product template ", id_));
    }
    // The saved sizes may differ from the present constants, and IsEmptyTemplateIndex counts on
    // the full length.
    Reshape(template_, TEMPLATE_SLOTS, -1);
    Reshape(template_spRackNum_, TEMPLATE_ROWS, 0);
    // A save may name a product that the table lacks, so each id is checked against productData.
    for (std::vector<int>& products : template_) {
        for (int& id : products)
            id = Data::productData.IdOrNone(id);
    }
}

// --- On the map --------------------------------------------------------------------------------------------

std::unique_ptr<ModelCore> ChipModel::MakeCore() {
    using Flags = ModelCore::Flags;
    auto core = std::make_unique<ModelCore>(FOLDER, *this, type_, seb_, std::array{frame_}, sizeWidth_,
                                            sizeHeight_, space_, rotation_);
    core->SetFlag(Flags::Building, Check(FLAG_BUILDING));
    core->SetFlag(Flags::Destructible, Check(FLAG_DESTRUCT));
    // The meaning is reversed: the core is told which models are not dynamic.
    core->SetFlag(Flags::NonDynamics, !Check(FLAG_DYNAMIC));
    // Comes after the named flags and only switches bits on, so the column can add to them but
    // can't take one away.
    core->SetFlag(static_cast<Flags>(coreFlags_), true);
    core->SetRoute({}, 1, 1000);
    core->SetBuildInfo(0, true);  // whatever is built is ready at once
    return core;
}

// The sheet number is ignored, since every model takes its pictures from the one chip package.
ResourceManager* ChipModel::GetResource(int /*seb*/) {
    return Resource::chip.Get();
}

Size ChipModel::GetSize(int frame) const {
    return Core->GetSize(frame);
}

Seb* ChipModel::GetSeb() const {
    return Core->GetSeb();
}

void ChipModel::Draw(Graphics& g, float x, float y, float h, int frame, TfMap& map, int anchor,
                     IChipModel* ground) {
    // The ground is optional, so its core is read only when there is one.
    Core->Draw(g, x, y, h, frame, map, anchor, ground ? ground->Core : nullptr, true);
}

void ChipModel::Render(Graphics& g, float x, float y, float h, int frame, TfMap& map) {
    Core->Render(g, x, y, h, frame, map, true);
}

void ChipModel::Render(Graphics& g, const TfMapChip& mc, float h, int frame) const {
    Core->Render(g, mc, h, frame, Point(), true);
}

void ChipModel::RenderShading(Graphics& g, const TfMapChip& mc, float h, int frame, ShadeStyles style,
                              int emissiveColor) const {
    Core->RenderShading(g, mc, h, frame, style, emissiveColor, Point(), true);
}

void ChipModel::RenderSeb(Graphics& g, float x, float y, float h, int modelFrame, int frame, Seb& seb,
                          const TfMap& map, DepthLayer layer, float depthOffset) const {
    // The core takes the sheet before its frame, the other way round from this method; frame
    // belongs to that sheet and modelFrame to the model.
    Core->RenderSeb(g, x, y, h, modelFrame, seb, frame, map, layer, depthOffset);
}

void ChipModel::RenderSeb(Graphics& g, const TfMapChip& mc, float h, int modelFrame, int frame, Seb& seb,
                          const TfMap& map, DepthLayer layer, float depthOffset) const {
    // The cell's whole coordinates become the position, so both overloads draw by the same path.
    RenderSeb(g, static_cast<float>(mc.X()), static_cast<float>(mc.Y()), h, modelFrame, frame, seb, map,
              layer, depthOffset);
}

}  // namespace game
