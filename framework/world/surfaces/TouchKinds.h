#pragma once

#include "base/input/TouchEvent.h"
#include "base/port/Core.h"
#include "base/types/Padding.h"

#include <functional>
#include <map>
#include <vector>

namespace tarvex {
class UIComponent;
}

namespace tarvex::framework {

class TfFormBase;

/// Who was offered a touch first: the component that registered the area, else the top form.
struct TouchSender {
    UIComponent* component = nullptr;
    TfFormBase* form = nullptr;  // null if the top form is none of the framework's

    /// Throws InvalidCastException when it is no T.
    template <class T>
    T& As() const {
        if (auto* object = dynamic_cast<T*>(component)) return *object;
        if (auto* object = dynamic_cast<T*>(form)) return *object;
        throw port::InvalidCastException(u"sender of a touch");
    }
};

/// What all touch areas of one id have in common.
struct TouchKind {
    /// The id, the value and the surface are those of e.component.
    using OnTouchEventDelegate = std::function<void(const TouchSender& sender, TouchEvent& e)>;

    int Id = -1;
    Padding Margin;                 // units around the rectangle; may be negative
    bool IsCollision = false;       // overlapping areas share the space
    bool IsLimitedView = false;     // cut at the edges of the surface
    OnTouchEventDelegate Method{};  // in place of what the surface does for the id
};

/// The kinds of touch areas of a class of surfaces, and the kinds of values that areas carry.
class TouchKinds {
  public:
    TouchKinds(std::vector<TouchKind> kinds, std::vector<Text> values);

    /// Under the lowest free id, which is returned.
    int Create(const Padding& margin, bool isCollision, bool isLimitedView,
               TouchKind::OnTouchEventDelegate method);
    /// Throws when the id is taken.
    void Regist(TouchKind kind);
    /// Nothing happens for an unknown id.
    void SetMethod(int id, TouchKind::OnTouchEventDelegate method);
    /// Null for an unknown id.
    const TouchKind* Find(int id) const noexcept;
    /// Throws ArgumentException for an unknown id.
    const TouchKind& Get(int id) const;

    /// The next kind of values: its number in the upper 16 bits. The name, which may be null, is for logs.
    int CreateValue(Text name);
    /// Null when it has none.
    Text NameOfValue(int type) const;

  private:
    std::vector<TouchKind> kinds_;  // by id; those with the id -1 are free
    std::vector<Text> values_;
};

}  // namespace tarvex::framework
