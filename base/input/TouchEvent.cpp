#include "base/input/TouchEvent.h"

namespace tarvex {

Text TouchEvent::ToString() const {
    static constexpr const char16_t* kNames[] = {u"DOWN",   u"UP",   u"ENTER", u"LEAVE",     u"MOVE",
                                                 u"CLICK",  u"LOST", u"DRAG",  u"GRID_DRAG", u"CELL_DRAG",
                                                 u"CANCEL", nullptr, nullptr,  u"ON",        u"WHEEL"};
    const char16_t* name = type >= 0 && type <= TYPE_WHEEL ? kNames[type] : nullptr;
    const Text shown = name ? Concat(u"TYPE_", std::u16string_view(name)) : Concat(u"NONE[", type, u"]");
    if (!component) return Concat(u"TouchEvent:", shown, u":component=null");
    return Concat(u"TouchEvent:", shown, u" (", component->id, u",", component->value, u")");
}

}  // namespace tarvex
