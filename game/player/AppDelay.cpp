// How a save names the script of a table that waits to go on.

#include "game/data/Data.h"
#include "game/events/SeasonEventManager.h"
#include "game/player/AppData.h"
#include "game/state/Helpers.h"

namespace game {
namespace {

// An id is the firstId of its source plus the row, so each source has room for 1000 rows.
// GetDelayScript relies on every firstId being a multiple of this.
constexpr int kDelayIdsPerSource = 1000, kSeasonEventIds = 2000;

/// A column of scripts.
struct DelaySource {
    int firstId;
    const char16_t* label;  // in the log; null: not told there
    int outcome;
    // Plain function pointers hide the row type, so that columns of different tables fit in one
    // array.
    int (*rows)();
    const Script* (*script)(int row);
};

// The column is a template argument, so the lambdas capture nothing and can become function
// pointers.
template <class Row, Script Row::*Column>
constexpr DelaySource SourceOf(int firstId, const char16_t* label, int outcome = 0) {
    return {firstId, label, outcome, [] { return TableView<Row>().Size(); },
            [](int id) -> const Script* {
                const Row* row = TableView<Row>().Find(id);
                // A missing row stays null; taking the address of its column would give a false
                // one.
                return row ? &(row->*Column) : nullptr;
            }};
}

// Saves hold these numbers, so a changed firstId or outcome would lead an older save to another
// script. The three season columns share their ids and differ by outcome alone.
constexpr DelaySource kDelaySources[] = {
    SourceOf<EventData, &EventData::execsScript_>(0, nullptr),
    SourceOf<TutorialData, &TutorialData::execScript_>(1000, u"getDelayId:"),
    SourceOf<SeasonEventData, &SeasonEventData::execsScriptBigSuccess_>(kSeasonEventIds,
                                                                        u"Season event DelayId:", 1),
    SourceOf<SeasonEventData, &SeasonEventData::execsScriptSuccess_>(kSeasonEventIds,
                                                                     u"Season event DelayId:", 2),
    SourceOf<SeasonEventData, &SeasonEventData::execsScriptFail_>(kSeasonEventIds, u"Season event DelayId:",
                                                                  3),
    SourceOf<AnnualSalesData, &AnnualSalesData::execScript_>(3000, u"Annual event DelayId:"),
    SourceOf<RegularRewardData, &RegularRewardData::execScript_>(4000, u"Regular Reward event DelayId:"),
    SourceOf<CustomerData, &CustomerData::execScript_>(5000, u"Customer event DelayId:"),
    SourceOf<AllianceData, &AllianceData::execScriptSuccess_>(6000, u"Alliance Success event DelayId:"),
    SourceOf<AllianceData, &AllianceData::execScriptFail_>(7000, u"Alliance Fail event DelayId:"),
    SourceOf<SpecialRewardData, &SpecialRewardData::execScript_>(8000, u"SpecialReward event DelayId:"),
    SourceOf<SlotData, &SlotData::execsScriptReward_>(9000, u"Slot event DelayId:"),
    SourceOf<AllianceData, &AllianceData::execScriptSuccessRate100_>(
        10000, u"Alliance Success rate 100% event DelayId:"),
};

}  // namespace

// Compares addresses and not contents, so the caller must pass the table's own script; a copy
// gives -1.
AppData::DelayId AppData::GetDelayId(const ScriptLines& script) {
    for (const DelaySource& source : kDelaySources) {
        // Rows from 1000 on would get the ids of the next source, so they aren't searched.
        for (int row = 0; row < std::min(source.rows(), kDelayIdsPerSource); row++) {
            if (source.script(row) != &script) continue;
            if (source.label) Trace(source.label, source.firstId + row);
            return {source.firstId + row, source.outcome};
        }
    }
    Trace(u"getDelayId:-1");
    return {};
}

const AppData::ScriptLines* AppData::GetDelayScript(int delayId, int outcome) {
    // 7012 splits into row 12 and firstId 7000, the fail script of row 12 in AllianceData.
    const int row = delayId % kDelayIdsPerSource, firstId = delayId - row;
    for (const DelaySource& source : kDelaySources) {
        if (source.firstId == firstId && source.outcome == outcome) return source.script(row);
    }
    // Season columns start at outcome 1, so a season id with outcome 0 matches none of them and
    // ends here.
    return firstId == kSeasonEventIds ? SeasonEventManager::GetInstance().execScript_ : nullptr;
}

// Stores the lines themselves, where GetDelayId stores just a number for a table's script.
void AppData::SerializeScripts(OutputStream& stream, const ScriptLines& scripts) {
    WriteValues(stream, scripts);
}

AppData::ScriptLines AppData::DeserializeScripts(InputStream& stream) {
    ScriptLines scripts;
    ReadValues(stream, scripts);
    return scripts;
}

}  // namespace game
