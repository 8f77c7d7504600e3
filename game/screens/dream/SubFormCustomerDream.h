#pragma once

#include "game/screens/dream/SubFormCelebration.h"

#include <vector>

namespace game {

class CustomerData;
class ProductData;

/// All of a customer's dreams have come true. The products that did it flash in, by turns if there are more
/// than four. The customer's talk and reward follow when it closes.
class SubFormCustomerDreamSub final : public SubFormCustomerDream {
  public:
    explicit SubFormCustomerDreamSub(int customerId);

    bool Update() override;
    bool OnClick(Key::ID keyId) override;
    void OnTimeLineEvent(int eventId) override;
    void OnFinish() override;
    void OnDrawCustomer(const OnDrawData& data) override;

  private:
    enum class PanelState { IN, STAY, OUT };
    struct Panel {
        const ProductData* product_;
        int placeIndex_ = -1;  // -1: it waits for its turn
        int delay_ = 0, animFrame_ = 0;
        PanelState state_ = PanelState::IN;
    };

    void InitShowProduct();
    int PanelCount() const { return static_cast<int>(panels_.size()); }
    bool TakesTurns() const { return PanelCount() > PANEL_PLACE_MAX; }
    void Appear(int index, int place, int delay);
    void Animate(Panel& panel) const;
    void FillFreePlace();
    void ShowPanels();

    CustomerData& customer_;
    std::vector<Panel> panels_;
    int lastAppeared_ = -1;
    bool isPanelAppear_ = false, isClosing_ = false;
};

}  // namespace game
