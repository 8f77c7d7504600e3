/*
 * Keeps the main screen's notices in one list, where new bars join at the end and wait. Update
 * sets the resting heights, moves the bars on, and then lets at most one waiting bar start if its
 * style has room. As the first waiting bar is the one to start, shown bars stay ahead of waiting
 * ones, and the saved form relies on that order.
 */
#include "game/screens/main/InfoBarController.h"

#include "base/io/Sealed.h"
#include "base/io/StreamUtil.h"
#include "game/data/Data.h"
#include "game/screens/main/MainDrawing.h"
#include "game/state/Helpers.h"
#include "resid/uisozai.h"

#include <algorithm>

namespace game {

void InfoBarController::AddInfo(int id, const Text& argS1, int argI1) {
    if (Data::popupData[id].type_ > PopupData::TYPE_COMPLETE) {
        Trace(u"Popup ", id, u" makes no bar");
        return;
    }
    popupBars_.push_back(InfoBar::Popup(id, argS1, argI1));
}

void InfoBarController::AddNotice(int noticeType, int mapId, int charaType, int charaId, int argI4,
                                  const Text& argS1) {
    popupBars_.push_back(InfoBar::Notice(noticeType, mapId, charaType, charaId, argI4, argS1));
}

void InfoBarController::DeleteInfo(int id, const Text& argS1) {
    // Ids of popup rows, notice types and tutorials can coincide, so the style is checked as well
    // as the id.
    std::erase_if(popupBars_, [&](const InfoBar& bar) {
        return bar.Id() == id && bar.Style() == InfoBar::PopupStyles::BottomUp &&
               (!argS1 || bar.ArgS1() == argS1);
    });
}

int InfoBarController::Count(InfoBar::PopupStyles style, bool onlyWaiting) const noexcept {
    return static_cast<int>(std::ranges::count_if(popupBars_, [&](const InfoBar& bar) {
        return bar.Style() == style && (bar.IsWaiting() || !onlyWaiting);
    }));
}

void InfoBarController::Update(int top, int bottom) {
    if (popupBars_.empty()) return;
    // Places come first, so that the bars move towards this frame's heights and not the last
    // one's.
    UpdateStopY(top, bottom);
    for (auto bar = popupBars_.begin(); bar != popupBars_.end(); ++bar) {
        if (!bar->Update()) continue;
        popupBars_.erase(bar);
        // Erasing invalidates the iterator, so the frame ends here. The bars behind it and the
        // next start wait for the following call, which also sees the changed size.
        return;
    }
    StartNext();
}

/// The oldest is the highest. Whenever a bar has come or gone, those below each other stay as long again.
void InfoBarController::UpdateStopY(int top, int bottom) {
    const bool restart = std::exchange(placed_, popupBars_.size()) != popupBars_.size();
    // With two bars 20 high and `bottom` at 300, the first stops at 260 and the second at 280.
    // With more than three, the fourth gets 300 or lower, but it is still waiting then.
    int below = std::min(GetTotalBottomUpPopup(), MAX_BOTTOMUP_DISPLAY);
    const auto under = [top](auto bar, int gap) {
        return std::max(Res::GetImage(bar)->GetHeight() + gap, top);
    };
    int right = under(Res::RESUISOZAI_IMG::STATUS_BAR_01, 5);
    for (InfoBar& bar : popupBars_) {
        if (bar.Style() == InfoBar::PopupStyles::BottomUp)
            bar.SetStopY(bottom - bar.GetBarHeight() * below--, restart);
        if (bar.Style() == InfoBar::PopupStyles::RightUp)
            bar.SetStopY(std::exchange(right, right + bar.GetBarHeight()), restart);
        if (bar.Style() == InfoBar::PopupStyles::LeftRight)
            bar.SetStopY(under(Res::RESUISOZAI_IMG::STATUS_BAR_04, 2));
    }
}

/// One that can't start yet holds back those behind it.
void InfoBarController::StartNext() {
    const auto next = std::ranges::find_if(popupBars_, &InfoBar::IsWaiting);
    if (next == popupBars_.end()) return;
    const InfoBar::PopupStyles style = next->Style();
    const int room = style == InfoBar::PopupStyles::LeftRight ? MAX_LEFTRIGHT_DISPLAY : MAX_BOTTOMUP_DISPLAY;
    // Total less waiting gives the number on show. RightUp bars share the limit of three.
    if (Count(style, false) - Count(style, true) < room) next->StartFadeIn();
}

void InfoBarController::Draw(Graphics& g) const {
    const auto font = drawing::WithFont(g, 10);
    for (const InfoBar& bar : popupBars_)
        bar.Draw(g);
}

// The waiting bars are the last ones, and each of them is stored twice.

void InfoBarController::Serialize(OutputStream& stream) const {
    StreamUtil::WriteInt(stream, static_cast<int>(popupBars_.size()));
    StreamUtil::WriteInt(stream, static_cast<int>(std::ranges::count_if(popupBars_, &InfoBar::IsWaiting)));
    for (const InfoBar& bar : popupBars_) {
        bar.Serialize(stream);
        if (bar.IsWaiting()) bar.Serialize(stream);
    }
}

void InfoBarController::Deserialize(InputStream& stream) {
    Clear();
    const int barNum = StreamUtil::ReadInt(stream), waitBarNum = StreamUtil::ReadInt(stream);
    // This also rules out a negative `barNum`, as it can't be below a count that is at least 0.
    if (waitBarNum < 0 || waitBarNum > barNum) throw IllegalFileException(u"information bars");
    for (int i = 0; i < barNum; ++i) {
        InfoBar bar;
        bar.Deserialize(stream);
        // Of five bars with two waiting, those at 3 and 4 are read twice. An unsound bar is
        // dropped only after its reading, so the stream stays in step.
        if (i >= barNum - waitBarNum) bar.Deserialize(stream);
        if (bar.IsSound()) popupBars_.push_back(std::move(bar));
    }
    std::stable_partition(popupBars_.begin(), popupBars_.end(), std::not_fn(&InfoBar::IsWaiting));
    // The first update after loading then sees no change in number and doesn't restart the stays.
    placed_ = popupBars_.size();
}

}  // namespace game
