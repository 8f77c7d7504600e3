/*
 * Shows the manual one page at a time and adds a last page about the game. The constructor counts
 * the pages and fills the one that pageNum_ starts on. After that a page change arrives through
 * UpdatePage, which renews the text and the flag by which the layout chooses between text box and
 * credit picture.
 */
#include "game/screens/menu/SubFormManual.h"

#include "base/port/Config.h"
#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "online/http/Servers.h"

namespace game::layout::manual {

using S = SubFormManual;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 240}, Kit::WINDOW_BASE, u"遊び方").Paged(),
    Arrows(3, 70, 11, {70, 20, 70, 220}),
    Panel(4, {3, CT, 0, 33, 215, 200}, Win::NINE_SLICE_00),
      TextBox(5, {4, CM, 0, 0, 195, 183}, u"<0>", {12, kBlack, LT}).Args(Var<&S::manualText_>).Space(5).If(!Var<&S::showCreditImg_>),
      Sprite(6, {4, CM, 0, 0, 180, 94}, ComSeb::HOW_TO_PLAY).Every(2).If(Var<&S::showCreditImg_>),
        TextBox(7, {6, CT, 0, 104, 166, 12}, u"<0>").Args(Var<&S::appName_>),
        TextBox(8, {6, CM, 0, -66, 160, 12}, u"このゲームについて"),
        TextBox(10, {6, CM, 0, 82, 160, 12}, u"遊んでくれてありがとう！"),
    Sprite(13, {3, LT, 199, 207, 36, 32}, WinSeb::TARVEXKEN_00).Every(2),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormManual",
                                   .elements = kElements,
                                   .left = SoftLabel::SITE,
                                   .pageLeft = Key::_8,
                                   .pageRight = Key::_9,
                                   .hidesWhenCovered = true});

}  // namespace game::layout::manual

namespace game {

SubFormManual::SubFormManual() : SubFormEx(layout::manual::kLayout) {}

SubFormManualSub::SubFormManualSub() {
    // One more than the records: with 12 of them maxPage_ is 13, and pageNum_ 12 is the page about
    // the game.
    maxPage_ = Data::manualData.Size() + 1;
    appName_ = u"ほしぞら商会";
    ShowPage();
}

void SubFormManualSub::ShowPage() {
    showCreditImg_ = pageNum_ == maxPage_ - 1;
    // The last page has no record, so the null case leaves its text empty instead of keeping that
    // of the page before.
    const ManualData* page = Data::manualData.Find(pageNum_);
    manualText_ = page ? page->text_ : u"";
}

void SubFormManualSub::UpdatePage() {
    AppData::PlaySe(SoundDefine::ChangePage);
    ShowPage();
}

bool SubFormManualSub::OnClick(Key::ID keyId) {
    if (keyId == Key::SOFT1 && softId1_ == SoftLabel::SITE) Servers::OpenPage(Config::URL_SITE);
    SubFormManual::OnClick(keyId);
    return false;
}

}  // namespace game
