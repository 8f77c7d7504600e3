/*
 * Carries a clerk through hiring, level-ups and recovery. LevelUp spends experience, applies the
 * increases waiting in preLvUpAddParam_ and then has InitPreLevelUpParameter prepare the next
 * ones. The weather held by PlayerData decides through CanAura how long stamina takes to return.
 */
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/state/Sums.h"
#include "game/store/StoreFigures.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"

namespace game {

void ClerkData::Init() {
    if (!port::At(PlayerData::GetInstance().clerk_find, id_)) return;
    SetParamData(false);
    SetFlag2(FLAG2_INIT_LV_PARAMETER | FLAG2_INCONTRACT);
    Trace(u"[Clerk.init()] id ", id_, u" exp ", cl_exp_);
}

void ClerkData::HiredEvent(int mapId) {
    constexpr int kGreetings = TalkData::CLERK_TALK_016 - TalkData::CLERK_TALK_001 + 1;
    // A clerk without a recruiting company, marked by -1, draws a greeting from the run
    // CLERK_TALK_001 to CLERK_TALK_016, whose ids must stay consecutive.
    const int talkId = company_ == -1 ? TalkData::CLERK_TALK_001 + Util::Random(kGreetings)
                                      : Data::recruitCompanyData[company_].talkId_;
    screens::OpenOnTop(
        screens::Talk{.talkId = talkId, .charaType = TalkData::TYPE_CLERK, .charaId = id_, .mapId = mapId});
    screens::OpenOnTop(screens::NewClerk{mapId, id_});
    ScriptEvent::ExecEvent(EventData::CLERK_HIRED);
}

void ClerkData::LevelUp(bool popup, bool aura) {
    if (lv_ >= MAX_LV) return;
    // Asked while lv_ is still the old level; GetLevelUpPoint below is asked with the new one.
    cl_exp_ -= GetRequireExp();
    lv_++;
    routineAddlv_++;
    bonusPoint_ += GetLevelUpPoint();
    PlayerData& player = PlayerData::GetInstance();
    for (int param = 0; param < PARAM_NUM; param++) {
        // Counts raised parameters, not points: an increase of 3 adds 1 here, while bonusParam_
        // gains 3 and bonusPoint_ loses 3.
        if (preLvUpAddParam_[param] > 0) Accumulate(player.clerk_paramUp_num_, 1);
        bonusParam_[param] += preLvUpAddParam_[param];
        bonusPoint_ -= preLvUpAddParam_[param];
    }
    // Must follow the loop, which still reads the old increases.
    InitPreLevelUpParameter(false, aura);
    StoreFigures::UpdateClerkTotalWill();
    SetFlag2(FLAG2_INIT_LV_PARAMETER);
    player.flg_eventAct.Set(PlayerData::EVENT_ACT_INIT_CLERK_LVUP);

    MainScreen* main = popup ? MainScreen::Current() : nullptr;
    // The notice needs the person's map, so a clerk whom HumanManager doesn't find levels up
    // without one. It shows lv_ + 1: a stored 4 reads as 5.
    if (const Ref<Clerk> person = main ? HumanManager::GetInstance().GetClerk(id_) : nullptr)
        main->AddNotice(PopupData::NOTICE_CLERK_LEVEL, person->mapId_, TalkData::TYPE_CLERK, id_, lv_ + 1,
                        u"");
}

bool ClerkData::CanAura() const {
    return PlayerData::GetInstance().nowWeather_ == goodWeather_;
}

int ClerkData::GetStaminaRecoveryTime() const {
    if (CanAura()) return Define::REQUIRED_FRAMES_TO_RECOVERY_WITH_AURA;
    return port::At(Define::REQUIRED_FRAMES_TO_RECOVERY_FOR_EACH_WEATHER,
                    PlayerData::GetInstance().nowWeather_);
}

}  // namespace game
