/*
 * Shows the report screens with made-up figures. FillBooks writes income and product sales into
 * the global player and product data, so it has to run before the screen that shows them is
 * opened. Several samples then let frames run, so that the picture catches a later moment of the
 * animation.
 */
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/report/SubFormAnnualPoints.h"
#include "game/screens/report/SubFormAnnualSales.h"
#include "game/screens/report/SubFormConvenienceInfo.h"
#include "game/screens/report/SubFormEnding.h"
#include "game/screens/report/SubFormHighScore.h"
#include "game/screens/report/SubFormInterimReport.h"
#include "game/screens/report/SubFormProductSalesRanking.h"
#include "game/screens/report/SubFormSalesReport.h"
#include "game/state/S.h"
#include "game/turn/SecondGameManager.h"
#include "tests/game/gallery/Gallery.h"

namespace game::gallery {
namespace {

/// The third year of a store that does well but for one month.
void FillBooks() {
    PlayerData& player = PlayerData::GetInstance();
    S::Year = 3;
    std::int64_t sales = 400000;
    // One running sum goes from index 2 down to 0, so index 0 ends with the highest sales.
    for (int year = 2; year >= 0; --year) {
        // Braces are evaluated from left to right, so the test for 5 sees the sum already raised.
        // Each step adds 1 modulo 5 to a start that divides by 5, so every fifth month gets
        // 1300000: the first month is 523456 with 350000, the fifth 1017280 with 1300000.
        for (auto& month : player.player_income_[S::CurrentMapId][year][PlayerData::REPORTTYPE_BENEFIT])
            month = {sales += 123456, sales % 5 == 0 ? 1300000 : 350000};
    }
    player.AddReportMonthPlus(S::CurrentMapId, 234567, PlayerData::REPORTTYPE_PRODUCT, true);
    for (ProductData& product : Data::productData) {
        product.monthly_sell_count_.fill(1);
        product.monthly_sales_.fill(product.id_ * 1234);
    }
}

}  // namespace

SAMPLE(AnnualPoints) {
    FillBooks();
    screen.Open<SubFormAnnualPointsSub>(PlayerData::GetInstance());
    game.Frames(150);
}
SAMPLE(AnnualSales) {
    screen.Open<SubFormAnnualSalesSub>(0);
    game.Frames(100);
}
SAMPLE(ConvenienceInfo) {
    FillBooks();
    PlayerData::GetInstance().customerEnterStoreRateOffset_ = 10;
    screen.Open<SubFormConvenienceInfoSub>();
    game.Frames(20);  // until the balloon shows
}
SAMPLE(Ending) {
    S::System::GameEnding = 1;
    SecondGameManager::GetInstance().CreateSecondGameParam();
    S::System::Highscore = 12345;
    const auto ending = screen.Open<SubFormEndingSub>();
    // Waits for the form itself to say that it is settled, whereas the variant below stops after
    // 150 frames, before the end.
    game.Until([&] { return ending->isFixed_; });
}
VARIANT(Ending, counting) {
    S::System::Highscore = 12345;
    screen.Open<SubFormEndingSub>();
    game.Frames(150);
}
SAMPLE(HighScore) {
    S::System::Highscore = 12345;
    screen.Open<SubFormHighScoreSub>();
    game.Frames(50);
}
SAMPLE(InterimReport) {
    FillBooks();
    screen.Open<SubFormInterimReportSub>();
}
SAMPLE(ProductSalesRanking) {
    FillBooks();
    screen.Open<SubFormProductSalesRankingSub>()->SetShowProfit(true);
}
SAMPLE(SalesReport) {
    const int area = PlayerData::GetInstance().GetAreaId(S::CurrentMapId);
    screen.Open<SubFormSalesReportSub>(std::vector{area}, std::vector{1234567});
}

}  // namespace game::gallery
