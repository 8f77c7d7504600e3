#include "online/client/HttpForm.h"
#include "online/platform/SNSShareUtil.h"
#include "tests/online/Online.h"

namespace tarvex::framework {
namespace {

using FormsTest = Online;

TEST_F(FormsTest, AJobRunsBehindItsFormAndHandsOverItsOutcome) {
    struct Noting : HttpForm {
        using HttpForm::HttpForm;
        void ShowError(const Text& error) override { outcome = u"shown " + error; }
        Text outcome;
    };
    Boot();
    const auto run = [&](const std::string& reply, bool processError) {
        server_.On("job", reply);
        const auto form = Make<Noting>(
            [](HttpForm&, auto& result) {
                result.Add(u"text", JString::New(TarvexBase::Connect(u"job.php")));
            },
            [](HttpForm& self, auto& result) {
                static_cast<Noting&>(self).outcome =
                    result.Succeed ? std::any_cast<Text>(result.Get(u"text")) : u"handed " + result.Error;
            });
        form->ProcessError = processError;
        TestGame::Forms().Push(form);
        // A form count of 1 means that the pushed form has closed, so no form is left over for the
        // next run.
        AwaitFrames([&] { return form->outcome && TestGame::Forms().GetFormsNum() == 1; });
        return form->outcome;
    };
    EXPECT_EQ(run("OK\nfine", true), u"fine");
    EXPECT_EQ(run("NG\n2\nlater", true), u"shown later");
    EXPECT_EQ(run("NG\n2\nlater", false), u"handed later");
    EXPECT_EQ(IApplication::FailedPaints, 0);
}

TEST_F(FormsTest, SharingAScreenshotOnlyReportsThatItIsOver) {
    Launch();
    int calls = 0;
    SNSShareUtil::ShareScreenshot(u"text", u"", [&] { calls++; });
    // The callback belongs between the 40th and the 59th frame, so 39 frames must still leave the
    // count at 0.
    game_->Frames(39);
    EXPECT_EQ(calls, 0);
    game_->Frames(20);
    EXPECT_EQ(calls, 1);
}

}  // namespace
}  // namespace tarvex::framework
