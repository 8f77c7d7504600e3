// The board of the pairing game with all that moves on it, and the pictures that explain it.
#include "game/screens/minigame/SubFormMiniGame.h"

#include "base/types/Graph.h"
#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/store/AppDraw.h"
#include "game/store/people/BodySet.h"

namespace game {
namespace {

using BodySheet = Res::RESBODY_SEB;
// Ages count frames since a tile was removed: up to 24 its own animation runs, from 24 to 54 the
// treasure under it rises and shows, and from 54 on it sinks.
constexpr int kConnectedSpan = PairingBoard::CONNECTED_SPAN, kTreasureSpan = 30;
constexpr int kHintAlpha[] = {100, 140, 170, 190, 200, 200, 180, 160, 130, 100};

// Seven tiles of 30 pixels make 210 and three rows make 90, the size the layout gives the hook for
// this picture, so both have to change together.
constexpr int HOWTO_WIDTH = 7, HOWTO_SIZE = 30, HOWTO_ROUTE_WIDTH = 8;
// Tiles are one string read row by row, seven letters to a row, with a dot for an empty cell.
// Route and taps hold cells as column and row; left empty, they drop the runner or the finger from
// that page.
struct HowToPicture {
    std::u16string_view tiles;  // a letter for each kind; A is the pair that is taught
    std::vector<Point> route = {};
    std::vector<Point> taps = {};  // the finger comes from the first
};
// clang-format off
const HowToPicture kHowToPictures[SubFormMiniGame::HOWTO_PAGE] = {
    {u""},
    {u"B...E.."
      ".A...A."
      ".C.D...", {}, {{7, 2}, {5, 1}, {1, 1}}},
    {u"CADGIHF"
      "B.....E"
      "HFBIFAG", {{1, 0}, {1, 1}, {2, 1}, {3, 1}, {4, 1}, {5, 1}, {5, 2}}},
    {u"DAACEBF"
      "IKJDKAH"
      "JKLIGAC", {}, {{7, 2}, {2, 0}, {1, 0}}},
    {u"......."
      "DABCEAF"
      "IMJKLGH", {{1, 1}, {1, 0}, {2, 0}, {3, 0}, {4, 0}, {5, 0}, {5, 1}}},
};
// clang-format on

Point PointBetween(const Point& from, const Point& to, int length, int frame, int edging = 0) {
    return {Graph::Easing(from.X, to.X, length, frame, edging),
            Graph::Easing(from.Y, to.Y, length, frame, edging)};
}

Point HowToCenter(const OnDrawData& data, const Point& cell) {
    return {data.x_ + cell.X * HOWTO_SIZE + HOWTO_SIZE / 2, data.y_ + cell.Y * HOWTO_SIZE + HOWTO_SIZE / 2};
}

void DrawHowToRoute(const OnDrawData& data, const std::vector<Point>& route, int frame) {
    // Runs from 100 down to 0 and back within 40 frames: frame 0 gives 100, frame 20 gives 0,
    // frame 30 gives 50.
    const int glow = std::abs(frame % 40 - 20) * 5;
    for (std::size_t i = 1; i < route.size(); ++i) {
        const Point a = HowToCenter(data, route[i - 1]), b = HowToCenter(data, route[i]);
        // One bar for each pair of neighbours, whichever comes first on the axis. Two cells side
        // by side give 38 by 8 pixels: the 8 extra let bars overlap at a bend, so that no corner
        // is missing.
        data.g_.FillRect(std::min(a.X, b.X) - HOWTO_ROUTE_WIDTH / 2,
                         std::min(a.Y, b.Y) - HOWTO_ROUTE_WIDTH / 2, std::abs(a.X - b.X) + HOWTO_ROUTE_WIDTH,
                         std::abs(a.Y - b.Y) + HOWTO_ROUTE_WIDTH, Color(20 + glow, 150 + glow, 20 + glow));
    }
}

void DrawHowToFinger(const OnDrawData& data, const std::vector<Point>& taps, int frame) {
    constexpr int kPause = 60;
    // A round lasts 150 frames: move 0 for the first 60, move 1 for the next 60, then move 2. With
    // three taps move 2 has no goal, so the finger is away for the last 30 frames; with no taps it
    // never shows.
    const std::size_t move = static_cast<std::size_t>(frame % 150 / kPause);
    if (move + 1 >= taps.size()) return;
    const Point at = PointBetween(HowToCenter(data, taps[move]), HowToCenter(data, taps[move + 1]),
                                  move == 0 ? 25 : 15, frame % 150 % kPause, 50);
    SebImage::Draw(*Resource::com, data.g_, at.X - 7, at.Y - 3, Res::RESCOM_SEB::FINGER_UP, 0);
}

}  // namespace

// --- The board ---------------------------------------------------------------------------------------------

void SubFormMiniGameSub::OnDrawGame(const OnDrawData& data) {
    Graphics& g = data.g_;
    const Point origin(data.x_, data.y_);
    DrawTiles(g, origin);
    for (const Smoke& puff : smokes_) {
        g.SetRenderMode(Graphics::OP_ADD, Graph::Easing(255, 0, Smoke::kFrames, puff.frame - 1, 0));
        SebImage::Draw(*Resource::effect, g, origin.X + puff.at.X, origin.Y + puff.at.Y + tileSize_ / 4,
                       Res::RESEFFECT_SEB::SMOKE, 0, {.scale = tileSize_ / 64.0f});
    }
    g.SetRenderMode();
    if (const std::vector<Point>& route = board_.LastRoute(); !IsBoardAtRest()) {
        // The step is capped so that step + 1 stays inside the route. With 5 cells the progress
        // ends at 4000, where the step is held at 3 and the remainder is 1000, which is exactly
        // the goal.
        const int progress = GetRunnerProgress(),
                  step = std::min(progress / 1000, static_cast<int>(route.size()) - 2);
        DrawRunner(g, origin + CenterOf(port::At(route, step)), origin + CenterOf(port::At(route, step + 1)),
                   progress - step * 1000, board_.ConnectedFrames());
    }
    DrawTreasures(g, origin);
    // Here the method splits: once the time line rests on Game, tiles are offered to the key focus
    // and no clerk is drawn, so clerks and the hints their places give are seen during the
    // lead-in.
    if (IsOnTimeLineFrame(Game)) return LetKeysReachTiles(origin + Point(g.GetOriginX(), g.GetOriginY()));
    for (const Clerk& clerk : clerk_l_) {
        AppDraw::DrawCharacter(
            g, AppDraw::CLERK, origin.X + clerk.at.X, origin.Y + clerk.at.Y, clerk.id, BodySheet::CONTAINER_L,
            BodySet::GetFrame(BodySheet::CONTAINER_L, frame_ / 2, true), AppDraw::UniformOf(S::CurrentMapId));
    }
}

/// The mark stays where it is when its tile is sold.
void SubFormMiniGameSub::LetKeysReachTiles(const Point& origin) {
    for (int i = 0; i < std::ssize(board_.Tiles()); ++i) {
        const Point corner = origin + CenterOf(board_.CellOf(i)) - Point(tileSize_ / 2, tileSize_ / 2);
        // The tile's index travels as the custom key id and comes back in OnTouch(CUSTOM_KEY_ID),
        // which clicks that tile.
        const KeyFocusRect tile{.area = {corner.X, corner.Y, tileSize_, tileSize_},
                                .uId = kGameArea,
                                .customKeyId = static_cast<CUSTOM_KEY_ID>(i)};
        const bool isMarked = keyFocus_.RectFocus && keyFocus_.RectFocus->area == tile.area;
        if (board_.Tiles()[i].exist_ || isMarked) keyFocus_.AddRect(tile);
    }
}

void SubFormMiniGameSub::DrawTiles(Graphics& g, const Point& origin) const {
    const int selected = board_.Selected();
    for (int i = 0; i < std::ssize(board_.Tiles()); ++i) {
        const PairingBoard::Tile& tile = port::At(board_.Tiles(), i);
        const Point center = origin + CenterOf(board_.CellOf(i)),
                    corner = center - Point(tileSize_ / 2, tileSize_ / 2);
        if (!tile.exist_) {
            if (tile.age_ < kConnectedSpan) DrawConnectedTile(g, center, tile.age_);
            continue;
        }
        // Testing for -1 first keeps the index valid. With a tile selected, those of another kind
        // are dimmed to 220.
        const bool fits = selected == -1 || port::At(board_.Tiles(), selected).id_ == tile.id_;
        DrawTile(g, corner, tileSize_, tile.id_, fits ? 255 : 220, i == selected);
        if (!showHints_ || !tile.hint_) continue;
        g.SetRenderMode(Graphics::OP_ADD, kHintAlpha[frame_ % std::ssize(kHintAlpha)]);
        g.DrawScaledImage(Res::GetImage(Res::RESWINDOW_IMG::WINDOW_CLERK_02), corner.X, corner.Y, tileSize_,
                          tileSize_, 0, 0, 20, 18);
        g.SetRenderMode();
    }
}

/// The product's picture is wider than the tile, and is cut to it without a clip for each.
void SubFormMiniGameSub::DrawTile(Graphics& g, const Point& corner, int size, int kind, int alpha,
                                  bool selected) const {
    constexpr int kGround = 30, kMediumTile = 28;
    using Window = Res::RESWINDOW_IMG;
    using Goods = Res::RESPRODUCT_SEB;
    g.SetRenderMode(Graphics::OP_REPL, alpha);
    g.DrawScaledImage(Res::GetImage(selected ? Window::MINIGAME_TILE_BG04 : Window::MINIGAME_TILE_BG03),
                      corner.X, corner.Y, size, size, 0, 0, kGround, kGround);
    const Seb& goods = *Res::GetSeb(size < kMediumTile ? Goods::SMALL : Goods::MEDIUM);
    // A kind is no product id: it counts from 0 within this deal, and productIds_ turns it into
    // the product to show.
    const Sprite product = goods.GetSprite(Data::productData[port::At(productIds_, kind)].img_, 0);
    // Leaves at least 2 pixels of ground at each side. A picture 40 wide on a tile of 30 gives 26,
    // drawn 2 in from the edge and read from column 7 of the picture; the height is not cut.
    const int width = std::min(product.W, size - 4);
    g.DrawScaledImage(goods.GetImage(product.TexId), corner.X + (size - width) / 2,
                      corner.Y + (size - product.H) / 2, width, product.H,
                      product.U + (product.W - width) / 2, product.V, width, product.H);
    g.SetRenderMode();
}

void SubFormMiniGameSub::DrawConnectedTile(Graphics& g, const Point& center, int age) const {
    using Effect = Res::RESEFFECT_SEB;
    if (age / 3 < Res::GetSeb(Effect::KIRAKIRA_BIG)->GetMaxFrame()) {
        SebImage::Draw(*Resource::effect, g, center.X - tileSize_ / 2, center.Y - tileSize_ / 2,
                       Effect::KIRAKIRA_BIG, age / 3, {.scale = tileSize_ / 32.0f});
    }
    SebImage::Draw(*Resource::effect, g, center.X - 16, center.Y - 16, Effect::SHINING, age / 2);
}

/// Each rises from its cell once the tile has vanished, and sinks back.
void SubFormMiniGameSub::DrawTreasures(Graphics& g, const Point& origin) const {
    for (int i = 0; i < std::ssize(board_.Tiles()); ++i) {
        const PairingBoard::Tile& tile = port::At(board_.Tiles(), i);
        // At age 24 shown is 0, at age 54 sinking is 0. A standing tile has age 0, so shown is -24
        // and its treasure stays secret.
        const int shown = tile.age_ - kConnectedSpan, sinking = shown - kTreasureSpan;
        if (!tile.item_ || shown < 0) continue;
        // It rises 16 pixels in 8 frames and comes down in 20. No age ends the drawing, so a found
        // treasure goes on being drawn at its cell.
        const int lift =
            sinking < 0 ? Graph::Easing(0, 16, 8, shown, 50) : Graph::Easing(16, 0, 20, sinking, 100);
        const Point center = origin + CenterOf(board_.CellOf(i));
        g.SetRenderMode(Graphics::OP_ADD, sinking < 0 ? 255 : Graph::Easing(255, 100, 20, sinking, 100));
        SebImage::Draw(*Resource::window, g, center.X - 8, center.Y - 8 - lift,
                       Res::RESWINDOW_SEB::LEARNING_SMALL, 0);
    }
    g.SetRenderMode();
}

// --- The customer ------------------------------------------------------------------------------------------

void SubFormMiniGameSub::DrawRunner(Graphics& g, const Point& from, const Point& to, int thousandths,
                                    int frame) const {
    const int seb = to.X < from.X   ? BodySheet::WALK_BASKET_MEDIUM_L
                    : to.X > from.X ? BodySheet::WALK_BASKET_MEDIUM_D_U
                    : to.Y > from.Y ? BodySheet::WALK_BASKET_MEDIUM_D
                                    : BodySheet::WALK_BASKET_MEDIUM_L_U;
    DrawCustomer(g, PointBetween(from, to, 1000, thousandths), seb, frame);
}

void SubFormMiniGameSub::DrawCustomer(Graphics& g, const Point& at, int seb, int frame) const {
    AppDraw::DrawCharacter(g, AppDraw::CUSTOMER, at.X, at.Y, customer_.id_, seb,
                           BodySet::GetFrame(seb, frame, true));
}

void SubFormMiniGameSub::OnDrawCustomer(const OnDrawData& data) {
    PushMatrix(data.g_, 1.5f, 1.5f);
    const Finally pop([&] { PopMatrix(data.g_); });
    DrawCustomer(data.g_, {data.x_ + 15, data.y_}, BodySheet::WALK_BASKET_MEDIUM_D, frame_ / 2);
}

void SubFormMiniGameSub::OnDrawCustomerHappy(const OnDrawData& data) {
    DrawCustomer(data.g_, {data.x_, data.y_ - 20}, BodySheet::HAPPY_D, frame_);
}

// --- The explanation and the result ------------------------------------------------------------------------

void SubFormMiniGameSub::OnDrawHowTo(const OnDrawData& data) {
    // Each step runs for 12 of its 16 frames and rests for 4: frame 6 gives 500 thousandths, frame
    // 12 gives 1000, and later ones are held there.
    constexpr int kStepFrames = 16, kMoveFrames = 12;
    const auto& [tiles, route, taps] = kHowToPictures[howToPage_];
    DrawHowToRoute(data, route, howToFrame_);
    for (int i = 0; i < std::ssize(tiles); ++i) {
        // A dot lies before A in the character table and gives a negative kind, so it is skipped;
        // the upper test keeps letters within the products picked.
        const int kind = tiles[static_cast<std::size_t>(i)] - u'A';
        if (kind < 0 || kind >= std::ssize(productIds_)) continue;
        DrawTile(data.g_, {data.x_ + i % HOWTO_WIDTH * HOWTO_SIZE, data.y_ + i / HOWTO_WIDTH * HOWTO_SIZE},
                 HOWTO_SIZE, kind, kind == 0 ? 255 : 128, false);
    }
    DrawHowToFinger(data, taps, howToFrame_);
    // A route needs two cells or more, as one alone would make the modulus below 0. Seven cells
    // make 6 steps and a loop of 96 frames.
    if (route.empty()) return;
    const int frame = howToFrame_ % ((static_cast<int>(route.size()) - 1) * kStepFrames),
              step = frame / kStepFrames;
    DrawRunner(data.g_, HowToCenter(data, port::At(route, step)),
               HowToCenter(data, port::At(route, step + 1)),
               std::min(frame % kStepFrames * 1000 / kMoveFrames, 1000), frame);
}

void SubFormMiniGameSub::OnDrawItem(const OnDrawData& data) {
    // Icons close up to fit the row: up to 4 stand 16 apart, 5 stand 15 apart, 9 stand 7 apart.
    // The max avoids a division by 0 for a single icon.
    const int count = CountWonItems(), step = std::min(16, 62 / std::max(1, count - 1));
    for (int i = 0; i < count; ++i) {
        SebImage::Draw(*Resource::icon, data.g_, data.x_ + 2 + i * step, data.y_ + 4,
                       Res::RESICON_SEB::ITEM_ICON, port::At(items_, i)->iconFrame_);
    }
}

}  // namespace game
