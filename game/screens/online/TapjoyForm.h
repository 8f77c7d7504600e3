#pragma once

#include "game/screens/base/MyFormBase.h"
#include "online/platform/Tapjoy.h"

namespace tarvex {
class ResourceManager;
}

namespace game {

/// Nothing in this game uses it.
class MyTapjoy : public Tapjoy {
  public:
    static constexpr Text SDK_KEY = u"", OFFEREALL_NAME = u"GetFreeTicket";
    /// With the stored balance.
    static MyTapjoy& GetInstance();

  private:
    MyTapjoy() : Tapjoy(SDK_KEY, OFFEREALL_NAME, nullptr, true) {}
};

/// The report of free tickets, which uses them up, and the offer wall, which only tells that it can't be
/// opened.
/// Nothing in this game uses it.
class TapjoyForm : public MyFormBase {
  public:
    static constexpr int FORMID_TAPJOY = 907;
    static constexpr FormState TYPE_GET_TAP_JOY{0, u"TYPE_GET_TAP_JOY", u"game.TapjoyForm"};
    static constexpr FormState TYPE_OFFERWALL{1, u"TYPE_OFFERWALL", u"game.TapjoyForm"};

    explicit TapjoyForm(const FormState& type) : MyFormBase(FormStyles::Dialog) { type_ = type; }

    /// Opens the report; false without tickets, and when it is open.
    static bool AcquireBalance();
    static void ShowOfferwall() { Open(TYPE_OFFERWALL); }

    Text ClassName() const override { return u"TapjoyForm"; }
    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;
    bool Finish() override;

  private:
    /// False when one of that type is open.
    static bool Open(const FormState& type);
    bool IsReport() const { return type_.Value == TYPE_GET_TAP_JOY.Value; }
    void UpdateWall();

    // The sheets of content/manifest/billing.txt, which is not among the packages that the game keeps loaded
    static constexpr int RESBILLING_TICKET = 2, RESBILLING_FOUNDATION = 5, RESBILLING_JUMP_ASSIST01 = 7;
    static constexpr int RESBILLING_GET = 8, RESBILLING_EFFECT00 = 9;

    Ref<ResourceManager> resBilling_;
    int balance_ = 0;
};

}  // namespace game
