// The rows of the game menu, and what choosing them does.
#include "game/screens/menu/SubFormGameMenu.h"

#include "game/data/Data.h"
#include "game/data/ScriptType.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/business/CompetitionManager.h"
#include "game/store/business/MenuState.h"
#include "game/store/business/PRManager.h"
#include "game/store/goals/AchievementManager.h"
#include "game/store/goals/RegularRewardManager.h"
#include "game/store/map/MapManager.h"
#include "game/turn/TutorialManager.h"
#include "online/http/Servers.h"

namespace game {
namespace {

constexpr int kMenuMainList = 4, kMenuSubList = 10, kAreaGoal = 36, kLog = 147;

// One line of the table below. The rules are bits, joined with | and tested with Check in
// ChooseSub; an entry without Awaited lets the menu close as soon as it is chosen.
struct MenuEntry {
    enum Rule {
        Plain = 0,
        Awaited = 1,   // the menu stays under its screen
        ClearsNew = 2  // choosing it takes its mark away
    };

    MenuData::ID id;
    int rules;
    Text screen = nullptr;  // if that needs no arguments
};
// Ids may be absent here: CUSTOMERLIST and SHELFLIST have their own cases in Start and need no
// rules. A line without a screen name, such as ALLIANCE, also relies on a case there.
constexpr MenuEntry kMenuEntries[] = {
    {MenuData::DEVELOP, MenuEntry::Awaited | MenuEntry::ClearsNew, u"Devlist"},
    {MenuData::ALLIANCE, MenuEntry::Awaited},
    {MenuData::PR, MenuEntry::Awaited | MenuEntry::ClearsNew, u"ProductList"},
    {MenuData::PURCHASE, MenuEntry::ClearsNew, u"PurchaseSelect"},
    {MenuData::ACHIEVEMENT, MenuEntry::Awaited | MenuEntry::ClearsNew, u"Achievement"},
    {MenuData::MARZEL, MenuEntry::ClearsNew, u"MarzelItem"},
    {MenuData::INCOME, MenuEntry::Plain, u"ConvenienceInfo"},
    {MenuData::ARRANGEMENT, MenuEntry::ClearsNew},
    {MenuData::SPRACK, MenuEntry::Plain, u"SpRackList"},
    {MenuData::SAVE, MenuEntry::Awaited},
    {MenuData::MANUAL, MenuEntry::Plain, u"Manual"},
    {MenuData::SETTING, MenuEntry::Plain, u"Setting"},
    {MenuData::HIGHSCORE, MenuEntry::Plain, u"HighScore"},
    {MenuData::SHIFT, MenuEntry::ClearsNew, u"ClerkAllList"},
    {MenuData::AREA, MenuEntry::ClearsNew},
    {MenuData::CONPE, MenuEntry::ClearsNew},
    {MenuData::ITEM_LIST, MenuEntry::Plain, u"ItemList"},
};

MenuEntry FindMenuEntry(int id) {
    const auto entry = std::ranges::find(kMenuEntries, id, &MenuEntry::id);
    return entry == std::end(kMenuEntries) ? MenuEntry{MenuData::MAX_ID, MenuEntry::Plain} : *entry;
}

/// Of the column that a main row opens; -1 for none.
int CategoryOf(int mainId) {
    // The position is the main row's id, so this order must follow the ids: 2 gives
    // CATEGORY_ACTION, while 0 and ids past the end give -1.
    constexpr int kCategories[] = {-1, MenuData::CATEGORY_PRODUCT, MenuData::CATEGORY_ACTION,
                                   MenuData::CATEGORY_INFO, MenuData::CATEGORY_SYSTEM};
    return Lib::CheckLength(kCategories, mainId) ? kCategories[mainId] : -1;
}

std::vector<MenuData*> DiscoveredEntries(int category) {
    return RecordsOf(Data::menuData, [&](const MenuData& entry) {
        // END is ruled out before menu_find is read, so its id needs no place there.
        return entry.category_ == category && entry.id_ != MenuData::END &&
               PlayerData::GetInstance().menu_find.at(static_cast<std::size_t>(entry.id_));
    });
}

std::vector<MenuData*> MainEntries() {
    std::vector<MenuData*> entries = DiscoveredEntries(MenuData::CATEGORY_MAIN);
    std::erase_if(entries, [](const MenuData* entry) {
        return entry->id_ != MenuData::BUILD && DiscoveredEntries(CategoryOf(entry->id_)).empty();
    });
    return entries;
}

/// An entry that is still hidden marks nothing, as the player couldn't take that mark away.
bool IsMainRowNew(const MenuData* main) {
    if (main->id_ == MenuData::BUILD) return MenuState::HasNews(MenuData::BUILD);
    return main->id_ != MenuData::SYSTEM &&
           std::ranges::any_of(DiscoveredEntries(CategoryOf(main->id_)), MenuState::HasNews, &MenuData::id_);
}

int CountOfMainRow(int mainId) {
    if (mainId != MenuData::PRODUCT && mainId != MenuData::ACTION) return MenuState::GetCount(mainId);
    // These two show how many of their entries have a count, not the sum: counts of 5, 0 and 2
    // give 2.
    return static_cast<int>(
        std::ranges::count_if(DiscoveredEntries(CategoryOf(mainId)),
                              [](const MenuData* entry) { return MenuState::GetCount(entry->id_) > 0; }));
}

/// The model that the step wants built; -1 for none.
int ModelOfTutorial(int tutorialId) {
    int model = -1;
    for (const std::vector<int>& line : Data::tutorialData[tutorialId].endScript_) {
        // The value after ChipModel is the model: a line ending in ChipModel, 7 gives 7. The
        // distance to the end is 0 without the term and 1 when nothing follows it, so both are
        // skipped. If several lines match, the last one counts.
        const auto term = std::ranges::find(line, static_cast<int>(ScriptType::ChipModel));
        if (line.end() - term >= 2) model = term[1];
    }
    return model;
}

}  // namespace

// Needs no menu at hand: it reads the managers and not the rows of an instance. Without a world
// the answer is false before any entry is looked at.
bool SubFormGameMenuSub::GetMenuNew() {
    // Entries are discovered while a new game is still being set up.
    return MapManager::GetInstance().world_ && PlayerData::GetInstance().IsOpen(S::CurrentMapId) &&
           std::ranges::any_of(MainEntries(), IsMainRowNew);
}

// The two manager updates come first and the main rows after UpdatePrInfo, because FillMainRows
// reads counts, marks and showPrUpdate_ as they stand at that moment and isn't run again here.
bool SubFormGameMenuSub::Init() {
    const PlayerData& player = PlayerData::GetInstance();
    AchievementManager::GetInstance().Update(true, AchievementManager::TermsCheckMode::CompleteOnly);
    RegularRewardManager::GetInstance().Ch_AvailableRegularReward();
    weatherFrame_ = player.nowWeather_;
    businessText_ = port::At(Define::BUSINESS_GRADE_TEXT, player.GetBusinessGrade());
    InitAreaGoal();
    UpdatePrInfo();
    InitBonusCard();
    FillMainRows();
    arePanelsShut_ = InTutorial();
    if (InTutorial()) defaultSoftId1_ = SoftLabel::NONE;
    if (InTutorial() && !TutorialManager::CanLeave(tutorialId_)) defaultSoftId2_ = SoftLabel::NONE;
    SubFormGameMenu::Init();
    GetList(kMenuMainList).SetSelectId(0);

    // The id is taken out as it is read, so a column is restored once. If there is none, the
    // search falls back to CATEGORY_MAIN, which isn't a column in CategoryOf, and the menu starts
    // with no column open.
    const MenuData* before = Data::menuData.Find(std::exchange(prevMenuId_, -1));
    const auto row = std::ranges::find(mainRows_, before ? before->category_ : MenuData::CATEGORY_MAIN,
                                       [](const Row& main) { return CategoryOf(main.id_); });
    if (row != mainRows_.end() && !InTutorial()) {
        OpenColumn(static_cast<int>(row - mainRows_.begin()));
        GetList(kMenuMainList).SetSelectId(nowMainIndex_);
        GotoTimeLineFrame(Fixed);
    }
    return true;
}

// --- Rows --------------------------------------------------------------------------------------------------

bool SubFormGameMenuSub::IsAllowed(int menuId) const {
    // A step inside a column needs two ids, the main row that opens it and the entry itself.
    // Without ACTION the hiring step couldn't reach SHIFT. A tutorialId_ of -1 and other steps
    // allow everything.
    switch (tutorialId_) {
        case TutorialData::TUTORIAL_BUILD_SHELF:
            return menuId == MenuData::BUILD;
        case TutorialData::TUTORIAL_CLERK_PARAM_UP:
            return menuId == MenuData::ACTION || menuId == MenuData::ARRANGEMENT;
        case TutorialData::TUTORIAL_HIRE_CLERK:
            return menuId == MenuData::ACTION || menuId == MenuData::SHIFT;
        default:
            return true;
    }
}

SubFormGameMenu::Row SubFormGameMenuSub::MakeRow(const MenuData& entry) const {
    return {entry.id_, entry.titleName_, entry.seb_, entry.iconFrame_, IsAllowed(entry.id_) ? 255 : 128};
}

void SubFormGameMenuSub::FillMainRows() {
    mainRows_.clear();
    for (const MenuData* entry : MainEntries()) {
        Row& row = mainRows_.emplace_back(MakeRow(*entry));
        row.num_ = CountOfMainRow(row.id_);
        row.showNew_ = IsMainRowNew(entry);
        row.showCallout_ = (row.id_ == MenuData::PRODUCT && showPrUpdate_) ||
                           (row.id_ == MenuData::ACTION && MenuState::GetCount(MenuData::ACHIEVEMENT) > 0);
    }
    Trace(u"Total main List :", mainRows_.size());
}

// nowMainIndex_ has to be set before ShowColumn, which presses the row by it. A row without
// discovered entries ends with the column shut but itself pressed.
void SubFormGameMenuSub::OpenColumn(int mainIndex) {
    nowMainIndex_ = mainIndex;
    subRows_.clear();
    for (const MenuData* entry : DiscoveredEntries(CategoryOf(port::At(mainRows_, mainIndex).id_))) {
        Row& row = subRows_.emplace_back(MakeRow(*entry));
        row.num_ = MenuState::GetCount(row.id_);
        row.showNew_ = MenuState::HasNews(row.id_);
    }
    Trace(u"Total Sub List :", subRows_.size());
    ShowColumn(!subRows_.empty());
    if (showSubMenu_ && canvas_().IsPlayedByKeys()) keyFocus_.ResetFocus(kMenuSubList);
}

void SubFormGameMenuSub::ShowColumn(bool isOpen) {
    showSubMenu_ = isOpen;
    // The campaign's card is shown while three things hold: a column is open, a PR is selected for
    // the current month, and the column contains the PR row.
    showPR_ = isOpen && PRManager::GetInstance().GetSelectedPR(PRManager::MONTH::CURRENT) >= 0 &&
              std::ranges::count(subRows_, MenuData::PR, &Row::id_) > 0;
    for (int i = 0; Row & row : mainRows_) {
        const bool pressed = i++ == nowMainIndex_;
        row.buttonFrame_ = pressed;
        // In the tutorial alpha_ already shows which rows are allowed (255 or 128, from MakeRow),
        // so it is left alone. Otherwise an open column dims the unpressed rows to 192, and
        // closing it brings them back to 255.
        if (!InTutorial()) row.alpha_ = showSubMenu_ && !pressed ? 192 : 255;
    }
    if (!showSubMenu_) return;
    InitScrollList(kMenuSubList, 1, static_cast<int>(subRows_.size()));
    GetList(kMenuSubList).SetSelectId(0);
}

// --- Choices -----------------------------------------------------------------------------------------------

bool SubFormGameMenuSub::OnSelectedScrollList(int id) {
    if (dialog_ || IsFinished()) return false;
    Trace(u"ScrollID ", id);
    // Both lists report here, and the column's ids start at SUBMENU_STARTID: 53 is row 3 of the
    // column. The main rows must therefore stay below 50.
    if (id < SUBMENU_STARTID) {
        ChooseMain(id);
    } else {
        ChooseSub(id - SUBMENU_STARTID);
    }
    return false;
}

void SubFormGameMenuSub::ChooseMain(int index) {
    const int id = port::At(mainRows_, index).id_;
    if (!IsAllowed(id)) return;
    // Worked out before ShowColumn or OpenColumn changes these fields. A second press on the open
    // row shuts its column.
    const bool closes = showSubMenu_ && index == nowMainIndex_;
    AppData::PlaySe(closes ? SoundDefine::CloseSubForm : SoundDefine::ChangeMainMenu);
    if (closes)
        ShowColumn(false);
    else
        OpenColumn(index);
    if (id == MenuData::BUILD) OpenBuild();
}

/// Over its first row a column goes on with the last one, and the goal is reached from the log, or below the
/// columns where the campaign hides that. Whoever presses the right arrow to get into a column stays there.
int SubFormGameMenuSub::GetNextFocusUid(const KeyFocusRect* current, Key::ID keyId) {
    if (!current) return -1;
    if (current->uId == kLog) return keyId == Key::RIGHT ? kAreaGoal : -1;
    if (!current->scrollList) return -1;
    if (keyId == Key::UP) {
        const auto& rows = current->uId == kMenuSubList ? subRows_ : mainRows_;
        // The list is wrapped by selecting its last row and staying on the same uid: with 6 rows,
        // row 5.
        current->scrollList->SetSelectId(static_cast<int>(rows.size()) - 1);
        return current->uId;
    }
    if (keyId == Key::DOWN && showPR_) return kAreaGoal;
    return current->uId == kMenuSubList && keyId == Key::RIGHT ? kMenuSubList : -1;
}

void SubFormGameMenuSub::OpenBuild() {
    // In normal play the menu waits and closes with the build screen. In the tutorial, below, that
    // screen is pushed with no callback, so the menu is still there afterwards.
    if (!InTutorial()) return Await(screens::Create(screens::Build{}));
    if (const auto build = screens::Create(screens::Build{ModelOfTutorial(tutorialId_), tutorialId_}))
        Push(build);
}

void SubFormGameMenuSub::ChooseSub(int index) {
    Row& row = port::At(subRows_, index);
    if (!IsAllowed(row.id_)) return;
    row.buttonFrame_ = 1;
    const int rules = FindMenuEntry(row.id_).rules;
    // The mark is bit row.id_ of the flags, so id 3 clears the value 8. Ids must stay below the
    // number of bits in an int. This happens before Start, hence also for an entry that gives no
    // screen.
    if (Check(rules, MenuEntry::ClearsNew)) PlayerData::GetInstance().flg_newMark &= ~(1 << row.id_);
    const Ref<TfFormBase> child = Start(row.id_);
    const bool isAwaited = child && Check(rules, MenuEntry::Awaited);
    if (isAwaited) {
        Await(child);
    } else if (child) {
        Push(child);
    }
    AppData::PlaySe(SoundDefine::ClickAndOpen);
    prevMenuId_ = row.id_;
    // An awaited screen pops the menu through its callback. Otherwise the menu goes now, also when
    // Start gave nothing.
    if (!isAwaited) Pop(false);
}

/// Gives the entry's screen, if it has one.
Ref<TfFormBase> SubFormGameMenuSub::Start(int menuId) const {
    switch (menuId) {
        case MenuData::ALLIANCE:
            return screens::Create(screens::Alliance{-1});
        case MenuData::ARRANGEMENT:
            return screens::Create(screens::ClerkList{-1, InTutorial()});
        case MenuData::CUSTOMERLIST:
            return screens::Create(screens::CustomerInfo{});
        case MenuData::SHELFLIST:
            return screens::Create(screens::ShelfList{});
        case MenuData::AREA:
            return screens::Create(screens::StoreLocation{});
        case MenuData::SAVE:
            AppData::GetInstance().PlayJingle(SoundDefine::SaveStart);
            return SubFormDialogSaveSub::MakeSaveDialog();
        case MenuData::CONPE:
            // No screen comes of this entry: the manager is set up, and ChooseSub closes the menu
            // on the null.
            CompetitionManager::GetInstance().Init();
            return nullptr;
        default:
            const Text name = FindMenuEntry(menuId).screen;
            return name.IsNull() ? nullptr : screens::CreateByName(name);
    }
}

void SubFormGameMenuSub::Await(const Ref<TfFormBase>& child) {
    Push(child, [this](TfFormBase&) { Pop(false); });
}

// Neither button works in the tutorial: the menu would close with its screen, and nothing would open it
// again.

bool SubFormGameMenuSub::OnClick(Key::ID keyId) {
    if (keyId == Key::USER2 && !InTutorial()) {
        AppData::PlaySe(SoundDefine::ClickAndOpen);
        Await(screens::Create(screens::AreaGoal{false}));
    }
    // Init sets this key's default label to NONE in the tutorial, so the SITE test also serves as
    // the tutorial check.
    if (keyId == Key::SOFT1 && softId1_ == SoftLabel::SITE) Servers::OpenPage(Config::URL_SITE);
    SubFormGameMenu::OnClick(keyId);
    return false;
}

bool SubFormGameMenuSub::OnTouch(CUSTOM_KEY_ID keyId) {
    if (keyId == CUSTOM_KEY_ID::LOG && !InTutorial()) {
        AppData::PlaySe(SoundDefine::ClickAndOpen);
        Await(screens::CreateByName(u"CustomerLog"));
    }
    return false;
}

}  // namespace game
