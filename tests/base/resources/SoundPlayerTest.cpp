/*
 * Plays sounds through the shared SoundPlayer on a virtual clock and checks which of them sound,
 * how loud, and for how long. The fixture packs one tune, opens the package and starts the player
 * before each test, then disposes of it afterwards. Real sounds show looping, the sharing of ports
 * and the timing of jingles. Volume stands in for a sound where only the level that reaches it
 * matters. Time moves only through Pass, which also lets the player update its jingle.
 */
#include "base/resources/SoundPlayer.h"
#include "host/Clock.h"
#include "tests/base/resources/Fixture.h"
#include "tests/support/SoundFiles.h"

namespace tarvex {
namespace {

using Player = SoundPlayer;

class SoundPlayerTest : public ResourcesTest {
  protected:
    SoundPlayerTest() {
        // The clock is made virtual before the player starts, so no real time gets into the tests.
        host::clock::UseVirtual(1000000);
        Package("tune.ogg", support::MakeOgg(support::kSoundRate));
        OpenPackaged();
        Player::Init();
    }
    ~SoundPlayerTest() override { Player::Dispose(); }

    static Player& Sounds() { return Player::GetInstance(); }
    static Ref<SoundBase> Load(int type, int loop) {
        const Ref<SoundBase> sound = SoundOGG::Load(u"tune.ogg");
        sound->SetSoundType(type);
        sound->SetLoop(loop);
        return sound;
    }
    static Ref<SoundBase> Play(int type, int loop) {
        Ref<SoundBase> sound = Load(type, loop);
        Sounds().Play(sound);
        return sound;
    }
    static bool IsPlaying(const Ref<SoundBase>& sound) { return sound->GetState() == SoundBase::PLAYING; }
    // A jingle changes state only in UpdateJingle, so the clock has to move first and the update
    // follow.
    static void Pass(int ms) {
        host::clock::Advance(host::clock::kTicksPerSecond / 1000 * ms);
        Sounds().UpdateJingle();
    }

    // As a member it is set before the constructor's body starts the player, and put back only
    // after the destructor's body has disposed of it.
    const Temporarily<bool> loud_{Config::ENGINE_EDITOR, false};
};

TEST_F(SoundPlayerTest, MusicLoopsAndEffectsEnd) {
    const Ref<SoundBase> music = Play(Player::TYPE_BGM, Player::LOOP_INFINITY);
    const Ref<SoundBase> effect = Play(Player::TYPE_SE, Player::LOOP_NONE);
    EXPECT_TRUE(IsPlaying(music) && IsPlaying(effect));
    // The tune lasts 1000 ms. The effect starts again at 600, is halfway through at 1200 and over
    // by 1800, while the music has gone round.
    Pass(600);
    Sounds().Play(effect);  // from its start, on the same port
    EXPECT_FLOAT_EQ(Sounds().GetTrack(effect.Get())->Position(), 0);
    Pass(600);
    EXPECT_TRUE(IsPlaying(effect));
    Pass(600);
    EXPECT_TRUE(IsPlaying(music));
    EXPECT_EQ(effect->GetState(), SoundBase::PAUSED);
    music->SetLoop(Player::LOOP_NONE);
    Sounds().StopAll();
    EXPECT_FALSE(IsPlaying(music));
    EXPECT_TRUE(Sounds().GetPlayingList().empty());

    // Loading a file that isn't there still gives an object; playing it does nothing and its state
    // tells why.
    const Ref<SoundBase> missing = SoundOGG::Load(u"missing.ogg");
    Sounds().Play(missing);
    EXPECT_EQ(missing->GetState(), SoundBase::NO_DATA);
    music->Dispose();
    EXPECT_EQ(music->GetState(), SoundBase::NO_DATA);
}

TEST_F(SoundPlayerTest, TheLeastImportantSoundGivesWay) {
    std::vector<Ref<SoundBase>> sounds{Play(Player::TYPE_BGM, Player::LOOP_INFINITY)};
    for (int i = 0; i < 3; i++)
        sounds.push_back(Play(Player::TYPE_SE, Player::LOOP_NONE));
    const auto playing = [&] {
        std::string result;
        for (const auto& sound : sounds)
            result += IsPlaying(sound) ? 'x' : '.';
        return result;
    };
    EXPECT_EQ(playing(), "xxxx");
    sounds.push_back(Play(Player::TYPE_SE, Player::LOOP_NONE));
    // Four sounds fill the ports. A fifth takes that of the oldest effect and not that of the
    // music, which loops.
    EXPECT_EQ(playing(), "x.xxx");
    // Effects that repeat push out the three that play once.
    for (int i = 0; i < 3; i++)
        sounds.push_back(Play(Player::TYPE_SE, 2));
    EXPECT_EQ(playing(), "x....xxx");
    sounds.push_back(Play(Player::TYPE_SE, Player::LOOP_NONE));
    // Now all ports hold sounds that count for more, so the new one isn't started at all.
    EXPECT_EQ(playing(), "x....xxx.");
    sounds.erase(sounds.begin());  // one that goes frees its port
    sounds.push_back(Play(Player::TYPE_SE, Player::LOOP_NONE));
    // The string is one shorter at the front as the music is gone. The effect refused before
    // doesn't start by itself; the newcomer gets the free port.
    EXPECT_EQ(playing(), "....xxx.x");
    Sounds().SetPortMax(6);
    sounds.push_back(Play(Player::TYPE_SE, Player::LOOP_NONE));
    EXPECT_EQ(playing(), "....xxx.xx");
    Sounds().SetPortMax(1);
    EXPECT_EQ(Sounds().GetPortMax(), 1);
}

/// Notes the volume that reaches it.
struct Volume : SoundBase {
    explicit Volume(int type) : SoundBase(nullptr, type, SoundPlayer::LOOP_INFINITY) {}
    // A level of -1 means that no volume has arrived yet, which 0 could not be told from.
    int level = -1, state = PAUSED;

    int GetState() const override { return state; }
    // Enters itself in the playing list, through which later changes of volume find it. Stop has
    // to take it out again.
    void Play(int volume, bool mute) override {
        SetVolume(volume, mute);
        SoundPlayer::GetInstance().AddPlayingList(this);
        state = PLAYING;
    }
    void SetVolume(int volume, bool mute) override { level = mute ? 0 : volume; }
    void Stop() override {
        SoundPlayer::GetInstance().RemovePlayingList(this);
        state = PAUSED;
    }
};

TEST_F(SoundPlayerTest, VolumesReachLoopingSounds) {
    const Ref<Volume> music = Make<Volume>(Player::TYPE_BGM), effect = Make<Volume>(Player::TYPE_SE);
    Sounds().Play(music);
    Sounds().Play(effect);
    EXPECT_EQ(music->level, 127);
    Sounds().SetVolume(Player::TYPE_BGM, 200);
    EXPECT_EQ(music->level, 200);
    // The master level scales the volume without replacing it: 0 silences, 5 is full, and the 200
    // set before comes back.
    Sounds().SetMasterVolume(Player::TYPE_BGM, 0);
    EXPECT_EQ(music->level, 0);
    Sounds().SetMasterVolume(Player::TYPE_BGM, 5);
    EXPECT_EQ(music->level, 200);
    Sounds().SetMute(Player::TYPE_BGM, true);
    EXPECT_EQ(music->level, 0);
    EXPECT_EQ(effect->level, 127);
    Sounds().SetMute(Player::TYPE_SE, true);
    // An effect that plays once isn't even started while its type is muted, unlike the looping
    // one, which keeps playing at 0.
    EXPECT_FALSE(IsPlaying(Play(Player::TYPE_SE, Player::LOOP_NONE)));
    EXPECT_THROW(Sounds().SetVolume(5, 1), port::IndexOutOfRangeException);
    Sounds().StopAll();
    EXPECT_TRUE(Sounds().GetPlayingList().empty());
}

TEST_F(SoundPlayerTest, AJinglePlaysOverTheMusic) {
    const Ref<Volume> music = Make<Volume>(Player::TYPE_BGM);
    Sounds().SetVolume(Player::TYPE_BGM, 180);
    Sounds().Play(music);
    const Ref<SoundBase> jingle = Load(Player::TYPE_SE, Player::LOOP_NONE);
    Sounds().PlayJingle(jingle);
    EXPECT_EQ(music->level, 0);
    Pass(500);
    // A second jingle replaces the first at 500 ms and has its full 1000 ms, so the end comes at
    // 1500.
    Sounds().PlayJingle(Load(Player::TYPE_SE, Player::LOOP_NONE));
    Pass(999);
    EXPECT_EQ(Sounds().GetJingleState(), Player::JingleState::Play);
    Pass(1);
    EXPECT_EQ(Sounds().GetJingleState(), Player::JingleState::End);
    // The music stays silent for another second after the jingle ends and then returns to its 180.
    Pass(999);
    EXPECT_EQ(music->level, 0);
    Pass(1);
    EXPECT_EQ(music->level, 180);

    Sounds().PlayJingle(jingle);
    Sounds().SetVolume(Player::TYPE_BGM, 90);  // what the game sets meanwhile stays
    EXPECT_EQ(music->level, 90);
    // Passing null stops the jingle at once. The volume set meanwhile must not be overwritten by
    // the one from before the jingle.
    Sounds().PlayJingle(nullptr);
    EXPECT_FALSE(IsPlaying(jingle));
    EXPECT_EQ(music->level, 90);
    // Takes the sound out of the playing list before its last reference goes.
    music->Stop();
}

}  // namespace
}  // namespace tarvex
