#pragma once

/// Sounds by their numbers in the sound package. Without the package, or the sound, nothing is heard.
namespace MyFormEditor::Sound {

/// In place of the music that plays, unless it is this one.
void PlayBgm(int bgm, bool isLoop);
/// Every sound, not only the music.
void StopBgm();
void Stop(int soundId);
void PlaySe(int se);
void PlayJingle(int jingle);

}  // namespace MyFormEditor::Sound
