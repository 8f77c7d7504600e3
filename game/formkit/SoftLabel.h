#pragma once

#include "framework/core/TfSoftLabel.h"
#include "game/formkit/Kit.h"

namespace MyFormEditor {

/// The captions of the screens' soft keys.
struct SoftLabel {
    // clang-format off
    enum SOFT : int {
        NONE, KETTEI, SYURYOU, MODORU, HAI, IIE, KAKUNIN, SAVE, MENU, PASSWORD,
        RENAME, SETTING, SITE, GO, NEXT, OK, EQUIPMENT, OPEN, EDIT, BONUS,
        AFTER, SUPPORT, RESTORE, OMAKASE, ALL, REMOVAL, DISMISSAL, RIYOU_KIYAKU, KIRIKAE, SKIP,
        SORT, HIRE, SHOP, ANNUAL, HISTORY, HELP, ITEM, TEMPLATE, NEXT_TC,
        MAX,  // not chosen yet
    };
    // clang-format on

    /// Makes the captions known to the framework.
    static void Init();
    static const Text& Caption(SOFT label);
    /// The framework's label with that caption.
    static tarvex::framework::SoftButton SoftButton(SOFT label);
};

struct SoftLabelControll {
    /// The soft key that shows the label, or a key of the mask, was pressed. A press is reported once.
    static bool IsPushSoftLabel(SoftLabel::SOFT softlabel, int key = 0);
};

}  // namespace MyFormEditor
