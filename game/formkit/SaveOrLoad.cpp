/*
 * Passes a list's length through the stream and, when reading, rejects an impossible one before
 * the caller allocates.
 */
#include "game/formkit/SaveOrLoad.h"

#include "base/io/Sealed.h"

namespace MyFormEditor {

std::size_t SaveOrLoad::Count(Stream stream, std::size_t size, bool elementsFollow) {
    constexpr int kMostObjects = 1 << 16;  // they may take no bytes at all
    const int count = Pass(stream, static_cast<int>(size));
    if (stream.in) {
        if (count < 0) throw tarvex::IllegalFileException(Concat(u"a list of ", count));
        // Counts at least one byte per element: 10 bytes left can't hold 11.
        if (count > (elementsFollow ? stream.in->Available() : kMostObjects)) throw port::EOFException();
    }
    return static_cast<std::size_t>(count);
}

}  // namespace MyFormEditor
