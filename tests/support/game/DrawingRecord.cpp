/*
 * Collects the texts that the game draws and lays out, and the faults found in them. The
 * constructor hooks the record into the log and into DrawingWatch, whose callbacks find it through
 * the static current_, so only one record can listen at a time. OnText gathers the letters and
 * judges each new text; the Take methods hand over what has gathered and start afresh.
 */
#include "tests/support/game/DrawingRecord.h"

#include "base/app/forms/FormManagerBase.h"
#include "base/graphics/DrawingWatch.h"
#include "base/text/TypedText.h"
#include "game/screens/base/MyFormBase.h"
#include "game/store/goals/MiddleWindowManager.h"

#include <algorithm>

namespace support {
namespace {

/// Kana, wide and narrow, and kanji; not the dot and the marks that other languages borrow.
bool IsJapaneseLetter(char16_t c) {
    // The first range stops at U+30FA, just before the middle dot and the long mark.
    return (c >= u'ぁ' && c <= u'ヺ') || (c >= 0x4E00 && c <= 0x9FFF) || (c >= u'ｦ' && c <= u'ﾝ');
}

bool HasPlaceholder(std::u16string_view text) {
    // Finds a single digit only: "<0>" counts, "<10>" does not.
    for (std::size_t i = 0; i + 2 < text.size(); ++i) {
        if (text[i] == u'<' && text[i + 1] >= u'0' && text[i + 1] <= u'9' && text[i + 2] == u'>') return true;
    }
    return false;
}

/// Such as 15334; a date, a version, a file's number like 0001 or the random name of a test's folder is none.
bool HasNumberWithoutCommas(std::u16string_view text) {
    if (text.find(u"/game-test-") != text.npos) return false;
    const auto isPartOf = [&](std::size_t i) {
        return i < text.size() && (text[i] == u'/' || text[i] == u'.');
    };
    const auto isDigit = [](char16_t c) { return c >= u'0' && c <= u'9'; };
    for (std::size_t i = 0; i < text.size(); ++i) {
        const std::size_t start = i;
        while (i < text.size() && isDigit(text[i]))
            ++i;
        // Four digits or more count, so 999 passes and 1000 does not; "15,334" falls into runs of
        // two and three. At the start of the text start - 1 wraps round to the largest value,
        // which isPartOf turns down by its check of the size.
        if (i - start > 3 && text[start] != u'0' && !isPartOf(i) && !isPartOf(start - 1)) return true;
    }
    return false;
}

/// Some screens write a few of their numbers in plain digits: so does the season's report.
bool MayLackCommas() {
    constexpr std::u16string_view kScreens[] = {
        u"SubFormAchievement",       u"SubFormClerkCard",           u"SubFormItemList", u"SubFormLevelUp",
        u"SubFormMarzelItemConfirm", u"SubFormProductSalesRanking", u"SubFormSlot",     u"SubFormUseItem"};
    // The text does not tell which screen drew it, so one open form from the list excuses them
    // all.
    if (game::MiddleWindowManager::Ch_DrawMiddleWindow()) return true;
    const auto& forms = port::Checked(tarvex::FormManagerBase::GetInstance());
    for (int i = 0; i < forms.GetFormsNum(); ++i) {
        const port::Text name = forms.GetForm(i)->ClassName();
        if (std::ranges::count(kScreens, std::u16string_view(name)) > 0) return true;
    }
    return false;
}

}  // namespace

DrawingRecord::DrawingRecord() {
    // Set before the callbacks, which use it, and reset after them in the destructor.
    current_ = this;
    tarvex::Log::SetListener(this);
    tarvex::DrawingWatch::OnText = [](const port::Text& text) { current_->OnText(text); };
    tarvex::DrawingWatch::OnLayout = [](const port::Text& text) { current_->laidOut_.insert(text); };
    tarvex::DrawingWatch::OnFault = [](const port::Text& what) { current_->faults_.insert(what.ToUtf8()); };
}

DrawingRecord::~DrawingRecord() {
    tarvex::Log::SetListener(nullptr);
    tarvex::DrawingWatch::OnText = tarvex::DrawingWatch::OnLayout = tarvex::DrawingWatch::OnFault = nullptr;
    current_ = nullptr;
}

void DrawingRecord::OnText(const port::Text& drawn) {
    const port::Text text = tarvex::WithoutTypedMarks(drawn);
    const std::u16string_view letters = text;
    // Added before the check for repeats, so a text drawn twice has its letters here twice.
    letters_ += letters;
    if (!judged_.insert(text).second) return;
    if (HasPlaceholder(letters)) faults_.insert("a placeholder is left: " + text.ToUtf8());
    if (HasNumberWithoutCommas(letters) && !MayLackCommas())
        faults_.insert("a number lacks its commas: " + text.ToUtf8());
    if (!game::MyFormBase::Jp() && std::ranges::any_of(letters, IsJapaneseLetter))
        faults_.insert("not translated: " + text.ToUtf8());
}

port::Text DrawingRecord::TakeLetters() {
    return port::Text(std::exchange(letters_, {}));
}

std::set<port::Text> DrawingRecord::TakeLaidOut() {
    const auto texts = std::exchange(laidOut_, {});
    return {texts.begin(), texts.end()};
}

std::set<std::string> DrawingRecord::TakeFaults() {
    // Forgotten along with the faults, so a text that is still wrong is reported again when it is
    // next drawn.
    judged_.clear();
    return std::exchange(faults_, {});
}

}  // namespace support
