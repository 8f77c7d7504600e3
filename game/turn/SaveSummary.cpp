/*
 * Boils a save down to the few values by which it is listed and compared. They come from the save
 * itself or, if it can't be read, from what Note last put into the system's record. Read keeps its
 * result for each file in lastRead and loads again only when the record's size differs or Note has
 * cleared the entry.
 */
#include "game/turn/SaveSummary.h"

#include "base/io/RecordStore.h"
#include "base/port/Log.h"
#include "base/text/Language.h"
#include "game/player/AppData.h"
#include "game/shell/TypedName.h"
#include "game/state/CElapsedTime.h"
#include "game/turn/SaveManager.h"

namespace game {
namespace {

/// Reading a save takes a while: it is read again when it was written, or its file has another size.
struct {
    // Empty equals no size, so the first Read of a file loads it.
    std::optional<int> size;
    SaveSummary summary;
} lastRead[2 * SaveSummary::kSlots];

}  // namespace

SaveSummary::SaveSummary(SaveData& data)
    : game(data.ints[SaveData::SAVEI_GAME_NUMBER].Value()),
      lap(data.ints[SaveData::SAVEI_LAP].Value()),
      money(data.lngs[SaveData::SAVEL_MONEY].Value()),
      storeName(GetStoreName(data.strs[SaveData::SAVES_NAME].Value())) {
    // A negative time would give negative remainders and spoil the date.
    const std::int64_t time = std::max<std::int64_t>(data.lngs[SaveData::SAVEL_ELAPSED_TIME].Value(), 0);
    frame = static_cast<int>(time % CElapsedTime::HOUR_FRAME);
    // Year 3, the second month and hour 14 give 30000 + 100 + 14 = 30114.
    date =
        data.ints[SaveData::SAVEI_YEAR].Value() * 10000 +
        static_cast<int>(time / CElapsedTime::MONTH_FRAME % 4 * 100 + time / CElapsedTime::HOUR_FRAME % 24);
}

std::optional<SaveSummary> SaveSummary::Read(int file) {
    if (!Checked(SaveManager::GetInstance()).ExistsGame(file)) return std::nullopt;
    try {
        const RecordStore records = RecordStore::OpenRecordStore(AppData::RS_SYSTEM);
        auto& [size, summary] = lastRead[file];
        if (const int now = records.GetRecordSize(AppData::RSSYS_SAVE1 + file); size != now) {
            const Bytes record = records.ReadRecord(AppData::RSSYS_SAVE1 + file);
            InputStream stream{ByteView(record)};
            SaveData data;
            try {
                data.LoadValues(stream);
            } catch (const NewerSaveException&) {  // its values are there all the same
            }
            summary = SaveSummary(data);
            // Set last: if loading throws, the old size stays and the next call tries again.
            size = now;
        }
        return summary;
    } catch (const Exception& error) {
        Log::Error(Concat(u"slot ", file), error);
    }
    // The frame stays -1, so WasRead is false and FindSaves passes over this summary.
    SaveSummary known;
    known.date = S::System::ints()[SystemData::SYSSAVEI_SAVE1_DATE + file];
    known.money = S::System::lngs()[SystemData::SYSSAVES_SAVE1_MONEY + file];
    known.storeName = GetStoreName(S::System::strs()[SystemData::SYSSAVES_SAVE1_NAME + file]);
    return known;
}

std::optional<SaveSummary> SaveSummary::ReadKept(int file) {
    try {
        // Unlike Read, this has no other source to fall back on, and it keeps nothing for the next
        // call.
        const Bytes record = SaveManager::ReadKept(file);
        if (record.empty()) return std::nullopt;
        InputStream stream{ByteView(record)};
        SaveData data;
        data.LoadValues(stream);
        return SaveSummary(data);
    } catch (const Exception& error) {
        Log::Error(Concat(u"the save set aside from slot ", file), error);
        return std::nullopt;
    }
}

void SaveSummary::Note(int file) const {
    // A new save may have the same size as the last, which Read wouldn't notice.
    lastRead[file] = {};
    // The four summaries stand in the order of the files.
    S::System::ints()[SystemData::SYSSAVEI_SAVE1_DATE + file] = date;
    S::System::lngs()[SystemData::SYSSAVES_SAVE1_MONEY + file] = money;
    S::System::strs()[SystemData::SYSSAVES_SAVE1_NAME + file] = storeName;
}

Text SaveSummary::GetDay() const {
    if (!IsKnown()) return Language::LT(u"読めないセーブデータ");
    // 30114 gives year 3, season 1 and hour 14. In 301 % 4 the year drops out, since its hundreds
    // divide by 4.
    return Language::LT(
        u"<0>年 <1> <2>:00",
        Concat(date / 10000, u"\t", CElapsedTime::GetSeasonText(date / 100 % 4), u"\t", date % 100));
}

}  // namespace game
