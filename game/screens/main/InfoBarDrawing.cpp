/*
 * Draws a single bar in its present state and works out its size and wording. Draw fetches the
 * text once, sets the fade and then goes by style: a stretched bar with icons and an amount, a
 * plate with a picture and text, or the plate alone. The controller stacks bars by GetBarHeight,
 * so a change of artwork or height here moves their places too.
 */
#include "base/text/Language.h"
#include "framework/core/FormManager.h"
#include "game/data/Data.h"
#include "game/screens/main/InfoBar.h"
#include "game/screens/main/MainDrawing.h"
#include "game/shell/GamePad.h"
#include "game/shell/GameView.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/AppDraw.h"
#include "game/store/map/Building.h"
#include "game/store/map/MapManager.h"
#include "resid/body.h"
#include "resid/icon.h"
#include "resid/uisozai.h"
#include "resid/window.h"

namespace game {
namespace {

constexpr int kPopupBlue = Color(10, 114, 211);

Text NoticeText(int type, int charaType, int charaId, int number) {
    const auto nameOf = [&](const auto& table, int kind) {
        // The id is looked up only in the table that fits `charaType`. A wrong kind or an unknown
        // id gives an empty name instead of a null access.
        const auto* record = charaType == kind ? table.Find(charaId) : nullptr;
        return record ? record->nickName_ : Text(u"");
    };
    switch (type) {
        case PopupData::NOTICE_ACHIEVEMENT:
            return Language::LT(u"経営評価を<br><0>件達成", number);
        case PopupData::NOTICE_REGULAR:
            return Language::LT(u"<0><br>こだわり達成！", nameOf(Data::customerData, AppDraw::CUSTOMER));
        case PopupData::NOTICE_CLERK_LEVEL:
            return Language::LT(u"<0><br>レベルアップ", nameOf(Data::clerkData, AppDraw::CLERK));
        case PopupData::NOTICE_RIVAL:
            return Language::LT(u"ライバル店と<br>対決中");
        case PopupData::NOTICE_COMPETITION:
            return Language::LT(u"大会に<br>出場中");
        case PopupData::NOTICE_DELIVERY:
            return Language::LT(u"商品が<br>届きました");
    }
    return u"";
}

}  // namespace

const Ref<Image>& InfoBar::Plate() const {
    if (popupType_ == PopupData::TYPE_TUTORIAL) return Res::GetImage(Res::RESWINDOW_IMG::INFO_BAR_TUTORIAL);
    const bool contest = id_ == PopupData::NOTICE_RIVAL || id_ == PopupData::NOTICE_COMPETITION;
    return Res::GetImage(contest ? Res::RESUISOZAI_IMG::TAB03 : Res::RESUISOZAI_IMG::TAB02);
}

const Seb& InfoBar::BarSheet() const {
    using Sheets = Res::RESWINDOW_SEB;
    return *Res::GetSeb(popupType_ == PopupData::TYPE_SPSHELF ? Sheets::INFO_BAR_SPSHELF : Sheets::INFO_BAR);
}

int InfoBar::GetBarHeight() const {
    // A stretched bar is as high as the middle piece of its sheet, the others as high as their
    // plate.
    return Style() == PopupStyles::BottomUp ? BarSheet().GetSprite(0, 1).H : Plate()->GetHeight();
}

/// Between the soft keys, where those lie over the view.
int InfoBar::BarWidth() const {
    const GamePad* pad = GamePad::GetInstance();
    // The left key's width is taken off twice, once for each side: a view 400 wide with keys of 50
    // leaves 300.
    return GameView::GetGameWidth() - (pad && pad->IsOverlapStyle() ? 2 * pad->LeftSoftRect.Width : 0);
}

Text InfoBar::MakeText() const {
    if (popupType_ == PopupData::TYPE_NOTICE) return NoticeText(id_, argI2_, argI3_, argI4_);
    if (popupType_ == PopupData::TYPE_SPSHELF) {
        const Building* shelf = MapManager::GetInstance().GetBuildingByUid(argI1_);
        // The bar holds only the building's uid, so the building may be gone by the time the text
        // is made.
        return shelf ? shelf->GetBuildingName() : Text(u"");
    }
    return Language::LT(Data::popupData[id_].text_, argS1_ && !argS1_.IsEmpty() ? argS1_ : nullptr);
}

void InfoBar::Draw(Graphics& g) const {
    // The controller starts a bar after the others have moved, so a new one has no frame behind it
    // and isn't placed yet. It shows from its first own update on.
    if (state_ == STATE::HIDE || (state_ == STATE::FRAME_IN && count_ == 0)) return;
    if (FormManager::GetInstance().IsPause()) Trace(u"----- ON PAUSE -----");
    // The text is kept from the first drawing, so later changes to a name or a table don't reach a
    // bar already on show. RightUp bars draw no text.
    if (!text_ && Style() != PopupStyles::RightUp) text_ = MakeText();
    const bool wide = Style() == PopupStyles::BottomUp;
    if (wide)
        GameView::Cover(g, {pos_.X, pos_.Y, BarWidth(), GetBarHeight()});
    else
        GameView::Cover(g, {pos_.X, pos_.Y, Plate()->GetWidth(), Plate()->GetHeight()});
    // The guard needs its name: it must live until the function returns, so that the drawing below
    // is faded too.
    const auto fading = drawing::WithAlpha(g, alpha_);
    if (wide) return DrawBottomUp(g);
    g.DrawImage(Plate(), pos_.X, pos_.Y);
    if (Style() == PopupStyles::LeftRight) DrawNotice(g);
}

void InfoBar::DrawBottomUp(Graphics& g) const {
    constexpr int kPadding = 5, kIconWidth = 16;
    const Seb& sheet = BarSheet();
    const int width = BarWidth(), height = GetBarHeight();
    drawing::Bar(g, sheet, pos_, width - sheet.GetSprite(0, 0).W - sheet.GetSprite(0, 2).W);

    const PopupData& popup = Data::popupData[id_];
    // The space still free for text; each icon or amount takes its part from it. At x 0 and width
    // 200 it starts as 5 to 195, and an emoji moves its left edge to 21.
    Rect room(pos_.X + kPadding, pos_.Y, width - 2 * kPadding, height);
    const auto icon = [&](int frame, int x) {
        if (state_ != STATE::FADE_OUT)
            Res::GetSeb(Res::RESICON_SEB::ICON_PITOGRAPH)
                ->DrawAnchor(g, x, pos_.Y + height / 2, frame, drawing::LEFT_MIDDLE);
        // The width is taken even while fading, when the icon itself isn't drawn, so that the text
        // doesn't jump.
        room.Width -= kIconWidth;
    };
    if (popup.emojiId_ != -1) {
        icon(popup.emojiId_, room.X);
        room.X += kIconWidth;
    }
    // For a shelf bar `argI1_` is the building's uid and not an amount, so it must not be shown
    // here. -1 stands for no reward or no amount.
    if (popupType_ != PopupData::TYPE_SPSHELF && popup.rewardType_ != -1 && argI1_ != -1) {
        const Text amount = Concat(u"+", Util::Comma(argI1_));
        drawing::Label(g, amount, room, kPopupBlue, drawing::RIGHT_MIDDLE);
        // Measured in the font the controller has pushed for drawing. If 5 to 195 is free and the
        // amount is 24 wide, it takes 171 to 195, the icon 155 to 171, and the text keeps 5 to
        // 155.
        room.Width -= g.StringWidth(amount);
        icon(popup.rewardType_, room.Right() - kIconWidth);
    }
    drawing::Label(g, text_, room, kPopupBlue, drawing::LEFT_MIDDLE);
}

/// Whom it is about, or a trophy, and two lines of text.
void InfoBar::DrawNotice(Graphics& g) const {
    constexpr int kPictureWidth = 24;
    const int width = Plate()->GetWidth(), height = Plate()->GetHeight();
    // Without a character type there is nobody to draw, so the trophy takes the same 24 pixels.
    if (argI2_ == -1) {
        Res::GetSeb(Res::RESICON_SEB::ACHIEVEMENT_ICON)
            ->DrawAnchor(g, pos_.X + kPictureWidth / 2, pos_.Y + height / 2, 0, drawing::CENTER_MIDDLE);
    } else {
        // The picture changes every fourth count, and the remainder keeps the frame within the
        // sheet.
        const int frame = count_ / 4 % Res::GetSeb(Res::RESBODY_SEB::HAPPY_D)->GetMaxFrame();
        AppDraw::DrawCharacter(g, argI2_, pos_.X + kPictureWidth / 2, pos_.Y + height / 2 + 13, argI3_,
                               R::Body::HAPPY_D, frame);
    }
    drawing::Label(g, text_, {pos_.X + kPictureWidth, pos_.Y + 2, width - kPictureWidth - 6, height - 4},
                   Graphics::BLACK, drawing::LEFT_MIDDLE, 1);
}

}  // namespace game
