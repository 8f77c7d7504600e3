/*
 * Goes through the script columns of the content tables and reports lines that the game couldn't
 * run or that would leave it stuck. A script is a list of lines, and a line is a list of numbers:
 * an opcode, then its operands. CheckScripts takes the columns from kScriptColumns and gives each
 * line to CheckLine, which compares it with the form of its opcode. CheckEvents and
 * CheckFixedEvents then judge whole scripts, following the events that a script runs. These later
 * steps read the rows in Data, so Data has to be filled first. Findings go to the checker, which
 * also gathers the rows given and the actions used.
 */
#include "game/data/ScriptType.h"
#include "tools/check_content/Checker.h"

namespace game::check {
namespace {

using ScriptLine = std::vector<int>;

/// How the line of an opcode is written: a letter for each number after it, and the table of the rows they
/// name.
struct LineForm {
    // One letter of operands stands for one number of the line, in order: "nc" is a number and
    // then a comparison. CheckLine tests the letters c, e, i and g; the value of another letter
    // passes as it is.
    ScriptType type;
    std::string_view operands;
    Text table;
};

// MEASURE can use TERM before TERM is defined, because macros are expanded where Terms.def uses
// them. It leaves the table blank, and u"" #table then becomes an empty text instead of an error.
const LineForm kTerms[] = {
#define MEASURE(opcode, ...) TERM(opcode, "nc", , )
#define TERM(opcode, operands, table, ...) {ScriptType::opcode, operands, u"" #table},
#define UNUSED(...)
#include "game/turn/Terms.def"
};

const LineForm kActions[] = {
#define ACTION(opcode, operands, table, ...) {ScriptType::opcode, operands, u"" #table},
#include "game/turn/Actions.def"
};

enum class Role { Terms, Actions, ActionsAtOnce };  // at once: no save could name the rest after a Delay

struct ScriptColumns {
    // Names are parted by single spaces and have no underscore at the end: CheckScripts splits
    // them and adds it to find the field.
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

// Asks for a number after the opcode too, so callers may read line[1] once this holds.
bool IsLine(const ScriptLine& line, ScriptType type) {
    return line.size() > 1 && line[0] == static_cast<int>(type);
}

// Looks beyond the form, at the row that a Talk or EventMsg line names. An id without a row is
// passed over here.
void CheckMeaning(Checker& checker, const AnyRow& row, const Text& column, const ScriptLine& line) {
    if (const TalkData* talk = IsLine(line, ScriptType::Talk) ? Data::talkData.Find(line[1]) : nullptr)
        checker.Expect(talk->charaType_ != -1 && talk->charaIndex_ != -1, row, column,
                       Concat(u"a talk with a speaker of its own, not ", line[1]));
    if (const EventMsgData* message =
            IsLine(line, ScriptType::EventMsg) ? Data::eventMsgData.Find(line[1]) : nullptr) {
        // The type test is a closed range, so it depends on the order of the constants from
        // TYPE_MONEY to TYPE_KNOWLEDGE.
        const bool pays =
            message->id_ == EventMsgData::MINUS_MONEY ||
            (message->type_ >= EventMsgData::TYPE_MONEY && message->type_ <= EventMsgData::TYPE_KNOWLEDGE);
        checker.Expect(!pays, row, column, Concat(u"a message that needs no amount, not ", line[1]));
    }
}

void CheckLine(Checker& checker, const AnyRow& row, const Text& column, Role role, const ScriptLine& line) {
    // Has to come first, as the opcode is read from line[0] next.
    if (!checker.Expect(!line.empty(), row, column, u"no empty line in a script")) return;
    const auto type = static_cast<ScriptType>(line[0]);
    using Forms = std::span<const LineForm>;
    const Forms forms = role == Role::Terms ? Forms(kTerms) : Forms(kActions);
    const auto form = std::ranges::find(forms, type, &LineForm::type);
    // The order of the two tests matters: form may be read only after it was found. The opcode
    // takes the first place, so "nc" needs a line of at least 3 numbers; a longer line passes as
    // well.
    if (!checker.Expect(
            form != forms.end(), row, column,
            Concat(role == Role::Terms ? Text(u"a term") : Text(u"an action"), u", not opcode ", line[0])) ||
        !checker.Expect(line.size() > form->operands.size(), row, column,
                        Concat(form->operands.size(), u" numbers after opcode ", line[0])))
        return;
    for (std::size_t i = 0; i < form->operands.size(); i++) {
        const char kind = form->operands[i];
        const int value = line[i + 1];
        // In an action, a number that ArgumentIndex recognises stands for an argument and has no
        // fixed value to compare or look up. Terms get no such exception.
        if (role != Role::Terms && ArgumentIndex(value) >= 0) continue;
        if (kind == 'c')
            checker.Expect(value >= 0 && value <= COMPARA_NOT_EQUAL, row, column,
                           Concat(u"a comparison of 0 to 5, not ", value));
        if (kind == 'e')
            checker.Expect(value >= 0 && value <= 3, row, column, Concat(u"a grade of 0 to 3, not ", value));
        // Both letters must name a row of the form's table; g also notes the row as given.
        if (kind == 'i' || kind == 'g') checker.ExpectRow(row, column, form->table, value);
        if (kind == 'g') checker.given[form->table].insert(value);
    }
    // Terms stop here, so actionsUsed holds opcodes of actions alone.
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
        // Events are followed depth first, and seen keeps the ids already entered. If event 1 runs
        // 2 and 2 runs 1, a search from the script of 1 enters 2, then 1, and stops at the second
        // sight of 2. Without seen it would never end.
        const EventData* event = IsLine(line, ScriptType::Event) ? Data::eventData.Find(line[1]) : nullptr;
        // std::move only lets the reference bind here. The nested call works on the same set and
        // doesn't empty it, so later lines still know the events entered before.
        return test(line) || (event && seen.insert(event->id_).second &&
                              Reaches(event->execsScript_, test, std::move(seen)));
    });
}

bool Reaches(const Script& script, ScriptType type, int operand) {
    return Reaches(script, [&](const ScriptLine& line) { return IsLine(line, type) && line[1] == operand; });
}

/// Its script changes one of the things that its terms compare.
bool EndsItsTerms(const EventData& event) {
    // Terms and actions share the numbers of ScriptType, so equal opcodes mean the same thing is
    // compared and changed. The operands aren't looked at: one matching opcode is enough, whatever
    // the amount.
    return std::ranges::any_of(event.termsScript_, [&](const ScriptLine& term) {
        return !term.empty() && Reaches(event.execsScript_, [&](const ScriptLine& line) {
            return !line.empty() && line[0] == term[0];
        });
    });
}

void CheckEvents(Checker& checker) {
    for (const EventData& event : Data::eventData) {
        // Finds the event in its own script and also in those of the events it leads to, since
        // Reaches follows them.
        checker.Expect(!Reaches(event.execsScript_, ScriptType::Event, event.id_), event, u"execsScript",
                       u"no event that runs this one again");
        // An event that is disabled or has no terms is left out. The others must either be limited
        // to once or touch something that their terms compare.
        if (event.Check(EventData::FLAG_ENABLE) && !event.termsScript_.empty())
            checker.Expect(event.onceLimit_ || EndsItsTerms(event), event, u"onceLimit",
                           u"1, or it runs as long as its terms hold");
    }
    for (const SeasonEventData& event : Data::seasonEventData) {
        // The comparison is the last number of the line. {17, 9, 4} fixes hour 9; the same line
        // with another comparison would not count.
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
    // The row is looked up before holds runs, so a missing event gives one message and is never
    // read.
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
                    // Several forms may have the same name, and opening one of them is enough. The
                    // screen may also be opened by an event that this one runs.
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
                // The first line alone decides: a talk further down doesn't count. The test for an
                // empty script has to stay ahead of the reads of execsScript_[0].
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
                // Records may hold empty places, which must be skipped before the row is
                // dereferenced.
                if (!row) continue;
                // The column termsScript is read from the field termsScript_.
                for (const ScriptLine& line : Checked(table.FindField(column + u"_")).Of<Script>(*row))
                    CheckLine(checker, *row, column, role, line);
            }
        }
    }
    CheckEvents(checker);
    CheckFixedEvents(checker);
}

}  // namespace game::check
