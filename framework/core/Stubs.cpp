/*
 * Scripts handed to Execute are dropped; Serialize writes a single 0, which Deserialize reads back
 * to keep the stream in step.
 */
#include "framework/data/ScriptEngine.h"
namespace tarvex::framework {
ScriptEngine& ScriptEngine::GetInstance() {
    static char s[sizeof(ScriptEngine)];
    return *reinterpret_cast<ScriptEngine*>(s);
}
void ScriptEngine::Execute(const Ref<DelayScript>&) {}
void ScriptEngine::Serialize(OutputStream& o) const {
    o.WriteNumber(0);
}
void ScriptEngine::Deserialize(InputStream& i) {
    i.ReadNumber<int>();
}
}  // namespace tarvex::framework
