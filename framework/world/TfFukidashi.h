#pragma once

#include "base/graphics/Balloon.h"
#include "base/port/Core.h"
#include "framework/world/BalloonObject.h"

#include <any>
#include <vector>

namespace tarvex::framework {

class WorldComponent;

/// Makes the speech balloons, from the game's templates or from a text or a picture. Texts are in Japanese
/// and translated when they are drawn. A game may derive its own class (EngineTypes::Fukidashi).
class TfFukidashi {
  public:
    /// What a balloon shows.
    struct FukidashiData {
        tarvex::Text Text{};  // null: none
        int Color = Balloon::Blue;
        Ref<tarvex::Seb> Seb{};  // null: none
        int Frame = 0;
        int Priority = 0;  // a balloon gives way to those of the same or a higher one
        BalloonStyles Style = BalloonStyles::Normal;
        int Id = -1;  // of a template
    };

    TfFukidashi() = default;
    TfFukidashi(const TfFukidashi&) = delete;
    TfFukidashi& operator=(const TfFukidashi&) = delete;
    virtual ~TfFukidashi() = default;

    static TfFukidashi& GetInstance();

    // Templates, numbered from 0 in the order of their registration
    static int Regist(FukidashiData data);
    static int Regist(const Text& text, int color, BalloonStyles style, int priority) {
        return Regist({text, color, nullptr, 0, priority, style});
    }
    static int Regist(const Ref<Seb>& seb, int frame, BalloonStyles style, int priority) {
        return Regist({nullptr, Balloon::Blue, seb, frame, priority, style});
    }
    static int Regist(BalloonStyles style, int priority) {
        return Regist({nullptr, Balloon::Blue, nullptr, 0, priority, style});
    }
    static int GetSize() noexcept;
    /// Null for an unknown one.
    static Text GetText(int id);
    /// Throws IndexOutOfRangeException for an unknown one.
    static const FukidashiData& GetData(int id);

    /// In a world.
    static Ref<BalloonObject> Add(WorldComponent& world, const FukidashiData& data, int length, int delay = 0,
                                  const std::any& arg = {});
    static Ref<BalloonObject> Add(WorldComponent& world, int id, int length, int delay = 0,
                                  const std::any& arg = {}) {
        return Add(world, GetData(id), length, delay, arg);
    }
    /// Drawn at once, h above a point.
    static Balloon Show(Graphics& g, float x, float y, float h, const FukidashiData& data, int time = 0,
                        const std::any& arg = {});
    static Balloon Show(Graphics& g, float x, float y, float h, int id, int time = 0,
                        const std::any& arg = {}) {
        return Show(g, x, y, h, GetData(id), time, arg);
    }
    /// One line beside a row of a list.
    static void ShowSideFukidashi(Graphics& g, float x, float y, float width, const Text& text);

  protected:
    /// Sees every balloon before it is shown; id -1: it is none of a template.
    virtual void OnMakeBalloon(Balloon& /*balloon*/, int /*id*/, const std::any& /*arg*/) {}

  private:
    static Balloon MakeBalloon(const FukidashiData& data, int id, const std::any& arg);
};

}  // namespace tarvex::framework
