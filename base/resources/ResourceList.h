#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "base/resources/Image.h"

#include <array>
#include <optional>
#include <vector>

/// The list files of a resource package: one entry a line, `[index TAB] file [, option …]`.
namespace tarvex::ResourceList {

enum Type { RES_IMAGE, RES_SEB, RES_SOUND, RES_FIGURE, RES_ACT_TABLE, RES_TEXTURE, RES_GROUP };
inline constexpr int kTypes = 7;
inline constexpr std::array<std::u16string_view, kTypes> LIST_FILE{
    u"img.inf", u"seb.inf", u"snd.inf", u"fig.inf", u"act.inf", u"tex.inf", u"grp.inf"};

inline constexpr int kMaxIndex = 65535;

/// The lines of a list file, trimmed. The end of the last line begins another, empty one.
std::vector<Text> Read(ByteView file);

struct Entry {
    std::optional<int> index;
    Text text;
};
/// Throws FormatException for an index that is no number, ArgumentOutOfRangeException for one above
/// kMaxIndex.
Entry ParseLine(const Text& line);

/// The index of each entry: its own, else the smallest free one.
std::vector<int> AssignIndexes(const std::vector<Entry>& entries);

/// A language pack's list holds only what it replaces: adds the lines of the own list with other indexes.
void AddMissing(std::vector<Text>& list, const std::vector<Text>& own);

/// The file lies in another archive: it begins with "../".
bool IsExternal(const Text& entry);
/// Without the folder of another archive.
Text GetFileName(const Text& entry);

struct ImageOptions {
    Text file;
    Text paletteFile;  // ".pal"
    Image::Format format = Image::Format::Default;
    Image::Filter filter = Image::Filter::Default;
    bool bin = false;  // keep the encoded file
    bool res = false;  // read the packaged file when the image is used
    int renderQueue = 0;
    int atlasId = -1;
    int standardWidth = 0, standardHeight = 0;
    bool hasUnknown = false;
};
/// `english`: the sizes meant for English count.
ImageOptions ParseImage(const Text& entry, bool english);

struct SebOptions {
    Text file;
    bool reverseU = false, reverseV = false;
    int cacheSize = 0;
};
SebOptions ParseSeb(const Text& entry);

}  // namespace tarvex::ResourceList
