#pragma once

/// Makes a name of the port layer known to the layers that are written with it:
/// `EVERYWHERE(using port::JThread);` `EVERYWHERE(namespace JString = port::JString);`
#define EVERYWHERE(Declaration) \
    namespace tarvex {          \
    Declaration;                \
    }                           \
    namespace game {            \
    Declaration;                \
    }                           \
    namespace MyFormEditor {    \
    Declaration;                \
    }                           \
    static_assert(true)
