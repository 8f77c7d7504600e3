/*
 * Lets gains waiting in PlayerData's lists come in one by one for each currency. Step counts down
 * the frame of the first gain and books it through the currency's AppData function at 0; Money,
 * Idea and KPoint read the same list and frame to work out what a counter shows meanwhile, and
 * change neither.
 */
#include "game/player/Gains.h"

#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"

#include <numeric>

namespace game {
namespace {

constexpr int kGainFrames = 30;
constexpr std::int64_t kFlowFrames = 15, kNought = 0;

/// `add` is one of AppData's, which tell the amount that is held.
using Add = std::int64_t (*)(std::int64_t, bool);

template <class Amount>
Gains::Counter Read(const std::vector<Amount>& gains, int frame, Add add) {
    // Adding 0 is the way to ask for the amount held.
    const std::int64_t held = add(0, false);
    if (gains.empty()) return {held, held, 0, false};
    const std::int64_t gain = gains.front(), total = std::accumulate(gains.begin(), gains.end(), held,
                                                                     port::SaturatingAdd<std::int64_t>);
    if (frame < 1) return {held, total, gain, true};
    // While the frame falls from 30 to 1 this input falls from 31 to 2. RateConvert maps 15 to the
    // whole gain and 0 to nothing, so the flow belongs to the second half of the time.
    const std::int64_t left =
        Util::RateConvert(std::int64_t{frame} + 1, kFlowFrames, kNought, gain, kNought, true);
    return {port::SaturatingAdd(held, gain - left), total, left, true};
}

template <class Amount>
void CountUp(std::vector<Amount>& gains, int& frame, Add add) {
    if (gains.empty()) return;
    // The first step only sets the frame to 30 and thirty more bring it to 0, so a gain is booked
    // on its 31st step and the next one starts a step later.
    frame = frame < 1 ? kGainFrames : frame - 1;
    if (frame > 0) return;
    // A copy, since erase takes the element away before add gets it.
    const Amount gain = gains.front();
    gains.erase(gains.begin());
    add(gain, false);
}

}  // namespace

Gains::Counter Gains::Money() {
    const PlayerData& p = PlayerData::GetInstance();
    return Read(p.offset_money_l_, p.offset_money_anim_frame_, &AppData::AddMoney);
}

Gains::Counter Gains::Idea() {
    const PlayerData& p = PlayerData::GetInstance();
    return Read(p.offset_idea_l_, p.offset_idea_anim_frame_, &AppData::AddIdea);
}

Gains::Counter Gains::KPoint() {
    const PlayerData& p = PlayerData::GetInstance();
    return Read(p.offset_kPoint_l_, p.offset_kPoint_anim_frame_, &AppData::AddKPoint);
}

void Gains::Step() {
    PlayerData& p = PlayerData::GetInstance();
    CountUp(p.offset_money_l_, p.offset_money_anim_frame_, &AppData::AddMoney);
    CountUp(p.offset_idea_l_, p.offset_idea_anim_frame_, &AppData::AddIdea);
    CountUp(p.offset_kPoint_l_, p.offset_kPoint_anim_frame_, &AppData::AddKPoint);
}

}  // namespace game
