#pragma once

#include "base/port/Core.h"

#include <map>
#include <vector>

namespace tarvex {

class LogListener {
  public:
    virtual ~LogListener() = default;
    virtual void OnRecvLog(const Text& line) = 0;
};

/// Lines for the developer's log, written while Config::PRINT is on. From any thread.
namespace Log {

void DebugLog(const Text& text);  // whatever PRINT says
void Print(const Text& text);

/// Each returns the line: the text, or the error's short name, ":" and the text. A null text writes nothing.
Text Info(const Text& text);
Text Info(const Text& text, const std::exception& error);
Text Info(const Text& text, const std::exception_ptr& error);
Text Info(const std::exception& error);
/// Errors also go to the listener, whatever PRINT says.
Text Error(const Text& text);
Text Error(const Text& text, const std::exception& error);
Text Error(const Text& text, const std::exception_ptr& error);
Text Error(const std::exception& error);

void SetListener(LogListener* listener);

/// "IO:load"
Text GetThrowableLog(const Text& text, const std::exception& error);
/// "IO" for an IOException.
Text GetThrowableName(const std::exception& error);

/// Lines that outlive the run, until somebody deletes them.
void Write(const Text& text);
Text Read();
void Delete();

// What a frame draws, recorded for a developer's view. UI thread.

inline bool IsLoggingDrawCall = false;
void StartLogDrawCall();
void AddLogDrawCall(const Text& name, int count);
const std::map<Text, int>& EndLogDrawCall();

struct MeshLog {
    Text Image;
    float X, Y, Z;
};
inline bool IsLoggingMesh = false;
void StartLogMesh();
void AddLogMesh(const Text& image, float x, float y, float z);
const std::vector<MeshLog>& EndLogMesh();

template <class Image>
Text ImageName(const Image* image) {
    if (!image) return u"null";
    const Text name = image->GetName();
    return name.IsEmpty() ? Text(u"unknown") : name;
}
template <class Image>
void AddLogDrawCall(const Ref<Image>& image, int count) {
    AddLogDrawCall(ImageName(image.Get()), count);
}
template <class Image>
void AddLogMesh(const Ref<Image>& image, float x, float y, float z) {
    AddLogMesh(ImageName(image.Get()), x, y, z);
}

}  // namespace Log
}  // namespace tarvex
