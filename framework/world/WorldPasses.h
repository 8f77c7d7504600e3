#pragma once

// How the sources of WorldComponent go through its objects.

#include "framework/world/WorldComponent.h"

#include <utility>

namespace tarvex::framework {

/// Keeps what is taken out until the outermost pass has ended: a pass goes through plain pointers.
struct WorldComponent::Pass {
    explicit Pass(WorldComponent& world) : world(world), level(world.passes_++) {
        if (world.buffers_.size() <= level) world.buffers_.emplace_back();
    }
    Pass(const Pass&) = delete;
    Pass& operator=(const Pass&) = delete;
    ~Pass() {
        if (--world.passes_ == 0) world.released_.clear();
    }
    /// Passes may begin inside this one.
    ObjectList& Buffer() const { return world.buffers_[level]; }

    WorldComponent& world;
    const std::size_t level;
};

template <class Step>
void WorldComponent::ForEachLive(const ObjectList& list, Step step) {
    if (list.empty()) return;
    const Pass pass(*this);
    pass.Buffer().assign(list.begin(), list.end());
    for (std::size_t i = 0; i < pass.Buffer().size(); i++) {
        WorldObject& object = *pass.Buffer()[i];
        if (!object.IsDisposed()) step(object);
    }
}

template <class Action>
void WorldComponent::ForEachRole(int flags, Action action) {
    using Flags = WorldObject::Flags;
    const std::pair<int, ObjectList&> roles[] = {
        {Flags::Draw, draw_},     {Flags::DynamicRender, dynamic_}, {Flags::StaticRender, static_},
        {Flags::Update, update_}, {Flags::Collision, collision_},   {Flags::Control, control_}};
    for (const auto& [flag, list] : roles) {
        if ((flags & flag) != 0) action(list);
    }
}

}  // namespace tarvex::framework
