/*
 * Passes a developer's lines to the host log and keeps what a frame drew until a view asks for it.
 * The Info forms write only while Config::PRINT is on; the Error forms build on them and then tell
 * the one listener. Write, Read and Delete work on a single text in the host's settings. Draw
 * calls and meshes collect in globals between a Start and an End.
 */
#include "base/port/Log.h"

#include "base/port/Config.h"
#include "base/port/UiThread.h"
#include "host/Log.h"
#include "host/Settings.h"

#include <atomic>

namespace tarvex::Log {
namespace {

constexpr std::string_view PREF_LOG = "@PREF_LOG";

std::atomic<LogListener*> listener_ = nullptr;
std::map<Text, int> drawCallLog_;
std::vector<MeshLog> meshLog_;

void Tell(const Text& line) {
    // The pointer is loaded once, so that a SetListener(nullptr) between the test and the call
    // can't lead to a call on null.
    if (LogListener* listener = listener_) listener->OnRecvLog(line);
}

// An exception_ptr can be looked into only by throwing it again. The action runs inside the
// handler, while the caught object is alive, and gets null when there is no error or it isn't a
// std::exception; the callers then log the text alone.
template <class Write>
Text WithError(const std::exception_ptr& error, Write write) {
    if (!error) return write(nullptr);
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& known) {
        return write(&known);
    } catch (...) {
        return write(nullptr);
    }
}

}  // namespace

void DebugLog(const Text& text) {
    host::log::Line(text.ToUtf8());
}

void Print(const Text& text) {
    if (Config::PRINT && text) DebugLog(text);
}

Text Info(const Text& text) {
    Print(text);
    return text ? text : Text(u"");
}

Text Info(const Text& text, const std::exception& error) {
    const Text line = GetThrowableLog(text, error);
    Print(line);
    Info(error);
    return line;
}

Text Info(const Text& text, const std::exception_ptr& error) {
    return WithError(error,
                     [&](const std::exception* known) { return known ? Info(text, *known) : Info(text); });
}

Text Info(const std::exception& error) {
    if (Config::PRINT) DebugLog(port::Describe(error));
    return u"";
}

Text Error(const Text& text) {
    const Text line = Info(text);
    Tell(line);
    return line;
}

Text Error(const Text& text, const std::exception& error) {
    const Text line = Info(text, error);
    Tell(line);
    return line;
}

Text Error(const Text& text, const std::exception_ptr& error) {
    return WithError(error,
                     [&](const std::exception* known) { return known ? Error(text, *known) : Error(text); });
}

Text Error(const std::exception& error) {
    Info(error);
    Tell(port::Describe(error));
    return u"";
}

void SetListener(LogListener* listener) {
    listener_ = listener;
}

Text GetThrowableLog(const Text& text, const std::exception& error) {
    const Text name = GetThrowableName(error);
    return text ? Concat(name, u":", text) : name;
}

Text GetThrowableName(const std::exception& error) {
    const auto* known = dynamic_cast<const Exception*>(&error);
    Text name = known ? known->Name() : Text(u"std");
    // The order matters: "ParseErrorException" loses "Exception" first and then "Error", leaving
    // "Parse"; the other way round "ParseError" would remain.
    for (const std::u16string_view ending : {u"Exception", u"Error"}) {
        if (name.EndsWith(ending)) name = name.Substring(0, name.Length() - static_cast<int>(ending.size()));
    }
    return name;
}

void Write(const Text& text) {
    RunOnUiThread([&text] {
        // The stored text is read, extended and put back whole, with a line break after each
        // entry.
        host::settings::SetText(PREF_LOG, host::settings::GetText(PREF_LOG) + text.ToUtf8() + "\n");
        host::settings::Save();
    });
    Info(text);
}

Text Read() {
    return Text::FromUtf8(host::settings::GetText(PREF_LOG));
}

void Delete() {
    host::settings::DeleteKey(PREF_LOG);
    host::settings::Save();
}

void StartLogDrawCall() {
    drawCallLog_.clear();
    IsLoggingDrawCall = true;
}

void AddLogDrawCall(const Text& name, int count) {
    if (name) drawCallLog_[name] += count;
}

// The result is the live map, which the next StartLogDrawCall empties; copy what has to last.
const std::map<Text, int>& EndLogDrawCall() {
    IsLoggingDrawCall = false;
    return drawCallLog_;
}

void StartLogMesh() {
    meshLog_.clear();
    IsLoggingMesh = true;
}

void AddLogMesh(const Text& image, float x, float y, float z) {
    meshLog_.push_back({image, x, y, z});
}

const std::vector<MeshLog>& EndLogMesh() {
    IsLoggingMesh = false;
    return meshLog_;
}

}  // namespace tarvex::Log
