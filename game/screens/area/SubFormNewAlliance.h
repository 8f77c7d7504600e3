#pragma once

#include "game/screens/base/Notice.h"

namespace game {

class AllianceData;

class SubFormNewAlliance : public SubFormEx {
  public:
    enum TimeLineEventId { STOP };

    SubFormNewAlliance();

    void OnDrawSpeaker(const OnDrawData& data);
    void OnDrawLargeSpeaker(const OnDrawData& data);

    Text allianceName_, message_;
    int speakerId_ = -1;  // of the event customers; -1: a messenger stands in
};

/// A partner offers to negotiate. A tap skips the introduction.
class SubFormNewAllianceSub final : public Notice<SubFormNewAlliance> {
  public:
    explicit SubFormNewAllianceSub(const AllianceData& alliance);

    bool OnTouch(Key::ID keyId) override;
};

}  // namespace game
