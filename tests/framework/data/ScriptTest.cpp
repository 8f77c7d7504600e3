/*
 * Runs scripts written as text and checks what they say, return and leave waiting. ShopFormula is
 * the game's side: the engine asks it for values, and calls such as Say, Open or Pause note a
 * text, open a form or hold the script. Execute runs a script as far as it can; what has to wait
 * is continued by engine_.Update() or by a frame of the game, and Rest() takes what has been said
 * since. The engine and the formula are single instances shared by the tests, so the fixture
 * clears them before and gives the engine its usual formula after.
 */
#include "framework/data/DataManager.h"
#include "framework/data/ScriptEngine.h"
#include "tests/framework/engine/Game.h"

#include <gmock/gmock.h>

namespace tarvex::framework {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct ShopArgs : FormulaArgs {
    Text ClassName() const override { return u"ShopArgs"; }
    void OnSerialize(OutputStream& stream) const override { StreamUtil::WriteInt(stream, bonus); }
    void OnDeserialize(InputStream& stream) override { bonus = StreamUtil::ReadInt(stream); }
    int bonus = 0;
};

/// Notes what scripts do.
class ShopFormula : public FormulaEngine<ShopFormula> {
  public:
    enum { Money, Item, Say, Open, Wait, Pause, Retry, Bonus };
    ShopFormula() {
        AddProperty(Money, u"Money");
        AddProperty(Item, u"Item", nullptr, u"int");
        AddProperty(Say, u"Say");
        AddProperty(Open, u"Open");
        AddProperty(Wait, u"Wait");
        AddProperty(Pause, u"Pause");
        AddProperty(Retry, u"Retry");
        AddProperty(Bonus, u"Bonus");
    }

    Steps said;
    int money = 100, retries = 0;
    Ref<TfFormBase> opened;

  protected:
    FormulaValue GetProperty(int id, std::span<const FormulaValue> values, FormulaArgs* args) override {
        if (id == Item) return values[0].ToInt() * 10;
        // The cast throws for arguments of another class, so a script that uses Bonus must be
        // started with ShopArgs.
        if (id == Bonus) return dynamic_cast<ShopArgs&>(*args).bonus;
        return money;
    }
    void CallProperty(int id, std::span<const FormulaValue> values, FormulaArgs* /*args*/) override {
        ScriptEngine& engine = ScriptEngine::GetInstance();
        if (id == Money) money = values[0].ToInt();
        if (id == Say) said.push_back(values[0].ToString().ToUtf8());
        if (id == Open) FormManager::GetInstance().Push(opened = Make<TfFormBase>(FormStyles::Dialog));
        if (id == Wait) FormManager::GetInstance().SetWait(3);
        if (id == Pause) engine.Pause();
        // Repeats the line as often as retries says and then lets the script go on; without the
        // limit it would never leave the line.
        if (id == Retry && retries-- > 0) engine.Retry(0);
    }
};

class ScriptTest : public testing::Test {
  protected:
    ScriptTest() {
        formula_.said.clear();
        formula_.money = 100;
        engine_.SetFormulaEngine(formula_);
        engine_.NewGame();
        game_.Frame();
    }
    ~ScriptTest() override {
        engine_.NewGame();
        engine_.SetFormulaEngine(Formula::instance());
    }

    // Gives only what was said up to the first wait; the rest comes later through Rest().
    Steps Run(const Text& script) {
        formula_.said.clear();
        engine_.Execute(script);
        return Rest();
    }
    Steps Rest() { return std::exchange(formula_.said, {}); }

    TestGame game_;
    ScriptEngine& engine_ = ScriptEngine::GetInstance();
    ShopFormula& formula_ = ShopFormula::instance();
};

TEST_F(ScriptTest, RunsTheBranchWhoseConditionHolds) {
    // At most one branch of an IF runs, and an IF inside a skipped branch is skipped together with
    // its END IF, which therefore does not end the outer one. Money is 100 until a case near the
    // end sets it to 30; the cases after that one do not read it.
    const struct {
        Text script;
        Steps said;
    } cases[] = {
        {u"IF Money > 50\n[Say]1\nELSE\n[Say]2\nEND IF\n[Say]3", {"1", "3"}},
        {u"IF Money > 500\n[Say]1\nELSE IF Money > 50\n[Say]2\nELSE\n[Say]3\nEND IF\n[Say]4", {"2", "4"}},
        {u"if Money > 500\n[Say]1\nelse if Money > 400\n[Say]2\nElse\n[Say]3\nendif", {"3"}},
        {u"IF true\nIF false\n[Say]1\nEND IF\n[Say]2\nELSE\n[Say]3\nEND IF", {"2"}},
        {u"IF false\nIF true\n[Say]1\nEND IF\n[Say]2\nELSE\n[Say]3\nEND IF", {"3"}},
        {u"IF true\nELSE\n[Say]1\nEND IF\n[Say]2", {"2"}},
        {u"IF (Money > 50)THEN [Say]1 ELSE [Say]2", {"1"}},
        {u"if Money > 500 then [Say]1 else if Money > 50 then [Say]2 else [Say]3", {"2"}},
        {u"IF true THEN\n[Say]1\nELSE\nIF true\n[Say]2\nEND IF\n[Say]3\nEND IF\n[Say]4", {"1", "4"}},
        {u"Money = 30\nIF Money == 30 THEN [Say]1", {"1"}},
        {u"[Say]1\nRETURN\n[Say]2", {"1"}},
        {u"  \n\n", {}},
    };
    for (const auto& [script, said] : cases)
        EXPECT_EQ(said, Run(script)) << script.ToUtf8();
    EXPECT_EQ(7, engine_.Execute(u"IF true\nRETURN 3 + 4\nEND IF\nRETURN 1").ToInt());
    EXPECT_TRUE(engine_.Execute(Ref<ScriptData>()).ToBoolean());
}

TEST_F(ScriptTest, ConditionsMayBeWrittenShort) {
    // Each line must hold. In the short form the last number is what the value is measured
    // against: 100 money meets [Money]100 but not [Money]101, and Item(3), which is 30, meets
    // [Item]3,30 but not [Item]3,31. In a script with IF and RETURN the returned value decides.
    const struct {
        Text conditions;
        bool hold;
    } cases[] = {
        {u"", true},
        {u"Money > 50\nMoney < 200", true},
        {u"Money > 50\nMoney < 60", false},
        {u"[Money]100", true},
        {u"[Money]101", false},
        {u"[Item]3,30", true},
        {u"[Item]3,31", false},
        {u"[Item]3 >= 31", false},
        {u"IF Money > 50\nRETURN false\nEND IF", false},
    };
    for (const auto& [conditions, hold] : cases)
        EXPECT_EQ(hold, engine_.Execute(engine_.ParseConditions(conditions)).ToBoolean())
            << conditions.ToUtf8();
}

TEST_F(ScriptTest, ALineThatOpensAFormHoldsTheScriptUntilItCloses) {
    EXPECT_THAT(Run(u"IF true\n[Say]1\n[Open]\nELSE\n[Say]2\nEND IF\n[Say]3"), ElementsAre("1"));
    EXPECT_EQ(1, engine_.GetDelayScripts());
    game_.Frame();
    EXPECT_THAT(Rest(), IsEmpty());
    formula_.opened->Pop();
    game_.Frame();
    // The script goes on behind the line that opened the form, still inside its IF, so ELSE is
    // passed over.
    EXPECT_THAT(Rest(), ElementsAre("3"));
    EXPECT_EQ(0, engine_.GetDelayScripts());
}

TEST_F(ScriptTest, ScriptsWaitInTurnForTheWindowThatCoversTheirForm) {
    Steps steps;
    const auto form = Make<NotingForm>("shop", steps);
    const auto window = Make<TfFormBase>(FormStyles::Dialog);
    form->onUpdate = [&] {
        // Only the first frame starts the scripts, or each update would add three more.
        if (form->frame_ > 1) return;
        form->Push(window);
        // The window is pushed before this, so the three scripts have to wait. The RETURN ends its
        // own script and not those behind it.
        engine_.Execute(u"[Say]1\nRETURN");
        engine_.Execute(u"[Say]2");
        engine_.Execute(u"[Say]3");
    };
    TestGame::Forms().Push(form);
    game_.Frame();
    EXPECT_THAT(Rest(), IsEmpty());
    window->Pop();
    game_.Frame();
    EXPECT_THAT(Rest(), ElementsAre("1", "2", "3"));
}

TEST_F(ScriptTest, AWaitOfTheFormsHoldsTheScript) {
    EXPECT_THAT(Run(u"[Wait]\n[Say]1"), IsEmpty());
    game_.Frames(2);
    EXPECT_THAT(Rest(), IsEmpty());
    game_.Frames(2);
    EXPECT_THAT(Rest(), ElementsAre("1"));
}

TEST_F(ScriptTest, APropertyMayStopTheScriptAndRepeatItsLine) {
    const Ref<ScriptData> script = engine_.Parse(u"[Say]1\n[Pause]\n[Say]2\n[Retry]\n[Say]3");
    formula_.retries = 1;
    engine_.Execute(script);
    EXPECT_THAT(Rest(), ElementsAre("1"));
    EXPECT_TRUE(engine_.CheckRunning(script));
    engine_.Update();
    // 2 is said once: Retry repeats its own line and not the script, and with retries used up the
    // script passes on to [Say]3 in the same update.
    EXPECT_THAT(Rest(), ElementsAre("2", "3"));
    EXPECT_FALSE(engine_.CheckRunning(script));

    engine_.Execute(script, nullptr, {}, 2, 2);
    engine_.Update();
    engine_.Update();
    EXPECT_THAT(Rest(), IsEmpty());
    // Two updates are not enough for a start with 2, 2. Kill takes the script away before its
    // turn, so the third update stays silent as well.
    engine_.Kill(script);
    engine_.Update();
    EXPECT_THAT(Rest(), IsEmpty());
}

class Quest : public TableData<Quest> {
  public:
    static DataClass Describe() {
        return {u"data.Quest",
                {u"quests.txt", DataLoad::FieldOrder, -1, {}},
                {DataFieldOf<&Quest::script_>(u"script_")}};
    }
    Ref<ScriptData> script_;
};

TEST_F(ScriptTest, WaitingScriptsAreSavedWithTheirArguments) {
    // The list of classes outlasts the test, so a repeated run would otherwise add the class
    // twice.
    if (!FormulaArgs::Classes().Find(u"ShopArgs"))
        FormulaArgs::Classes().Add(port::ClassInfo<FormulaArgs>::Of<ShopArgs>(u"ShopArgs"));
    DataManager::Regist<Quest>();
    const std::string table = "@id\t@sort\t@name\t@flag\tscript\n3\t0\ta\t0\t" +
                              engine_.Parse(u"[Say]$1 + Bonus\n[Say]9")->Pack().ToUtf8() + "\n";
    Quest::Table().LoadAll(ByteView(reinterpret_cast<const std::uint8_t*>(table.data()), table.size()));
    const Ref<ScriptData> own = Quest::Get(3)->script_;

    const auto args = Make<ShopArgs>();
    args->bonus = 5;
    const int argi[] = {1, 2};
    engine_.Execute(own, args, argi, 0, 1);
    engine_.Execute(engine_.Parse(u"[Say]8"), nullptr, {}, 0, 1);
    ByteArrayOutputStream stream;
    engine_.Serialize(stream);
    engine_.NewGame();
    InputStream saved(stream.View());
    engine_.Deserialize(saved);
    // The waiting script is found again through the row's own script_, although it was read back
    // from the stream.
    EXPECT_TRUE(engine_.CheckRunning(own));
    engine_.Update();
    engine_.Update();
    // $1 is argi[1] = 2 and Bonus is 5, which makes 7, so both kinds of arguments came back with
    // the script. The script with 8 was started later and speaks last.
    EXPECT_THAT(Rest(), ElementsAre("7", "9", "8"));

    InputStream damaged(stream.View().first(stream.View().size() / 2));
    // Half of the bytes raise no exception here, but they leave no script waiting either.
    engine_.Deserialize(damaged);
    EXPECT_EQ(0, engine_.GetDelayScripts());
}

TEST_F(ScriptTest, TellsWhichPropertiesAScriptUses) {
    const Ref<ScriptData> script = engine_.Parse(u"IF Item(3) >= 2\n@Say(4,5)\n@Open\nEND IF");
    EXPECT_THAT(script->GetProperty(ShopFormula::Say), ElementsAre(ShopFormula::Say, 4, 5));
    // The number compared with counts as one more argument: Item(3) >= 2 reads like [Item]3,2.
    EXPECT_THAT(script->GetProperty(ShopFormula::Item), ElementsAre(ShopFormula::Item, 3, 2));
    EXPECT_THAT(script->GetProperties(-1), testing::SizeIs(2));
    EXPECT_THAT(script->GetProperty(ShopFormula::Money), IsEmpty());
}

}  // namespace
}  // namespace tarvex::framework
