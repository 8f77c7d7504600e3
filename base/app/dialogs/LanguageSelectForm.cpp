/*
 * Lets the player pick a language from a list, in one column or, with more than six entries, in
 * two. Two positions are kept apart: index_ is the language in use and select_ the one the cursor
 * is on. Update moves the cursor and leaves with the chosen index as text in results_, or with
 * results_ cleared when the player goes back. Draw lays out the cells for the screen's size and
 * registers a touch area for each, which OnTouchEvent passes on. In a debug build of the editor a
 * soft label also writes translation tables to disk.
 */
#include "base/app/dialogs/LanguageSelectForm.h"

#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/port/time/JCalendar.h"
#include "base/resources/Image.h"
#include "base/resources/Tarvexlib.h"
#include "host/Files.h"
#include "host/Web.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace tarvex {

// The size is read from langs_, as the parameter has been moved from by then; langs_ must
// therefore be declared before draw2rows_.
LanguageSelectForm::LanguageSelectForm(std::vector<Text> languages, int index, Text customPackLocation)
    : LibraryFormBase(FORMID_LANGUAGESELECT),
      langs_(std::move(languages)),
      index_(index),
      location_(std::move(customPackLocation)),
      draw2rows_(langs_.size() > 6) {
    select_ = index;
    if (Config::PRINT)
        Log::Info(Concat(u"langs_.Length = ", langs_.size(), u"    draw2rows_[", draw2rows_, u"]"));
}

bool LanguageSelectForm::Init() {
    LibraryFormBase::Init();
    frame_ = 0;
    SetSoftLabel(Config::DEBUG && Config::ENGINE_EDITOR ? Text(u"CSV出力") : Text(u""), u"戻る");
    return true;
}

bool LanguageSelectForm::Update() {
    LibraryFormBase::Update();
    frame_ = (frame_ + 1) % FRAME_MAX;
    const int count = static_cast<int>(langs_.size());
    if (count > 0 && !draw2rows_) {
        MoveSelect(Canvas::KEY_UP, -1, count);
        MoveSelect(Canvas::KEY_DOWN, 1, count);
    } else if (count > 0) {
        // Cells are numbered row by row, so up and down step by 2 and left and right by 1. The
        // first key that reports a move ends the chain, which rules out two moves in one frame.
        MoveSelect(Canvas::KEY_UP, -2, count) || MoveSelect(Canvas::KEY_DOWN, 2, count) ||
            MoveSelect(Canvas::KEY_LEFT, -1, count) || MoveSelect(Canvas::KEY_RIGHT, 1, count);
    }
    // With an empty list there is no index to return; going back remains possible.
    if (count > 0 && Canvas::GetInstance().CheckKeyPulse(Canvas::KEY_SELECT)) {
        results_[0] = ToText(select_);
        Pop();
    } else if (IsPushSoftLabel(u"CSV出力")) {
        CreateLangPack();
    } else if (IsPushSoftLabel(u"戻る")) {
        // Cleared results tell the caller that nothing was chosen.
        results_ = {};
        Pop();
    }
    return true;
}

void LanguageSelectForm::CreateLangPack() const {
    // These are translated from Japanese, all others from English.
    struct Source {
        Text language, suffix;
    };
    static const Source kJapanese[] = {
        {u"日本語", u"_ja"}, {u"中文(简体)", u"_SC"}, {u"中文(繁體)", u"_TC"}, {u"한국어", u"_ko"}};
    // Looks up the language in use, not the one under the cursor.
    const auto source = std::ranges::find(kJapanese, port::At(langs_, index_), &Source::language);
    const bool japanese = source != std::end(kJapanese);
    const JCalendar today = JCalendar::GetInstance();
    // Year and month in one number: 2024 with a MONTH value of 5 gives 202405.
    const int version = today.Get(JCalendar::YEAR) * 100 + today.Get(JCalendar::MONTH);
    const Language::LanguagePackTemplate pack = Language::MakeLangPackTemplate(japanese, version, true);

    constexpr std::string_view kFolder = "../../Localize/";
    const auto write = [&](const Text& name, const Text& table) {
        // Tables come with plain line feeds and are written as UTF-8 with CR LF.
        host::files::Write(std::string(kFolder) + name.ToUtf8(), table.Replace(u"\n", u"\r\n").ToUtf8());
    };
    // For 한국어 the "_ja" in the name becomes "_ko". The suffix may be read just when japanese is
    // true, since source otherwise points past the table.
    const Text file = japanese ? pack.file.Replace(u"_ja", source->suffix) : pack.file;
    // With a copy there are two files: "x.csv" becomes "x(org).csv" and "x(cpy).csv". A name
    // without a dot is kept whole before the suffix.
    if (pack.copyData) {
        const int dot = file.LastIndexOf(u'.');
        const Text name = dot < 0 ? file : file.Substring(0, dot);
        write(name + u"(org).csv", pack.orgData);
        write(name + u"(cpy).csv", pack.copyData);
    } else {
        write(file, pack.orgData);
    }
    host::web::OpenFolder(kFolder);
    Log::Info(Concat(u"outputCSV[", Text::FromUtf8(kFolder), u"]"));
}

bool LanguageSelectForm::OnTouchEvent(TouchEvent& e) {
    // A touch may lie on no component at all, hence the test for null. The return value is false
    // even for a touch that was passed on.
    if (e.component && e.component->id == ID_DLGCMD) OnTouchDlgCmd(e.type, e.component->value, e);
    return false;
}

void LanguageSelectForm::Draw(Graphics& g) {
    LibraryFormBase::Draw(g);
    g.PushOrigin(0, 0, false);
    const Finally pop([&] { g.PopOrigin(); });
    FillScreen(g, 128);

    const Size screen = AreaSize(g);
    const int count = static_cast<int>(langs_.size());
    int cell = 150, width = 152, row = 28, rows = count;
    float scale = 1;
    if (draw2rows_) {
        // An odd count needs one more row: seven languages take (7 + 1) / 2 = 4 rows, so the
        // window is 4 * 26 + 24 = 128 high.
        width = 302, row = 26, rows = (count + 1) / 2;
        if (screen.Width < 400 && screen.Width > screen.Height) {
            scale = 0.75f;
        } else if (screen.Width - 16 < width) {
            width = screen.Width - 16;
            cell = (screen.Width - 18) / 2;
        }
    }
    const int height = rows * row + 24;

    // A small screen that lies on its side shows all of it smaller; then the list counts from its own corner.
    int x = screen.Width / 2 - width / 2, y = screen.Height / 2 - height / 2;
    int cornerX = 0, cornerY = 0;
    const bool small = scale != 1;
    if (small) {
        const auto shrunk = [&](int start, int size) {
            return ToInt(static_cast<float>(start) + static_cast<float>(size) / 2 * (1 - scale));
        };
        // Uses x and y before they are set to 0. On a screen 320 wide, x = 160 - 151 = 9 gives
        // cornerX = 9 + 160 * 0.25 = 49.
        cornerX = shrunk(x, screen.Width), cornerY = shrunk(y, screen.Height);
        x = y = 0;
        g.PushMatrix(Matrix::Scale(scale, scale));
        g.BeginLocalCoordination(static_cast<float>(cornerX), static_cast<float>(cornerY));
    }
    // Undoes both steps in reverse order. Being declared after pop, it runs before the origin is
    // popped.
    const Finally end([&] {
        if (!small) return;
        g.EndLocalCoordination();
        g.PopMatrix();
    });

    Tarvexlib::DrawWindow(g, static_cast<float>(x), static_cast<float>(y), static_cast<float>(width),
                          static_cast<float>(height));
    DrawTitle(g, Concat(u"Select Language(", langs_.size(), u")"), x + width / 2, y);
    for (int i = 0; i < count; ++i) {
        const int line = draw2rows_ ? i / 2 : i;
        const int cellX = x + (draw2rows_ && i % 2 == 1 ? width / 2 : 0), cellY = y + 24 + line * row;
        DrawEntry(g, i, cellX, cellY, cell, row);
        const auto scaled = [scale](int units) { return ToInt(scale * static_cast<float>(units)); };
        // Touch areas are given in screen coordinates, so scale and corner are worked in by hand.
        // At full size the scale is 1 and the corner 0, and the cell's own numbers remain.
        AddTouch(ID_DLGCMD, cornerX + scaled(cellX), cornerY + scaled(cellY), scaled(cell), scaled(row),
                 Tv(VALUE_SELECT, i), nullptr);
    }
}

void LanguageSelectForm::DrawEntry(Graphics& g, int i, int x, int y, int width, int height) {
    using Tarvexlib::Bar;
    const auto bar = [&](Bar kind, int inset) {
        Tarvexlib::DrawBar(g, static_cast<float>(x + inset), static_cast<float>(y + inset - 10),
                           static_cast<float>(width - 2 * inset), kind);
    };
    // The order matters: the entry in use that is also selected gets both bars, with the selected
    // one, inset by 2 more, painted on top.
    if (i == index_) bar(Bar::InUse, 14);
    if (i == select_) {
        bar(Bar::Selected, 16);
    } else if (i != index_) {
        bar(Bar::Normal, 16);
    }
    DrawLanguageTitle(g, langs_[static_cast<std::size_t>(i)], x, y, width, height, i == select_);
}

void LanguageSelectForm::DrawLanguageTitle(Graphics& g, const Text& title, int x, int y, int width,
                                           int height, bool selected) {
    // Few fonts can show these two.
    struct Picture {
        Text title, plain;
        int y;
    };
    static const Picture kPictures[] = {{u"ไทย", u"Thai", 210}, {u"हिंदी", u"Hindi", 252}};
    const auto picture = std::ranges::find(kPictures, title, &Picture::title);
    const bool hasPicture = picture != std::end(kPictures);
    const Ref<Image> titles = hasPicture ? Tarvexlib::GetImage(Tarvexlib::LANGUAGE_TITLES) : nullptr;
    if (!titles) {
        // Without the image, the two pictured languages fall back to their names in Latin letters;
        // other titles are written as they are.
        DrawCaption(g, hasPicture ? picture->plain : title, x + 20, y + 4, width - 40, height - 8, selected);
        return;
    }
    g.PushMatrix(Matrix::Scale(0.333f, 0.333f));
    const Finally pop([&] { g.PopMatrix(); });
    // The scaling makes the 152 wide picture about 50.7 wide, and 25.33 is half of that. Pictures
    // look the same whether selected or not.
    g.DrawImage(titles, static_cast<float>(width / 2 + x) - 25.333334f, static_cast<float>(y + 7), 104,
                picture->y, 152, 42);
}

}  // namespace tarvex
