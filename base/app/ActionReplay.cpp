#include "base/app/ActionReplay.h"

#include "base/app/IApplication.h"
#include "base/app/dialogs/Dialog.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/input/Canvas.h"
#include "base/input/KInput.h"
#include "base/io/Storage.h"
#include "base/io/StreamUtil.h"
#include "base/port/Config.h"
#include "host/Files.h"
#include "host/Settings.h"
#include "host/Web.h"

#include <deque>
#include <map>
#include <utility>

namespace tarvex::ActionReplay {
namespace {

namespace files = host::files;
namespace input = host::input;

constexpr std::string_view kRecordKey = "DEVCMD_REPLAY_RECORD", kPlayKey = "DEVCMD_REPLAY_PLAY",
                           kCaptureKey = "DEVCMD_REPLAY_CAPTURE";
constexpr int kVersion = 1;
/// An old file has no version: it begins with the number of its frames, which is at least this.
constexpr int kLeastOldFrames = 11;

struct State {
    Modes mode = Modes::None, reserveMode = Modes::None;  // the latter waits for the first form
    bool started = false, captureEnable = false, oldVersion = false;
    std::vector<Record> records;
    std::deque<Record> replay;
    std::optional<std::deque<Record>> oldReplay;  // waits for the first form after the title
};
State state;

bool IsOn(std::string_view key) {
    return host::settings::GetText(key) == "on";
}

bool IsPlainName(std::string_view name) {
    return !name.empty() && name != "." && name != ".." &&
           name.find_first_of(std::string_view("/\\\0", 3)) == std::string_view::npos;
}

std::string ReplayPath(const std::string& name) {
    return std::string(kFolder) + "/" + name + ".bin";
}

std::string SavesFolder() {
    return Storage::GetFolder(Storage::MEDIA_RECORDSTORE);
}

/// Where the player's saves wait. On the disk, so that they outlive a crash.
std::string AsideFolder() {
    return SavesFolder() + ".aside";
}

/// The fields of a frame in the order of the file, for reading and for writing.
template <class Frame, class Field>
void ForEachField(Frame& frame, int version, Field field) {
    const bool old = version >= kLeastOldFrames;
    for (auto& value : frame.scrollDelta_)
        field(value);
    for (auto& value : frame.position_)
        field(value);
    if (!old) field(frame.wheel_);
    if (!old && version >= 1) field(frame.capture_);
    for (auto& button : std::span(frame.button_).first(old ? 1 : 2)) {
        field(button.held);
        field(button.down);
        field(button.up);
    }
}

std::deque<Record> ReadFrames(InputStream& stream, int version, int count) {
    std::deque<Record> frames;
    for (int i = 0; i < count; ++i) {
        ForEachField(frames.emplace_back(), version,
                     [&]<class T>(T& value) { value = Codec<T>::Read(stream); });
    }
    return frames;
}

std::map<std::string, Bytes> ReadSaves(InputStream& stream) {
    std::map<std::string, Bytes> saves;
    for (int left = StreamUtil::ReadInt(stream); left > 0; --left) {
        const Text name = StreamUtil::ReadString(stream);
        if (!name || !IsPlainName(name.ToUtf8()))
            throw port::IOException(Concat(u"replay with the file ", name));
        saves[name.ToUtf8()] = StreamUtil::ReadBytes(stream).value_or(Bytes());
    }
    return saves;
}

void PutInPlace(const std::map<std::string, Bytes>& saves) {
    Restore();
    files::MakeFolder(SavesFolder());
    files::Rename(SavesFolder(), AsideFolder());
    files::MakeFolder(SavesFolder());
    for (const auto& [name, content] : saves)
        files::Write(SavesFolder() + "/" + name, content);
}

Record ReadMouse(bool capture) {
    input::Position at = input::Mouse();
    // The mouse may have moved on since its button went up.
    for (const input::Touch& finger : input::Touches())
        if (finger.id == 0) at = {finger.x, finger.y};
    const auto button = [](int i) -> Record::Button {
        return {input::IsMouseHeld(i), input::IsMousePressed(i), input::IsMouseReleased(i)};
    };
    return {{input::Wheel().x, input::Wheel().y},
            {at.x, at.y, 0},
            KInput::GetMouseWheel(),
            capture,
            {button(0), button(1)}};
}

void Play(const Record& frame) {
    input::PlayMouse({frame.position_[0], frame.position_[1]}, frame.button_[0].held, frame.button_[1].held,
                     {frame.scrollDelta_[0], frame.wheel_ / KInput::kWheelStep});
    if (state.captureEnable && frame.capture_) Canvas::GetInstance().CaptureStart();
}

bool HasEnded() {
    return state.oldVersion ? !state.oldReplay : state.mode == Modes::Play;
}

void WriteRecording() {
    files::Write(ReplayPath("default"), Save());
    if (Dialog::Ask(Dialog::DIALOG_YESNO, u"ﾒｯｾｰｼﾞ", u"リプレイが記録されました。\nフォルダを開きますか？") ==
        Dialog::BUTTON_YES)
        host::web::OpenFolder(kFolder);
}

}  // namespace

Modes Mode() {
    if (!Config::ENGINE_EDITOR) return Modes::None;
    if (IsOn(kRecordKey)) return Modes::Record;
    return CheckReplayFile() ? Modes::Play : Modes::None;
}

bool CheckReplayFile() {
    if (!Config::ENGINE_EDITOR) return false;
    const std::string name = host::settings::GetText(kPlayKey);
    return IsPlainName(name) && files::IsFile(ReplayPath(name));
}

// --- A run -------------------------------------------------------------------------------------------------

void Init() {
    Restore();
    if (state.mode == Modes::None) state.started = false;  // an earlier run of the program had no replay
    const Modes mode = Mode();
    if (mode == Modes::None) return;
    Config::SHOW_DEBUG = Config::SHOW_FPS = Config::SHOW_MEM = Config::DEBUG = false;
    Storage::IsWriteProtected = true;
    if (CheckReplayFile()) Load(files::Read(ReplayPath(host::settings::GetText(kPlayKey))).value_or(Bytes()));
    state.reserveMode = mode;
    state.captureEnable = IsOn(kCaptureKey);
    if (state.oldVersion) {
        state.oldReplay = std::exchange(state.replay, {});
    } else if (mode == Modes::Record) {
        state.replay.clear();
    }
}

void Start(const Ref<FormBase>& form) {
    const Text name = form->ClassName();
    if (state.oldReplay && !name.Contains(u"Boot") && !name.Contains(u"Title"))
        state.replay = *std::exchange(state.oldReplay, std::nullopt);
    if (!std::exchange(state.started, true)) state.mode = state.reserveMode;
}

void Update() {
    if (state.mode == Modes::None) return;
    IApplication& app = port::Checked(IApplication::GetCurrentApp());
    const FormManagerBase* forms = app.GetFormManager();
    // How many frames these take differs from run to run.
    if (!forms || forms->IsCapturing() || forms->IsFormChanging() || !app.Visibe()) return;
    if (state.mode == Modes::Record && !forms->IsPause()) Push(Canvas::GetInstance().IsCaptureRequested());
    if (const std::optional<Record> frame = Pop()) {
        Play(*frame);
    } else if (HasEnded()) {
        app.Terminate();
    }
}

void Finish() {
    const Finally forget([] {
        state = {};
        Storage::IsWriteProtected = false;
        input::StopPlayingMouse();
    });
    // What fails here leaves the saves aside, and the next start brings them back.
    if (state.mode == Modes::Record) WriteRecording();
    host::settings::DeleteKey(kRecordKey);
    Restore();
}

// --- Frames and files --------------------------------------------------------------------------------------

void Load(ByteView data) {
    ByteArrayInputStream stream(data);
    const int version = StreamUtil::ReadInt(stream);
    const bool old = version >= kLeastOldFrames;
    std::deque<Record> frames = ReadFrames(stream, version, old ? version : StreamUtil::ReadInt(stream));
    if (!old) PutInPlace(ReadSaves(stream));
    state.replay = std::move(frames);
    state.oldVersion = old;
}

Bytes Save() {
    ByteArrayOutputStream stream;
    StreamUtil::WriteInt(stream, kVersion);
    StreamUtil::WriteInt(stream, static_cast<int>(state.records.size()));
    for (const Record& frame : state.records)
        ForEachField(frame, kVersion, [&]<class T>(const T& value) { Codec<T>::Write(stream, value); });

    std::vector<std::string> names = files::List(SavesFolder());
    std::erase_if(names, std::not_fn(IsPlainName));
    StreamUtil::WriteInt(stream, static_cast<int>(names.size()));
    for (const std::string& name : names) {
        StreamUtil::WriteString(stream, Text::FromUtf8(name));
        StreamUtil::WriteBytes(stream, files::Read(SavesFolder() + "/" + name));
    }
    return std::move(stream).ToByteArray();
}

void Push(bool capture) {
    // An old replay that is played meanwhile is recorded anew.
    const bool again = state.oldVersion && !state.replay.empty();
    state.records.push_back(again ? state.replay.front() : ReadMouse(capture));
}

std::optional<Record> Pop() {
    if (state.replay.empty()) return std::nullopt;
    const Record frame = state.replay.front();
    state.replay.pop_front();
    return frame;
}

void Restore() {
    if (!files::IsFolder(AsideFolder())) return;
    files::RemoveTree(SavesFolder());
    files::Rename(AsideFolder(), SavesFolder());
}

}  // namespace tarvex::ActionReplay
