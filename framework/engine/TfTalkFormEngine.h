#pragma once

#include "base/port/Core.h"
#include "base/types/Color.h"
#include "base/types/Rect.h"
#include "base/types/Size.h"
#include "framework/core/FormEngine.h"
#include "framework/data/TfDataPack.h"
#include "framework/widgets/Window.h"

#include <cstdint>
#include <vector>

namespace tarvex {
class TextLayout;
}

namespace tarvex::framework {

/// A talk of several pages, perhaps with one that follows it.
class ITalkData {
  public:
    virtual ~ITalkData() = default;
    virtual const ITalkData* GetNext() const = 0;  // or null
    virtual std::vector<Text> GetText() const = 0;
    virtual Ref<TfDataPack> GetChara() const = 0;  // who speaks
};

/// A window in which somebody talks: page by page, typed out. A text is set before the first update.
class TfTalkFormEngine : public FormEngine {
  public:
    static inline tarvex::Size DefaultWindowSize{204, 123};

    void SetText(const ITalkData* data, const tarvex::Text& arguments = nullptr);
    void SetText(const Ref<TfDataPack>& chara, std::vector<tarvex::Text> pages,
                 const tarvex::Text& arguments = nullptr);
    /// Types this in place of the present page.
    void SetText(const tarvex::Text& text, const tarvex::Text& arguments);

    tarvex::Text Title = u"会話ウィンドウ";
    Ref<TfDataPack> Chara;
    const ITalkData* TalkData = nullptr;
    int HeaderSize = 10, FooterSize = 28;
    SizeF Size{DefaultWindowSize};      // of the inside
    int ForeColor = Color(37, 35, 54);  // of the texts; fixed with the first one
    // For the drawing of a game's own engine
    tarvex::Text Text = u"";
    bool ShowName = true, ShowChara = true;
    // As they were last drawn
    framework::WindowInfo WindowInfo{};
    Rect NameArea;
    Point CharaPosition;

    bool PreUpdate() override;
    bool PreDraw(Graphics& g) override;

  protected:
    virtual void DrawName(Graphics& g, const Rect& area, const TfDataPack& chara);
    static void DrawName(Graphics& g, const Rect& area, const tarvex::Text& text);
    virtual void DrawChara(Graphics& /*g*/, float /*x*/, float /*y*/, const TfDataPack& /*chara*/) {}

  private:
    void ShowPage();
    /// What comes after the last page; false when the talk is over.
    bool GoOn();

    std::vector<tarvex::Text> textList_;
    int textIndex_ = 0;
    tarvex::Text arguments_;
    Ref<TextLayout> textLay_;  // null before the first text
    bool show_ = true;

    // The window of another speaker waits a little after the last one.
    static inline TfDataPack::Thing lastTalkChara_;
    static inline std::int64_t lastTalkTime_ = -1000;
};

}  // namespace tarvex::framework
