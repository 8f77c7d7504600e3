/*
 * Gives the system record its starting values and puts its fields into a stream and back. Both
 * directions go through VisitFields, so the order of the record is written down once.
 */
#include "framework/data/TfSystemData.h"

#include "base/io/StreamUtil.h"
#include "base/port/time/JCalendar.h"
#include "framework/data/TfSaveManager.h"

namespace tarvex::framework {

TfSystemData::TfSystemData(const Property& values)
    : SaveDataBase(values, SYSBIN_END), TimeZone(JTimeZone::GetDefault().GetID()) {}

TfSystemData* TfSystemData::Current() noexcept {
    const TfSaveManager* saves = TfSaveManager::GetInstance();
    return saves ? saves->System().Get() : nullptr;
}

/// The fields in the order of the record.
template <class Record, class Visit>
void TfSystemData::VisitFields(Record& r, Visit visit) {
    // These locals stand for places in the record that belong to no field. Writing puts 0, 0 and
    // -1 there; reading takes in what is there and drops it. Without them every later field would
    // be read from the wrong place.
    XInt zero(0), unused(-1);
    visit(zero);
    visit(zero);
    for (auto* field : {&r.Version, &r.Flag, &r.Dlcnt, &r.BgmLevel, &r.SeLevel, &r.reserved_, &r.SaveDate,
                        &r.OpenHighspeed})
        visit(*field);
    visit(unused);
    for (auto* field : {&r.PadMode, &r.RestorationData, &r.MigrationState, &r.Interstitial, &r.LastSaveSlot})
        visit(*field);
    for (auto* field : {&r.PlayScore, &r.NetPlayScore, &r.MoneyHighScore, &r.NetMoneyHighScore})
        visit(*field);
    for (auto* field : {&r.PlayScoreName, &r.MoneyHighScoreName, &r.SaveName, &r.SaveMoney, &r.Error,
                        &r.TimeZone, &r.MigrationCode, &r.RankPlayScore, &r.RankPlayScoreOld})
        visit(*field);
}

void TfSystemData::OnInnerSerialize(OutputStream& stream) const {
    VisitFields(*this, [&](const auto& field) { StreamUtil::WriteObject(stream, field); });
}

void TfSystemData::OnInnerDeserialize(InputStream& stream) {
    // Here the record isn't const, so each field is overwritten in place, and its own type decides
    // what is read.
    VisitFields(*this, [&](auto& field) {
        field = StreamUtil::ReadObject<std::remove_reference_t<decltype(field)>>(stream);
    });
}

}  // namespace tarvex::framework
