/*
 * Keeps the one registry of world object classes, built at first use.
 */
#include "framework/world/WorldClasses.h"

namespace tarvex::framework {

port::ClassRegistry<WorldObject>& WorldClasses() {
    static port::ClassRegistry<WorldObject> classes;
    return classes;
}

}  // namespace tarvex::framework
