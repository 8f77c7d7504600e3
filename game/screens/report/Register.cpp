/*
 * Makes the report screens known to the game in three ways. Add ties a screen's name to its base
 * class and its Sub class, Opens ties a request type to a function that builds the Sub, and the
 * panel table does the same for two phases of the middle window. No screen is built here; the
 * functions run later, when one is wanted.
 */
#include "game/player/PlayerData.h"
#include "game/screens/base/ScreenRegistry.h"
#include "game/screens/report/SubFormAnnualPoints.h"
#include "game/screens/report/SubFormAnnualSales.h"
#include "game/screens/report/SubFormConvenienceInfo.h"
#include "game/screens/report/SubFormEnding.h"
#include "game/screens/report/SubFormHighScore.h"
#include "game/screens/report/SubFormInterimReport.h"
#include "game/screens/report/SubFormProductSalesRanking.h"
#include "game/screens/report/SubFormSalesReport.h"

namespace game {

void RegisterReportScreens(ScreenRegistry& registry) {
    registry.Add<SubFormAnnualPoints, SubFormAnnualPointsSub>(u"AnnualPoints");
    registry.Add<SubFormAnnualSales, SubFormAnnualSalesSub>(u"AnnualSales");
    registry.Add<SubFormConvenienceInfo, SubFormConvenienceInfoSub>(u"ConvenienceInfo");
    registry.Add<SubFormEnding, SubFormEndingSub>(u"Ending");
    registry.Add<SubFormHighScore, SubFormHighScoreSub>(u"HighScore");
    registry.Add<SubFormInterimReport, SubFormInterimReportSub>(u"InterimReport");
    registry.Add<SubFormProductSalesRanking, SubFormProductSalesRankingSub>(u"ProductSalesRanking");
    registry.Add<SubFormSalesReport, SubFormSalesReportSub>(u"SalesReport");

    // The request's own fields are ignored, because this screen takes its figures from the
    // player's data.
    registry.Opens<screens::AnnualPoints>(
        [](auto&) { return Make<SubFormAnnualPointsSub>(PlayerData::GetInstance()); });
    registry.Opens<screens::AnnualSales>(
        [](auto& a) { return Make<SubFormAnnualSalesSub>(a.annualSalesId); });
    registry.Opens<screens::SalesReport>(
        [](auto& a) { return Make<SubFormSalesReportSub>(a.areaIds, a.shares); });

    using PHASE = MiddleWindowManager::PHASE;
    // This must stay a reference: through a copy, the functions set below would not reach the
    // shared table. Setting an entry replaces what was there for that phase.
    auto& panels = MiddleWindowManager::MakePanel;
    panels[static_cast<int>(PHASE::PRODUCT_RANKING)] = [] { return Make<SubFormProductSalesRankingSub>(); };
    panels[static_cast<int>(PHASE::PROFIT)] = [] { return Make<SubFormInterimReportSub>(); };
}

}  // namespace game
