/*
 * Gives each language test a game folder of its own, with Japanese texts and their translations.
 * The constructor resets the settings and hooks and writes a default set of packages; a test may
 * replace some of them with Package before it calls Start, which opens the assets and sets up the
 * language code. Calling Start again plays the next launch: static state is built anew, while the
 * data folder and the stored settings stay.
 */
#pragma once

#include "base/io/JarWriter.h"
#include "base/io/Storage.h"
#include "base/port/Config.h"
#include "base/port/strings/JString.h"
#include "base/text/LanguageHooks.h"
#include "base/text/LanguageSelection.h"
#include "host/Assets.h"
#include "host/Files.h"
#include "host/Settings.h"
#include "tests/support/PrintText.h"
#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>

namespace tarvex::Language {

using Files = std::vector<std::pair<Text, Text>>;

inline Bytes Utf8(const Text& text) {
    return StringEx::GetBytes(text);
}

inline Bytes Archive(const Files& files) {
    JarWriter archive;
    for (const auto& [name, content] : files)
        archive.Add(name, Utf8(content));
    return archive.Build();
}

/// A small game with an English and a French translation on a Japanese device.
class LanguageTest : public testing::Test {
  protected:
    LanguageTest() {
        Config::DEBUG = Config::PRINT = Config::ENGINE_EDITOR = false;
        Config::LANGUAGE = -1;
        host::files::OpenDataFolder((folder_.Path() / "data").string());
        host::settings::Open();
        // The hooks are global and may still hold references to local variables of an earlier
        // test.
        GetHooks() = {};
        GetHooks().showInfo = [this](const Text&, const Text& message) { shown_.push_back(message); };

        Package(
            u"xls.dat",
            Archive({{u"english.lproj/text.txt", u"りんご\tApple\n値段は<0>円\tPrice: \\<0>\nみかん\tOrange"},
                     {u"english.lproj/softkey.txt", u"買う\tBuy"}}));
        // fr.csv covers ids 1 to 3 and leaves out 4, so a test can see the English text come
        // through.
        Package(u"language.dat", Archive({{u"config.inf", u"[Global Settings]\nflag=switch"},
                                          {u"fr.csv", French()},
                                          {u"broken.csv", u"\"@language\",\"de\"\n#99999,x"},
                                          {u"sub/ko.csv", u"\"@language\",\"ko\""}}));
        Package(u"language_pack_format.txt", Utf8(u"text,10,9\n"));
        Package(u"language_pack_template_en.txt",
                Utf8(u"1,text,0-1,Apple\n2,text,1-1,Price: "
                     u"\\<0>\n3,lib.language,0-0,Yes\n4,lib.language,1-0,No\n"));
        Package(u"language_pack_template_ja.txt", Utf8(u"1,text,0-1,りんご\n2,text,1-1,値段は<0>円\n3,lib."
                                                       u"language,0-0,はい\n4,lib.language,1-0,いいえ\n"));
    }

    static Text French() {
        // A backslash doesn't escape the quote behind it: the text of #00002 ends with the
        // backslash, which LT shows as ¥.
        return u"\"@title\",\"Français\"\n\"@language\",\"fr-fr\"\n\"@scale\",\"90%\"\n"
               u"\"#00001\",\"Pomme\"\n\"#00002\",\"Prix : <0> \\\"\n\"#00003\",\"Oui\"";
    }

    void Package(const Text& name, const Bytes& content) {
        host::files::Write((folder_.Path() / "content/Data" / name.ToUtf8()).string(), content);
    }
    void Start() {
        host::assets::Open((folder_.Path() / "content").string());
        InitStaticFields();
        Init();
    }

    support::TempFolder folder_;
    std::vector<Text> shown_;
};

}  // namespace tarvex::Language
