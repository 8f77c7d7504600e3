/*
 * Turns touches on areas of the screen into key presses on the Canvas. AddTouch places an area
 * under the id that KeyIds holds for its state, so FormEditorInitialize::Init has to run first.
 * When an event arrives, a handler from FUNC_ONTOUCH looks at the area's value: the low five bits
 * number a key, while anything above bit 15 marks a value that goes to TfGameView instead.
 */
#include "game/formkit/Key.h"

#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "framework/world/surfaces/TfGameView.h"
#include "host/Input.h"

#include <algorithm>

namespace MyFormEditor {
namespace {

using tarvex::Canvas;
using tarvex::framework::TfGameView;
using tarvex::framework::TouchSender;

// SELECT is 20, so its area gives 1 << 20. The & 31 keeps the shift within the 32 bits of an int.
int MaskOfArea(const TouchEvent& e) {
    return 1 << (e.component->value & 31);
}

int MappedMaskOfArea(const TouchEvent& e) {
    return TfGameView::GetKey(*e.component, MaskOfArea(e));
}

/// False for a plain key.
bool HandOnValue(const TouchEvent& e) {
    // VALUE_KEY_CUSTOM + 8 is 0x150008 and leaves 0x15, so it is handed on; a plain 20 leaves 0.
    if (e.component->value >> 16 == 0) return false;
    TfGameView::Set(e.component->value, e.component.Get());
    return true;
}

/// Presses the key on one type of event and holds it until the finger has gone.
void HoldKey(const TouchEvent& e, int type, int mask) {
    if (e.type == TouchEvent::TYPE_LOST || e.type == TouchEvent::TYPE_CANCEL) {
        Canvas::GetInstance().KeyUp(MappedMaskOfArea(e));
    } else if (e.type == type && !HandOnValue(e)) {
        Canvas::GetInstance().KeyDown(mask, true);
    }
}

}  // namespace

// KEYCLICK is 5, hence the five empty entries before its handler. Those after it are null until
// Init fills them.
std::array<Key::Handler, Key::STATE_MAX> Key::FUNC_ONTOUCH = {{{}, {}, {}, {}, {}, Key::OnTouchKeyClick}};

Ref<TouchComponent> Key::AddTouch(Graphics& g, const Rect& area, int value, STATE state,
                                  Ref<tarvex::TouchOption> option) {
    return TfGameView::AddTouch(&g, KeyIds[state], area.x, area.y, area.width, area.height, value,
                                std::move(option));
}

Rect Key::WithRoom(const Rect& picture, int left, int top, int right, int bottom) {
    constexpr int kAnywhere = 50, kSlip = 3, kEasySize = 24;
    if (!host::input::IsPointedByMouse() || std::min({left, top, right, bottom}) >= kAnywhere)
        return picture.Grown(left, top, right, bottom);
    // A picture 10 wide gets 7 on either side to reach 24, one 40 wide just kSlip. The min below
    // keeps this from exceeding the room asked for.
    const int beside = std::max(kSlip, (kEasySize - picture.width) / 2);
    const int above = std::max(kSlip, (kEasySize - picture.height) / 2);
    return picture.Grown(std::min(left, beside), std::min(top, above), std::min(right, beside),
                         std::min(bottom, above));
}

void Key::AddScreenTouch(Graphics& g, int value) {
    const tarvex::Size screen = TfGameView::GameSize();
    AddTouch(g, {-g.GetOriginX(), -g.GetOriginY(), screen.Width, screen.Height}, value);
}

void Key::OnTouchKeyClick(const TouchSender&, TouchEvent& e) {
    if (e.type == TouchEvent::TYPE_CLICK && !HandOnValue(e)) Canvas::GetInstance().KeyClick(MaskOfArea(e));
}

void Key::OnTouchKeyDown(const TouchSender&, TouchEvent& e) {
    HoldKey(e, TouchEvent::TYPE_DOWN, MaskOfArea(e));
}

void Key::OnTouchKeyUp(const TouchSender&, TouchEvent& e) {
    HoldKey(e, TouchEvent::TYPE_UP, MaskOfArea(e));
}

void Key::OnTouchMappedKeyDown(const TouchSender&, TouchEvent& e) {
    HoldKey(e, TouchEvent::TYPE_DOWN, MappedMaskOfArea(e));
}

void Key::OnTouchKeyEnter(const TouchSender&, TouchEvent& e) {
    if (e.type == TouchEvent::TYPE_UP || e.type == TouchEvent::TYPE_LOST) {
        // A value with a kind pressed no key on entering, so there is none to release.
        if (e.component->value >> 16 == 0) Canvas::GetInstance().KeyUp(MaskOfArea(e));
    } else if (e.type == TouchEvent::TYPE_ENTER && !HandOnValue(e)) {
        Canvas::GetInstance().KeyDown(MaskOfArea(e), true);
    }
}

}  // namespace MyFormEditor
