/*
 * Writes the groups as numbers in rising order with commas between; no groups give an empty text.
 */
#include "framework/map/RouteGroup.h"

namespace tarvex::framework {

Text RouteGroup::ToString() const {
    Text list = u"";
    for (int group = 0; group < 32; ++group) {
        if (Contains(group)) list = list.IsEmpty() ? Concat(group) : Concat(list, u",", group);
    }
    return list;
}

}  // namespace tarvex::framework
