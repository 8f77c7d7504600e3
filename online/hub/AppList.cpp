#include "base/io/Encrypter.h"
#include "base/io/Storage.h"
#include "base/io/StreamUtil.h"
#include "base/port/Config.h"
#include "base/port/strings/JNumber.h"
#include "base/port/strings/StringUtil.h"
#include "base/text/Language.h"
#include "online/hub/TarvexBase.h"

namespace tarvex {
namespace {

int ReadReleaseDate(const Text& cell) {
    const auto date = Parse<std::int64_t>(cell);
    return date < -1 ? 0 : static_cast<int>(date);
}

void ReadAppCell(int column, const Text& cell, GameAppli& game) {
    static constexpr struct {
        int id;
        void (*read)(GameAppli&, const Text&);
    } kColumns[] = {
        {0, [](GameAppli& to, const Text& text) { to.Pid = Parse<int>(text); }},
        {1, [](GameAppli& to, const Text& text) { to.Language = text.Trim().ToLower(); }},
        {2, [](GameAppli& to, const Text& text) { to.Name = text; }},
        {10, [](GameAppli& to, const Text& text) { to.AndPkg = text; }},
        {11, [](GameAppli& to, const Text& text) { to.AndPrice = Parse<int>(text); }},
        {12, [](GameAppli& to, const Text& text) { to.AndDate = ReadReleaseDate(text); }},
        {20, [](GameAppli& to, const Text& text) { to.IOSId = text; }},
        {21, [](GameAppli& to, const Text& text) { to.IOSPrice = Parse<int>(text); }},
        {22, [](GameAppli& to, const Text& text) { to.IOSDate = ReadReleaseDate(text); }},
        {23, [](GameAppli& to, const Text& text) { to.IOSPkg = text; }},
    };
    for (const auto& known : kColumns) {
        if (known.id == column) known.read(game, cell);
    }
}

bool IsInPlayersLanguage(const GameAppli& game) {
    const Language::Languages language = Language::GetLanguage();
    if (game.Language.IsEmpty() || language > Language::Languages::English) return true;
    return game.Language == (language == Language::Languages::Japanese ? u"ja" : u"en");
}

bool IsReleasedHere(const GameAppli& game) {
    if (Config::APPLI_TYPE == Config::APPLITYPE_ANDROID) return game.IsReleaseAndroid();
    if (Config::APPLI_TYPE == Config::APPLITYPE_IPHONE) return game.IsReleaseIOS();
    return Config::APPLI_TYPE != Config::APPLITYPE_STEAM;
}

}  // namespace

GameAppliList GameAppliList::Read(ByteView file) {
    if (file.empty()) return {};
    InputStream stream(file);
    GameAppliList list{StreamUtil::ReadInt(stream)};
    const std::vector<Text> lines = StreamUtil::ReadString(stream).Split(u"\n");
    const std::vector<int> columns = StringUtil::SplitIntegers(lines.front(), u",");
    for (const Text& line : std::span(lines).subspan(1)) {
        const std::vector<Text> cells = line.Split(u",");
        GameAppli& game = list.games.emplace_back();
        for (int i = 0; i < std::ssize(columns); i++)
            ReadAppCell(columns[i], port::At(cells, i), game);
    }
    return list;
}

void TarvexBase::LoadAppList() {
    for (const bool stored : {false, true}) {
        Wire::Try(u"app list", [&] {
            std::optional<Bytes> file = stored ? Storage::Read(Storage::MEDIA_DATAFOLDER, APPLIST_FILE)
                                               : Storage::Read(Storage::MEDIA_RESOURCE, APPLIST_RESOURCE);
            if (!file) return;
            if (stored) Encrypter::Decode(*file);
            GameAppliList list = GameAppliList::Read(*file);
            const std::lock_guard lock(lock_);
            if (list.date > appList_.date) appList_ = std::move(list);
        });
    }
}

void TarvexBase::RefreshAppList() {
    std::unique_lock lock(lock_);
    const int date = appList_.date;
    lock.unlock();
    std::optional<Bytes> file = ConnectAppList(date);
    if (!file) return;
    GameAppliList list = GameAppliList::Read(*file);
    lock.lock();
    appList_ = std::move(list);
    lock.unlock();
    Encrypter::Encode(*file);
    Storage::Write(Storage::MEDIA_DATAFOLDER, APPLIST_FILE, *file);
}

std::optional<Bytes> TarvexBase::ConnectAppList(int localFileDate) {
    if (!IsUpdateAppList) return std::nullopt;
    const auto reply = ConnectUnlessOffline(
        Concat(GetCommonServer(), u"com/cgi/appli.php?mode=update&date=", localFileDate));
    return reply && !reply->empty() ? reply : std::nullopt;
}

std::vector<GameAppli> TarvexBase::GetAppList(bool languageOnly, bool releaseOnly) {
    const auto held = [this] {
        const std::lock_guard lock(lock_);
        return appList_.games;
    };
    if (held().empty()) LoadAppList();
    std::vector<GameAppli> games = held();
    std::erase_if(games, [&](const GameAppli& game) {
        return (languageOnly && !IsInPlayersLanguage(game)) || (releaseOnly && !IsReleasedHere(game));
    });
    return games;
}

Text TarvexBase::GetCommonServer() const {
    const int type = accountType_ == Undecided ? BuildAccountType() : accountType_.load();
    return Concat(Config::SERVER, type == Development ? u"/dev/" : u"/");
}

Wire::Parts TarvexBase::ConnectLineupList(const Text& time) {
    if (!IsUpdateLineup || offlineMode_) return {};
    return Connect(
        MakeScript(GetCommonServer() + u"com/cgi/lineup.php", {{u"mode", u"list"}, {u"time", time}}), {},
        true, false);
}

Wire::Parts TarvexBase::ConnectLineupImage(const Text& files) {
    if (offlineMode_) return {};
    return Connect(
        MakeScript(GetCommonServer() + u"com/cgi/lineup.php", {{u"mode", u"img"}, {u"files", files}}), {},
        true, false);
}

}  // namespace tarvex
