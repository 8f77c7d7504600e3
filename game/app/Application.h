#pragma once

#include <memory>

namespace tarvex {
class IApplication;
}

namespace game {

/// The game as the host runs it: the framework with the game's classes in place of its own.
std::unique_ptr<tarvex::IApplication> MakeApplication();

}  // namespace game
