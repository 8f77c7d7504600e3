// Music, sound effects, and jingles over the silenced music.

#include "base/resources/SoundPlayer.h"
#include "game/data/AreaData.h"
#include "game/data/SoundDefine.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/resid/Resource.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"

namespace game {
namespace {

// Picks and starts the music and plays effects and jingles through the SoundPlayer. One music
// track is meant to run at a time: PlayBgm stops whatever plays as TYPE_BGM before it starts
// another. A jingle is an effect that jingle_ remembers, and setting or clearing it turns
// bgmState_ to a fade out or a fade in. UpdateBGMVolumn has to be called again and again, since it
// moves the fade by one step a call and also notices that a jingle has ended.
constexpr int kTrackExcited = 1, kTrackMain = 4, kTrackWinter = 5, kTrackCalm = 6, kTrackBoom = 35;

int SoundCount() {
    return Resource::sound ? static_cast<int>(Resource::sound->sound.size()) : 0;
}

/// Null for a number without one.
Ref<SoundBase> SoundOf(int id) {
    return id >= 0 && id < SoundCount() ? Resource::sound->sound[id] : nullptr;
}

bool IsPlayingMusic(int id) {
    // IsPlaying is false for a number without a sound, so it has to be asked before SoundOf(id) is
    // dereferenced.
    return AppData::IsPlaying(id) && SoundOf(id)->GetSoundType() == SoundPlayer::TYPE_BGM;
}

int OwnPercent(int id) {
    const auto& table = SoundDefine::SEVolumeTable;
    const auto entry = std::ranges::find(table, id, &SoundDefine::SEVolume::sound);
    return entry == table.end() ? 100 : entry->percent;
}

}  // namespace

// --- Music -------------------------------------------------------------------------------------------------

int AppData::ChooseMainBGM() {
    const PlayerData& player = PlayerData::GetInstance();
    const int grade = player.GetBusinessGrade(), effect = player.CurrentArea().script_effect_type_;
    // The order of these tests decides between causes that hold together: a low grade in an area
    // with EFFECT_INCREASE gets track 35, not 6, and the season counts only when nothing else
    // applies.
    if (grade == PlayerData::BUSINESS_BUBBLE || player.flg_fever) return kTrackExcited;
    if (effect == AreaData::EFFECT_INCREASE) return kTrackBoom;
    if (grade == PlayerData::BUSINESS_LOW || effect == AreaData::EFFECT_DECREASE) return kTrackCalm;
    return CElapsedTime::GetSeasonId() == CElapsedTime::SEASON_ID::WINTER ? kTrackWinter : kTrackMain;
}

void AppData::UpdateMainBGM() const {
    if (isUpdateBGM_) PlayBgm(ChooseMainBGM());
}

void AppData::PlayBgm(int id) {
    const Ref<SoundBase> track = SoundOf(id);
    // Returning before StopBgm lets the present music run on when the number has no sound, and
    // keeps a track that already plays from starting anew, so UpdateMainBGM can ask for the same
    // one repeatedly.
    if (!track || IsPlaying(id)) return;
    StopBgm();
    track->SetLoop(SoundPlayer::LOOP_INFINITY);
    // StopBgm and GetPlayingBgm know music by this type alone, so a track started without it would
    // not be found by them.
    track->SetSoundType(SoundPlayer::TYPE_BGM);
    SoundPlayer::GetInstance().Play(track);
}

int AppData::GetPlayingBgm() {
    for (int id = 0; id < SoundCount(); id++) {
        if (IsPlayingMusic(id)) return id;
    }
    return -1;
}

void AppData::StopBgm() {
    for (int id = 0; id < SoundCount(); id++) {
        if (IsPlayingMusic(id)) SoundOf(id)->Stop();
    }
}

bool AppData::IsPlaying(int id) {
    const Ref<SoundBase> sound = SoundOf(id);
    return sound && sound->GetState() == SoundBase::PLAYING;
}

// --- Effects and jingles -----------------------------------------------------------------------------------

void AppData::PlaySe(int id, int percent) {
    const Ref<SoundBase> sound = SoundOf(id);
    if (!sound) return;
    // An effect keeps the volume with which it starts.
    SoundPlayer& player = SoundPlayer::GetInstance();
    const int volume = player.GetVolume(SoundPlayer::TYPE_SE);
    // The volume belongs to the whole type, not to one sound, so it is changed just for the start
    // and put back when the function is left.
    const Finally restore([&] { player.SetVolume(SoundPlayer::TYPE_SE, volume); });
    // A negative percent takes the one from the table, or 100 without an entry. A volume of 60 at
    // 150 percent starts the effect at 90; MAX_VOLUME is the limit.
    player.SetVolume(SoundPlayer::TYPE_SE, std::min(volume * (percent >= 0 ? percent : OwnPercent(id)) / 100,
                                                    SoundPlayer::MAX_VOLUME));
    sound->SetSoundType(SoundPlayer::TYPE_SE);
    player.Play(sound);
}

void AppData::StopSe(int id) {
    StopSe(SoundOf(id));
}

void AppData::StopSe(const Ref<SoundBase>& sound) {
    if (!sound) return;
    // Stopping comes first because StopJingle passes jingle_ itself by reference: once SetJingle
    // has cleared it, sound is null too.
    sound->Stop();
    if (sound == jingle_) SetJingle(nullptr);
}

void AppData::PlayJingle(int id, int percent, bool exclusive) {
    if (id < 0) return;
    // Without exclusive an earlier jingle is not stopped here, but jingle_ then follows the new
    // one and the music waits for that.
    if (exclusive && jingle_) {
        Trace(u"ｼﾞﾝｸﾞﾙの再生を中断しました(", jingle_->GetName(), u")。");
        StopJingle();
    }
    SetJingle(SoundOf(id));
    PlaySe(id, percent);
}

void AppData::StopJingle() {
    StopSe(jingle_);
}

void AppData::SetJingle(const Ref<SoundBase>& jingle) {
    jingle_ = jingle;
    ChangeBgmState(jingle_ ? VOLUMN_STATE::FADE_OUT : VOLUMN_STATE::FADE_IN);
    // ChangeBgmState has just set the frame to 0, so this must come after it. It leaves one step
    // of the fade out, while the fade in runs its full length.
    if (jingle_) volumnFrame_ = VOLUME_FRAME - 1;  // silent with the next frame
}

// --- The music's volume ------------------------------------------------------------------------------------

void AppData::UpdateBGMVolumn() {
    // Clearing the jingle here switches to FADE_IN, which the switch below already acts on in the
    // same call.
    if (jingle_ && (jingle_->GetState() == SoundBase::PAUSED || jingle_->GetState() == SoundBase::NO_DATA))
        SetJingle(nullptr);
    const auto fade = [&](int from, int to) {
        // The state ends one call after the last step, or at once if the volume is already there,
        // as with a fade in at full volume.
        if (volumnFrame_ >= VOLUME_FRAME || currentVolumn_ == to) return ChangeBgmState(VOLUMN_STATE::NONE);
        SetVolumn(Util::RateConvert(++volumnFrame_, 0, VOLUME_FRAME, from, to, true));
    };
    switch (bgmState_) {
        case VOLUMN_STATE::FADE_IN:
            return fade(0, kFullVolumn);
        case VOLUMN_STATE::FADE_OUT:
            return fade(kFullVolumn, 0);
        case VOLUMN_STATE::MUTE:
            return SoundPlayer::GetInstance().SetMute(SoundPlayer::TYPE_BGM, true);
        case VOLUMN_STATE::UNMUTE:
            // A level of 0 keeps the music muted even when it is to be unmuted.
            return SoundPlayer::GetInstance().SetMute(SoundPlayer::TYPE_BGM, S::System::BgmLevel() == 0);
        default:
            volumnFrame_ = 0;
    }
}

void AppData::SetVolumn(int step) {
    currentVolumn_ = step;
    // The step is only the fade's share; the player gets its product with the level from the
    // settings.
    SoundPlayer::GetInstance().SetVolume(SoundPlayer::TYPE_BGM, step * S::System::BgmLevel());
}

void AppData::ChangeBgmState(VOLUMN_STATE state) noexcept {
    bgmState_ = state;
    volumnFrame_ = 0;
}

void AppData::ResetBgmState() {
    ChangeBgmState(VOLUMN_STATE::NONE);
    SetVolumn(kFullVolumn);
}

}  // namespace game
