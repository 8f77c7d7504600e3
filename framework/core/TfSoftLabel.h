#pragma once

#include "base/port/Core.h"

namespace tarvex::framework {

/// A caption of soft keys by its number. Screens write it where a number is expected, and ask it whether the
/// key that shows it was pressed.
struct SoftButton {
    int Id = -1;
    Text Name;  // in Japanese, like all texts; null for the label without a caption

    constexpr operator int() const noexcept { return Id; }
    const Text& ToString() const noexcept { return Name; }
    /// As a condition it is IsPush.
    explicit operator bool() const { return IsPush(); }

    /// Newly pressed; the press counts once.
    bool IsPush() const;
    bool IsShow() const;
    /// As if the player clicked it.
    void Push() const;
};

/// The captions of soft keys.
class TfSoftLabel {
  public:
    static constexpr SoftButton EMPTY{-1, nullptr}, NONE{0, u""}, KETTEI{1, u"決定"}, SYURYOU{2, u"終了"},
        MODORU{3, u"戻る"}, HAI{4, u"はい"}, IIE{5, u"いいえ"}, KAKUNIN{6, u"確認"}, SAVE{7, u"セーブ"},
        MENU{8, u"メニュー"}, MY{9, u"自分"}, HIGH_RANK{10, u"上位"}, SITE{11, u"ｻｲﾄ"}, HOSOKU{12, u"捕捉"},
        KAIZYO{13, u"解除"}, SYOUSAI{14, u"詳細"}, HAZUSU{15, u"外す"}, KAIMEI{16, u"改名"},
        SKIP{17, u"スキップ"}, PASSWORD{18, u"ﾊﾟｽﾜｰﾄﾞ"},
        RENAME = KAIMEI, ABORT{19, u"中止"}, CANCEL{20, u"ｷｬﾝｾﾙ"}, CLOSE{21, u"閉じる"}, RESET{22, u"ﾘｾｯﾄ"},
        ROTATE{23, u"回転"}, RANKING{24, u"ﾗﾝｷﾝｸﾞ"}, KIRIKAE{25, u"切替"}, UPDATE{26, u"更新"},
        KIYAKU{27, u"規約"}, RESTORE{28, u"復元"}, UEHE{29, u"上へ"}, KANSEI{30, u"完成"},
        KANRYOU{31, u"完了"}, HELP{32, u"ヘルプ"};

    /// The label with that caption; a new one takes the next number.
    static SoftButton Regist(const Text& label);
    /// Throws IndexOutOfRangeException for an unknown number.
    static SoftButton Get(int labelId);

    /// On the soft key of that number, or on all four.
    static void SetSoftLabel(int type, int labelId);
    static void SetSoftLabel(int sk1, int sk2, int sk3, int sk4);

    /// The key that shows the label was pressed, or the extra key while one shows it.
    static bool IsPushSoftLabel(int labelId, int key = 0);
    static bool IsShowSoftLabel(int labelId);
    static void PushSoftLabel(int labelId);

    /// The captions that the left and the right key show.
    static Text Left();
    static Text Right();

    static inline int LabelColor = 0;         // ARGB
    static inline bool IsNoneHidden = false;  // for the game's own use
};

inline bool SoftButton::IsPush() const {
    return TfSoftLabel::IsPushSoftLabel(Id);
}
inline bool SoftButton::IsShow() const {
    return TfSoftLabel::IsShowSoftLabel(Id);
}
inline void SoftButton::Push() const {
    TfSoftLabel::PushSoftLabel(Id);
}

}  // namespace tarvex::framework
