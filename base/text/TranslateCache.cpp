#include "base/text/TranslateCache.h"

#include <atomic>
#include <mutex>

namespace tarvex::Language::TranslateCache {
namespace {

constexpr int kFramesToKeep = 19;

struct StoredKey {
    Text source, arguments;
    bool tabCheck;

    operator Key() const { return {source, arguments, tabCheck}; }
};

struct Hash {
    using is_transparent = void;
    std::size_t operator()(const Key& key) const noexcept {
        const std::hash<std::u16string_view> hash;
        const std::size_t source = hash(key.source) + key.tabCheck;
        return key.arguments.empty() ? source : source * 31 + hash(key.arguments);
    }
};
struct Equal {
    using is_transparent = void;
    bool operator()(const Key& a, const Key& b) const noexcept { return a == b; }
};

struct Entry {
    Text result;
    int frame;
};

struct Shared {
    std::mutex lock;
    StateRef state;
    std::unordered_map<StoredKey, Entry, Hash, Equal> entries;
};

Shared& GetShared() {
    static Shared& shared = *new Shared;  // outlives the workers that translate
    return shared;
}

std::atomic<int> frame = 0, made = 0;
std::atomic<bool> hindi = false;

}  // namespace

StateRef GetState() {
    Shared& shared = GetShared();
    const std::lock_guard guard(shared.lock);
    return shared.state;
}

StateRef StartWith(const StateRef& state) {
    Shared& shared = GetShared();
    const std::lock_guard guard(shared.lock);
    if (!shared.state) shared.state = state;
    return shared.state;
}

void SetState(const StateRef& state) {
    Shared& shared = GetShared();
    const std::lock_guard guard(shared.lock);
    shared.state = state;
    shared.entries.clear();
    hindi = state && state->Code() == u"hi";
}

Found Get(const Key& key) {
    Shared& shared = GetShared();
    const std::lock_guard guard(shared.lock);
    const auto found = shared.entries.find(key);
    if (found == shared.entries.end()) return {nullptr, shared.state};
    found->second.frame = GetTotalFrames();
    return {found->second.result, nullptr};
}

void Set(const Text& source, const Key& key, const Text& result, const StateRef& state) {
    Shared& shared = GetShared();
    const std::lock_guard guard(shared.lock);
    ++made;
    if (shared.state == state)
        shared.entries.try_emplace({source, Text(key.arguments), key.tabCheck},
                                   Entry{result, GetTotalFrames()});
}

int GetMadeCount() {
    return made;
}

bool IsHindi() {
    return hindi.load(std::memory_order_relaxed);
}

int GetTotalFrames() {
    return frame.load(std::memory_order_relaxed);
}

void NextFrame(int totalFrames) {
    frame.store(totalFrames, std::memory_order_relaxed);
    Shared& shared = GetShared();
    const std::lock_guard guard(shared.lock);
    std::erase_if(shared.entries,
                  [&](const auto& entry) { return totalFrames - entry.second.frame > kFramesToKeep; });
}

}  // namespace tarvex::Language::TranslateCache
