/*
 * Decides whether the player has done something since a game was loaded or saved, or has merely
 * looked at it. Begin sets the starting point, Compare reduces the packed game to a digest and
 * sets it against the previous one, and NoteDeed and NoteReturn report deeds directly. Once
 * isPlayed_ is true it stays so until the next Begin.
 */
#include "game/turn/Visit.h"

#include "game/player/PlayerData.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"

#include <functional>
#include <numeric>
#include <string_view>

namespace game {
namespace {

class Digest {
  public:
    void Add(ByteView bytes) {
        // std::hash may give other values in another run of the program, so a digest is fit for
        // comparison within one run and not for saving.
        Add(std::hash<std::string_view>()({reinterpret_cast<const char*>(bytes.data()), bytes.size()}));
    }
    // The order of the values counts. Multiplying by an odd number loses nothing, so a change in a
    // single number changes the sum.
    void Add(std::size_t value) noexcept { sum_ = (sum_ ^ value) * 0x9E3779B97F4A7C15; }
    std::size_t Get() const noexcept { return sum_; }

  private:
    std::size_t sum_ = 0;
};

std::int64_t Sum(const auto& gains) {
    // The 64-bit start value makes the addition 64-bit, also for the lists of int.
    return std::accumulate(gains.begin(), gains.end(), std::int64_t{0});
}

/// What the player has, with the gains that are still to be booked: that goes on under a screen.
void AddPlayer(Digest& digest) {
    PlayerData& player = PlayerData::GetInstance();
    const std::pair<int, std::int64_t> gains[] = {{SaveData::SAVEL_MONEY, Sum(player.offset_money_l_)},
                                                  {SaveData::SAVEL_IDEA, Sum(player.offset_idea_l_)},
                                                  {SaveData::SAVEL_KPOINT, Sum(player.offset_kPoint_l_)}};
    std::vector<std::int64_t> values;
    for (const XLong& value : S::lngs())
        values.push_back(value.Value());
    // Makes booking a gain invisible: 100 in money with 20 pending gives the same digest as 120
    // with none. The indices fit because the long values stand first in `values`.
    for (const auto& [index, gain] : gains)
        values[index] += gain;
    for (const XInt& value : S::ints())
        values.push_back(value.Value());
    for (const std::int64_t value : values)
        digest.Add(static_cast<std::size_t>(value));
    for (const XString& text : S::strs())
        digest.Add(StringEx::GetBytes(text.Value()));

    // The pending gains are counted above. If the lists or their animation frames reached
    // Serialize, the digest would change while gains are booked, without any deed of the player.
    const Temporarily money(player.offset_money_l_, std::vector<std::int64_t>());
    const Temporarily moneyFrame(player.offset_money_anim_frame_, 0);
    const Temporarily idea(player.offset_idea_l_, std::vector<int>());
    const Temporarily ideaFrame(player.offset_idea_anim_frame_, 0);
    const Temporarily point(player.offset_kPoint_l_, std::vector<int>());
    const Temporarily pointFrame(player.offset_kPoint_anim_frame_, 0);
    OutputStream rest;
    player.Serialize(rest);
    digest.Add(rest.View());
}

}  // namespace

void Visit::Begin(bool hasNewerSave) {
    // Without a newer save there is nothing to protect, so the game counts as played from the
    // start.
    isPlayed_ = !hasNewerSave;
    start_ = CElapsedTime::GetTotalFrame();
    last_ = {start_, std::nullopt};
}

void Visit::NoteReturn() {
    // Nobody has packed it before that one opened.
    if (last_.time != CElapsedTime::GetTotalFrame()) isPlayed_ = true;
}

void Visit::Compare(const std::vector<std::optional<Bytes>>& blocks) {
    if (isPlayed_) return;
    Digest digest;
    for (int block = 0; block < std::ssize(blocks); block++) {
        // The menu measures anew how far the achievements are.
        const bool isChangedByLooking =
            block == SaveData::SAVEB_PLAYERDATA || block == SaveData::SAVEB_ACHIEVEMENTDATA;
        // The player's block is left out here and comes in through AddPlayer, which evens out the
        // pending gains.
        if (!isChangedByLooking && blocks[block]) digest.Add(*blocks[block]);
    }
    AddPlayer(digest);
    const int now = CElapsedTime::GetTotalFrame();
    // A difference counts just between two packings at the same game time. Digests A and B both
    // taken at frame 500 mean a deed; if B is taken at frame 560, the game itself may have caused
    // it, and B becomes the new base.
    isPlayed_ = now == last_.time && last_.content && digest.Get() != last_.content;
    last_ = {now, digest.Get()};
}

bool Visit::IsOnlyLook() const {
    return !isPlayed_ && CElapsedTime::GetTotalFrame() - start_ < CElapsedTime::HOUR_FRAME;
}

}  // namespace game
