#pragma once

#include "base/resources/SoundBase.h"

#include <array>
#include <memory>
#include <vector>

namespace tarvex {

/// Plays music and sound effects on a few ports, the more important ones first, and jingles over the silenced
/// music.
class SoundPlayer {
  public:
    static constexpr int MAX_VOLUME = 255, MAX_PRIO = 255;
    static constexpr int TYPE_BGM = 0, TYPE_SE = 1, TYPE_MAX = 2;
    static constexpr int LOOP_NONE = 0, LOOP_INFINITY = -1, LOOP_MAX = 255;
    enum class JingleState { None, Play, End };

    static SoundPlayer& GetInstance();
    /// Starts over with a new player.
    static void Init();
    static void Dispose();

    void Play(const Ref<SoundBase>& sound);
    void Stop(const Ref<SoundBase>& sound) { sound->Stop(); }
    /// Every looping one.
    void StopAll();

    // By type. They reach looping sounds at once, others keep the volume they started with.
    void SetVolume(int type, int volume);
    int GetVolume(int type) const { return port::At(volume_, type); }
    void SetMute(int type, bool mute);
    bool IsMute(int type) const { return port::At(mute_, type); }
    /// On above 0, else off.
    void SetMasterVolume(int type, int volume);
    void ReflectVolumeAndMute();

    /// Silences the music and plays the jingle; the music comes back a second after its end, or now with
    /// null.
    void PlayJingle(const Ref<SoundBase>& sound);
    /// Once an update.
    void UpdateJingle();
    JingleState GetJingleState() const noexcept { return jingleState_; }

    void Suspend() noexcept { suspended_ = true; }
    void Resume() noexcept { suspended_ = false; }
    bool IsSuspended() const noexcept { return suspended_; }
    /// A desktop has no switch for silence, and other programs' sound is no concern of ours.
    static constexpr bool IsSilentMode() noexcept { return false; }
    static constexpr bool IsOtherAudioPlay() noexcept { return false; }
    static void UpdateOtherAudioPlay() noexcept {}

    // --- For sounds --------------------------------------------------------------------------------------

    void AddPlayingList(SoundBase* sound);
    void RemovePlayingList(SoundBase* sound);
    const std::vector<SoundBase*>& GetPlayingList() const noexcept { return playingList_; }

    /// The port for a sound of that priority: a free one, else that of the least important sound; -1 when all
    /// others are more important.
    int GetPort(int priority);
    void SetPort(int port, SoundBase* sound);
    void RemovePort(int port);
    void RemovePort(const SoundBase* sound);
    /// What plays the sound, or null.
    host::sound::Source* GetTrack(const SoundBase* sound);
    void SetPortMax(int max);
    int GetPortMax() const noexcept { return static_cast<int>(port_.size()); }

  private:
    struct Port {
        host::sound::Source component;
        SoundBase* sound = nullptr;
    };

    void Reflect(int type);

    std::array<int, TYPE_MAX> volume_{127, 127};
    std::array<bool, TYPE_MAX> mute_{};
    std::array<int, TYPE_MAX> masterVolume_{1, 1};
    std::vector<SoundBase*> playingList_;
    std::vector<Port> port_ = std::vector<Port>(4);
    bool suspended_ = false;

    JingleState jingleState_ = JingleState::None;
    Ref<SoundBase> jingle_;
    std::int64_t jingleEndTime_ = 0;
    int jingleBgmVolume_ = -1;  // to come back to
    bool playJingleNow_ = false;
};

}  // namespace tarvex
