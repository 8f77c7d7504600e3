/*
 * Runs events: it picks those whose terms hold, executes their lines in order and parks the rest
 * of a script when it meets a delay. A parked rest waits in AppData's delayEvents_ with its next
 * line, talkChara_ and arguments, and UpdateDelayEvents resumes one of them at a time. An
 * execution is counted before the script starts, and spent events are passed over. Tell parks a
 * whole script instead of running it at once.
 */
#include "game/events/ScriptEvent.h"

#include "base/port/Log.h"
#include "framework/core/TfFormBase.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/shell/Util.h"
#include "game/state/S.h"

namespace game {
namespace {

std::vector<int> EventsFlagged(int flags) {
    std::vector<int> ids;
    for (const EventData& event : Data::eventData) {
        // Each bit asked for must be set: with flags 5, an event that has only 4 is left out.
        if ((event.flag_ & flags) == flags) ids.push_back(event.id_);
    }
    return ids;
}

Ref<TfFormBase> ExecFirstDue(const std::vector<int>& ids) {
    for (const int id : ids) {
        if (!ScriptEvent::CheckTerm(id)) continue;
        // An event can run without giving a form back, for example when it only pays. The search
        // then goes on, so one call may execute several events.
        if (Ref<TfFormBase> form = ScriptEvent::ExecEvent(id)) return form;
        if (ScriptEvent::IsNextDue()) return nullptr;  // its next screen comes before another event's
    }
    return nullptr;
}

// The countdown ends at 1, not 0. If nothing else is due, a wait of 20 is lowered by 19 calls of
// UpdateDelayEvents and resumed by the 20th.
bool IsDue(const DelayEvent& waiting) {
    return waiting.wait_ <= 1;
}

/// What comes after a longer wait is new: that ends at 1.
bool IsInTheMiddle(const DelayEvent& waiting) {
    return waiting.wait_ < 1 && waiting.line_ > 0;
}

void ResumeScript(const DelayEvent& waiting) {
    // The entry holds ids and not the script itself, so the lookup can fail. The entry is then
    // lost, as it was erased before this call.
    const Script* script = AppData::GetDelayScript(waiting.delayId_, waiting.outcome_);
    if (!script) {
        Log::Error(Concat(u"No script has the delay id ", waiting.delayId_));
        return;
    }
    // Other scripts may have changed it during the wait, so it is put back before the lines run.
    S::TalkChara = waiting.talkChara_;
    ScriptEvent::ExecuteScript(*script, true, waiting.args_, waiting.argi_, waiting.line_);
}

}  // namespace

bool ScriptEvent::Compare(std::int64_t val1, std::int64_t val2, int comparer) noexcept {
    switch (comparer) {
        case COMPARA_OVER_UP:
            return val1 > val2;
        case COMPARA_OVER:
            return val1 >= val2;
        case COMPARA_UNDER:
            return val1 <= val2;
        case COMPARA_LESS:
            return val1 < val2;
        case COMPARA_EQUAL:
            return val1 == val2;
        case COMPARA_NOT_EQUAL:
            return val1 != val2;
        default:
            return false;
    }
}

bool ScriptEvent::CheckTerm(const Script& script) {
    // An empty script fails, though all_of alone would accept it. An event without terms therefore
    // never starts through a check of its terms.
    return !script.empty() && std::ranges::all_of(script, [](const Line& line) { return CheckTerm(line); });
}

bool ScriptEvent::CheckTerm(int id) {
    const EventData* event = Data::eventData.Find(id);
    return event && !event->IsSpent() && CheckTerm(event->termsScript_);
}

Ref<TfFormBase> ScriptEvent::ExecEvent(int id, const Text& args, const Numbers& argi) {
    EventData* event = Data::eventData.Find(id);
    if (!event || event->IsSpent()) return nullptr;
    // Counted before the lines run, so a script that leads back to its own event meets the new
    // count. An event with an empty script is counted too.
    event->AddExeCount();
    if (event->execsScript_.empty()) {
        Log::Info(Concat(u"ID[", id, u"] のイベントは存在しません"));
        return nullptr;
    }
    Log::Info(Concat(u"** EXECUTE SCRIPT ID ", id, u" **"));
    // Empty counts as absent, since a waiting script's absent text is saved as an empty one.
    return ExecuteScript(event->execsScript_, true, args.IsEmpty() && S::Current() ? S::strName() : args,
                         argi);
}

void ScriptEvent::Tell(int id, const Text& args) {
    EventData* event = Data::eventData.Find(id);
    if (!event || event->IsSpent()) return;
    event->AddExeCount();
    Tell(event->execsScript_, args.IsEmpty() ? S::strName() : args);
}

void ScriptEvent::Tell(const Script& script, const Text& args) {
    const auto [id, outcome] = AppData::GetDelayId(script);
    AppData::GetInstance().delayEvents_.push_back({id, 0, 0, S::TalkChara, args, {}, outcome});
}

Ref<TfFormBase> ScriptEvent::ExecEvent() {
    return ExecFirstDue(EventsFlagged(EventData::FLAG_ENABLE));
}

Ref<TfFormBase> ScriptEvent::ExecEvent(bool allCheck) {
    // Few of many, and a table's flags never change.
    static const std::vector<int> ids = EventsFlagged(EventData::FLAG_ENABLE | EventData::FLAG_EVERY_CHECK);
    return allCheck ? ExecFirstDue(ids) : nullptr;
}

bool ScriptEvent::CheckAlreadyEvent(int id) {
    const EventData* event = Data::eventData.Find(id);
    return event && event->isExecuted_;
}

bool ScriptEvent::IsFirstExecEvent(int id) {
    const EventData* event = Data::eventData.Find(id);
    return event && !event->isExecuted_;
}

// A line above 0 means that the script is being resumed there. Only the last executed line decides
// the result: a talk followed by a payment returns null.
Ref<TfFormBase> ScriptEvent::ExecuteScript(const Script& script, bool /*popup*/, const Text& args,
                                           const Numbers& argi, int line) {
    Ref<TfFormBase> result;
    const bool isResumed = line > 0;
    for (; line < std::ssize(script); line++) {
        const Line& scr = port::At(script, line);
        if (!scr.empty() && GetScriptType(scr) == ScriptType::Delay) {
            // A moment only lets the window close that is shown.
            constexpr int kMoment = 15;
            // Waits up to 15 become 0 and are due at once, while 16 stays 16 and is counted down.
            const int wait = port::At(scr, 1) <= kMoment ? 0 : scr[1];
            const auto [id, outcome] = AppData::GetDelayId(script);
            std::vector<DelayEvent>& list = AppData::GetInstance().delayEvents_;
            // An event shows the rest of its windows before another one that began with it.
            list.insert(isResumed && wait == 0 ? list.begin() : list.end(),
                        {id, line + 1, wait, S::TalkChara, args, argi, outcome});
            break;
        }
        result = RunLine(scr, args, argi);
    }
    return result;
}

bool ScriptEvent::IsNextDue() {
    return std::ranges::any_of(AppData::GetInstance().delayEvents_, IsDue);
}

// Resumes at most one script a call, those in the middle first. The waits are lowered only when
// none is due: with waits of 5 and 0, the first call runs the second script and leaves the 5 as it
// is.
bool ScriptEvent::UpdateDelayEvents() {
    std::vector<DelayEvent>& list = AppData::GetInstance().delayEvents_;
    auto next = std::ranges::find_if(list, IsInTheMiddle);
    if (next == list.end()) next = std::ranges::find_if(list, IsDue);
    if (next == list.end()) {
        for (DelayEvent& waiting : list)
            --waiting.wait_;
        return false;
    }
    // Taken out of the list before it runs, because the script may park itself again, and that
    // insertion would invalidate the iterator.
    const DelayEvent due = std::move(*next);
    list.erase(next);
    ResumeScript(due);
    return true;
}

}  // namespace game
