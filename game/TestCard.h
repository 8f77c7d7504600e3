#pragma once

namespace game {

/// Shows what the machine can do: texts, pictures, blending, figures, off-screen pictures and a bell.
int RunTestCard(int argc, char** argv);

}  // namespace game
