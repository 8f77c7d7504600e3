#pragma once

#include "base/port/Core.h"
#include "framework/data/DelayScript.h"
#include "framework/data/FormulaBase.h"
#include "framework/data/FormulaValue.h"
#include "framework/data/ScriptData.h"

#include <span>
#include <vector>

namespace tarvex::framework {

/// Runs scripts. A line that opens a form, or makes the form manager wait, holds its script until that is
/// over; scripts that wait are saved with the game. UI thread.
class ScriptEngine {
  public:
    static ScriptEngine& GetInstance();

    /// The game's formula engine; until then Formula.
    void SetFormulaEngine(FormulaBase& formula) noexcept { formula_ = &formula; }
    FormulaBase& GetFormulaEngine() const noexcept { return *formula_; }

    Ref<ScriptData> Parse(const Text& source) const { return Parse(source, false); }
    /// Lines of conditions that must all hold.
    Ref<ScriptData> ParseConditions(const Text& source) const { return Parse(source, true); }

    /// True for an empty script; the value of the RETURN that ended it; else a null text. With a delay it
    /// runs after so many steps of Update.
    FormulaValue Execute(const Ref<ScriptData>& data, const Ref<FormulaArgs>& args = nullptr,
                         std::span<const int> argi = {}, int line = 0, int delay = 0);
    FormulaValue Execute(const Text& source, const Ref<FormulaArgs>& args = nullptr,
                         std::span<const int> argi = {}) {
        return Execute(Parse(source), args, argi);
    }
    /// Goes on with a script that waits.
    void Execute(const Ref<DelayScript>& script);

    /// One step for the scripts with a delay; false when one of them opened a form or began to wait. The
    /// framework never takes it: a script that waits for a form would go on too early.
    bool Update();
    /// Whether the script waits somewhere, and its end.
    bool CheckRunning(const Ref<ScriptData>& script) const;
    void Kill(const Ref<ScriptData>& script);
    int GetDelayScripts() const noexcept { return static_cast<int>(delayScripts_.size()); }

    void NewGame() { delayScripts_.clear(); }
    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

    /// The run that goes on, with its present line; without a script when there is none.
    const DelayScript& Current() const noexcept { return current_; }

    // For properties that scripts call

    /// The script stops after this line and goes on with the next one after so many steps of Update. Returns
    /// that rest; null, and nothing happens, when there is none.
    Ref<DelayScript> Pause(int waitFrames = 0);
    /// Later it runs this line again.
    void Retry(int waitFrames);

  private:
    Ref<ScriptData> Parse(const Text& source, bool conditions) const;

    FormulaValue Run(const DelayScript& run);
    /// It goes on at that line later.
    Ref<DelayScript> Queue(const DelayScript& run, int line, int wait = 0);
    /// What is left when the run stops before that line: the lines from there on, then what comes after them.
    Ref<DelayScript> RestOf(const DelayScript& run, int line);
    FormulaValue Evaluate(const ScriptCode& code);

    FormulaBase* formula_ = &Formula::instance();
    std::vector<Ref<DelayScript>> delayScripts_;  // in the order of their queueing
    DelayScript current_;
    Ref<DelayScript> paused_;  // a property has stopped the run; this is its rest
};

}  // namespace tarvex::framework
