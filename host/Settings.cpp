/*
 * Keeps small typed values in a map in memory and mirrors them in a text file. Open replaces the
 * map with what the file holds, so it has to come before the first change. Getters look only at
 * the map, and setters and deletions note whether anything really changed. Save writes the whole
 * map anew, but only after a change. The map and its flag have no lock, so calls must stay on one
 * thread.
 */
#include "host/Settings.h"

#include "host/Files.h"
#include "host/Log.h"

#include <charconv>
#include <map>
#include <variant>

// The file has one value a line, its kind first: "int volume=127". Keys and texts are escaped. The last line
// shows that the file is whole.

namespace host::settings {
namespace {

using Value = std::variant<std::int32_t, float, std::string>;

// The transparent comparison lets a string_view be looked up without building a string.
std::map<std::string, Value, std::less<>> values;
bool isChanged = false;

// In the order of the alternatives in Value: Format picks the word by the variant's index, and
// ParseValue goes by the same positions.
constexpr std::string_view kKinds[] = {"int", "float", "text"};
constexpr std::string_view kEnd = "end";

std::string FileName() {
    return files::DataFolder() + "/settings.txt";
}

// A line break would end the line and an equals sign would end the key, so neither may appear as
// it is: "a=b" becomes "a\eb". Blanks can stay, because the first one in a line follows the kind.
void AppendEscaped(std::string& out, std::string_view text) {
    for (const char c : text) {
        if (c == '\n')
            out += "\\n";
        else if (c == '=')
            out += "\\e";
        else if (c == '\\')
            out += "\\\\";
        else
            out += c;
    }
}

std::optional<std::string> Unescape(std::string_view text) {
    std::string out;
    for (std::size_t i = 0; i < text.size(); i++) {
        if (text[i] != '\\') {
            out += text[i];
            continue;
        }
        // A backslash at the very end has nothing to escape, so the text is damaged.
        if (++i == text.size()) return std::nullopt;
        switch (text[i]) {
            case 'n':
                out += '\n';
                break;
            case 'e':
                out += '=';
                break;
            case '\\':
                out += '\\';
                break;
            default:
                return std::nullopt;
        }
    }
    return out;
}

template <class Number>
std::optional<Value> ParseNumber(std::string_view text) {
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The number has to take up the whole text: "12x", an empty text and a value out of range are
    // refused.
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

std::optional<Value> ParseValue(std::string_view kind, std::string_view text) {
    if (kind == kKinds[0]) return ParseNumber<std::int32_t>(text);
    if (kind == kKinds[1]) return ParseNumber<float>(text);
    if (kind == kKinds[2]) return Unescape(text);
    return std::nullopt;
}

// False when any line can't be understood or the end is missing.
bool Parse(std::string_view file) {
    while (!file.empty()) {
        const std::size_t lineEnd = file.find('\n');
        // Each line ends with a line break, the last one included; a line without it was cut off.
        if (lineEnd == std::string_view::npos) return false;
        const std::string_view line = file.substr(0, lineEnd);
        file.remove_prefix(lineEnd + 1);
        if (line == kEnd) return file.empty();

        // In "int volume=127" the blank is at 3 and the equals sign at 10, which gives the kind
        // "int", the key "volume" and the text "127".
        const std::size_t blank = line.find(' '), equals = line.find('=');
        if (blank == std::string_view::npos || equals == std::string_view::npos || equals < blank)
            return false;
        const std::optional<std::string> key = Unescape(line.substr(blank + 1, equals - blank - 1));
        const std::optional<Value> value = ParseValue(line.substr(0, blank), line.substr(equals + 1));
        if (!key || !value) return false;
        values[*key] = *value;
    }
    return false;
}

// Where a damaged file goes: never over an earlier one.
std::string NameForDamaged() {
    for (int number = 1;; number++) {
        std::string name = FileName() + ".damaged" + std::to_string(number);
        if (!files::IsFile(name)) return name;
    }
}

std::string Format() {
    std::string out;
    for (const auto& [key, value] : values) {
        out += kKinds[value.index()];
        out += ' ';
        AppendEscaped(out, key);
        out += '=';
        if (const auto* text = std::get_if<std::string>(&value)) {
            AppendEscaped(out, *text);
        } else {
            char digits[64];
            const auto write = [&](auto number) {
                // Without a precision, std::to_chars writes the shortest digits that
                // std::from_chars reads back as the same float, whatever the locale.
                return std::to_chars(digits, std::end(digits), number).ptr;
            };
            const char* end =
                value.index() == 0 ? write(std::get<std::int32_t>(value)) : write(std::get<float>(value));
            out.append(digits, static_cast<std::size_t>(end - digits));
        }
        out += '\n';
    }
    out += kEnd;
    out += '\n';
    return out;
}

template <class T>
const T* Find(std::string_view key) {
    const auto found = values.find(key);
    return found == values.end() ? nullptr : std::get_if<T>(&found->second);
}

void Set(std::string_view key, Value value) {
    const auto found = values.find(key);
    if (found == values.end())
        values.emplace(key, std::move(value));
    else if (found->second != value)
        found->second = std::move(value);
    else
        return;
    isChanged = true;
}

}  // namespace

void Open() {
    values.clear();
    isChanged = false;
    const auto file = files::Read(FileName());
    if (!file || Parse({reinterpret_cast<const char*>(file->data()), file->size()})) return;
    // Drops what Parse took in before it met the damage.
    values.clear();
    const std::string kept = NameForDamaged();
    files::Rename(FileName(), kept);
    log::Line("The settings are damaged and were set to their defaults; the old file is now " + kept);
}

std::int32_t GetInt(std::string_view key, std::int32_t fallback) {
    const auto* value = Find<std::int32_t>(key);
    return value ? *value : fallback;
}

float GetFloat(std::string_view key, float fallback) {
    const auto* value = Find<float>(key);
    return value ? *value : fallback;
}

std::string GetText(std::string_view key, std::string_view fallback) {
    const auto* value = Find<std::string>(key);
    return value ? *value : std::string(fallback);
}

std::optional<std::string> FindText(std::string_view key) {
    const auto* value = Find<std::string>(key);
    return value ? std::optional(*value) : std::nullopt;
}

void SetInt(std::string_view key, std::int32_t value) {
    Set(key, value);
}
void SetFloat(std::string_view key, float value) {
    Set(key, value);
}
void SetText(std::string_view key, std::string_view value) {
    Set(key, std::string(value));
}

// True for a value of any kind, so GetInt may still give its fallback for a key that exists.
bool HasKey(std::string_view key) {
    return values.contains(key);
}

void DeleteKey(std::string_view key) {
    const auto found = values.find(key);
    if (found == values.end()) return;
    values.erase(found);
    isChanged = true;
}

void DeleteAll() {
    // An earlier change that isn't saved yet must still count, even when the map is already empty.
    isChanged = isChanged || !values.empty();
    values.clear();
}

void Save() {
    if (!isChanged) return;
    files::Write(FileName(), Format());
    // Cleared only after writing: should Write throw, the change stays noted for the next Save.
    isChanged = false;
}

}  // namespace host::settings
