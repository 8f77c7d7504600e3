/*
 * Gathers the parts of an input panel, hands them to the platform and passes the answer to
 * ComponentAction. A label, a text box and two buttons must be added before Show or Start, which
 * read them all. Show applies its result at once; after Start_iOS, Update does so when the panel
 * has finished.
 */
#include "base/input/FepPanel.h"

#include "base/bridge/AndroidPlugin.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/text/Language.h"
#include "base/text/TypedText.h"

#include <utility>

namespace tarvex {

FepPanel::Label::Label(const Text& text) : text_(Language::TranslateText(text)) {}

FepPanel::TextBox::TextBox(const Text& text) : text_(WithoutTypedMarks(text)) {}

FepPanel::Button::Button(const Text& text)
    : label_(Language::TranslateSoftLabel(Language::TranslateText(text))) {}

bool FepPanel::CoversScreen() {
    return current_ && AndroidPlugin::GetInstance();
}

void FepPanel::Add(const Ref<Component>& component) {
    if (const auto label = As<Label>(component)) label_ = label;
    if (const auto text = As<TextBox>(component)) text_ = text;
    // The first button fills btn1_; each later one replaces btn2_.
    if (const auto button = As<Button>(component)) (btn1_ ? btn2_ : btn1_) = button;
}

void FepPanel::Show() {
    if (Config::PRINT)
        Log::Info(
            u"入力パネルはiPhone対応に向けて処理をブロックさせず、tfw.paenl.MainPanel.Show() "
            u"の第二引数にイベントハンドラを指定する方式に書き換えてください。");
    Apply(TarvexPlugin::ShowFepPanel(label_->text_, text_->text_, text_->mode_, btn1_->label_, btn2_->label_,
                                     text_->maxLength_));
}

void FepPanel::Start_iOS(int maxLen) {
    current_ = Self(this);
    TarvexPlugin::StartFepPanel(label_->text_, text_->text_, text_->mode_, btn1_->label_, btn2_->label_,
                                maxLen);
}

bool FepPanel::Update() {
    if (!TarvexPlugin::IsFepPanelFinish()) return false;
    // Emptied before Apply, so that a panel started from ComponentAction is not wiped out; self
    // holds this one until the return.
    const Ref<FepPanel> self = std::exchange(current_, nullptr);
    Apply(TarvexPlugin::GetFepPanelResult());
    return true;
}

void FepPanel::Apply(const TarvexPlugin::PanelResult& result) {
    // Stored first, so that ComponentAction already reads the new text.
    text_->text_ = result.text;
    ComponentAction(result.confirmed.IsNull() ? btn2_ : btn1_, BUTTON_PRESSED, 0);
}

int FepPanel::GetStringLength(const Text& s) {
    int cells = 0;
    for (const char16_t c : s) {
        // One "a" and one "あ" make 3 cells.
        cells += IsSimpleChara(c) ? 1 : 2;
    }
    return cells;
}

bool FepPanel::IsSimpleChara(char16_t c) {
    return (c >= u' ' && c <= u'~') || (c >= u'｡' && c <= u'ﾟ');
}

}  // namespace tarvex
