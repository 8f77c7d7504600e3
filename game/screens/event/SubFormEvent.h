#pragma once

#include "game/screens/base/SubFormEx.h"

#include <optional>

namespace game {

class SubFormEvent : public SubFormEx {
  public:
    /// Each is one still frame of the time line.
    enum TimeLineEventId {
        Joy,
        Sad,
        Money,
        Idea,
        Point,
        Compe_win,
        Compe_lose,  // has no frame
        Olympic,
        Tv,
        Stock,
        Lightning,
        Knowledge,
        Risk_hedge,
        Buckup_power,
        Sales_award,
        AddEvent0,
        AddEvent16 = AddEvent0 + 16,
        MAX_ID
    };

    SubFormEvent();

    Text message_;
};

/// An event message under its scene. What it announces is booked when it closes.
class SubFormEventSub final : public SubFormEvent {
  public:
    /// This one books nothing.
    SubFormEventSub(int id, const Text& args);
    SubFormEventSub(int id, std::int64_t amount, bool isAchivement);

    static TimeLineEventId GetTimelineEventId(int type);

    bool Update() override;
    bool OnTouch(Key::ID keyId) override;
    void OnFinish() override;

  private:
    void PlayFanfare() const;

    int eventMsgId = -1;  // -1: there is no such message
    int eventType_ = -1;
    std::optional<std::int64_t> args_value;
    bool isAchivement_ = false;
};

}  // namespace game
