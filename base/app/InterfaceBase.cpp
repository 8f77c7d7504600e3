/*
 * Fills registered fields from a text resource and then passes them to their setters. OnCreate
 * loads the text, ReadSettings converts each line through the matching field's read function, and
 * InitField calls the push functions, one group at creation and the other at the start. Reading
 * comes first because a setter gets whatever its field holds at that moment; a field without a
 * line keeps the value it had.
 */
#include "base/app/InterfaceBase.h"

#include "base/port/Log.h"
#include "base/port/strings/JNumber.h"
#include "host/Assets.h"

#include <algorithm>
#include <utility>

namespace tarvex {
namespace {

/// The number after "name:" in a text such as "x:1.0, y:2.0, width:3.0, height:4.0".
float Component(const Text& value, std::u16string_view name, int& from) {
    // The search begins at `from`, which then moves to the comma after the number, so names must
    // be asked for in the order of the text. In "x:1.0, y:2.0", x yields "1.0" and leaves `from`
    // at 5, where the search for y starts.
    int start = value.IndexOf(name, from);
    start = start < 0 ? -1 : value.IndexOf(u':', start + static_cast<int>(name.size()));
    if (start < 0) throw port::FormatException(value);
    int end = value.IndexOf(u',', start);
    if (end < 0) end = value.Length();
    from = end;
    Text number = value.Substring(start + 1, end).Trim();
    if (number.EndsWith(u")")) number = number.Substring(0, number.Length() - 1);
    return port::Parse<float>(number);
}

}  // namespace

std::vector<InterfaceBase*>& InterfaceBase::GetAll() {
    static std::vector<InterfaceBase*> all;
    return all;
}

void InterfaceBase::OnCreate() {
    if (std::exchange(initialized_, true)) return;
    if (const auto settings = host::assets::Load(Concat(u"SerializedObjects/", className_).ToUtf8()))
        ReadSettings(Text::FromUtf8({reinterpret_cast<const char*>(settings->data()), settings->size()}));
    // Runs without a resource too, so the setters still receive the values that the fields already
    // hold.
    Init();
}

void InterfaceBase::ReadSettings(const Text& lines) {
    for (const Text& line : lines.Split(u"\n")) {
        if (line.Trim().IsEmpty()) continue;
        // Caught per line: a bad one is logged and the lines after it are still read.
        try {
            // The first "=" divides the line, so a value may contain more of them: "a = b=c" gives
            // the field a the text "b=c".
            const int equals = line.IndexOf(u'=');
            if (equals < 0) throw port::FormatException(u"no \"=\"");
            const Text name = line.Substring(0, equals).Trim();
            const auto field = std::ranges::find(fields_, name, &Field::name);
            if (field == fields_.end()) throw port::ArgumentException(u"no such field");
            field->read(line.Substring(equals + 1).Trim());
        } catch (const std::exception& e) {
            Log::Info(Concat(className_, u": ", line), e);
        }
    }
}

void InterfaceBase::InitField(bool onCreate) {
    for (const Field& field : fields_) {
        if (field.onCreate == onCreate) field.push();
    }
}

void InterfaceBase::Parse(const Text& value, int& field) {
    field = port::Parse<std::int32_t>(value);
}

void InterfaceBase::Parse(const Text& value, std::int64_t& field) {
    field = port::Parse<std::int64_t>(value);
}

void InterfaceBase::Parse(const Text& value, float& field) {
    field = port::Parse<float>(value);
}

void InterfaceBase::Parse(const Text& value, double& field) {
    field = port::Parse<double>(value);
}

void InterfaceBase::Parse(const Text& value, bool& field) {
    const Text word = value.ToLower();
    if (word != u"true" && word != u"false") throw port::FormatException(value);
    field = word == u"true";
}

void InterfaceBase::Parse(const Text& value, Text& field) {
    field = value;
}

void InterfaceBase::Parse(const Text& value, RectF& field) {
    int from = 0;
    // Declarators are evaluated from left to right, which Component needs because each call moves
    // `from`. The field is assigned after all four have parsed, so a bad number leaves it
    // unchanged.
    const float x = Component(value, u"x", from), y = Component(value, u"y", from);
    const float width = Component(value, u"width", from), height = Component(value, u"height", from);
    field = {x, y, width, height};
}

void InterfaceBase::Parse(const Text& value, ColorF& field) {
    field = Color(port::Parse<std::int32_t>(value));
}

}  // namespace tarvex
