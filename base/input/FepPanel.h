#pragma once

#include "base/port/Core.h"

#include <memory>

namespace tarvex {

namespace TarvexPlugin {
struct PanelResult;
}

/// A panel in which the player enters one line: a title, the text and two buttons. Start it and let the form
/// manager poll it.
class FepPanel : public std::enable_shared_from_this<FepPanel> {
  public:
    static constexpr int SOFT_KEY_1 = 0, SOFT_KEY_2 = 1;
    static constexpr int BUTTON_PRESSED = 1, SELECTION_CHANGED = 2, TEXT_CHANGED = 3;

    /// The platform's panel lays its parts out itself, whatever their place.
    class Component {
      public:
        virtual ~Component() = default;
        static constexpr int GetHeight() noexcept { return 12; }
        static constexpr void SetLocation(int /*x*/, int /*y*/) noexcept {}
    };
    class Label : public Component {
      public:
        /// Translates the text.
        explicit Label(const Text& text = u"");
        static constexpr int GetWidth() noexcept { return 240; }
        static void SetText(const Text& /*text*/) {}
        Text text_;
    };
    class TextBox : public Component {
      public:
        static constexpr int NUMBER = 0, ALPHA = 1, KANA = 2;

        explicit TextBox(const Text& text);
        static constexpr int GetWidth() noexcept { return 240; }
        void SetInputMode(int mode) noexcept { mode_ = mode; }
        void SetMaxLength(int length) noexcept { maxLength_ = length; }
        const Text& GetText() const noexcept { return text_; }

        Text text_;
        int mode_ = KANA, maxLength_ = 0;
    };
    class Button : public Component {
      public:
        explicit Button(const Text& text);
        static constexpr int GetWidth() noexcept { return 60; }
        static constexpr void SetEnabled(bool /*enable*/) noexcept {}
        Text label_;
    };
    /// A panel shows itself, and the canvas is always what is seen.
    struct Display {
        static void SetCurrent(const auto& /*shown*/) {}
    };

    FepPanel() = default;
    FepPanel(const FepPanel&) = delete;
    FepPanel& operator=(const FepPanel&) = delete;
    virtual ~FepPanel() = default;

    /// The panel that is open, or null.
    static const Ref<FepPanel>& Current() noexcept { return current_; }
    /// The keyboard of a phone takes a part of the screen for it. The game keeps its size meanwhile.
    static bool CoversScreen();

    /// A first button confirms, a second one cancels.
    void Add(const Ref<Component>& component);
    static constexpr int GetWidth() noexcept { return 240; }
    static constexpr int GetHeight() noexcept { return 240; }
    // It has buttons of its own.
    static void SetLayoutManager(const auto& /*manager*/) {}
    static void SetComponentListener(const auto& /*listener*/) {}
    static void SetSoftLabel(int /*key*/, const Text& /*text*/) {}
    /// Waits for the answer. Throws where the panel is drawn by the game.
    void Show();
    void Start() { Start_iOS(text_->maxLength_); }
    /// With another limit than the text box's.
    void Start_iOS(int maxLen);
    /// Polled once a frame; true once, when the panel has finished.
    bool Update();

    virtual void ComponentAction(const Ref<Component>& c, int type, int param) = 0;

    /// In half-width cells.
    static int GetStringLength(const Text& s);
    static bool IsSimpleChara(char16_t c);

  private:
    void Apply(const TarvexPlugin::PanelResult& result);

    static inline Ref<FepPanel> current_;

    Ref<Label> label_;
    Ref<TextBox> text_;
    Ref<Button> btn1_, btn2_;
};

}  // namespace tarvex
