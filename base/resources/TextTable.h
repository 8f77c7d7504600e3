#pragma once

#include "base/port/Core.h"
#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"

#include <map>

namespace tarvex {

class JarInflater;

/// Texts by numbers that records and scripts store instead. System texts come from a file; user texts are
/// registered while a game runs, each under a tag, and saved with it.
class TextTable {
  public:
    /// The number of the first user text.
    static constexpr int USERHEAD = 1000000;

    /// The tag of what is registered and cleared from now on.
    static void SetTag(Text tag) { tag_ = std::move(tag); }
    /// The same text under the same tag has one number.
    static int Regist(const Text& text);
    /// Null for a number without a text.
    static Text Get(int id);
    /// Forgets the user texts under the tag. The others keep their numbers.
    static void Clear();

    /// Reads the system texts. Lines that aren't "number TAB tag TAB text" are left out.
    static void Load(const JarInflater& jar);

    static void Serialize(OutputStream& stream);
    /// In place of the present user texts. Throws EOFException or IllegalFileException for damaged data.
    static void Deserialize(InputStream& stream);

  private:
    struct TextData {
        Text tag, text;
    };
    using Table = std::map<int, TextData>;

    static inline Table systemTable_, userTable_;
    static inline Text tag_ = u"";
};

}  // namespace tarvex
