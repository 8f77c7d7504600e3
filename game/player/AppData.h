#pragma once

#include "base/port/Core.h"
#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "base/types/Point.h"
#include "base/types/Rect.h"
#include "framework/core/TfAppData.h"
#include "game/Prelude.h"
#include "game/state/DelayEvent.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <numbers>
#include <span>
#include <vector>

namespace tarvex {
class FormBase;
class Graphics;
class Image;
class Seb;
class SoundBase;
namespace framework {
class TfFormBase;
}
}  // namespace tarvex

namespace game {

class MainScreen;

/// What the game keeps for the whole run: the top-level forms, the way to the player's currencies, the music,
/// the scripts that wait, and small helpers.
class AppData : public TfAppData {
  public:
    static const int APPLI_VERSION;  // that of MyConfig
    static constexpr int RS_SYSTEM = 0, RS_RESOURCE = 1;
    static constexpr int RSSYS_SYSSAVE = 0, RSSYS_SAVE1 = 1, RSSYS_SAVE2 = 2, RSSYS_AUTO1 = 3,
                         RSSYS_AUTO2 = 4;
    static constexpr int DATA_CATEGORY = 0, DATA_CHARA = 1, DATA_CHIP = 2, DATA_EVENT = 3, DATA_ITEM = 4;
    static constexpr int YES = 0, NO = 1, Yes = 0, No = 1;
    static constexpr int PRIORITY_DRAW = 0, PRIORITY_PERFORMANCE = 1;
    static constexpr int GAME_SPEED_NORMAL = 0, GAME_SPEED_MID = 1, GAME_SPEED_HIGH = 2;

    /// Set by the start-up code before the engine makes the object: it fills in the forms below. Without it
    /// there are none, and the simulation runs without a screen.
    static inline void (*MakeForms)(AppData& data) = nullptr;

    static AppData& GetInstance() { return static_cast<AppData&>(TfAppData::GetInstance()); }
    /// Makes the forms and starts the framework with the boot form.
    void Construct();
    int GetAppliVersion() const override { return APPLI_VERSION; }

    Ref<TfFormBase> frmBoot_, frmTitle_;
    Ref<TfFormBase> gameForm_;     // the main screen as a form
    static MainScreen*& frmGame_;  // and as the simulation speaks to it: MainScreen::Current()

    std::vector<Text> strTable_;  // of the save that is being packed

    // What an online service keeps of the player. Nothing in this game fills or reads the lists.
    struct BackupData {
        int pid_ = 0;  // the number of the game
        std::int64_t date_ = 0;
        Text info_;
    };
    struct MyRankingData {
        int pid_ = 0;
        int rank_ = 0, total_ = 0;  // total_: how many are ranked
        std::int64_t point_ = 0;
    };
    std::vector<BackupData> backupList_;
    std::vector<MyRankingData> myRankingList_;

    static int CurrentSaveSlot();
    static int CurrentAutoSaveSlot() { return CurrentSaveSlot() + 2; }

    // --- Currencies (AppData.cpp): they saturate and may fall below 0; results are the new amounts -------

    // With showAnim the amount waits until the status bar has counted it up.
    static std::int64_t AddMoney(std::int64_t add, bool showAnim = false);
    static std::int64_t AddIdea(std::int64_t add, bool showAnim = false);
    static std::int64_t AddKPoint(std::int64_t add, bool showAnim = false);
    static std::int64_t AddKnowledge(std::int64_t add);
    static std::int64_t SubMoney(std::int64_t sub);
    static std::int64_t SubIdea(std::int64_t sub);
    static std::int64_t SubKPoint(std::int64_t sub);
    static std::int64_t SubKnowledge(std::int64_t sub);
    static std::int64_t SubExpenses();
    // Whether it can be paid
    static bool CheckMoney(std::int64_t price);
    static bool CheckIdea(std::int64_t price);
    static bool CheckKpoint(std::int64_t price);
    static bool CheckKnowledge(std::int64_t price);
    // The same, but a player who is short of it is told so
    static bool DemandMoney(std::int64_t price);
    static bool DemandIdea(std::int64_t price);
    static bool DemandKpoint(std::int64_t price);
    /// Tells the player, by an event, why it can't be done.
    static void Refuse(int eventId);

    static std::int64_t GetHighScore();
    static void SetHighScore(std::int64_t score);
    static Text CommaSeparate(std::int64_t value);
    /// With commas and the currency's sign.
    static Text GetYenText(std::int64_t amount);
    /// A count of ten-thousands in words.
    static Text GetMoneyStr(std::int64_t value);
    /// To the player's four parameters.
    static void AddParam(std::span<const int> amounts);

    // --- Sound (AppSound.cpp): by number in the sound package; negative ones are none --------------------

    enum class VOLUMN_STATE { NONE, FADE_IN, FADE_OUT, MUTE, UNMUTE, MAX };
    static constexpr int VOLUME_FRAME = 15, kFullVolumn = 51;

    bool isUpdateBGM_ = false;  // the main screen chooses the music
    VOLUMN_STATE bgmState_ = VOLUMN_STATE::NONE;
    int volumnFrame_ = 0, currentVolumn_ = kFullVolumn;

    /// The track that fits the state of the game.
    static int ChooseMainBGM();
    void UpdateMainBGM() const;
    static void PlayBgm(int id);
    /// -1 for none.
    static int GetPlayingBgm();
    static void StopBgm();
    /// In percent of the effects' volume; -1: the effect's own.
    static void PlaySe(int id, int percent = -1);
    static void PlaySe(int id, bool quiet) { PlaySe(id, quiet ? 25 : -1); }
    void StopSe(int id);
    void StopSe(const Ref<SoundBase>& sound);
    static bool IsPlaying(int id);

    /// The music is silent meanwhile. `exclusive` stops one that is playing.
    void PlayJingle(int id, int percent = -1, bool exclusive = true);
    void StopJingle();
    const Ref<SoundBase>& GetJingle() const noexcept { return jingle_; }
    void SetJingle(const Ref<SoundBase>& jingle);

    /// Once a frame.
    void UpdateBGMVolumn();
    void SetVolumn(int step);
    void ChangeBgmState(VOLUMN_STATE state) noexcept;
    void ResetBgmState();

    // --- Scripts that wait (AppDelay.cpp) ----------------------------------------------------------------

    using ScriptLines = std::vector<std::vector<int>>;

    std::vector<DelayEvent> delayEvents_;

    /// How a save names a script of a table, found by its address. -1: it is none's.
    struct DelayId {
        int id = -1;
        int outcome = 0;  // tells the three scripts of a season event apart, from 1
    };
    static DelayId GetDelayId(const ScriptLines& script);
    /// Null for none. A season event's without its outcome is the one being carried out.
    static const ScriptLines* GetDelayScript(int delayId, int outcome = 0);
    static void SerializeScripts(OutputStream& stream, const ScriptLines& scripts);
    static ScriptLines DeserializeScripts(InputStream& stream);
    static constexpr bool CheckAlreadyEvent(int /*id*/) { return false; }

    // --- Drawing (AppHelpers.cpp) ------------------------------------------------------------------------

    /// Digits and "/-+%,X" and the currency's sign by a sheet of the number package; `img` -1 keeps its own
    /// picture, `width` -1 its own width. With a frame and a length the characters hop one after the other.
    static void DrawNumImage(Graphics& g, int seb, int img, const Text& text, float x, float y,
                             int anchor = 1, int width = -1, int height = -1, int animFrame = -1,
                             int animLength = -1);
    static constexpr std::array<int, 4> ANIM_NUM_OFFSET{0, -4, -3, -2};  // how they hop
    static void DrawFukidashi(Graphics& g, float x, float y, int fukidashiId);
    static void DrawFukidashi(Graphics& g, float x, float y, const Text& text, int color = -1);
    /// The upper half of the picture is the empty gauge, the lower half the full one; `filled` is in pixels.
    static void DrawGauge(Graphics& g, const Ref<Image>& gauge, float x, float y, int filled);
    /// Around all frames.
    static Rect GetBRectSeb(const Seb& seb, int x, int y, int frame = 0);

    struct AtlasSetting {
        int id, width, height;
    };
    static constexpr AtlasSetting ImageAtlasSettings[] = {{0, 2048, 2048}};
    static void InitImageAtlas();
    static void LoadImageAtlas();

    // --- Forms and settings ------------------------------------------------------------------------------

    static bool IsTopForm(const FormBase* form);
    /// Right above the current form.
    static bool Push(const Ref<FormBase>& form);
    /// Whether the soft key that shows the label, or a key of the mask, was pressed.
    static bool IsPushSoftLabel(const Text& label, int keyMask = 0);

    static bool IsPriorityDrawing();
    static bool IsPriorityPerformance();
    static void UpdateResolutionScaleRatio();
    static bool IsPortrait();
    /// Set by the online services: the error of this thread's last request, or null.
    static inline Text (*LastHttpError)() = nullptr;
    static Text GetHttpErrorText();

    // --- Arithmetic --------------------------------------------------------------------------------------

    /// A Dir: LEFT unless it is straight up, right or down.
    static int GetDirectionFromLocation(int x1, int y1, int x2, int y2) noexcept;
    /// By quarter turns.
    static Point RotatePoint(int x, int y, int dir) noexcept;
    /// Strictly inside.
    static constexpr bool ColRect(int x, int y, int left, int top, int right, int bottom) noexcept {
        return left < x && x < right && top < y && y < bottom;
    }
    /// They touch or overlap.
    static constexpr bool ColRect(int left1, int top1, int right1, int bottom1, int left2, int top2,
                                  int right2, int bottom2) noexcept {
        return right1 >= left2 && bottom1 >= top2 && right2 >= left1 && bottom2 >= top1;
    }
    static constexpr double ConvertToRadians(double angle) noexcept { return angle * std::numbers::pi / 180; }
    /// Without their signs; y and z below a million.
    static std::int64_t PackXYZ(int x, int y, int z) noexcept;
    static std::array<int, 3> UnPackXYZ(std::int64_t value) noexcept;
    // In a calendar of twelve months of four weeks
    static constexpr std::int64_t DateToTime(int year, int month, int day, std::int64_t time) noexcept {
        return time + year * 29030400LL + month * 2419200LL + day * 604800LL;
    }
    static constexpr int DateToDays(int year, int month, int week) noexcept {
        return year * 336 + month * 28 + week * 7;
    }

    /// The minimum wins when it is the greater.
    template <class T>
    static constexpr T Clamp(T value, std::type_identity_t<T> min, std::type_identity_t<T> max) {
        return std::max(std::min(value, max), min);
    }
    template <class T>
    static constexpr T ClampMin(T value, std::type_identity_t<T> min) {
        return std::max(value, min);
    }
    template <class T>
    static constexpr T ClampMax(T value, std::type_identity_t<T> max) {
        return std::min(value, max);
    }
    static constexpr int Max(int a, int b) noexcept { return std::max(a, b); }
    static constexpr int Min(int a, int b) noexcept { return std::min(a, b); }

  private:
    Ref<SoundBase> jingle_;
};

}  // namespace game
