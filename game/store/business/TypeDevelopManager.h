#pragma once

namespace game {

/// Develops product types to their next level, for ideas and time. The state lives in the types' records.
class TypeDevelopManager {
  public:
    /// At one time.
    static constexpr int MAX_DEVELOPING = 3;

    static TypeDevelopManager& GetInstance();
    bool Init() { return true; }
    void Update();

    /// The types of facilities aren't developed.
    static bool IsOffered(int typeId);
    bool CanLvUp(int typeId) const;
    bool IsMaxLv(int typeId) const;
    int GetDevelopingNum() const;
    int GetDevelopFrame(int typeId) const;
    int GetDevelopPercent(int typeId) const;
    /// The caller has seen to it that the ideas suffice.
    void StartDevelop(int typeId);
    void TypeLevelUp(int typeId);

  private:
    TypeDevelopManager() = default;
};

}  // namespace game
