/*
 * Draws a developer menu whose rows are declared anew in every frame, and changes values from keys
 * and touches. PreDraw empties the rows, the form adds its own, and PostDraw recognises the page
 * by their names, restores its selection and scroll position, and draws. The next PreUpdate works
 * on the rows that this drawing left behind. Whatever must outlast a frame is therefore kept
 * outside the rows: the selection, the index table, the page table and the notice. Touches change
 * the same selection as the keys do.
 */
#include "framework/engine/TfDebugFormEngine.h"

#include "base/app/IApplication.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/input/TouchOption.h"
#include "base/types/Dir.h"
#include "framework/core/TfFormBase.h"
#include "framework/widgets/components/ScrollComponent.h"
#include "framework/world/surfaces/TfGamePad.h"
#include "framework/world/surfaces/TfGameView.h"

#include <algorithm>
#include <string>
#include <utility>

namespace tarvex::framework {
namespace {

constexpr int kLeft = 20;          // of names and columns
constexpr int kRight = 15;         // free for the scroll bar
constexpr int kArrowMargin = -25;  // on the outer side of the arrows

/// The view, or what stands for it until there is one.
struct View {
    int width = 0, height = 0;
    int softWidth = 0, softHeight = 0;  // of the soft keys over its lower end

    // Without a view all sizes stay 0, and ShowNum then answers 0 rows.
    View() {
        const TfGameView* view = TfGameView::GetInstance();
        if (!view) return;
        const Size size = TfGameView::GameSize();
        width = size.Width;
        height = size.Height;
        softWidth = view->GetSideSoftWidth();
        softHeight = view->GetSideSoftHeight();
    }
    /// Free below the rows
    int Bottom() const noexcept { return softHeight >= 1 ? softHeight + 10 : 20; }
    /// Of the names; captions and arrows follow.
    int NameWidth() const noexcept { return (40 * width - 1600) / 100; }
};

// Fills up with spaces on the left: 3 at length 2 becomes " 3". A number that is already longer
// stays whole, since the maximum with 0 keeps the count of spaces from going negative.
Text Padded(std::int64_t number, int length) {
    const Text digits = ToText(number);
    return Concat(std::u16string(static_cast<std::size_t>(std::max(0, length - digits.Length())), u' '),
                  digits);
}

}  // namespace

// --- Rows --------------------------------------------------------------------------------------------------

void TfDebugFormEngine::AddLabel(std::vector<Text> labels) {
    // The first label serves as the row's name, and so for the page key and Current. It is copied
    // before the labels are moved away.
    const Text name = labels.empty() ? Text(u"") : labels.front();
    records_.push_back({.Name = name, .Labels = std::move(labels)});
}

void TfDebugFormEngine::AddButton(const Text& name, std::function<void()> onClick) {
    records_.push_back({.Name = name, .Clickable = true, .OnClick = std::move(onClick)});
}

void TfDebugFormEngine::AddIndex(const Text& name, const Text& caption, int maximum,
                                 IndexMethod onIndexChanged) {
    // Adds the entry only if there is none. The row is declared again in each frame, and a plain
    // assignment would set the remembered choice back to 0 every time.
    indexTable_.try_emplace(name, 0);
    records_.push_back({.Style = Record::Styles::Index,
                        .Name = name,
                        .Value = caption,
                        .Maximum = maximum,
                        .OnIndexChanged = std::move(onIndexChanged)});
}

void TfDebugFormEngine::AddIndex(const Text& name, const Text& caption, int maximum, GetMethod get,
                                 SetMethod set, IndexMethod onClickIndex) {
    indexTable_.try_emplace(name, 0);
    records_.push_back({.Style = Record::Styles::Index,
                        .Name = name,
                        .Value = caption,
                        .Maximum = maximum,
                        .Clickable = onClickIndex != nullptr,
                        .GetValue = std::move(get),
                        .SetValue = std::move(set),
                        .OnClickIndex = std::move(onClickIndex)});
}

void TfDebugFormEngine::AddValue(const Text& name, const Text& caption, std::int64_t minimum,
                                 std::int64_t maximum, std::int64_t increment, GetMethod get, SetMethod set,
                                 std::function<void()> onClick) {
    records_.push_back({.Style = Record::Styles::Value,
                        .Name = name,
                        .Value = caption,
                        .Minimum = minimum,
                        .Maximum = maximum,
                        .Increment = increment,
                        .Clickable = onClick != nullptr,
                        .GetValue = std::move(get),
                        .SetValue = std::move(set),
                        .OnClick = std::move(onClick)});
}

// A name that was never declared or set counts as choice 0.
int TfDebugFormEngine::GetIndex(const Text& name) const {
    const auto entry = indexTable_.find(name);
    return entry == indexTable_.end() ? 0 : entry->second;
}

Text TfDebugFormEngine::Current() const {
    // The selection can lie outside the rows, for instance after PreDraw has emptied them, so it
    // is checked here.
    const bool exists = select_ >= 0 && select_ < static_cast<int>(records_.size());
    return exists ? records_[static_cast<std::size_t>(select_)].Name : Text();
}

// A view 240 high without columns and soft keys has room for (240 - 0 - 20 - 4) / 16 = 13 rows.
// The line of column labels takes 14 more, which leaves 12.
int TfDebugFormEngine::ShowNum() const {
    const View view;
    return std::max(0, (view.height - GetColumnHeight() - view.Bottom() - 4) / STEP);
}

Rect TfDebugFormEngine::SafeArea() const {
    const View view;
    // Five rows without columns end at 16 * 5 + 20 = 100. In a view 240 high without soft keys,
    // 120 remain between there and the lower margin of 20.
    const int y = GetColumnHeight() + STEP * std::min(ShowNum(), static_cast<int>(records_.size())) + 20;
    return {0, y, view.width, view.height - view.Bottom() - y};
}

// --- Steps -------------------------------------------------------------------------------------------------

void TfDebugFormEngine::PostInit() {
    using Scroll = ScrollComponent;
    scrollBar_ = Make<Scroll>(u"debug_scroll", Scroll::Orientations::Vertical,
                              Scroll::ScrollStyles::ScrollBar, 0, 100, 10);
    Checked(Form).AddComponent(scrollBar_, DisplayModes::Float);
    // Positions remembered from an earlier showing of the menu are dropped.
    pageTable_.clear();
    // The pad's debug panel stays closed while this menu is there; PreFinish shows it again.
    if (TfGamePad* pad = TfGamePad::GetInstance()) pad->CloseDebugPanel();
}

void TfDebugFormEngine::PreFinish() {
    if (TfGamePad* pad = TfGamePad::GetInstance()) pad->ShowDebugPanel();
}

bool TfDebugFormEngine::PreUpdate() {
    const int rows = static_cast<int>(records_.size());
    // Before the first drawing there are no rows, and the remainders below would divide by zero.
    if (rows == 0) return true;
    Canvas& canvas = Canvas::GetInstance();
    // The selection wraps around: with 4 rows, up from row 0 gives (0 + 4 - 1) % 4 = 3, and down
    // from row 3 gives 0.
    if (canvas.CheckKeyRepeat(Canvas::KEY_UP)) select_ = (select_ + rows - 1) % rows;
    if (canvas.CheckKeyRepeat(Canvas::KEY_DOWN)) select_ = (select_ + 1) % rows;
    // SetTouchValue stores its number unchecked, so the selection may still be out of range here.
    if (select_ < 0 || select_ >= rows) return true;

    // A copy: what it calls may show a dialog, during which the rows are declared anew.
    const Record row = records_[static_cast<std::size_t>(select_)];
    if (row.Style == Record::Styles::Index) ChangeIndex(row);
    if (row.Style == Record::Styles::Value && row.GetValue && row.SetValue) ChangeValue(row);
    if (row.Clickable && canvas.GetKeyPulse(Canvas::KEY_SELECT)) Click(row);
    return true;
}

int TfDebugFormEngine::CurrentIndexOf(const Record& row) const {
    // A getter has precedence over what the menu remembers under the row's name.
    return row.GetValue ? static_cast<int>(row.GetValue()) : GetIndex(row.Name);
}

void TfDebugFormEngine::ChangeIndex(const Record& row) {
    const int choices = static_cast<int>(row.Maximum);
    // Without choices there is nothing to step through, and the remainder would divide by zero.
    if (choices <= 0) return;
    Canvas& canvas = Canvas::GetInstance();
    const int before = CurrentIndexOf(row);
    int index = before;
    // Wraps at both ends: of 3 choices, left from 0 gives (0 + 3 - 1) % 3 = 2, and right from 2
    // gives (2 + 3 + 1) % 3 = 0.
    if (canvas.CheckKeyRepeat(Canvas::KEY_LEFT)) index = (index + choices - 1) % choices;
    if (canvas.CheckKeyRepeat(Canvas::KEY_RIGHT)) index = (index + choices + 1) % choices;
    if (index == before) return;
    // With a setter the value belongs to the caller, so the index table is left alone and
    // OnIndexChanged is not called.
    if (row.SetValue) return row.SetValue(index);
    indexTable_[row.Name] = index;
    if (row.OnIndexChanged) row.OnIndexChanged(index);
}

void TfDebugFormEngine::ChangeValue(const Record& row) {
    Canvas& canvas = Canvas::GetInstance();
    std::int64_t value = row.GetValue();
    // The addition stops at the limits of the 64-bit type instead of overflowing, so that the
    // range check after it sees a usable number.
    if (canvas.CheckKeyRepeat(Canvas::KEY_LEFT)) value = port::SaturatingAdd(value, -row.Increment);
    if (canvas.CheckKeyRepeat(Canvas::KEY_RIGHT)) value = port::SaturatingAdd(value, row.Increment);
    // With a range of 0 to 100 and steps of 30, right from 90 gives 120 and is cut to 100. The
    // clamping needs no key: a value of 130 from the getter is set to 100 as soon as its row is
    // selected.
    value = std::max(row.Minimum, std::min(value, row.Maximum));
    if (value != row.GetValue()) row.SetValue(value);
}

void TfDebugFormEngine::Click(const Record& row) {
    // Set before the handler, so that a notice from the handler replaces the row's name.
    SetNotice(row.Name);
    if (row.OnClick)
        row.OnClick();
    else if (row.OnClickIndex)
        row.OnClickIndex(GetIndex(row.Name));
}

TouchValue TfDebugFormEngine::GetTouchValue(int type, int /*index*/) {
    return type == TfGameView::VALUE_SELECT ? TouchValue(select_) : TouchValue::Empty;
}

bool TfDebugFormEngine::SetTouchValue(int type, int value) {
    if (type != TfGameView::VALUE_SELECT) return false;
    // Not checked against the rows: PreUpdate skips a selection that is out of range, and Draw
    // brings it back into it.
    select_ = value;
    return true;
}

// --- Drawing -----------------------------------------------------------------------------------------------

bool TfDebugFormEngine::PreDraw(Graphics& g) {
    // Has to happen before the form draws, because the form adds its rows between this and
    // PostDraw.
    records_.clear();
    const View view;
    g.FillRect(0, 0, static_cast<float>(view.width), static_cast<float>(view.height), BackColor);
    return true;
}

void TfDebugFormEngine::PostDraw(Graphics& g) {
    // The key joins the names of all rows, as in "Sound,Exit,". A name that changes thus makes
    // another page, so changing text belongs in the caption or in a later label, which are not
    // part of the key.
    port::TextBuilder names;
    for (const Record& row : records_)
        names.Add(row.Name).Add(u',');
    // Before Draw, so that the restored selection is limited to the new rows and the scroll bar
    // follows it in the same frame.
    if (const Text key = names.Build(); key != pageKey_) TurnPage(key);
    Draw(g);
    DrawNotice(g);
}

void TfDebugFormEngine::TurnPage(const Text& key) {
    // The selection and the scroll bar still hold the state of the page that is being left, so it
    // is stored before the key changes.
    if (!pageKey_.IsEmpty()) pageTable_[pageKey_] = {select_, scrollBar_->Value()};
    pageKey_ = key;
    // An empty key means that no rows were declared. A key that is not in the table yet changes
    // neither selection nor scroll position.
    if (key.IsEmpty()) {
        scrollBar_->Reset();
        select_ = 0;
    } else if (const auto page = pageTable_.find(key); page != pageTable_.end()) {
        scrollBar_->SetValue(page->second.scroll_);
        select_ = page->second.select_;
    }
    noticeText_ = nullptr;
}

// Takes the margins of 20 and 15 and the fixed widths off, then divides the rest evenly. For a
// width of 240 and columns of 45, -1 and -1, 205 - 45 = 160 remain, so each open column gets 80
// and they start at 20, 65 and 145. The division is reached only for an open column, so sharing is
// at least 1 there.
std::vector<TfDebugFormEngine::Span> TfDebugFormEngine::LayOutColumns(int width) const {
    int free = width - 35, sharing = 0;
    for (const Column& column : columns_) {
        if (column.width_ == -1)
            sharing++;
        else
            free -= column.width_;
    }
    std::vector<Span> spans;
    int x = kLeft;
    for (const Column& column : columns_) {
        spans.push_back({x, column.width_ == -1 ? free / sharing : column.width_});
        x += spans.back().width;
    }
    return spans;
}

void TfDebugFormEngine::Draw(Graphics& g) {
    // The number of rows may have shrunk since the last frame. Without any rows the inner minimum
    // is -1 and the result 0.
    select_ = std::max(0, std::min(select_, static_cast<int>(records_.size()) - 1));
    g.PushFont(FONT_HEIGHT);
    // Takes the font back however the function is left, also by an exception.
    const Finally pop([&] { g.PopFont(); });
    PlaceScrollBar();

    const std::vector<Span> columns = LayOutColumns(View().width);
    g.SetColor(78, 130, 255);
    for (std::size_t i = 0; i < columns.size(); i++) {
        if (columns_[i].label_.IsEmpty()) continue;
        g.DrawText(columns_[i].label_, static_cast<float>(columns[i].x), TOP,
                   static_cast<float>(columns[i].width), Graphics::kDefaultAnchor);
    }
    // Read after PlaceScrollBar, which may have moved the value to bring the selected row into
    // view.
    const int first = scrollBar_->Value();
    const int end = std::min(first + ShowNum(), static_cast<int>(records_.size()));
    for (int i = first; i < end; i++)
        DrawRow(g, i, GetColumnHeight() + TOP + STEP * (i - first), columns);
}

/// It shows as many rows as fit, the selected one among them.
void TfDebugFormEngine::PlaceScrollBar() {
    const View view;
    const int rows = ShowNum(), top = GetColumnHeight();
    scrollBar_->Minimum = 0;
    scrollBar_->SetMaximum(static_cast<int>(records_.size()));
    scrollBar_->LargeChange = rows;
    scrollBar_->SetPosition(1, static_cast<float>(top + 1), static_cast<float>(view.width - 5),
                            static_cast<float>(view.height - top - view.Bottom() - 2));
    // Scrolls no further than needed. With 13 rows in view from row 0, selecting row 15 sets 15 -
    // 13 + 1 = 3, so rows 3 to 15 show and the selected one is the last.
    if (const int first = scrollBar_->Value(); select_ < first)
        scrollBar_->SetValue(select_);
    else if (select_ >= first + rows)
        scrollBar_->SetValue(select_ - rows + 1);
}

void TfDebugFormEngine::DrawRow(Graphics& g, int index, int y, const std::vector<Span>& columns) const {
    const Record& row = records_[static_cast<std::size_t>(index)];
    const View view;
    const int nameWidth = view.NameWidth();
    const auto top = static_cast<float>(y);
    const auto draw = [&](const Text& text, int x, int width) {
        if (!text.IsEmpty())
            g.DrawText(text, static_cast<float>(x), top + 1, static_cast<float>(width),
                       Graphics::kDefaultAnchor);
    };
    g.SetColor(FontColor);
    if (index == select_) g.DrawString(u"○", 5, top + 1);
    if (row.Labels.empty() || columns.empty()) {
        draw(row.Name, kLeft, nameWidth - 25);
    } else {
        // Labels without a column are left out, as are columns without a label.
        for (std::size_t i = 0; i < std::min(row.Labels.size(), columns.size()); i++)
            draw(row.Labels[i], columns[i].x, columns[i].width);
    }

    int caption = nameWidth + 23;
    if (row.Style == Record::Styles::Index) {
        // Counts from 1 for the reader: index 2 of 12 shows as "[ 3/12]". Padding to the length of
        // the maximum keeps the number of characters equal for all choices.
        const Text position = Concat(u"[", Padded(CurrentIndexOf(row) + 1, ToText(row.Maximum).Length()),
                                     u"/", row.Maximum, u"]");
        g.DrawString(position, static_cast<float>(nameWidth + 21), top + 1);
        caption += g.StringWidth(position);
    }
    draw(row.Value, caption, view.width - 61 - caption);

    // Carries the kind of touch and the row in one number.
    const int value = TfGameView::VALUE_SELECT | index;
    TfGameView::AddTouch(&g, TfGameView::ID_DLGSEL, kLeft, top, static_cast<float>(nameWidth - 25), 12, value,
                         row.Clickable
                             ? TouchOption::Create(TouchOption::FLAG_MARKER | TouchOption::FLAG_TOUCH_LIGHT)
                             : nullptr);
    if (row.Style != Record::Styles::Plain) {
        // Switches between 0 and 1 every five frames. The left arrow subtracts it and the right
        // one adds it, so both move outwards together.
        const int nudge = IApplication::TotalFrames() / 5 % 2;
        TfGameView::AddTouch(&g, TfGameView::ID_ARROWPRESS_L, static_cast<float>(nameWidth + 6 - nudge),
                             top + 6, nullptr, Dir::LEFT, value,
                             TouchOption::Create()->Margin(kArrowMargin, 0, 0, 0));
        TfGameView::AddTouch(&g, TfGameView::ID_ARROWPRESS_R, static_cast<float>(view.width - 46 + nudge),
                             top + 6, nullptr, Dir::RIGHT, value,
                             TouchOption::Create()->Margin(0, kArrowMargin, 0, 0));
    }
    // A copy, so that the lower alpha of the line leaves FontColor as it is.
    Color line = FontColor;
    line.SetA(32);
    g.FillRect(0, top + 14, static_cast<float>(view.width - kRight), 0.5f, line);
}

void TfDebugFormEngine::DrawNotice(Graphics& g) {
    if (!noticeText_) return;
    const View view;
    g.SetColor(FontColor);
    // The text is centred between the soft keys: their width is left free on both sides.
    g.DrawText(noticeText_, static_cast<float>(view.softWidth),
               static_cast<float>(view.height - (view.softHeight >= 1 ? 6 : 1)),
               static_cast<float>(view.width - 2 * view.softWidth),
               Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM);
    // Counts drawn frames: the 20 from SetNotice give twenty drawings, and the last of them clears
    // the text.
    if (--noticeWait_ <= 0) noticeText_ = nullptr;
}

}  // namespace tarvex::framework
