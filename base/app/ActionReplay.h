#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"

#include <array>
#include <optional>

namespace tarvex {

class FormBase;

/// Records the mouse of a developer's run frame by frame, with the saves that it began with, and plays it
/// back. Stored settings switch it on, and only with Config::ENGINE_EDITOR:
///
///     DEVCMD_REPLAY_RECORD    "on": this run becomes the replay "default"
///     DEVCMD_REPLAY_PLAY      the name of the replay to play
///     DEVCMD_REPLAY_CAPTURE   "on": screenshots are taken where the recording took them
///
/// Either way all chance starts from 0 and nothing is stored. UI thread.
namespace ActionReplay {

enum class Modes { None, Record, Play };

/// The mouse of one frame.
struct Record {
    struct Button {
        bool held = false, down = false, up = false;
        friend bool operator==(const Button&, const Button&) = default;
    };
    std::array<float, 2> scrollDelta_{};
    std::array<float, 3> position_{};  // pixels, y from the bottom
    float wheel_ = 0;
    bool capture_ = false;
    std::array<Button, 2> button_{};  // left, right
    friend bool operator==(const Record&, const Record&) = default;
};

/// Of the replays, from the working folder.
inline constexpr std::string_view kFolder = "Assets/Resources/Replay";

/// What the settings ask for.
Modes Mode();
/// The replay that they name is there.
bool CheckReplayFile();

// The application's calls, in the order of a run

/// Loads what is to be played. Also brings back the saves of a run that broke off while it played.
void Init();
/// A form other than the boot form becomes the current one: recording or playing begins.
void Start(const Ref<FormBase>& form);
/// Before anything reads the mouse, in each frame in which the forms go on.
void Update();
/// Writes the recording and brings the player's saves back.
void Finish();

// The steps of these

/// Takes the frames of a replay, and puts its saves in the place of the player's. Throws IOException for a
/// damaged one, and then has touched no file.
void Load(ByteView data);
/// The recorded frames and the present saves as a replay.
Bytes Save();
/// Records the mouse as it is now.
void Push(bool capture);
/// The next frame to play; none after the last.
std::optional<Record> Pop();
/// Undoes what Load did to the saves.
void Restore();

}  // namespace ActionReplay
}  // namespace tarvex
