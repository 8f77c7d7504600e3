/*
 * Plays clips through OpenAL and keeps track of where each source is in its clip. A Source holds
 * the wanted state and works out its position from the clock; while it is heard, a Voice decodes
 * the clip piece by piece into a short queue of buffers. The Speaker owns the voices, keyed by the
 * address of the source's State, and its thread refills them under a lock. A voice that is stopped
 * or replaced moves to a second list, where it fades out before it is deleted. Without a Speaker
 * the sources run on by the clock alone, so callers see much the same behaviour.
 */
#include "host/Sound.h"

#include "host/Assets.h"
#include "host/Clock.h"
#include "host/Files.h"
#include "host/Log.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <SDL_audio.h>
#include <fcntl.h>
#include <unistd.h>
#include <vorbis/vorbisfile.h>

#include <condition_variable>
#include <cstdlib>
#include <cstring>
#include <mutex>
#include <optional>
#include <thread>
#include <utility>

namespace host::sound {

// What is long stays in its file and is read and decoded while it plays: music would fill the memory.
class Clip {
  public:
    std::string ogg;                    // the path of the file, or
    std::vector<std::int16_t> samples;  // of a WAV
    int channels = 0, rate = 0;
    // A frame is one sample for each channel, so a stereo clip has twice as many samples as
    // frames.
    std::int64_t frames = 0;

    // Needs a rate above 0, which Load makes sure of: 66150 frames at 44100 a second are 1.5
    // seconds.
    double Length() const { return static_cast<double>(frames) / rate; }
};

namespace {

// Reads a clip from any place in it, as 16-bit samples.
class Decoder {
  public:
    // Keeps a reference, so the clip has to outlive the decoder.
    explicit Decoder(const Clip& clip) : clip_(clip), isOgg_(!clip.ogg.empty()) {
        if (isOgg_) isOpen_ = ov_fopen(clip.ogg.c_str(), &file_) == 0;
    }
    ~Decoder() {
        if (isOpen_) ov_clear(&file_);
    }
    Decoder(const Decoder&) = delete;
    Decoder& operator=(const Decoder&) = delete;

    // A WAV is already in memory and so counts as open.
    bool IsOpen() const { return isOpen_ || !isOgg_; }
    OggVorbis_File& File() { return file_; }

    void GoTo(std::int64_t frame) {
        position_ = frame;
        if (isOpen_) ov_pcm_seek(&file_, frame);
    }

    // Fills as much as the clip has left and returns how many samples that are.
    std::size_t Fill(std::span<std::int16_t> out) {
        if (!isOgg_) {
            // The position counts frames but the vector counts samples: frame 100 of a stereo clip
            // begins at sample 200.
            const std::size_t start = static_cast<std::size_t>(position_ * clip_.channels);
            const std::size_t count = std::min(out.size(), clip_.samples.size() - start);
            std::copy_n(clip_.samples.begin() + static_cast<std::ptrdiff_t>(start), count, out.begin());
            position_ += static_cast<std::int64_t>(count) / clip_.channels;
            return count;
        }
        std::size_t count = 0;
        while (isOpen_ && count < out.size()) {
            int section = 0;
            // The library takes and returns bytes, hence the factor 2, and may deliver less than
            // asked for, hence the loop. The last numbers ask for little-endian, 16-bit, signed
            // samples.
            const long bytes = ov_read(&file_, reinterpret_cast<char*>(out.data() + count),
                                       static_cast<int>((out.size() - count) * 2), 0, 2, 1, &section);
            // A gap in the data is no end: reading goes on behind it. The end or another error
            // stops the loop with what has been read so far.
            if (bytes == OV_HOLE) continue;
            if (bytes <= 0) break;
            count += static_cast<std::size_t>(bytes) / 2;
        }
        return count;
    }

  private:
    const Clip& clip_;
    const bool isOgg_;
    OggVorbis_File file_{};
    bool isOpen_ = false;
    std::int64_t position_ = 0;  // in a WAV's frames
};

// What is heard of a source while it plays. Guarded by the speaker's lock.
class Voice {
  public:
    // Needs a current OpenAL context and a clip that isn't null. It fills its buffers and begins
    // to play at once, before the speaker knows of it. Starting anywhere but at frame 0 makes the
    // first buffer rise from silence.
    Voice(ClipRef clip, std::int64_t frame, bool isLooping)
        : clip_(std::move(clip)), decoder_(*clip_), isLooping_(isLooping), isRising_(frame > 0) {
        alGenSources(1, &source_);
        alGenBuffers(static_cast<ALsizei>(buffers_.size()), buffers_.data());
        // Placed relative to the listener and without loss over distance, so the gain alone sets
        // how loud it is.
        alSourcei(source_, AL_SOURCE_RELATIVE, AL_TRUE);
        alSourcef(source_, AL_ROLLOFF_FACTOR, 0);
        decoder_.GoTo(frame);
        for (const ALuint buffer : buffers_)
            Queue(buffer);
        alSourcePlay(source_);
    }
    ~Voice() {
        // The order matters: OpenAL doesn't delete buffers that are still queued on a source.
        alSourceStop(source_);
        alDeleteSources(1, &source_);
        alDeleteBuffers(static_cast<ALsizei>(buffers_.size()), buffers_.data());
    }
    Voice(const Voice&) = delete;
    Voice& operator=(const Voice&) = delete;

    void SetVolume(float volume) {
        // Remembered because Fade scales down from it.
        volume_ = volume;
        alSourcef(source_, AL_GAIN, volume);
    }
    void SetPitch(float pitch) { alSourcef(source_, AL_PITCH, pitch); }

    // Keeps it playing. To be called more often than the buffers last.
    void Refill() {
        ALint count = 0;
        alGetSourcei(source_, AL_BUFFERS_PROCESSED, &count);
        for (; count > 0; count--) {
            ALuint buffer = 0;
            alSourceUnqueueBuffers(source_, 1, &buffer);
            Queue(buffer);
        }
        if (!IsSounding() && QueuedBuffers() > 0) alSourcePlay(source_);  // it had run dry
    }

    // Both are needed: the decoder reaches the end while earlier buffers still play, and a source
    // may also stop because it was refilled too late.
    bool IsOver() const { return isAtEnd_ && !IsSounding(); }

    // To be called until it is false, when silence is reached. Each part that the device plays is softer than
    // the last one; the voice must not be refilled any more.
    bool Fade() {
        constexpr int kSteps = 6;
        if (!IsSounding()) return false;
        // If the device hasn't moved on since the last call, a further step would skip a level
        // unheard, so it waits.
        if (const float played = SecondsPlayed(); std::exchange(fadedAt_, played) == played) return true;
        // The steps leave 5/6, 4/6 and so on down to 0, and squaring makes the gain 0.69, 0.44,
        // 0.25, 0.11, 0.03 and 0 times the volume.
        const float left = 1 - static_cast<float>(++fadeStep_) / kSteps;
        alSourcef(source_, AL_GAIN, volume_ * left * left);
        return fadeStep_ < kSteps;
    }

  private:
    // Of what is queued.
    float SecondsPlayed() const {
        ALfloat seconds = 0;
        alGetSourcef(source_, AL_SEC_OFFSET, &seconds);
        return seconds;
    }
    bool IsSounding() const {
        ALint state = 0;
        alGetSourcei(source_, AL_SOURCE_STATE, &state);
        return state == AL_PLAYING;
    }
    ALint QueuedBuffers() const {
        ALint count = 0;
        alGetSourcei(source_, AL_BUFFERS_QUEUED, &count);
        return count;
    }

    // Fills one buffer and appends it to the queue, or leaves it out when nothing remains. A
    // buffer holds 8192 samples: in stereo at 44100 frames a second that is 4096 frames or about
    // 93 ms, so four last about 370 ms, and less at a higher pitch.
    void Queue(ALuint buffer) {
        std::array<std::int16_t, 8192> samples;
        const std::size_t room = samples.size();
        std::size_t count = decoder_.Fill(samples);
        // A looping clip may be shorter than the buffer and is then repeated within it: 3000
        // samples fill it as 3000 + 3000 + 2192.
        while (count < room && isLooping_) {
            decoder_.GoTo(0);
            const std::size_t more = decoder_.Fill(std::span(samples).subspan(count));
            // A clip that yields nothing even from its start would keep this loop going for ever.
            if (more == 0) break;
            count += more;
        }
        isAtEnd_ = count == 0;
        if (count == 0) return;
        // Only the first buffer rises, in a straight line: sample 2048 of 8192 keeps a quarter of
        // its value. The product stays below 32768 * 8192, which fits an int.
        if (std::exchange(isRising_, false)) {
            for (std::size_t i = 0; i < count; i++)
                samples[i] =
                    static_cast<std::int16_t>(samples[i] * static_cast<int>(i) / static_cast<int>(count));
        }
        // OpenAL copies the samples, so the local array may go when this returns.
        alBufferData(buffer, clip_->channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                     static_cast<ALsizei>(count * 2), clip_->rate);
        alSourceQueueBuffers(source_, 1, &buffer);
    }

    // Declared before the decoder, which refers to the clip: members are destroyed in reverse, so
    // the clip goes last.
    ClipRef clip_;
    Decoder decoder_;
    const bool isLooping_;
    bool isRising_;  // from silence: what begins in its midst would click
    bool isAtEnd_ = false;
    float volume_ = 1;
    // No real offset is negative, so the first call of Fade takes a step.
    float fadedAt_ = -1;
    int fadeStep_ = 0;
    ALuint source_ = 0;
    std::array<ALuint, 4> buffers_{};
};

// While it lives, nothing reaches standard error. The sound libraries write there about every way that they
// try in vain, and have no common switch for it.
class QuietErrors {
  public:
    // Redirects the descriptor of the whole process, so messages from other threads are lost as
    // well while this lives. If the old descriptor can't be kept, nothing is redirected, since it
    // couldn't be restored.
    QuietErrors() {
        const int nowhere = open("/dev/null", O_WRONLY | O_CLOEXEC);
        if (nowhere < 0) return;
        kept_ = fcntl(STDERR_FILENO, F_DUPFD_CLOEXEC, 0);
        if (kept_ >= 0) dup2(nowhere, STDERR_FILENO);
        // Standard error has its own copy by now.
        close(nowhere);
    }
    ~QuietErrors() {
        if (kept_ < 0) return;
        dup2(kept_, STDERR_FILENO);
        close(kept_);
    }
    QuietErrors(const QuietErrors&) = delete;
    QuietErrors& operator=(const QuietErrors&) = delete;

  private:
    // Below 0 when nothing was redirected and nothing has to be restored.
    int kept_ = -1;
};

// The sound device and the thread that feeds it.
class Speaker {
  public:
    static std::unique_ptr<Speaker> Open() {
        // Declared before the speaker, so that after a failed start the speaker is still destroyed
        // in silence.
        std::optional<QuietErrors> quiet;
        if (!std::getenv("ALSOFT_LOGLEVEL")) quiet.emplace();  // unless somebody has asked to hear them
        std::unique_ptr<Speaker> speaker(new Speaker);
        speaker->device_ = alcOpenDevice(nullptr);
        // The destructor copes with a half-made speaker: it checks the thread, the context and the
        // device one by one.
        if (!speaker->device_) return nullptr;
        speaker->context_ = alcCreateContext(speaker->device_, nullptr);
        if (!speaker->context_ || !alcMakeContextCurrent(speaker->context_)) return nullptr;
        // Started last, when the context is current for the whole process. The plain pointer stays
        // valid because the destructor joins the thread before anything else goes.
        speaker->thread_ = std::jthread([self = speaker.get()](std::stop_token stop) { self->Run(stop); });
        return speaker;
    }
    ~Speaker() {
        // Once the thread has ended nobody else touches the voices, so the rest does without the
        // lock.
        if (thread_.joinable()) {
            thread_.request_stop();
            thread_.join();
        }
        for (auto& [owner, voice] : voices_)
            Fade(std::move(voice));
        constexpr int kPatience = 100;  // for a device that doesn't play any more
        // Waits at most 100 * 5 ms, half a second. A paused device plays nothing, so no fade would
        // move on and the wait is skipped.
        for (int i = 0; i < kPatience && !fading_.empty() && !isPaused_; i++) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            GoOnFading();
        }
        // The voices delete their OpenAL sources and buffers, which needs the context to be
        // current still.
        voices_.clear();
        fading_.clear();
        alcMakeContextCurrent(nullptr);
        if (context_) alcDestroyContext(context_);
        if (device_) alcCloseDevice(device_);
    }

    // Does something with the voice of `owner`, if it has one.
    template <class Action>
    auto With(const void* owner, Action action) -> decltype(action(std::declval<Voice&>())) {
        // Held while the action runs and not recursive, so an action must not call the speaker's
        // locking methods.
        const std::lock_guard lock(lock_);
        const auto found = voices_.find(owner);
        if (found != voices_.end()) return action(*found->second);
        // Without a voice the result is the default of the action's type: false for a bool,
        // nothing for void.
        return decltype(action(std::declval<Voice&>()))();
    }
    void Start(const void* owner, std::unique_ptr<Voice> voice) {
        const std::lock_guard lock(lock_);
        // The new voice already plays while the old one fades, so the two overlap for a moment. An
        // owner without a voice yields null here, which Fade accepts.
        Fade(std::exchange(voices_[owner], std::move(voice)));
    }
    void Stop(const void* owner) {
        const std::lock_guard lock(lock_);
        // Takes the entry out without deleting the voice. From here on the fade no longer depends
        // on the owner, which may be destroyed.
        if (const auto found = voices_.extract(owner)) Fade(std::move(found.mapped()));
    }
    void SetPaused(bool paused) {
        const std::lock_guard lock(lock_);
        if (std::exchange(isPaused_, paused) == paused) return;
        // Pausing the device is an OpenAL extension; where it is missing, the queued buffers play
        // out and Run adds no more until the pause ends.
        if (const auto change = reinterpret_cast<LPALCDEVICEPAUSESOFT>(
                alcGetProcAddress(device_, paused ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT")))
            change(device_);
        // While paused the thread waits without a time limit, so it has to be woken.
        wake_.notify_all();
    }

  private:
    Speaker() = default;

    // What breaks off in its midst would click.
    void Fade(std::unique_ptr<Voice> voice) {
        if (!voice || voice->IsOver()) return;
        voice->Fade();
        fading_.push_back(std::move(voice));
    }
    void GoOnFading() {
        std::erase_if(fading_, [](const std::unique_ptr<Voice>& voice) { return !voice->Fade(); });
    }

    // Holds the lock except while it waits, so the voices change only between two rounds.
    void Run(const std::stop_token& stop) {
        std::unique_lock lock(lock_);
        while (!stop.stop_requested()) {
            if (isPaused_) {
                // Also returns when a stop is requested; the loop's condition then ends the
                // thread.
                wake_.wait(lock, stop, [this] { return !isPaused_; });
                continue;
            }
            for (const auto& [owner, voice] : voices_)
                voice->Refill();
            GoOnFading();
            // Steps of a fade have to follow closely, while refilling alone has time: the buffers
            // usually last far longer than 20 ms.
            const std::chrono::milliseconds pause(fading_.empty() ? 20 : 5);
            // The condition never holds, so the wait ends by time or by a stop request and not by
            // a chance wake-up.
            wake_.wait_for(lock, stop, pause, [] { return false; });
        }
    }

    ALCdevice* device_ = nullptr;
    ALCcontext* context_ = nullptr;
    std::mutex lock_;
    std::condition_variable_any wake_;
    // The addresses serve as keys and are not followed.
    std::map<const void*, std::unique_ptr<Voice>> voices_;  // by their sources
    std::vector<std::unique_ptr<Voice>> fading_;
    bool isPaused_ = false;
    std::jthread thread_;
};

// Null when the program is silent, which the sources check before they use it.
std::unique_ptr<Speaker> speaker;

// What the positions of sounds go by: it stands still while they do.
class SoundTime {
  public:
    // During a pause the time stays at its start. If a pause lasts from tick 1000 to 1600, this
    // gives 1000 throughout and 1100 at tick 1700.
    std::int64_t Ticks() const { return pauseStart_.value_or(clock::Ticks()) - pauses_; }
    void SetPaused(bool paused) {
        if (pauseStart_.has_value() == paused) return;
        if (paused)
            pauseStart_ = clock::Ticks();
        else
            pauses_ += clock::Ticks() - *std::exchange(pauseStart_, std::nullopt);
    }

  private:
    std::optional<std::int64_t> pauseStart_;
    std::int64_t pauses_ = 0;
};

SoundTime soundTime;

// Opens the file just to learn its format and length; each voice opens it again for itself. A
// length that can't be found comes back negative, and Load refuses it.
bool ReadOgg(Clip& clip) {
    Decoder decoder(clip);
    if (!decoder.IsOpen()) return false;
    const vorbis_info* info = ov_info(&decoder.File(), -1);
    clip.channels = info->channels;
    clip.rate = static_cast<int>(info->rate);
    clip.frames = ov_pcm_total(&decoder.File(), -1);
    return true;
}

bool ReadWav(Clip& clip, const std::string& path) {
    SDL_AudioSpec spec;
    std::uint8_t* data = nullptr;
    std::uint32_t size = 0;
    if (!SDL_LoadWAV(path.c_str(), &spec, &data, &size)) return false;
    // More than two channels are mixed down to two, since Queue knows only mono and stereo
    // formats.
    clip.channels = std::min<int>(spec.channels, 2);
    clip.rate = spec.freq;
    SDL_AudioCVT convert;
    bool isGood = SDL_BuildAudioCVT(&convert, spec.format, spec.channels, spec.freq, AUDIO_S16SYS,
                                    static_cast<std::uint8_t>(clip.channels), spec.freq) >= 0;
    if (isGood) {
        // SDL converts in place, and the data may grow by len_mult on the way.
        std::vector<std::uint8_t> buffer(static_cast<std::size_t>(size) *
                                         static_cast<std::size_t>(convert.len_mult));
        std::copy_n(data, size, buffer.begin());
        convert.buf = buffer.data();
        convert.len = static_cast<int>(size);
        // Set beforehand because the conversion is skipped when none is needed; otherwise SDL puts
        // the new length here.
        convert.len_cvt = convert.len;
        isGood = !convert.needed || SDL_ConvertAudio(&convert) == 0;
        // Bytes to samples to frames: 2000 bytes in stereo are 1000 samples or 500 frames. An
        // incomplete frame at the end is dropped.
        clip.frames = convert.len_cvt / 2 / clip.channels;
        clip.samples.resize(static_cast<std::size_t>(clip.frames * clip.channels));
        std::memcpy(clip.samples.data(), buffer.data(), clip.samples.size() * 2);
    }
    SDL_FreeWAV(data);
    return isGood;
}

}  // namespace

// May be called again: the old speaker fades out and closes first.
void Open(bool silent) {
    Close();
    if (silent) return;
    speaker = Speaker::Open();
    // A machine without a sound card is silent anyway.
    if (!speaker && files::IsFolder("/dev/snd"))
        log::Line("No sound device could be opened: the game goes on without sound");
}

void Close() {
    speaker.reset();
}

void SetPaused(bool paused) {
    // Clock and device are paused together, or positions would run ahead of what is heard.
    soundTime.SetPaused(paused);
    if (speaker) speaker->SetPaused(paused);
}

// An Ogg file goes before a WAV of the same name. A missing sound gives null without a word, an
// unreadable one gives null and a line in the log.
ClipRef Load(std::string_view name) {
    auto clip = std::make_shared<Clip>();
    bool isGood = false;
    if (auto ogg = assets::Path(std::string(name) + ".ogg")) {
        clip->ogg = std::move(*ogg);
        isGood = ReadOgg(*clip);
    } else if (const auto wav = assets::Path(std::string(name) + ".wav")) {
        isGood = ReadWav(*clip, *wav);
    } else {
        return nullptr;
    }
    // Later code counts on this: Length divides by the rate, and a looping position is taken
    // modulo the length, which must not be 0.
    if (isGood && clip->frames > 0 && clip->rate > 0 && (clip->channels == 1 || clip->channels == 2))
        return clip;
    log::Line("The sound " + std::string(name) + " can't be read");
    return nullptr;
}

float Seconds(const ClipRef& clip) {
    return clip ? static_cast<float>(clip->Length()) : 0;
}

// The position goes by the clock, so that a silent run behaves as one with sound.
struct Source::State {
    ClipRef clip;
    float volume = 1, pitch = 1;
    bool isLooping = false;
    bool isPlaying = false;
    double position = 0;     // seconds, at the time
    std::int64_t since = 0;  // of this tick

    // Brings the position up to now, and ends what is over.
    void Update() {
        const std::int64_t now = soundTime.Ticks();
        // The tick moves on even when nothing plays, so that time spent stopped isn't counted
        // after Play.
        const double passed = static_cast<double>(now - std::exchange(since, now)) / clock::kTicksPerSecond;
        if (!isPlaying) return;
        // At pitch 2, half a second on the clock moves the position by a whole second.
        position += passed * pitch;
        const double length = clip->Length();
        if (position < length) return;
        if (isLooping) {
            // With a length of 2 seconds, a position of 5.5 becomes 1.5.
            position = std::fmod(position, length);
        } else if (!IsHeard() || position > length + 1) {  // the device is a little behind
            isPlaying = false;
            position = 0;
            Silence();
        }
    }

    bool IsHeard() const {
        return speaker && speaker->With(this, [](const Voice& voice) { return !voice.IsOver(); });
    }

    void Sound() {
        if (!speaker) return;
        // Built before Start takes the lock, so that reading and decoding the first buffers
        // doesn't hold up the thread.
        auto voice =
            std::make_unique<Voice>(clip, static_cast<std::int64_t>(position * clip->rate), isLooping);
        voice->SetVolume(volume);
        voice->SetPitch(pitch);
        speaker->Start(this, std::move(voice));
    }
    void Silence() const {
        if (speaker) speaker->Stop(this);
    }
};

// The state lives on the heap so that its address, the key of its voice, stays the same when the
// source is moved.
Source::Source() : state_(std::make_unique<State>()) {}
Source::~Source() {
    // A source that was moved from has no state any more.
    if (state_) state_->Silence();
}
Source::Source(Source&&) noexcept = default;
Source& Source::operator=(Source&& other) noexcept {
    // The other source takes over the old state and its voice, which stops when that source is
    // destroyed.
    std::swap(state_, other.state_);
    return *this;
}

void Source::SetClip(ClipRef clip) {
    // The old clip must stop first: while a source plays, its clip is taken to be there.
    Stop();
    state_->clip = std::move(clip);
}

const ClipRef& Source::GetClip() const {
    return state_->clip;
}

void Source::SetVolume(float volume) {
    state_->volume = std::clamp(volume, 0.0f, 1.0f);
    if (speaker) speaker->With(state_.get(), [&](Voice& voice) { voice.SetVolume(state_->volume); });
}

void Source::SetLoop(bool loop) {
    state_->Update();
    // A voice can't change its looping, so one that plays is replaced by a new one at the current
    // position.
    if (std::exchange(state_->isLooping, loop) != loop && state_->isPlaying) state_->Sound();
}

void Source::SetPitch(float pitch) {
    // Counts the time up to now at the old pitch before the new one applies.
    state_->Update();
    state_->pitch = std::clamp(pitch, 0.01f, 100.0f);
    if (speaker) speaker->With(state_.get(), [&](Voice& voice) { voice.SetPitch(state_->pitch); });
}

float Source::Position() const {
    state_->Update();
    // The position may run a little past the end while the device finishes.
    return std::min(static_cast<float>(state_->position), Seconds(state_->clip));
}

void Source::SetPosition(float seconds) {
    state_->Update();
    if (!state_->clip) return;
    state_->position = std::clamp<double>(seconds, 0, state_->clip->Length());
    // A source that plays gets a new voice at the new place while the old one fades; a stopped one
    // keeps the position for the next Play.
    if (state_->isPlaying) state_->Sound();
}

void Source::Play() {
    // Ends a clip that has run out in the meantime, so that it can start again, and sets the tick
    // from which the position counts.
    state_->Update();
    if (!state_->clip || state_->isPlaying) return;
    state_->isPlaying = true;
    state_->Sound();
}

void Source::Stop() {
    state_->isPlaying = false;
    state_->position = 0;
    state_->Silence();
}

bool Source::IsPlaying() const {
    // Nothing ends a source in the background: its end is noticed when a call like this one brings
    // it up to date.
    state_->Update();
    return state_->isPlaying;
}

}  // namespace host::sound
