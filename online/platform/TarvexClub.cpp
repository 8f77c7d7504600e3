/*
 * Fills the bridge's record of the club application with its names and pages, and passes on the
 * request to close.
 */
#include "online/platform/TarvexClub.h"

#include "base/bridge/TarvexPlugin.h"
#include "base/port/Config.h"
#include "base/text/Language.h"

namespace tarvex::TarvexClub {

Text SITE_URL() {
    return Concat(Config::SERVER, u"/android/tarvexclub/guide", Language::Japanese() ? u"" : u"_en",
                  u".html");
}

void Install() {
    TarvexPlugin::ClubApplication& club = TarvexPlugin::Club;
    club.package = PACKAGE_NAME;
    club.chatClass = LOBI_CLASS_NAME;
    club.chatAction = PACKAGE_NAME + u".action.CHAT";
    club.rankingAction = PACKAGE_NAME + u".action.RANKING";
    // The function itself and not its result, so the language is looked up when the page is asked
    // for.
    club.guidePage = SITE_URL;
    club.server = Config::SERVER;
}

bool FinishActivity() {
    return TarvexPlugin::CloseTarvexClub();
}

}  // namespace tarvex::TarvexClub
