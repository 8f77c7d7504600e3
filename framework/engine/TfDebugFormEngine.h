#pragma once

#include "base/port/Core.h"
#include "base/types/Rect.h"
#include "framework/core/FormEngine.h"

#include <cstdint>
#include <functional>
#include <map>
#include <vector>

namespace tarvex::framework {

class ScrollComponent;

/// A menu for developers. While the form draws, it declares the rows of the present page; the engine draws
/// them and acts on keys and touches in the next update.
class TfDebugFormEngine : public FormEngine {
  public:
    using GetMethod = std::function<std::int64_t()>;
    using SetMethod = std::function<void(std::int64_t)>;
    using IndexMethod = std::function<void(int)>;

    // Rows. A click is Select on the row.
    void AddLabel(std::vector<Text> labels);
    void AddButton(const Text& name, std::function<void()> onClick);
    /// One of `maximum` choices; without a getter the menu remembers it.
    void AddIndex(const Text& name, const Text& caption, int maximum, IndexMethod onIndexChanged);
    void AddIndex(const Text& name, const Text& caption, int maximum, GetMethod get, SetMethod set,
                  IndexMethod onClickIndex = {});
    void AddValue(const Text& name, const Text& caption, std::int64_t minimum, std::int64_t maximum,
                  std::int64_t increment, GetMethod get, SetMethod set, std::function<void()> onClick = {});

    /// With the width -1 it shares what is free.
    void AddColumn(const Text& label, int width = -1) { columns_.push_back({width, label}); }
    void ClearColumns() { columns_.clear(); }
    /// Of the line with their labels
    int GetColumnHeight() const noexcept { return columns_.empty() ? 0 : 14; }

    /// What the menu remembers of rows without a getter
    int GetIndex(const Text& name) const;
    void SetIndex(const Text& name, int index) { indexTable_[name] = index; }
    Text Current() const;  // the selected row, or null
    int CurrentIndex() const noexcept { return select_; }
    /// At the bottom, for a second.
    void SetNotice(const Text& text) { noticeText_ = text, noticeWait_ = 20; }
    int ShowNum() const;
    /// Below the rows
    Rect SafeArea() const;

    int BackColor = static_cast<int>(0xFF000000), FontColor = -1;  // ARGB

    void PostInit() override;
    bool PreUpdate() override;
    bool PreDraw(Graphics& g) override;
    void PostDraw(Graphics& g) override;
    void PreFinish() override;
    TouchValue GetTouchValue(int type, int index) override;
    bool SetTouchValue(int type, int value) override;

  private:
    static constexpr int STEP = 16, TOP = 10, FONT_HEIGHT = 10;

    struct Record {
        enum class Styles { Plain, Index, Value } Style = Styles::Plain;
        Text Name{};
        std::vector<Text> Labels{};
        Text Value = u"";  // the caption at the right
        std::int64_t Minimum = 0, Maximum = 0, Increment = 0;
        bool Clickable = false;
        GetMethod GetValue{};
        SetMethod SetValue{};
        std::function<void()> OnClick{};
        IndexMethod OnClickIndex{}, OnIndexChanged{};
    };
    struct Page {
        int select_ = 0, scroll_ = 0;
    };
    struct Column {
        int width_;
        Text label_;
    };

    int CurrentIndexOf(const Record& row) const;
    void ChangeIndex(const Record& row);
    void ChangeValue(const Record& row);
    void Click(const Record& row);
    void TurnPage(const Text& key);

    /// Where a column is.
    struct Span {
        int x, width;
    };
    std::vector<Span> LayOutColumns(int width) const;
    void Draw(Graphics& g);
    void PlaceScrollBar();
    void DrawRow(Graphics& g, int index, int y, const std::vector<Span>& columns) const;
    void DrawNotice(Graphics& g);

    Ref<ScrollComponent> scrollBar_;
    std::vector<Record> records_;     // of this frame
    std::map<Text, Page> pageTable_;  // by the names of all rows
    std::map<Text, int> indexTable_;
    Text pageKey_ = u"";
    int select_ = 0;
    std::vector<Column> columns_;
    Text noticeText_;  // null: none
    int noticeWait_ = 0;
};

}  // namespace tarvex::framework
