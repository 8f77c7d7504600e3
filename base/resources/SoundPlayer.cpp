/*
 * Keeps one shared player that gives its few ports to sounds by priority and works out their
 * volume by type. Play hands a sound its volume and lets the sound start itself; later changes
 * reach the sounds on the playing list through Reflect. A jingle saves the music volume, sets it
 * to 0 and plays, and UpdateJingle has to run regularly to notice its end and bring the music
 * back. The playing list and the ports hold plain pointers, so a sound must be taken off both
 * before it is destroyed.
 */
#include "base/resources/SoundPlayer.h"

#include "base/port/JSystem.h"

#include <algorithm>

namespace tarvex {
namespace {

/// Sounds that live as long as the program still ask for it when they go.
std::unique_ptr<SoundPlayer>& Instance() {
    // The pointer lives on the heap and is never deleted, so no destructor takes it away at exit.
    static auto& instance = *new std::unique_ptr<SoundPlayer>;
    return instance;
}

}  // namespace

SoundPlayer& SoundPlayer::GetInstance() {
    // After Dispose, the next call makes a new player with default volumes and empty lists.
    if (!Instance()) Instance() = std::make_unique<SoundPlayer>();
    return *Instance();
}

void SoundPlayer::Init() {
    Dispose();
    GetInstance();
}

void SoundPlayer::Dispose() {
    // GetInstance would create a player here just to drop it.
    if (!Instance()) return;
    Instance()->StopAll();
    Instance() = nullptr;
}

// --- Playing -----------------------------------------------------------------------------------------------

void SoundPlayer::Play(const Ref<SoundBase>& sound) {
    const int type = sound->GetSoundType();
    sound->Play(port::At(volume_, type) * port::At(masterVolume_, type), port::At(mute_, type));
}

void SoundPlayer::StopAll() {
    // Works on a copy, because a sound may take itself off playingList_ while it stops, and that
    // would break the loop.
    const std::vector<SoundBase*> playing = playingList_;
    for (SoundBase* sound : playing)
        sound->Stop();
    playingList_.clear();
}

void SoundPlayer::SetVolume(int type, int volume) {
    port::At(volume_, type) = volume;
    // What the game sets during a jingle is what stays after it.
    if (type == TYPE_BGM && !playJingleNow_) jingleBgmVolume_ = -1;
    Reflect(type);
}

void SoundPlayer::SetMute(int type, bool mute) {
    port::At(mute_, type) = mute;
    Reflect(type);
}

void SoundPlayer::SetMasterVolume(int type, int volume) {
    // Kept as a factor: 200 and 5 both become 1 and leave the volume as it is, 0 silences the
    // type.
    port::At(masterVolume_, type % TYPE_MAX) = volume > 0 ? 1 : 0;
    SetVolume(type, GetVolume(type));
}

void SoundPlayer::ReflectVolumeAndMute() {
    for (int type = 0; type < TYPE_MAX; ++type)
        SetVolume(type, GetVolume(type));
}

void SoundPlayer::Reflect(int type) {
    const auto index = static_cast<std::size_t>(type);
    // Runs over the list itself, so a sound must not add or remove itself in SetVolume.
    for (SoundBase* sound : playingList_) {
        if (sound->GetSoundType() == type)
            sound->SetVolume(volume_[index] * masterVolume_[index], mute_[index]);
    }
}

// --- Jingles -----------------------------------------------------------------------------------------------

void SoundPlayer::PlayJingle(const Ref<SoundBase>& sound) {
    // Without the flag, the SetVolume calls below would count as the game's own and forget the
    // saved volume.
    const Temporarily now(playJingleNow_, true);
    if (sound) {
        // A second jingle during the first keeps what was saved: with music at 100, the first
        // saves 100 and sets 0, and saving again would store that 0.
        if (jingleBgmVolume_ == -1) jingleBgmVolume_ = GetVolume(TYPE_BGM);
        jingleState_ = JingleState::Play;
        jingle_ = sound;
        SetVolume(TYPE_BGM, 0);
        Play(sound);
        return;
    }
    jingleState_ = JingleState::None;
    if (jingle_) std::exchange(jingle_, nullptr)->Stop();
    // Here -1 means that the game has set a volume during the jingle, which then stays.
    if (jingleBgmVolume_ != -1) SetVolume(TYPE_BGM, std::exchange(jingleBgmVolume_, -1));
}

void SoundPlayer::UpdateJingle() {
    if (jingleState_ == JingleState::Play) {
        const int state = jingle_ ? jingle_->GetState() : SoundBase::NO_DATA;
        if (state != SoundBase::PAUSED && state != SoundBase::NO_DATA) return;
        jingleState_ = JingleState::End;
        jingle_ = nullptr;
        jingleEndTime_ = JSystem::CurrentTimeMillis();
    } else if (jingleState_ == JingleState::End) {
        // An end at 5000 brings the music back at the first update from 6000 on. A clock set back
        // ends the wait at once, as it could otherwise last for hours.
        const std::int64_t passed = JSystem::CurrentTimeMillis() - jingleEndTime_;
        const bool clockWentBack = passed < 0;
        if (passed >= 1000 || clockWentBack) PlayJingle(nullptr);
    }
}

// --- For sounds --------------------------------------------------------------------------------------------

void SoundPlayer::AddPlayingList(SoundBase* sound) {
    if (std::ranges::find(playingList_, sound) == playingList_.end()) playingList_.push_back(sound);
}

void SoundPlayer::RemovePlayingList(SoundBase* sound) {
    std::erase(playingList_, sound);
}

// Frees the ports that have fallen silent, then takes the first one of the lowest rank, where a
// free port counts as -1. Ranks 1, -1, 2, -1 give port 1. If all four are 1, priority 1 gets port
// 0, since equals give way, and priority 0 gets -1.
int SoundPlayer::GetPort(int priority) {
    for (Port& port : port_) {
        if (port.sound && !port.component.IsPlaying()) {
            port.component.SetClip(nullptr);
            port.sound = nullptr;
        }
    }
    const auto rank = [](const Port& port) { return port.sound ? port.sound->GetPriority() : -1; };
    const auto lowest = std::ranges::min_element(port_, {}, rank);
    return lowest == port_.end() || rank(*lowest) > priority ? -1 : static_cast<int>(lowest - port_.begin());
}

void SoundPlayer::SetPort(int port, SoundBase* sound) {
    Port& target = port::At(port_, port);
    target.component.SetClip(sound->GetData());
    target.sound = sound;
}

void SoundPlayer::RemovePort(int port) {
    Port& target = port::At(port_, port);
    target.component.SetClip(nullptr);
    target.sound = nullptr;
}

void SoundPlayer::RemovePort(const SoundBase* sound) {
    for (int i = 0; i < GetPortMax(); ++i) {
        if (port_[static_cast<std::size_t>(i)].sound == sound) RemovePort(i);
    }
}

// The result points into port_, so it must not be kept across SetPortMax, which may move or drop
// the ports.
host::sound::Source* SoundPlayer::GetTrack(const SoundBase* sound) {
    const auto port = std::ranges::find(port_, sound, &Port::sound);
    return port == port_.end() ? nullptr : &port->component;
}

void SoundPlayer::SetPortMax(int max) {
    // Shrinking drops the last ports with their sources. A negative number counts as 0, and
    // without ports GetPort returns -1.
    port_.resize(static_cast<std::size_t>(std::max(max, 0)));
}

}  // namespace tarvex
