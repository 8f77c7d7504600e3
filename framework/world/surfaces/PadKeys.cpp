// One key of the pad: its picture, its label and its touch area.

#include "framework/world/surfaces/PadKeys.h"

#include "base/app/forms/FormManagerBase.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/port/Config.h"
#include "base/port/JSystem.h"
#include "base/port/strings/JNumber.h"
#include "base/port/strings/StringUtil.h"
#include "base/text/Language.h"
#include "framework/core/R.h"
#include "framework/core/TfFormBase.h"
#include "framework/core/TfSoftLabel.h"
#include "framework/world/surfaces/TfGameView.h"

#include <unordered_map>
#include <utility>

namespace tarvex::framework {
namespace {

namespace System = R::Framework::System;
constexpr int kOnKey = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;

/// "text|red,green,blue|tint": colours may be left out, and may have an alpha.
struct Label {
    Text text;
    int color = 0, tint = 0;  // 0: the usual one, none

    /// Each source is taken apart once.
    static const Label& Of(const Text& source) {
        // An unordered_map leaves its elements in place when it grows, so the returned reference
        // stays good. try_emplace takes a source apart just when it is new.
        static std::unordered_map<Text, Label> labels;
        return labels.try_emplace(source, source).first->second;
    }

    explicit Label(const Text& source) : text(source) {
        // A source with neither bar nor comma is used whole. Otherwise "slow|128,0,128|0,255,0,64"
        // gives the text slow, the colour 128,0,128 and a tint of 0,255,0 with alpha 64.
        if (source.IndexOf(u'|') == -1 && source.IndexOf(u',') == -1) return;
        const std::vector<Text> parts = StringUtil::Split(source, u"|");
        const std::vector<Text> first =
            parts.empty() ? std::vector<Text>() : StringUtil::Split(parts[0], u",");
        text = first.empty() ? Text(u"") : first[0];
        if (parts.size() > 1) color = ParseColor(parts[1]);
        if (parts.size() > 2) tint = ParseColor(parts[2]);
    }

  private:
    static int ParseColor(const Text& part) {
        const std::vector<int> c = StringUtil::SplitIntegers(part, u",");
        return c.size() == 3   ? Graphics::GetColorOfRGB(c[0], c[1], c[2])
               : c.size() == 4 ? Graphics::GetColorOfRGB(c[0], c[1], c[2], c[3])
                               : 0;
    }
};

/// The boot and the title screen have no use for the developers' game keys.
bool IsLeftOut(int id) {
    // Without DEBUG this drops nothing. Both AddTouch methods here ask it first, so a key that is
    // left out gets neither picture nor touch area.
    if (!Config::DEBUG ||
        (id != TfGamePad::ID_DEBUG && id != TfGamePad::ID_SKIP && id != TfGamePad::ID_SKIP2))
        return false;
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    const Ref<TfFormBase> form = forms ? As<TfFormBase>(forms->GetDownForm()) : nullptr;
    return form && (form->FormStyle == FormStyles::Boot || form->FormStyle == FormStyles::Title);
}

// A button is measured by its normal frame whatever its state, so its place does not shift when it
// is pressed or off. For the set SKIP that is frame 3 * 2 + 1 = 7.
RectF GetKeyBox(const PadKeys::Key& key) {
    return key.IsButton() ? TfGamePad::GetBRect(System::Get(System::BUTTON), key.Frame() + 1)
                          : TfGamePad::GetBRect(System::Get(System::FULLPAD), key.Frame());
}

}  // namespace

Text TfGamePad::GetLabel(int id) {
    switch (id) {
        case ID_DEBUG:
            return u"debug|200,0,0";
        case ID_SKIP:
            return u"skip||0,255,0,64";
        case ID_DIALOG:
            return u"dialog||0,255,0,64";
        case ID_HITTEST:
            return u"hittest";
        case ID_SLOW:
            return u"slow|128,0,128|0,255,0,64";
        case ID_OPTION:
            // exchange stores the new page and returns the old one, so the label is put together
            // again just when the page has changed.
            if (std::exchange(optionCachePage_, optionPage_) != optionPage_)
                optionCacheLabel_ =
                    Concat(optionPage_ + 1, u" / ", kOptionPages, u"|255,255,255|200,0,0,128");
            return optionCacheLabel_;
        case ID_LAYOUT:
            return u"viewport";
        case ID_PAUSE: {
            const FormManagerBase* forms = FormManagerBase::GetInstance();
            return forms && forms->IsPause() ? Text(u"play") : Text(u"pause");
        }
        case ID_CAPTCHA:
            return u"captcha";
        case ID_HIDE:
            return u"hide";
        case ID_TEXTRECT:
            return u"text";
        case ID_TRANSLATE:
            return u"localize";
        case ID_PROFILE:
            return u"profiler";
        case ID_SKIP2:
            return u"skip";
        default:
            return GetSoftLabel(id);
    }
}

// Works out the key's corner, draws the face and label that fit its state, then passes the same
// place to AddKeyArea, so picture and touch area agree. A key that is not enabled gets no area.
void TfGamePad::AddTouch(Graphics& g, float x, float y, int id, int value, int anchor, bool enable,
                         Ref<TouchOption> option) {
    if (IsLeftOut(id)) return;
    const PadKeys::Key& key = PadKeys::Get(id);
    const Text label = GetLabel(id);

    const RectF box = GetKeyBox(key);
    const PointF place = Graphics::GetAnchorPositionF(
        box.X + x + g.GetOriginFX(), box.Y + y + g.GetOriginFY(), box.Width, box.Height, anchor);
    // place already holds the origin, so drawing goes on from zero; otherwise the origin would be
    // counted twice.
    g.PushOrigin(0, 0, false);
    const Finally pop([&] { g.PopOrigin(); });

    const Rect drawn(RectF(place.X, place.Y, box.Width, box.Height));
    if (id == ID_SOFT1 || id == ID_WEB) LeftSoftRect = drawn;
    if (id == ID_SOFT2) RightSoftRect = drawn;
    // From here on the touches, label and area are those of the web site's key, while key keeps
    // the picture and value the code of the soft key. LeftSoftRect is set before this, so such a
    // key does not replace it.
    if (id >= ID_SOFT3 && id <= ID_SOFTM && PadKeys::IsWebName(label)) id = ID_WEB;

    const bool pressed = CheckFirstTouch(id, value);
    const auto draw = [&](int frame) {
        Draw(g, place.X, place.Y, System::Get(key.IsButton() ? System::BUTTON : System::FULLPAD), frame, 0);
    };
    if (PadKeys::IsArrow(id)) {
        if (TapCursorKey && CheckTouch(id, value)) draw(key.Frame());
    } else if (!key.IsButton()) {
        if (pressed) draw(key.Frame());
    } else if (!enable) {
        // The off frame. A label that is empty but not null still shows it.
        if (label || PadKeys::IsPull(id)) draw(key.Frame());
    } else {
        // The pressed frame goes over the normal one: the set PULL shows frame 10 and, while
        // pressed, 11 on top.
        draw(key.Frame() + 1);
        if (pressed) draw(key.Frame() + 2);
        if (PadKeys::IsPull(id)) {
            Draw(g, place.X + box.Width / 2, place.Y + box.Height / 2, System::Get(System::PAD_ON),
                 Style == Styles::Full ? 1 : 0, kOnKey);
        } else if (label) {
            DrawLabel(g, id, label, place, box, pressed);
        }
    }
    if (enable) AddKeyArea(&g, id, value, place, box, std::move(option));
}

// Registers the area without drawing. x and y are taken as they stand, with no anchor, origin or
// matrix applied.
void TfGamePad::AddTouch(float x, float y, int id, int value, Ref<TouchOption> option) {
    if (!IsLeftOut(id))
        AddKeyArea(nullptr, id, value, {x, y}, GetKeyBox(PadKeys::Get(id)), std::move(option));
}

void TfGamePad::DrawLabel(Graphics& g, int id, const Text& source, const PointF& place, const RectF& box,
                          bool pressed) {
    const PadKeys::Key& key = PadKeys::Get(id);
    const int face = key.Frame() + (pressed ? 2 : 1);
    const Label& label = Label::Of(source);
    int color = label.color;
    if (color == 0) color = key.image == PadKeys::SOFT ? TfSoftLabel::LabelColor : GetButtonLabelColor(face);
    // The tint adds the normal face once more in its colour. Its modes end with this block, in
    // reverse order, so they do not reach the icon and the text.
    if (label.tint != 0 && !pressed) {
        g.PushBlendMode(Graphics::BLEND_COLOR, label.tint);
        g.PushRenderMode(Graphics::OP_ADD, 128, 128);
        const Finally pop([&] {
            g.PopRenderMode();
            g.PopBlendMode();
        });
        Draw(g, place.X, place.Y, System::Get(System::BUTTON), key.Frame() + 1, 0);
    }

    // The text has the room from cx - width / 2 on: 22 to each side of the middle. Beside the web
    // icon, cx + 9 and a width of 35 make that 8.5 to the left and 26.5 to the right.
    float cx = (box.X + box.Width) / 2 + place.X - 1, width = 44;
    const float cy = (box.Y + box.Height) / 2 + place.Y - 1;
    if (id == ID_WEB) {
        const auto frame = static_cast<int>(JSystem::CurrentTimeMillis() / 400 % 2);
        const bool filtered = Canvas::IsLinearFilterEnable();
        Canvas::SetLinearFilterEnable(true);
        Draw(g, cx - 20, cy - 8, System::Get(System::TARVEX), frame, 0);
        Canvas::SetLinearFilterEnable(filtered);
        cx += 9;
        width = 35;
    }
    const bool small = key.image == PadKeys::DEVELOPER;
    if (small) {
        g.PushFont(6);
        width = box.Width * 0.7f;  // within its frame
        cx += 1;
    }
    const Finally pop([&] {
        if (small) g.PopFont();
    });
    g.SetColor(color);
    // Translated at each drawing, not in the cached Label, so a change of language needs no new
    // cache.
    g.DrawText(Language::TranslateSoftLabel(label.text), cx - width / 2, cy, width, kOnKey);

    if (GetKeyMode() != KeyModes::Joystick || key.image != PadKeys::SOFT) return;
    if (id == ID_SOFT1 || id == ID_WEB)
        TfGameView::ShowFadeJoystickButton(g, TfGameView::JoystickButtons::L, place.X + 6, place.Y, -1, 100);
    if (id == ID_SOFT2)
        TfGameView::ShowFadeJoystickButton(g, TfGameView::JoystickButtons::R, place.X + box.X + box.Width - 6,
                                           place.Y, -1, 100);
}

void TfGamePad::AddKeyArea(const Graphics* g, int id, int value, const PointF& place, const RectF& box,
                           Ref<TouchOption> option) {
    // While a finger is on the arrows, nothing else is touched.
    if (TapCursorKey && !PadKeys::IsArrow(id)) return;
    const PadKeys::Key& key = PadKeys::Get(id);
    // Positive margins enlarge and negative ones shrink: the left soft key's area reaches 10
    // further left but stops 2 short on the right.
    float left = box.X + place.X - static_cast<float>(key.left);
    float top = box.Y + place.Y - static_cast<float>(key.top);
    float right = place.X + box.Width + static_cast<float>(key.right);
    float bottom = place.Y + box.Height + static_cast<float>(key.bottom);
    if (IsSoftTouchMinimum()) top = box.Y + place.Y + 4;
    if (TapCursorKey) {
        // A finger that slides from one arrow to the next always finds one.
        constexpr struct {
            float left, right, top, bottom;
        } kReach[] = {{10, 10, 10, 5}, {10, 10, 5, 10}, {10, 5, 10, 10}, {5, 10, 10, 10}};
        // The return above lets just the arrows through, so the index is 0 to 3 and the rows must
        // keep the order of the ids. Up gains 10, 10, 10 and 5, which with its margins of -5
        // leaves 5, 5, 5 and 0.
        const auto& reach = kReach[id - ID_UP];
        left -= reach.left;
        right += reach.right;
        top -= reach.top;
        bottom += reach.bottom;
    }
    PointF paint = place;
    // The area is registered in coordinates outside the matrix, so its corners and the paint point
    // are mapped as the picture was. DrawTiny needs this.
    if (g && g->CheckLocalMatrix()) {
        const Matrix local = g->GetLocalMatrix();
        local.MapPoints(left, top);
        local.MapPoints(right, bottom);
        local.MapPoints(paint.X, paint.Y);
    }

    if (!option) option = TouchOption::Create();
    if (!IsOverlapStyle()) option->flag |= TouchOption::FLAG_MIN_PRIORITY;
    const bool isSkip = id == ID_SKIP || id == ID_SKIP2;
    // An assignment, not an addition: it also takes away the minimum priority set above and the
    // caller's own flags, so it has to come last.
    if (id == ID_DIALOG || PadKeys::IsArrow(id) || (isSkip && Style == Styles::Full))
        option->flag = TouchOption::FLAG_THROUGH;
    const Ref<TouchComponent> area =
        AddTouch(id, Rect(RectF(left, top, right - left, bottom - top)), value, option);
    // The place of the picture, not the corner of the area: AddPressEffect draws there.
    if (area) area->SetPaint(ToInt(paint.X), ToInt(paint.Y));
}

}  // namespace tarvex::framework
