// How the simulation opens screens without knowing them: it names one by a struct of its arguments, and the
// screen's folder registers what makes it.
#pragma once

#include "game/shell/Prelude.h"

#include <functional>
#include <vector>

namespace tarvex::framework {
class TfFormBase;
}

namespace game::screens {

// --- The screens, by the alphabet. SubFormTalkSub is `Talk`, and takes these arguments.
// ---------------------

struct AreaGoal {
    static constexpr Text NAME = u"AreaGoal";
    bool isMenu = false;
};

// --- Making and opening them
// ---------------------------------------------------------------------------------

/// Set by the screen's folder, or by a test that wants to know what is opened.
template <class Screen>
inline std::function<Ref<TfFormBase>(const Screen&)> factory;

/// Logs that nothing makes this screen, and gives null.
Ref<TfFormBase> Missing(const Text& name);

/// The screen, not yet pushed; null when none is registered.
template <class Screen>
Ref<TfFormBase> Create(const Screen& arguments) {
    return factory<Screen> ? factory<Screen>(arguments) : Missing(Screen::NAME);
}

/// Pushes it from the main screen and returns it. Nothing happens without a form or a main screen.
Ref<TfFormBase> Push(Ref<TfFormBase> form);

/// `screens::Open(screens::AreaGoal{false})`
template <class Screen>
Ref<TfFormBase> Open(const Screen& arguments) {
    return Push(Create(arguments));
}

}  // namespace game::screens
