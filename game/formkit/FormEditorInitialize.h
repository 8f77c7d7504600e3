#pragma once

namespace MyFormEditor {

/// Nothing in this game uses it.
struct FormEditorConfig {
    static constexpr int FPS = 30;
};

/// What the kit needs before the first screen. Both may be called again and again.
namespace FormEditorInitialize {

/// The kinds of touch areas for keys, and the soft labels.
void Init();
/// The pictures within texts, as soon as their package is there and the loading screen has gone.
void InitPictograms();
void AddPictograms();

}  // namespace FormEditorInitialize
}  // namespace MyFormEditor
