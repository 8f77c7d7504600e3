/*
 * Finds the hub among the registered online services, or gives a shared offline one.
 */
#include "framework/core/ServiceHub.h"

namespace tarvex::framework {

ServiceHub& ServiceHub::GetInstance() {
    static ServiceHub offline;
    auto* hub = dynamic_cast<ServiceHub*>(&OnlineServices::GetInstance());
    return hub ? *hub : offline;
}

}  // namespace tarvex::framework
