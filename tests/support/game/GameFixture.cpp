/*
 * Boots the real program without a window inside the test process and moves it on frame by frame.
 * The constructor starts the host and steps it until the title stands; a private Start then fills
 * the game data and changes to the main form. Touches and named keys become a small script file
 * that the host plays in the following frames. Painted time passes through Frames, which turns a
 * failure into an exception, while Steps updates the main form alone. Host, clock, seeds and
 * managers belong to the whole process, so what one call sets stays set for the next.
 */
#include "tests/support/game/GameFixture.h"

#include "base/app/IApplication.h"
#include "base/port/JRandom.h"
#include "framework/world/WorldComponent.h"
#include "game/app/Application.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/main/GameForm.h"
#include "game/shell/GameView.h"
#include "game/shell/Util.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MapManager.h"
#include "game/turn/SaveManager.h"
#include "host/Clock.h"
#include "host/Display.h"
#include "host/Gpu.h"
#include "host/Input.h"
#include "host/Program.h"
#include "host/sdl/Screen.h"
#include "tests/support/OwnProcess.h"
#include "tests/support/PackedContent.h"

#include <cstdlib>
#include <fstream>
#include <stdexcept>

namespace support {
namespace {

using namespace game;  // NOLINT

// The assignment runs while statics are initialised, so linking this file is enough to set the
// flag. The constant only gives the assignment a place to stand.
[[maybe_unused]] const bool kBootsOnce = needsOwnProcess = true;

// Goes from view units to display pixels. With a scale of 200 percent and a canvas as wide as the
// display, a unit is 2 pixels, so X 10 lies (10 + 0.5) * 2 = 21 pixels right of the view's edge.
// The half aims at the middle of a unit instead of its border.
Point ToPixels(const Point& at) {
    const TfGameView& view = Checked(TfGameView::GetInstance());
    const int percent = IApplication::GetCurrentApp()->GetScaleRatio();
    // The cast comes before the division; in whole numbers 150 / 100 would be 1.
    const float pixels =
        static_cast<float>(percent) / 100 * host::display::Width() / Canvas::GetInstance().GetWidth();
    return {ToInt(view.GetX() + (at.X + 0.5f) * pixels), ToInt(view.GetY() + (at.Y + 0.5f) * pixels)};
}

std::string PixelsOf(const Point& at) {
    const Point pixels = ToPixels(at);
    return std::to_string(pixels.X) + " " + std::to_string(pixels.Y);
}

/// The hand waits until its press counts. Only the clock moves, so that the game stays as it is.
void AwaitPress(std::int64_t ms) {
    // Multiplied first, because 250 / 1000 in whole numbers would be 0 and the clock would stand
    // still.
    host::clock::Advance(ms * host::clock::kTicksPerSecond / 1000);
}

void AwaitTouch(const Point& at) {
    const Point pixels = ToPixels(at);
    // The pause is asked for with y counted from the bottom, while the script takes it from the
    // top: in a display 854 high, 100 becomes 754.
    AwaitPress(Canvas::GetInstance().Presses().GetPause(
        static_cast<float>(pixels.X), static_cast<float>(host::display::Height() - pixels.Y)));
}

// Makes the member reachable by name from outside the class. The pointer taken through it is still
// one to a member of FormManager, so it works on the real manager and no FormSteps is ever
// created.
struct FormSteps : FormManager {
    using FormManager::ExecuteInitAndFinish;
};

void Silence() {
    for (TutorialData& tutorial : Data::tutorialData)
        tutorial.tutorialState_ = TutorialData::COMPLETE;
    // Events that may repeat are left alone, and so are single ones without terms, except
    // GAME_START.
    for (EventData& event : Data::eventData) {
        if (event.onceLimit_ && (event.id_ == EventData::GAME_START || !event.termsScript_.empty()))
            event.isExecuted_ = true;
    }
    auto& flags = PlayerData::GetInstance().flg_game;
    flags.Set(PlayerData::GAME_COMPLETE_ALL_TUTORIAL);
    flags.Clear(PlayerData::GAME_TUTORIAL);
}

/// What choosing the first area does.
void OpenFirstStore() {
    // Reads the area from the player data, so it has to follow AppData::NewGame.
    MapManager::GetInstance().StartFirstStore(PlayerData::GetInstance().CurrentArea());
}

/// A free cell of the floor with free ones on all sides, so that no way is barred.
Location FreeCell(const ChipModel& model) {
    const GameMap& map = GameForm::Map();
    const Builder& builder = GameForm::GetInstance().builder_;
    const Rect lot = map.Lot.Range();
    for (int y = lot.Top(); y < lot.Bottom(); ++y) {
        for (int x = lot.Left(); x < lot.Right(); ++x) {
            const auto free = [&](int dy) { return builder.IsBuildPossible(model, x, y + dy, model.frame_); };
            // Tries every second row counted from the top and leaves out the first and last
            // column. For a lot whose top is 4, these are rows 4, 6, 8 and so on. The model must
            // also be allowed one row further down, which keeps a way in front of it.
            if ((y - lot.Top()) % 2 == 0 && x > lot.Left() && x < lot.Right() - 1 && free(0) && free(1))
                return {x, y};
        }
    }
    throw std::runtime_error("the store is full");
}

void FillShelf(Building& shelf) {
    const PlayerData& player = PlayerData::GetInstance();
    const ChipModel& model = *shelf.Model();
    int slot = 0;
    for (const ProductData& product : Data::productData) {
        // The shift binds tighter than the &, so temperature 2 tests the bit of value 4 in the
        // model's flags.
        const bool fits = player.product_find[product.id_] &&
                          model.flag_temperature_ & 1 << product.temperature_ &&
                          std::ranges::count(model.sellProductType_, product.type_) > 0;
        // A product that is already sold on this map is passed over, so shelves filled one after
        // the other get different ones. Once the slots are full, the rest of the loop does
        // nothing.
        if (!fits || slot == shelf.GetTotalSellProduct() ||
            MapManager::GetInstance().GetSellingProductNum(product.id_, shelf.MapId()) > 0)
            continue;
        shelf.sellProductId[slot] = product.id_;
        // Has to run between the two assignments: the maximum is read only after the shelf has
        // been told of its new product.
        shelf.SetParamData(true);
        shelf.stock[slot] = shelf.stock_max[slot];
        ++slot;
    }
    shelf.SetPlacementCharmBonus();
    shelf.monthly_restockLeft_ = model.init_purchase_;
}

}  // namespace

Game::Game(const Options& options) : seed_(options.seed) {
    // Set before the host starts, so that the program finds its language while booting. The 1
    // replaces a value from the environment.
    setenv("LANG", options.english ? "en_US.UTF-8" : "ja_JP.UTF-8", 1);
    host::program::Options start;
    start.headless = true;
    start.width = options.width;
    start.height = options.height;
    start.seed = options.seed;
    start.data = options.data.empty() ? folder_.Path().string() : options.data;
    start.content = options.content.empty() ? PackedContent() : options.content;
    // The count is static and Frames throws when it is above zero, so each boot begins at none.
    IApplication::FailedPaints = 0;
    host::program::Start(start, [] { return HostedApplication(&MakeApplication); });
    host::gpu::SetRasterizing(false);

    // The loading takes real time, however fast the frames are. It may be over before the program heeds
    // touches.
    constexpr int kDeafFrames = 10;
    // Has no limit of its own; a boot that fails leaves the loop by the exception from Frames.
    while (Top() != AppData::GetInstance().frmTitle_ || !Top()->IsAlive() ||
           IApplication::TotalFrames() < kDeafFrames)
        Frames();
}

Game::~Game() {
    host::program::Finish();
    host::gpu::SetRasterizing(true);
}

// --- Games -------------------------------------------------------------------------------------------------

void Game::Start(const std::function<void()>& prepare) {
    // Seeds first, so that the same seed leads to the same game.
    JRandom::SeedRun(seed_);
    Util::SetRandomSeed(seed_);
    FormManager& forms = FormManager::GetInstance();
    AppData& data = AppData::GetInstance();
    // A game is already running, so the way leads over the title; otherwise the change below would
    // ask for the form that is already there. Those frames may use up random numbers, hence the
    // second seeding.
    if (forms.GetDownForm() == data.gameForm_) {
        forms.ChangeCurrentForm(data.frmTitle_);
        Frames(2);
        Util::SetRandomSeed(seed_);
    }
    // The data must be ready before the main form is asked for, since the frame that follows
    // already runs on it.
    prepare();
    forms.ChangeCurrentForm(data.gameForm_);
    Frames();
}

void Game::NewGame() {
    Start([] {
        AppData::NewGame(0, false);
        MapManager::GetInstance().SetCameraCenterStore();
    });
}

void Game::NewQuietGame() {
    Start([] {
        AppData::NewGame(0, false);
        MapManager::GetInstance().SetCameraCenterStore();
        Silence();
        OpenFirstStore();
    });
    // Done again because opening the store and the first frame may have changed the states.
    // Whatever opened meanwhile is then closed.
    Silence();
    CloseScreens();
}

void Game::NewStockedGame(int shelves) {
    NewQuietGame();
    AddShelves(shelves);
}

void Game::AddShelves(int count) {
    const auto first = std::ranges::find_if(Data::chipModel, [](const ChipModel& model) {
        return model.type_ == ChipModel::TYPE_SHELF && model.Check(ChipModel::FLAG_INIT);
    });
    ChipModel& model = *first;
    GameForm& main = GameForm::GetInstance();
    for (int i = 0; i < count; ++i) {
        // Searched anew in each round, as the last shelf has taken its cell.
        const Location cell = FreeCell(model);
        // Pays the price in advance, so that the player's own ideas don't limit the number of
        // shelves.
        AppData::AddIdea(model.build_price_);
        main.BuildMode(&model);
        main.builder_.BuildRun(cell);
        CloseScreens();
        FillShelf(Checked(GameForm::Map().GetBuildingFromLocation(cell.Xi, cell.Yi)));
    }
    CloseScreens();
}

void Game::Save() {
    AppData::SaveGame();
}

void Game::Load(int slot) {
    Start([slot] { AppData::LoadGame(slot); });
}

// --- Time --------------------------------------------------------------------------------------------------

void Game::Frames(int count) {
    for (int i = 0; i < count; ++i) {
        const bool running = host::program::Step();
        // Asked before the end of the program, so that an error is reported as one even if it also
        // stopped the run.
        if (host::program::HasFailed() || IApplication::FailedPaints > 0)
            throw std::runtime_error("an error escaped a frame");
        if (!running) throw std::runtime_error("the program has ended");
    }
}

// The condition is asked before each frame and once more at the end, so it must bear being called
// repeatedly. With 600 frames and 40 of them spent writing, up to 640 run.
bool Game::Until(const std::function<bool()>& condition, int frames) {
    while (frames > 0 && !condition()) {
        Frames();
        // The disk takes its own time, however fast the frames pass.
        const SaveManager* saves = SaveManager::GetInstance();
        if (!saves || !saves->IsWriting()) --frames;
    }
    return condition();
}

void Game::Steps(int count) {
    GameForm& main = GameForm::GetInstance();
    for (int i = 0; i < count; ++i) {
        // Screens are closed before each update, because the last one may have opened some, and
        // once more after the loop.
        CloseScreens();
        main.Update();
    }
    CloseScreens();
}

void Game::CloseScreens() {
    FormManager& forms = FormManager::GetInstance();
    // Pops from the top down to index 1 and keeps the form at the bottom. Carrying out the changes
    // may bring in new forms, so the number is asked again.
    while (forms.GetFormsNum() > 1) {
        for (int i = forms.GetFormsNum() - 1; i > 0; --i)
            forms.Pop(forms.GetForm(i));
        (forms.*&FormSteps::ExecuteInitAndFinish)();
    }
}

// --- The player --------------------------------------------------------------------------------------------

void Game::Input(const std::string& lines) {
    // The temporary stream is closed at the end of this statement, so the file is complete before
    // it is loaded.
    std::ofstream("script") << lines;  // not by host::files, which waits for the disk
    host::input::LoadScript("script");
}

void Game::Tap(const Point& at) {
    AwaitTouch(at);
    TapAtOnce(at);
}

void Game::TapAtOnce(const Point& at) {
    Input("1 tap " + PixelsOf(at));
    Frames(4);
}

// Needs at least 1 frame, as it divides by that number. Multiplying first makes the path end
// exactly at the goal: from 0 to 10 in 4 frames it goes 0, 2, 5, 7, 10.
void Game::Drag(const Point& from, const Point& to, int frames) {
    std::vector<Point> path;
    for (int i = 0; i <= frames; ++i)
        path.push_back(from + (to - from) * i / frames);
    Drag(path);
}

// The path must not be empty. Three points give a press in frame 1, moves in frames 3 and 4 and
// the release in frame 5; 8 frames are run, so that the release can take effect.
void Game::Drag(const std::vector<Point>& path) {
    AwaitTouch(path.front());
    const int moves = static_cast<int>(path.size()) - 1;
    std::string script = "1 press " + PixelsOf(path.front());
    for (int i = 1; i <= moves; ++i)
        script += "\n" + std::to_string(2 + i) + " move " + PixelsOf(port::At(path, i));
    Input(script + "\n" + std::to_string(3 + moves) + " release");
    Frames(moves + 6);
}

bool Game::TapValue(int value) {
    const TfGameView& view = Checked(TfGameView::GetInstance());
    // Goes backwards, so of several areas with the same value the last one is tapped. It returns
    // right after the tap, whose frames may replace the areas.
    for (int i = view.GetComponentLength() - 1; i >= 0; --i) {
        const TouchComponent& area = *view.GetComponent(i);
        if (area.value != value) continue;
        Tap({area.x + area.width / 2, area.y + area.height / 2});
        return true;
    }
    return false;
}

void Game::Key(const std::string& name) {
    // A key has no place to ask a pause for, so it waits out the longest.
    AwaitPress(Canvas::GetInstance().Presses().GetLongestPause());
    Input("1 key " + name);
    Frames(4);
}

// Goes straight to the canvas, without a script and without waiting for the press to count.
void Game::Press(int key) {
    Canvas::GetInstance().KeyClick(key);
    Frames(3);
}

bool Game::PressSoft(const SoftButton& label) {
    if (!label.IsShow()) return false;
    label.Push();
    Frames(3);
    return true;
}

void Game::Resize(int width, int height) {
    host::display::Open(width, height, true);
    Frames(5);
}

Point Game::ToView(const Point& world) {
    return Point(
        GameForm::World().GetScreenPosition(static_cast<float>(world.X), static_cast<float>(world.Y)));
}

void Game::Shot(const std::string& path) {
    host::gpu::SetRasterizing(true);
    // What the main screen keeps offscreen comes from frames without pixels, so it is dropped
    // before the picture is taken.
    if (MainScreen* main = MainScreen::Current()) main->ResetOffscreen();
    Frames(2);
    // The picture is written in the frame after this call, so rasterizing may only be switched off
    // after that one.
    host::program::SaveScreenshot(path);
    Frames();
    host::gpu::SetRasterizing(false);
}

}  // namespace support
