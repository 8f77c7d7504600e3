/*
 * Declares the values kept once for all games, with what they hold until a record is read over
 * them.
 */
#pragma once

#include "base/port/Core.h"
#include "framework/data/SaveDataBase.h"

namespace tarvex::framework {

/// What is saved once for all games.
class TfSystemData : public SaveDataBase {
  public:
    // An index into sysBins; TarvexEngine::Start hands that block to the service.
    static constexpr int SYSBIN_TARVEX_SERVICE = 0, SYSBIN_END = 1;

    explicit TfSystemData(const Property& values = {});

    /// Null before the start.
    static TfSystemData* Current() noexcept;

    XInt Version{0}, Flag{0}, Dlcnt{0}, BgmLevel{3}, SeLevel{3}, SaveDate{0}, OpenHighspeed{0}, PadMode{0},
        RestorationData{0}, MigrationState{-1}, Interstitial{0}, LastSaveSlot{-1};
    XLong PlayScore{0}, NetPlayScore{0}, MoneyHighScore{0}, NetMoneyHighScore{0};
    XString PlayScoreName = u"記録がありません", MoneyHighScoreName = u"記録がありません";
    XString SaveName, SaveMoney, Error, TimeZone, MigrationCode, RankPlayScore, RankPlayScoreOld;

  protected:
    void OnInnerSerialize(OutputStream& stream) const override;
    void OnInnerDeserialize(InputStream& stream) override;

  private:
    // Record is const when writing and plain when reading, so one body serves both.
    template <class Record, class Visit>
    static void VisitFields(Record& r, Visit visit);

    // Stored between SeLevel and SaveDate; taking it out would shift all that follows.
    XInt reserved_{0};
};

}  // namespace tarvex::framework
