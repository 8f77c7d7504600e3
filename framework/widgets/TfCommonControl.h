#pragma once

#include "base/app/CommonControl.h"

namespace tarvex::framework {

/// The events of buildings, and the ids of records.
class TfCommonControl : public tarvex::CommonControl {
  public:
    // The value is the id of the building's model, or -1; the parameter "b" is the building.
    static constexpr Id EVT_BUILD_START{6, u"EVT_BUILD_START", u"tarvex.framework.TfCommonControl"};
    static constexpr Id EVT_BUILD_FINISH{7, u"EVT_BUILD_FINISH", u"tarvex.framework.TfCommonControl"};
    static constexpr Id EVT_BUILD_DESTRUCT{8, u"EVT_BUILD_DESTRUCT", u"tarvex.framework.TfCommonControl"};

  protected:
    int ToId(port::TypeKey type, const std::shared_ptr<void>& object) override;
    std::shared_ptr<void> FromId(port::TypeKey type, int id) override;
};

}  // namespace tarvex::framework
