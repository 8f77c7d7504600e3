#pragma once

#include "game/screens/base/SubForm.h"

#include <functional>
#include <vector>

namespace game {

class ChipModel;
class SubFormEx;

/// A row of the developer menu. Its functions are given the entry that is picked.
struct DebugItemData {
    enum Rule {
        Stays = 1,      // choosing it doesn't close the menu
        Pulse = 2,      // holding the key doesn't repeat it
        KeepsPick = 4,  // through a change of the page
        Jumps = 8,      // the key 1 goes on by 50
    };

    Text title;
    std::function<Text(int)> subject = {};  // follows the title
    std::function<Text(int)> value = {};
    int count = 0;                          // of the entries that left and right pick from
    std::function<void(int)> step = {};     // or what they do, with -1 and 1
    std::function<Text(int)> refusal = {};  // unless it is null, shown in place of the command
    std::function<void(int)> select = {};
    int rules = 0;
    int picked = 0;
};
using DebugPage = std::vector<DebugItemData>;

/// The menu of developers' builds: pages of commands on the running game, and viewers of its sprites.
class DebugForm : public SubForm {
  public:
    enum : int { PAGE_MAIN, PAGE_EVENT, PAGE_CHARA, PAGE_ALLCHARA, PAGE_CHIP };
    static constexpr int LINE_HEIGHT = 14, CHARA_HEIGHT = 40;
    static constexpr FormState STATE_MAIN{0, u"STATE_MAIN", u"game.DebugForm", TfSoftLabel::NONE,
                                          TfSoftLabel::MODORU};

    DebugForm() { SetFormStyle(FormStyles::FullDialog); }

    Text ClassName() const override { return u"DebugForm"; }
    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;

    /// Row 0 turns the pages.
    DebugPage& GetRows() { return port::At(pages_, page_); }
    /// The first entry is picked again in all rows of the page but those that keep theirs.
    void initSelect();
    /// How many rows fit.
    static int GetScrollShowMax() { return GetScrollBarHeight() / LINE_HEIGHT; }
    /// At the foot, for a moment.
    void ShowText(const Text& text) { text_ = text, wait_ = 20; }
    /// Shows that layout on top: working where it can be made to, else bare.
    static void StartFormEditor();
    // Nothing in this game uses these.
    static constexpr bool OnTouchSubFormScrollList(int /*id*/) { return false; }
    static constexpr bool IsNoDamageMode() { return false; }

    static inline int formEditorId_ = 0;

  private:
    struct Chara {
        int kind, id;
    };

    DebugPage GetMainText();
    static DebugPage GetEventText();
    void AddViewerPages();
    void InitCharaList();
    void InitChipList();
    void ChangePage(int step);
    void RunRow(DebugItemData& row);
    int Picked(int row) { return port::At(GetRows(), row).picked; }
    static int GetScrollBarHeight();

    void DrawScroll(Graphics& g) const;
    void DrawRow(Graphics& g, int key, int y);
    void DrawCharaPair(Graphics& g);
    void DrawAllCharas(Graphics& g);
    void DrawChips(Graphics& g);

    std::vector<DebugPage> pages_;
    std::vector<Chara> allCharaList;
    std::vector<ChipModel*> chipList;
    int wait_ = 0;
};

/// What the pages are written with.
namespace debug {

/// "3/119"
std::function<Text(int)> Position(int count);
void Say(const Text& message);
/// Above the menu, which then closes. Null shows nothing.
void Show(const Ref<TfFormBase>& screen);

}  // namespace debug

}  // namespace game
