#include "game/data/ScriptType.h"
#include "tools/check_content/Checker.h"

namespace game::check {
namespace {

using ScriptLine = std::vector<int>;

/// The lines of some opcodes, with a letter for each number after the opcode: n any, c a comparison, e an
/// economy's grade, i a row of the table, g a row that the player finds by it.
struct LineForm {
    std::vector<ScriptType> types;
    std::string_view operands;
    Text table = nullptr;
};

/// Without the terms that never hold and those whose figure nothing counts.
const std::vector<LineForm>& TermForms() {
    using enum ScriptType;
    static const std::vector<LineForm> forms{
        {{Money,
          GameYear,
          GameMonth,
          GameWeek,
          GameHour,
          Idea,
          ConveniRank,
          MonthlySale,
          SoldOutNum,
          Fever,
          SpRackNum,
          Economy,
          Weather,
          TotalCustomer,
          TotalRegular,
          KPoint,
          RivalWin,
          Achievement,
          AchievementBronze,
          AchievementSilver,
          AchievementGold,
          AchievementPlatinum,
          ProductSet,
          RivalAppearNum,
          RegiQueue,
          CompletableAchievement,
          ProductQuality,
          ProductCharm,
          Knowledge,
          ClerkLv,
          Item,
          AllianceNegotiation,
          ClerkParamUp,
          CurrentTopic,
          HighScore,
          SeasonRank,
          RivalAnnualWin,
          RivalAnnualLose,
          AllianceCompletedCount,
          CompetitionWinCount,
          DemandUpCount,
          CompetitionLoseCount,
          Lap},
         "nc"},
        {{ProductPopularity, ProductSubject}, "ncnc"},
        {{RivalBattle}, ""},
        {{GameEveryYears}, "nnn"},
        {{EventExeced}, "i", u"Event"},
        {{ChipModel}, "innc", u"chips"},
        {{SpecificProductSet, SpecificProductQuality, SpecificProductCharm}, "nci", u"Product"},
        {{ProductSubTypeSet}, "nci", u"SubType"},
        {{RegiEquipment, RegiEquipped, SingleMapRegiEquiped}, "inc", u"RegiEquipment"},
        {{CompletedAnnualSales}, "i", u"AnnualSales"},
        {{RewardReceived}, "i", u"RegularReward"},
        {{CustomerVisitStore, CustomerDreamCompleted, CustomerRegularCompleted}, "i", u"Customer"},
        {{CurrentPR}, "i", u"Promote"},
        {{OpenStoreInArea, AreaGoalCompleted, AreaAllCustomerVisitStore, AreaAllCustomerRegularCompleted},
         "i",
         u"Area"},
        {{AllianceNegotiationCompleted}, "i", u"Alliance"},
        {{SpecialReward}, "i", u"SpecialReward"},
    };
    return forms;
}

const std::vector<LineForm>& ActionForms() {
    using enum ScriptType;
    static const std::vector<LineForm> forms{
        {{AllClerkCanCompetAgain, MiniGameEnable, MiniGame2Enable}, ""},
        {{Money, Delay, Idea, Fever, KPoint, Knowledge, ExpandStore, AreaIncreaseAppearRate,
          AreaDecreaseAppearRate, StockDisposalRateDown},
         "n"},
        {{EnterStoreRateOffset}, "nn"},
        {{Economy}, "e"},
        {{Talk}, "i", u"Talk"},
        {{Event}, "i", u"Event"},
        {{EventMsg}, "i", u"EventMsg"},
        {{News}, "i", u"News"},
        {{ChipModel}, "gn", u"chips"},
        {{MoveCamera}, "i", u"chips"},
        {{Menu}, "g", u"Menu"},
        {{SubForm}, "g", u"SubForm"},
        {{Product}, "g", u"Product"},
        {{UnlockArea}, "g", u"Area"},
        {{SpecificAreaIncreaseAppearRate, SpecificAreaDecreaseAppearRate}, "in", u"Area"},
        {{RegiEquipment}, "g", u"RegiEquipment"},
        {{Item}, "ng", u"Item"},
        {{ItemStartSell}, "g", u"Item"},
        {{Tutorial}, "g", u"Tutorial"},
        {{UnlockType}, "g", u"Type"},
        {{RivalAppear}, "i", u"Rival"},
        {{UnlockCustomerGroup}, "g", u"CustomerGroup"},
        {{UnlockCustomer}, "g", u"Customer"},
        {{UnlockClerk}, "g", u"Clerk"},
        {{AllianceFound}, "g", u"Alliance"},
        {{UnlockPR}, "g", u"Promote"},
        {{UnlockLayout}, "g", u"Layout"},
        {{ChangeStoreLayout}, "in", u"Layout"},
    };
    return forms;
}

enum class Role { Terms, Actions, ActionsAtOnce };  // at once: no save could name the rest after a Delay

struct ScriptColumns {
    Text table, names;
    Role role;
};
constexpr ScriptColumns kScriptColumns[] = {
    {u"Event", u"termsScript", Role::Terms},
    {u"Event", u"execsScript", Role::Actions},
    {u"Tutorial", u"startScript endScript", Role::Terms},
    {u"Tutorial", u"execScript", Role::Actions},
    {u"SeasonEvent", u"termsScript", Role::Terms},
    {u"SeasonEvent", u"execsScriptBigSuccess execsScriptSuccess execsScriptFail", Role::Actions},
    {u"AnnualSales", u"termsScript", Role::Terms},
    {u"AnnualSales", u"execScript", Role::Actions},
    {u"RegularReward", u"termsScript", Role::Terms},
    {u"RegularReward", u"execScript", Role::Actions},
    {u"Customer", u"discoverTermsScript", Role::Terms},
    {u"Customer", u"execScript", Role::Actions},
    {u"Customer", u"likeExecScript rewardExecScript", Role::ActionsAtOnce},
    {u"Alliance", u"termsScript", Role::Terms},
    {u"Alliance", u"execScriptSuccess execScriptSuccessRate100 execScriptFail", Role::Actions},
    {u"SpecialReward", u"execScript", Role::Actions},
    {u"Slot", u"execsScriptReward", Role::Actions},
    {u"Ranking", u"execScript", Role::ActionsAtOnce},
};

bool IsLine(const ScriptLine& line, ScriptType type) {
    return line.size() > 1 && line[0] == static_cast<int>(type);
}

void CheckMeaning(Checker& checker, const AnyRow& row, const Text& column, const ScriptLine& line) {
    if (const TalkData* talk = IsLine(line, ScriptType::Talk) ? Data::talkData.Find(line[1]) : nullptr)
        checker.Expect(talk->charaType_ != -1 && talk->charaIndex_ != -1, row, column,
                       Concat(u"a talk with a speaker of its own, not ", line[1]));
    if (const EventMsgData* message =
            IsLine(line, ScriptType::EventMsg) ? Data::eventMsgData.Find(line[1]) : nullptr) {
        const bool pays =
            message->id_ == EventMsgData::MINUS_MONEY ||
            (message->type_ >= EventMsgData::TYPE_MONEY && message->type_ <= EventMsgData::TYPE_KNOWLEDGE);
        checker.Expect(!pays, row, column, Concat(u"a message that needs no amount, not ", line[1]));
    }
}

void CheckLine(Checker& checker, const AnyRow& row, const Text& column, Role role, const ScriptLine& line) {
    if (!checker.Expect(!line.empty(), row, column, u"no empty line in a script")) return;
    const auto type = static_cast<ScriptType>(line[0]);
    const std::vector<LineForm>& forms = role == Role::Terms ? TermForms() : ActionForms();
    const auto form =
        std::ranges::find_if(forms, [&](const LineForm& f) { return std::ranges::count(f.types, type) > 0; });
    if (!checker.Expect(
            form != forms.end(), row, column,
            Concat(role == Role::Terms ? Text(u"a term") : Text(u"an action"), u", not opcode ", line[0])) ||
        !checker.Expect(line.size() > form->operands.size(), row, column,
                        Concat(form->operands.size(), u" numbers after opcode ", line[0])))
        return;
    for (std::size_t i = 0; i < form->operands.size(); i++) {
        const char kind = form->operands[i];
        const int value = line[i + 1];
        if (role != Role::Terms && ArgumentIndex(value) >= 0) continue;
        if (kind == 'c')
            checker.Expect(value >= 0 && value <= COMPARA_NOT_EQUAL, row, column,
                           Concat(u"a comparison of 0 to 5, not ", value));
        if (kind == 'e')
            checker.Expect(value >= 0 && value <= 3, row, column, Concat(u"a grade of 0 to 3, not ", value));
        if (kind == 'i' || kind == 'g') checker.ExpectRow(row, column, form->table, value);
        if (kind == 'g') checker.given[form->table].insert(value);
    }
    if (role == Role::Terms) return;
    checker.actionsUsed.insert(line[0]);
    checker.Expect(role == Role::Actions || type != ScriptType::Delay, row, column,
                   u"no Delay (8): this script can't wait");
    CheckMeaning(checker, row, column, line);
}

/// Whether the script, or an event that it runs, has a line that passes the test.
template <class Test>
bool Reaches(const Script& script, Test test, std::set<int>&& seen = {}) {
    return std::ranges::any_of(script, [&](const ScriptLine& line) {
        const EventData* event = IsLine(line, ScriptType::Event) ? Data::eventData.Find(line[1]) : nullptr;
        return test(line) || (event && seen.insert(event->id_).second &&
                              Reaches(event->execsScript_, test, std::move(seen)));
    });
}

bool Reaches(const Script& script, ScriptType type, int operand) {
    return Reaches(script, [&](const ScriptLine& line) { return IsLine(line, type) && line[1] == operand; });
}

/// Its script changes one of the things that its terms compare.
bool EndsItsTerms(const EventData& event) {
    return std::ranges::any_of(event.termsScript_, [&](const ScriptLine& term) {
        return !term.empty() && Reaches(event.execsScript_, [&](const ScriptLine& line) {
            return !line.empty() && line[0] == term[0];
        });
    });
}

void CheckEvents(Checker& checker) {
    for (const EventData& event : Data::eventData) {
        checker.Expect(!Reaches(event.execsScript_, ScriptType::Event, event.id_), event, u"execsScript",
                       u"no event that runs this one again");
        if (event.Check(EventData::FLAG_ENABLE) && !event.termsScript_.empty())
            checker.Expect(event.onceLimit_ || EndsItsTerms(event), event, u"onceLimit",
                           u"1, or it runs as long as its terms hold");
    }
    for (const SeasonEventData& event : Data::seasonEventData) {
        const auto fixesHour = [](const ScriptLine& line) {
            return IsLine(line, ScriptType::GameHour) && line.back() == COMPARA_EQUAL;
        };
        checker.Expect(
            !event.Check(SeasonEventData::FLAG_ENABLE) || std::ranges::any_of(event.termsScript_, fixesHour),
            event, u"termsScript", u"a term 17,HOUR,4, or it happens every hour");
    }
}

/// The events without which the game is stuck.
void CheckFixedEvents(Checker& checker) {
    using E = EventData;
    const auto forEach = [&](std::initializer_list<int> ids, const Text& column, const Text& expected,
                             auto holds) {
        for (const int id : ids) {
            if (checker.Expect(Data::eventData.Find(id), u"Event", Concat(u"a row ", id)))
                checker.Expect(holds(Data::eventData[id]), Data::eventData[id], column, expected);
        }
    };
    const auto opens = [&](std::initializer_list<int> ids, const Text& screen) {
        forEach(ids, u"execsScript", Concat(u"the screen ", screen, u" to be opened (32)"),
                [&](const E& event) {
                    return std::ranges::any_of(Data::subFormData, [&](const SubFormData& form) {
                        return form.formName_.Trim() == screen &&
                               Reaches(event.execsScript_, ScriptType::SubForm, form.id_);
                    });
                });
    };
    forEach({E::GAME_START, E::INIT_SHELF, E::INIT_INDOOR, E::INIT_OUTDOOR, E::INIT_GET_TREASURE,
             E::HAJIMETESHIFT0, E::REVIEW_REWARD},
            u"onceLimit", u"1: the game asks for it again and again",
            [](const E& event) { return event.onceLimit_; });
    forEach({E::NOT_ENOUGH_IDEA, E::NOT_ENOUGH_MONEY, E::NOT_ENOUGH_POINT, E::ITEM_MAX_PROCESSION,
             E::CHIP_OUT_OF_STOCK},
            u"execsScript", u"a talk or a message, every time", [](const E& event) {
                return !event.onceLimit_ && !event.execsScript_.empty() &&
                       (IsLine(event.execsScript_[0], ScriptType::Talk) ||
                        IsLine(event.execsScript_[0], ScriptType::EventMsg));
            });
    opens({E::ENDING0, E::ENDING1}, u"Ending");
    opens({E::COMPE_00, E::COMPE_RE}, u"CompeSelect");
    opens({E::COMPET_TIME}, u"CompetitionResult");
    opens({E::REVIEW}, u"Review");
}

}  // namespace

void CheckScripts(Checker& checker) {
    for (const auto& [name, columns, role] : kScriptColumns) {
        const DataTable& table = Checker::Table(name);
        for (const Text& column : columns.Split(u" ")) {
            for (const Ref<AnyRow>& row : table.Records()) {
                if (!row) continue;
                for (const ScriptLine& line : Checked(table.FindField(column + u"_")).Of<Script>(*row))
                    CheckLine(checker, *row, column, role, line);
            }
        }
    }
    CheckEvents(checker);
    CheckFixedEvents(checker);
}

}  // namespace game::check
