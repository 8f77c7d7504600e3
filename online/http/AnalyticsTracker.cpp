/*
 * Turns page views into finished request addresses, keeps them in one locked queue, and sends them
 * oldest first from a background thread. Setup fills the queue from the settings, or notes an
 * installation when nothing is stored, and then starts the worker. The worker takes a hit off the
 * queue once it is sent and stops at the first failure, which leaves the rest for a later
 * dispatch. Tracking only queues and saves, so a DispatchPageView must follow before a new hit
 * goes out, unless a worker is already running.
 */
#include "online/http/AnalyticsTracker.h"

#include "base/app/LaunchFacts.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/io/SettingsStore.h"
#include "base/port/Config.h"
#include "base/port/JRandom.h"
#include "base/port/JThread.h"
#include "base/port/UiThread.h"
#include "base/port/strings/JLocale.h"
#include "base/port/strings/JNumber.h"
#include "base/port/strings/StringUtil.h"
#include "base/port/time/ClockTime.h"
#include "online/http/HttpObject.h"
#include "online/http/Servers.h"

#include <deque>
#include <mutex>

namespace tarvex::AnalyticsTracker {
namespace {

constexpr Text kInstallProperty = u"install";

struct AnalyticsData {
    Text Url;
    int Retry = 0;
    std::int64_t Date = 0;
};

struct Hits {
    // Guards queue and sending. isSetup is atomic because it is also read without the lock.
    std::mutex lock;
    std::deque<AnalyticsData> queue;
    bool sending = false;
    std::atomic<bool> isSetup = false;
};

Hits& GetHits() {
    static auto& hits = *new Hits;  // the worker may outlive the statics
    return hits;
}

void Queue(AnalyticsData hit) {
    const std::lock_guard lock(GetHits().lock);
    GetHits().queue.push_back(std::move(hit));
}

// Reverses Save: drops the leading "1", then reads a line such as "u\t2\t500" as Url u, Retry 2
// and Date 500.
void Reload(const Text& stored) {
    for (const Text& line : StringUtil::Split(stored.Substring(1), u"\n")) {
        const std::vector<Text> cells = line.Split(u"\t");
        Queue({cells[0], Parse<int>(port::At(cells, 1)), Parse<std::int64_t>(port::At(cells, 2))});
    }
}

void TrackInstallation() {
    const Text referrer = TarvexPlugin::GetInstallReferrer(nullptr);
    if (!referrer.IsEmpty())
        TrackPageView(true, kInstallProperty, {u"referrer", referrer});
    else if (!Config::ENGINE_EDITOR && !Config::DEBUG && Config::APPLI_TYPE == Config::APPLITYPE_ANDROID)
        TrackPageView(true, kInstallProperty, {u"noreferrer", JLocale::GetDefault().ToString()});
    // Saves even if neither branch queued a hit: the stored text is then "1", not empty, so the
    // next run reloads instead of noting the installation again.
    Save();
}

/// The first hit; false when there is none, or when it has to wait for the next time.
bool SendNext() {
    Hits& hits = GetHits();
    std::unique_lock lock(hits.lock);
    if (hits.queue.empty()) return false;
    const Text url = hits.queue.front().Url;
    // The request blocks, so the lock is released to let other threads queue hits meanwhile.
    lock.unlock();
    // No retry dialog, a GET, and no look at what the reply says: a transfer without an exception
    // counts as sent.
    const bool sent = Wire::Try(u"analytics", [&] { HttpObject(false).Connect(url, std::nullopt, false); });
    lock.lock();
    // Finish may have emptied the queue during the request, and then there is no front to remove.
    if (hits.queue.empty()) return false;
    if (sent)
        hits.queue.pop_front();
    else
        hits.queue.front().Retry++;
    // Save locks the same mutex while it copies the queue, and a std::mutex can't be locked twice
    // by one thread.
    lock.unlock();
    Save();
    return sent;
}

void Run() {
    // Runs however the loop ends, since a sending left true would keep DispatchPageView from
    // starting another worker.
    const Finally end([] {
        const std::lock_guard lock(GetHits().lock);
        GetHits().sending = false;
    });
    while (SendNext()) {
    }
}

}  // namespace

void Setup() {
    // The exchange lets only the first caller through until Finish resets the flag. Without an
    // analytics address the flag stays false, and so TrackPageView drops its hits.
    if (Servers::Analytics.IsEmpty() || GetHits().isSetup.exchange(true)) return;
    Wire::Try(u"analytics", [] {
        const Text stored = SettingsStore::GetString(ANALYTICS_KEY);
        if (stored.IsEmpty())
            TrackInstallation();
        else
            Reload(stored);
        DispatchPageView();
    });
}

void Finish() {
    const std::lock_guard lock(GetHits().lock);
    // A Save that comes later returns at its check of this flag, so the emptied queue doesn't
    // replace the stored one.
    GetHits().isSetup = false;
    GetHits().queue.clear();
}

void TrackPageView(bool packageName, const Text& id, const std::vector<Text>& parts) {
    if (!GetHits().isSetup) return;
    Text path = StringUtil::Join(u"/", parts);
    // Parts "menu" and "top" give "/menu/top", and with the package "com.example.game" in front
    // "/com.example.game/menu/top".
    if (!path.StartsWith(u"/")) path = u"/" + path;
    if (packageName) path = Concat(u"/", LaunchFacts::GetPackageName(), path);
    // The address is completed here, with a new random cid for each hit, so a repeated attempt
    // sends the same values.
    Queue(
        {Concat(Servers::Analytics, u"/collect?&v=1&tid=", Wire::Escape(id), u"&cid=", Wire::MakeGuid(),
                u"&t=", HIT_TYPES[static_cast<int>(HitType::PageView)], u"&dl=", Wire::Escape(Config::SERVER),
                u"&an=", Wire::ShortPackageName(), u"&dp=", Wire::Escape(path), u"&z=", JRandom().NextInt()),
         0, ClockTime::GetTime()});
    Save();
}

void DispatchPageView() {
    Hits& hits = GetHits();
    const std::lock_guard lock(hits.lock);
    // Tested and set under one lock, so two callers can't both start a worker.
    if (!hits.isSetup || hits.queue.empty() || hits.sending || Config::ENGINE_EDITOR) return;
    hits.sending = true;
    JThread(Run).Start();
}

void Save() {
    const auto store = [] {
        if (!GetHits().isSetup) return;
        std::vector<Text> lines;
        {
            // Held only while the lines are built, not while the settings are written.
            const std::lock_guard lock(GetHits().lock);
            for (const AnalyticsData& hit : GetHits().queue)
                lines.push_back(Concat(hit.Url, u"\t", hit.Retry, u"\t", hit.Date));
        }
        SettingsStore::SetString(ANALYTICS_KEY, u"1" + StringUtil::Join(u"\n", lines));
        SettingsStore::Save();
    };
    Wire::Try(u"analytics", [&] { RunOnUiThread(store); });
}

}  // namespace tarvex::AnalyticsTracker
