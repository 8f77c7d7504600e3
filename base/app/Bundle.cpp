#include "base/app/Bundle.h"

#include "base/port/strings/JNumber.h"

#include <utility>

namespace tarvex {
namespace {

constexpr bool IsSeparator(char16_t c) {
    return c == u' ' || c == u',' || c == u'=' || c == u'\u3000';
}

template <class T>
T ParseOr(const std::map<Text, Text>& data, const Text& key, T defaultValue) {
    const auto found = data.find(key);
    if (found == data.end()) return defaultValue;
    try {
        return Parse<T>(found->second);
    } catch (const port::Exception&) {
        return defaultValue;
    }
}

}  // namespace

Bundle::Bundle(const Text& data) {
    for (int index = 0; index >= 0;) {
        Text key, value = u"";
        index = GetBundleString(data, index, key);
        if (index < 0 && key.IsEmpty()) break;  // only separators were left
        if (index >= 0) index = GetBundleString(data, index, value);
        data_.insert_or_assign(key, value);
    }
}

int Bundle::GetBundleString(const Text& src, int index, Text& result) {
    std::u16string token;
    bool quoted = false, escaped = false;
    for (; index < src.Length(); ++index) {
        const char16_t c = src[index];
        const bool plain = !std::exchange(escaped, c == u'\\' && !escaped);
        if (quoted && c == u'"' && plain) {
            ++index;
            break;
        }
        if (token.empty() && IsSeparator(c)) continue;
        if (token.empty() && !quoted && c == u'"') {
            quoted = true;
            continue;
        }
        if (!quoted && IsSeparator(c)) {
            ++index;
            break;
        }
        token += c;
    }
    result = Text(token).Replace(u"\\\"", u"\"").Replace(u"\\\\", u"\\");
    return index < src.Length() ? index : -1;
}

std::vector<Text> Bundle::Keys() const {
    std::vector<Text> keys;
    for (const auto& [key, value] : data_) {
        keys.push_back(key);
    }
    return keys;
}

Text Bundle::GetString(const Text& key) const {
    const auto found = data_.find(key);
    if (found == data_.end()) throw port::ArgumentException(key);
    return found->second;
}

Text Bundle::GetString(const Text& key, const Text& defaultValue) const {
    const auto found = data_.find(key);
    return found == data_.end() ? defaultValue : found->second;
}

int Bundle::GetInt(const Text& key) const {
    return Parse<std::int32_t>(GetString(key));
}

int Bundle::GetInt(const Text& key, int defaultValue) const {
    return ParseOr<std::int32_t>(data_, key, defaultValue);
}

std::int64_t Bundle::GetLong(const Text& key) const {
    return Parse<std::int64_t>(GetString(key));
}

std::int64_t Bundle::GetLong(const Text& key, std::int64_t defaultValue) const {
    return ParseOr<std::int64_t>(data_, key, defaultValue);
}

float Bundle::GetFloat(const Text& key) const {
    return Parse<float>(GetString(key));
}

float Bundle::GetFloat(const Text& key, float defaultValue) const {
    return ParseOr<float>(data_, key, defaultValue);
}

}  // namespace tarvex
