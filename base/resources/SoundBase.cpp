/*
 * Plays sounds on ports that SoundPlayer hands out; a sound has a track only while it holds one.
 * Start takes a port and sets up its track from the stored loop and pitch, and Stop gives the port
 * back. The setters reach the track if there is one.
 */
#include "base/resources/SoundBase.h"

#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/port/UiThread.h"
#include "base/resources/SoundPlayer.h"

namespace tarvex {

using host::sound::Source;

SoundBase::SoundBase(host::sound::ClipRef data, int type, int loop)
    : data_(std::move(data)), type_(type), loop_(loop) {}

void SoundBase::SetLoop(int loop) {
    loop_ = loop;
    if (Source* track = SoundPlayer::GetInstance().GetTrack(this))
        track->SetLoop(loop == SoundPlayer::LOOP_INFINITY);
}

void SoundBase::SetPitch(float pitch) {
    // Kept for Start as well, which gives it to each new track.
    pitch_ = pitch;
    RunOnUiThread([this] {
        if (Source* track = SoundPlayer::GetInstance().GetTrack(this)) track->SetPitch(pitch_);
    });
}

void SoundBase::Dispose() {
    RunOnUiThread([this] { data_ = nullptr; });
    type_ = 0;
}

Ref<SoundOGG> SoundOGG::Load(const Text& file) {
    // Drops the extension: bgm/a.ogg loads bgm/a, and a name without a dot stays whole.
    const int dot = file.LastIndexOf(u'.');
    const std::string name = (dot < 0 ? file : file.Substring(0, dot)).ToUtf8();
    Ref<SoundOGG> sound;
    // Fills a local, so it counts on RunOnUiThread coming back only when the work is done.
    RunOnUiThread([&] {
        sound = Make<SoundOGG>(host::sound::Load(name), SoundPlayer::TYPE_SE, SoundPlayer::LOOP_NONE);
    });
    return sound;
}

Ref<SoundOGG> SoundOGG::Load(ByteView) {
    throw port::NotSupportedException(u"load:バイナリからのロードは対応していません。");
}

Ref<SoundOGG> SoundOGG::Load(InputStream&) {
    throw port::NotSupportedException(u"load:ストリームからのロードは対応していません。");
}

SoundOGG::~SoundOGG() {
    if (data_) SoundOGG::Dispose();
}

void SoundOGG::Dispose() {
    // Gives the port back before the data goes.
    Stop();
    SoundBase::Dispose();
}

int SoundOGG::GetState() const {
    if (!data_) return NO_DATA;
    int state = PAUSED;
    RunOnUiThread([&] {
        const Source* track = SoundPlayer::GetInstance().GetTrack(this);
        if (track && track->IsPlaying()) state = PLAYING;
    });
    return state;
}

void SoundOGG::Play(int volume, bool mute) {
    if (!data_) return;
    RunOnUiThread([&] {
        try {
            Start(volume, mute);
        } catch (const std::exception& error) {
            if (Config::PRINT) Log::Info(u"SoundOGG.play", error);
            // Start can fail after it has taken a port; this gives it back.
            Stop();
        }
    });
}

void SoundOGG::Start(int volume, bool mute) {
    SoundPlayer& player = SoundPlayer::GetInstance();
    // A sound still playing starts over on its port instead of asking for another.
    if (Source* track = player.GetTrack(this); track && track->IsPlaying()) {
        SetVolume(volume, mute);
        track->SetPosition(0);
        return;
    }
    Stop();
    const bool isEffect = type_ == SoundPlayer::TYPE_SE;
    // A muted effect isn't started at all; other sounds run at volume 0, so SetVolume can bring
    // them in later.
    if (isEffect && mute) return;
    priority_ = loop_ != SoundPlayer::LOOP_NONE ? MAX_PRIORITY : isEffect ? MIN_PRIORITY : NORM_PRIORITY;
    const int port = player.GetPort(priority_);
    if (port == -1) return;
    // Has to come before SetVolume, which does nothing without a track.
    player.SetPort(port, this);
    SetVolume(volume, mute);
    if (loop_ != SoundPlayer::LOOP_NONE) player.AddPlayingList(this);
    Source& track = *player.GetTrack(this);
    track.SetLoop(loop_ != SoundPlayer::LOOP_NONE);
    track.SetPitch(pitch_);
    track.Play();
}

void SoundOGG::SetVolume(int volume, bool mute) {
    RunOnUiThread([&] {
        Source* track = SoundPlayer::GetInstance().GetTrack(this);
        if (!track) return;
        // In the editor a tenth, in whole numbers: 55 becomes 5.
        const int level = Config::ENGINE_EDITOR ? volume * 10 / 100 : volume;
        track->SetVolume(mute ? 0 : static_cast<float>(level) / SoundPlayer::MAX_VOLUME);
    });
}

void SoundOGG::Stop() {
    RunOnUiThread([this] {
        SoundPlayer& player = SoundPlayer::GetInstance();
        // The track is found through the port, so it is stopped before the port goes.
        if (Source* track = player.GetTrack(this)) track->Stop();
        player.RemovePort(this);
        player.RemovePlayingList(this);
    });
}

}  // namespace tarvex
