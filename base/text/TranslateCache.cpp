/*
 * Keeps finished translations for the published language state and drops those not asked for
 * lately. Get and Set may run on several threads, so one lock guards the entries together with the
 * state they belong to. StartOver replaces both at once, and NextFrame sets the frame number by
 * which entries age.
 */
#include "base/text/TranslateCache.h"

#include <atomic>
#include <mutex>

namespace tarvex::Language::TranslateCache {
namespace {

constexpr int kFramesToKeep = 19;

struct StoredKey {
    Text source, arguments;
    bool tabCheck;

    // Lets Hash and Equal treat stored keys and lookup keys alike, so both hash the same and Get
    // needs no StoredKey to search.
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
    StateRef state;  // that the entries were made with
    std::unordered_map<StoredKey, Entry, Hash, Equal> entries;
};

Shared& GetShared() {
    static Shared& shared = *new Shared;  // outlives the workers that translate
    return shared;
}

std::atomic<int> frame = 0, made = 0;

}  // namespace

void StartOver(const StateRef& state) {
    Shared& shared = GetShared();
    const std::lock_guard guard(shared.lock);
    shared.state = state;
    shared.entries.clear();
}

Text Get(const Key& key) {
    Shared& shared = GetShared();
    const std::lock_guard guard(shared.lock);
    const auto found = shared.entries.find(key);
    // A null text means not cached. A hit renews the entry's frame and so its time to live.
    if (found == shared.entries.end()) return nullptr;
    found->second.frame = GetTotalFrames();
    return found->second.result;
}

void Set(const Text& source, const Key& key, const Text& result, const StateRef& state) {
    Shared& shared = GetShared();
    const std::lock_guard guard(shared.lock);
    ++made;
    // A translation begun before a language change, or made with a draft, carries another state
    // object and is not stored, though it still counts as made. If two threads bring the same key,
    // the first result stays.
    if (shared.state == state)
        shared.entries.try_emplace({source, Text(key.arguments), key.tabCheck},
                                   Entry{result, GetTotalFrames()});
}

int GetMadeCount() {
    return made;
}

int GetTotalFrames() {
    return frame.load(std::memory_order_relaxed);
}

void NextFrame(int totalFrames) {
    frame.store(totalFrames, std::memory_order_relaxed);
    Shared& shared = GetShared();
    const std::lock_guard guard(shared.lock);
    // An entry last used in frame 100 survives frame 119 and goes in frame 120.
    std::erase_if(shared.entries,
                  [&](const auto& entry) { return totalFrames - entry.second.frame > kFramesToKeep; });
}

}  // namespace tarvex::Language::TranslateCache
