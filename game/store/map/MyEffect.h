#pragma once

#include "framework/world/Effect.h"
#include "game/Prelude.h"

#include <array>
#include <cstdint>

namespace tarvex {
class FormBase;
}

namespace game {

class ChipModel;
class Human;

/// Each type of effect reads what it needs of these.
struct EffectOptions {
    int mapId = -1;           // it is seen there only; -1: anywhere
    int wait = 0;             // updates before it begins
    int id = -1;              // of the product, item, rack, or the building's model
    std::int64_t human = -1;  // its id in the world
    std::int64_t amount = 0;  // what is told beside it
    bool showCurrency = false;
    int img = -1;                                        // of the gauge or the digits
    int frame = -1;                                      // of the building
    int flash = -1;                                      // a sheet in place of the type's own
    int showTime = 0, startPercent = 0, endPercent = 0;  // a gauge's
};

/// What floats up, flashes or smokes on the map for a moment. It removes itself and is never saved.
///
/// Positions are pixels of the map and a height.
class MyEffect : public Effect {
  public:
    enum class Types {
        Default,
        Money,
        Levelup,
        BlowBuilding,
        Human,
        Kirakira,
        Destruct,
        Smoke,
        Point,
        ProductIcon,
        KPoint,
        Idea,
        Item,
        Gauge,
        Number,
        BestSales,
        SpRack,
        CharmBonus,
        StoreTap,
        SpRack2,
        Restock,
    };

    static constexpr std::array<int, 5> ANIM_PRODUCT_OFFSET{0, -2, -4, -3, -2};  // how icons hop

    using Effect::Effect;
    Text ClassName() const override { return u"MyEffect"; }

    Types Type = Types::Default;
    EffectOptions Option;

    /// On the map that is shown; only Add puts it into the world.
    static Ref<MyEffect> Make(Types type, const PointF& pos, const Ref<WorldObject>& track = nullptr,
                              const EffectOptions& options = {});
    static Ref<MyEffect> Add(Types type, const PointF& pos, const Ref<WorldObject>& track = nullptr,
                             const EffectOptions& options = {});

    static Ref<MyEffect> AddSurplus(int x, int y, int h, std::int64_t amount, int mapId, bool showCurrency);
    static Ref<MyEffect> AddSurplus(int x, int y, std::int64_t amount);
    static Ref<MyEffect> AddProductIcon(int x, int y, int h, int wait, int productId, int buyNum, int mapId);
    static Ref<MyEffect> AddKpoint(int x, int y, int h, int wait, int amount, int mapId);
    static Ref<MyEffect> AddIdea(int x, int y, int h, int wait, int amount, int mapId);
    static Ref<MyEffect> AddItem(int x, int y, int h, int wait, int itemId, int num, int mapId);
    static Ref<MyEffect> AddBestSales(int x, int y, int h, int mapId);
    static Ref<MyEffect> AddPoint(int x, int y, int h, int value);
    static Ref<MyEffect> AddLevelUp(int x, int y, Human& human);
    static Ref<MyEffect> AddKirakira(int x, int y, int h);
    static Ref<MyEffect> AddDestruct(int x, int y, int h);
    static Ref<MyEffect> AddRestock(int x, int y, int h);
    static Ref<MyEffect> AddSmoke(int x, int y, int h);
    /// Somebody who was tapped swells and fades.
    static Ref<MyEffect> AddHuman(Human& human);
    static Ref<MyEffect> AddGauge(int x, int y, int h, int wait, int showTime, int gaugeImg, int startPercent,
                                  int endPercent, int mapId);
    static Ref<MyEffect> AddNumber(int x, int y, int h, std::int64_t value, int numImg, int mapId);
    static Ref<MyEffect> AddSpRack(int x, int y, int h, int wait, int spRackId);
    static Ref<MyEffect> AddSpRack2(int x, int y, int h, int wait, int spRackNum);
    static Ref<MyEffect> AddCharmBonus(int x, int y, int h, int wait, int patternId);
    /// Also queues the popup of a reward.
    static Ref<MyEffect> AddStoreTap(int x, int y, int h, int wait, int rewardType, int itemId,
                                     int rewardValue, bool byCleanUp);
    static Ref<MyEffect> MakeBlowBuilding(int x, int y, int h, const ChipModel& model, int frame);

  protected:
    void OnUpdate() override;
    void OnDraw(Graphics& g) override;
    void OnDynamicRender(Graphics& g) override;

  private:
    Text MakeLabel() const;
    bool IsShown() const;
    /// In updates after its wait.
    int Lifetime() const;
    tarvex::Seb& FlashSheet() const;
    int Hop(int length) const;
    void DrawMoney(Graphics& g, float x, float y) const;
    void DrawHuman(Graphics& g);
    void DrawProduct(Graphics& g, float x, float y) const;
    void DrawReward(Graphics& g, float x, float y, int iconFrame) const;
    void DrawItem(Graphics& g, float x, float y) const;
    void DrawGauge(Graphics& g) const;
    void DrawSpRack(Graphics& g, float x, float y) const;
    void DrawBlownBuilding(Graphics& g) const;

    Text label_;                      // the amount or the name
    const FormBase* form_ = nullptr;  // on top when it was made; only compared
};

}  // namespace game
