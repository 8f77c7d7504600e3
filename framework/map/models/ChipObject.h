#pragma once

#include "base/port/Core.h"
#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "base/types/Point.h"

#include <deque>
#include <vector>

namespace tarvex::framework {

class TfBuilding;
enum class DepthLayer;

/// A sprite that belongs to a chip model. The frame sets of the model hold the originals; each building has
/// copies of its own, which may be animated and act out tasks.
class ChipObject {
  public:
    enum class Layers { Normal, Back, Front };

    /// A change that takes place in its turn. Objects of the same building go by their index.
    struct Task {
        static constexpr int ID_WAIT = 0, ID_SEB = 1, ID_FRAME = 2, ID_SHOW = 3, ID_RESET = 4, ID_ALPHA = 5,
                             ID_RESET_ALL = 6, ID_PARAMETER = 7, ID_OBJECT_SEB = 8, ID_OBJECT_FRAME = 9,
                             ID_OBJECT_SHOW = 10, ID_OBJECT_RESET = 11, ID_OBJECT_ALPHA = 12, ID_OFFSET = 13,
                             ID_OBJECT_OFFSET = 14;

        static Task Wait(int wait) { return {{ID_WAIT, wait}}; }
        static Task SetSeb(int seb) { return {{ID_SEB, seb}}; }
        static Task SetFrame(int frame) { return {{ID_FRAME, frame}}; }
        static Task SetShow(bool show) { return {{ID_SHOW, show}}; }
        static Task Reset() { return {{ID_RESET}}; }
        static Task SetAlpha(int alpha, int length) { return {{ID_ALPHA, 0, alpha, length}}; }
        static Task ResetAll() { return {{ID_RESET_ALL}}; }
        static Task SetParameter(Text key, int value) { return {{ID_PARAMETER, value}, std::move(key)}; }
        static Task SetObjectSeb(int id, int seb) { return {{ID_OBJECT_SEB, id, seb}}; }
        static Task SetObjectFrame(int id, int frame) { return {{ID_OBJECT_FRAME, id, frame}}; }
        static Task SetObjectShow(int id, bool show) { return {{ID_OBJECT_SHOW, id, show}}; }
        static Task ObjectReset(int id) { return {{ID_OBJECT_RESET, id}}; }
        static Task SetObjectAlpha(int id, int alpha, int length) {
            return {{ID_OBJECT_ALPHA, id, 0, alpha, length}};
        }
        static Task SetOffset(int x, int y, int h) { return {{ID_OFFSET, x, y, h}}; }
        static Task SetObjectOffset(int id, int x, int y, int h) { return {{ID_OBJECT_OFFSET, id, x, y, h}}; }

        std::vector<int> param_;  // the id and its arguments
        Text key_ = {};
        int frame_ = 0;  // runs so far
    };

    ChipObject() = default;
    /// A building's copy of an original.
    ChipObject(const ChipObject& original, TfBuilding& building);
    /// The state of an original, without its tasks.
    ChipObject Clone() const;

    int Id = 0;
    int Seb = -1;  // a sheet of the model; -1: the model's own
    int Frame = -1;
    bool Show = true;
    Layers Layer = Layers::Normal;
    bool Play = false;
    int PlayEnd = -1;  // the last frame of the animation; -1: the sheet's
    int PlayWait = 0;  // how much longer each frame stays
    int Alpha = 255;
    Point Offset;

    int InitialSeb() const noexcept { return original_ ? original_->Seb : -1; }
    int InitialFrame() const noexcept { return original_ ? original_->Frame : -1; }
    /// The one to draw now.
    int PlayFrame() const;
    DepthLayer GetDepthLayer() const noexcept;
    float GetDepthOffset() const noexcept { return Layer == Layers::Back ? -0.2f : 0; }

    /// Like its original, which keeps the id and the layer.
    void Reset();
    void Update();
    void AddTask(Task task) { task_.push_back(std::move(task)); }
    int GetTaskCount() const noexcept { return static_cast<int>(task_.size()); }

    /// From "chip.sys".
    void Load(InputStream& stream);
    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

  private:
    /// Does one run of a task and returns how many runs it takes beside the last.
    int Run(Task& task);
    ChipObject* Other(int index) const noexcept;

    const ChipObject* original_ = nullptr;  // null for an original
    TfBuilding* building_ = nullptr;
    std::deque<Task> task_;
};

}  // namespace tarvex::framework
