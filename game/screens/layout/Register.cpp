/*
 * Makes the screens for building, shelves, chip details and cleaning up known to the registry. Add
 * pairs a layout class with its working subclass under a name, and Opens ties a request type to
 * the lambda that builds the form. The lambdas pass the request's fields by position, so a change
 * to a form's constructor has to be followed here.
 */
#include "game/screens/base/ScreenRegistry.h"
#include "game/screens/layout/SubFormBuild.h"
#include "game/screens/layout/SubFormBuildRegi2.h"
#include "game/screens/layout/SubFormChipInfo.h"
#include "game/screens/layout/SubFormCleanUp.h"
#include "game/screens/layout/SubFormRegiEqiupSetting.h"
#include "game/screens/layout/SubFormShelfList.h"
#include "game/screens/layout/SubFormShelfTemplate.h"
#include "game/screens/layout/SubFormSpRackList.h"

namespace game {

void RegisterLayoutScreens(ScreenRegistry& registry) {
    registry.Add<SubFormBuild, SubFormBuildSub>(u"Build");
    registry.Add<SubFormBuildRegi2, SubFormBuildRegi2Sub>(u"BuildRegi2");
    registry.Add<SubFormRegiEqiupSetting, SubFormRegiEqiupSettingSub>(u"RegiEqiupSetting");
    registry.Add<SubFormChipInfo2, SubFormChipInfo2Sub>(u"ChipInfo2");
    registry.Add<SubFormChipInfoOutside, SubFormChipInfoOutsideSub>(u"ChipInfoOutside");
    registry.Add<SubFormShelfList, SubFormShelfListSub>(u"ShelfList");
    registry.Add<SubFormSpRackList, SubFormSpRackListSub>(u"SpRackList");
    registry.Add<SubFormShelfTemplate, SubFormShelfTemplateSub>(u"ShelfTemplate");
    registry.Add<SubFormCleanUp, SubFormCleanUpSub>(u"CleanUp");

    using namespace screens;
    // For this form a tutorialId of -1 means no tutorial, and a modelId that Data::chipModel
    // doesn't know means no card chosen beforehand.
    registry.Opens<Build>([](auto& a) { return Make<SubFormBuildSub>(a.modelId, a.tutorialId); });
    // The building goes through Checked on its way to the form, as does the edit of ShelfTemplate
    // below.
    registry.Opens<BuildRegi2>(
        [](auto& a) { return Make<SubFormBuildRegi2Sub>(Checked(a.building), a.tutorialId); });
    registry.Opens<ChipInfo2>([](auto& a) { return Make<SubFormChipInfo2Sub>(a.chip, a.model); });
    registry.Opens<ChipInfoOutside>([](auto& a) { return Make<SubFormChipInfoOutsideSub>(a.chip, a.model); });
    registry.Opens<ShelfList>([](auto& a) { return Make<SubFormShelfListSub>(a.shelfList, a.currentIndex); });
    registry.Opens<SpRackList>([](auto&) { return Make<SubFormSpRackListSub>(); });
    registry.Opens<ShelfTemplate>([](auto& a) { return Make<SubFormShelfTemplateSub>(Checked(a.edit)); });
    registry.Opens<CleanUp>([](auto& a) { return Make<SubFormCleanUpSub>(a.itemId); });
}

}  // namespace game
