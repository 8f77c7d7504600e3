/*
 * Finds the special racks that the products on a shelf's rows form. Ch_spRackMain goes through the
 * rows, CheckCombinationHappen matches one row against Data::spRackData and notes the racks in the
 * building's spRackIdList_, and SetSpRackInfo then rebuilds spRack_exist from the buildings. In
 * PlayerData, spRack_find tells which racks are discovered and spRack_exist which stand on a shelf
 * now. combination_ is saved and loaded but has no part in the matching.
 */
#include "game/store/business/SpRackManager.h"

#include "base/io/StreamUtil.h"
#include "framework/map/Reading.h"
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/Finds.h"
#include "game/store/map/MapManager.h"

namespace game {
namespace {

/// Whether what is there holds each thing that is asked for as often as it is. -1 asks for nothing.
bool Covers(std::span<const int> present, const std::vector<int>& asked) {
    // An empty list, or one that starts with -1, sets no condition and must not match, or such a
    // rack would form on any row. Asking for 3, 3 and 5 needs two of type 3, so 3, 5 and 7 don't
    // cover it.
    return !asked.empty() && asked.front() != -1 && std::ranges::all_of(asked, [&](int thing) {
        return thing == -1 || std::ranges::count(present, thing) >= std::ranges::count(asked, thing);
    });
}

std::span<const int> RowOf(const Building& shelf, int row) {
    const int columns = shelf.GetSellProductColumn();
    // A row that isn't wholly there gives an empty span. With 3 columns and 6 products, row 1 ends
    // at 6 and fits, while row 2 would end at 9.
    if ((row + 1) * columns > std::ssize(shelf.sellProductId)) return {};
    return std::span(shelf.sellProductId)
        .subspan(static_cast<std::size_t>(row * columns), static_cast<std::size_t>(columns));
}

// The length is held to the bytes that are left, so that a damaged record can't ask for a vector
// far larger than its data.
std::size_t ReadSmallLength(InputStream& stream) {
    return static_cast<std::size_t>(Within(StreamUtil::ReadByte(stream), 0, stream.Available()));
}

}  // namespace

SpRackManager& SpRackManager::GetInstance() {
    static SpRackManager instance;
    return instance;
}

void SpRackManager::Ch_spRackMain(Building& building, int row, bool showEffect) {
    for (int each = 0; each < building.GetSellProductRow(); ++each) {
        if (row != -1 && each != row) continue;
        // A row with fewer than two products forms no rack. Its list is still cleared, so that
        // racks vanish when products are taken away. A row that is named by the caller shows the
        // effect whatever showEffect says.
        if (std::ranges::count_if(RowOf(building, each), [](int product) { return product != -1; }) >= 2)
            CheckCombinationHappen(building, each, showEffect || row != -1);
        else
            port::At(building.spRackIdList_, each).clear();
    }
    // This has to follow the loop, as it reads the lists that the loop has just changed.
    SetSpRackInfo();
}

int SpRackManager::CheckCombinationHappen(Building& building, int row, bool showEffect) {
    const std::span<const int> slots = RowOf(building, row);
    // Columns that the row doesn't have count as empty, and only the first four are looked at.
    const auto product = [&](std::size_t column) { return column < slots.size() ? slots[column] : -1; };
    const std::vector<int> racks = Ch_spRack(product(0), product(1), product(2), product(3));
    PlayerData& player = PlayerData::GetInstance();
    // AddCombinationData appends, so the old racks must go first or they would pile up with each
    // check.
    port::At(building.spRackIdList_, row).clear();
    for (const int rack : racks) {
        if (!player.spRack_find[rack]) Finds::DiscoverSpRack(rack, false);
        Trace(u"========== SPRACK ID ", rack, u" ACTIVATE", building.xi_, u" : ", building.yi_);
        AddCombinationData(rack, &building, row);
        // The flag belongs to the whole building and stays as it was when the row forms no rack.
        building.showSpRackEffect_ = showEffect;
    }
    return static_cast<int>(racks.size());
}

std::vector<int> SpRackManager::Ch_spRack(int p1, int p2, int p3, int p4) const {
    std::vector<int> products, types, subTypes, racks;
    for (const int id : {p1, p2, p3, p4}) {
        if (id == -1) continue;
        products.push_back(id);
        types.push_back(Data::productData[id].type_);
        subTypes.push_back(Data::productData[id].subType_);
    }
    for (const SpRackData& rack : Data::spRackData) {
        // Each product has to be present, but extra ones do no harm: 1, 2, 3 and 9 still form a
        // rack of 1, 2 and 3. Unlike Covers, this doesn't count repeats.
        const bool hasProducts =
            !rack.productId_.empty() &&
            std::ranges::all_of(rack.productId_, [&](int id) { return Contains(products, id); });
        // The three ways are independent, so a rack that fits by products and by types is added
        // twice, and CheckCombinationHappen counts it as two.
        for (const bool forms :
             {hasProducts, Covers(types, rack.typeId_), Covers(subTypes, rack.subTypeId_)}) {
            if (forms) racks.push_back(rack.id_);
        }
    }
    return racks;
}

// The order doesn't matter, but the number does: a rack of two or four products never matches. If
// several racks fit, the first in the table is returned.
int SpRackManager::Ch_spRack(const ProductData& p1, const ProductData& p2, const ProductData& p3) const {
    for (const SpRackData& rack : Data::spRackData) {
        if (std::ranges::is_permutation(rack.productId_, std::array{p1.id_, p2.id_, p3.id_})) return rack.id_;
    }
    return -1;
}

void SpRackManager::AddCombinationData(int spCornerId, Building* building, int row) {
    if (!building) return;
    port::At(building->spRackIdList_, row).push_back(spCornerId);
    if (PlayerData::GetInstance().FirstTime(PlayerData::EVENT_ACT_INIT_SPRACK))
        ScriptEvent::ExecEvent(EventData::INIT_SPCORNER);
}

void SpRackManager::SetSpRackInfo() {
    std::vector<bool>& exists = PlayerData::GetInstance().spRack_exist;
    // Starting from false lets racks drop out once their last shelf has lost them. The size stays
    // the same, because rack ids index it.
    exists.assign(exists.size(), false);
    MapManager::GetInstance().ForBuildings(-1, [&](const Building& building) {
        for (const std::vector<int>& racks : building.spRackIdList_) {
            for (const int rack : racks)
                port::At(exists, rack) = true;
        }
    });
}

void SpRackManager::Ch_SpRackBuildable() {
    PlayerData& player = PlayerData::GetInstance();
    const auto isSellable = [&](int product) { return product != -1 && player.Ch_ProductUnlock(product); };
    // Each rack is judged anew, so it can also stop being buildable. One that is defined by types
    // alone lists no products and is never buildable.
    for (const SpRackData& rack : Data::spRackData)
        player.spRack_buildable[rack.id_] = player.spRack_find[rack.id_] && !rack.productId_.empty() &&
                                            std::ranges::all_of(rack.productId_, isSellable);
}

int SpRackManager::GetTotalActiveSpRack() const {
    return static_cast<int>(std::ranges::count(PlayerData::GetInstance().spRack_exist, true));
}

int SpRackManager::GetTotalUnlockSpRack() const {
    const auto count = static_cast<int>(std::ranges::count(PlayerData::GetInstance().spRack_find, true));
    Trace(u"Total Unlock SpRack num : ", count);
    return count;
}

// --- Its record ------------------------------------------------------------------------------------------

void SpRackManager::Serialize(OutputStream& stream) const {
    // Deserialize reads the same fields in the same order and widths, so both must change
    // together. The inner lengths take one byte each and have to fit in it.
    StreamUtil::WriteShort(stream, static_cast<int>(combination_.size()));
    for (const auto& [key, node] : combination_) {
        StreamUtil::WriteString(stream, key);
        StreamUtil::WriteShort(stream, node.dataId);
        StreamUtil::WriteByte(stream, static_cast<int>(node.buildings.size()));
        for (const std::vector<int>& values : node.buildings) {
            StreamUtil::WriteByte(stream, static_cast<int>(values.size()));
            for (const int value : values)
                StreamUtil::WriteShort(stream, value);
        }
    }
}

void SpRackManager::Deserialize(InputStream& stream) {
    combination_.clear();
    // The count is limited in the same way as the inner lengths, since each entry takes up some
    // bytes.
    for (int count = Within(StreamUtil::ReadShort(stream), 0, stream.Available()); count > 0; --count) {
        auto& [key, node] = combination_.emplace_back();
        key = StreamUtil::ReadString(stream);
        node.dataId = StreamUtil::ReadShort(stream);
        node.buildings.resize(ReadSmallLength(stream));
        for (std::vector<int>& values : node.buildings) {
            values.resize(ReadSmallLength(stream));
            for (int& value : values)
                value = StreamUtil::ReadShort(stream);
        }
    }
}

}  // namespace game
