// All that the source file of a screen needs for its table and its logic. SubFormItemList shows how.
#pragma once

#include "base/graphics/Graphics.h"
#include "framework/core/FormManager.h"
#include "game/data/SoundDefine.h"
#include "game/formkit/MyBalloon.h"
#include "game/formkit/MyMath.h"
#include "game/formkit/NumImage.h"
#include "game/formkit/Random.h"
#include "game/formkit/SebImage.h"
#include "game/formkit/Shape.h"
#include "game/formkit/Sound.h"
#include "game/player/AppData.h"
#include "game/resid/Res.h"
#include "game/screens/base/Layout.h"
#include "game/screens/base/SubFormDialog.h"
#include "game/state/S.h"
#include "resid/bg.h"
#include "resid/body.h"
#include "resid/com.h"
#include "resid/effect.h"
#include "resid/ev.h"
#include "resid/game.h"
#include "resid/gauge.h"
#include "resid/icon.h"
#include "resid/num.h"
#include "resid/product.h"
#include "resid/uisozai.h"
#include "resid/window.h"

namespace game {

namespace MyMath = MyFormEditor::MyMath;
namespace NumImage = MyFormEditor::NumImage;
namespace SebImage = MyFormEditor::SebImage;
using MyFormEditor::MyBalloon;
using MyFormEditor::MyTextLayout;
using MyFormEditor::SoftLabelControll;

}  // namespace game

// The packages by short names: the images of each, and with Seb its sheets. A package may have only one of
// the two.
#define PACKAGE(Name, NAME)                   \
    namespace Res {                           \
    struct RES##NAME##_IMG;                   \
    struct RES##NAME##_SEB;                   \
    }                                         \
    namespace game::layout {                  \
    using Name = ::Res::RES##NAME##_IMG;      \
    using Name##Seb = ::Res::RES##NAME##_SEB; \
    }
PACKAGE(Kit, FORMEDITOR)
PACKAGE(Bar, GAUGE)
PACKAGE(Bg, BG)
PACKAGE(Body, BODY)
PACKAGE(Com, COM)
PACKAGE(Ev, EV)
PACKAGE(Fx, EFFECT)
PACKAGE(Game, GAME)
PACKAGE(Icon, ICON)
PACKAGE(Num, NUM)
PACKAGE(Product, PRODUCT)
PACKAGE(Ui, UISOZAI)
PACKAGE(Win, WINDOW)
#undef PACKAGE
