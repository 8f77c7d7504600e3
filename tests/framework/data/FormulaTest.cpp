/*
 * Puts formula texts through a small FormulaBase of its own and checks values, side effects, saved
 * bytes and errors. Result() calculates a text and turns the value, or the exception, into one
 * string, so that a table of pairs can cover both. During a calculation TestFormula is asked for
 * values by GetProperty and told to act by CallProperty; both note this in steps, which shows the
 * order of reads and writes. The Goods table is loaded once for the suite, while each test gets a
 * formula of its own.
 */
#include "framework/data/FormulaBase.h"

#include "base/port/strings/JString.h"
#include "framework/data/DataManager.h"
#include "framework/data/DataTable.h"
#include "tests/support/PrintText.h"

#include <gtest/gtest.h>

#include <limits>
#include <string>
#include <vector>

namespace tarvex::framework {
namespace {

class Goods : public TableData<Goods> {
  public:
    static DataClass Describe() {
        return {u"data.GoodsData", {u"goods.txt", DataLoad::FieldOrder, -1, {}}, {}};
    }
};

/// Knows a few properties and notes what is read and called.
class TestFormula : public FormulaBase {
  public:
    enum { MONEY, ITEM, SAY, NAME, SUM, PRICE };

    TestFormula() {
        AddProperty(MONEY, u"money");
        // The third argument describes what a call takes and the fourth what a read takes:
        // [Item]3,4 needs two ints, while Item(ink) needs the name of a Goods row, which arrives
        // as its id.
        AddProperty(ITEM, u"Item", u"int,int", u"Goods");
        AddProperty(SAY, u"Say", u"str...");
        AddProperty(NAME, u"名前");
        AddProperty(SUM, u"Sum", nullptr, u"int,i...");
        AddProperty(PRICE, u"Price", u"?", u"?");
    }

    std::vector<std::string> steps;
    std::int64_t money = 100;

  protected:
    // Arguments of Price, declared as ?, are worked out here: half stays a float and max keeps its
    // 64 bits. Words not known here go on to the base, which throws for low.
    FormulaValue ReadPropertyArgument(int id, int index, const Text& text, bool isCall) override {
        if (text == u"half") return 0.5f;
        if (text == u"max") return std::numeric_limits<std::int64_t>::max();
        return FormulaBase::ReadPropertyArgument(id, index, text, isCall);
    }
    FormulaValue GetProperty(int id, std::span<const FormulaValue> values, FormulaArgs* args) override {
        Note(u"get", id, values);
        switch (id) {
            case MONEY:
                return money;
            case ITEM:
                return values[0].ToInt() * 10;
            case NAME:
                return u"太郎";
            case SUM: {
                std::int64_t sum = 0;
                for (const FormulaValue& value : values)
                    sum += value.ToLong();
                return sum;
            }
            case PRICE:
                return values[0];
            default:
                return FormulaBase::GetProperty(id, values, args);
        }
    }
    void CallProperty(int id, std::span<const FormulaValue> values, FormulaArgs* args) override {
        Note(u"call", id, values);
        // The base throws here, after the step has been noted; Item and Say need no more than the
        // note.
        if (id == NAME) FormulaBase::CallProperty(id, values, args);
        if (id == MONEY && !values.empty()) money = values[0].ToLong();
    }

  private:
    void Note(const Text& what, int id, std::span<const FormulaValue> values) {
        TextBuilder step;
        step.Add(what).Add(u' ').Add(NameOfProperty(id));
        for (const FormulaValue& value : values)
            step.Add(u' ').Add(value.ToString());
        steps.push_back(step.Build().ToUtf8());
    }
};

class FormulaTest : public testing::Test {
  protected:
    static void SetUpTestSuite() {
        DataManager::Regist<Goods>();
        // ink has id 3 but is the second row, so Item(ink) giving 30 shows that the id is passed
        // and not the position.
        Goods::Table().LoadAll(StringEx::GetBytes(u"@id\t@sort\t@name\n0\t0\tpen\n3\t1\tink"));
    }

    /// The result with its kind, or the error.
    Text Result(const Text& text) {
        try {
            const int argi[] = {5, 7};
            const FormulaValue value = formula.Calculate(text, nullptr, argi);
            // Indexed by the value's kind, so the order must follow that of the kinds. Integers
            // and booleans get no mark, as their texts already differ.
            static constexpr Text kKinds[] = {u"", u"", u"f ", u"s ", u"c "};
            return Concat(kKinds[static_cast<int>(value.Kind())], value.ToString());
        } catch (const port::Exception& error) {
            return Concat(u"! ", error.Message());
        }
    }

    TestFormula formula;
};

TEST_F(FormulaTest, GivesResultsOrErrors) {
    // Operators of one rank go from left to right: 2*3%4 is 6%4 = 2. Whole numbers divide towards
    // zero, and overflow wraps around, even for the smallest number divided by -1. The left
    // operand decides how == compares, so "5"==5 holds and 5=="5" does not. Spaces are dropped
    // even within a text. A percentage added to a number is a share of it: 100 + 10% is 110.
    static constexpr struct {
        // $n takes argi[n] from Result() and counts as 0 beyond its end: Sum(1,(2+3)*4,$1) is 1 +
        // 20 + 7 = 28, and $0+$5 is 5 + 0.
        Text formula, result;
    } kCases[] = {
        // Numbers and their operators
        {u"1+2*3", u"7"},
        {u"(1 + 2) * 3", u"9"},
        {u"((2))", u"2"},
        {u"10-3-2", u"5"},
        {u"2*3%4", u"2"},
        {u"5/2", u"2"},
        {u"-5/2", u"-2"},
        {u"-5%3", u"-2"},
        {u"3*-2", u"-6"},
        {u"5.0/2", u"f 2.5"},
        {u"1+2.5f", u"f 3.5"},
        {u"1e3", u"f 1000"},
        {u"0x1F", u"31"},
        {u"5L", u"5"},
        {u"4×3÷6＋1－2", u"1"},
        {u"9223372036854775807+1", u"-9223372036854775808"},
        {u"(0-9223372036854775807-1)/-1", u"-9223372036854775808"},
        {u"1/0", u"! 不正な計算が発生しました。1 / 0"},
        {u"7%(1-1)", u"! 不正な計算が発生しました。7 % 0"},
        // Texts
        {u"\"a b\"+1", u"s ab1"},
        {u"1+\"a\"", u"s 1a"},
        {u"\"5\"==5", u"true"},
        {u"5==\"5\"", u"false"},
        {u"\"a\">1", u"! 不正な計算が発生しました。a > 1"},
        {u"\"a\"&&true", u"! boolean型への変換に失敗:a"},
        // Conditions
        {u"1 < 2 && 3 >= 3 || false", u"true"},
        {u"1AND0", u"false"},
        {u"1=<2\n!(2<>2)", u"true"},
        {u"!true==false", u"true"},
        {u"TRUE==2", u"true"},
        {u"1>=true", u"true"},
        {u"true+1", u"! 不正な計算が発生しました。true + 1"},
        // Properties
        {u"money/3", u"33"},
        {u"MONEY+10%", u"110"},
        {u"moneyの10%", u"10"},
        {u"Item(ink)+1", u"31"},
        {u"Item(glue)", u"! data.GoodsData に\"glue\"と一致するデータが見つかりません。"},
        {u"Sum(1,(2+3)*4,$1)", u"28"},
        {u"Sum(1)", u"1"},
        {u"Sum(true)", u"! プロパティ引数が数値じゃありません : true"},
        {u"Sum", u"! プロパティ引数の数が足りません : 0/1 By Sum"},
        {u"Price(half)", u"f 0.5"},
        {u"Price(max)", u"9223372036854775807"},
        {u"Price(low)", u"! プロパティ引数の解析に失敗しました : low"},
        {u"名前+\"!\"", u"s 太郎!"},
        {u"Say", u"! プロパティの取得に失敗しました : 2"},
        {u"$0+$5", u"5"},
        // What is no formula
        {u" ", u"false"},
        {u"1+gold", u"! 数式の解析に失敗 : gold By 1+gold"},
        {u"5-", u"! an operand is missing"},
        {u";", u"! an operand is missing"},
    };
    for (const auto& [source, result] : kCases)
        EXPECT_EQ(Result(source), result) << source.ToUtf8();
}

TEST_F(FormulaTest, CallsAndAssignsProperties) {
    // An assignment is a call followed by a read that gives its result. The -= below reads first
    // as well: 35 is read, 30 is set, and 30 is read again.
    EXPECT_EQ(Result(u"money = 30 + 5"), u"35");
    EXPECT_EQ(Result(u"money -= 5"), u"30");
    EXPECT_EQ(Result(u"[Item]3,4"), u"c Item(3,4)");
    EXPECT_EQ(Result(u"@Say(a,b)"), u"c Say(\"a\",\"b\")");
    EXPECT_EQ(Result(u"@名前"), u"! プロパティの実行に失敗しました : 3");
    EXPECT_EQ(formula.steps,
              (std::vector<std::string>{"call money 35", "get money", "get money", "call money 30",
                                        "get money", "call Item 3 4", "call Say a b", "call 名前"}));
}

TEST_F(FormulaTest, SavesCompiledFormulas) {
    const auto bytes = [](const FormulaData& data) {
        OutputStream stream;
        data.Serialize(stream);
        return std::move(stream).ToByteArray();
    };
    // The exact bytes are compared, so a change of the layout shows here even when writing and
    // reading still agree with each other.
    EXPECT_EQ(bytes(formula.Parse(u"1+2")), (Bytes{3, 2, 0, 0, 0, 1, 0xFF, 2, 0, 0, 0, 2, 0xFF, 0, 9, 0xFF}));
    EXPECT_EQ(FormulaData().Pack(), u"AA==");

    for (const Text& source : {Text(u"Sum(1,Item(ink))*2.5 >= 0x123456789 && true"),
                               Text(u"@Say(こんにちは)"), Text(u"\"名\"+$1")}) {
        const FormulaData data = formula.Parse(source);
        const FormulaData read = FormulaData::UnPack(data.Pack());
        EXPECT_EQ(read.ToString(), data.ToString());
        EXPECT_EQ(bytes(read), bytes(data));
    }
    const int codes[] = {TestFormula::ITEM, 3, 4};
    EXPECT_EQ(FormulaData(codes).ToString(), u"Item(3,4)");

    // 70 additions make 71 numbers and 70 operators, 141 elements, while the count is a signed
    // byte that ends at 127.
    std::u16string many = u"1";
    for (int i = 0; i < 70; i++)
        many += u"+1";
    EXPECT_THROW(formula.Parse(Text(many)).Pack(), port::OverflowException);
}

TEST_F(FormulaTest, RefusesDamagedFormulas) {
    Bytes deep;
    for (int i = 0; i < 1000; i++)
        deep.insert(deep.end(), {1, 6, 0, 0, 1});
    const std::vector<Bytes> cases = {
        {},                // nothing at all
        {1, 2, 0},         // ends early
        {0x80},            // a negative count
        {1, 9, 0, 0xFF},   // an unknown element
        {1, 0, 15, 0xFF},  // an unknown operator
        std::move(deep),
    };
    for (const Bytes& bytes : cases) {
        InputStream stream{ByteView(bytes)};
        FormulaData data;
        EXPECT_THROW(data.Deserialize(stream), port::Exception) << bytes.size();
    }
    // Operators without operands can be read, but not computed.
    const Bytes bytes = {1, 0, 9, 0xFF};
    InputStream stream{ByteView(bytes)};
    FormulaData data;
    // Stands outside EXPECT_THROW, so that the exception checked next can only come from the
    // calculation.
    data.Deserialize(stream);
    EXPECT_THROW(formula.Calculate(data), port::FormatException);
}

TEST_F(FormulaTest, EndsWithAnErrorInLongFormulas) {
    // Sum(1) alone gives a result, so what is refused here is the depth of 100.
    std::u16string nested = u"1";
    for (int i = 0; i < 100; i++)
        nested = u"Sum(" + nested + u")";
    EXPECT_THROW(formula.Parse(Text(nested)), port::FormatException);
    for (const int length : {2000, 100'000})
        EXPECT_THROW(formula.Parse(Text(std::u16string(static_cast<std::size_t>(length), u'a'))),
                     port::FormatException);
}

}  // namespace
}  // namespace tarvex::framework
