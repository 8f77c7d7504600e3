#include "framework/engine/TfGameFormEngine.h"

#include "framework/core/ServiceHub.h"

#include <algorithm>
#include <string_view>

namespace tarvex::framework {
namespace {

/// What follows the prefix, if it is one or more of the characters and nothing else; else null.
Text RestOf(const Text& value, std::u16string_view prefix, std::u16string_view characters) {
    if (!value || !value.StartsWith(prefix)) return nullptr;
    const Text rest = value.Substring(static_cast<int>(prefix.size()));
    const bool fits = !rest.IsEmpty() && std::ranges::all_of(std::u16string_view(rest), [&](char16_t c) {
        return characters.find(c) != std::u16string_view::npos;
    });
    return fits ? rest : Text();
}

/// The gift that a notification brings, or null: notifications come from outside, so only these count.
Text GiftOf(const Text& value) {
    constexpr std::u16string_view kDigits = u"0123456789";
    if (RestOf(value, u"medal_", kDigits)) return value;
    const Text codes = RestOf(value, u"evt_", u"0123456789_");
    return codes ? Concat(u"@", codes.Replace(u"_", u",")) : Text();
}

}  // namespace

void TfGameFormEngine::PostUpdate() {
    if (!IsEventExecutable()) return;
    ServiceHub& service = ServiceHub::GetInstance();
    for (int i = service.GetValuesNum(); --i >= 0;) {
        const Text gift = GiftOf(service.GetValue(i));
        if (gift) service.AddPushGift(gift);
        service.RemoveValue(i);  // last: a failure before it must not lose the gift
    }
    if (service.GetGiftsNum() > 0) service.ShowGifts();
}

}  // namespace tarvex::framework
