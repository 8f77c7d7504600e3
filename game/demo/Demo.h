#pragma once

#include "base/resources/ResourceManager.h"
#include "framework/core/TfAppData.h"
#include "game/demo/Store.h"

#include <memory>

namespace tarvex {
class IApplication;
}

/// A small store that shows all layers at work. It goes when the game's own screens are there.
namespace game::demo {

std::unique_ptr<IApplication> MakeApplication();

/// The packages that are loaded, and the game that is played.
class AppData : public TfAppData {
  public:
    static constexpr int STREET = 18;  // the row of cells where customers come from
    static constexpr Location CENTER{13, 13};

    static AppData& Get() { return static_cast<AppData&>(GetInstance()); }
    void Construct();

    Ref<ResourceManager> Chips, People, Sounds;
    Ref<demo::Store> Store;  // null without a game

    void Play(int sound) const;
};

}  // namespace game::demo
