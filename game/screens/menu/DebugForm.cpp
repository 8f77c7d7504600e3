// Nothing below is translated: only developers see it.
#include "game/screens/menu/DebugForm.h"

#include "base/graphics/text/TextLayout.h"
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/area/SubFormMapSelect.h"
#include "game/screens/base/Screen.h"
#include "game/screens/base/ScreenRegistry.h"
#include "game/screens/customer/SubFormCustomerCard.h"
#include "game/screens/customer/SubFormCustomerCard2.h"
#include "game/screens/customer/SubFormCustomerItemList.h"
#include "game/shell/GameView.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/AppDraw.h"
#include "game/store/map/Building.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/BodySet.h"
#include "resid/chip.h"

namespace game {

std::function<Text(int)> debug::Position(int count) {
    return [count](int picked) { return Concat(picked, u"/", count - 1); };
}

void debug::Say(const Text& message) {
    Show(SubFormDialogOKSub::MakeOKDialog(message));
}

void debug::Show(const Ref<TfFormBase>& screen) {
    screens::PushOnTop(screen);
}

namespace {

constexpr int kBalloonRow = 10, kFirstHiredClerk = 5;
constexpr int kCharaWidth = 36, kChipWidth = 65, kChipHeight = 75;

Text BodySheetText(int id) {
    const Ref<Seb>& sheet = Res::GetSeb(Res::Package::body, id);
    return Concat(u"[", id, u"]", sheet ? sheet->GetName().Replace(u".seb", u"").ToUpper() : u"");
}

int PerLine(int width) {
    return std::max(GameView::GetGameWidth() / width, 1);
}

void DrawSample(Graphics& g, int kind, int id, const Point& at, int seb, int frame, bool inUniform) {
    AppDraw::DrawCharacter(g, kind, at.X, at.Y, id, seb, BodySet::GetFrame(seb, frame, true),
                           inUniform ? Data::clerkUniformData[0].img_ : -1);
}

void DrawDirectionButtons(Graphics& g, int count) {
    constexpr std::pair<Text, Key::ID> kButtons[] = {
        {u" ↑ ", Key::UP}, {u"↓", Key::DOWN}, {u"←", Key::LEFT}, {u"→", Key::RIGHT}};
    const int y = GameView::GetGameHeight() - 50;
    g.SetColor(Color(60, 255, 60));
    for (int i = 0; i < count; ++i) {
        g.DrawRect(20 + 50 * i, y, 50, 26);
        g.DrawString(kButtons[i].first, 45 + 50 * i, y, layout::CT);
        Key::AddTouch(g, {20 + 50 * i, y, 50, 50}, kButtons[i].second);
    }
}

/// What the screens that need arguments are previewed with: any row of their table, or what the store has.
struct Preview {
    Text name;
    Ref<TfFormBase> (*make)();
};

int AnyOf(const auto& table) {
    return Util::Random(table.Size());
}

CustomerList AllCustomers() {
    return RecordsOf(Data::customerData, [](const CustomerData&) { return true; });
}

std::vector<Building*> Shelves() {
    return MapManager::GetInstance().GetShelfListSorted(S::CurrentMapId);
}

/// A store without shelves shows the bare layout.
template <class Make>
Ref<TfFormBase> WithShelf(Make make) {
    const std::vector<Building*> shelves = Shelves();
    return shelves.empty() ? nullptr : make(*shelves.front());
}

constexpr Preview kPreviews[] = {
    {u"AnnualPoints", [] { return screens::Create(screens::AnnualPoints{}); }},
    {u"AnnualSales", [] { return screens::Create(screens::AnnualSales{AnyOf(Data::annualSalesData)}); }},
    {u"ChipProductSetting",
     [] {
         return WithShelf([](Building& shelf) {
             return screens::Create(screens::ChipProductSetting{shelf.GetMapChip()});
         });
     }},
    {u"CustomerCard", []() -> Ref<TfFormBase> { return Make<SubFormCustomerCardSub>(0, AllCustomers()); }},
    {u"CustomerCard2", []() -> Ref<TfFormBase> { return Make<SubFormCustomerCard2Sub>(0, AllCustomers()); }},
    {u"CustomerItemList",
     []() -> Ref<TfFormBase> {
         return Make<SubFormCustomerItemListSub>(0, nullptr, *AllCustomers().front());
     }},
    {u"Dev", [] { return screens::Create(screens::Dev{AnyOf(Data::typeData)}); }},
    {u"Event", [] { return screens::Create(screens::Event{AnyOf(Data::eventMsgData)}); }},
    {u"GetReward", [] { return screens::Create(screens::GetReward{AnyOf(Data::regiEquipmentData)}); }},
    {u"Instock",
     [] { return WithShelf([](Building& shelf) { return screens::Create(screens::Instock{&shelf}); }); }},
    {u"MapSelect",
     []() -> Ref<TfFormBase> {
         return Make<SubFormMapSelectSub>(0, std::vector{&PlayerData::GetInstance().CurrentArea()}, false);
     }},
    {u"NewProduct", [] { return screens::Create(screens::NewProduct{AnyOf(Data::productData)}); }},
    {u"News", [] { return screens::Create(screens::News{AnyOf(Data::newsData)}); }},
    {u"Purchase",
     [] { return WithShelf([](Building&) {
              return screens::Create(screens::Purchase{0, Shelves()});
          }); }},
    {u"RegularUp", [] { return screens::Create(screens::RegularUp{AnyOf(Data::customerData)}); }},
    {u"SpReward", [] { return screens::Create(screens::SpReward{AnyOf(Data::productData)}); }},
};

Ref<TfFormBase> MakeSample(const Text& name) {
    const auto preview = std::ranges::find(kPreviews, name, &Preview::name);
    if (preview != std::end(kPreviews)) return preview->make();
    if (screens::byName.contains(name)) return screens::CreateByName(name);
    const ScreenRegistry::Entry* entry = ScreenRegistry::GetInstance().Find(name);
    return entry && entry->logic ? entry->logic() : nullptr;
}

}  // namespace

void DebugForm::StartFormEditor() {
    const Text& name = ScreenRegistry::FormEditorNames()[static_cast<std::size_t>(formEditorId_)];
    Ref<SubFormEx> screen = As<SubFormEx>(MakeSample(name));
    if (!screen) screen = ScreenRegistry::GetInstance().MakeFormEditor(formEditorId_);
    if (!screen) return;
    screen->ShowDebugButton(name, true);
    FormManager::GetInstance().Push(screen);
}

bool DebugForm::Init() {
    SubForm::Init();
    ChangeState(STATE_MAIN);
    pages_ = {GetMainText(), GetEventText()};
    AddViewerPages();
    for (DebugPage& page : pages_) {
        page.insert(page.begin(), {.title = u"<< ページ >>",
                                   .value = [this](int) { return ToText(page_); },
                                   .step = [this](int step) { ChangePage(step); }});
    }
    InitCharaList();
    InitChipList();
    return true;
}

void DebugForm::AddViewerPages() {
    static constexpr Text kDirections[] = {u"[UP]", u"[RIGHT]", u"[DOWN]", u"[LEFT]"};
    const auto number = [](int picked) { return ToText(picked); };
    const auto picker = [](const Text& title, std::function<Text(int)> value, int count, int first = 0) {
        return DebugItemData{.title = title,
                             .value = value,
                             .count = count,
                             .rules = DebugItemData::KeepsPick,
                             .picked = first};
    };
    const int sheets = static_cast<int>(Resource::body->seb.size());
    pages_.push_back({picker(u"お客id", number, Data::customerData.Size()),
                      picker(u"お客アニメーション", BodySheetText, sheets),
                      picker(u"店員id", number, Data::clerkData.Size()),
                      picker(u"店員アニメーション", BodySheetText, sheets), picker(u"背景", number, 3)});
    pages_.push_back({picker(u"Seb ID", BodySheetText, sheets)});
    pages_.push_back({picker(
        u"方向", [](int dir) { return kDirections[dir]; }, 4, 1)});
}

void DebugForm::InitCharaList() {
    const auto add = [this](int kind, const auto& table, int first = 0) {
        for (const auto& row : table) {
            if (row.id_ >= first) allCharaList.push_back({kind, row.id_});
        }
    };
    add(AppDraw::CUSTOMER, Data::customerData);
    add(AppDraw::CLERK, Data::clerkData, kFirstHiredClerk);
    add(AppDraw::RIVAL_CLERK, Data::rivalClerkData);
    add(AppDraw::ALLIANCE, Data::allianceData);
    add(AppDraw::EVENT_CUSTOMER, Data::eventCustomerData);
    Trace(u"Total chara ", std::ssize(allCharaList));
}

void DebugForm::InitChipList() {
    chipList = RecordsOf(Data::chipModel, [](const ChipModel& model) {
        return (model.type_ == ChipModel::TYPE_FACILITY || model.type_ == ChipModel::TYPE_SHELF) &&
               model.category_ != ChipModel::CATEGORY_CATEGORY_OTHER;
    });
}

// --- Keys --------------------------------------------------------------------------------------------------

bool DebugForm::Update() {
    SubForm::Update();
    // In the viewers the scroll strip moves the selection beyond their rows.
    select_ = std::clamp(select_, 0, static_cast<int>(GetRows().size()) - 1);
    RunRow(port::At(GetRows(), select_));
    const int scrolled = scrollValue_;
    ScrollControl(static_cast<int>(GetRows().size()), GetScrollShowMax());
    if (page_ >= PAGE_ALLCHARA) scrollValue_ = scrolled;
    if (TfSoftLabel::MODORU.IsPush() || canvas_().CheckKeyPulse(Canvas::KEY_0)) Pop();
    return true;
}

void DebugForm::initSelect() {
    for (DebugItemData& row : GetRows()) {
        if (!Check(row.rules, DebugItemData::KeepsPick)) row.picked = 0;
    }
}

void DebugForm::ChangePage(int step) {
    initSelect();
    const int pages = static_cast<int>(pages_.size());
    page_ = (page_ + pages + step) % pages;
    scrollValue_ = 0;
}

void DebugForm::RunRow(DebugItemData& row) {
    Canvas& keys = canvas_();
    const int step = keys.CheckKeyRepeat(Canvas::KEY_LEFT)    ? -1
                     : keys.CheckKeyRepeat(Canvas::KEY_RIGHT) ? 1
                                                              : 0;
    const int jump = Check(row.rules, DebugItemData::Jumps) && keys.CheckKeyRepeat(Canvas::KEY_1) ? 50 : 0;
    if (row.count > 0) row.picked = (row.picked + row.count + step + jump) % row.count;
    if (row.step && step != 0) row.step(step);

    const bool chosen = Check(row.rules, DebugItemData::Pulse) ? keys.CheckKeyPulse(Canvas::KEY_SELECT)
                                                               : keys.CheckKeyRepeat(Canvas::KEY_SELECT);
    if (!chosen || !row.select) return;
    if (const Text refusal = row.refusal ? row.refusal(row.picked) : nullptr; !refusal.IsNull())
        return debug::Say(refusal);
    row.select(row.picked);
    if (!Check(row.rules, DebugItemData::Stays)) Pop();
}

// --- Drawing -----------------------------------------------------------------------------------------------

int DebugForm::GetScrollBarHeight() {
    return GameView::GetGameHeight() - 60;
}

void DebugForm::Draw(Graphics& g) {
    g.SetOrigin(0, 0);
    g.FillRect(0, 0, GameView::GetGameWidth() + 1, GameView::GetGameHeight() + 1, Color(60, 60, 255));
    g.PushFont(9);
    const Finally popFont([&] { g.PopFont(); });
    DrawScroll(g);
    const int end = std::min<int>(GetRows().size(), scrollValue_ + GetScrollShowMax());
    for (int key = scrollValue_; key < end; ++key)
        DrawRow(g, key, 10 + LINE_HEIGHT * (key - scrollValue_));
    if (page_ == PAGE_CHARA) DrawCharaPair(g);
    if (page_ == PAGE_ALLCHARA) DrawAllCharas(g);
    if (page_ == PAGE_CHIP) DrawChips(g);
    if (wait_ > 0) {
        --wait_;
        g.DrawString(text_, 2, GameView::GetGameHeight() - 14, layout::LT, Color(0, 255, 255));
    }
    DrawDirectionButtons(g, page_ >= PAGE_ALLCHARA ? 4 : 2);
}

void DebugForm::DrawScroll(Graphics& g) const {
    int lines = static_cast<int>(port::At(pages_, page_).size()), height = LINE_HEIGHT;
    if (page_ == PAGE_ALLCHARA)
        lines += std::ssize(allCharaList) / PerLine(kCharaWidth), height = CHARA_HEIGHT;
    if (page_ == PAGE_CHIP) lines += std::ssize(chipList) / PerLine(kChipWidth), height = kChipHeight;
    const int shown = std::min(GetScrollBarHeight() / height, lines);
    TfGameView::AddTouch(&g, TfGameView::ID_VSCROLLBAR, GameView::GetGameWidth() - 8, 10, 3,
                         GetScrollBarHeight(), TfGameView::VALUE_SCROLL,
                         TouchOption::Create({lines, shown, TfGameView::VALUE_SELECT}));
}

void DebugForm::DrawRow(Graphics& g, int key, int y) {
    const DebugItemData& row = port::At(GetRows(), key);
    const Text label =
        key == 0 ? row.title : Concat(key, u". ", row.title, row.subject ? row.subject(row.picked) : u"");
    const Text value = row.value ? row.value(row.picked) : u"";
    const int touchValue = TfGameView::VALUE_SELECT | key;
    const auto write = [&](const Text& text, int x, int width) {
        TextLayout::Draw(g, text, x, y, width, LINE_HEIGHT - 3, Color(255, 255, 255), 0, layout::LM);
    };
    write(label, 20, value.IsEmpty() ? 200 : 114);
    write(value, 150, 66);
    if (page_ == PAGE_MAIN && key == kBalloonRow && Data::fukidashiData.Find(row.picked))
        AppData::DrawFukidashi(g, 180, y + 15, row.picked);
    TfGameView::AddTouch(&g, TfGameView::ID_SLIST, 0, y - 1, GameView::GetGameWidth() - 12, LINE_HEIGHT,
                         touchValue, TouchOption::Create(TouchOption::FLAG_MARKER));
    if (key != select_) return;
    write(u"☆", 5, 14);
    if (value.IsEmpty()) return;
    const Ref<Seb>& arrows = Res::GetSeb(Res::RESCOM_SEB::SCROLLARW);
    const int out = loopCounter_ / 5 % 2;
    TfGameView::AddTouch(&g, TfGameView::ID_ARROWPRESS_L, 135 - out, y - 1, arrows, 0, touchValue,
                         TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY));
    TfGameView::AddTouch(&g, TfGameView::ID_ARROWPRESS_R, 218 + out, y - 1, arrows, 1, touchValue,
                         TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY));
}

void DebugForm::DrawCharaPair(Graphics& g) {
    enum Row { CHARA_ID = 1, CHARA_ANIM, CLERK_ID, CLERK_ANIM, BACKGROUND };
    if (Picked(BACKGROUND) == 2) {
        for (const int x : {30, 150})
            g.FillRect(x, 120, 60, 64, Color(255, 255, 255));
    }
    DrawSample(g, AppDraw::CUSTOMER, Picked(CHARA_ID), {60, 175}, Picked(CHARA_ANIM), frame_, false);
    DrawSample(g, AppDraw::CLERK, Picked(CLERK_ID), {180, 175}, Picked(CLERK_ANIM), frame_,
               Picked(CLERK_ID) > kFirstHiredClerk);
}

void DebugForm::DrawAllCharas(Graphics& g) {
    const int seb = Picked(1), perLine = PerLine(kCharaWidth), height = GameView::GetGameHeight();
    for (int i = 0; const auto& [kind, id] : allCharaList) {
        const Point at(25 + kCharaWidth * (i % perLine), 87 + CHARA_HEIGHT * (i / perLine - scrollValue_));
        ++i;
        if (at.Y > 0 && at.Y < height + CHARA_HEIGHT)
            DrawSample(g, kind, id, at, seb, frame_, kind == AppDraw::CLERK);
    }
    g.PushFont(12);
    TextLayout::Draw(g, u"Seb : " + BodySheetText(seb), 20, height - 17, 150, 14, Color(255, 255, 255), 0,
                     layout::LM);
    g.PopFont();
}

void DebugForm::DrawChips(Graphics& g) {
    const int dir = Picked(1), perLine = PerLine(kChipWidth);
    GameMap& map = MapManager::GetInstance().currentMap_();
    for (int i = 0; ChipModel * model : chipList) {
        const int x = 25 + kChipWidth * (i % perLine), y = 117 + kChipHeight * (i / perLine - scrollValue_);
        ++i;
        if (y < -kChipHeight || y > GameView::GetGameHeight() + kChipHeight) continue;
        Res::GetSeb(Res::RESCHIP_SEB::FLOOR)->Draw(g, x, y, 0);
        if (const int frame = model->rotation_ ? Checked(model->Core).GetRotationFrame(dir) : model->frame_;
            frame != -1) {
            model->Render(g, x, y, 0, frame, map);
            if (model->type_ == ChipModel::TYPE_SHELF && model->Check(ChipModel::FLAG_DRAW_STOCK))
                AppDraw::DrawShelfProduct(g, x, y, 0, *model, dir, nullptr, &map, true);
        }
        TextLayout::Draw(g, model->name_, x, y + 30, kChipWidth, LINE_HEIGHT, Color(255, 255, 255), 0,
                         layout::LT);
    }
}

}  // namespace game
