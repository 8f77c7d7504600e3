#pragma once

#include "base/port/Core.h"
#include "base/resources/Seb.h"
#include "base/types/Padding.h"
#include "base/types/Point.h"
#include "base/types/Rect.h"
#include "base/types/Size.h"
#include "framework/widgets/Window.h"
#include "framework/world/surfaces/ComponentBase.h"

#include <vector>

namespace tarvex {
class SoundBase;
}

namespace tarvex::framework {

/// A window with a picture, characters on it and texts, which are uncovered page by page.
/// Nothing in this game uses it.
class EventDialogComponent : public ComponentBase {
  public:
    enum class CharaStyles { LargeHappy, LargeSad, Play };
    static constexpr tarvex::Size DefaultWindowSize{202, 163};

    explicit EventDialogComponent(tarvex::Text name);
    EventDialogComponent(tarvex::Text name, const Ref<Seb>& bg, int bgFrame,
                         const Ref<SoundBase>& jingle = nullptr)
        : EventDialogComponent(std::move(name)) {
        Init(bg, bgFrame, jingle);
    }

    tarvex::Text ClassName() const override { return u"EventDialogComponent"; }

    /// The picture may be null, the jingle too.
    void Init(const Ref<Seb>& bg, int bgFrame, const Ref<SoundBase>& jingle = nullptr);
    void SetText(const tarvex::Text& text) { SetText(std::vector{text}); }
    void SetText(std::vector<tarvex::Text> textList);
    void SetChara(const Ref<Seb>& seb, CharaStyles style);
    /// Uncovers most of the text at once.
    void Flush() noexcept;
    bool IsFinished() const noexcept { return TextIndex >= static_cast<int>(textList_.size()); }

    tarvex::Text Title = u"イベント";
    tarvex::Text Text = u"";  // of the page
    int TextIndex = 0;
    int HeaderSize = 2, FooterSize = 8;
    int TextExpand = 0;  // more room for the text
    Padding TextPadding{5, 7, 5, 7};
    Point PushOffset;  // of the mark that goes on; empty: the owner turns the pages
    bool IsPlaying = true;
    // Of the last draw
    framework::WindowInfo WindowInfo;
    Rect BackGroundArea, TextArea;

  protected:
    void OnDispose() override;
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
    void OnUpdate() override;

  private:
    /// How many rings of one colour each the picture has around it.
    int MeasureBorder() const;
    void DrawPicture(Graphics& g, const Rect& picture) const;
    void DrawText(Graphics& g);
    void DrawCharas(Graphics& g, const Rect& picture) const;

    Ref<Seb> backgroundSeb_, charaSeb_;
    int backgroundFrame_ = 0;
    Ref<SoundBase> jingle_;
    CharaStyles charaStyle_ = CharaStyles::LargeHappy;
    int padding_ = 0;
    std::vector<tarvex::Text> textList_;
    int frame_ = 0, textFrame_ = 0;
    bool switch_ = false;  // the page is uncovered
};

}  // namespace tarvex::framework
