/*
 * Tests targets that are painted by callbacks and then drawn as images. CreateOffscreen takes one
 * callback for the moving part, one for the static layer and one for the size, then an order and a
 * density; Render or RenderTargets runs the callbacks. A painter returns true when it has painted
 * and false to keep the former picture. Many callbacks capture a test's locals by reference, so
 * the test changes a local, renders again and compares, either straight from the target through
 * Pixel or on the screen through Show and At.
 */
#include "base/graphics/Offscreen.h"

#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/resources/ImageAtlasManager.h"
#include "tests/base/graphics/Picture.h"

#include <gmock/gmock.h>

namespace tarvex {

using G = Graphics;

class OffscreenTest : public PictureTest {
  protected:
    // Leaves the format and the filter as the caller set them, and captures by value, so that the
    // callback may outlive this call.
    static Offscreen::GetLayoutMethod Size(int width, int height) {
        return [=](int& w, int& h, int& /*format*/, int& /*filterMode*/) {
            w = width;
            h = height;
        };
    }
    // Returns true so that a painter can end with it and thereby report that it painted.
    static bool Cover(Graphics& g, int color) {
        g.GLClear(true, true, true, color);
        return true;
    }
    /// Draws the target's top-left part over the screen, `scale` times as large.
    void Show(const Offscreen& target, int scale) {
        // The source part shrinks by the scale while the screen part stays whole: at scale 2 a
        // part of 60 by 40 fills 120 by 80, so the target's point (7, 10) is found at (14, 20).
        Draw(Output::Screen, [&](Graphics& g) {
            g.DrawScaledImage(target.Image(), 0, 0, kWidth, kHeight, 0, 0, kWidth / scale, kHeight / scale);
        });
    }
    // ReadPixels counts rows from the bottom, so y is turned over: in an image 32 high, y = 0
    // reads row 31. Unlike At, this keeps the alpha, so a transparent pixel reads as 0.
    int Pixel(const Ref<Image>& image, int x, int y) const {
        const auto pixel = host::gpu::ReadPixels(image->GetImage(), {x, image->GetHeight() - 1 - y, 1, 1});
        const host::Pixel p = pixel.At(0, 0);
        return G::GetColorOfRGB(p.r, p.g, p.b, p.a);
    }
};

TEST_F(OffscreenTest, ReplaysItsStaticLayerUnderAMovingCamera) {
    int statics = 0;
    float camera = 0;
    const auto map = Offscreen::CreateOffscreen(
        [&](Graphics& g, Offscreen& offscreen) {
            Cover(g, G::NAVY);
            // Both transforms get the same shift. If one lacked it, the figures and the wall would
            // drift apart as the camera moves.
            offscreen.SetDynamicsTransform(-camera, 0, 0, 1, 1);
            offscreen.SetStaticsTransform(-camera, 0, 0, 1, 1);
            g.SetDepth(10);  // behind the wall
            g.FillRect(15, 5, 10, 10, G::RED);
            g.SetDepth(30);  // in front of it
            g.FillRect(35, 5, 10, 10, G::YELLOW);
            return true;
        },
        [&](Graphics& g, Offscreen&) {
            // Counts the recordings of the static layer, which the end of the test compares.
            statics++;
            g.SetDepth(0);
            g.FillRect(0, 20, 100, 20, G::GREEN);
            g.SetDepth(20);
            g.FillRect(20, 0, 20, 20, G::GRAY);
            return true;
        },
        Size(100, 40), 0, 1);
    // The sizes are rounded up to powers of two: 100 becomes 128 and 40 becomes 64.
    EXPECT_EQ(map->Width(), 128);
    EXPECT_EQ(map->Height(), 64);

    // The places are in the painters' coordinates, and moved is how far the camera went. The red
    // figure's point 17 is read at x = 34 at first and at x = 14 once the camera stands at 10.
    // Depth decides where things overlap: at 22 the wall (20) hides red (10), at 37 yellow (30)
    // hides the wall.
    const auto expect = [&](int moved) {
        const struct {
            int x, y, color;
        } places[] = {{17, 10, G::RED},    {22, 10, G::GRAY},  {37, 10, G::YELLOW},
                      {42, 10, G::YELLOW}, {30, 30, G::GREEN}, {50, 10, G::NAVY}};
        for (const auto& place : places)
            EXPECT_EQ(At((place.x - moved) * 2, place.y * 2), place.color) << place.x << ", " << place.y;
    };
    Offscreen::RenderTargets();
    Show(*map, 2);
    expect(0);
    camera = 10;
    Offscreen::RenderTargets();
    Show(*map, 2);
    expect(10);
    // The second pass moved the recorded layer by its transform, without calling its callback
    // again.
    EXPECT_EQ(statics, 1);
}

TEST_F(OffscreenTest, TellsWhatIsSeenAtAPoint) {
    const auto hole = MakeQuarters(20);
    // The left half becomes transparent, and Look must see through it.
    hole->Clear(0, 0, 10, 20, 0);
    const int shelf = 0, person = 0, light = 0;  // only their addresses count
    const auto map = Offscreen::CreateOffscreen(
        [&](Graphics& g, Offscreen& offscreen) {
            Cover(g, G::NAVY);
            offscreen.SetDynamicsTransform(-10, 0, 0, 1, 1);
            offscreen.SetStaticsTransform(-10, 0, 0, 1, 1);
            g.SetSubject(&person);
            g.SetDepth(10);  // behind the shelf
            g.FillRect(30, 0, 20, 20, G::RED);
            // The light is translucent and lies in front of everything it covers, yet it must not
            // be taken for what is seen.
            g.SetSubject(&light);
            g.SetDepth(30);
            g.FillRect(30, 0, 80, 40, Color(255, 255, 0, 64));
            // Without a subject the white square hides the shelf from the eye but not from Look,
            // which still finds the shelf at 75.
            g.SetSubject(nullptr);
            g.FillRect(60, 0, 20, 20, G::WHITE);
            return true;
        },
        [&](Graphics& g, Offscreen&) {
            g.SetDepth(20);
            g.SetSubject(&shelf);
            g.DrawImage(hole, 30, 0);
            g.DrawImage(hole, 60, 0);
            return true;
        },
        Size(100, 40), 0, 2);
    Offscreen::RenderTargets();
    // The points are in the painters' coordinates, before the shift by -10 and the density of 2.
    // At 35 the shelf's image, which starts at 30, is transparent in its column 5, so the person
    // behind it is found; at 45 its column 15 is opaque. If 35 were a place in the target, it
    // would mean 45 and give the shelf.
    const struct {
        float x, y;
        const void* subject;
    } places[] = {{35, 5, &person}, {45, 5, &shelf}, {65, 5, nullptr}, {75, 5, &shelf}, {90, 5, nullptr}};
    for (const auto& place : places)
        EXPECT_EQ(map->Look(place.x, place.y).subject, place.subject) << place.x;
}

TEST_F(OffscreenTest, EachTargetSeesThoseOfLowerOrder) {
    int color = G::RED;
    // Captured by reference because the outer target is made first; it has to be set before
    // RenderTargets runs the outer painter.
    Ref<Offscreen> inner;
    const auto outer = Offscreen::CreateOffscreen(
        [&](Graphics& g, Offscreen&) {
            Cover(g, G::BLACK);
            g.DrawImage(inner->Image(), 0, 0);
            return true;
        },
        nullptr, Size(32, 32), 2, 1);
    inner = Offscreen::CreateOffscreen([&](Graphics& g, Offscreen&) { return Cover(g, color); }, nullptr,
                                       Size(32, 32), 1, 1);
    // The second round is the telling one: if the outer target were painted before the inner one,
    // it would still show red when blue is expected.
    for (const int next : {G::RED, G::BLUE}) {
        color = next;
        Offscreen::RenderTargets();
        EXPECT_EQ(Pixel(outer->Image(), 5, 5), next);
    }
}

TEST_F(OffscreenTest, DrawsOnceIntoAnImageEvenWhileItRenders) {
    const auto sign = Image::CreateImage(20, 10, Image::Format::ARGB32);
    const auto target = Offscreen::CreateOffscreen(
        [&](Graphics& g, Offscreen&) {
            Cover(g, G::BLACK);
            // A nested Render has to put back the outer target and its Graphics when it ends, or
            // the rest of this painter would draw into the sign.
            Offscreen::Render(sign, [](Graphics& once, Offscreen&) {
                once.FillRect(0, 0, 10, 5, G::RED);
                return true;
            });
            EXPECT_TRUE(Offscreen::IsRendering());
            EXPECT_EQ(G::GetCurrent(), &g);
            // The sign is used at once, so its pixels must be complete by the time the nested
            // Render returns.
            g.DrawImage(sign, 20, 0);
            return true;
        },
        nullptr, Size(64, 32), 0, 1);
    target->Render();
    EXPECT_FALSE(Offscreen::IsRendering());
    EXPECT_EQ(host::gpu::GetTarget(), host::gpu::kScreen);
    // The rectangle covers x from 0 to 9 and y from 0 to 4, so (9, 4) is its last pixel and the
    // neighbours to the right and below stay transparent.
    EXPECT_EQ(sign->GetARGBPixel(9, 4), G::RED);
    EXPECT_EQ(sign->GetARGBPixel(10, 4), 0);
    EXPECT_EQ(sign->GetARGBPixel(9, 5), 0);
    // The sign was drawn at x = 20, so its pixel 9 lies at 29. Black at 9 shows that the nested
    // rectangle did not land in the outer target too.
    EXPECT_EQ(Pixel(target->Image(), 29, 4), G::RED);
    EXPECT_EQ(Pixel(target->Image(), 9, 4), G::BLACK);
}

TEST_F(OffscreenTest, KeepsItsPictureUntilThereIsSomethingNew) {
    bool news = true;
    int statics = 0;
    const auto floor = MakeQuarters(8);
    const auto target = Offscreen::CreateOffscreen(
        [&](Graphics& g, Offscreen& offscreen) {
            // Asking IsEmpty as well makes it paint whenever there is no picture to keep, even
            // without news.
            if (!news && !offscreen.IsEmpty()) return false;
            // The text is added before the transform is set and must be shifted all the same, so
            // the shift can't be applied at this point.
            offscreen.Image()->Tasks.texts.push_back({u"name", 3, 4, 0, G::WHITE, Font()});
            offscreen.SetDynamicsTransform(10, 20, 0, 1, 1);
            return Cover(g, G::BLACK);
        },
        [&](Graphics& g, Offscreen&) {
            statics++;
            if (!floor->IsDisposed()) g.DrawImage(floor, 0, 0);
            return true;
        },
        Size(32, 32), 0, 1);
    target->Render();
    news = false;
    // Lets time pass between the renders, so that a last use left over from the first one would
    // differ.
    Config::checkCount_ += 50;
    target->Render();
    EXPECT_EQ(Pixel(target->Image(), 1, 1), G::RED);
    // The painter returned false, yet the image in the kept picture has to count as used now.
    EXPECT_EQ(floor->GetLastUse(), Config::checkCount_);
    // The kept picture has its text once, not once for each Render, and shifted once: 3 + 10 = 13
    // and 4 + 20 = 24.
    ASSERT_EQ(target->Image()->Tasks.texts.size(), 1U);
    EXPECT_EQ(target->Image()->Tasks.texts[0].X, 13);
    EXPECT_EQ(target->Image()->Tasks.texts[0].Y, 24);

    // What it showed is gone, so all of it is drawn again.
    floor->Dispose();
    target->Render();
    // The layer was recorded a second time. Its callback now leaves the disposed image out, so the
    // black cover shows where red was.
    EXPECT_EQ(statics, 2);
    EXPECT_EQ(Pixel(target->Image(), 1, 1), G::BLACK);
}

TEST_F(OffscreenTest, DrawsAnewOnlyWhatLooksDifferent) {
    const auto person = MakeQuarters(20), window = MakeQuarters(20);
    float x = 0, camera = 0;
    bool refreshes = false;
    int grass = G::GREEN;
    // Makes two targets with the same painters, so that any difference between their pictures
    // comes from how they were rendered.
    const auto make = [&] {
        return Offscreen::CreateOffscreen(
            [&](Graphics& g, Offscreen& offscreen) {
                // Stands in the place of Cover: it gives the background but lets the target keep
                // those parts that would look the same.
                offscreen.DrawAnew(G::NAVY);
                if (refreshes) offscreen.RenderStatics();
                offscreen.SetDynamicsTransform(-camera, 0, 0, 1, 1);
                offscreen.SetStaticsTransform(-camera, 0, 0, 1, 1);
                g.SetDepth(20);
                g.DrawImage(person, x, 5);
                g.SetDepth(30);
                g.FillRect(70, 5, 20, 10, Color(255, 0, 0, 128));
                return true;
            },
            [&](Graphics& g, Offscreen&) {
                g.FillRect(0, 20, 100, 20, grass);
                g.SetDepth(20);  // as deep as the person
                g.DrawImage(window, 30, 0);
                g.FillRect(45, 0, 10, 40, Color(0, 0, 0, 100));
                g.SetDepth(25);
                g.DrawLine(0, 0, 100, 40, 3, G::WHITE);
                return true;
            },
            Size(100, 40), 0, 1);
    };
    const auto kept = make(), whole = make();
    std::vector<host::gpu::Record> draws;
    // Renders both targets and returns the number of draws that the first one needed. The recorder
    // is taken off before the second target renders, so its draws don't count. The second has its
    // static layer recorded anew each time and serves as the measure: the pixels of both must be
    // equal.
    const auto render = [&] {
        host::gpu::SetRecorder(&draws);
        kept->Render();
        host::gpu::SetRecorder(nullptr);
        whole->RenderStatics();
        whole->Render();
        const host::gpu::Rect all{0, 0, kept->Width(), kept->Height()};
        EXPECT_EQ(host::gpu::ReadPixels(kept->Image()->GetImage(), all).pixels,
                  host::gpu::ReadPixels(whole->Image()->GetImage(), all).pixels);
        return std::ranges::count(draws, host::gpu::Record::Kind::Draw, &host::gpu::Record::kind);
    };
    render();
    // Nothing has changed since the first picture, so nothing may be drawn.
    EXPECT_EQ(render(), 0);
    // Now the static layer is recorded again each time. As it comes out the same, that alone must
    // not cause a draw.
    refreshes = true;
    EXPECT_EQ(render(), 0);
    grass = G::LIME;
    EXPECT_GT(render(), 0);
    refreshes = false;
    // The person, 20 wide, moves over the awkward cases: a broken position that overlaps the
    // window of equal depth (25.5), under the translucent rectangle from 70 to 90 (75), half over
    // the left edge (-10) and wholly outside (200). In the last case only the place it left has to
    // be drawn anew.
    for (const float next : {3.0f, 25.5f, 40.0f, 75.0f, -10.0f, 200.0f}) {
        SCOPED_TRACE(next);
        x = next;
        EXPECT_GT(render(), 0);
    }
    // The images stay the same objects in the same calls and only their pixels change, which must
    // be noticed too.
    for (const auto& changed : {window, person}) {
        x = 10;
        changed->Clear(0, 0, 10, 10, G::BLACK);
        render();
    }
    // A moved camera shifts both layers, so the old and the new places differ over the whole
    // picture.
    camera = 10;
    render();
    // Overwrites only the first target from outside the painters; its next render must not trust
    // what it drew before.
    kept->Clear(G::RED);
    render();
}

TEST_F(OffscreenTest, StaysWholeWhenACallbackFails) {
    bool fails = true;
    const auto target = Offscreen::CreateOffscreen(
        [&](Graphics& g, Offscreen&) {
            // Thrown in the middle of a render, when the target is already set. The exception must
            // reach the caller, and the rendering state must be undone on the way.
            if (fails) throw port::ArgumentException();
            return Cover(g, G::LIME);
        },
        nullptr, Size(32, 32), 0, 1);
    EXPECT_THROW(Offscreen::RenderTargets(), port::ArgumentException);
    EXPECT_FALSE(Offscreen::IsRendering());
    EXPECT_EQ(host::gpu::GetTarget(), host::gpu::kScreen);
    fails = false;
    // The failed pass must not count as a painted picture or leave the target unusable: the next
    // pass paints it.
    Offscreen::RenderTargets();
    EXPECT_EQ(Pixel(target->Image(), 0, 0), G::LIME);
}

TEST_F(OffscreenTest, FiguresClipOnlyWhatIsDrawnAfterThem) {
    const auto target = Offscreen::CreateOffscreen(
        [](Graphics& g, Offscreen&) {
            Cover(g, G::BLACK);
            g.SetDepth(1);
            g.FillRect(0, 0, 20, 5, G::RED);
            g.PushClipEnable(true);
            // What is drawn between the begin and the end is the figure, here the columns 10 to
            // 19. Red was drawn earlier and must stay whole.
            g.SetFigureClipBegin(true);
            g.FillRect(10, 0, 10, 32, G::WHITE);
            g.SetFigureClipEnd();
            g.FillRect(0, 10, 32, 5, G::BLUE);
            // Ends the effect of the figure, so the lime bar again reaches x = 5.
            g.ClearFigureClip();
            g.PopClipEnable();
            g.FillRect(0, 20, 32, 5, G::LIME);
            return true;
        },
        [](Graphics& g, Offscreen&) {
            g.FillRect(0, 0, 32, 32, G::GRAY);
            return true;
        },
        Size(32, 32), 0, 1);
    target->Render();
    // Blue spans the whole width but shows only inside the figure: at 15, not at 5. There the gray
    // static layer is seen, which the figure doesn't clip either.
    const struct {
        int x, y, color;
    } places[] = {{5, 2, G::RED}, {5, 7, G::GRAY}, {5, 12, G::GRAY}, {15, 12, G::BLUE}, {5, 22, G::LIME}};
    for (const auto& place : places)
        EXPECT_EQ(Pixel(target->Image(), place.x, place.y), place.color) << place.x << ", " << place.y;
}

TEST_F(OffscreenTest, IsMadeAnewOnlyInAnotherSizeOrFormat) {
    int width = 1, height = 1, format = -1, filter = 0;
    const auto target = Offscreen::CreateOffscreen(
        nullptr, nullptr,
        [&](int& w, int& h, int& f, int& filterMode) {
            w = width;
            h = height;
            f = format;
            filterMode = filter;
        },
        0, 0);
    // A size of 1 is raised to 32, the smallest that the test sees.
    EXPECT_EQ(target->Width(), 32);
    const auto first = target->Image();
    // 20 also comes to 32, and RGB24 is what the format -1 had already led to, so the image stays.
    // The filter is changed on the image itself.
    width = 20;
    format = static_cast<int>(Image::Format::RGB24);
    filter = 1;
    Offscreen::RenderTargets();
    EXPECT_EQ(target->Image(), first);
    EXPECT_EQ(first->GetFilter(), Image::Filter::Bilinear);
    target->Clear(255, 0, 0, 10);
    EXPECT_EQ(Pixel(first, 0, 0), G::RED) << "it has no alpha";
    // Clearing from outside isn't a paint, so the target still counts as empty.
    EXPECT_TRUE(target->IsEmpty());

    // 33 is just past 32 and comes to 64, which needs another image. The old one is disposed
    // although the test still holds a reference to it.
    height = 33;
    Offscreen::RenderTargets();
    EXPECT_TRUE(first->IsDisposed());
    EXPECT_EQ(target->Height(), 64);
    target->Dispose();
    EXPECT_FALSE(target->Image());
    // After Dispose there is no image, and Render has to return without an error.
    target->Render();
}

TEST_F(OffscreenTest, LowersTheDensityToWhatTheDeviceCan) {
    // The density drops until the larger side fits: 600 * 4 = 2400 is over 2048, 600 * 3 = 1800
    // fits. It doesn't go below 1, even where 1500 is over 1024 already.
    const struct {
        int width, height, density, max, expected;
    } rows[] = {
        {600, 400, 4, 2048, 3}, {1500, 100, 2, 2048, 1}, {1500, 100, 1, 1024, 1}, {100, 100, 8, 1024, 8}};
    for (const auto& row : rows)
        EXPECT_EQ(Offscreen::AdjustDensity(row.width, row.height, row.density, row.max), row.expected);

    const auto target = Offscreen::CreateOffscreen(
        [](Graphics& g, Offscreen&) {
            Cover(g, G::BLACK);
            g.FillRect(10, 10, 10, 10, G::RED);
            return true;
        },
        nullptr, Size(60, 40), 0, 2);
    target->Render();
    // 60 * 2 = 120, rounded up to 128.
    EXPECT_EQ(target->Width(), 128);
    Draw(Output::Screen, [&](Graphics& g) { g.DrawImage(target->Image(), 0, 0); });
    EXPECT_EQ(At(10, 10), G::RED);
    EXPECT_EQ(At(19, 19), G::RED);
    // The image is drawn in its logical size, so the square is 10 by 10 on the screen and not 20
    // by 20.
    EXPECT_EQ(Count(), 100);
}

TEST_F(OffscreenTest, BlursEachPictureAFewTimesOnly) {
    bool news = true;
    const auto target = Offscreen::CreateOffscreen(
        [&](Graphics& g, Offscreen&) {
            if (!news) return false;
            Cover(g, G::BLACK);
            g.FillRect(32, 0, 32, 64, G::WHITE);
            return true;
        },
        nullptr, Size(64, 64), 0, 1);
    // The red levels along one row, which crosses the edge between black and white at x = 32.
    const auto row = [&] {
        std::vector<int> levels;
        for (int x = 0; x < 64; x++)
            levels.push_back(G::GetColorElements(Pixel(target->Image(), x, 30)).R);
        return levels;
    };
    target->SetBlur(true);
    target->Render();
    const auto blurred = row();
    EXPECT_EQ(blurred[10], 0);
    EXPECT_EQ(blurred[60], 255);
    // Both sides of the edge are softened, while 10 and 60 lie too far away to be touched.
    EXPECT_GT(blurred[31], 40);
    EXPECT_LT(blurred[32], 215);
    EXPECT_TRUE(std::ranges::is_sorted(blurred));
    // 30 and 33 lie equally far from the edge, so their levels add up to 255 as long as the blur
    // is even on both sides.
    EXPECT_NEAR(blurred[30] + blurred[33], 255, 2) << "it doesn't move";
    Show(*target, 1);

    // Without news the kept picture is blurred further at each Render, but not endlessly: after
    // three more it has changed, and the one after that leaves it as it is.
    news = false;
    for (int i = 0; i < 3; i++)
        target->Render();
    const auto last = row();
    EXPECT_NE(last, blurred);
    target->Render();
    EXPECT_EQ(row(), last);

    news = true;
    target->SetBlur(false);
    target->Render();
    // A new picture without blur has its hard edge back: 31 is the last black column.
    EXPECT_EQ(row()[31], 0);
}

TEST_F(OffscreenTest, ShowsItsTextsWhereTheyWereDrawn) {
    for (const int density : {1, 2}) {
        const auto target = Offscreen::CreateOffscreen(
            [](Graphics& g, Offscreen& offscreen) {
                Cover(g, G::BLACK);
                // The text's place follows the shift: (10, 10) + (20, 10) = (30, 20), at either
                // density.
                offscreen.SetDynamicsTransform(20, 10, 0, 1, 1);
                g.SetColor(G::WHITE);
                g.DrawString(u"■", 10, 10);
                return true;
            },
            nullptr, Size(60, 40), 0, density);
        target->Render();
        Draw(Output::Screen, [&](Graphics& g) { g.DrawImage(target->Image(), 0, 0); });
        const int all = Count();
        EXPECT_GT(all, 40);
        EXPECT_EQ(At(36, 26), G::WHITE) << "its middle, at density " << density;
        // Covers the place where the text belongs, x from 30 to 41 and y from 20 to 33. A second
        // copy, or one shifted by the density, would leave pixels to count.
        Draw(Output::Screen, [&](Graphics& g) {
            g.DrawImage(target->Image(), 0, 0);
            g.FillRect(30, 20, 12, 14, G::BLACK);
        });
        EXPECT_EQ(Count(), 0) << "nothing elsewhere";
    }
}

TEST_F(OffscreenTest, ChangesSingleStaticLayers) {
    MeshRecord shelf;
    const auto target = Offscreen::CreateOffscreen([](Graphics& g, Offscreen&) { return Cover(g, G::BLACK); },
                                                   [&](Graphics& g, Offscreen&) {
                                                       g.BeginMeshRecord();
                                                       g.FillRect(0, 0, 5, 5, G::RED);
                                                       // The record stands for just the meshes drawn since
                                                       // the begin, so that they can be removed later
                                                       // without recording the layer anew.
                                                       shelf = g.EndMeshRecord();
                                                       return true;
                                                   },
                                                   Size(32, 32), 0, 1);
    target->Render();
    target->RenderMultiStatics(1, [](Graphics& g, Offscreen&, int) {
        g.FillRect(0, 0, 5, 5, G::BLUE);
        return true;
    });
    // Moves layer 1 alone: its square from (0, 0) is read at (12, 12), while red stays at (2, 2).
    target->SetMultiStaticsTransform(1, 10, 10, 0, 1, 1);
    // Adds to the static layer and doesn't replace it, as red is still there afterwards.
    target->RenderAlterStatics([](Graphics& g, Offscreen&) {
        g.FillRect(20, 0, 5, 5, G::LIME);
        return true;
    });
    target->Render();
    EXPECT_EQ(Pixel(target->Image(), 2, 2), G::RED);
    EXPECT_EQ(Pixel(target->Image(), 12, 12), G::BLUE);
    EXPECT_EQ(Pixel(target->Image(), 22, 2), G::LIME);
    // Takes the red square out of the recorded layer; what was added to the layer later stays.
    EXPECT_TRUE(shelf.Delete());
    target->Render();
    EXPECT_EQ(Pixel(target->Image(), 2, 2), G::BLACK);
    EXPECT_EQ(Pixel(target->Image(), 22, 2), G::LIME);
}

TEST_F(OffscreenTest, WhatComesAfterAChangeOfTheClipLiesOnTop) {
    const auto target = Offscreen::CreateOffscreen(
        [](Graphics& g, Offscreen&) {
            Cover(g, G::BLACK);
            g.SetClipEnable(true);
            g.SetDepth(50);
            g.FillRect(0, 0, 20, 20, G::RED);
            // Depth sorts only what shares a clip. Blue has the lower depth, 1 against 50, but
            // comes after the change and so covers red in the 10 by 10 pixels that the clip leaves
            // it.
            g.SetClip(0, 0, 10, 10);
            g.SetDepth(1);
            g.FillRect(0, 0, 20, 20, G::BLUE);
            return true;
        },
        nullptr, Size(32, 32), 0, 1);
    target->Render();
    EXPECT_EQ(Pixel(target->Image(), 5, 5), G::BLUE);
    EXPECT_EQ(Pixel(target->Image(), 15, 15), G::RED);
}

TEST_F(OffscreenTest, KeepsAStaticImageThatMovesIntoAnAtlas) {
    const Ref<Image> image = MakeQuarters(8);
    // The log of draw calls gives the image's name, by which the test finds it.
    image->SetName(u"quarters.png");
    const auto target = Offscreen::CreateOffscreen(
        [](Graphics& g, Offscreen&) { return Cover(g, G::BLACK); },
        [&](Graphics& g, Offscreen&) { return g.DrawImage(image, 0, 0), true; }, Size(32, 32), 0, 1);
    Log::StartLogDrawCall();
    target->Render();
    EXPECT_THAT(Log::EndLogDrawCall(),
                testing::Contains(testing::Key(testing::ResultOf(
                    [](const Text& name) { return name.EndsWith(u" : quarters.png"); }, true))));
    // The static layer was recorded with the image's former place; the next render has to find its
    // pixels in the atlas.
    ASSERT_EQ(ImageAtlasManager::GetInstance().ImageToAtlas(0, *image), Image::Result::Success);
    target->Render();
    EXPECT_EQ(Pixel(target->Image(), 1, 1), G::RED);
    // The manager is shared, so the atlas is removed before other tests run.
    ImageAtlasManager::GetInstance().Dispose();
}

TEST_F(OffscreenTest, WithoutRasterisingOnlyImagesGetTheirPixels) {
    int paints = 0;
    // Paints only while the target is empty. The increment is never 0 here, so it counts the
    // paints without stopping the chain.
    const auto target = Offscreen::CreateOffscreen(
        [&](Graphics& g, Offscreen& self) { return self.IsEmpty() && ++paints && Cover(g, G::RED); }, nullptr,
        Size(32, 32), 0, 1);
    const auto image = Image::CreateImage(20, 10, Image::Format::ARGB32);
    host::gpu::SetRasterizing(false);
    Offscreen::RenderTargets();
    // Drawing into an image has to give pixels even now, and must leave the switch as it found it.
    Offscreen::Render(image, [](Graphics& g, Offscreen& once) {
        once.Clear(0);
        g.FillRect(0, 0, 5, 5, G::BLUE);
        return true;
    });
    EXPECT_FALSE(host::gpu::IsRasterizing());
    EXPECT_EQ(Pixel(target->Image(), 1, 1), 0);
    EXPECT_EQ(image->GetARGBPixel(1, 1), G::BLUE);
    EXPECT_EQ(image->GetARGBPixel(10, 1), 0) << "cleared to transparent";

    host::gpu::SetRasterizing(true);
    // The paint without pixels didn't fill the target, so it is painted once more here. The pass
    // after that keeps the picture, which makes 2 paints.
    Offscreen::RenderTargets();
    Offscreen::RenderTargets();
    EXPECT_EQ(Pixel(target->Image(), 1, 1), G::RED);
    EXPECT_EQ(paints, 2);
}

TEST_F(OffscreenTest, IsNoLongerEmptyAfterAPaintThatDrewNothing) {
    const auto target =
        Offscreen::CreateOffscreen([](Graphics&, Offscreen&) { return false; }, nullptr, Size(32, 32), 0, 1);
    target->Render();
    // Returning false still counts as having been asked, so a painter that checks IsEmpty isn't
    // made to paint over and over.
    EXPECT_FALSE(target->IsEmpty());
}

TEST_F(OffscreenTest, TellsTheLogOfItsMeshes) {
    const auto target = Offscreen::CreateOffscreen(
        [](G& g, Offscreen&) {
            g.FillRect(3, 0, 5, 5, G::RED);
            return true;
        },
        nullptr, Size(32, 32), 0, 1);
    Log::StartLogMesh();
    target->Render();
    // One rectangle gives four entries, one for each corner, and its right edge lies at 3 + 5 = 8.
    EXPECT_THAT(Log::EndLogMesh(),
                testing::AllOf(testing::SizeIs(4), testing::Contains(testing::Field(&Log::MeshLog::X, 8))));
}

}  // namespace tarvex
