#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"

#include <array>
#include <optional>
#include <vector>

namespace tarvex {

class Image;
class JarInflater;

/// A banner for another game of the maker.
/// Nothing in this game uses it.
class LineupData {
  public:
    /// "explanation@link@suffix@priority@0,weight&product,weight…"
    void Load(int gameId, const Text& text);

    int GetGameId() const noexcept { return gameId_; }
    const Text& GetExplain() const noexcept { return explain_; }
    const Text& GetURL() const noexcept { return url_; }
    int GetPriority() const noexcept { return priority_; }
    Text GetFileName() const { return Concat(u"gm", gameId_, file_, u".png"); }
    /// Its weight in this game; 0: never shown.
    int GetRatio() const;

    /// Null until it is loaded.
    const Ref<Image>& GetImage() const noexcept { return image_; }
    /// From the packaged or the stored ones; false when it is in neither.
    bool LoadImage();
    void UnloadImage();

  private:
    friend class LineupManager;
    void LoadImage(const JarInflater& archive, bool download);

    int gameId_ = 0, priority_ = 0;
    Text explain_, url_, file_;
    std::vector<std::array<int, 2>> ratio_;
    Ref<Image> image_;
};

/// Picks banners by their weights; those that the player has never seen come first. Failures are only logged.
class LineupManager {
  public:
    using Lineups = std::vector<Ref<LineupData>>;

    LineupManager(const LineupManager&) = delete;
    LineupManager& operator=(const LineupManager&) = delete;
    /// Null until the game has made its own.
    static LineupManager* GetInstance() noexcept { return instance_; }

    /// As the hub is initialised. There is nothing to prepare.
    void Init() {}
    /// How often each game was shown.
    void Load(ByteView data);
    Bytes Write() const;

    /// Keeps the entries in the player's language, else in the one before it.
    void LoadLineupList(ByteView data);
    const Lineups& GetLineups();
    /// Asks the server for a newer list, and picks so many or none. On a worker.
    void Start(int num);
    const Lineups& GetShowableLineups() const noexcept { return showLineups_; }
    bool CheckShowableLineup() const noexcept { return !showLineups_.empty(); }
    void UnloadImage();

    // What was downloaded. A key is a plain file name; anything else throws ArgumentException.
    static bool ExistPreferences(const Text& key);
    static std::optional<Bytes> GetPreferences(const Text& key);
    static void PutPreferences(const Text& key, ByteView data);

  protected:
    LineupManager() { instance_ = this; }
    ~LineupManager();

  private:
    /// False when there is none.
    bool LoadNewestList(const JarInflater& archive);
    static void Download(const JarInflater& archive);
    std::vector<int> Weigh();
    Lineups Pick(const JarInflater& archive, int num);

    static inline LineupManager* instance_ = nullptr;
    Lineups lineupList_, showLineups_;
    Bytes showCount_;  // by product number
};

}  // namespace tarvex
