/*
 * Gives names to the occasions on which a sound is played and maps them to plain numbers.
 * Occasions that sound alike share a number, so several names can stand for one clip, and changing
 * what one of them plays means moving that name to another number. SEVolumeTable is keyed by the
 * number and not by the name, so an entry there applies to the whole group of names that share it.
 * Everything is constexpr and inline, so including the header in many sources makes no duplicate
 * definitions.
 */
#pragma once

#include <array>

/// The numbers of the sound package by what they are played for.
namespace game::SoundDefine {

// Names with equal values can't be told apart once they are passed as int. A switch with both
// GrandprixWin and JingleRankUp as cases wouldn't compile, since both are 0.
inline constexpr int GrandprixWin = 0, JingleEndingHappy = 0, JingleRankUp = 0;
inline constexpr int BgmEnding = 1, BgmFever = 1;
inline constexpr int EventHappy = 2, JingleCustomerDream = 2, JingleCustomerVisit = 2, JingleSatisfaction = 2;
inline constexpr int Event29 = 3, JingleNewOpen = 3, JingleRegularUp = 3;
// The numbers have gaps, here from 3 to 7, so they can't be walked as a continuous range.
inline constexpr int ClickButton = 7;
inline constexpr int AllianceLike = 8, ClerkLevelUp = 8;
inline constexpr int AllianceDislike = 9, MiniGameMiss = 9, NoMoney = 9, Warn = 9;
inline constexpr int JingleRivalEvent = 10, MiniGamePerfect = 10;
inline constexpr int FollowPerson = 11;
inline constexpr int JingleNews = 12;
inline constexpr int CompeToWin = 13;
inline constexpr int SaveStart = 14;
inline constexpr int GetRareGarbage = 15;
inline constexpr int EndingPointFix = 16, GetGarbage = 16, GiveItem = 16, MiniGameGetItem = 16, Present = 16;
inline constexpr int Enter = 18;
inline constexpr int Built = 19;
inline constexpr int RivalReopen = 20;
inline constexpr int MiniGameNotPerfect = 21, SlotStop = 21;
inline constexpr int MiniGameStart = 23, SeasonRankingFixed = 23;
inline constexpr int BgmMiniGame = 24;
inline constexpr int MiniGameHowTo = 25, TalkJingle0 = 25;
inline constexpr int NewCompetition = 26;
inline constexpr int CompeDrumroll = 27, JingleEndingStart = 27;
inline constexpr int AnnualPointJingle = 28, JingleCompeWin = 28, JingleRivalWithdraw = 28;
inline constexpr int JingleCompeLose = 29, JingleRoundLose = 29;
inline constexpr int JingleAllianceLose = 30;
inline constexpr int JingleAllianceWin = 31, JingleRoundWin = 31, JingleTownNewCustomer = 31;
inline constexpr int AllianceDrumroll = 32;
inline constexpr int BgmConvenienceInfo = 33;
inline constexpr int EventSad = 34;
inline constexpr int AnnualPointCategory = 36, BreakRoomEnd = 36, GrandprixWarn = 36, InfoBar = 36,
                     NameInput = 36;
inline constexpr int AllianceNegotiate = 37, SlotActivate = 37;
inline constexpr int EventGet = 38;
inline constexpr int Decide = 39, Hire = 39, Start = 39;
inline constexpr int Drumroll = 40, GrandprixDrumroll = 40;
inline constexpr int AnnualPointTotal = 41, Cashier = 41, EndingScoreStart = 41, MiniGamePair = 41;
inline constexpr int Jajan = 42;
inline constexpr int NewAlliance = 43, NewClerk = 43;
inline constexpr int Pay = 44;
inline constexpr int MiniGameShuffle = 45, TalkJingle1 = 45;
inline constexpr int DrumrollEnding = 48, SlotButton = 48;
inline constexpr int EndingCheer = 50, EventPachiPachi = 50, GrandprixCheer = 50;
inline constexpr int BgmAllianceChallenge = 51;
inline constexpr int BgmLevelUp = 52, BgmPeddler = 52;
inline constexpr int JingleSalesReport = 53;
inline constexpr int CloseSubForm = 56;
inline constexpr int ChangePage = 57, ClickAndOpen = 57, GrandprixNext = 57, MiddleWindowNext = 57,
                     MiniGameCursor = 57, OpenMenu = 57, Plus = 57, Replace = 57, SettingArrow = 57;
inline constexpr int BreakRoomStart = 58, MiniGameCancel = 58, RemoveItem = 58;
inline constexpr int ChangeTab = 59, Switch = 59;
inline constexpr int AllianceGaugeFull = 61, MiniGameHint = 61, NewRecord = 61, Restock = 61;
inline constexpr int MiniGameSelect = 62;
inline constexpr int AlliancePresent = 63, Rotate = 63, Sweep = 63;
inline constexpr int ChangeMainMenu = 64, PutItem = 64, SettingChange = 64;
inline constexpr int JingleReview = 65;
inline constexpr int GrandprixSp = 66, JingleAnnualSales = 66, JingleSeasonRanking = 66;
inline constexpr int FirstVisit = 67;
inline constexpr int JinglePrTime = 69;
inline constexpr int Demolish = 70;
inline constexpr int BgmCompeResult = 72, BgmSlot = 72;
inline constexpr int BgmGrandprix = 73;
inline constexpr int BgmMissionResult = 74;
inline constexpr int BgmMission = 75;
// The two names differ here, 77 and 78, while the other lines that hold several names give them
// one number.
inline constexpr int MissionShove = 77, MissionWall = 78;

/// The effects that play at a percentage of the effect volume.
struct SEVolume {
    // The first value is one of the numbers above, the second a share of 100, so 50 halves the
    // effect volume.
    int sound, percent;
};
// 64 covers ChangeMainMenu, PutItem and SettingChange, 59 covers ChangeTab and Switch, and 37
// covers AllianceNegotiate and SlotActivate. With an effect volume of 80, the first two groups
// come to 40 and the last to 20. The array size must grow with the list: a size larger than the
// list would add entries of {0, 0}, which name sound 0 at zero percent.
inline constexpr std::array<SEVolume, 3> SEVolumeTable{{{64, 50}, {59, 50}, {37, 25}}};

}  // namespace game::SoundDefine
