/*
 * Keeps named counts in several lists under one lock, until they are sent as text or written to a
 * stream. Send takes counts off only after its callback has returned, and only by the amounts it
 * passed on, so a failed send loses nothing and additions made meanwhile wait for the next one.
 */
#include "online/hub/AccessCounters.h"

#include "base/io/StreamUtil.h"
#include "base/port/strings/StringUtil.h"

#include <algorithm>
#include <span>

namespace tarvex {
namespace {

constexpr std::size_t kMostCounters = 127;  // their number is a signed byte

}  // namespace

void AccessCounters::Clear() {
    const std::lock_guard lock(lock_);
    counters_ = {};
}

void AccessCounters::Add(List list, const Text& name, std::int64_t up) {
    const std::lock_guard lock(lock_);
    std::vector<AccessCount>& counters = counters_[list];
    auto counter = std::ranges::find(counters, name, &AccessCount::name_);
    // An insertion may move the elements, so the iterator it returns replaces the old one.
    if (counter == counters.end()) counter = counters.insert(counter, {name});
    counter->value_ += up;
}

bool AccessCounters::Send(List list, const std::function<void(const Text& values)>& send) {
    std::unique_lock lock(lock_);
    // A copy, so that the callback runs without the lock and Add doesn't have to wait for it.
    const std::vector<AccessCount> sent = counters_[list];
    lock.unlock();
    if (sent.empty()) return false;
    std::vector<Text> values;
    // A negative value brings its own sign: "jump+3,fall-2".
    for (const AccessCount& counter : sent)
        values.push_back(Concat(counter.name_, counter.value_ >= 0 ? u"+" : u"", counter.value_));
    send(StringUtil::Join(u",", values));

    lock.lock();
    std::vector<AccessCount>& counters = counters_[list];
    for (const AccessCount& done : sent) {
        // Looked up again, as the list may have changed. With 5 sent and 2 added meanwhile, 7 - 5
        // leaves 2; a counter that reaches 0 is removed, and one that Clear has taken away is
        // skipped.
        const auto counter = std::ranges::find(counters, done.name_, &AccessCount::name_);
        if (counter != counters.end() && (counter->value_ -= done.value_) == 0) counters.erase(counter);
    }
    return true;
}

void AccessCounters::Write(OutputStream& stream) const {
    const std::lock_guard lock(lock_);
    for (const std::vector<AccessCount>& counters : counters_) {
        // Counters past the first 127 aren't written but stay in memory.
        const auto kept = std::span(counters).first(std::min(counters.size(), kMostCounters));
        StreamUtil::WriteByte(stream, static_cast<int>(kept.size()));
        for (const AccessCount& counter : kept) {
            StreamUtil::WriteString(stream, counter.name_);
            StreamUtil::WriteLong(stream, counter.value_);
        }
    }
}

void AccessCounters::Read(InputStream& stream) {
    const std::lock_guard lock(lock_);
    for (std::vector<AccessCount>& counters : counters_) {
        counters.clear();
        // Braces evaluate from left to right, so the name is read before the value, as Write put
        // them. A number of 0 or less reads no counters.
        for (int left = StreamUtil::ReadByte(stream); left > 0; left--)
            counters.push_back({StreamUtil::ReadString(stream), StreamUtil::ReadLong(stream)});
    }
}

}  // namespace tarvex
