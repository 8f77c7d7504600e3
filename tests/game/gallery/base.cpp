/*
 * Shows the end dialog, untouched and after the keys down and right, and the OK dialog with a
 * message.
 */
#include "game/screens/base/SubFormDialog.h"
#include "tests/game/gallery/Gallery.h"

namespace game::gallery {

SAMPLE(Dialog) {
    screen.Open(SubFormDialogSub::MakeEndDialog());
}
VARIANT(Dialog, keys) {
    screen.Open(SubFormDialogSub::MakeEndDialog());
    screen.Keys("down right");
}
SAMPLE(DialogOK) {
    screen.Open<SubFormDialogOKSub>(u"セーブに失敗しました");
}

}  // namespace game::gallery
