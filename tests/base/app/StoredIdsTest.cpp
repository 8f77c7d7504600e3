/*
 * Checks that object references travel through a stream as the ids which the installed common
 * control hands out and resolves.
 */
#include "base/app/StoredIds.h"

#include "tests/base/app/App.h"

namespace tarvex {

TEST(StoredIds, ReferToObjectsByTheNumbersOfTheControl) {
    struct Control : CommonControl {
        const Ref<Text> seventh = Make<Text>();
        int ToId(port::TypeKey, const std::shared_ptr<void>&) override { return 7; }
        std::shared_ptr<void> FromId(port::TypeKey, int id) override {
            return id == 7 ? seventh.Shared() : nullptr;
        }
    };
    TestApp app;
    app.Start();
    const auto control = Make<Control>();
    app.SetCommonControl(control);
    OutputStream out;
    StreamUtil::WriteId(out, control->seventh);
    // An empty reference must come back empty; ids are read in the order they were written.
    StreamUtil::WriteId(out, Ref<Text>());
    InputStream in(out.View());
    EXPECT_TRUE(StreamUtil::ReadId<Text>(in) == control->seventh);
    EXPECT_FALSE(StreamUtil::ReadId<Text>(in));
}

}  // namespace tarvex
