#pragma once

#include "base/port/Core.h"
#include "base/resources/Id.h"

#include <any>
#include <map>
#include <memory>

namespace tarvex {

/// Takes the events that belong to no form, and tells objects by number. The application has one; a game
/// derives its own.
class CommonControl {
  public:
    using Parameters = std::map<Text, std::any>;

    // Numbers from 6 on belong to the packages below; each keeps its own in one table.
    static constexpr Id EVT_HIDDEN{1, u"EVT_HIDDEN", u"tarvex.core.ui.CommonControl"};
    static constexpr Id EVT_SLEEP{2, u"EVT_SLEEP", u"tarvex.core.ui.CommonControl"};
    static constexpr Id EVT_BROWSER{3, u"EVT_BROWSER", u"tarvex.core.ui.CommonControl"};
    static constexpr Id EVT_EXIT{4, u"EVT_EXIT", u"tarvex.core.ui.CommonControl"};
    static constexpr Id EVT_RESUME{5, u"EVT_RESUME", u"tarvex.core.ui.CommonControl"};

    CommonControl() = default;
    CommonControl(const CommonControl&) = delete;
    CommonControl& operator=(const CommonControl&) = delete;
    virtual ~CommonControl() = default;

    virtual void OnEvent(const Id& /*evtId*/, int /*value*/, const Parameters& /*param*/) {}

    /// Calls the application's control, on this thread. Nothing happens without an application.
    static void DoEvent(const Id& evtId, int value, const Parameters& param = {});

    /// The number by which an object is saved, -1 for one without; and the way back.
    template <class T>
    int ToId(const Ref<T>& object) {
        return ToId(port::KeyOf<T>(), object.Shared());
    }
    template <class T>
    Ref<T> FromId(int id) {
        return std::static_pointer_cast<T>(FromId(port::KeyOf<T>(), id));
    }

  protected:
    virtual int ToId(port::TypeKey /*type*/, const std::shared_ptr<void>& /*object*/) { return -1; }
    virtual std::shared_ptr<void> FromId(port::TypeKey /*type*/, int /*id*/) { return nullptr; }
};

}  // namespace tarvex
