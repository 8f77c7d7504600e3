/*
 * Tests the enabled season events each time UpdateHour is called and hands a script to ScriptEvent
 * for those whose terms hold. One roll, drawn in advance, picks the outcome, is replaced after use
 * and is the only value saved.
 */
#include "game/events/SeasonEventManager.h"

#include "base/port/Log.h"
#include "framework/core/TfFormBase.h"
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/shell/Util.h"
#include "game/state/S.h"

namespace game {

SeasonEventManager& SeasonEventManager::GetInstance() {
    static SeasonEventManager instance;
    return instance;
}

bool SeasonEventManager::Init() {
    // Draws only while the roll is negative, so a loaded one survives.
    if (randSuccessRate_ < 0) randSuccessRate_ = GetRandSuccessRate();
    return true;
}

int SeasonEventManager::GetRandSuccessRate() {
    const int roll = Util::Random(100);
    Log::Info(Concat(u"Next success rate = ", roll));
    return roll;
}

void SeasonEventManager::UpdateHour() {
    for (const SeasonEventData& event : Data::seasonEventData) {
        if (!event.Check(SeasonEventData::FLAG_ENABLE) || !ScriptEvent::CheckTerm(event.termsScript_))
            continue;
        Log::Info(Concat(u"Check Term passes ID ", event.id_, u" randSuccessRate ", randSuccessRate_));
        ExecuteScript(event.id_);
    }
}

void SeasonEventManager::ExecuteScript(int seasonEventId) {
    const SeasonEventData& event = Data::seasonEventData[seasonEventId];
    int outcome = SeasonEventData::BIGSUCCESS;
    for (int roll = randSuccessRate_; outcome < SeasonEventData::FAIL; outcome++) {
        // With rates of 20 and 50, a roll of 60 becomes 40, then -10, and stops at the second
        // outcome. A roll that outlasts the rates leaves FAIL.
        roll -= port::At(event.successRate_, outcome);
        if (roll < 0) break;
    }
    execScript_ = &event.GetScript(outcome);
    ScriptEvent::Tell(*execScript_, S::strName());
    // Redrawn only after the choice, so a second event in the same hour gets its own roll.
    randSuccessRate_ = GetRandSuccessRate();
}

void SeasonEventManager::Serialize(OutputStream& stream) const {
    WriteValues(stream, randSuccessRate_);
    Log::Info(u"SeasonEventManager Serialize ");
}

void SeasonEventManager::Deserialize(InputStream& stream) {
    ReadValues(stream, randSuccessRate_);
    Log::Info(u"SeasonEventManager Deserialize ");
}

}  // namespace game
