#pragma once

#include "game/data/AllianceData.h"
#include "game/shell/Screens.h"

#include <span>
#include <vector>

namespace game {

class ChipModel;
class Clerk;
class MapChip;

/// The rules of finding partners and negotiating with them. Their state lives in their records.
class AllianceManager {
  public:
    static constexpr int MAX_COLLUMN = 3;
    static constexpr int NEGOTIATION_ID_NONE = -1;
    static constexpr int JUDGE_LIKE = 0, JUDGE_NORMAL = 1, JUDGE_DISLIKE = 2;

    static AllianceManager& GetInstance();
    void NewGame();
    void Update();

    /// Those that can be challenged here, the found ones first.
    std::vector<AllianceData*> GetAllianceList() const;
    /// Where its building stands; -1 or null: nowhere.
    int GetMapId(int allianceId) const;
    int GetAreaId(int allianceId) const;
    MapChip* GetMapChip(int allianceId, int mapId) const;
    Ref<Clerk> GetSupportClerk(int allianceId) const;
    int GetAllianceId(const ChipModel& chip) const;

    int SastisfyJudge(int allianceId, int negotiationId) const;
    int GetNegotiationOffsetValue(int allianceId, int negotiationId) const;
    std::vector<int> GetOffsetSastisfyValue(int allianceId, std::span<const int> panelIds) const;
    int GetInitAllianceCost(int allianceId) const;
    float GetBusniessMultipler() const;
    /// The opening cost, and that of the methods in the player's first so many slots.
    int CalcRequireCost(int allianceId, int panelNum = MAX_COLLUMN) const;
    /// The chance in percent, cut off.
    int CalcSuccessRate(int allianceId) const;
    /// How full the gauge is at that value, from 0 to 1, and the same in rounded percent.
    static float GetGauge(const AllianceData& alliance, int value);
    static int GetShownRate(const AllianceData& alliance, int value);
    /// Pays for an attempt that has presented so many methods.
    void Pay(int allianceId, int presented) const;
    /// The partner is won: the rewards follow.
    void Conclude(int allianceId);

    void ExecuteSuccesScript(int allianceId);
    void ExecuteSuccesRate100Script(int allianceId);
    void ExecuteFailScript(int allianceId);
    /// Not yet pushed.
    Ref<TfFormBase> CreateAllianceTalkForm(const AllianceData& alliance, AllianceData::TalkType type) const;

  private:
    AllianceManager() = default;
};

}  // namespace game
