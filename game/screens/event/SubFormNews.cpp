/*
 * Shows a newsletter issue page by page. The constructor fills in the record's text and cuts it
 * into pages; ShowPage then copies the current page, its number and the button's label into the
 * members that the layout reads. Whoever turns the page changes pageNum_ first and calls
 * UpdatePage after it, which adds the sound.
 */
#include "game/screens/event/SubFormNews.h"

#include "base/port/strings/StringUtil.h"
#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/state/Helpers.h"

namespace game::layout::news {

using S = SubFormNews;
constexpr Source kJokes[] = {u"ﾊﾟｼｬﾊﾟｼｬ", u"撮りまーす", u"ﾊｲ、ﾁｰｽﾞ", u"ﾁｰｽﾞ", u"猫かわいい"};

// clang-format off
constexpr Element kElements[] = {
  Box(30, kScreen, kBlack).Alpha(96),
  Box(28, {2, LM, 0, 0, kFull, 230}, {34, 177, 197}),
    Pattern(29, {28, LM, 0, 0, kFull, 226}, Win::FORM_CUTIN).Drift(-0.07f, 0.05f),
  Window(3, {2, LT, 0, 0, 226, 216}, Win::WINDOW_NINE_SLICE_02),
    Arrows(3, 87, 97, {85, 80, 85, 80}, Kit::ARW_BASE_NEWS),
    Image(25, {3, LT, 1, 157, 67, 33}, Ev::NEWS_CHARA0),
    TextBox(16, {3, CM, 0, -93, 171, 12}, u"コンビニ通信　<0> / <1>", {12, kSky}).Args(Var<&S::currentPage_>, Var<&S::totalPage_>),
    Sprite(20, {3, LT, 200, 163, 30, 30}, ComSeb::CHARA_CARRY_02).Every(3),
      Balloon(26, {20, LT, 4, 7}, nullptr, {9, kBlue, RB}).Pick(kJokes).Blink(160),
    Sprite(21, {3, LT, 49, 169, 30, 30}, ComSeb::CHARA_CARRY_OPTION).Every(3),
    Panel(23, {3, CB, 0, -3, 106, 22}, Win::NINE_SLICE_10).Button(Key::_0, {10, 0, 10, 20}),
      Label(24, {23, CM}, u"<0>").Args(Var<&S::buttonName_>),
    Image(9, {3, CT, 0, 24, 160, 21}, Win::NEWS_BAR),
      TextBox(8, {9, CM, 6, 1, 118, 14}, u"<0>", {11, kWhite}).Args(Var<&S::title_>).Shadow(kDark),
    TextBox(7, {3, CM, 0, 4, 155, 120}, u"<0>", {11, kBlack, LT}).Args(Var<&S::newsText_>).Space(5),
};
// clang-format on
constexpr Layout kLayout =
    For<S>({.name = u"SubFormNews", .elements = kElements, .pageLeft = Key::_8, .pageRight = Key::_9});

}  // namespace game::layout::news

namespace game {

SubFormNews::SubFormNews() : SubFormEx(layout::news::kLayout) {}

SubFormNewsSub::SubFormNewsSub(int newsId, const Text& arg) {
    if (const NewsData* record = Data::newsData.Find(newsId)) {
        title_ = record->subject_;
        const Text word = record->altWord_.IsEmpty() ? u"" : LT(record->altWord_);
        // The words go in before the cut, so a "|" inside arg or the alternative word would also
        // start a new page.
        textAry_ = StringUtil::Split(Replace(LT(record->text_, arg), u"<r>", word), u"|", true);
    } else {
        Trace(u"There is no news ", newsId);
    }
    // Keeps at least one page, so the reader shows 1 / 1 and its button closes.
    if (textAry_.empty()) textAry_ = {u""};
    totalPage_ = maxPage_ = static_cast<int>(textAry_.size());
    ShowPage();
}

// pageNum_ counts from 0 and the display from 1. With three pages, 0 and 1 offer the next page and
// 2 offers to close.
void SubFormNewsSub::ShowPage() {
    currentPage_ = pageNum_ + 1;
    newsText_ = port::At(textAry_, pageNum_);
    const Text chineseNext = u"下一頁";  // Not translated: it is shown as it is
    buttonName_ = IsLastPage() ? Text(u"閉じる") : Zh() ? chineseNext : Text(u"次へ");
}

void SubFormNewsSub::UpdatePage() {
    AppData::PlaySe(SoundDefine::ChangePage);
    ShowPage();
}

bool SubFormNewsSub::OnClick(Key::ID keyId) {
    Trace(u"ONCLICK ", keyId);
    // With a single page there is nowhere to turn, so the same page is shown again with the page
    // sound.
    if (maxPage_ == 1 && (keyId == Key::LEFT || keyId == Key::RIGHT)) UpdatePage();
    return false;
}

bool SubFormNewsSub::OnTouch(Key::ID keyId) {
    if (keyId != Key::_0) return false;
    if (IsLastPage()) {
        AppData::PlaySe(SoundDefine::CloseSubForm);
        return true;
    }
    // Can't pass the end, since the last page has returned above.
    ++pageNum_;
    UpdatePage();
    return false;
}

}  // namespace game
