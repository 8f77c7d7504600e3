/*
 * Shows a report panel in which today's weather icon slides away for tomorrow's, together with a
 * ranking of the month's visitors. The constructor copies the weather from the player's data and
 * builds the rows once; after that Update moves the icons by frame_, and OnDrawCustomer draws the
 * figure for a row of the list.
 */
#include "game/screens/event/SubFormWeatherForecast.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Util.h"
#include "game/store/AppDraw.h"
#include "game/store/people/BodySet.h"

namespace game::layout::weather_forecast {

using S = SubFormWeatherForecast;
using R = S::Row;
constexpr Pen kLeft{12, kWhite, LM};
constexpr ListStyle kVisitors{.rows = 5, .cellW = 161, .cellH = 19, .items = Rows<&S::rows_>, .input = false};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 190, 190}, Win::WINDOW_MONTHLY_REPORT, u"先日の来店者").OwnSize(),
    Group(19, {3, LT, 13, 129, 41, 39}).Clip(),
      Sprite(17, {19, CT, 0, 0, 80, 77}, IconSeb::ICON_WEATHER02).Scale(50).X(Var<&S::weatherPosX_>).Frame(Var<&S::nowWeatherSebFrame_>),
        Sprite(21, {17, LT, 40, 0, 80, 77}, IconSeb::ICON_WEATHER02).Scale(50).Frame(Var<&S::nextWeatherSebFrame_>),
    Sprite(38, {3, LT, 79, 139, 30, 30}, ComSeb::CHARA_WN_SET).Every(2),
    Panel(41, {3, LT, 51, 127, 129, 15}, Win::NINE_SLICE_00),
      TextBox(4, {41, CM, 1, -1, 116, 10}, u"明日は<0>のようです", {10}).Args(Var<&S::weatherText_>),
      Sprite(42, {41, CB, -3, 11, 14, 14}, WinSeb::WINDOW_TALK_01).Frame(1).Flip(),
    List(89, {3, CM, 0, -20}, kVisitors),
      Hook(90, {89, LM, 0, 0, 21, 18}, Call<&S::OnDrawCustomer>).Clip(),
      TextBox(91, {89, LM, 27, 0, 20, 12}, u"<0>", kLeft).Args(Var<&R::rankText_>),
      TextBox(92, {89, LM, 50, 0, 75, 12}, u"<0>", kLeft).Args(Var<&R::customerName_>),
      TextBox(93, {89, LM, 128, 0, 30, 12}, u"<0>", kLeft).Args(Var<&R::enterNumText_>),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormWeatherForecast", .elements = kElements, .counter = 5});

}  // namespace game::layout::weather_forecast

namespace game {

SubFormWeatherForecast::SubFormWeatherForecast() : SubFormEx(layout::weather_forecast::kLayout) {}

SubFormWeatherForecastSub::SubFormWeatherForecastSub() {
    const PlayerData& player = PlayerData::GetInstance();
    // The weather numbers serve directly as frames of the icon sheet, and the next one also picks
    // its name from PlayerData::WEATHER.
    nowWeatherSebFrame_ = player.nowWeather_;
    nextWeatherSebFrame_ = player.nextWeather_;
    weatherText_ = port::At(PlayerData::WEATHER, player.nextWeather_);
    CreateCustomerList();
}

// Appends to rows_ without clearing it, so a second call would list the visitors twice.
void SubFormWeatherForecastSub::CreateCustomerList() {
    const auto visits = [](const CustomerData* customer) {
        return port::At(customer->monthly_enterStore_, S::Month());
    };
    std::vector<const CustomerData*> visitors;
    for (const CustomerData& customer : Data::customerData) {
        if (port::At(PlayerData::GetInstance().customer_find, customer.id_) && visits(&customer) != 0)
            visitors.push_back(&customer);
    }
    // Stable, so customers with equal counts keep their order in the table. Their ranks still
    // differ: counts of 7, 7 and 4 get 1, 2 and 3.
    std::ranges::stable_sort(visitors, std::greater(), visits);
    // The minimum matters: resize would otherwise fill a shorter list up to five with null
    // pointers, which the loop below reads.
    visitors.resize(std::min<std::size_t>(visitors.size(), layout::weather_forecast::kVisitors.rows));
    for (const CustomerData* customer : visitors) {
        rows_.push_back({customer->id_, LT(u"<0>位", std::ssize(rows_) + 1), customer->nickName_,
                         LT(u"<0>回", YEN(u"", visits(customer)))});
    }
}

bool SubFormWeatherForecastSub::Update() {
    constexpr int kSlideFrames = 30;
    // The second icon hangs on the first at x 40, so moving the first by -41, the width of the
    // clipped group, brings the next weather into view.
    weatherPosX_ = Util::RateConvert(frame_, 0, kSlideFrames, 0, -WEATHER_MOVE_X, true);
    return SubFormWeatherForecast::Update();
}

void SubFormWeatherForecastSub::OnDrawCustomer(const OnDrawData& data) {
    // The cell is clipped at a height of 18, so a figure placed at 28 shows its upper part.
    AppDraw::DrawCharacter(data.g_, AppDraw::CUSTOMER, data.x_ + 10, data.y_ + 28,
                           port::At(rows_, data.id_).customerId_, R::Body::STAND_D_U,
                           BodySet::GetFrame(R::Body::STAND_D_U, frame_, true));
}

}  // namespace game
