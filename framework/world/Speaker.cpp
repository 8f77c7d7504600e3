/*
 * Gives a speaker one current balloon at a time and keeps it beside the speaker. The SetFukidashi
 * overloads turn their input into balloon data and go through TryFukidashi to ShowFukidashi, which
 * tests the priority, replaces the old balloon and places the new one. The offset stored there is
 * added again whenever MoveFukidashi runs.
 */
#include "framework/world/Speaker.h"

#include "framework/world/TfFukidashi.h"
#include "framework/world/WorldComponent.h"

#include <utility>

namespace tarvex::framework {

template <class Data>
bool Speaker::ShowFukidashi(const Point& offset, const Data& data, int length, int delay,
                            const std::any& arg) {
    // Tested before anything is touched, so a refused balloon leaves the present one standing.
    if (!CheckFukidashiPriority(data.Priority)) return false;
    RemoveFukidashi();
    CheckFukidashiError();
    fukidashi_ = TfFukidashi::Add(*GetFukidashiWorld(), data, length, delay, arg);
    // CheckFukidashiPriority later finds the balloon's priority by this id; -1 counts as priority
    // 0.
    fukidashi_->balloonId_ = data.Id;
    fukidashiOffset_ = offset;
    MoveFukidashi();
    return true;
}

bool Speaker::SetFukidashi(const Point& offset, const Text& text, int length, int delay, int color,
                           BalloonStyles style, const std::any& arg) {
    const TfFukidashi::FukidashiData data{text, color, nullptr, 0, 0, style};
    return TryFukidashi([&] { return ShowFukidashi(offset, data, length, delay, arg); });
}

bool Speaker::SetFukidashi(const Point& offset, const Ref<Seb>& seb, int sebFrame, int length, int delay,
                           BalloonStyles style, const std::any& arg) {
    const TfFukidashi::FukidashiData data{nullptr, Balloon::Blue, seb, sebFrame, 0, style};
    return TryFukidashi([&] { return ShowFukidashi(offset, data, length, delay, arg); });
}

bool Speaker::SetFukidashi(const Point& offset, int id, int length, int delay, const std::any& arg) {
    if (id != -1)
        return TryFukidashi(
            [&] { return ShowFukidashi(offset, TfFukidashi::GetData(id), length, delay, arg); });
    // Bypasses TryFukidashi, so a speaker that has to be silent can still lose its balloon.
    RemoveFukidashi();
    return true;
}

bool Speaker::CheckFukidashiPriority(int priority) const {
    if (!fukidashi_ || fukidashi_->IsDisposed()) return true;
    const int id = fukidashi_->balloonId_;
    // Equal priority replaces: against a template of 5, a 5 passes and a 4 is refused.
    return priority >= (id == -1 ? 0 : TfFukidashi::GetData(id).Priority);
}

void Speaker::CheckFukidashiError() const {
    if (!GetFukidashiWorld())
        throw port::InvalidOperationException(u"ワールド空間へ出現前にフキダシが設定されました");
}

const Ref<BalloonObject>& Speaker::FukidashiObject() {
    // A balloon that has ended is let go only when somebody asks for it here.
    if (fukidashi_ && fukidashi_->IsDisposed()) fukidashi_ = nullptr;
    return fukidashi_;
}

void Speaker::SetFukidashiObject(const Ref<BalloonObject>& balloon) {
    if (!balloon) RemoveFukidashi();
    // A former balloon replaced by another is not disposed, only no longer moved by this speaker.
    fukidashi_ = balloon;
}

void Speaker::MoveFukidashi() {
    if (const Ref<BalloonObject>& balloon = FukidashiObject())
        balloon->Position = GetFukidashiPosition() + PointF(fukidashiOffset_);
}

void Speaker::RemoveFukidashi() {
    // The member is cleared first, so code that runs during Dispose finds no current balloon.
    const Ref<BalloonObject> balloon = std::exchange(fukidashi_, nullptr);
    if (balloon) balloon->Dispose();
}

}  // namespace tarvex::framework
