/*
 * Lets tests draw with Graphics in a headless program and check single pixels. Draw clears the
 * target, runs the test's function, reads the result into picture_ and hands it to Keep; At and
 * Count then look into picture_, so they tell of the latest Draw. MakeQuarters gives an image
 * whose four colours show which part of it was drawn, and which way up.
 */
#pragma once

#include "base/graphics/Graphics.h"
#include "base/resources/Image.h"
#include "host/Images.h"
#include "host/Program.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>

namespace tarvex {

/// The ways in which a context's primitives reach its target.
enum class Output { Screen, Section, Target };
inline constexpr Output kOutputs[] = {Output::Screen, Output::Section, Output::Target};

/// Draws small pictures on black and reads them back, counting from the top-left corner. With the variable
/// PICTURES set to a folder they are also kept there.
class PictureTest : public testing::Test {
  protected:
    static constexpr int kWidth = 120, kHeight = 80;

    // The fixture is constructed anew for each test, so each one starts the program again.
    PictureTest() { host::program::StartHeadless(kWidth, kHeight); }

    template <class Paint>
    void Draw(Output output, Paint paint) {
        using namespace host::gpu;
        if (output == Output::Target) {
            const auto target = Make<Image>(CreateTarget(kWidth, kHeight));
            SetTarget(target->GetImage());
            Clear({.depth = true, .color = true, .stencil = true});
            Graphics g(target);
            g.BeginMesh();
            paint(g);
            g.EndMesh();
            // Here the meshes are only collected up to this call, so it has to come before the
            // pixels are read.
            g.GetMeshManager().RenderMesh();
            picture_ = ReadPixels(target->GetImage(), {0, 0, kWidth, kHeight});
            // Later drawing would otherwise go on into this target.
            SetTarget(kScreen);
        } else {
            Clear({.depth = true, .color = true, .stencil = true});
            Graphics g;
            if (output == Output::Section) g.BeginGLRender(true);
            paint(g);
            g.EndGLRender(true);
            picture_ = ReadPixels(kScreen, {0, 0, kWidth, kHeight});
        }
        Keep(output);
    }

    int At(int x, int y) const {
        // The bitmap's rows run from the bottom: y = 0 is row 79. The alpha is dropped.
        const host::Pixel p = picture_.At(x, kHeight - 1 - y);
        return Graphics::GetColorOfRGB(p.r, p.g, p.b);
    }

    /// Pixels that aren't black.
    int Count() const {
        int count = 0;
        for (int y = 0; y < kHeight; y++) {
            for (int x = 0; x < kWidth; x++)
                count += At(x, y) != Graphics::BLACK;
        }
        return count;
    }

    host::Bitmap picture_;

  private:
    void Keep(Output output) const {
        const char* folder = std::getenv("PICTURES");
        if (!folder) return;
        // A slash, as in the names of parameterized tests, would be taken for a folder. The
        // output's number ends the name, so a test's later Draw to the same output replaces the
        // file. The folder must exist, since the stream doesn't create it.
        std::string name = testing::UnitTest::GetInstance()->current_test_info()->name();
        std::ranges::replace(name, '/', '-');
        const auto png = host::images::EncodePng(picture_);
        std::ofstream file(
            std::string(folder) + "/" + name + std::to_string(static_cast<int>(output)) + ".png",
            std::ios::binary);
        file.write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
    }
};

/// Red, green, blue and white quarters, clockwise from the top left.
inline Ref<Image> MakeQuarters(int size) {
    const auto image = Image::CreateImage(size, size, Image::Format::ARGB32);
    std::vector<int> pixels;
    for (int y = 0; y < size; y++) {
        for (int x = 0; x < size; x++) {
            // With an odd size the right and lower parts are larger: of 5 columns, 2 are left and
            // 3 right.
            const bool right = x >= size / 2, low = y >= size / 2;
            pixels.push_back(low ? (right ? Graphics::BLUE : Graphics::WHITE)
                                 : (right ? Graphics::LIME : Graphics::RED));
        }
    }
    // The pixels go row by row from the top: at size 20, entry 10 is green and entry 200 white.
    image->SetARGBPixels(0, 0, size, size, pixels);
    return image;
}

}  // namespace tarvex
