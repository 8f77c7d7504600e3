// How a save names the script of a table that waits to go on.

#include "game/data/Data.h"
#include "game/events/SeasonEventManager.h"
#include "game/player/AppData.h"
#include "game/state/Helpers.h"

namespace game {
namespace {

constexpr int kDelayIdsPerSource = 1000, kSeasonEventIds = 2000;

/// A column of scripts.
struct DelaySource {
    int firstId, outcome;
    int (*rows)();
    const Script* (*script)(int row);
};

template <class Row, Script Row::*Column>
constexpr DelaySource SourceOf(int firstId, int outcome = 0) {
    return {firstId, outcome, [] { return TableView<Row>().Size(); },
            [](int id) -> const Script* {
                const Row* row = TableView<Row>().Find(id);
                return row ? &(row->*Column) : nullptr;
            }};
}

constexpr DelaySource kDelaySources[] = {
    SourceOf<EventData, &EventData::execsScript_>(0),
    SourceOf<TutorialData, &TutorialData::execScript_>(1000),
    SourceOf<SeasonEventData, &SeasonEventData::execsScriptBigSuccess_>(kSeasonEventIds, 1),
    SourceOf<SeasonEventData, &SeasonEventData::execsScriptSuccess_>(kSeasonEventIds, 2),
    SourceOf<SeasonEventData, &SeasonEventData::execsScriptFail_>(kSeasonEventIds, 3),
    SourceOf<AnnualSalesData, &AnnualSalesData::execScript_>(3000),
    SourceOf<RegularRewardData, &RegularRewardData::execScript_>(4000),
    SourceOf<CustomerData, &CustomerData::execScript_>(5000),
    SourceOf<AllianceData, &AllianceData::execScriptSuccess_>(6000),
    SourceOf<AllianceData, &AllianceData::execScriptFail_>(7000),
    SourceOf<SpecialRewardData, &SpecialRewardData::execScript_>(8000),
    SourceOf<SlotData, &SlotData::execsScriptReward_>(9000),
    SourceOf<AllianceData, &AllianceData::execScriptSuccessRate100_>(10000),
};

struct DelayName {
    int id = -1, outcome = 0;
};

DelayName NameOfScript(const Script& script) {
    for (const DelaySource& source : kDelaySources) {
        for (int row = 0; row < std::min(source.rows(), kDelayIdsPerSource); row++) {
            if (source.script(row) == &script) return {source.firstId + row, source.outcome};
        }
    }
    return {};
}

}  // namespace

int AppData::GetDelayId(const ScriptLines& script) {
    const int id = NameOfScript(script).id;
    Trace(u"getDelayId:", id);
    return id;
}

int AppData::GetDelayOutcome(const ScriptLines& script) {
    return NameOfScript(script).outcome;
}

const AppData::ScriptLines* AppData::GetDelayScript(int delayId, int outcome) {
    const int row = delayId % kDelayIdsPerSource, firstId = delayId - row;
    for (const DelaySource& source : kDelaySources) {
        if (source.firstId == firstId && source.outcome == outcome) return source.script(row);
    }
    return firstId == kSeasonEventIds ? SeasonEventManager::GetInstance().execScript_ : nullptr;
}

void AppData::SerializeScripts(OutputStream& stream, const ScriptLines& scripts) {
    WriteValues(stream, scripts);
}

AppData::ScriptLines AppData::DeserializeScripts(InputStream& stream) {
    ScriptLines scripts;
    ReadValues(stream, scripts);
    return scripts;
}

}  // namespace game
