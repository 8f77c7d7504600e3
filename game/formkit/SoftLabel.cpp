/*
 * Ties the numbered soft-key labels to their captions and to the ids that the framework returns
 * for them. Init has to run before SoftButton, because it fills the shared id table, which holds
 * zeros until then. IsPushSoftLabel needs no ids, as it compares captions with those on the
 * canvas.
 */
#include "game/formkit/SoftLabel.h"

#include "base/input/Canvas.h"

#include <array>

namespace MyFormEditor {
namespace {

// clang-format off
constexpr Text kCaptions[] = {
    u"", u"決定", u"終了", u"戻る", u"はい", u"いいえ", u"確認", u"セーブ", u"メニュー", u"ﾊﾟｽﾜｰﾄﾞ",
    u"改名", u"設定", u"ｻｲﾄ", u"出発", u"次へ", u"OK", u"装備", u"あける", u"編成", u"ﾎﾞｰﾅｽ",
    u"後で", u"ｻﾎﾟｰﾄ", u"復元", u"おまかせ", u"全部", u"撤去", u"解雇", u"利用規約", u"切替", u"ｽｷｯﾌﾟ",
    u"ｿｰﾄ", u"雇う", u"ｼｮｯﾌﾟ", u"年間", u"履歴", u"ﾍﾙﾌﾟ", u"ｱｲﾃﾑ", u"ﾃﾝﾌﾟﾚｰﾄ", u"下一步", u"",  // Not translated: it is the Chinese label
};
// clang-format on
static_assert(std::size(kCaptions) == SoftLabel::MAX + 1);

std::array<int, std::size(kCaptions)> softButtonIds{};

}  // namespace

void SoftLabel::Init() {
    // Both tables have the same length and order, so a label's number is the index into either.
    for (std::size_t i = 0; i < softButtonIds.size(); ++i)
        softButtonIds[i] = tarvex::framework::TfSoftLabel::Regist(kCaptions[i]);
}

const Text& SoftLabel::Caption(SOFT label) {
    return port::At(kCaptions, label);
}

tarvex::framework::SoftButton SoftLabel::SoftButton(SOFT label) {
    return tarvex::framework::TfSoftLabel::Get(port::At(softButtonIds, label));
}

bool SoftLabelControll::IsPushSoftLabel(SoftLabel::SOFT softlabel, int key) {
    tarvex::Canvas& canvas = tarvex::Canvas::GetInstance();
    const Text& caption = SoftLabel::Caption(softlabel);
    // A soft key is asked for its pulse only after its caption has matched, so a press under
    // another caption is left alone.
    return (canvas.GetSoftLabelL() == caption && canvas.CheckKeyPulse(tarvex::Canvas::KEY_SOFT1)) ||
           canvas.CheckKeyPulse(key) ||
           (canvas.GetSoftLabelR() == caption && canvas.CheckKeyPulse(tarvex::Canvas::KEY_SOFT2));
}

}  // namespace MyFormEditor
