/*
 * Shows a menu of the game service's scores and achievements and runs the chosen entry. state_
 * decides what Update handles and Draw paints: the menu, the wait for a ranking, or an empty list.
 * Loading scores starts the request and switches to the waiting state, in which Update polls until
 * a code arrives; ShowRanking then pushes a dialog, and its closing leads back to the menu. The
 * base class keeps the row in select_, while selectLDB_ and selectACV_ hold the leaderboard and
 * the achievement reached with the left and right keys.
 */
#include "base/app/dialogs/SocialForm.h"

#include "base/app/OnlineServices.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/input/TarvexlibInput.h"
#include "base/port/JRandom.h"
#include "base/port/Log.h"
#include "base/resources/Image.h"
#include "base/text/Language.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace tarvex {
namespace {

// Indexed by the menu constants and drawn up to MENU_MAX, so order and number must match them.
constexpr const char16_t* kMenus[] = {
    u"Show Scores",       u"Load Scores",        u"Send Score",        u"Show Achievements",
    u"Load Achievements", u"Unlock Achievement", u"Reset Achievement",
};
constexpr int kRow = 28;

Text MenuText(int index) {
    return Language::TranslateText(Text(std::u16string_view(kMenus[index])));
}

GameServices& Services() {
    return GameServices::GetInstance();
}

}  // namespace

void SocialForm::SetState(int state) {
    state_ = state;
    SetSoftLabel(u"", state == STATE_LEADERBOARD_RECV ? Text(u"ｷｬﾝｾﾙ") : Text(u"戻る"));
}

bool SocialForm::Init() {
    LibraryFormBase::Init();
    SetState(STATE_MAINSELECT);
    return true;
}

bool SocialForm::Finish() {
    SetSoftLabel(u"", u"");
    return LibraryFormBase::Finish();
}

bool SocialForm::IsLogin() {
    return Services().IsLogin();
}

bool SocialForm::IsEnabledMenu(int menuIndex) {
    switch (menuIndex) {
        case MENU_LOAD_SCORES:
        case MENU_SEND_SCORE:
            // Without a leaderboard there is nothing to load or send. The login plays no part
            // here; Choose asks for it separately.
            return Services().GetLeaderboardsNum() > 0;
        case MENU_UNLOCK_ACHIEVEMENT:
            return Services().GetAchievementsNum() > 0;
        default:
            return true;
    }
}

Text SocialForm::GetMenuStringID(int menuIndex) const {
    // Comes first so that no key is asked for when the list is empty. Null also makes
    // DrawMenuEntry leave out the second line and the arrows.
    if (!IsEnabledMenu(menuIndex)) return nullptr;
    const Text key = menuIndex == MENU_LOAD_SCORES || menuIndex == MENU_SEND_SCORE
                         ? Services().GetLeaderboardKey(selectLDB_)
                     : menuIndex == MENU_UNLOCK_ACHIEVEMENT ? Services().GetAchievementKey(selectACV_)
                                                            : Text();
    return key.IsEmpty() ? Text() : key;
}

Ref<DialogForm> SocialForm::MakeInductionDialog() {
    return Make<DialogForm>(
        Dialog::DIALOG_INFO, Language::TranslateText(u"メッセージ"),
        Language::TranslateText(u"この機能を利用するにはGame Centerへのログインが必要です。<br><br>"
                                u"設定アプリ > Game Center"),
        nullptr);
}

bool SocialForm::Update() {
    LibraryFormBase::Update();
    if (state_ == STATE_MAINSELECT) {
        UpdateMenu();
    } else if (state_ != STATE_LEADERBOARD_RECV) {
        if (IsPushSoftLabel(u"戻る")) SetState(STATE_MAINSELECT);
    } else if (std::exchange(dialogForm_, nullptr)) {
        SetState(STATE_MAINSELECT);  // the player has read the result
    } else if (const int code = Services().IsEndRankingLoad(); code != -1) {
        // A code of -1 means that the ranking is still loading. The dialog is tested before the
        // poll, so that a finished result isn't shown a second time.
        ShowRanking(code);
    }
    return true;
}

void SocialForm::UpdateMenu() {
    // An empty list counts as 1, since a remainder by 0 is undefined; the value then becomes 0.
    // From 0, a step of -1 in a list of 3 gives 2.
    const auto turn = [](int& value, int step, int count) {
        count = std::max(count, 1);
        value = (value + count + step) % count;
    };
    Canvas& canvas = Canvas::GetInstance();
    if (!MoveSelect(Canvas::KEY_UP, -1, MENU_MAX) && !MoveSelect(Canvas::KEY_DOWN, 1, MENU_MAX)) {
        const int step = canvas.CheckKeyRepeat(Canvas::KEY_LEFT)    ? -1
                         : canvas.CheckKeyRepeat(Canvas::KEY_RIGHT) ? 1
                                                                    : 0;
        // The rows as far as Send Score turn the leaderboard, the ones after it the achievement,
        // even where the row itself shows no key.
        if (step != 0 && select_ <= MENU_SEND_SCORE) {
            turn(selectLDB_, step, Services().GetLeaderboardsNum());
        } else if (step != 0) {
            turn(selectACV_, step, Services().GetAchievementsNum());
        }
    }
    if (canvas.CheckKeyPulse(Canvas::KEY_SELECT)) {
        Choose();
    } else if (IsPushSoftLabel(u"戻る")) {
        Pop();
    }
}

void SocialForm::Choose() {
    // Asked before all else, so even a disabled entry brings up the login hint.
    if (!IsLogin()) {
        Push(MakeInductionDialog());
        return;
    }
    if (!IsEnabledMenu(select_)) return;
    switch (select_) {
        case MENU_SHOW_SCORES:
            Services().ShowLeaderboards();
            break;
        case MENU_LOAD_SCORES:
            Services().StartRankingLoad();
            SetState(STATE_LEADERBOARD_RECV);
            break;
        case MENU_SEND_SCORE: {
            // The score sent is drawn at random, not taken from a game.
            const int score = JRandom().NextInt(100);
            Services().SendScore(selectLDB_, score);
            Log::Info(
                Concat(Services().GetLeaderboardKey(selectLDB_), u"へ\n", score, u"点 を送信しました。"));
            break;
        }
        case MENU_SHOW_ACHIEVEMENTS:
            Services().ShowAchievements();
            break;
        case MENU_LOAD_ACHIEVEMENT:
            Services().LoadAchievements();
            break;
        case MENU_UNLOCK_ACHIEVEMENT:
            Services().UnlockAchievement(selectACV_, 100, true);
            break;
        case MENU_RESET_ACHIEVEMENT:
            Services().ResetAchievements();
            break;
    }
}

void SocialForm::ShowRanking(int code) {
    Log::Info(Concat(u"SocialForm.Run(", code, u")"));
    Text message;
    // For codes above 0 the service holds the text, and three negative ones have their own
    // message. The rest, 0 included, show their number, such as (-2), below a general message.
    if (code > 0) {
        message = Services().GetResultRankingLoad();
    } else if (code == -5) {
        message = Language::TranslateText(u"このランキングは現在開催していません。");
    } else if (code == -4) {
        message = Language::TranslateText(u"このランキングにはまだ登録していません。");
    } else if (code == -3) {
        message = Language::TranslateText(u"この機能をご利用になるには[iOS 14～]が必要です。");
    } else {
        message = Concat(Language::TranslateText(u"順位を取得できませんでした。"), u"\n\n(", code, u")");
    }
    // Kept in dialogForm_ as the sign for Update: the state stays at waiting until the dialog has
    // gone.
    dialogForm_ =
        Make<DialogForm>(Dialog::DIALOG_INFO, Language::TranslateText(u"メッセージ"), message, nullptr);
    dialogForm_->SetDrawBG(false);
    Push(dialogForm_);
}

// --- Drawing -----------------------------------------------------------------------------------------------

void SocialForm::Draw(Graphics& g) {
    LibraryFormBase::Draw(g);
    g.PushOrigin(0, 0, false);
    const Finally pop([&] { g.PopOrigin(); });
    if (state_ == STATE_LEADERBOARD_RECV) {
        const Size screen = AreaSize(g);
        FillScreen(g, 64);
        Tarvexlib::DrawConnectingAnim(g, static_cast<float>(screen.Width / 2),
                                      static_cast<float>(screen.Height / 2 + 12), false);
    } else if (state_ == STATE_MAINSELECT) {
        DrawMenu(g);
    } else {
        DrawList(g);
    }
}

void SocialForm::DrawMenu(Graphics& g) {
    const Size screen = AreaSize(g);
    // Room for the rows and 24 units of title: seven rows make 7 * 28 + 24 = 220.
    constexpr int kHeight = MENU_MAX * kRow + 24;
    const int x = screen.Width / 2 - 76, y = screen.Height / 2 - kHeight / 2;
    Tarvexlib::DrawWindow(g, static_cast<float>(x), static_cast<float>(y), 152, kHeight);
    DrawTitle(g,
              Concat(Language::TranslateText(u"Game Center"), u"(",
                     Language::TranslateText(IsLogin() ? Text(u"ログイン済み") : Text(u"未ログイン")), u")"),
              x + 76, y);
    for (int i = 0; i < MENU_MAX; ++i) {
        DrawMenuEntry(g, i, x, y + 24 + kRow * i);
    }
}

void SocialForm::DrawMenuEntry(Graphics& g, int i, int x, int y) {
    const bool enabled = IsEnabledMenu(i);
    // Greyed, but its touch area is still added below, so the row can be selected; Choose then
    // does nothing for it once the player is logged in.
    if (!enabled) g.PushBlendMode(Graphics::BLEND_COLOR, 128, 128, 128, 255);
    const Finally pop([&] {
        if (!enabled) g.PopBlendMode();
    });
    Tarvexlib::DrawBar(g, static_cast<float>(x + 16), static_cast<float>(y + 6), 118,
                       i == select_ ? Tarvexlib::Bar::Selected : Tarvexlib::Bar::Normal);
    const Text key = GetMenuStringID(i), caption = MenuText(i);
    {
        // Two lines need the smaller font and, below, no line space to fit the 20 units. The push
        // happens with or without a key, so that the pop has its counterpart either way.
        g.PushFont(key ? 8 : g.GetFont().GetSize());
        const Finally popFont([&] { g.PopFont(); });
        DrawCaption(g, key ? Concat(caption, u"\n(", key, u")") : caption, x + 20, y + 4, 110, 20,
                    i == select_, 0);
    }
    // Letting go on the row selects it and clicks the select key, as no option names another.
    const int select = Tv(VALUE_SELECT, i);
    AddTouch(ID_DLGCMD, x, y, 150, kRow, select, nullptr);
    if (!key) return;
    // Arrows choose the leaderboard or the achievement.
    g.PushMatrix(Matrix::Scale(0.3f, 0.3f));
    Tarvexlib::DrawButtons(g, static_cast<float>(x), static_cast<float>(y + 14), 12, 0);
    Tarvexlib::DrawButtons(g, static_cast<float>(x + 150), static_cast<float>(y + 14), 14, 0);
    g.PopMatrix();
    // The area's own value selects the row first, then the extended one clicks the left key, which
    // UpdateMenu turns into a step for that row.
    AddTouch(ID_ARROW, x - 14, y, 28, 28, select,
             TouchOption::Create()->ExtendValues(Tv(VALUE_KEY, Canvas::KEYID_LEFT)));
    AddTouch(ID_ARROW, x + 136, y, 28, 28, select,
             TouchOption::Create()->ExtendValues(Tv(VALUE_KEY, Canvas::KEYID_RIGHT)));
}

/// An empty ruled list.
void SocialForm::DrawList(Graphics& g) {
    const Size screen = AreaSize(g);
    const int height = std::min(screen.Height, 320);
    const auto x = static_cast<float>(screen.Width / 2 - 120),
               y = static_cast<float>(screen.Height / 2 - height / 2);
    Tarvexlib::DrawWindow(g, x + 8, y + 8, 224, static_cast<float>(height - 16));
    DrawTitle(g, MenuText(state_ % 3), screen.Width / 2, ToInt(y) + 8);
    const auto listHeight = static_cast<float>(height - 40);
    g.FillRect(x + 8, y + 30, 224, listHeight, Tarvexlib::COLOR_TITLE);
    g.SetClip(x + 8, y + 30, 224, listHeight);
    const Finally clear([&] { g.ClearClip(); });
    // The clip cuts what lies below the list: at most 280 units high, it shows no more than nine
    // rows of 32, the last in part.
    for (int i = 0; i < 39; ++i) {
        g.DrawRect(x + 8, y + 30 + static_cast<float>(32 * i), 223, 31, Graphics::GetColorOfRGB(30, 30, 30));
    }
}

void SocialForm::DrawButtonImage(Graphics& g, const Ref<Image>& img, int buttonX, int buttonY, int buttonW,
                                 int buttonH, bool focus) {
    // The given point is the centre: a button of 40 by 20 at (100, 50) is drawn from (80, 40).
    const auto x = static_cast<float>(buttonX - buttonW / 2), y = static_cast<float>(buttonY - buttonH / 2);
    if (focus) {
        const float shift = static_cast<float>(buttonW) * -0.05f;
        g.PushMatrix(Matrix::Scale(1.1f, 1.1f).PostTranslate(shift, shift));
        g.PushBlendMode(Graphics::BLEND_COLOR, 255, 255, 255, 128);
    }
    g.DrawImage(img, x, y);
    // Matches the pushes above, which only a focused button made.
    if (focus) {
        g.PopBlendMode();
        g.PopMatrix();
    }
}

}  // namespace tarvex
