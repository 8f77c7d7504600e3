/*
 * Follows language packs from raw bytes to the texts that a player sees: decoding, parsing,
 * references between texts, the choice of a pack and what is kept of it. Tests on the fixture
 * first replace packages where they need to, then call Start; a second Start shows what the next
 * launch makes of the stored choice. The language, the hooks and Config are shared by the process,
 * so two tests put back the Config values that they change.
 */
#include "base/io/SettingsStore.h"
#include "base/port/strings/Encoding.h"
#include "base/text/LanguagePack.h"
#include "tests/base/text/Fixture.h"

namespace tarvex::Language {
namespace {

/// After its byte-order mark, the low bytes first.
Bytes Utf16(const Text& text) {
    Bytes bytes{0xFF, 0xFE};
    for (const char16_t unit : text) {
        // The unit 0x00E9 becomes E9 00.
        bytes.push_back(static_cast<std::uint8_t>(unit));
        bytes.push_back(static_cast<std::uint8_t>(unit >> 8));
    }
    return bytes;
}

TEST_F(LanguageTest, OffersAndRemembersLanguages) {
    Package(u"language.dat",
            Archive({{u"config.inf", u"[Language Settings]\ncode=fr\npriority=9\nflag=switch\ncode=!de"},
                     {u"a(cpy).csv", u"@language,fr"},
                     {u"a.csv", u"@language,fr"},
                     {u"de.csv", u"@language,de"},
                     {u"sub/ko.csv", u"@language,ko"},
                     {u"readme.txt", u"-"}}));
    Start();
    std::vector<Text> files;
    for (const LanguagePackFile& pack : GetSystemLanguagePackFiles())
        files.push_back(pack.file);
    // The two files for French make up one entry, with a.csv first whatever their order in the
    // archive. The priority puts it ahead of the built-in languages; "!de" takes German out, and
    // the file in a folder isn't offered.
    EXPECT_EQ(files, (std::vector<Text>{u"a.csv,a(cpy).csv", TARVEX_JAPANESE, TARVEX_ENGLISH}));
    EXPECT_EQ(GetLanguagePackFile(), TARVEX_JAPANESE);

    // The last argument asks for the choice to be stored, so French is still there after the next
    // Start.
    ASSERT_TRUE(SetLanguagePack(u"a.csv,a(cpy).csv", std::nullopt, true));
    Start();
    EXPECT_EQ(GetLanguageCode(), u"fr");
    // When the stored locale differs from the device's, the player's choice is dropped and the
    // language follows the device again.
    SettingsStore::SetString(PREF_LAST_LOCALE, u"de-DE");
    Start();
    EXPECT_EQ(GetLanguageCode(), u"ja-JP");
}

TEST(LanguageSelection, MatchesTheDevice) {
    const std::vector<LanguagePackFile> offered = {
        {u"", u"cn", u"zh-CN"}, {u"", u"tw", u"zh-TW"}, {u"", u"fr", u"fr"}};
    // For Chinese the region decides: SG goes with zh-CN and HK with zh-TW. US fits neither and
    // gets zh-TW, though zh-CN is offered first. For French the region doesn't matter.
    const std::pair<JLocale, Text> cases[] = {
        {{u"zh", u"SG"}, u"cn"}, {{u"zh", u"HK"}, u"tw"}, {{u"zh", u"CN"}, u"cn"},
        {{u"zh", u"US"}, u"tw"}, {{u"fr", u"CA"}, u"fr"}, {{u"de", u"DE"}, nullptr},
    };
    for (const auto& [device, file] : cases) {
        const LanguagePackFile* found = MatchLocale(offered, device);
        EXPECT_EQ(found ? found->file : Text(), file) << device.ToString().ToUtf8();
    }
}

TEST_F(LanguageTest, TranslatesByAPack) {
    Start();
    std::vector<int> scales;
    GetHooks().setFontScale = [&](int scale, int) { scales.push_back(scale); };
    ASSERT_TRUE(SetLanguagePack(u"fr.csv", std::nullopt, false));
    EXPECT_EQ(GetLanguageCode(), u"fr-FR");
    EXPECT_EQ(GetLanguage(), Languages::French);
    // The folder of the region comes before that of the bare language.
    EXPECT_EQ(GetLanguagePackFolders(), (std::vector<Text>{u"fr-FR", u"fr"}));
    EXPECT_EQ(scales.back(), 90);
    EXPECT_EQ(LT(u"りんご"), u"Pomme");
    EXPECT_EQ(LT(u"値段は<0>円", 3), u"Prix : 3 ¥");
    // Texts that the pack lacks stay English: this one comes from the game's text.txt, and "No"
    // below from the English template.
    EXPECT_EQ(LT(u"みかん"), u"Orange");
    EXPECT_EQ(LT(u"はい"), u"Oui");
    EXPECT_EQ(LT(u"いいえ"), u"No");

    ASSERT_TRUE(SetLanguagePack(TARVEX_JAPANESE, std::nullopt, false));
    // The scale of 90 belongs to the French pack and must not outlast it.
    EXPECT_EQ(scales.back(), 100);
    EXPECT_EQ(LT(u"りんご"), u"りんご");
}

TEST_F(LanguageTest, FailsWithoutATrace) {
    Start();
    ASSERT_TRUE(SetLanguagePack(u"fr.csv", std::nullopt, true));
    // Each MID(#1,1) stands for the whole of text 1, which has 21 characters, so 1000 of them
    // joined would make 21,000.
    std::string endless = "#1,A text of some length\n#2,=";
    for (int i = 0; i < 1000; ++i)
        endless += "MID(#1,1)";
    // Each entry fails in its own way: broken.csv is malformed and missing.csv isn't in the
    // archive. Among those that bring bytes, one starts at character 9 of the three in "Oui", and
    // one leaves its MID open.
    const std::pair<Text, std::optional<Bytes>> failing[] = {
        {u"https://example.org/endless", Bytes(endless.begin(), endless.end())},
        {u"broken.csv", std::nullopt},
        {u"missing.csv", std::nullopt},
        {u"https://example.org/none", std::nullopt},
        {u"https://example.org/bad", Utf8(u"#1,=MID(#00003,9,9)\n#3,Oui")},
        {u"https://example.org/worse", Utf8(u"#1,=MID(#3")},
        {u"https://example.org/large", Utf8(u"#1,X\n#2000000,Y\n,Z")},
    };
    // A pack is taken whole or not at all. After each failure the language, its texts and the
    // stored choice are still those of fr.csv, and no file of the refused pack remains.
    for (const auto& [name, data] : failing) {
        EXPECT_FALSE(SetLanguagePack(name, data, true)) << name.ToUtf8();
        EXPECT_EQ(GetLanguagePackFile(), u"fr.csv");
        EXPECT_EQ(GetLanguageCode(), u"fr-FR");
        EXPECT_EQ(LT(u"りんご"), u"Pomme");
        EXPECT_EQ(SettingsStore::GetString(PREF_LANG_PACK), u"fr.csv");
        EXPECT_FALSE(Storage::Exists(Storage::MEDIA_DATAFOLDER, CUSTOM_LANG_FILE));
    }
    // Seven attempts fail, but four of them tell the player.
    EXPECT_EQ(shown_.size(), 4u);
}

TEST_F(LanguageTest, KeepsThePlayersOwnPack) {
    Start();
    int asked = 0;
    // Agrees whenever it is asked and counts the questions. The same pack from the same place, set
    // a second time, needs no second question.
    GetHooks().confirm = [&](const Text&, const Text&) { return ++asked > 0; };
    std::vector<Text> page;
    GetHooks().trackPageView = [&](const std::vector<Text>& path) { page = path; };
    const Text location = u"https://example.org/my pack";
    const Bytes pack = Utf8(u"@language,es\n@author,Ana\n#1,Manzana\tb");
    ASSERT_TRUE(SetLanguagePack(location, pack, true));
    ASSERT_TRUE(SetLanguagePack(location, pack, true));
    EXPECT_EQ(asked, 1);
    EXPECT_EQ(page, (std::vector<Text>{u"es", u"Ana", URLEncoder::Encode(location)}));
    EXPECT_EQ(GetCustomLanguagePackLocation(), location);
    EXPECT_EQ(LT(u"りんご"), u"Manzana b");  // a TAB would shift the table's columns

    // No bytes are handed over this time, so the pack has to come from what was stored.
    Start();
    EXPECT_EQ(GetLanguagePackFile(), location);
    EXPECT_EQ(GetLanguageCode(), u"es");
}

TEST(LanguagePack, IsDecodedByItsMark) {
    const Text pack = u"#1,é";
    // Without a mark the bytes are read as UTF-8. A mark is dropped from the text, and FE FF,
    // unlike FF FE, puts the high byte first.
    EXPECT_EQ(DecodePack(Utf8(pack)), pack);
    EXPECT_EQ(DecodePack(Utf8(u"\uFEFF#1,é")), pack);
    EXPECT_EQ(DecodePack(Utf16(pack)), pack);
    EXPECT_EQ(DecodePack(Bytes{0xFE, 0xFF, 0, '#', 0, '1', 0, ',', 0, 0xE9}), pack);
}

TEST(LanguagePack, ReadsPacksAndTemplates) {
    // Blanks round the id go, and the file name is put in lower case. The third comma is the last
    // one that separates, so "Apple, red" stays whole. A line with empty leading fields adds
    // another text to the record above it.
    const LangPackTemplate records = ReadTemplate(u" 5 ,TEXT,3-1&40-2,Apple, red\n,,,Pie\n600,text,0-0,x\n");
    // Records are found by using the id as an index, so the table's size follows from the highest
    // id, not from the two records.
    EXPECT_EQ(records.records.size(), 1024u);
    const LangPackRecord& apple = *records.records[5];
    EXPECT_EQ(apple.From, (std::vector<Text>{u"Apple, red", u"Pie"}));
    EXPECT_EQ(apple.File, u"text");
    EXPECT_EQ(apple.Positions[1].Line, 40);
    // In turn: the text is missing, the id is no number, the position is empty, the id is too
    // high.
    for (const Text& malformed :
         std::vector<Text>{u"1,text,0-0", u"x,text,0-0,a", u"1,text,,a0a", u"1000001,text,0-0,a"})
        EXPECT_THROW(ReadTemplate(malformed), Exception) << malformed.ToUtf8();

    const LangPackRecords pack =
        ReadLangPackRecords(u"\"#00002\",\"a, \"\"b\"\"\"\r\n,c\n\nno comma\n#x,ignored\n#1,\"");
    // The outer quotes are taken off, but doubled ones inside stay doubled at this stage. Lines
    // without a comma or with an id that is no number are passed over.
    EXPECT_EQ(*pack[2]->To, (std::vector<Text>{u"a, \"\"b\"\"", u"c"}));
    // A single quote isn't a pair, so it is part of the text.
    EXPECT_EQ(*pack[1]->To, std::vector<Text>{u"\""});
}

TEST_F(LanguageTest, ResolvesReferencesAndTags) {
    Package(u"language_pack_template_en.txt",
            Utf8(u"1,text,0-0,a\n2,text,0-1,b\n3,text,0-2,<po=c>c</po>\n4,text,0-3,d\n,,,e\n5,text,0-5,f\n"));
    Start();
    const auto read = [](const Text& pack, int id) {
        // The second pack fills in what the first one lacks: text 5 comes from it, while text 1
        // stays "Strawberry Cake". The texts are returned by value, as nothing here holds on to
        // the pack.
        return *ReadLanguagePack(Utf8(pack), Utf8(u"#5,partial\n#1,partial"))->records[id]->To;
    };
    const Text berry = u"#1,Strawberry Cake\n";
    // MID counts from 1. A negative length drops characters from the end, so (1,-5) leaves 10 of
    // the 15 in "Strawberry Cake"; a negative start takes the last ones, so -4 gives "Cake".
    const struct {
        Text lines;
        int id;
        std::vector<Text> result;
    } cases[] = {
        {u"#2,=#00001", 2, {u"Strawberry Cake"}},
        {u"#2,\"=MID(#00001,1,-5)&' Tart'\"", 2, {u"Strawberry Tart"}},
        {u"#2,=mid(#1,-4)", 2, {u"Cake"}},
        {u"#2,\"=MID(#00001,2,3)\"\n,=#plain", 2, {u"tra", u"=#plain"}},
        {u"#2,=#4\n#4,=MID(#1,-4)", 2, {u"Cake"}},
        {u"#3,x", 3, {u"<po=c>x</po>"}},
        {u"#3,<po=c><po=c>\"\"x\"\"</po>", 3, {u"<po=c>\"x\"</po>"}},
        {u"#7,no record\n,still none", 5, {u"partial"}},
    };
    // References may point to a later line, and "=#plain", which names no id, stays as it is. Tags
    // of the template are put round a text that lacks them but not doubled, and id 7, which the
    // template doesn't have, is ignored.
    for (const auto& each : cases)
        EXPECT_EQ(read(berry + each.lines, each.id), each.result) << each.lines.ToUtf8();
    // The lengths double from text to text: 4000, 8000, then 16,000 characters.
    const Text doubling = u"#2,\"=MID(#1,1,4000)MID(#1,1,4000)\"\n#4,\"=MID(#2,1,8000)MID(#2,1,8000)\"";
    EXPECT_THROW(read(Concat(u"#1,", std::u16string(4000, u'a'), u"\n", doubling), 4), Exception);

    const auto pack = ReadLanguagePack(Utf8(u"@language,zh-hk\n@title,\n#1,X\n,Y\n#4,Z"), std::nullopt);
    // An empty title is replaced by the language code, whose region is put in capitals.
    EXPECT_EQ(pack->title, u"zh-HK");
    EXPECT_EQ(pack->folders, (std::vector<Text>{u"zh-HK", u"zh-TW", u"zh"}));
    const LangPackFormats formats = {{u"text", {}}};
    // Positions count in the original columns. X and Y both take the place of A, B and C have no
    // translation here, and text 4 covers the two columns D and E, which the single Z replaces.
    // The file is recognised without its folder and whatever its case.
    EXPECT_EQ(pack->Convert(u"english.lproj/Text.txt", Utf8(u"A\tB\tC\tD\tE\tF\nA"), formats),
              Utf8(u"X\tY\tB\tC\tZ\tF\nA"));
    EXPECT_EQ(pack->Convert(u"text.csv", Utf8(u"A"), formats), Utf8(u"A"));
    // Text 4 belongs in column 3, which this line doesn't have.
    EXPECT_THROW(pack->Convert(u"text.txt", Utf8(u"A\tB"), formats), Exception);
}

TEST_F(LanguageTest, MeasuresTheFontScale) {
    Package(u"language_pack_template_en.txt", Utf8(Concat(u"1,text,0-0,", std::u16string(50, u'a'))));
    Start();
    // The English text is 50 wide. At 60 the scale is 50 * 100 / 60 = 83; at 90 it would be 55 but
    // stops at 75. An empty translation leaves 100.
    const std::pair<int, int> cases[] = {{50, 100}, {60, 83}, {90, 75}, {0, 100}};
    GetHooks().stringWidth = [](const Text& text) { return text.Length(); };
    for (const auto& [length, scale] : cases) {
        const Text translation{std::u16string(length, u'b')};
        EXPECT_EQ(ReadLanguagePack(Utf8(Concat(u"@scale,AUTO\n#1,", translation)), std::nullopt)->scale,
                  scale)
            << length;
    }
    std::vector<Text> measuredIn;
    GetHooks().stringWidth = [&](const Text&) { return measuredIn.push_back(GetLanguageCode()), 1; };
    ReadLanguagePack(Utf8(u"@language,hi\n@scale,AUTO\n#1,b"), std::nullopt);
    // Both texts are measured while the pack's own language is set; afterwards the former one is
    // back.
    EXPECT_EQ(measuredIn, std::vector<Text>(2, u"hi"));
    EXPECT_EQ(GetLanguageCode(), u"ja-JP");
    // The lower limit of 75 applies to AUTO, not to a scale that the pack states.
    EXPECT_EQ(ReadLanguagePack(Utf8(u"@language,th\n@scale,1"), std::nullopt)->scale, 1);
    EXPECT_EQ(ReadLanguagePack(Utf8(u"@scale,big"), std::nullopt)->scale, 100);
}

TEST(LanguagePack, DescribesAPack) {
    const LanguagePackInfo info = GetLanguagePackInfo(Utf8(
        u"\"@Title\",\"x\"\r\n\"@language\",\"ko_!\"\r\n@version,1.05 - Do not change\r\n#1,a\r\n@scale,3"));
    EXPECT_EQ(info.Title, u"한국어");
    EXPECT_EQ(info.Code, u"ko");
    EXPECT_EQ(info.Version, u"1.05");
    // Reading stops at the first text, so a setting below it isn't found. An empty line, as in the
    // last check, ends the header too.
    EXPECT_EQ(info.Scale, nullptr);
    EXPECT_EQ(info.Author, u"Tarvexsoft");
    EXPECT_EQ(GetLanguagePackInfo(Utf8(u"@version,1\r\n\r\n@scale,3")).Scale, nullptr);
}

TEST_F(LanguageTest, MakesAPackForTranslators) {
    Package(u"language_pack_template_ja.txt",
            Utf8(u"1,item,0-0,ポーション1\n2,item,0-1,ポーション2\n3,item,0-2,勇者\n4,item,0-3,勇者\n"
                 u"5,item,0-4,<po=c>a\"b</po>\n6,lib.language,0-0,有償\n,,,2\n7,item,0-5,<po=c></"
                 u"po>\n,,,gone\n8,item,0-6,りんご\n"));
    JarWriter archive;
    // The old template ties id 9 to りんご, so the old translation can move to id 8, which now has
    // that text.
    archive.Add(u"old/language_pack_template_ja.txt", Utf8(u"9,item,0-0,りんご\n"));
    archive.Add(u"old/pack_ja.csv",
                Utf16(u"\"@title\",\"にほんご\"\n\"@language\",\"ja\"\n\"#00009\",\"林檎\""));
    Package(u"language.dat", archive.Build());
    Start();
    Config::OUTPUT_CSV_NAME = u"Sample Game";
    const LanguagePackTemplate pack = MakeLangPackTemplate(true, 115, true);
    EXPECT_EQ(pack.file, u"SampleGame_ja.csv");
    const Text header =
        Concat(u"\"@title\",\"にほんご\"\n\"@language\",\"ja\"\n\"@scale\",\"auto\"\n\"@appli\",\"",
               Config::PID, u" - Do not change\"\n\"@version\",\"1.15 - Do not change\"\n\"@author\",\"\"");
    // Text 2 differs from text 1 in its last character, so it becomes a reference plus '2'; text 4
    // repeats text 3 and refers to it. Text 5 loses its tags and has its quote doubled. Texts 6
    // and 7 are left out.
    EXPECT_EQ(pack.orgData, header +
                                u"\n\"#00001\",\"ポーション1\"\n\"#00002\",\"=MID(#00001,1,-1)&'2'\""
                                u"\n\"#00003\",\"勇者\"\n\"#00004\",\"=#00003\"\n\"#00005\",\"a\"\"b\"");
    // Text 8 has a translation to carry over, so it stands here and not among the originals.
    EXPECT_EQ(pack.copyData, header + u"\n\"#00008\",\"林檎\"");
}

TEST(LanguageConfig, ReadsSections) {
    const auto restore = std::pair(Config::LANGUAGE, Config::LANG_EN_ENABLE);
    const Finally back([&] { std::tie(Config::LANGUAGE, Config::LANG_EN_ENABLE) = restore; });
    Config::LANGUAGE = 1;
    LanguageConfig config;
    // The section for English replaces the general flag, while the one for ja isn't read at all,
    // or "nonsense" would throw.
    config.Load(
        Utf8(u"; comment\r\n[ Config ]\nversion = 3\n[Global Settings]\nflag=create\n"
             u"[Global Settings:en]\nflag=Switch | CREATE\n[Language Settings ja]\nnonsense\n"
             u"[Language Settings]\ncode=zh\npriority=3\ncode=!de\nflag=switch\ncode=zh-TW"));
    EXPECT_EQ(config.version_, 3);
    const struct {
        Text code;
        int priority, flag;
    } cases[] = {
        {u"zh-TW", 0, LanguageConfig::Switch | LanguageConfig::Create},
        {u"zh-HK", 303, LanguageConfig::Switch | LanguageConfig::Create},
        {u"de", 1, LanguageConfig::Disable | LanguageConfig::Switch},
        {u"en", 0, LanguageConfig::Switch | LanguageConfig::Create},
    };
    // zh-HK has no entry and takes that of zh. zh-TW has its own, so the priority of 3 doesn't
    // reach it, and "!" adds Disable to German's own flag.
    for (const auto& each : cases) {
        const LanguageConfig::Settings settings = config.GetLanguageSettings(each.code);
        EXPECT_EQ(settings.priority_, each.priority) << each.code.ToUtf8();
        EXPECT_EQ(settings.flag_, each.flag) << each.code.ToUtf8();
    }
    // A version that is no number, an unknown flag, and a setting that comes before its code.
    for (const Text& malformed : std::vector<Text>{u"[config]\nversion=x", u"[global settings]\nflag=fly",
                                                   u"[language settings]\nflag=switch"})
        EXPECT_THROW(config.Load(Utf8(malformed)), Exception) << malformed.ToUtf8();

    config = {};
    config.enable_ = true;
    EXPECT_EQ(config.GetLanguageSettings(u"ja").priority_, 100);
    Config::LANGUAGE = 0;
    // The same config answers differently once LANGUAGE changes, so the priority is worked out at
    // the call.
    EXPECT_EQ(config.GetLanguageSettings(u"ja").priority_, 200);
    EXPECT_TRUE(config.GetLanguageSettings(u"fr").Check(LanguageConfig::Disable));
}

TEST_F(LanguageTest, TellsOfNewLanguages) {
    int drawn = 0;
    GetHooks().drawNewText = [&](Graphics&, float, float, int, float) { ++drawn; };
    const auto isShown = [&] {
        alignas(8) static char canvas[8];
        const int before = drawn;
        DrawNewLanguage(reinterpret_cast<Graphics&>(canvas), 0, 0);
        return drawn > before;
    };
    SetNewLanguageState(0);
    Start();
    EXPECT_TRUE(isShown());
    SaveNewLanguage();
    EXPECT_FALSE(isShown());
    // With the state set back, the saved languages alone decide: the same offer stays quiet, and
    // the mark returns once Italian and Spanish join it.
    SetNewLanguageState(0);
    Start();
    EXPECT_FALSE(isShown());
    Package(u"language.dat",
            Archive({{u"fr.csv", French()}, {u"it.csv", u"@language,it"}, {u"es.csv", u"@language,es"}}));
    SetNewLanguageState(0);
    Start();
    EXPECT_TRUE(isShown());
}

TEST_F(LanguageTest, SpeaksEnglishWhereItLacksThePlayersLanguage) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");  // the locale is asked once a process
    // Runs in a process of its own, and the exit code tells which stage failed: 1 for the English
    // start, 2 for the choice of Japanese.
    const auto run = [this] {
        setenv("LANG", "fi_FI.UTF-8", 1);
        Start();
        // The second text has no translation, but its colour tag still comes back in lower case.
        if (LT(u"りんご") != u"Apple" || LT(u"<co=FF0000>?") != u"<co=ff0000>?") std::_Exit(1);
        SetLanguagePack(TARVEX_JAPANESE, std::nullopt, true);
        // The choice has to last beyond the first launch after it.
        for (int start = 0; start < 2; start++) {
            Start();
            if (LT(u"りんご") != u"りんご") std::_Exit(2);
        }
        std::_Exit(0);
    };
    // The pattern also demands that nothing is written to the error output.
    EXPECT_EXIT(run(), testing::ExitedWithCode(0), "^$") << "and keeps the one that the player chooses";
}

TEST_F(LanguageTest, RefusesWhatItCannotShow) {
    const Temporarily off(Config::LANG_HI_ENABLE, false);
    // Hindi is switched off above, which has to catch the code with a region as well as the bare
    // one.
    Package(u"language.dat", Archive({{u"a.csv", u"@language,hi"}, {u"b.csv", u"@language,hi-IN"}}));
    Start();
    EXPECT_EQ(GetSystemLanguagePackFiles().size(), 2u) << "Japanese and English";
    EXPECT_FALSE(SetLanguagePack(u"https://example.org/hindi", Utf8(u"@language,hi-IN\n#1,x"), true));
    EXPECT_EQ(shown_, std::vector<Text>{u"This game can't show texts in that language."});
}

}  // namespace
}  // namespace tarvex::Language
