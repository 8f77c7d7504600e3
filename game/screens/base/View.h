#pragma once

#include "game/formkit/MyBalloon.h"
#include "game/formkit/effects/Particle.h"
#include "game/screens/base/Layout.h"

#include <memory>
#include <optional>
#include <vector>

namespace game::layout {

/// A table at work for one screen: what its elements remember from frame to frame, and their drawing.
class View {
  public:
    using Area = MyFormEditor::Rect;

    explicit View(SubFormEx& screen);

    /// True when all lists are at rest.
    bool Update();
    /// How far the drawing went: all the way, or to a window that isn't open or is hidden by another screen.
    enum class Outcome { Whole, Opening, Covered };
    Outcome Draw(Graphics& g);

    const Element& GetElement(int uid) { return *Find(uid).element; }
    Area GetRect(int uid) { return Find(uid).onScreen; }
    MyFormEditor::MyTextLayout& GetText(int uid);
    MyFormEditor::MyBalloon& GetBalloon(int uid);
    const Ref<SubFormEx>& GetModule(int uid) { return ModuleOf(Find(uid, Kind::Module)); }
    void ForModules(auto action) {
        for (Node* node : modules_) {
            if (const Ref<SubFormEx> module = node->module) action(*module);
        }
    }
    const KeyFrame* GetScreenKeyFrame() const { return screenTrack_.At(screen_.currentTimeLineFrameId_); }

    // --- Lists -------------------------------------------------------------------------------------------

    ScrollList& GetList(int uid) { return ListOf(Find(uid, Kind::List)); }
    void InitLists(int uid, int columns, int rows);
    void DropListFocus();
    void OnTouchEvent(TouchEvent& e);
    /// Scrolls the list at this point of the screen, or else the only one that can be scrolled.
    /// False when there is none.
    bool TurnWheel(const Point& at, int lines);
    struct Click {
        MyFormEditor::RESULT_ONCLICK result = MyFormEditor::RESULT_ONCLICK::NONE;
        int row = -1, listId = 0;
    };
    Click ClickLists(Key::ID keyId);
    /// Of the list that reports this row.
    int GetListIdOf(int row) const;

    // --- Buttons, by their touch values ------------------------------------------------------------------

    /// -1 when no element has the key.
    int GetUidOf(Key::ID keyId) const;
    /// A button with a picture that swells was in the last draw.
    bool HasPress(int value) const { return FindPress(value) != nullptr; }
    void StartPress(int value) const;

  private:
    /// A text as it is shown, and what it was made of.
    struct Words {
        struct Argument {
            std::int64_t number = 0;
            Text text;
        };
        Source source = nullptr;
        std::vector<Argument> args;
        Text shown;  // null: not made yet
        Text begun;  // what is being typed
        std::unique_ptr<MyFormEditor::MyTextLayout> typed;
        std::unique_ptr<MyFormEditor::MyBalloon> balloon;
        bool isTyping = false;  // a blocking text was incomplete in the last draw
    };

    struct Node {
        const Element* element = nullptr;
        int end = 0;  // the node after its last descendant
        const Node* alphaSource = nullptr;
        MyFormEditor::Track track;
        Source text = nullptr;  // its own, or the one picked

        // As it was last drawn
        int lastDraw = -1;
        Area onScreen;
        int alpha = 255;
        bool takesTouch = true;

        int ticks = 0;  // frames that a sprite has run; updates of an emitter
        float driftX = 0, driftY = 0;
        std::vector<Words> words;  // in a list, one for each cell in view
        std::unique_ptr<ScrollList> list;
        std::vector<MyFormEditor::Particle> particles;
        bool emits = false;
        Ref<SubFormEx> module;
    };

    /// What children are drawn within.
    struct Parent {
        Area area;
        const void* row = nullptr;
        int index = -1;      // of the row
        int rowSlots = 1;    // more rows than this are never seen at once
        int rowAlpha = 255;  // less takes the place of all alphas
        bool rowHasFocus = true;
        int scale = 100;
    };

    /// An element as it is drawn now.
    struct Look {
        Area area;
        int alpha, scale, angle;
        Blend blend;
        Picture picture;
        int image, frame, flip, font;
        Color color;
        Source text;
        float value = 0;
        bool runs = true;  // nothing holds its frame
        bool touch, focus = true;
    };

    struct Press {
        int value;
        const Element* element;
        Look look;  // on the screen
    };

    Node& Find(int uid, std::optional<Kind> kind = {});
    Scope ScopeOf(const Parent& parent) const { return {screen_, parent.row, parent.index}; }
    bool WasDrawn(const Node& node) const { return node.lastDraw == draws_; }

    // ViewPlacing.cpp
    bool IsVisible(const Node& node, const Parent& parent, const KeyFrame* key) const;
    Look GetLook(const Node& node, const Parent& parent, const KeyFrame* key) const;
    static void ApplyBindings(const Element& e, const Scope& scope, MyFormEditor::Pose& pose, Look& look);
    void ApplyKeyFrame(const KeyFrame& key, Look& look) const;
    Area Place(const Node& node, const Parent& parent, const MyFormEditor::Pose& pose,
               const Look& look) const;
    void ApplyEffects(const Node& node, const Parent& parent, Look& look) const;

    // View.cpp
    void DrawChildren(Graphics& g, int first, int end, const Parent& parent);
    void DrawNode(Graphics& g, Node& node, const Parent& parent);
    bool OpenWindow(Graphics& g, Node& node, const Parent& parent, const Look& look);
    void DrawContents(Graphics& g, Node& node, const Parent& parent, const Look& look);
    void CallHook(Graphics& g, const HookFn& hook, const Element& e, const Parent& parent, const Look& look);
    void AddButton(Graphics& g, Node& node, const Parent& parent, const Look& look);
    Area GetButtonArea(Graphics& g, Node& node, const Parent& parent, const Look& look);
    const Press* FindPress(int value) const;
    const Ref<SubFormEx>& ModuleOf(Node& node);
    void DrawModule(Graphics& g, Node& node, const Look& look);

    // ViewPictures.cpp
    static void SetBlend(Graphics& g, Blend blend, int alpha);
    static Area PartOf(const Element& e, const tarvex::Image& image);
    void DrawPicture(Graphics& g, Node& node, const Parent& parent, const Look& look);
    static void DrawShape(Graphics& g, const Element& e, const Look& look);
    static void DrawImage(Graphics& g, const Element& e, const Look& look);
    static void DrawPattern(Graphics& g, Node& node, const Look& look);
    static void DrawSprite(Graphics& g, const Element& e, const Look& look);
    static void DrawGauge(Graphics& g, const Element& e, const Look& look);
    void DrawArrows(Graphics& g, const Element& e, const Look& look);
    void UpdateEmitter(Node& node);
    void DrawEmitter(Graphics& g, Node& node, const Parent& parent, const Look& look);

    // ViewTexts.cpp
    static Words& SlotOf(Node& node, const Parent& parent);
    Words& GetWords(Node& node, const Parent& parent, Source source);
    static MyFormEditor::MyTextLayout& TypedOf(const Element& e, Words& words);
    static MyFormEditor::MyBalloon& BalloonOf(const Element& e, Words& words);
    void ForgetOtherLanguage();
    void UpdateTyping(Node& node);
    void DrawTitle(Graphics& g, Node& node, const Parent& parent, const Look& look);
    void DrawText(Graphics& g, Node& node, const Parent& parent, const Look& look);
    static void DrawLabel(Graphics& g, const Element& e, const Text& text, const Look& look);
    static void DrawTextBox(Graphics& g, const Element& e, const Text& text, const Look& look);
    void DrawTyped(Graphics& g, const Element& e, Words& words, const Look& look);
    void DrawNumber(Graphics& g, Node& node, const Parent& parent, const Look& look);

    // ViewLists.cpp
    ScrollList& ListOf(Node& node);
    ScrollList MakeList(const Element& e, int columns, int rows) const;
    bool UpdateList(Node& node);
    void DrawList(Graphics& g, Node& node, const Look& look);
    void DrawRows(Graphics& g, Node& node, const Area& area);
    void Highlight(Graphics& g, const ListStyle& style, const Area& cell) const;

    SubFormEx& screen_;
    std::vector<Node> nodes_;  // as the table's elements
    std::vector<Node*> lists_, modules_;
    std::vector<const KeyFrame*> keys_;  // by uid
    MyFormEditor::Track screenTrack_;
    std::vector<Press> presses_;
    Text language_;  // of the texts that were made

    // The draw
    int draws_ = 0;
    Outcome outcome_ = Outcome::Whole;
    Size size_;  // of the view
};

}  // namespace game::layout
