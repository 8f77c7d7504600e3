/*
 * Runs scripts line by line and keeps what is left of an interrupted run as a DelayScript. Run
 * publishes its state in current_, from which Evaluate, Pause and Retry take the script, line and
 * arguments. A run is broken off when a line pauses it, when the form manager waits or when the
 * top form changes; lines that remain are queued in delayScripts_, and for the last two also
 * chained to the manager or the form. Update counts the queue down and resumes entries through
 * Execute, which removes each one before it runs.
 */
#include "framework/data/ScriptEngine.h"

#include "base/io/StreamUtil.h"
#include "base/port/Log.h"
#include "framework/core/Debug.h"
#include "framework/core/FormManager.h"
#include "framework/core/TfFormBase.h"

#include <algorithm>
#include <utility>

namespace tarvex::framework {
namespace {

/// A run that ended without a value.
FormulaValue Nothing() {
    // Its kind is String, so a caller that turns it into a number or a boolean gets an exception.
    return Text();
}

int Size(const std::vector<ScriptCode>& codes) {
    return static_cast<int>(codes.size());
}

/// The line after one that has run. Where a branch ends, that is the end of its block.
int LineAfter(const std::vector<ScriptCode>& codes, int line) {
    const auto at = [&](int i) -> const ScriptCode& { return codes[static_cast<std::size_t>(i)]; };
    line++;
    if (line >= Size(codes)) return line;
    const ScriptCode& next = at(line);
    if (next.type_ != ScriptType::Else && next.type_ != ScriptType::ElseIf) return line;
    // The rank has to match too, or the EndIf of a block nested in a skipped branch would end the
    // search.
    while (line < Size(codes) && (at(line).type_ != ScriptType::EndIf || at(line).rank_ != next.rank_))
        line++;
    return line;
}

/// The next branch or the end of the block.
int LineAfterBranch(const std::vector<ScriptCode>& codes, int line) {
    const int rank = codes[static_cast<std::size_t>(line)].rank_;
    // Lines of the body have a higher rank than their If, so the first one that doesn't is the
    // next ElseIf, Else or EndIf.
    do {
        line++;
    } while (line < Size(codes) && codes[static_cast<std::size_t>(line)].rank_ > rank);
    return line;
}

/// Behind what waits there already.
void Attach(Ref<DelayScript>& chain, const Ref<DelayScript>& rest) {
    Ref<DelayScript>* end = &chain;
    // Stops at rest itself if the chain already has it, so nothing is added twice and the chain
    // can't become a loop.
    while (*end && *end != rest)
        end = &(*end)->afterScript_;
    *end = rest;
}

void AttachTo(const Ref<FormBase>& base, const Ref<DelayScript>& rest) {
    const Ref<TfFormBase> form = As<TfFormBase>(base);
    if (form && rest) Attach(form->script_, rest);
}

}  // namespace

ScriptEngine& ScriptEngine::GetInstance() {
    static ScriptEngine engine;
    return engine;
}

// --- Running -----------------------------------------------------------------------------------------------

FormulaValue ScriptEngine::Execute(const Ref<ScriptData>& data, const Ref<FormulaArgs>& args,
                                   std::span<const int> argi, int line, int delay) {
    const DelayScript run{data, args, std::vector(argi.begin(), argi.end()), line, delay, nullptr};
    // An empty script has nothing to wait for and goes to Run even with a delay.
    if (delay <= 0 || ScriptData::CheckEmpty(data)) return Run(run);
    Queue(run, line, delay);
    return Nothing();
}

void ScriptEngine::Execute(const Ref<DelayScript>& script) {
    // The argument may be a reference into delayScripts_, which the erase would destroy or
    // overwrite. This copy keeps the object alive until Run returns.
    const Ref<DelayScript> run = script;
    std::erase(delayScripts_, run);
    Run(*run);
}

FormulaValue ScriptEngine::Evaluate(const ScriptCode& code) {
    return code.formula_ ? formula_->Calculate(*code.formula_, current_.args_.Get(), current_.argi_)
                         : Nothing();
}

FormulaValue ScriptEngine::Run(const DelayScript& run) {
    // A missing or empty script counts as true and not as Nothing, so it can serve as a condition
    // that is met.
    if (ScriptData::CheckEmpty(run.script_)) return true;
    const std::vector<ScriptCode>& codes = run.script_->Codes;
    const Temporarily current(current_, run);
    // Starts as null, so a value after a line shows that this very line called Pause or Retry.
    const Temporarily paused(paused_, nullptr);
    FormulaValue result = Nothing();
    try {
        FormManager& forms = FormManager::GetInstance();
        for (int line = run.line_; line < Size(codes);) {
            const ScriptCode& code = port::At(codes, line);
            current_.line_ = line;
            const Ref<FormBase> top = forms.GetTopForm();
            if (Debug::Script) Log::Info(Concat(line, u" : ", code.ToString()));
            // A window covers the form that runs the script.
            if (code.type_ == ScriptType::Formula && top != forms.GetCurrentForm() &&
                !top->CheckMainWindow()) {
                // The rest starts at this line and not after it, as it hasn't run yet.
                AttachTo(top, RestOf(run, line));
                return Nothing();
            }
            const bool isCondition = code.type_ == ScriptType::If || code.type_ == ScriptType::ElseIf;
            // A condition without a formula counts as false. The jump lands on the next branch
            // itself, so that an ElseIf there is tested in turn.
            if (isCondition && (!code.formula_ || !Evaluate(code).ToBoolean())) {
                line = LineAfterBranch(codes, line);
                continue;
            }
            if (code.type_ == ScriptType::Return) {
                result = Evaluate(code);
                break;
            }
            if (code.type_ == ScriptType::Formula) Evaluate(code);

            if (paused_) {
                // What was to follow the whole run now follows its queued part, and so isn't
                // started here.
                paused_->afterScript_ = run.afterScript_;
                return Nothing();
            }
            // Comes before the checks below, so that the rest they store doesn't repeat the line
            // that caused the wait.
            line = LineAfter(codes, line);
            if (forms.IsWait()) {
                if (const Ref<DelayScript> rest = RestOf(run, line)) Attach(forms.waitScript_, rest);
                return Nothing();
            }
            // The line has opened or closed a form. top was taken before it ran, and the rest now
            // belongs to the new top form.
            if (forms.GetTopForm() != top) {
                AttachTo(forms.GetTopForm(), RestOf(run, line));
                return Nothing();
            }
        }
    } catch (const std::exception& error) {
        Log::Info(run.script_->ToString(), error);
        throw;
    }
    // Reached only by a run that ended or returned, not by one that waits or failed. Outside the
    // try block, so an error in the follower isn't logged under this script as well.
    if (run.afterScript_) Execute(run.afterScript_);
    return result;
}

// --- Waiting -----------------------------------------------------------------------------------------------

Ref<DelayScript> ScriptEngine::Queue(const DelayScript& run, int line, int wait) {
    // A copy, because the caller's run may be a temporary; it takes the arguments and afterScript_
    // along.
    const auto rest = Make<DelayScript>(run);
    rest->line_ = line;
    rest->wait_ = wait;
    return delayScripts_.emplace_back(rest);
}

Ref<DelayScript> ScriptEngine::RestOf(const DelayScript& run, int line) {
    // With no lines left, the follower takes the place of the rest; it may be null.
    return line < Size(run.script_->Codes) ? Queue(run, line) : run.afterScript_;
}

Ref<DelayScript> ScriptEngine::Pause(int waitFrames) {
    if (!current_.script_) return nullptr;
    const int line = LineAfter(current_.script_->Codes, current_.line_);
    // After the last line there is nothing to delay: paused_ stays null and the run ends as usual.
    if (line >= Size(current_.script_->Codes)) return nullptr;
    return paused_ = Queue(current_, line, waitFrames);
}

void ScriptEngine::Retry(int waitFrames) {
    // Queues the current line again, where Pause queues the one after it.
    if (current_.script_) paused_ = Queue(current_, current_.line_, waitFrames);
}

bool ScriptEngine::Update() {
    const FormManager& forms = FormManager::GetInstance();
    const Ref<FormBase> top = forms.GetTopForm();
    for (std::size_t i = 0; i < delayScripts_.size();) {
        const Ref<DelayScript> script = delayScripts_[i];
        // With a wait of 2, two calls count down and the third one runs it.
        if (script->wait_-- > 0) {
            i++;
            continue;
        }
        // The index stays, as Execute has removed the entry and the next one moves into its place.
        // Scripts queued meanwhile are at the end and still visited in this pass.
        Execute(script);
        // Later entries aren't counted down in this call, since the forms are no longer those the
        // pass began with.
        if (forms.IsWait() || forms.GetTopForm() != top) return false;
    }
    return true;
}

bool ScriptEngine::CheckRunning(const Ref<ScriptData>& script) const {
    // Finds queued runs only; a script in the middle of its lines has left the queue.
    return std::ranges::any_of(delayScripts_, [&](const auto& entry) { return entry->script_ == script; });
}

void ScriptEngine::Kill(const Ref<ScriptData>& script) {
    std::erase_if(delayScripts_, [&](const auto& entry) { return entry->script_ == script; });
}

void ScriptEngine::Serialize(OutputStream& stream) const {
    StreamUtil::WriteInt(stream, static_cast<int>(delayScripts_.size()));
    for (const Ref<DelayScript>& script : delayScripts_)
        script->Serialize(stream);
}

/// They are the last part of a game's record: what can't be read costs the waiting scripts, not the game.
void ScriptEngine::Deserialize(InputStream& stream) {
    delayScripts_.clear();
    try {
        for (int count = StreamUtil::ReadInt(stream); count > 0; count--) {
            const auto script = Make<DelayScript>();
            script->Deserialize(stream);
            delayScripts_.push_back(script);
        }
    } catch (const std::exception& error) {
        Log::Error(u"The waiting scripts are lost", error);
        // Drops the entries read before the error too, so either all of them return or none.
        delayScripts_.clear();
    }
}

}  // namespace tarvex::framework
