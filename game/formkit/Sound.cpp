/*
 * Plays and stops the sounds of the shared package by their index. AllSounds and Find turn a
 * missing package, a bad number or an empty slot into an empty list or null, which the other
 * functions pass over. PlayBgm marks its sound as music, and by this mark a later call finds what
 * it has to stop.
 */
#include "game/formkit/Sound.h"

#include "base/resources/ResourceManager.h"
#include "base/resources/SoundPlayer.h"
#include "game/formkit/Kit.h"
#include "game/resid/Resource.h"

namespace MyFormEditor::Sound {
namespace {

using tarvex::SoundBase;
using tarvex::SoundPlayer;

std::span<const Ref<SoundBase>> AllSounds() {
    if (!game::Resource::sound) return {};
    return game::Resource::sound->sound;
}

Ref<SoundBase> Find(int id) {
    return id >= 0 && id < std::ssize(AllSounds()) ? AllSounds()[id] : nullptr;
}

}  // namespace

void PlayBgm(int bgm, bool isLoop) {
    const Ref<SoundBase> music = Find(bgm);
    // Music that is already playing isn't started again, and a different isLoop has no effect on
    // it.
    if (!music || music->GetState() == SoundBase::PLAYING) return;
    for (const Ref<SoundBase>& other : AllSounds()) {
        if (other && other->GetSoundType() == SoundPlayer::TYPE_BGM &&
            other->GetState() == SoundBase::PLAYING)
            other->Stop();
    }
    music->SetLoop(isLoop ? SoundPlayer::LOOP_INFINITY : SoundPlayer::LOOP_NONE);
    music->SetSoundType(SoundPlayer::TYPE_BGM);
    SoundPlayer::GetInstance().Play(music);
}

void StopBgm() {
    SoundPlayer::GetInstance().StopAll();
    // After StopAll, this stops whatever in the package still reports that it is playing.
    for (const Ref<SoundBase>& sound : AllSounds()) {
        if (sound && sound->GetState() == SoundBase::PLAYING) sound->Stop();
    }
}

void Stop(int soundId) {
    if (const Ref<SoundBase> sound = Find(soundId)) sound->Stop();
}

void PlaySe(int se) {
    const Ref<SoundBase> sound = Find(se);
    if (!sound) return;
    sound->SetSoundType(SoundPlayer::TYPE_SE);
    SoundPlayer::GetInstance().Play(sound);
}

void PlayJingle(int jingle) {
    if (const Ref<SoundBase> sound = Find(jingle)) SoundPlayer::GetInstance().PlayJingle(sound);
}

}  // namespace MyFormEditor::Sound
