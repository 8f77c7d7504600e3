#include "online/hub/LineupManager.h"

#include "base/io/Compressor.h"
#include "base/io/JarInflater.h"
#include "base/io/Storage.h"
#include "base/io/StreamUtil.h"
#include "base/port/Config.h"
#include "base/port/JRandom.h"
#include "base/port/UiThread.h"
#include "base/port/strings/JNumber.h"
#include "base/port/strings/JString.h"
#include "base/port/strings/StringUtil.h"
#include "base/resources/Image.h"
#include "base/text/Language.h"
#include "online/hub/TarvexBase.h"

#include <numeric>

namespace tarvex {
namespace {

constexpr Text kLineupList = u"list.bin", kLineupTime = u"update.txt";

std::optional<JarInflater> OpenLineupArchive() {
    std::optional<Bytes> file = Storage::Read(Storage::MEDIA_RESOURCE, u"lineup.dat");
    if (!file) return std::nullopt;
    return JarInflater(std::move(file));
}

/// Keys are made of what the server sends, and must not lead out of the folder.
Text StoredLineupFile(const Text& key) {
    const bool isPlain = std::ranges::all_of(key, [](char16_t unit) {
        return unit < 128 && (std::isalnum(unit) || unit == u'_' || unit == u'-' || unit == u'.');
    });
    if (key.IsEmpty() || !isPlain || key.Contains(u"..")) throw port::ArgumentException(u"no file name");
    return u"lineup/" + key;
}

Text StoreLink(const Text& package) {
    return Concat(u"market://details?id=", Wire::Escape(package),
                  u"&referrer=utm_source%3Dappli%26utm_medium%3Dhouse_ad%26utm_content%3D",
                  Wire::ShortPackageName(), u"_title%26utm_campaign%3Dbanner");
}

}  // namespace

void LineupData::Load(int gameId, const Text& text) {
    const std::vector<Text> fields = StringUtil::Split(text, u"@");
    if (gameId < 0 || gameId >= INT16_MAX) throw port::FormatException(u"no product number");
    gameId_ = gameId;
    explain_ = port::At(fields, 0);
    url_ = port::At(fields, 1);
    file_ = port::At(fields, 2);
    priority_ = Parse<int>(port::At(fields, 3));
    ratio_.clear();
    for (const Text& pair : StringUtil::Split(port::At(fields, 4), u"&")) {
        const std::vector<int> numbers = StringUtil::SplitIntegers(pair, u",");
        ratio_.push_back({port::At(numbers, 0), port::At(numbers, 1)});
    }
}

int LineupData::GetRatio() const {
    if (explain_.IsEmpty() || url_.IsEmpty() || ratio_.empty() || gameId_ == Config::PID) return 0;
    const std::vector<GameAppli> released = TarvexBase::GetInstance().GetAppList(true, true);
    if (std::ranges::find(released, gameId_, &GameAppli::Pid) == released.end()) return 0;
    for (const auto& [product, weight] : std::span(ratio_).subspan(1)) {
        if (product == Config::PID && weight != -1) return weight;
    }
    return std::max(ratio_.front()[1], 0);
}

bool LineupData::LoadImage() {
    Wire::Try(u"banner", [this] {
        if (image_) return;
        if (const auto archive = OpenLineupArchive()) LoadImage(*archive, false);
    });
    return image_ != nullptr;
}

void LineupData::LoadImage(const JarInflater& archive, bool download) {
    const Text name = GetFileName();
    const bool isStored = LineupManager::ExistPreferences(name);
    std::optional<Bytes> file = archive.GetData(name);
    if (!file && isStored) file = LineupManager::GetPreferences(name);
    const bool isNew = !file && download;
    if (isNew) {
        Wire::Parts parts = TarvexBase::GetInstance().ConnectLineupImage(name);
        if (!parts.empty()) file = std::move(parts.front());
    }
    if (!file) return;
    RunOnUiThread([&] { image_ = Image::Load(*file); });
    if (isNew && image_) LineupManager::PutPreferences(name, *file);
}

void LineupData::UnloadImage() {
    RunOnUiThread([this] {
        if (const Ref<Image> image = std::exchange(image_, nullptr)) image->Dispose();
    });
}

LineupManager::~LineupManager() {
    if (instance_ == this) instance_ = nullptr;
}

void LineupManager::Load(ByteView data) {
    InputStream stream(data);
    const ByteView counts = stream.Take(StreamUtil::ReadUnsignedShort(stream));
    showCount_.assign(counts.begin(), counts.end());
}

Bytes LineupManager::Write() const {
    OutputStream stream;
    StreamUtil::WriteShort(stream, static_cast<int>(showCount_.size()));
    stream.Write(showCount_);
    return std::move(stream).ToByteArray();
}

void LineupManager::LoadLineupList(ByteView data) {
    Wire::Try(u"line-up", [&] {
        std::vector<Lineups> byLanguage(Language::Get() + 1);
        for (const Text& line : StringUtil::Split(JString::New(Compressor::Expand(data)), u"\n", true)) {
            const std::vector<Text> cells = StringUtil::Split(line, u"\t");
            for (std::size_t k = 1; k < cells.size(); k++) {
                const auto entry = Make<LineupData>();
                entry->Load(Parse<int>(cells[0]), cells[k]);
                if (k > byLanguage.size() || entry->GetRatio() <= 0) continue;
                if (!entry->url_.StartsWith(u"http://") && !entry->url_.StartsWith(u"https://"))
                    entry->url_ = StoreLink(entry->url_);
                byLanguage[k - 1].push_back(entry);
            }
        }
        while (byLanguage.size() > 1 && byLanguage.back().empty())
            byLanguage.pop_back();
        RunOnUiThread([&] { lineupList_ = byLanguage.back(); });
    });
}

bool LineupManager::LoadNewestList(const JarInflater& archive) {
    std::optional<Bytes> list = GetPreferences(kLineupList);
    if (!list) list = archive.GetData(kLineupList);
    if (list) LoadLineupList(*list);
    return list.has_value();
}

const LineupManager::Lineups& LineupManager::GetLineups() {
    Wire::Try(u"line-up", [this] {
        if (!lineupList_.empty()) return;
        if (const auto archive = OpenLineupArchive()) LoadNewestList(*archive);
    });
    return lineupList_;
}

void LineupManager::Start(int num) {
    Wire::Try(u"line-up", [&] {
        const auto archive = OpenLineupArchive();
        if (!archive) return;
        Wire::Try(u"line-up", [&] { Download(*archive); });
        if (!LoadNewestList(*archive)) return;
        Lineups picked = Pick(*archive, num);
        RunOnUiThread([&] {
            if (std::ssize(picked) < num) return UnloadImage();
            showLineups_ = std::move(picked);
            for (const Ref<LineupData>& entry : showLineups_) {
                std::uint8_t& count = port::At(showCount_, entry->gameId_);
                if (count < INT8_MAX) count++;
            }
        });
    });
}

void LineupManager::Download(const JarInflater& archive) {
    Bytes time = GetPreferences(kLineupTime).value_or(Bytes());
    if (time.empty()) time = archive.GetData(kLineupTime).value_or(Bytes());
    const Wire::Parts parts = TarvexBase::GetInstance().ConnectLineupList(JString::New(time));
    if (parts.size() < 2) return;
    PutPreferences(kLineupList, parts[0]);
    PutPreferences(kLineupTime, parts[1]);
}

std::vector<int> LineupManager::Weigh() {
    constexpr int kNeverShown = 10'000'000;
    std::vector<int> weights;
    for (const Ref<LineupData>& entry : lineupList_) {
        if (std::ssize(showCount_) <= entry->gameId_) showCount_.resize(entry->gameId_ + 1);
        const bool isUrgent = showCount_[entry->gameId_] == 0 && entry->priority_ >= 1;
        weights.push_back(std::clamp(entry->GetRatio(), 0, kNeverShown) + (isUrgent ? kNeverShown : 0));
    }
    return weights;
}

LineupManager::Lineups LineupManager::Pick(const JarInflater& archive, int num) {
    std::vector<int> weights = RunOnUiThread([this] { return Weigh(); });
    JRandom random;
    Lineups picked;
    while (std::ssize(picked) < num) {
        const std::int64_t sum = std::accumulate(weights.begin(), weights.end(), std::int64_t{0});
        if (sum < 1) break;
        std::size_t chosen = 0;
        for (std::int64_t left = random.NextInt() % sum; (left -= weights[chosen]) >= 0;)
            chosen++;
        weights[chosen] = 0;
        const Ref<LineupData> entry = lineupList_[chosen];
        Wire::Try(u"banner", [&] { entry->LoadImage(archive, true); });
        if (entry->image_) picked.push_back(entry);
    }
    return picked;
}

void LineupManager::UnloadImage() {
    for (const Ref<LineupData>& entry : lineupList_)
        entry->UnloadImage();
}

bool LineupManager::ExistPreferences(const Text& key) {
    return Storage::Exists(Storage::MEDIA_DATAFOLDER, StoredLineupFile(key));
}

std::optional<Bytes> LineupManager::GetPreferences(const Text& key) {
    return Storage::Read(Storage::MEDIA_DATAFOLDER, StoredLineupFile(key));
}

void LineupManager::PutPreferences(const Text& key, ByteView data) {
    Storage::Write(Storage::MEDIA_DATAFOLDER, StoredLineupFile(key), data);
}

}  // namespace tarvex
