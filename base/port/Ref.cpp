/*
 * Throws for Ref's operators and Checked when they meet null.
 */
#include "base/port/Ref.h"

namespace port {

void ThrowNullReference() {
    throw NullReferenceException(u"the object is null");
}

}  // namespace port
