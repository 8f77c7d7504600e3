#pragma once

#include "base/types/Size.h"
#include "framework/map/models/ChipRotation.h"
#include "framework/map/models/IChipModel.h"
#include "game/data/BaseData.h"

#include <optional>
#include <span>

namespace tarvex {
class Seb;
}
namespace tarvex::framework {
class TfMapChip;
enum class DepthLayer;
enum class ShadeStyles;
}  // namespace tarvex::framework

namespace game {

class Building;

/// Whatever stands on a map: a line of "chips.txt". The one table that the framework loads, resets and saves.
class ChipModel : public tarvex::framework::TableData<ChipModel>, public tarvex::framework::IChipModel {
  public:
    static constexpr char16_t FOLDER[] = u"map";
    static constexpr int SAVE_BLOCK = 4;
    static constexpr int MAX_LV = 9;
    static constexpr int TEMPLATE_NUM = 10, TEMPLATE_SLOTS = 12, TEMPLATE_ROWS = 3;
    static constexpr int BULID_UNLIMIT = -2;

    static constexpr int TYPE_SPAWN_IN = 0, TYPE_SPAWN_OUT = 1, TYPE_ENTRANCE_FRONT = 2,
                         TYPE_ENTRANCE_SIDE = 3, TYPE_FLOOR = 4, TYPE_WALL = 5, TYPE_REGISTER = 6,
                         TYPE_SHELF = 7, TYPE_OTHER = 8, TYPE_ROAD_BLOCK = 9, TYPE_ROOF = 10,
                         TYPE_FACILITY = 11, TYPE_ALLIANCE = 12, TYPE_EXPAND_POINT = 13,
                         TYPE_EXPAND_FLOOR = 14, TYPE_BREAK_ROOM = 15, TYPE_TOILET = 16;
    static constexpr int CATEGORY_INSIDE = 0, CATEGORY_FACILITY = 1, CATEGORY_OUTSIDE = 2, CATEGORY_OTHER = 3;
    static constexpr int CATEGORY_CATEGORY_OTHER = 4;  // never listed
    static constexpr int CHIP_USESPACE_NONE = -1, CHIP_USESPACE_BUYITEM = 0, CHIP_USESPACE_USE = 1,
                         CHIP_USESPACE_USE_REGI = 2, CHIP_USESPACE_EAT = 3, CHIP_USESPACE_TOILET = 4;
    static constexpr int USETYPE_USE = 0, USETYPE_HEALED = 1, USETYPE_RELIEF = 2, USETYPE_TAKE_BASKET = 3;
    static constexpr int REWARD_K_POINT = 0, REWARD_IDEA = 1;
    static constexpr int REWARD_HASHIGO = 2;  // further shelves to visit
    static constexpr int FLAGTEMP_ROOM = 1, FLAGTEMP_REFRIGERATE = 2, FLAGTEMP_FROZEN = 4, FLAGTEMP_BOOK = 8,
                         FLAGTEMP_HOT = 16;
    enum BUILD_LOCATION : int { WALL, WINDOW, CENTER, OUTDOOR, CLERK_ONLY, MAX };

    static constexpr int FLAG_INIT = 1, FLAG_LOT = 4;
    static constexpr int FLAG_WALK = 8;  // may be built over
    static constexpr int FLAG_DESTRUCT = 16;
    static constexpr int FLAG_SELECT = 32;     // a tap opens it
    static constexpr int FLAG_CONTINUE = 256;  // built by range
    static constexpr int FLAG_BUILDING = 512, FLAG_INDOOR = 1024, FLAG_REPLACEABLE = 2048,
                         FLAG_DYNAMIC = 8192, FLAG_INNER_WALL = 16384, FLAG_DRAW_STOCK = 32768,
                         FLAG_BACKGROUND = 65536, FLAG_SEASONCHANGE = 131072, FLAG_CLERK_ONLY = 262144,
                         FLAG_LIGHT = 524288, FLAG_RIVAL = 1048576, FLAG_LAYOUTCHANGE = 2097152,
                         FLAG_NO_DARK_AT_NIGHT = 4194304;
    static constexpr int FLAG2_ON_PEDDLER_SELL = 2, FLAG2_NEW_PEDDLER = 4,
                         FLAG2_IS_INIT_SELLPRODUCT_TEMPLATE = 8;

    // The models that code knows by their ids
    static constexpr int ID_FORECOURT = 30;  // the ground of the ring around a store
    static constexpr int ID_WALL_DOWN_1 = 307, ID_WALL_RIGHT_1 = 308, ID_WALL_DOWN_2 = 309,
                         ID_WALL_RIGHT_2 = 310;
    static constexpr int ID_COUNTER_END = 400, ID_COUNTER_MIDDLE = 401, ID_COUNTER_OPEN_END = 402;
    static constexpr int ID_LESS_DISPOSAL = 428, ID_INDOOR_TRASH_CAN = 431, ID_2MASK_REGISTER = 472;
    static constexpr int START_ID_TYPE_OUTDOOR = 500, ID_SIGNBOARD = 501, ID_OUTDOOR_TRASH_CAN = 502;
    static constexpr int ID_FENCE_1 = 570, ID_FENCE_2 = 571, ID_FENCE_3 = 572, ID_FENCE_4 = 573,
                         ID_STREETLIGHT2 = 582;
    static constexpr int ID_SPAWN_IN = 650, ID_SPAWN_OUT = 651, ID_RIVAL_REGISTER_MARK = 652;
    static constexpr int ID_VEHICLE_IN = 653, ID_VEHICLE_OUT = 654, ID_VEHICLE_STOP = 655;
    static constexpr int ID_EXPAND_FLOOR_LV1 = 700, ID_EXPAND_FLOOR_LV2 = 701, ID_EXPAND_FLOOR_LV3 = 702,
                         ID_EXPAND_FLOOR_LV4 = 703;
    static constexpr int ID_RIVAL_FLOOR_CLOSE = 821, ID_RIVAL_CENTER_COUNTER = 871;
    static constexpr int ID_RIVAL_EXPAND_FLOOR_LV1 = 1000, ID_RIVAL_EXPAND_FLOOR_LV2 = 1001,
                         ID_RIVAL_EXPAND_FLOOR_LV3 = 1002, ID_RIVAL_EXPAND_FLOOR_LV4 = 1003;

    static DataClass Describe();

    // Its look
    int type_ = -1;
    int seb_ = -1, frame_ = 0, img_ = -1;  // in the chip package
    int sizeWidth_ = 1, sizeHeight_ = 1;   // in cells
    std::optional<tarvex::framework::ChipRotation> rotation_;
    std::vector<int> space_;  // frames that show what lies below; -1 alone: all
    int coreFlags_ = 0;       // further ModelCore::Flags
    int thumbnail_ = -1;
    Text explain_;

    // Building it
    int category_ = 0;
    int build_price_ = 0, break_price_ = 0;  // in ideas
    int buildTime_ = 0;
    int maintenanceCost_ = 0;     // a month
    int init_buildable_num_ = 0;  // stock on discovery, or BULID_UNLIMIT
    int max_buildable_num_ = 0;
    int topic_up_ = 0;
    std::vector<int> charm_up_;  // at a wall, at a window, in the centre
    int patternId_ = -1;

    // Selling from it
    int shelfType_ = -1;
    int sellMaxStock_ = 0, init_purchase_ = 0;
    int sellTypeNum_ = 0;
    std::vector<int> sellProductType_;  // at least 3, padded with -1
    int flag_temperature_ = 0;
    int slot_require_charm_ = 0;  // 0 or less: no slot machine

    // Using it
    int proc_id_ = CHIP_USESPACE_NONE;
    int useType_ = 0;
    int motion_id_ = -1, fukidashiSet_ = -1;
    std::vector<int> line_procession_;  // length of the queue, normally and in a fever
    int outdoorUseRate_ = 0;
    int rewardType_ = -1;
    std::vector<int> requireUseNum_, rewardNum_, rewardMoney_;  // at the first and the last level
    int exp_get_ = 0, require_exp_base_ = 0, require_exp_add_ = 0;

    // At the peddler's
    int buyable_rank_ = -1;  // -1: never
    int buy_price_ = 0, buy_reappear_hour_ = -1, max_purchase_ = 0;

    // What a game changes, beside new_
    int flag2_ = 0, lv_ = 0, exp_ = 0;
    std::vector<std::vector<int>> template_;            // product ids by template and slot
    std::vector<std::vector<int>> template_spRackNum_;  // special racks by template and row

    bool Check2(int bits) const noexcept { return (flag2_ & bits) != 0; }
    void SetFlag2(int bits, bool on = true) noexcept { flag2_ = on ? flag2_ | bits : flag2_ & ~bits; }

    int GetRequireUseNum() const;
    int GetRewardNum() const;
    int GetRewardMoney() const;
    bool isGetMoney() const { return port::At(rewardMoney_, 0) > 0; }
    /// -1: at its present level.
    int GetRequireExp(int level = -1) const {
        return require_exp_base_ + (level == -1 ? lv_ : level) * require_exp_add_;
    }
    int GetUpKeep() const { return maintenanceCost_; }
    bool HasUseReward() const { return rewardType_ != -1; }
    bool IsUseableOutdoorChip() const {
        return !Check(FLAG_INDOOR) && proc_id_ != CHIP_USESPACE_NONE && outdoorUseRate_ != 0;
    }
    bool IsMidnightLighting() const;
    /// Its temperature class, or -1 unless it has exactly one.
    int GetShelfTempSebFrame() const;
    Text GetUseTypeText() const;
    Text GetRewardText() const;

    /// The types of products that it sells.
    std::span<const int> SellTypes() const;
    void InitSellProductTemplate();
    bool IsEmptyTemplateIndex(int index) const;
    void SaveTemplate(int index, const Building& building);

    Size GetSize(int frame) const;
    Seb* GetSeb() const;
    void Draw(Graphics& g, float x, float y, float h, int frame, TfMap& map, int anchor,
              IChipModel* ground) override;
    void Render(Graphics& g, float x, float y, float h, int frame, TfMap& map) override;
    void Render(Graphics& g, const TfMapChip& mc, float h, int frame) const;
    void RenderShading(Graphics& g, const TfMapChip& mc, float h, int frame, ShadeStyles style,
                       int emissiveColor) const;
    /// A frame of another sheet, cut and sorted like the model in `modelFrame`.
    void RenderSeb(Graphics& g, float x, float y, float h, int modelFrame, int frame, Seb& seb,
                   const TfMap& map, DepthLayer layer, float depthOffset) const;
    void RenderSeb(Graphics& g, const TfMapChip& mc, float h, int modelFrame, int frame, Seb& seb,
                   const TfMap& map, DepthLayer layer, float depthOffset) const;

    tarvex::framework::BaseData& Record() noexcept override { return *this; }
    std::unique_ptr<tarvex::framework::ModelCore> MakeCore() override;
    ResourceManager* GetResource(int seb) override;
    void OnNewGame() override;
    void OnDeserialize(InputStream& stream) override;
};

}  // namespace game
