/*
 * Runs the demo's one screen: it turns touches into talk or shelf changes, draws the world with a
 * clock above it, and handles the choice of language and quitting. Each update lets the components
 * run first, then collects the answer of a closed language window, and then reads the input. The
 * world comes from AppData and is only attached here. The game is saved on quitting and also when
 * the application is hidden or exits.
 */
#include "game/demo/StoreForm.h"

#include "base/app/Dialog.h"
#include "base/graphics/Graphics.h"
#include "base/port/JNumber.h"
#include "base/text/Language.h"
#include "framework/core/FormManager.h"
#include "framework/core/TarvexEngine.h"
#include "framework/world/surfaces/TfGameView.h"
#include "game/demo/Demo.h"
#include "game/demo/Person.h"
#include "resid/sound.h"

namespace game::demo {

bool StoreForm::Init() {
    AppData& data = AppData::Get();
    store_ = AddComponent(data.Store);
    ChangeState(STATE_MAIN);
    data.Play(R::Sound::BGM_MAIN);
    return true;
}

bool StoreForm::Update() {
    UpdateComponents();
    // The window is pushed without waiting for it, so its end is noticed here in a later frame.
    if (languages_ && !languages_->IsAlive()) TakeLanguage();
    if (canvas_().GetKeyPulse(Canvas::KEY_SELECT)) Touch(store_->Cursor());
    if (TfSoftLabel::MENU.IsPush()) ChooseLanguage();
    if (TfSoftLabel::SYURYOU.IsPush()) AskToQuit();
    return true;
}

void StoreForm::Touch(const Point& at) {
    Ref<Person> nearest;
    for (const Ref<Person>& person : store_->GetObjects<Person>()) {
        // Of several people under the point, the one with the greatest Y wins, and a tie keeps the
        // first found.
        if (person->IsHit(PointF(at)) && (!nearest || nearest->Position.Y < person->Position.Y))
            nearest = person;
    }
    const AppData& data = AppData::Get();
    if (nearest) {
        nearest->Speak();
        data.Play(R::Sound::SE_BUTTON);
        return;
    }
    StoreMap& map = store_->Map();
    const Location cell = map.GetCellLocation(PointF(at), true);
    // Removal is tried first. A touch on a shelf clears it, and the short circuit keeps the same
    // touch from placing it again.
    if (map.RemoveShelf(cell) || map.PlaceShelf(cell))
        data.Play(R::Sound::SE_DECIDE);
    else if (map.IsFloor(cell))
        data.Play(R::Sound::SE_03_MISS);
}

void StoreForm::Draw(Graphics& g) {
    const Size view = TfGameView::GameSize();
    // Read before the resize and put back after it, so that the same spot stays in the middle of
    // the view.
    const PointF center = store_->Camera.Center();
    // The screen may end within a unit.
    const SizeF size(static_cast<float>(view.Width + 1), static_cast<float>(view.Height + 1));
    if (size != store_->Size()) {
        store_->SetPosition(0, 0, size.Width, size.Height);
        store_->Camera.SetCenter(center);
    }
    DrawComponents(g);
    // Rounded down to ten minutes, so that the last digit can be a fixed 0: minute 587 becomes 580
    // and shows 9:40.
    const int minutes = store_->Time / 10 * 10;
    g.FillRoundRect(6, 6, 60, 20, 6, static_cast<int>(Color(30, 34, 48, 190)));
    g.SetColor(Graphics::WHITE);
    g.DrawString(Concat(minutes / 60, u":", minutes % 60 / 10, u"0"), 36, 9, Graphics::ANCHOR_CENTER);
}

// --- Language and end --------------------------------------------------------------------------------------

void StoreForm::ChooseLanguage() {
    std::vector<Text> titles;
    int current = 0;
    for (const Language::LanguagePackFile& language : Language::GetSystemLanguagePackFiles()) {
        if (language.file == Language::GetLanguagePackFile()) current = static_cast<int>(titles.size());
        titles.push_back(language.title);
    }
    languages_ = Make<LanguageSelectForm>(titles, current, nullptr);
    TfFormBase::Push(languages_);
}

void StoreForm::TakeLanguage() {
    // The member is emptied in the same step, or the next update would take the answer again.
    const Text choice = std::exchange(languages_, nullptr)->GetResults()[0];
    if (!choice) return;
    const auto& files = Language::GetSystemLanguagePackFiles();
    // The answer is an index into the list that gave the titles, so both must have the same order.
    Language::SetLanguagePack(port::At(files, JInteger::ParseInt(choice)).file, {}, true);
    Language::LoadTranslateTable();
}

void StoreForm::AskToQuit() {
    const auto dialog = Make<Dialog>(Dialog::DIALOG_YESNO, u"確認");
    dialog->SetText(u"ゲームを終了します");
    if (dialog->Show() != Dialog::BUTTON_YES) return;
    TfAppData::SaveGame();
    FormManager::GetInstance().RemoveAllForms();
}

bool StoreForm::ProcessEvent(const AppEvent& evt) {
    if (evt.Type == AppEventType::Exit || evt.Type == AppEventType::Hidden) TfAppData::SaveGame();
    return false;
}

}  // namespace game::demo
