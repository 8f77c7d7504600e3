#pragma once

#include <memory>
#include <string_view>

/// Sound clips and the sources that play them. UI thread. Without a sound device, and in headless runs,
/// nothing is heard but everything else is the same: positions go on by the clock and sounds end.
namespace host::sound {

/// Opens the sound device, or none. Without this call there is none.
void Open(bool silent);
void Close();
/// Silence while the game stands still; then all that is heard goes on.
void SetPaused(bool paused);

class Clip;
using ClipRef = std::shared_ptr<const Clip>;

/// The clip of the asset `name` (without extension; Ogg Vorbis or WAV), null when missing or unreadable.
/// An Ogg is read from its file while it plays. Dropping the last reference unloads the clip.
ClipRef Load(std::string_view name);
float Seconds(const ClipRef& clip);

class Source {
  public:
    Source();
    ~Source();
    Source(Source&&) noexcept;
    Source& operator=(Source&&) noexcept;

    /// Stops and takes another clip, or none.
    void SetClip(ClipRef clip);
    const ClipRef& GetClip() const;
    void SetVolume(float volume);  // 0..1
    void SetLoop(bool loop);
    void SetPitch(float pitch);  // 1 = as recorded; also changes the speed
    float Position() const;      // seconds
    void SetPosition(float seconds);
    /// From the position; from the start when the clip had ended.
    void Play();
    /// Also goes back to the start.
    void Stop();
    bool IsPlaying() const;

  private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace host::sound
