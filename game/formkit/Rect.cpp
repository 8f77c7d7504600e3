/*
 * Stores positions and rectangles as bare integers without a tag or length.
 */
#include "game/formkit/Rect.h"

#include "base/io/StreamUtil.h"
#include "game/formkit/SaveOrLoad.h"

namespace MyFormEditor {

void Pos::SaveOrLoad(Stream stream) {
    MyFormEditor::SaveOrLoad::Set(stream, x, y);
}

void Rect::Serialize(port::OutputStream& stream) const {
    for (const int field : {x, y, width, height})
        tarvex::StreamUtil::WriteInt(stream, field);
}

// Relies on the field order that Serialize writes; change both together.
void Rect::Deserialize(port::InputStream& stream) {
    SaveOrLoad::Set(stream, x, y, width, height);
}

}  // namespace MyFormEditor
