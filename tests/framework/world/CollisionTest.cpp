/*
 * Checks when two moving bodies meet within one step of the world. The rows of a table become
 * pairs of objects through MakeObject, the first object asks CheckCollision about the second over
 * a step of 1, and the first hit has to carry the expected time and both objects in the order
 * asked. Where no contact is expected, the list of hits has to be empty.
 */
#include "tests/framework/world/Stage.h"

namespace tarvex::framework {
namespace {

struct Shape {
    PointF position, speed;
    // MakeObject looks only at whether line is empty, so the radius of a shape with a line goes
    // unused.
    float radius = 10;  // 0: a line
    std::vector<PointF> line{};
    float height = 40;
};

Ref<Thing> MakeObject(const Shape& shape) {
    const auto object = Make<Thing>();
    object->Position = shape.position;
    object->Speed = shape.speed;
    if (shape.line.empty()) {
        object->AddBoundingCylinder({}, shape.radius, shape.height);
    } else {
        object->AddBoundingLines(shape.line);
    }
    object->UpdateBoundings();
    return object;
}

TEST(Collisions, HappenInTheTimeOfAStep) {
    const std::vector<PointF> wall{{0, -20}, {0, 20}};
    constexpr float kMiss = -1;
    const struct {
        const char* name;
        Shape from, to;
        // The part of the step that passes before contact, or kMiss. Two radii of 10 meet at a
        // distance of 20, so from 25 apart at speed 10 the gap of 5 closes at 0.5. Standing
        // exactly 20 apart is no hit.
        float time;
    } kCases[] = {
        {"cylinders overlap", {{0, 0}, {}}, {{15, 0}, {}}, 0},
        {"cylinders touch", {{0, 0}, {}}, {{20, 0}, {}}, kMiss},
        {"one comes", {{0, 0}, {10, 0}}, {{25, 0}, {}}, 0.5f},
        {"it goes away", {{0, 0}, {-10, 0}}, {{25, 0}, {}}, kMiss},
        {"one is above", {{0, 0}, {}}, {{5, 0, 50}, {}}, kMiss},
        {"one is below", {{0, 0, 50}, {}}, {{5, 0}, {}}, kMiss},
        {"in a wall", {{5, 0}, {}}, {{0, 0}, {}, 0, wall}, 0},
        {"at its end", {{0, 25}, {}}, {{0, 0}, {}, 0, wall}, 0},
        {"through it", {{-30, 0}, {40, 0}}, {{0, 0}, {}, 0, wall}, 0.5f},
        {"the wall comes", {{0, 0}, {40, 0}, 0, wall}, {{30, 0}, {}}, 0.5f},
        {"past it", {{-30, 40}, {40, 0}}, {{0, 0}, {}, 0, wall}, kMiss},
        {"walls cross", {{0, 0}, {}, 0, wall}, {{0, 0}, {}, 0, {{-5, 0}, {5, 0}}}, 0},
        {"walls come to cross", {{0, 0}, {}, 0, wall}, {{10, 0}, {-12, 0}, 0, {{-5, 0}, {5, 0}}}, 1},
        {"a point is no wall", {{0, 0}, {}}, {{0, 0}, {}, 0, {{0, 0}}}, kMiss},
    };
    for (const auto& test : kCases) {
        SCOPED_TRACE(test.name);
        const auto from = MakeObject(test.from), to = MakeObject(test.to);
        const std::vector<Collision> hits = from->CheckCollision(*to, 1);
        ASSERT_EQ(hits.empty(), test.time == kMiss);
        if (hits.empty()) continue;
        EXPECT_NEAR(hits[0].Hit.DeltaTime, test.time, 1e-4f);
        EXPECT_EQ(hits[0].FromObject(), from.Get());
        EXPECT_EQ(hits[0].ToObject(), to.Get());
    }
}

}  // namespace
}  // namespace tarvex::framework
