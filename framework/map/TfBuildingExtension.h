#pragma once

#include "base/port/Core.h"
#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "base/types/Point.h"

#include <memory>
#include <vector>

namespace tarvex {
class Graphics;
class Seb;
}  // namespace tarvex

namespace tarvex::framework {

class TfBuilding;
class TfMap;
class TfMapChip;

/// What the buildings of some models do beside being buildings, each with an object of its own.
class TfBuildingExtension {
  public:
    struct Definition {
        Text Folder;
        std::vector<int> ModelIds;
    };

    TfBuildingExtension() = default;
    TfBuildingExtension(const TfBuildingExtension&) = delete;
    TfBuildingExtension& operator=(const TfBuildingExtension&) = delete;
    virtual ~TfBuildingExtension() = default;

    /// `TfBuildingExtension::Regist<Fountain>()` at the start. Of two for one model the later one counts.
    template <class T>
    static void Regist() {
        Factories().push_back([]() -> std::unique_ptr<TfBuildingExtension> { return std::make_unique<T>(); });
    }
    using Factory = std::unique_ptr<TfBuildingExtension> (*)();
    static std::vector<Factory>& Factories() noexcept;

    /// The models that it is for.
    virtual Definition GetDefinition() const = 0;

    TfBuilding* Building = nullptr;
    TfMap* Map() const noexcept;
    Seb* GetSeb() const;

    virtual void Init(TfBuilding& b) { Building = &b; }
    virtual void Update() {}
    /// After all objects of the building.
    virtual void Render(Graphics& /*g*/, TfMapChip& /*mc*/, const Point& /*pos*/, int /*frame*/) {}
    /// After each object that was drawn.
    virtual void OnRenderObject(Graphics& /*g*/, int /*objectId*/, const Point& /*pos*/, Seb& /*seb*/,
                                int /*frame*/) {}
    virtual void Serialize(OutputStream& stream) const = 0;
    virtual void Deserialize(InputStream& stream) = 0;
};

}  // namespace tarvex::framework
