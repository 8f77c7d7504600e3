/*
 * Runs the report of an arrived item, either a single one set by SetItem or, in the mode Gift, the
 * queue gifts_ of TfTarvexService. PreUpdate moves on when the player confirms or when next_ is
 * already set, and TakeGift then loads the next gift into the fields that PreDraw shows. Scripts
 * among the gifts run without a picture. When the queue is empty the game is saved and the form
 * closes. Frame drives the whole animation, together with ReportAnimation.
 */
#include "online/client/TfNoticeFormEngine.h"

#include "base/graphics/Graphics.h"
#include "base/port/strings/StringUtil.h"
#include "base/resources/Seb.h"
#include "base/text/Language.h"
#include "base/types/Graph.h"
#include "framework/core/R.h"
#include "framework/core/TfFormBase.h"
#include "framework/data/ScriptEngine.h"
#include "framework/data/TfSaveManager.h"
#include "framework/widgets/Window.h"
#include "framework/world/surfaces/TfGameView.h"
#include "online/client/ReportAnimation.h"
#include "online/client/TfTarvexService.h"

namespace tarvex::framework {
namespace {

namespace NoticeSheets = R::Framework::Component;

// "@12,3|x|7,8" gives the codes 12 and 3 as one row of a script, and the arguments 7 and 8; the
// middle group is not read. With fewer than three groups there are no arguments.
void RunGiftScript(const Text& gift) {
    const std::vector<Text> groups = gift.Substring(1).Split(u"|");
    const std::vector<int> codes = StringUtil::SplitIntegers(groups[0], u",");
    const std::vector<int> arguments =
        StringUtil::SplitIntegers(groups.size() > 2 ? groups[2] : Text(), u",");
    // The list is empty until a game fills it, and until then each script is refused here.
    if (std::ranges::count(TfNoticeFormEngine::AllowedScriptCodes, port::At(codes, 0)) == 0)
        throw port::NotSupportedException(u"no code for gifts");
    ScriptEngine::GetInstance().Execute(Make<ScriptData>(std::vector<std::vector<int>>{codes}), nullptr,
                                        arguments);
}

}  // namespace

// "medal" counts as 1, "medal_5" as 5 and "medal_x" as 0. Only the part after the first "_" is
// read.
int TfNoticeFormEngine::GetCount(const Text& item) {
    const std::vector<Text> parts = item.Split(u"_");
    return parts.size() < 2 ? 1 : Wire::TryParse<int>(parts[1]).value_or(0);
}

void TfNoticeFormEngine::SetItem(Text item, int num) {
    item_ = std::move(item);
    num_ = num;
}

void TfNoticeFormEngine::PostInit() {
    // A Gift notice has nothing to show yet, so the first PreUpdate takes a gift without waiting
    // for a key. Mode must be set before this runs.
    next_ = Mode == Modes::Gift;
    if (!next_) noticeMode_ = Mode;
}

bool TfNoticeFormEngine::PreUpdate() {
    // While next_ is set the key is not asked for. After a script it stays set, so the following
    // update goes straight to the next gift.
    next_ = next_ || ReportAnimation::Confirm(Frame);
    if (!next_ || (Mode == Modes::Gift && TakeGift())) return true;
    TfSaveManager& saves = Checked(TfSaveManager::GetInstance());
    if (Mode == Modes::Gift && saves.Save()) saves.AutoSave();
    Form->Pop();
    return false;
}

bool TfNoticeFormEngine::TakeGift() {
    std::deque<Gift>& gifts = TfTarvexService::GetInstance().gifts_;
    if (gifts.empty()) return false;
    const Gift gift = std::move(gifts.front());
    // The gift leaves the queue before it is handled, so a script that fails is not tried again.
    gifts.pop_front();
    if (IsScript(gift.Data)) {
        Wire::Try(u"gift", [&] { RunGiftScript(gift.Data); });
        // Without an item PreDraw draws nothing, and the next item starts its animation from frame
        // 0.
        SetItem(nullptr, 0);
        continuous_ = false;
        return true;
    }
    SetItem(gift.Data, GetCount(gift.Data));
    noticeMode_ = gift.Creator == Gift::Creators::Push ? Modes::Push : Modes::Compensation;
    // An item right after another starts at frame 12, when the name has already slid in and the
    // frame of the sound has passed.
    Frame = std::exchange(continuous_, true) ? 12 : 0;
    next_ = false;
    return true;
}

bool TfNoticeFormEngine::PreDraw(Graphics& g) {
    using namespace ReportAnimation;
    if (!item_) return true;
    const WindowInfo window =
        Window::Draw(&g, 220, 112, {.title = Language::LT(u"報告"), .side = 8, .header = 8, .footer = 8});
    const int left = window.Box.Left, top = window.Box.Top;
    const Ref<Seb>& background = NoticeSheets::Get(NoticeSheets::NOTICE_BG);
    background->Draw(g, left + 4, top + 6, 0);
    // Held at 0, the figure stands still while the sparks fly. From 20 on it gets the real frame,
    // which is in the standing part of the cycle until the first leap after frame 39.
    DrawChara(g, left + 46, top + 70, Frame < kFirstJumpFrame ? 0 : Frame);
    DrawIcon(g, left + 31, top + 22, item_);
    NoticeSheets::Get(NoticeSheets::GET)->Draw(g, left + 44, top + 18);
    if (const int spark = SparkFrame(Frame); spark >= 0)
        NoticeSheets::Get(NoticeSheets::NOTICE_EFFECT)
            ->DrawAnchor(g, left + 31, top + 22, spark, Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
    if (Frame == kFirstSparkFrame) PlaySe();

    const int x = left + background->GetBoundingRect(0).Width + 12, width = window.Box.Right - 6 - x;
    DrawName(g, GetItemName(item_, num_), {x, top + 16, width, 16}, Frame);
    DrawMessage(g,
                noticeMode_ == Modes::Push ? Language::LT(u"ﾌﾟｯｼｭ通知により\nﾎﾞｰﾅｽが届きました")
                                           : GetText(item_, num_),
                {x, top + 41, width, 30}, Frame);
    // The sign appears at the frame from which Confirm accepts a key.
    if (Frame >= MAKET_ITEM_GET_END_FRAME2)
        NoticeSheets::Get(NoticeSheets::PUSH)->Draw(g, window.Right - 17, window.Bottom - 14);
    TfGameView::AddTouch(TfGameView::ID_DLGCMD);
    return true;
}

void TfNoticeFormEngine::DrawChara(Graphics& g, float x, float y, int frame) {
    constexpr int kStands = 10, kJumps = 11;
    // A cycle has 39 frames: up 8 pixels in the first ten, down in the next ten, then 19 on the
    // ground.
    const int f = frame % 39;
    const float height = std::round(f < 10   ? Graph::Easing(0.f, 8.f, 9, f, 80)
                                    : f < 20 ? Graph::Easing(8.f, 0.f, 9, f - 10, -80)
                                             : 0);
    if (height >= 1) NoticeSheets::Get(NoticeSheets::CHARA_SHADOW)->Draw(g, x, y, 0);
    NoticeSheets::Get(NoticeSheets::CHARA1)->Draw(g, x, y - height, height >= 1 ? kJumps : kStands);
}

// For a gift, the item still has its count in the text, as in "medal_5". A num of 0 or 1 adds
// nothing.
Text TfNoticeFormEngine::GetItemName(const Text& item, int num) const {
    return num < 2 ? item : Concat(item, u" x ", num);
}

Text TfNoticeFormEngine::GetText(const Text& /*item*/, int /*num*/) const {
    return Language::LT(u"アイテムが無事に\n届きました");
}

}  // namespace tarvex::framework
