/*
 * Looks the control up anew for each event, so an exchanged control receives the next one.
 */
#include "base/app/CommonControl.h"

#include "base/app/IApplication.h"

namespace tarvex {

void CommonControl::DoEvent(const Id& evtId, int value, const Parameters& param) {
    if (IApplication* app = IApplication::GetCurrentApp())
        app->GetCommonControl().OnEvent(evtId, value, param);
}

}  // namespace tarvex
