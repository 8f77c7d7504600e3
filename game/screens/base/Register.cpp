/*
 * Registers the three dialog layouts by name; only DialogSave also gets a logic factory for
 * scripts, since the other two logic classes can't be constructed without a message.
 */
#include "game/screens/base/ScreenRegistry.h"
#include "game/screens/base/SubFormDialog.h"

namespace game {
namespace {

/// The same window with fewer buttons.
template <int N>
struct DialogWith : SubFormDialog {
    DialogWith() { buttons_ = N; }
};

}  // namespace

void RegisterBaseScreens(ScreenRegistry& registry) {
    registry.Add<SubFormDialog, SubFormDialogSub>(u"Dialog");
    registry.Add<DialogWith<1>, SubFormDialogOKSub>(u"DialogOK");
    registry.Add<DialogWith<0>, SubFormDialogSaveSub>(u"DialogSave");
}

}  // namespace game
