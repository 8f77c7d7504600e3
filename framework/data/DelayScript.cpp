/*
 * Saves a script with its arguments, line_, wait_ and the script after it, and reads them back in
 * the same order. A script that belongs to a record is written both in full and as class name, id
 * and field name. Reading prefers the script that the record holds now, so the tables have to be
 * loaded before.
 */
#include "framework/data/DelayScript.h"

#include "base/io/StreamUtil.h"
#include "framework/data/DataManager.h"

namespace tarvex::framework {
namespace {

constexpr int kVersion = 1;  // 0 had no script after it
constexpr int kDeepest = 64;

/// The script in the field of a record, or null.
Ref<ScriptData> FindOwn(const Text& className, int id, const Text& fieldName) {
    const DataTable* table = DataManager::Find(className);
    BaseData* record = table ? table->Find(id) : nullptr;
    const DataField* field = table ? table->FindField(fieldName) : nullptr;
    // The names come from a save, and the field may have another type by now, so this is checked
    // before Of reads it as a script.
    const bool isScript = field && field->type == port::KeyOf<Ref<ScriptData>>();
    return record && isScript ? field->Of<Ref<ScriptData>>(*record) : nullptr;
}

void Read(DelayScript& script, InputStream& stream, int depth) {
    // The first script has depth 0, so up to 64 may follow it. A damaged save can't recurse any
    // deeper.
    if (depth > kDeepest) throw port::FormatException(u"scripts after scripts without end");
    const auto version = StreamUtil::ReadVersion(stream);
    script.script_ = Make<ScriptData>();
    // Read in any case, to get past its bytes, and kept when the record or its field is gone.
    script.script_->Deserialize(stream);
    if (StreamUtil::ReadBoolean(stream)) {
        const Text className = StreamUtil::ReadString(stream);
        const int id = StreamUtil::ReadInt(stream);
        if (const Ref<ScriptData> own = FindOwn(className, id, StreamUtil::ReadString(stream)))
            script.script_ = own;
    }
    if (StreamUtil::ReadBoolean(stream)) {
        script.args_ = FormulaArgs::Classes().Create(StreamUtil::ReadString(stream));
        script.args_->Deserialize(stream);
    }
    if (StreamUtil::ReadBoolean(stream)) script.argi_ = StreamUtil::ReadArray<int>(stream);
    script.line_ = StreamUtil::ReadInt(stream);
    script.wait_ = StreamUtil::ReadInt(stream);
    // The version is tested first, so that no flag is read from version 0, which has none.
    if (stream.Version() < kVersion || !StreamUtil::ReadBoolean(stream)) return;
    script.afterScript_ = Make<DelayScript>();
    Read(*script.afterScript_, stream, depth + 1);
}

}  // namespace

void DelayScript::Serialize(OutputStream& stream) const {
    StreamUtil::WriteVersion(stream, kVersion);
    script_->Serialize(stream);
    const BaseData* owner = script_->BelongData;
    StreamUtil::WriteBoolean(stream, owner);
    if (owner) {
        StreamUtil::WriteString(stream, owner->Class().name);
        StreamUtil::WriteInt(stream, owner->id_);
        StreamUtil::WriteString(stream, script_->BelongField);
    }
    StreamUtil::WriteBoolean(stream, bool(args_));
    if (args_) {
        StreamUtil::WriteString(stream, args_->ClassName());
        args_->Serialize(stream);
    }
    StreamUtil::WriteBoolean(stream, !argi_.empty());
    if (!argi_.empty()) StreamUtil::WriteArray(stream, argi_);
    StreamUtil::WriteInt(stream, line_);
    StreamUtil::WriteInt(stream, wait_);
    StreamUtil::WriteBoolean(stream, bool(afterScript_));
    // Written whole, with its own version, which Read expects at every depth.
    if (afterScript_) afterScript_->Serialize(stream);
}

void DelayScript::Deserialize(InputStream& stream) {
    Read(*this, stream, 0);
}

}  // namespace tarvex::framework
