#include "base/port/strings/StringUtil.h"
#include "base/port/time/ClockTime.h"
#include "framework/core/NoServerException.h"
#include "online/hub/TarvexAccount.h"
#include "tests/online/Online.h"

namespace tarvex::framework {
namespace {

using HubTest = Online;

TEST_F(HubTest, StartsLogsInCountsAndIsKnownNextTime) {
    Launch();
    EXPECT_EQ(Hub().GetStartProgress(), 0);
    // Holding the third request stops the start halfway, so that its progress can be read: login
    // and counter have gone by then.
    auto held = Hold("appli");
    auto start = Begin([] { Hub().Start(); });
    AwaitRequest("appli");
    EXPECT_EQ(Hub().GetStartProgress(), 33);
    held.reset();
    End(start);
    EXPECT_EQ(Hub().GetStartProgress(), 100);
    EXPECT_EQ(server_.TakeScripts(), "login counter appli");
    EXPECT_EQ(server_.Last("login").path, "/android/gm25/cgi/login.php");
    // A first run has no id to send. The 7001 it receives is stored and goes out with the login of
    // the next run.
    EXPECT_FALSE(server_.Last("login").query.contains("userid"));
    EXPECT_EQ(server_.Last("counter")["values"], "first_boot+1,boot+1");
    EXPECT_EQ(Hub().GetFriendIdInt(), 97001);
    EXPECT_EQ(ClockTime::GetTime(), 1'700'000'000'000);
    EXPECT_EQ(Hub().GetArgumentInt(0) + Hub().GetArgumentInt(1) + Hub().GetArgumentInt(2), 12 - 1);

    Boot();
    EXPECT_EQ(server_.Last("login")["userid"], "7001");
    // The first_boot count belongs to the first run alone; from then on a start adds just boot+1.
    EXPECT_EQ(server_.Last("counter")["values"], "boot+1");
    EXPECT_EQ(Hub().GetStartCount(), 2);

    OnWorker([] { Hub().Restart(); });
    EXPECT_EQ(Hub().GetUserId(), u"7002");
}

TEST_F(HubTest, WithoutAServerNothingIsSentAndThePlayerIsTold) {
    // The empty publicHost comes after the fixture's own line and replaces it. A serviceHost alone
    // must not cause a request, as the last check shows.
    Boot("publicHost =\nserviceHost = " + server_.Url());
    EXPECT_FALSE(Hub().AutoConnect());
    EXPECT_TRUE(Hub().ConnectGift(u"code").empty());
    // Without a server some calls answer with an empty, false or -1 result, while those further
    // down throw NoServerException.
    EXPECT_FALSE(Hub().ConnectRanking(u"1", u"2", u"3"));
    EXPECT_EQ(Hub().ConnectMigrationState(u"pw"), -1);
    Progress progress;
    EXPECT_THROW(Hub().SpIn(progress, u"code"), NoServerException);
    EXPECT_THROW(Hub().ConnectLangPackLib(), NoServerException);
    EXPECT_THROW(OnWorker(TarvexAccount::OpenLoginPage), NoServerException);
    EXPECT_TRUE(server_.Requests().empty());
}

TEST_F(HubTest, AFailedLoginPassesOnlyWhereItMay) {
    server_.On("login", StandIn::kBreakdown);
    Boot();
    EXPECT_TRUE(Hub().IsStart());
    EXPECT_FALSE(Hub().IsLogin());
    // The start went on to its next request although the login had broken down.
    EXPECT_EQ(server_.Requests("appli").size(), 1u);
    // With true as its first argument ConnectLogin throws on a failure; with false it returns
    // false, at least while networkLevel is 0.
    EXPECT_THROW(OnWorker([] { Hub().ConnectLogin(true, false); }), port::IOException);
    // One reply lacks the last two fields, one ends in a letter, and one has 9000000000000000000
    // where a good reply here has 5.
    for (const char* nonsense :
         {"OK\n100\n5\n77", "OK\n100\n5\n77\n88\nx", "OK\n100\n9000000000000000000\n77\n88\n1"}) {
        server_.On("login", nonsense);
        EXPECT_FALSE(OnWorker([] { return Hub().ConnectLogin(false, false); }));
        EXPECT_THROW(OnWorker([] { Hub().ConnectLogin(true, false); }), port::FormatException);
        // A reply that breaks off in the middle must not leave half an identity behind.
        EXPECT_FALSE(Hub().IsLogin() || Hub().CheckUserId());
    }
    server_.On("login", "NG\n2\nmaintenance");
    // At networkLevel 2, where the fixture has 0, the NG reply is thrown even though the first
    // argument is false.
    Launch("networkLevel = 2");
    EXPECT_THROW(OnWorker([] { Hub().ConnectLogin(false, false); }), TarvexException);
}

TEST_F(HubTest, AnUpdateIsToldAndTheGameGoesOn) {
    // The first number, 110, is above the 100 with which Launch initialised the hub; that makes it
    // an update.
    server_.On("login", "OK\n110\n5\n1\n2\n3");
    Boot();
    game_->Frames(3);
    EXPECT_EQ(TestGame::Forms().GetFormsNum(), 1);
}

TEST_F(HubTest, TwoThreadsGetOneIdentity) {
    Launch();
    auto held = Hold("login", "OK\n100\n5\n1\n2\n3");
    auto first = Begin([] { Hub().ConnectGift(u"a"); }), second = Begin([] { Hub().ConnectGift(u"b"); });
    AwaitRequest("login");
    // Gives the second thread time to reach the login as well. If it came after the release, it
    // would find the identity ready and the test would prove nothing.
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    held.reset();
    End(first), End(second);
    EXPECT_EQ(server_.Requests("login").size(), 1u);
    EXPECT_EQ(server_.Requests("gift").size(), 2u);
}

TEST_F(HubTest, AddressesCanBeReadAgain) {
    Boot();
    Hub().SetLogLevel(u"friend_get", 1, 0, 2);
    // The three log levels 1, 0 and 2 are strung together as log=102. The parameter no is left out
    // because its value is empty, and the \b at the end of n is dropped.
    const Text url = Hub().MakeUrl(
        TarvexBase::MakeScript(u"friend/friend_get.php&", {{u"ver", u"7"}, {u"no", u""}, {u"n", u"あ b\b"}}));
    EXPECT_TRUE(url.Contains(u"&hl=ja&log=102&pkg="));
    // The decoded address shows userid in the clear and leaves out hl and log.
    EXPECT_EQ(TarvexBase::DecodeUrl(url),
              Concat(Url("/android/gm25/cgi/friend/friend_get.php"), u"?ver=7&n=あ b&pid=25&userid=7001&pkg=",
                     LaunchFacts::GetPackageName()));
    const Temporarily debug(Config::DEBUG, true);
    EXPECT_EQ(TarvexBase::Decode(StringUtil::SplitIntegers(TarvexBase::Encode(u"ひみつ"), u",")), u"ひみつ");
}

TEST_F(HubTest, NoCountIsLostWhileTheServerFails) {
    Boot();
    Hub().AccessCounter(TarvexBase::ACCESSCOUNT_COMMON, u"a", 2);
    Hub().AccessCounter(TarvexBase::ACCESSCOUNT_USER, u"u", -3);
    auto held = Hold("counter", "NG\n1");
    auto sending = Begin([] { Hub().ConnectAccessCounter(); });
    // Two, because Requests still holds the one sent by Boot; TakeScripts doesn't clear it.
    AwaitRequest("counter", 2);
    // Counted while the request is under way, so the failure must put back 2 without overwriting
    // this 1. The next run therefore sends a+3.
    Hub().AccessCounter(TarvexBase::ACCESSCOUNT_COMMON, u"a");
    held.reset();
    EXPECT_THROW(End(sending), TarvexException);
    // After the failed counter request user_counter isn't tried; its u-3 waits for the next run
    // too.
    EXPECT_EQ(server_.TakeScripts(), "counter");

    server_.On("counter", "OK");
    Boot();
    EXPECT_EQ(server_.Last("counter")["values"], "a+3,boot+1");
    EXPECT_EQ(server_.Last("user_counter")["values"], "u-3");
}

TEST_F(HubTest, TheQueueOutlastsFailuresAndTheRun) {
    Boot();
    // A pass sends one queued request and reports which; one that fails goes to the back of the
    // queue, hence the order twice, today, ever, twice.
    const auto pass = [&] {
        OnWorker([] { Hub().ExecuteAsyncConnects(); });
        return server_.TakeScripts();
    };
    TarvexBase::ConnectAsync(u"twice.php", BytesOf("body"));
    TarvexBase::ConnectAsync(u"today.php", {}, 500, 1);
    TarvexBase::ConnectAsync(u"ever.php", {}, -1, -1);
    server_.On("twice", "NG\n2\nmaintenance");
    server_.On("today", StandIn::kBreakdown);
    server_.On("ever", StandIn::kBreakdown);
    for (const char* first : {"twice", "today", "ever"})
        EXPECT_EQ(pass(), first);
    // The NG 2 before left the entry in the queue. After this NG 1 has come twice, the entry is
    // gone.
    server_.On("twice", "NG\n1");
    for (const char* first : {"twice", "today", "ever", "twice"})
        EXPECT_EQ(pass(), first);
    EXPECT_EQ(server_.Last("twice").body, "body");
    // 25 hours later the entry today gets one last try and is dropped when that fails, which
    // leaves ever.
    Pass(25 * 3600);
    EXPECT_EQ(pass(), "today");
    EXPECT_EQ(Hub().GetAsyncConnectNum(), 1);

    // A save while it is under way neither waits for the server nor loses it.
    auto held = Hold("ever");
    auto sending = Begin([] { Hub().ExecuteAsyncConnects(); });
    // The two rounds above sent it twice, so the held request is the third.
    AwaitRequest("ever", 3);
    Hub().Save();
    held.reset();
    End(sending);
    Launch();
    // The save was made before the reply came, so the next run still has the entry and sends it
    // again during Start.
    EXPECT_EQ(Hub().GetAsyncConnectNum(), 1);
    OnWorker([] { Hub().Start(); });
    EXPECT_EQ(Hub().GetAsyncConnectNum(), 0);
    EXPECT_EQ(server_.Last("ever")["userid"], "7001");
}

TEST_F(HubTest, TheStateSurvivesTooManyCountersAndDamage) {
    Boot();
    // Sets three bits at once: 1, 0x10000 and 0x20000. The lowest comes back with the hub's own
    // state, whereas 0x20000 travels with the slot from WriteGame and returns with LoadGame.
    Hub().On(0x30001);
    for (int i = 0; i < 200; i++)
        Hub().AccessCounter(TarvexBase::ACCESSCOUNT_USER, ToText(i), 1, false);
    Hub().gifts_ = {{Gift::Creators::Push, u"a"}, {Gift::Creators::Compensation, u"b"}};
    const Bytes slot = Hub().WriteGame();
    TarvexBase::ConnectAsync(u"later.php", {});
    Hub().Save();

    Launch();
    EXPECT_EQ(Hub().GetAsyncConnectNum(), 1);
    EXPECT_TRUE(Hub().Check(1) && !Hub().Check(0x30000));
    Hub().LoadGame(slot);
    EXPECT_TRUE(Hub().Check(1) && Hub().Check(0x20000));
    EXPECT_EQ(Hub().gifts_.at(1).Data, u"b");
    Hub().NewGame();
    EXPECT_FALSE(Hub().Check(0x30000));

    Bytes damaged = Hub().Write();
    // Init must cope with a state cut off after 40 bytes: the hub still comes up and still knows
    // its user.
    damaged.resize(40);
    Hub().Reboot();
    Hub().Init(100, damaged);
    EXPECT_TRUE(Hub().IsInit());
    EXPECT_EQ(Hub().GetUserId(), u"7001");

    TarvexBase::Reset();
    Launch();
    EXPECT_FALSE(Hub().CheckUserId());
}

TEST_F(HubTest, RoutineRequestsComeInOneBatchNextTime) {
    Boot();
    server_.On("friend_get", "OK\nalone");
    // The batch reply has a good first part, a failed second one and a third that nobody asked
    // for.
    server_.On("batch",
               "OK\n" + StandIn::Part("OK\nheld") + StandIn::Part("NG\n1") + StandIn::Part("surplus"));
    // One batching period. What it requests is asked for in advance, in one batch, when the next
    // period starts; the gift still goes out by itself.
    const auto period = [&](bool withLineup) {
        return OnWorker([=] {
            Hub().StartConnectBatching();
            std::string replies = StringOf(TarvexBase::Connect(u"friend/friend_get.php"));
            replies += StringOf(TarvexBase::Connect(u"friend/friend_get.php"));
            if (withLineup) Hub().ConnectLineupList(u"");
            Hub().ConnectGift(u"code");
            Hub().EndConnectBatching();
            return replies;
        });
    };
    EXPECT_EQ(period(true), "alonealone");
    server_.TakeScripts();
    // The first friend_get takes the reply held from the batch. That reply serves once, so the
    // second goes to the server: "held" and then "alone".
    EXPECT_EQ(period(false), "heldalone");
    EXPECT_EQ(server_.TakeScripts(), "batch friend_get gift");
    period(true);
    EXPECT_EQ(server_.Last("batch").body.substr(0, 4), StandIn::Int(2));  // the line-up was carried over
    // The line-up's part in the batch was an NG, so it is requested again by itself.
    EXPECT_EQ(server_.TakeScripts(), "batch friend_get lineup gift");
}

TEST_F(HubTest, NoIdOrCodeIsLogged) {
    Launch();
    Config::PRINT = Config::TRACE_URL = true;
    server_.On("migration", "NG\n6\nno");
    server_.On("save", "NG\n-200");
    testing::internal::CaptureStderr();
    testing::internal::CaptureStdout();
    OnWorker([] {
        Hub().StartConnectBatching();
        Hub().Start();
        // The NG 6 is caught here, so the worker still gets to SpIn.
        Wire::Try(u"move", [] { Hub().ConnectMigrationRead(u"sesame"); });
        Progress progress;
        Hub().SpIn(progress, u"sesame");
        Hub().EndConnectBatching();
    });
    const std::string log = testing::internal::GetCapturedStdout() + testing::internal::GetCapturedStderr();
    EXPECT_THAT(log, testing::HasSubstr("[URL] migration"));
    // Besides the id and the code in the clear, %73 is looked for, the letter s percent-encoded,
    // so an escaped "sesame" would be found too.
    EXPECT_THAT(log, testing::Not(testing::ContainsRegex("7001|sesame|%73|_1=")));
}

}  // namespace
}  // namespace tarvex::framework
