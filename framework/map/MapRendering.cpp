// The models that a map draws in the two passes of its world.

#include "base/graphics/Graphics.h"
#include "base/port/Profiler.h"
#include "framework/map/TfMap.h"

namespace tarvex::framework {

using Looks = ModelCore::Flags;

void TfMap::OnStaticRender(Graphics& g) {
    RenderPass(g, true, &TfMap::OnPreStaticRender, &TfMap::OnPostStaticRender);
}

void TfMap::OnDynamicRender(Graphics& g) {
    RenderPass(g, false, &TfMap::OnPreDynamicRender, &TfMap::OnPostDynamicRender);
}

// Runs one pass between its two hooks. An exception from drawing is held back until the depth
// offset is popped and the end hook has run, so the graphics are left balanced, and is then thrown
// on.
void TfMap::RenderPass(Graphics& g, bool statics, RenderHook begin, RenderHook end) {
    if (!isSetuped_) return;
    (this->*begin)(g);
    g.PushDepthOffset();
    std::exception_ptr error;
    try {
        RenderMapchips(g, statics);
    } catch (...) {
        error = std::current_exception();
    }
    g.PopDepthOffset();
    (this->*end)(g);
    if (error) std::rethrow_exception(error);
}

// Only marks the lists as out of date. They are built anew by the next pass or by the next
// AddRenderChip.
void TfMap::ClearRenderChips() {
    renderChipsValid_ = false;
}

void TfMap::AddRenderChip(bool isStatic, RenderChip entry) {
    // Collecting drops both lists, so it has to happen before the entry is added. The entry lasts
    // until the next collection.
    if (!renderChipsValid_) CollectRenderChips();
    (isStatic ? staticRenderChips_ : dynamicRenderChips_).push_back(std::move(entry));
}

void TfMap::DropRenderChips() noexcept {
    staticRenderChips_.clear();
    dynamicRenderChips_.clear();
}

void TfMap::RenderMapchips(Graphics& g, bool statics) {
    if (!renderChipsValid_) CollectRenderChips();
    const auto sample =
        Profiler::BeginSample(statics ? Text(u"OnStaticRenderMapChip") : Text(u"OnDynamicRenderMapChip"));
    const std::vector<RenderChip>& list = statics ? staticRenderChips_ : dynamicRenderChips_;
    // The loop goes by index and asks for the size each time, since drawing may also change the
    // list.
    for (std::size_t i = 0; i < list.size(); ++i) {
        const RenderChip entry = list[i];  // the game's drawing may change the map
        g.SetDepthOffset(entry.DepthOffset);
        // A building's frame is read at the time of drawing, so a frame changed since the
        // collection shows; a layer keeps the frame it was collected with.
        RenderMapChip(g, entry, entry.Building ? entry.Building->GetFrame() : entry.Frame, statics);
    }
}

void TfMap::CollectRenderChips() {
    DropRenderChips();
    for (TfMapChip* chip : *chips_) {
        if (chip) CollectRenderChips(*chip);
    }
    renderChipsValid_ = true;
}

/// The building first, then the layers, each behind the one above it.
void TfMap::CollectRenderChips(TfMapChip& chip) {
    // Works from the top down. With a floor of 30, a building of 10 and layers of 8 and 5,
    // `height` goes from 30 to 20, 12 and 7. The building gets the offset -0.1 and the layers
    // under it -0.2 and -0.3.
    constexpr float kBehind = 0.1f;
    const int floor = chip.GetFloorHeight();
    int height = floor;
    float offset = -kBehind;

    if (const Ref<TfBuilding>& building = chip.building_) {
        const bool constructing = building->IsConstructing();
        const ModelCore& core = port::Checked(building->Core());
        height -= chip.GetBuildingHeight();
        if (chip.IsSubstantialBuilding()) {
            const RenderChip entry{&chip,    core.chipModel_, building->GetFrame(), height, floor,
                                   building, offset};
            // A building under construction goes to the dynamic list alone, whatever its flags
            // say. One with Objects is in that list even when its model is marked NonDynamics.
            if (!constructing && !core.Check(Looks::NonStatics)) staticRenderChips_.push_back(entry);
            if (constructing || !core.Check(Looks::NonDynamics) || !building->Objects.empty())
                dynamicRenderChips_.push_back(entry);
        }
        // Layers below are hidden by a finished building unless it is a space, and by a site
        // unless its model shows the ground. Such a site takes up no height, so its layers start
        // at the floor again.
        if (constructing ? !core.Check(Looks::ShowConstructGround) : !building->IsSpace()) return;
        if (constructing)
            height = floor;
        else
            offset -= kBehind;
    }

    chip.ForVisibleLayers([&](const Layer& layer) {
        const int ground = height - chip.GetLayerHeight(layer);
        if (const ModelCore* core = layer.Core()) {
            const RenderChip entry{&chip, core->chipModel_, layer.Frame(), ground, height, nullptr, offset};
            if (!core->Check(Looks::NonStatics)) staticRenderChips_.push_back(entry);
            if (!core->Check(Looks::NonDynamics)) dynamicRenderChips_.push_back(entry);
        }
        height = ground;
        offset -= kBehind;
    });
}

}  // namespace tarvex::framework
