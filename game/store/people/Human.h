#pragma once

#include "game/store/people/ClerkPart.h"
#include "game/store/people/CustomerPart.h"
#include "game/store/people/RivalClerkPart.h"
#include "game/store/people/VehiclePart.h"

namespace game {

/// Everybody who moves on a store map: clerks, customers, a rival's clerks and the vehicles of the street. To
/// the rest of the game, and in saves, one is of any kind; `type_` says which of the parts is at work.
class Human final : public CustomerPart, public ClerkPart, public RivalClerkPart, public VehiclePart {
  public:
    enum class STORE_TYPE { PLAYERONLY, RIVALONLY, BOTH };

    /// For a saved one, which gets its map when it is read.
    Human() = default;
    /// `dataId` is a row of the kind's table. The caller adds it to the world.
    Human(GameMap& map, int type, int dataId);
    /// Once at the start, so that saved people can be read.
    static void RegisterClass();
    Text ClassName() const override { return u"Human"; }
    Text ToString() const override;

    int alpha = 255;
    bool anim_loop_ = true;
    int lastRenderSeb_ = 0, lastRenderFrame_ = 0;

    /// Its row in the table of its kind.
    int GetCharaId() const noexcept;

    void Interrupt() override;
    bool IsShelfCanTask() const override;

    // --- Drawing -----------------------------------------------------------------------------------------

    /// The body as it was last drawn on the map.
    void DrawHuman(Graphics& g, float x, float y);
    int GetMotionSebId();
    int GetMotionMaxFrame() const override;
    void DrawLight(Graphics& g, float x, float y, float depth, int seb, int frame) const;

  protected:
    Human& AsHuman() noexcept override { return *this; }
    void Vanish() override;
    void PreUpdate() override;
    void OnUpdate() override;
    bool DoTask(TaskController& controller, Task& task, bool& finish) override;
    void OnDynamicRender(Graphics& g) override;
    void OnDispose() override;
    void OnSerialize(OutputStream& stream) const override;
    void OnDeserialize(InputStream& stream) override;

  private:
    void _init(int type, int dataId, int mapId);
    bool LinkRecords();
    bool RunTask(Task& task);

    // Each step
    void UpdateMoveSpeed();
    void UpdateAlpha();
    void UpdateIdle();

    // Drawing
    /// Not a number where the place doesn't decide it.
    float GetBodyDepth(const MapChip* chip) const;
    float GetIndoorDepth(const MapChip& chip) const;
    float GetOutdoorDepth(const MapChip& chip) const;
};

}  // namespace game
