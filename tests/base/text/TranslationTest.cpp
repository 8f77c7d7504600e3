#include "base/text/TextTable.h"
#include "base/text/TypedText.h"
#include "tests/base/text/Fixture.h"

#include <atomic>
#include <set>
#include <thread>

namespace tarvex::Language {
namespace {

struct Case {
    Text source, arguments, result;
};

void ExpectTranslations(std::initializer_list<Case> cases) {
    for (const Case& each : cases)
        EXPECT_EQ(LT(each.source, each.arguments), each.result) << each.source.ToUtf8();
}

TEST_F(LanguageTest, TranslatesIntoEnglish) {
    Start();
    ASSERT_TRUE(SetLanguagePack(TARVEX_ENGLISH, std::nullopt, false));
    EXPECT_EQ(GetLanguageCode(), u"en-US");
    ExpectTranslations({
        {u"りんご", nullptr, u"Apple"},
        {u"値段は<0>円", u"300", u"Price: ¥300"},
        {u"ﾌﾟﾚｲ <0>時間<1>分", u"2\t30", u"Play time: 2 hr 30 min"},
        {u"<0>さん", u"はい", u"Yes"},
        {u"はい", u"5", u"Yes"},
        {u"<po=c>りんご", nullptr, u"<po=c>Apple"},
        {u"りんご</co>", nullptr, u"Apple</co>"},
        {u"りんご\t はい ", nullptr, u"Apple\tYes"},
        {u"　りんご\tはい", nullptr, u"　りんご\tYes"},
        {u"\bりんご", nullptr, u"りんご"},
        {u"\\100", nullptr, u"¥100"},
        {u"ﾌﾌﾌﾌ。\nどれにします", nullptr, u"Heh heh heh.<br>Which one will it be?"},
        {u"<co=0070FF><0>さん</co><br>を承認しました。", u"A", u"You approved<br><co=0070FF>A</co>."},
        {u"<co=0,112,255><0>さん</co><br>を承認しました。", u"A", u"You approved<br><co=0070FF>A</co>."},
        {u"設定します", nullptr, u""},
        {u"買う", nullptr, u"Buy"},
        {u"ﾊｲｽｺｱ", nullptr, u"High Score"},
        {u"知らない", nullptr, u"知らない"},
        {nullptr, u"1", nullptr},
    });
    EXPECT_EQ(LT(u"<0>個", -5), u"-5");
    EXPECT_EQ(TranslateText(u"りんご\tはい", false), u"りんご\tはい");
    EXPECT_EQ(TranslateSoftLabel(u"決定"), u"Confirm");

    SetTranslateEnable(false);
    EXPECT_EQ(LT(u"りんご"), u"りんご");
}

/// However often it goes through others' texts.
TEST_F(LanguageTest, LeavesWhatSomebodyTyped) {
    Start();
    ASSERT_TRUE(SetLanguagePack(TARVEX_ENGLISH, std::nullopt, false));
    for (const Text& typed : std::vector<Text>{u"りんご", u"はい", u"A\\B", u"<0>", u"<co=FF0000>", u"¥t"}) {
        const Text shown = AsTyped(typed);
        EXPECT_EQ(AsTyped(shown), shown);
        EXPECT_EQ(LT(shown), shown);
        EXPECT_EQ(LT(LT(u"<0>個", shown)), shown);
        EXPECT_EQ(LT(u"ﾌﾟﾚｲ <0>時間<1>分", shown + u"\t30"), Concat(u"Play time: ", shown, u" hr 30 min"));
        EXPECT_EQ(WithoutTypedMarks(shown), typed);
    }
}

TEST_F(LanguageTest, KeepsJapanese) {
    Start();
    EXPECT_EQ(GetLanguageCode(), u"ja-JP");
    ExpectTranslations({
        {u"りんご", nullptr, u"りんご"},
        {u"<0>個", u"5", u"5個"},
        {u"決定", nullptr, u"決定"},
    });
}

TEST_F(LanguageTest, SwitchesWhileOtherThreadsTranslate) {
    Start();
    const std::set<Text> valid = {u"りんご3", u"Apple3", u"Pomme3"};
    std::atomic<bool> stop = false;
    std::atomic<int> wrong = 0, done = 0;
    std::vector<std::thread> workers;
    for (int i = 0; i < 3; ++i) {
        workers.emplace_back([&] {
            while (!stop) {
                if (!valid.contains(Concat(LT(u"りんご"), LT(u"<0>", 3)))) ++wrong;
                ++done;
            }
        });
    }
    const std::pair<Text, Text> choices[] = {
        {TARVEX_ENGLISH, u"Apple"}, {u"fr.csv", u"Pomme"}, {TARVEX_JAPANESE, u"りんご"}};
    for (int frame = 0; frame < 60 || done < 1000; ++frame) {
        const auto& [choice, apple] = choices[frame % 3];
        EXPECT_TRUE(SetLanguagePack(choice, std::nullopt, false));
        EXPECT_EQ(LT(u"りんご"), apple);
        RemoveExpiredTranslateCache(frame);
    }
    stop = true;
    for (std::thread& worker : workers)
        worker.join();
    EXPECT_EQ(wrong, 0);
}

TEST_F(LanguageTest, SpeaksEveryLanguage) {
    const struct {
        Text code;
        Languages language;
        bool japaneseCalendar, japaneseLayout;
    } cases[] = {
        {u"ja", Languages::Japanese, true, true},
        {u"en", Languages::English, false, false},
        {u"zh-CN", Languages::Chinese, true, true},
        {u"zh-HK", Languages::TraditionalChinese, true, true},
        {u"ko-KR", Languages::Korean, true, false},
        {u"th", Languages::Thai, false, true},
        {u"fr", Languages::French, false, false},
        {u"de-DE", Languages::German, false, false},
        {u"it", Languages::Italian, false, false},
        {u"es", Languages::Spanish, false, false},
        {u"pt-BR", Languages::Portuguese, false, false},
        {u"ru", Languages::Russian, false, false},
        {u"ar", Languages::Arabic, false, true},
        {u"hi", Languages::Hindi, false, false},
        {u"tr", Languages::Turkish, false, false},
        {u"sw", Languages::Other, false, false},
    };
    Files packs;
    for (const auto& each : cases)
        packs.emplace_back(each.code + u".csv", Concat(u"@language,", each.code, u"\n#1,apple ", each.code,
                                                       u"\n#2,<0> ", each.code));
    Package(u"language.dat", Archive(packs));
    Start();
    EXPECT_EQ(GetSystemLanguagePackFiles().size(), std::size(cases) + 2);
    for (const auto& each : cases) {
        ASSERT_TRUE(SetLanguagePack(each.code + u".csv", std::nullopt, false));
        EXPECT_EQ(GetLanguageCode(), each.code);
        EXPECT_EQ(GetLanguage(), each.language) << each.code.ToUtf8();
        EXPECT_EQ(IsJapaneseStyleCalendar(), each.japaneseCalendar) << each.code.ToUtf8();
        EXPECT_EQ(IsJapaneseStyleTextLayout(), each.japaneseLayout) << each.code.ToUtf8();
        EXPECT_EQ(LT(u"りんご"), u"apple " + each.code);
        EXPECT_EQ(LT(u"値段は<0>円", 5), u"5 " + each.code);
    }
}

TEST_F(LanguageTest, ReplacesByForcedPatterns) {
    Package(u"force_translation.txt", Utf8(u"//x\ty\nShop (\\d+)\tunused\tStore $1\n(\tbroken\nはい\t1"));
    Start();
    StartForceTranslation();
    EXPECT_EQ(LT(u"Shop 1, Shop 2"), u"Store 1, Store 2");
    EXPECT_EQ(LT(u"はい"), u"はい");
}

TEST(TextTable, FindsEverySpellingOfAKey) {
    const std::vector<Text> rows[] = {
        {u"<po=c><co=FF0000>赤～</co>", u"<po=c><co=ff0000>red"},
        {u"<co=60, 100, 200>青", u"blue\\"},
        {u"\\t", u"tab"},
        {u"青", u"first"},
        {u"青", u"second"},
        {u"no translation"},
        {},
    };
    const TextMap table = MakeTextTable(rows, false);
    const std::pair<Text, Text> cases[] = {
        {u"<co=ff0000>赤〜</co>", u"<co=ff0000>red</co>"},
        {u"<co=255,0,0>赤～", u"<co=ff0000>red</co>"},
        {u"<co=3C64C8>青</co>", u"blue¥"},
        {u"¥t", u"tab"},
        {u"青", u"first"},
    };
    for (const auto& [source, result] : cases) {
        const auto found = table.find(NormalizeKey(source));
        ASSERT_NE(found, table.end()) << source.ToUtf8();
        EXPECT_EQ(found->second, result);
    }
    EXPECT_TRUE(MakeTextTable(rows, true).contains(u"\\t"));
    EXPECT_EQ(AdjustMacroScope(u"<co=1>a<si=2>b</si>"), u"<co=1>a<si=2>b</si></co>");
    EXPECT_EQ(AdjustMacroScope(u"a</co>"), u"a</co>");
}

TEST_F(LanguageTest, EncodesHindi) {
    Package(u"language.dat", Archive({{u"hi.csv", u"@language,hi"}}));
    Start();
    const Text word = u"कर्म";
    EXPECT_EQ(UnicodeToChanakya(word), word);
    ASSERT_TRUE(SetLanguagePack(u"hi.csv", std::nullopt, false));
    const std::pair<Text, Text> cases[] = {
        {word, u"\u00B7\u00A4\u00D7\u00FC"},
        {u"कि", u"\u00E7\u00B7\u00A4"},
        {u"स्ति", u"\u00E7\u0113\u00CC"},
        {u"Shop", u"Shop"},
        {u"", u""},
    };
    for (int i = 0; i < 2; ++i) {
        for (const auto& [source, result] : cases)
            EXPECT_EQ(UnicodeToChanakya(source), result) << source.ToUtf8();
    }
    EXPECT_FALSE(UnicodeToChanakya(u"ि").IsNull());  // a sign without its consonant
    const Temporarily off(UnicodeToChanakyaEnable, false);
    EXPECT_EQ(UnicodeToChanakya(word), word);
}

}  // namespace
}  // namespace tarvex::Language
