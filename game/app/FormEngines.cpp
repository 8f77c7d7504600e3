/*
 * Answers the framework's questions with the game's own state: whether events may run, how a
 * character is drawn and what describes the player's saves.
 */
#include "game/app/FormEngines.h"

#include "base/graphics/Graphics.h"
#include "framework/core/FormManager.h"
#include "game/app/DataPack.h"
#include "game/app/TarvexService.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/state/S.h"

namespace game {

bool GameFormEngine::IsEventExecutable() const {
    // The test for a null Form must stay first, as the next ones use it.
    return Form && Form->IsActive() && Form->state_.Value == MainScreen::STATE_MAIN.Value &&
           !PlayerData::GetInstance().flg_game.Has(PlayerData::GAME_TUTORIAL);
}

void TalkFormEngine::DrawChara(Graphics& g, float x, float y, const TfDataPack& chara) {
    // The cast is unchecked, so the framework must hand over packs made as the game's DataPack.
    static_cast<const DataPack&>(chara).Draw(g, x, y, TfDataPack::Directions::Front,
                                             Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM);
}

Text SpFormEngine::GetName() {
    // A registered friend's name wins; otherwise stores A and B give "A/B".
    if (MyFriend::GetInstance().CheckRegistFriend()) return MyFriend::GetInstance().GetFriendName();
    return Concat(S::System::strSave1Name(), u"/", S::System::strSave2Name());
}

Text SpFormEngine::GetInfomation() {
    return Concat(u"save1=", S::System::Save1Date(), u" save2=", S::System::Save2Date(), u" cleared=",
                  S::System::ClearCount());
}

void SpFormEngine::OnReceived() {
    FormManager::GetInstance().RemoveAllForms();
}

}  // namespace game
