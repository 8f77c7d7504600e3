// Pictures by their identifiers, which come from content/manifest: #include "resid/icon.h" has
// Res::RESICON_IMG::CHECK_01 and Res::RESICON_SEB::ITEM_ICON.
#pragma once

#include "game/resid/Resource.h"

namespace Res {

// All give null while the package isn't loaded, and for a number that it lacks.

tarvex::ResourceManager* GetPackage(Package package) noexcept;
/// For numbers from tables.
const port::Ref<tarvex::Image>& GetImage(Package package, int id) noexcept;
const port::Ref<tarvex::Seb>& GetSeb(Package package, int id) noexcept;

template <class Id>
const port::Ref<tarvex::Image>& GetImage(Id id) noexcept {
    return GetImage(ImagePackage(id), id);
}
template <class Id>
const port::Ref<tarvex::Seb>& GetSeb(Id id) noexcept {
    return GetSeb(SheetPackage(id), id);
}

}  // namespace Res
