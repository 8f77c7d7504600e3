/*
 * Lets the player type a new nickname for a customer. AskNickname opens the panel and returns at
 * once; its callback hands the text to ChangeNickname and then tells the screen.
 */
#include "game/screens/dream/Nickname.h"

#include "base/app/dialogs/MainPanel.h"
#include "game/data/Data.h"
#include "game/data/Nicknames.h"
#include "game/screens/base/Screen.h"
#include "game/shell/TypedName.h"
#include "game/state/Helpers.h"

namespace game {

void AskNickname(SubFormEx& screen, CustomerData& customer, const Text& caption,
                 std::function<void()> onRenamed) {
    constexpr int kLongestName = 14, kInputMode = 2, kRestFrames = 5;
    // The panel holds the screen weakly, so an answer after the screen has gone is dropped without
    // a rename. The customer is held by reference and has to outlive the panel.
    Make<MainPanel>(SubFormEx::LT(caption), SubFormEx::LT(customer.nickName_), kLongestName, kInputMode,
                    nullptr)
        ->Show(Canvas::GetInstance(),
               [asker = Weak<SubFormEx>(Self(&screen)), &customer, onRenamed](const Text& typed) {
                   const auto open = asker.lock();
                   if (!open) return;
                   if (ChangeNickname(customer, typed) && onRenamed) onRenamed();
                   // Focus is reset after every answer, even when the name stayed the same.
                   open->keyFocus_.ResetFocus();
               });
    screen.waitSelectCounter_ = kRestFrames;
}

// Fails if GetChangedName yields nothing or SetNickname refuses the name.
bool ChangeNickname(CustomerData& customer, const Text& typed) {
    Trace(u"Update Change Name");
    const Text name = GetChangedName(typed);
    if (!name || !SetNickname(customer, name)) return false;
    Trace(u"Customer nickname changed ");
    return true;
}

}  // namespace game
