#pragma once

#include "base/port/Core.h"
#include "base/port/InputStream.h"
#include "host/Sound.h"

namespace tarvex {

/// One sound of a package. From any thread; the work is done on the UI thread.
class SoundBase {
  public:
    static constexpr int NO_DATA = 0, READY = 1, PLAYING = 2, PAUSED = 3;
    static constexpr int MIN_PRIORITY = 0, NORM_PRIORITY = 1, MAX_PRIORITY = 2;
    static constexpr int EVENT_END = -1, EVENT_LOOP = -2, EVENT_PAUSE = -3;
    static constexpr int MAX_VOLUME_SPF = 127;

    SoundBase(host::sound::ClipRef data, int type, int loop);
    SoundBase(const SoundBase&) = delete;
    SoundBase& operator=(const SoundBase&) = delete;
    virtual ~SoundBase() = default;

    const Text& GetName() const noexcept { return name_; }
    void SetName(Text name) { name_ = std::move(name); }
    Text ToString() const { return Concat(u"[", name_, u"] tarvex.core.ui.SoundOGG"); }

    /// SoundPlayer::TYPE_*
    int GetSoundType() const noexcept { return type_; }
    void SetSoundType(int type) noexcept { type_ = type; }
    /// SoundPlayer::LOOP_*
    int GetLoop() const noexcept { return loop_; }
    void SetLoop(int loop);
    float GetPitch() const noexcept { return pitch_; }
    void SetPitch(float pitch);
    int GetPriority() const noexcept { return priority_; }
    const host::sound::ClipRef& GetData() const noexcept { return data_; }

    /// A sound that has ended is PAUSED.
    virtual int GetState() const = 0;
    /// The volume is that of its type, 0 to 255.
    virtual void Play(int volume, bool mute) = 0;
    virtual void SetVolume(int volume, bool mute) = 0;
    virtual void Stop() = 0;
    /// Drops the clip.
    virtual void Dispose();

  protected:
    Text name_ = u"";
    host::sound::ClipRef data_;
    int type_;
    int loop_;
    int priority_ = NORM_PRIORITY;
    float pitch_ = 1;
};

class SoundOGG : public SoundBase {
  public:
    using SoundBase::SoundBase;
    ~SoundOGG() override;

    /// A packaged file. A missing one gives a sound without data, which never plays.
    static Ref<SoundOGG> Load(const Text& file);
    /// Sounds come from files only: these throw NotSupportedException.
    static Ref<SoundOGG> Load(ByteView data);
    static Ref<SoundOGG> Load(InputStream& stream);

    int GetState() const override;
    void Play(int volume, bool mute) override;
    void SetVolume(int volume, bool mute) override;
    void Stop() override;
    void Dispose() override;

  private:
    void Start(int volume, bool mute);
};

}  // namespace tarvex
