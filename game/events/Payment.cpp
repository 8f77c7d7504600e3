/*
 * Turns a script line into a message with a sum, and later books that sum by the message's kind.
 * For money the sign moves into the message, so a loss carries a positive amount that Settle
 * subtracts.
 */
#include "game/events/Payment.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"

namespace game {

Payment Payment::Of(const std::vector<int>& line) {
    const std::int64_t amount = port::At(line, 1);
    switch (ScriptEvent::GetScriptType(line)) {
        case ScriptType::Idea:
            return {EventMsgData::GET_IDEA, amount};
        case ScriptType::KPoint:
            return {EventMsgData::GET_POINT, amount};
        case ScriptType::Knowledge:
            return {EventMsgData::GET_KNOWLEDGE, amount};
        // A line of -500 becomes MINUS_MONEY with 500, and 0 counts as a gain. Other script types
        // land here as well, so the caller must pass a line that pays.
        default:
            return amount < 0 ? Payment{EventMsgData::MINUS_MONEY, -amount}
                              : Payment{EventMsgData::PLUS_MONEY, amount};
    }
}

void Payment::Settle(bool isAchievement) const {
    const EventMsgData* record = Data::eventMsgData.Find(message);
    const auto excite = [&](int source) {
        if (!isAchievement) PlayerData::GetInstance().AddFeverPoint(source, 0);
    };
    switch (record ? record->type_ : -1) {
        case EventMsgData::TYPE_SAD:
            // Other sad messages share this kind, and they must leave the balance alone.
            if (message == EventMsgData::MINUS_MONEY) AppData::SubMoney(amount);
            break;
        case EventMsgData::TYPE_MONEY:
            AppData::AddMoney(amount, true);
            break;
        case EventMsgData::TYPE_IDEA:
            AppData::AddIdea(amount, true);
            return excite(PlayerData::FEVERID_IDEAGET);
        case EventMsgData::TYPE_KPOINT:
            AppData::AddKPoint(amount, true);
            return excite(PlayerData::FEVERID_KPOINTGET);
        case EventMsgData::TYPE_KNOWLEDGE:
            AppData::AddKnowledge(amount);
            return excite(PlayerData::FEVERID_KNOWLEDGE);
    }
}

}  // namespace game
