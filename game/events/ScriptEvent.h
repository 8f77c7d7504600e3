#pragma once

#include "game/data/BaseData.h"
#include "game/data/ScriptType.h"

namespace tarvex::framework {
class TfFormBase;
}

namespace game {

/// Tests the terms and runs the actions of the tables' scripts. A line that is too short, or names a row that
/// isn't there, throws.
///
/// Screens that a line opens are pushed by the line. A talk is returned as well, for callers that want it
/// elsewhere in the stack.
class ScriptEvent {
  public:
    using Line = std::vector<int>;
    using Numbers = std::vector<int>;

    static ScriptType GetScriptType(const Line& scr) { return static_cast<ScriptType>(port::At(scr, 0)); }
    /// False for an unknown comparer.
    static bool Compare(std::int64_t val1, std::int64_t val2, int comparer) noexcept;

    // What a line means: that touches all of the game, which registers it.
    static inline bool (*HoldsLine)(const Line& terms) = nullptr;
    static inline Ref<TfFormBase> (*RunLine)(const Line& scr, const Text& args,
                                             const Numbers& argi) = nullptr;

    // --- Terms ---------------------------------------------------------------------------------------------

    static bool CheckTerm(const Line& terms) { return HoldsLine(terms); }
    /// All lines hold. An empty script never does.
    static bool CheckTerm(const Script& script);
    /// The event may run now.
    static bool CheckTerm(int id);

    // --- Events and scripts --------------------------------------------------------------------------------

    /// Without a text, "<0>" is the store's name.
    static Ref<TfFormBase> ExecEvent(int id, const Text& args = nullptr, const Numbers& argi = {});
    /// The same with the next step, or once no other event is in the middle of its windows.
    static void Tell(int id, const Text& args = nullptr);
    static void Tell(const Script& script, const Text& args = nullptr);
    /// Runs the enabled events whose terms hold, up to the first that gives a screen.
    static Ref<TfFormBase> ExecEvent();
    /// The same for those that are tested in every step; with false, none.
    static Ref<TfFormBase> ExecEvent(bool allCheck);
    // Both are false for an event that doesn't exist.
    static bool CheckAlreadyEvent(int id);
    static bool IsFirstExecEvent(int id);

    /// Up to a Delay line, after which the rest waits. Only a table's own script, not a copy, can wait.
    static Ref<TfFormBase> ExecuteScript(const Script& script, bool /*popup*/ = true,
                                         const Text& args = nullptr, const Numbers& argi = {}, int line = 0);
    /// At the beginning of a step: goes on with one script that has waited long enough. False when there is
    /// none.
    static bool UpdateDelayEvents();
    /// A script goes on with the next step. Until then nothing else is to open.
    static bool IsNextDue();

    static Ref<TfFormBase> ExecuteScript(const Line& scr, bool /*popup*/ = true, const Text& args = nullptr,
                                         const Numbers& argi = {}) {
        return RunLine(scr, args, argi);
    }
};

}  // namespace game
