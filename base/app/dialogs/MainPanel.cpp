/*
 * Runs the name panel from the first text to the accepted one. Init builds the parts, a Show opens
 * the panel either in a waiting loop or with a callback, and ComponentAction leads the decide
 * button to Confirm. Confirm lets Check judge the cleaned text, then either ends or explains the
 * refusal, after which the panel opens again. End leaves the answer in result_ for the waiting
 * Show and hands it to the callback of the other.
 */
#include "base/app/dialogs/MainPanel.h"

#include "base/app/IApplication.h"
#include "base/app/dialogs/Dialog.h"
#include "base/app/dialogs/TextField.h"
#include "base/graphics/Font.h"
#include "base/input/Canvas.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/text/Language.h"

#include <algorithm>
#include <string>
#include <utility>

namespace tarvex {
namespace {

constexpr char16_t kEndMark = u'\b';
constexpr std::int64_t kPanelGuardMs = 100;
constexpr int kMostCells = 4;  // for the width of one "w"

bool IsBlank(char16_t c) {
    return c == u' ' || c == 0x00A0 || c == 0x1680 || (c >= 0x2000 && c <= 0x200A) || c == 0x202F ||
           c == 0x205F || c == 0x3000;
}

Text WithoutEndMarks(Text text) {
    while (!text.IsEmpty() && text[text.Length() - 1] == kEndMark) {
        text = text.Substring(0, text.Length() - 1);
    }
    return text;
}

}  // namespace

void MainPanel::Init(const Text& label, const Text& defaultText, int maxLength, int inputMode,
                     const Text& itemName) {
    maxLength_ = maxLength;
    originalText_ = defaultText;
    inputMode_ = inputMode;
    if (itemName) itemName_ = itemName;
    // For these modes, what SetEndMark or SetTrim set before Init is overwritten here, so such
    // calls belong after it.
    if (inputMode != TextBox::KANA) {
        endMark_ = false;
        trim_ = true;
    }
    maxWidth_ = GetStringWidth(Text(std::u16string(static_cast<std::size_t>(std::max(maxLength, 0)), u'w')));

    Text placed = defaultText;
    if (!Language::Japanese()) {
        int fits = 0;
        while (fits < placed.Length() && GetStringWidth(placed.Substring(0, fits + 1)) <= maxWidth_) {
            ++fits;
        }
        if (fits > 0 && (placed[fits - 1] & 0xFC00) == 0xD800) --fits;  // not half a character
        placed = placed.Substring(0, fits);
    }

    lbl1 = Make<Label>(label);
    txtBox = Make<TextBox>(placed);
    txtBox->SetInputMode(inputMode);
    txtBox->SetMaxLength(maxLength);
    btn = Make<Button>(u"決定");
    btn2 = Make<Button>(u"戻る");
    // Read back from the box after its limits are set, so that Confirm compares like with like and
    // can tell an untouched text, even one that was cut above.
    defaultText_ = txtBox->GetText();
    for (const Ref<Component>& part :
         {Ref<Component>(lbl1), Ref<Component>(txtBox), Ref<Component>(btn), Ref<Component>(btn2)}) {
        Add(part);
    }
}

int MainPanel::GetStringWidth(const Text& str) {
    // The small addition keeps a sum that float error left at 11.995 from being cut to 11.
    return ToInt(Font().PlainWidth(str) + 0.01f);
}

Text MainPanel::Show(Canvas& /*canvas*/) {
    // Set for the time of the loop, so that ComponentAction and Confirm leave reopening the panel
    // to it.
    const Temporarily blocking(blocking_, true);
    end_ = false;
    while (!end_) {
        FepPanel::Show();
        if (!end_) IApplication::Sleep(1);
    }
    return result_;
}

void MainPanel::Show(Canvas& canvas, OnFinishMethod onFinishMethod) {
    bkSoftLabels_ = {canvas.GetSoftLabel(0), canvas.GetSoftLabel(1), canvas.GetSoftLabel(2),
                     canvas.GetSoftLabel(3)};
    canvas.SetSoftLabel(u"", u"", nullptr, nullptr);
    canvas.UpdateSoftLabel();
    onFinishMethod_ = std::move(onFinishMethod);
    end_ = false;
    Start();
}

void MainPanel::ComponentAction(const Ref<Component>& c, int type, int /*param*/) {
    if (type == BUTTON_PRESSED && c == btn2) {
        // The touch that closed the panel doesn't reach the screen below.
        Canvas::GetInstance().SetInputGuard(kPanelGuardMs);
        End(nullptr);
    } else if (type == BUTTON_PRESSED && c == btn) {
        Confirm();
    } else if (!blocking_) {
        Start();
    }
}

void MainPanel::Confirm() {
    Text s = WithoutInvisible(txtBox->GetText());
    if (trim_) s = s.Trim();
    const Text refusal = Check(s);
    if (!refusal) {
        // An untouched text returns as the caller gave it, uncut and without a new mark; Bob typed
        // over Ann returns as Bob plus U+0008. With marks off, those at the end of the original go
        // too.
        const Text result = s == defaultText_ ? originalText_ : Concat(s, kEndMark);
        End(endMark_ ? result : WithoutEndMarks(result));
        return;
    }
    const auto dialog = Make<Dialog>(Dialog::DIALOG_WARNING, u"ﾒｯｾｰｼﾞ");
    dialog->SetText(refusal);
    if (blocking_) {
        dialog->ShowSelection();
    } else {
        // self keeps the panel alive until the dialog lets go of the callback.
        dialog->Show([this, self = weak_from_this().lock()](int) { Start(); });
    }
}

Text MainPanel::Check(const Text& s) const {
    // True for an empty text too. This comes before the test for an unchanged text, so a blank
    // default can't be confirmed, whereas the later rules don't apply to a default left as it was.
    const bool blank = std::ranges::all_of(s, [](char16_t c) {
        return Font().PlainWidth({&c, 1}) == 0 || IsBlank(c);
    });
    if (blank) {
        return itemName_ ? Language::LT(u"<0>を入力して下さい", itemName_)
                         : Language::LT(u"名前を入力して下さい");
    }
    if (s == defaultText_) return nullptr;
    if (s.Contains(u"';")) return Language::LT(u"システムの都合上 <0> は使えません", u"';");

    const bool forbidden = std::ranges::any_of(prohibition_, [&](char16_t c) { return s.IndexOf(c) >= 0; });
    if (forbidden) {
        port::TextBuilder words;
        for (const char16_t c : prohibition_) {
            if (words.Length() > 0) words.Add(u' ');
            words.Add(c);
        }
        return Language::LT(u"システムの都合上 <0> は使えません", words.Build());
    }

    // In Japanese the limit counts half-width cells. Elsewhere pixels count, with a second limit
    // of four times maxLength_ in cells, as marks without width would pass the pixel test in any
    // number: a maxLength_ of 10 allows forty cells.
    const bool japanese = Language::Japanese();
    if (!Font().CanDraw(s)) return Language::LT(u"表示できない文字は使えません");

    // Marks over letters have no width.
    const bool fits = japanese
                          ? GetStringLength(s) <= maxLength_
                          : GetStringWidth(s) <= maxWidth_ && GetStringLength(s) <= kMostCells * maxLength_;
    if (fits) return nullptr;
    if (Config::DEBUG && inputMode_ == TextBox::NUMBER) {
        Log::Info(u"文字数を超えましたが無視します　※デバッグ版");
        return nullptr;
    }
    if (!japanese) return Language::LT(u"内容を短くして下さい", maxLength_);
    return inputMode_ == TextBox::KANA ? Language::LT(u"全角<0>文字以内にして下さい", maxLength_ / 2)
                                       : Language::LT(u"<0>文字以内にして下さい", maxLength_);
}

void MainPanel::End(Text result) {
    result_ = std::move(result);
    end_ = true;
    // First, as who gets the result may set others.
    if (const auto labels = std::exchange(bkSoftLabels_, std::nullopt))
        Canvas::GetInstance().SetSoftLabel((*labels)[0], (*labels)[1], (*labels)[2], (*labels)[3]);
    // Taken out before the call, so that the callback can open the panel again with a new one that
    // isn't erased afterwards.
    if (const OnFinishMethod method = std::exchange(onFinishMethod_, nullptr)) method(result_);
}

}  // namespace tarvex
