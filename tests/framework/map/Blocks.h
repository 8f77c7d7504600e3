/*
 * Builds small maps out of plain coloured blocks and reads back the pixels they produce, so that
 * tests can check what covers what. A block is painted into an image at run time, wrapped in a
 * sprite and registered in the package of the fixture, where its model finds it by index. Tests
 * add their blocks, show a map made of rows of text, run some frames and then ask for the colour
 * at a place of the map. The view has to be chosen before the first block, because blocks are
 * painted for it and the map is loaded with it.
 */
#pragma once

#include "base/resources/Image.h"
#include "base/types/TarvexMath.h"
#include "framework/map/LightMap.h"
#include "framework/route/MapObject.h"
#include "framework/world/WorldComponent.h"
#include "host/Images.h"
#include "tests/base/app/App.h"
#include "tests/support/MapFixture.h"

#include <cstdlib>

namespace tarvex::framework {

/// Draws its models as the games do.
struct BlockMap : TestMap {
    ShadeStyles style = ShadeStyles::Surface;
    bool dynamic = false;  // draws all of it in each frame
    std::optional<ViewMode> view;

  protected:
    void OnSettingLoaded() override {
        // Replaces the view that came with the setting, and leaves that one in place if the test
        // names none.
        if (view) Setting.ViewMode = *view;
    }
    void OnStaticRenderMapChip(Graphics& g, TestChip& chip, TestModel& model, int frame, int groundHeight,
                               int /*floorHeight*/, TestBuilding* building) override {
        // This hook and the dynamic one below share DrawChip and test the flag in opposite ways,
        // so a chip is drawn by one of them and not twice.
        if (!dynamic) DrawChip(g, chip, model, frame, groundHeight, building);
    }
    void OnDynamicRenderMapChip(Graphics& g, TestChip& chip, TestModel& model, int frame, int groundHeight,
                                int /*floorHeight*/, TestBuilding* building) override {
        if (dynamic) DrawChip(g, chip, model, frame, groundHeight, building);
    }

  private:
    void DrawChip(Graphics& g, TestChip& chip, TestModel& model, int frame, int height,
                  TestBuilding* building) {
        model.Core->RenderShading(g, chip, static_cast<float>(height), frame, style, 0, {}, false);
        if (building) building->RenderObjects(g, height, frame);
    }
};

/// A thin pole that stands somewhere on the map.
struct Pole : MapObject {
    static constexpr int kHeight = 30, kColor = Graphics::RED;

    explicit Pole(TfMap* map) : MapObject(map) {}
    Text ClassName() const override { return u"Pole"; }

  protected:
    void OnDynamicRender(Graphics& g) override {
        // The pole is cut at the borders of the partitions and each piece gets the depth of its
        // own. At X = 100 it reaches from 97 to 103, so a partition that begins at 100 draws the 3
        // units on its side, and one that does not touch it draws nothing.
        for (const RenderPartition& piece : GetRenderPartition(3)) {
            g.SetDepth(piece.Depth);
            const float left = std::max(Position.X - 3, piece.Clip.Left());
            const float right = std::min(Position.X + 3, piece.Clip.Right());
            if (left < right) g.FillRect(left, Position.Y - kHeight, right - left, kHeight, kColor);
        }
    }
};

/// Models are blocks of a height in three shades: their upper side, the left and the right one.
class Blocks : public MapTest {
  protected:
    static constexpr int kScreen = 400;

    struct ViewForm : FormBase {
        ViewForm() : FormBase(1) {}
        bool Update() override {
            UpdateComponents();
            return true;
        }
        void Draw(Graphics& g) override { DrawComponents(g); }
    };

    Blocks() {
        host::program::StartHeadless(kScreen, kScreen);
        app_.surfaces_.surface_->SetSize(kScreen, kScreen);
        app_.Start();
        app_.forms_.Push(form_);
        form_->AddComponent(world_);
        world_->SetPosition(0, 0, kScreen, kScreen);
        world_->BackColor = Graphics::BLACK;
    }

    /// Its first frame lies as the model does, the second one with the axes exchanged.
    ModelCore& AddBlock(const Size& size, int height, Color color, bool building = true) {
        ModelCore& core = AddModel(size, RouteType::Move);
        core.SetFlag(building ? ModelCore::Flags::Building : ModelCore::Flags::Lowest, true);
        // The index the sprite data will get, so it has to be read before the push_back further
        // down.
        core.seb_ = static_cast<int>(package_.seb.size());
        // Must be the same view that Show gives to the map, or the painted edges would not fit the
        // cells.
        const ViewMode view = view_.value_or(ViewMode::MakeIsometricView({64, 31}, 0));
        const Sprite sprite = Paint(view, size, height, color);
        const Ref<Seb> seb = Make<Seb>(WriteSeb(1, {{sprite}}));
        seb->Resource = &package_;
        package_.seb.push_back(seb);
        return core;
    }
    Ref<BlockMap> Show(const std::vector<std::string_view>& rows) {
        WriteFiles();
        WriteMap("test", rows);
        auto map = Make<BlockMap>();
        // OnSettingLoaded reads it, so it has to be set before Load.
        map->view = view_;
        map->Load(name_, u"test");
        world_->Add(map);
        world_->Camera.SetCenter(PointF(map->ViewRange().Center()));
        return map;
    }
    void Frames(int count) {
        while (count-- > 0)
            app_.Frame();
        // Read once, after the last frame. With a count of 0 it takes the screen as it is.
        picture_ = host::gpu::ReadPixels(host::gpu::kScreen, {0, 0, kScreen, kScreen});
    }
    void Keep(const std::string& name) const {
        // Writes the picture only if the environment variable names a folder, so ordinary runs
        // leave no files.
        if (const char* folder = std::getenv("PICTURES"))
            host::files::Write(std::string(folder) + "/" + name + ".png", host::images::EncodePng(picture_));
    }
    /// What is seen at a place of the map.
    int At(const host::Bitmap& picture, float x, float y) const {
        const PointF at = world_->GetScreenPosition(x, y);
        // The rows of the picture run the other way from those of the screen: y = 0 is found in
        // row 399 of 400.
        const host::Pixel p = picture.At(ToInt(at.X), kScreen - 1 - ToInt(at.Y));
        return Graphics::GetColorOfRGB(p.r, p.g, p.b);
    }

    std::optional<ViewMode> view_;  // instead of that of the setting
    TestApp app_;
    const Ref<ViewForm> form_ = Make<ViewForm>();
    const Ref<WorldComponent> world_ = Make<WorldComponent>(u"world");
    host::Bitmap picture_;

  private:
    Sprite Paint(const ViewMode& view, const Size& size, int height, Color color) {
        // A point of the block on the screen, from the upper left corner of the anchor cell's picture.
        const auto at = [&](int x, int y, int h) {
            // Gives the corner on the ground. The height is then subtracted, since y grows
            // downwards, and the shift in x makes up for a y axis that leads to the left.
            const Point cell = view.GetCellPosition(x, y);
            return PointF(static_cast<float>(cell.X + std::max(-view.YStep.X, 0)),
                          static_cast<float>(cell.Y - h));
        };
        // The anchor is the front cell and the block extends backwards from it. With a width of 2
        // it reaches from x = -1 to 1, the far edge of the anchor cell.
        const int x0 = 1 - size.Width, y0 = 1 - size.Height;
        // In the order upper, left and right side. The shading and the overlap below both depend
        // on this order.
        const std::array<PointF, 4> sides[] = {
            {at(x0, y0, height), at(1, y0, height), at(1, 1, height), at(x0, 1, height)},
            {at(x0, 1, height), at(1, 1, height), at(1, 1, 0), at(x0, 1, 0)},
            {at(1, 1, height), at(1, y0, height), at(1, y0, 0), at(1, 1, 0)}};
        // The outermost corners of the block give the size of the image, and left and top also
        // become the offset of the sprite.
        const int left = ToInt(at(x0, 1, 0).X), right = ToInt(at(1, y0, 0).X);
        const int top = ToInt(at(x0, y0, height).Y), bottom = ToInt(at(1, 1, 0).Y);
        const int width = right - left, rows = bottom - top;
        // Rows of 4, 8 to 64 and back to 4 pixels: so tiles fill the plane.
        const float low = view.Mode == ViewMode::Modes::Isometric ? 0.99f : 0.49f;
        std::vector<int> pixels;
        for (int i = 0; i < width * rows; ++i) {
            const float x = static_cast<float>(left + i % width) + 0.5f;
            const float y = static_cast<float>(top + i / width) + low;
            // Stays 0, and so without alpha, where no side covers the pixel.
            int pixel = 0;
            // Goes from the right side to the upper one, so a pixel on a shared edge ends up with
            // the side of the lower index.
            for (int side = 2; side >= 0; --side) {
                // The factors are 255, 195 and 135, so a channel of 200 becomes 200 on the upper
                // side, 152 on the left and 105 on the right. The distinct shades let a test tell
                // which side it sees.
                const int shade = 255 - 60 * side;
                if (TarvexMath::IsContainPoint(sides[side], x, y))
                    pixel = Graphics::GetColorOfRGB(color.R() * shade / 255, color.G() * shade / 255,
                                                    color.B() * shade / 255);
            }
            pixels.push_back(pixel);
        }
        const Ref<Image> image = Image::CreateImage(width, rows, Image::Format::ARGB32);
        image->SetARGBPixels(0, 0, width, rows, pixels);
        package_.img.push_back(image);
        // Refers to the image that was added just above, hence the size less one. The offsets
        // place it relative to the anchor cell.
        return {.FrameNo = 0,
                .TexId = static_cast<int>(package_.img.size()) - 1,
                .W = width,
                .H = rows,
                .TransX = left,
                .TransY = top};
    }
};

}  // namespace tarvex::framework
