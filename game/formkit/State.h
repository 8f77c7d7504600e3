#pragma once

namespace MyFormEditor {

class SaveOrLoad;
class Stream;

/// The state of a small machine, with the frames since it was entered.
template <class T>
class State {
  public:
    constexpr State() = default;
    constexpr explicit State(T id) : id_(id) {}

    constexpr T Get() const { return id_; }
    constexpr void Set(T id) { id_ = id, Set(); }
    /// Enters the present state anew.
    constexpr void Set() { initFlag_ = true, counter_ = 0; }
    /// It has just been entered. With changeFlag it says so only once.
    constexpr bool IsInit(bool changeFlag) {
        const bool isInit = initFlag_;
        if (changeFlag) initFlag_ = false;
        return isInit;
    }
    /// Counts a frame; true from the last one on.
    constexpr bool Wait(int waitFrame) { return ++counter_ >= waitFrame; }
    constexpr bool Update() { return Wait(counterMax_); }

    /// The caller includes SaveOrLoad.h.
    template <class Serialiser = MyFormEditor::SaveOrLoad>
    void SaveOrLoad(auto&& stream) {
        Serialiser::Set(stream, id_, initFlag_, counter_, counterMax_);
    }

    int counter_ = 0;

  private:
    T id_{};
    bool initFlag_ = true;
    int counterMax_ = 0;
};

}  // namespace MyFormEditor
