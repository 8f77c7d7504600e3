/*
 * Turns a customer's talk into pages for a balloon and holds the row's gift until the notice is
 * closed.
 */
#include "game/screens/dream/Thanks.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/screens/event/SubFormTalk.h"

namespace game {
namespace {

/// At the space next to the middle. Texts that have their own breaks keep them.
Text InTwoLines(const Text& text) {
    constexpr int kLongest = 32;
    if (text.Length() <= kLongest || text.Contains(u"<br>") || text.Contains(u"\n")) return text;
    const int middle = text.Length() / 2;
    // Searches outwards from the middle, left before right at equal distance: with length 40 and
    // spaces at 18 and 21, 21 wins. Index 0 is never tried.
    for (int off = 0; off < middle; ++off) {
        for (const int at : {middle - off, middle + off}) {
            if (at < text.Length() && text[at] == u' ')
                return Concat(text.Substring(0, at), u"<br>", text.Substring(at + 1));
        }
    }
    return text;
}

}  // namespace

// Only the script's address is kept, so the row must outlive this object.
Thanks::Thanks(int talkId, const Script& gift, const Text& args)
    : gift_(&gift), giftText_(ScriptEvent::DescribePayments(gift)) {
    const TalkData* talk = Data::talkData.Find(talkId);
    if (!talk) return;
    for (const Text& page : SubFormTalkSub::BuildPages({talk->text}, args, nullptr))
        pages_.push_back(InTwoLines(page));
}

void Thanks::Receive() {
    // Cleared before the script runs, so a repeated call gives nothing.
    if (const Script* gift = std::exchange(gift_, nullptr)) ScriptEvent::ExecuteScript(*gift, false);
}

}  // namespace game
