#include "game/events/Payment.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"

namespace game {

std::optional<Payment> Payment::Of(const std::vector<int>& line) {
    const auto amount = [&] { return port::At(line, 1); };
    using enum ScriptType;
    switch (ScriptEvent::GetScriptType(line)) {
        case Money:
            return amount() >= 0 ? Payment{EventMsgData::PLUS_MONEY, amount()}
                                 : Payment{EventMsgData::MINUS_MONEY, -std::int64_t{amount()}};
        case Idea:
            return Payment{EventMsgData::GET_IDEA, amount()};
        case KPoint:
            return Payment{EventMsgData::GET_POINT, amount()};
        case Knowledge:
            return Payment{EventMsgData::GET_KNOWLEDGE, amount()};
        default:
            return std::nullopt;
    }
}

Text Payment::Describe() const {
    const bool takes = message == EventMsgData::MINUS_MONEY;
    const EventMsgData* record = Data::eventMsgData.Find(message);
    const char16_t* picture = u"money";
    if (record && record->type_ == EventMsgData::TYPE_IDEA) picture = u"idea";
    if (record && record->type_ == EventMsgData::TYPE_KPOINT) picture = u"kPoint";
    if (record && record->type_ == EventMsgData::TYPE_KNOWLEDGE) picture = u"pic_icon_knowledge";
    return Concat(u"<pic=", picture, u">", takes ? u"-" : u"+", AppData::CommaSeparate(amount));
}

void Payment::Settle(bool isAchievement) const {
    const EventMsgData* record = Data::eventMsgData.Find(message);
    const auto excite = [&](int source) {
        if (!isAchievement) PlayerData::GetInstance().AddFeverPoint(source, 0);
    };
    switch (record ? record->type_ : -1) {
        case EventMsgData::TYPE_SAD:
            if (message == EventMsgData::MINUS_MONEY) PlayerData::GetInstance().Invest(amount);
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
