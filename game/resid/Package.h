#pragma once

#include <cstdint>

// The game's resource files in the order of their record numbers: F(name, record).
#define GAME_PACKAGES(F)              \
    F(xls, RSRES_XLS)                 \
    F(com, RSRES_COM)                 \
    F(sound, RSRES_SOUND)             \
    F(resident, RSRES_RESIDENT)       \
    F(boot, RSRES_BOOT)               \
    F(chip, RSRES_CHIP)               \
    F(map, RSRES_MAP)                 \
    F(body, RSRES_BODY)               \
    F(head, RSRES_HEAD)               \
    F(bg, RSRES_BG)                   \
    F(game, RSRES_GAME)               \
    F(num, RSRES_NUM)                 \
    F(window, RSRES_WINDOW)           \
    F(effect, RSRES_EFFECT)           \
    F(gauge, RSRES_GAUGE)             \
    F(icon, RSRES_ICON)               \
    F(ev, RSRES_EV)                   \
    F(uisozai, RSRES_UISOZAI)         \
    F(form_editor, RSRES_FORM_EDITOR) \
    F(thumbnail, RSRES_THUMBNAIL)     \
    F(product, RSRES_PRODUCT)         \
    F(moji, RSRES_MOJI)               \
    F(compe, RSRES_COMPE)             \
    F(build, RSRES_BUILD)             \
    F(formeditor, RSRES_FORMEDITOR)

namespace Res {

/// The headers made from content/manifest tell it for their enumerations: ImagePackage(id), SheetPackage(id).
enum class Package : std::uint8_t {
    None,
#define F(name, record) name,
    GAME_PACKAGES(F)
#undef F
};

}  // namespace Res
