#pragma once

#include "base/port/Core.h"
#include "base/types/Color.h"
#include "base/types/Rect.h"
#include "base/types/Size.h"
#include "framework/core/FormEngine.h"
#include "framework/data/TfDataPack.h"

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
    void SetText(const ITalkData* data, const Text& arguments = nullptr);
    void SetText(const Ref<TfDataPack>& chara, std::vector<Text> pages, const Text& arguments = nullptr);

    Text Title = u"会話ウィンドウ";
    Ref<TfDataPack> Chara;
    int HeaderSize = 10, FooterSize = 28;
    SizeF Size{204, 123};               // of the inside
    int ForeColor = Color(37, 35, 54);  // of the texts; fixed with the first one

    bool PreUpdate() override;
    bool PreDraw(Graphics& g) override;

  protected:
    virtual void DrawName(Graphics& g, const Rect& area, const TfDataPack& chara);
    virtual void DrawChara(Graphics& /*g*/, float /*x*/, float /*y*/, const TfDataPack& /*chara*/) {}

  private:
    void ShowPage();
    /// What comes after the last page; false when the talk is over.
    bool GoOn();

    const ITalkData* talkData_ = nullptr;
    std::vector<Text> textList_;
    int textIndex_ = 0;
    Text arguments_;
    Ref<TextLayout> textLay_;  // null before the first text
    bool show_ = true;

    // The window of another speaker waits a little after the last one.
    static inline TfDataPack::Thing lastTalkChara_;
    static inline std::int64_t lastTalkTime_ = -1000;
};

}  // namespace tarvex::framework
