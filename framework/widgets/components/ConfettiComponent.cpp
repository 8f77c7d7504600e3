/*
 * Lets paper pieces fall, sway and fade inside a rectangle. MakeConfettis or AddConfetti puts
 * pieces in a list, with positions relative to the component's corner; each update moves them and
 * removes those that reach the bottom, and each draw shows those that have come in. The size must
 * be set before MakeConfettis, which spreads its rows over the width.
 */
#include "framework/widgets/components/ConfettiComponent.h"

#include "base/graphics/Graphics.h"
#include "base/types/Graph.h"
#include "framework/core/R.h"
#include "framework/widgets/TfUtil.h"

#include <algorithm>
#include <utility>

namespace tarvex::framework {
namespace {

constexpr int kRows = 23;
constexpr int kSway = 60;  // updates there and back

const Ref<Seb>& ConfettiSheet() {
    return R::Framework::Component::Get(R::Framework::Component::CONFETTI);
}

int PieceHeight() {
    return ConfettiSheet()->GetBRect().Height;
}

}  // namespace

ConfettiComponent::ConfettiComponent(Text name) : ComponentBase(std::move(name)) {}

void ConfettiComponent::AddConfetti(int x, int y) {
    // The maximum keeps the range at 1 or more even if the sheet has no frames.
    const int color = TfUtil::Random(std::max(ConfettiSheet()->GetMaxFrame(), 1));
    const int frame = TfUtil::Random(20);
    const bool flip = TfUtil::Random(2) == 1;
    confettis_.push_back({x, y, color, frame, flip});
}

/// The higher a row, the later it comes and the fewer it has.
void ConfettiComponent::MakeConfettis() {
    // A component this narrow, or not yet sized, gets no pieces.
    const int width = ToInt(Size().Width);
    if (width <= 10) return;
    for (int row = 0; row < kRows; row++) {
        // Row 0 starts at y = -14 with a piece every 4 pixels, row 22 at y = -146 with one every
        // 70. For a width of 100 that makes 23 pieces and 2.
        const int y = -14 - 6 * row, step = 4 + 3 * row;
        int x = 8 * row % 20 + 7;
        for (int limit = 14 + 3 * row;; limit += step, x += step) {
            const int dx = TfUtil::Random(6), dy = TfUtil::Random(6) - 3;
            AddConfetti(x + dx, y + dy);
            // Tested after adding, so even the sparsest row has one piece.
            if (width <= limit) break;
        }
    }
}

void ConfettiComponent::OnUpdate() {
    const int bottom = ToInt(Size().Height) - PieceHeight();
    // Goes backwards, so erasing a piece doesn't skip another.
    for (std::size_t i = confettis_.size(); i-- > 0;) {
        Confetti& piece = confettis_[i];
        // Slower where it turns
        const int phase = piece.Frame % (kSway / 2);
        // Frame 45 has phase 15 and falls 1 or 2 pixels; frame 58 has phase 28, near the turn, and
        // falls 0 or 1.
        piece.Y += TfUtil::Random(2) + (phase < 4 || phase > 26 ? 0 : 1);
        // Steps of 1 to 5 keep the pieces out of time with each other; a whole sway takes 12 to 60
        // updates.
        piece.Frame = (piece.Frame + TfUtil::Random(5) + 1) % kSway;
        piece.Flip = piece.Frame >= kSway / 2;
        if (piece.Frame >= 11 && piece.Frame <= 19) piece.X++;
        // The way left spans 19 frames, the way right only 9, so pieces tend to drift left.
        if (piece.Frame >= 31 && piece.Frame <= 49) piece.X--;
        if (piece.Y > bottom) confettis_.erase(confettis_.begin() + static_cast<std::ptrdiff_t>(i));
    }
}

void ConfettiComponent::OnDraw(Graphics& g, float x, float y, float width, float height) {
    const Ref<Seb>& sheet = ConfettiSheet();
    const int pieceHeight = PieceHeight();
    g.BeginGLRender(true);
    g.PushClip(x, y, width, height);
    const Finally end([&] {
        // The flip mode is set, not pushed, so it has to be put back by hand.
        g.SetFlipMode(Graphics::FLIP_NONE);
        g.PopClip();
        g.EndGLRender(false);
    });
    for (const Confetti& piece : confettis_) {
        if (piece.Y < 0) continue;
        // How far the piece is into the fading zone. With height 200 and pieces of 10 the zone
        // starts at 185, so Y = 190 gives 5 of 15.
        const int sunk = piece.Y - (ToInt(height) - 5 - pieceHeight);
        const int alpha = Fade ? Graph::Easing(255, 0, pieceHeight + 5, sunk) : 255;
        if (alpha < 255) g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        const Finally pop([&] {
            if (alpha < 255) g.PopRenderMode();
        });
        g.SetFlipMode(piece.Flip ? Graphics::FLIP_HORIZONTAL : Graphics::FLIP_NONE);
        sheet->Draw(g, x + static_cast<float>(piece.X), y + static_cast<float>(piece.Y), piece.Color);
    }
}

}  // namespace tarvex::framework
