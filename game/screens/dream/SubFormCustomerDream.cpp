/*
 * Celebrates a customer's fulfilled dreams with the products that belong to them. The constructor
 * collects the panels and gives the first ones a place; Update then moves each through waiting,
 * flashing in, staying and flashing out, and copies the result into places_ for the layout. When
 * there are more panels than places they take turns. The tap that sends the customer off also
 * closes the panels, and OnFinish may go on to a talk.
 */
#include "game/screens/dream/SubFormCustomerDream.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/dream/Figure.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/map/MapManager.h"

namespace game {
namespace {

// Five flash frames of 3 updates last 15 updates. Both frame arrays need exactly that many
// entries, as ShowPanels indexes them by animFrame_ / 3.
constexpr int PANELFLASH_STEP = 3, kFlashUpdates = 5 * PANELFLASH_STEP, kStayUpdates = 42;
constexpr std::array kFlashInFrames{0, 1, 2, 3, 4}, kFlashOutFrames{7, 8, 9, 9, 10};
// One delay for each place, so the panels do not pop up together: place 1 comes first, then 0, 3
// and 2.
constexpr std::array kInitialDelay{13, 10, 20, 16};

/// From the place of a single panel.
constexpr Point PanelPlace(int count, int place) {
    if (count == 1) return {0, 0};
    if (count == 2) return {-40 + 80 * place, 4};
    if (count == 3) return {-55 + 55 * place, place == 1 ? 0 : 6};
    return {-75 + SubFormCelebration::kPlacePitch * place, 0};
}

}  // namespace

SubFormCustomerDreamSub::SubFormCustomerDreamSub(int customerId) : customer_(Data::customerData[customerId]) {
    // Recorded as soon as the screen is made, before anything has been shown.
    customer_.SetFinishDreamEvent(true);
    customerName_ = customer_.nickName_;
    InitShowProduct();
}

// Keeps products that are both on sale in the current store and found by the player. Unknown dream
// ids are skipped, and a product that two dreams share gets two panels.
void SubFormCustomerDreamSub::InitShowProduct() {
    const std::vector<ProductData*> onSale =
        MapManager::GetInstance().GetSellingProductList(-1, S::CurrentMapId);
    for (const int dreamId : customer_.dream_) {
        const DreamData* dream = Data::dreamData.Find(dreamId);
        if (!dream) continue;
        for (const int productId : dream->dreamProduct_) {
            const ProductData* product = Data::productData.Find(productId);
            if (IListExtension::IndexOf(onSale, product) != -1 &&
                port::At(PlayerData::GetInstance().product_find, productId))
                panels_.push_back({product});
        }
    }
    Trace(u"panels_.Count = ", PanelCount());
    for (int place = 0; place < std::min(PanelCount(), PANEL_PLACE_MAX); ++place) {
        Appear(place, place, kInitialDelay[place]);
        const Point at = PanelPlace(PanelCount(), place);
        // The layout already spaces the cells 50 apart, so only the difference from a row of four
        // is stored. A single panel wants 0, cell 0 lies at -75, and dx becomes 75.
        places_[place].dx = at.X - PanelPlace(PANEL_PLACE_MAX, place).X;
        places_[place].dy = at.Y;
    }
}

// Replaces the whole panel, so state and counter start over from their defaults. The index is kept
// for FillFreePlace to go on from.
void SubFormCustomerDreamSub::Appear(int index, int place, int delay) {
    lastAppeared_ = index;
    panels_[index] = {panels_[index].product_, place, delay};
}

// The order lets a place freed by Animate be given away in the same update, and ShowPanels run on
// the final state.
bool SubFormCustomerDreamSub::Update() {
    if (frame_ == 1) AppData::GetInstance().PlayJingle(SoundDefine::JingleCustomerDream);
    for (Panel& panel : panels_) {
        if (isPanelAppear_ && panel.placeIndex_ != -1) Animate(panel);
    }
    if (TakesTurns()) FillFreePlace();
    ShowPanels();
    return UpdateWalk();
}

// A delay runs out first. A staying panel leaves when the screen closes, or after 42 updates if
// others wait for a place; flashes last 15 updates.
void SubFormCustomerDreamSub::Animate(Panel& panel) const {
    const auto turn = [&](PanelState state) { panel.state_ = state, panel.animFrame_ = 0; };
    if (panel.delay_ > 0) {
        --panel.delay_;
    } else if (panel.state_ == PanelState::STAY) {
        if (isClosing_ || (TakesTurns() && ++panel.animFrame_ >= kStayUpdates)) turn(PanelState::OUT);
    } else if (++panel.animFrame_ >= kFlashUpdates) {
        // Giving up the place takes the panel out of Update and ShowPanels until Appear brings it
        // back.
        if (panel.state_ == PanelState::OUT) panel.placeIndex_ = -1;
        turn(PanelState::STAY);
    }
}

// Goes round in order: with six panels, 5 is followed by 0. If the next one is still on a place,
// it waits. There must be at least one panel for the remainder.
void SubFormCustomerDreamSub::FillFreePlace() {
    const int next = (lastAppeared_ + 1) % PanelCount();
    if (panels_[next].placeIndex_ != -1) return;
    for (int place = 0; place < PANEL_PLACE_MAX; ++place) {
        if (std::ranges::count(panels_, place, &Panel::placeIndex_) == 0)
            return Appear(next, place, Util::Random(20) + 5);
    }
}

void SubFormCustomerDreamSub::ShowPanels() {
    // Cleared first, so a place whose panel has left or still waits stays empty.
    for (Place& place : places_)
        place.showPanel = place.showFlash = false;
    for (const Panel& panel : panels_) {
        if (panel.placeIndex_ == -1 || panel.delay_ > 0) continue;
        Place& place = places_[panel.placeIndex_];
        place.showPanel = panel.state_ == PanelState::STAY;
        place.showFlash = !place.showPanel;
        place.productImgIds_ = panel.product_->img_;
        place.productNames_ = panel.product_->name_;
        const auto& frames = panel.state_ == PanelState::IN ? kFlashInFrames : kFlashOutFrames;
        // Only flashes may look up a frame: a staying panel counts up to 41, and 41 / 3 is 13, far
        // beyond the five entries.
        if (place.showFlash) place.flashFrame = frames[panel.animFrame_ / PANELFLASH_STEP];
    }
}

bool SubFormCustomerDreamSub::OnClick(Key::ID keyId) {
    if (WalkOn(keyId)) isClosing_ = true;
    SubFormCustomerDream::OnClick(keyId);
    return false;
}

void SubFormCustomerDreamSub::OnTimeLineEvent(int eventId) {
    Trace(u"OnTimeLineEvent eventId = ", eventId);
    // An early tap jumps over the first of them.
    if (eventId == PanelAppear || eventId == Reward) isPanelAppear_ = true;
}

void SubFormCustomerDreamSub::OnFinish() {
    // Without a talk the customer's script is not run either.
    if (customer_.dreamTalkId_ == -1) return;
    screens::OpenOnTop(screens::Talk{
        .talkId = customer_.dreamTalkId_, .charaType = TalkData::TYPE_CUSTOMER, .charaId = customer_.id_});
    ScriptEvent::ExecuteScript(customer_.execScript_);
}

// The walking motion goes on even during the wait, since frame_ drives it and not the timeline.
void SubFormCustomerDreamSub::OnDrawCustomer(const OnDrawData& data) {
    DrawCustomerFigure(data.g_, data.x_, data.y_ + 4, customer_.id_, R::Body::WALK_D, frame_, 1.5f);
}

}  // namespace game
