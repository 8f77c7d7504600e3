#pragma once

#include "base/graphics/Font.h"
#include "host/Gpu.h"

#include <vector>

namespace tarvex {

/// Recorded while drawing into an image, done whenever that is drawn on the screen. Positions are its pixels.
struct ImageTasks {
    struct Label {
        Text text;
        float X, Y;
        int Anchor, Color;
        Font font;
    };
    struct Balloon {
        float X, Y;
        host::gpu::Matrix transform;  // that the position has gone through, and its clip and masks haven't

        virtual ~Balloon() = default;
        virtual void Draw(Graphics& g, float x, float y, float scale) = 0;
        /// An area that the balloon leaves free.
        virtual void AddMask(int x, int y, int width, int height) = 0;
    };
    /// A touch area. Released with the task.
    struct Touch {
        virtual ~Touch() = default;
        /// The picture's corner was drawn at (dx, dy).
        virtual void Register(float dx, float dy) = 0;
    };

    std::vector<Label> texts;
    std::vector<Ref<Balloon>> balloons;
    std::vector<Ref<Touch>> touches;

    /// Moves the texts and balloons along with the layer that they were drawn on.
    void Place(const host::gpu::Matrix& transform) {
        const auto place = [&](auto& task) {
            const auto point = transform.Apply(task.X, task.Y, 0);
            task.X = point[0];
            task.Y = point[1];
        };
        for (Label& text : texts)
            place(text);
        for (const Ref<Balloon>& balloon : balloons) {
            place(*balloon);
            balloon->transform = transform;
        }
    }
    void ClearDrawings() noexcept {
        texts.clear();
        balloons.clear();
    }
    void Clear() noexcept {
        ClearDrawings();
        touches.clear();
    }
};

}  // namespace tarvex
