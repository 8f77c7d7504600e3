#pragma once

#include "base/port/ClassInfo.h"
#include "framework/world/WorldObject.h"

namespace tarvex::framework {

/// The classes whose objects are saved with a world, by their ClassName(). The game registers its own at the
/// start: `WorldClasses().Add(ClassInfo<WorldObject>::Of<Person>(u"Person"));`
port::ClassRegistry<WorldObject>& WorldClasses();

}  // namespace tarvex::framework
