/*
 * Translates between label numbers and the captions that the canvas keeps for its four soft keys.
 * A label travels as its number, Get turns that into the caption, and the canvas is set and asked
 * by caption alone, so two keys with equal captions both count as showing the label. Setting goes
 * through the UI thread with the numbers copied, and the lookup happens there.
 */
#include "framework/core/TfSoftLabel.h"

#include "base/input/Canvas.h"
#include "base/port/UiThread.h"

#include <algorithm>
#include <vector>

namespace tarvex::framework {

namespace {

// The slot number that GetSoftLabel takes, 0 to 3, is the index here, so the order has to match
// the slots.
constexpr int kSoftKeys[] = {Canvas::KEY_SOFT1, Canvas::KEY_SOFT2, Canvas::KEY_SOFT3, Canvas::KEY_SOFT4};

/// By number.
std::vector<SoftButton>& Labels() {
    using T = TfSoftLabel;
    // A label's number is its index in this list, so the order must follow the Ids: KAIZYO has 13
    // and stands at index 13. RENAME is left out because it is a copy of KAIMEI, and EMPTY because
    // -1 is no index.
    static std::vector<SoftButton> labels{
        T::NONE,    T::KETTEI, T::SYURYOU, T::MODORU,    T::HAI,      T::IIE,    T::KAKUNIN,
        T::SAVE,    T::MENU,   T::MY,      T::HIGH_RANK, T::SITE,     T::HOSOKU, T::KAIZYO,
        T::SYOUSAI, T::HAZUSU, T::KAIMEI,  T::SKIP,      T::PASSWORD, T::ABORT,  T::CANCEL,
        T::CLOSE,   T::RESET,  T::ROTATE,  T::RANKING,   T::KIRIKAE,  T::UPDATE, T::KIYAKU,
        T::RESTORE, T::UEHE,   T::KANSEI,  T::KANRYOU,   T::HELP};
    return labels;
}

}  // namespace

SoftButton TfSoftLabel::Regist(const Text& label) {
    if (!label) return EMPTY;
    std::vector<SoftButton>& labels = Labels();
    if (const auto found = std::ranges::find(labels, label, &SoftButton::Name); found != labels.end())
        return *found;
    // The size before the insertion is the new number: after the 33 labels above, the first
    // registered one gets 33.
    return labels.emplace_back(SoftButton{static_cast<int>(labels.size()), label});
}

SoftButton TfSoftLabel::Get(int labelId) {
    // -1 is answered before the table is touched, as it is no index.
    return labelId == EMPTY ? EMPTY : port::At(Labels(), labelId);
}

void TfSoftLabel::SetSoftLabel(int type, int labelId) {
    RunOnUiThread([=] { Canvas::GetInstance().SetSoftLabel(type, Get(labelId).Name); });
}

void TfSoftLabel::SetSoftLabel(int sk1, int sk2, int sk3, int sk4) {
    RunOnUiThread([=] {
        Canvas::GetInstance().SetSoftLabel(Get(sk1).Name, Get(sk2).Name, Get(sk3).Name, Get(sk4).Name);
    });
}

Text TfSoftLabel::Left() {
    return Canvas::GetInstance().GetSoftLabelL();
}

Text TfSoftLabel::Right() {
    return Canvas::GetInstance().GetSoftLabelR();
}

bool TfSoftLabel::IsPushSoftLabel(int labelId, int key) {
    Canvas& canvas = Canvas::GetInstance();
    const Text caption = Get(labelId).Name;
    for (int i = 0; i < 4; i++) {
        // The caption is checked first, so the extra key counts only while some slot shows the
        // label.
        if (canvas.GetSoftLabel(i) != caption) continue;
        // The extra key is asked only if the soft key gave no pulse; 0 means there is none.
        if (canvas.CheckKeyPulse(kSoftKeys[i]) || (key != 0 && canvas.CheckKeyPulse(key))) return true;
    }
    return false;
}

bool TfSoftLabel::IsShowSoftLabel(int labelId) {
    const Text caption = Get(labelId).Name;
    for (int i = 0; i < 4; i++) {
        if (Canvas::GetInstance().GetSoftLabel(i) == caption) return true;
    }
    return false;
}

void TfSoftLabel::PushSoftLabel(int labelId) {
    Canvas& canvas = Canvas::GetInstance();
    const Text caption = Get(labelId).Name;
    for (int i = 0; i < 4; i++) {
        // The loop goes on after a match: a caption on two slots gives two clicks.
        if (canvas.GetSoftLabel(i) == caption) canvas.KeyClick(kSoftKeys[i]);
    }
}

}  // namespace tarvex::framework
