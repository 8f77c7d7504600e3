/*
 * Turns balloon data into balloons, either as objects in a world or drawn at once. Add and Show
 * both go through MakeBalloon, where the single instance from EngineTypes may alter the result.
 * Registered templates sit in one shared list, and a template's id is its index there.
 */
#include "framework/world/TfFukidashi.h"

#include "base/graphics/Graphics.h"
#include "framework/core/EngineTypes.h"
#include "framework/core/R.h"
#include "framework/world/WorldComponent.h"

#include <deque>
#include <utility>

namespace tarvex::framework {
namespace {

/// They stay where they are when more come.
std::deque<TfFukidashi::FukidashiData>& Templates() {
    // Built at the first call, so templates can be registered even from static initializers.
    static std::deque<TfFukidashi::FukidashiData> templates;
    return templates;
}

}  // namespace

TfFukidashi& TfFukidashi::GetInstance() {
    // Created once; choosing another class in EngineTypes after the first call changes nothing
    // here.
    static const Ref<TfFukidashi> instance = EngineTypes::Fukidashi.Create();
    return *instance;
}

int TfFukidashi::Regist(FukidashiData data) {
    // Replaces whatever Id the caller set. The size before the insertion is the new index: 0 for
    // the first.
    data.Id = GetSize();
    Templates().push_back(std::move(data));
    return GetSize() - 1;
}

int TfFukidashi::GetSize() noexcept {
    return static_cast<int>(Templates().size());
}

Text TfFukidashi::GetText(int id) {
    return id >= 0 && id < GetSize() ? GetData(id).Text : Text();
}

const TfFukidashi::FukidashiData& TfFukidashi::GetData(int id) {
    return port::At(Templates(), id);
}

Balloon TfFukidashi::MakeBalloon(const FukidashiData& data, int id, const std::any& arg) {
    // Text wins when the data has both a text and a picture.
    Balloon balloon =
        data.Text ? Balloon(data.Text, data.Color) : BalloonObject::MakePicture(data.Seb, data.Frame);
    GetInstance().OnMakeBalloon(balloon, id, arg);
    return balloon;
}

Ref<BalloonObject> TfFukidashi::Add(WorldComponent& world, const FukidashiData& data, int length, int delay,
                                    const std::any& arg) {
    const auto object = Make<BalloonObject>(MakeBalloon(data, data.Id, arg), length, delay, data.Style);
    // Taken from the world at this moment; a later change of IsPlaying does not alter it here.
    object->playingOnly_ = world.IsPlaying;
    return world.Add(object);
}

Balloon TfFukidashi::Show(Graphics& g, float x, float y, float h, const FukidashiData& data, int time,
                          const std::any& arg) {
    Balloon balloon = MakeBalloon(data, -1, arg);
    BalloonObject::Show(g, x, y, h, balloon, data.Style, time);
    return balloon;
}

void TfFukidashi::ShowSideFukidashi(Graphics& g, float x, float y, float width, const Text& text) {
    using namespace R::Framework;
    Component::Get(Component::SIDE_FUKIDASHI)->DrawHorizontalLayer(g, x, y - 3, width, 0, 0);
    // Centres the line in a height of 12: a font height of 9 lowers it by 1.5. The width leaves 9
    // free before the text and 6 after it.
    g.DrawText(text, x + 9, y + static_cast<float>(12 - g.GetFont().GetHeight()) * 0.5f, width - 15, 0);
}

}  // namespace tarvex::framework
