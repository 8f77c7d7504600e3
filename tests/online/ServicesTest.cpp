/*
 * Tests the services built around the hub: friends, game data, gifts, moves, backups, support
 * saves, the line-up, page views and account links. A test scripts the reply with server_.On,
 * makes the blocking call on a worker, and then compares both the result and the request that
 * arrived. Binary replies and expected bodies are put together from Int and Part. The last test
 * needs no server and works on the leaderboard, achievement and trophy data directly.
 */
#include "base/io/Compressor.h"
#include "base/io/Encrypter.h"
#include "base/io/JarWriter.h"
#include "base/io/SettingsStore.h"
#include "host/Images.h"
#include "online/http/AnalyticsTracker.h"
#include "online/hub/FriendData.h"
#include "online/hub/LineupManager.h"
#include "online/hub/NotifyManager.h"
#include "online/hub/TarvexAccount.h"
#include "online/platform/Achievements.h"
#include "tests/online/Online.h"

namespace tarvex::framework {
namespace {

using ServicesTest = Online;
const auto Int = StandIn::Int;
const auto Part = StandIn::Part;

TEST_F(ServicesTest, FriendsEarnABonusByTheirMinutes) {
    struct Friends : FriendData {
        void PlayBonus(int) override {}
    } friends;
    Boot();
    EXPECT_THROW(friends.CgiApplyFriend(u"5"), Exception);
    friends.SetFriendName(u"Me");
    // A list has rows parted by commas and fields parted by "|"; in "5|A+B|3|100" friend 5 has 100
    // minutes. The function returns the running total of minutes.
    const auto refresh = [&](const std::string& list) {
        server_.On("friend_get", "OK\n" + list);
        OnWorker([&] { friends.RefreshFriendList(); });
        return friends.friSave_.ints[FriendData::FRISAVEI_MINUTE_TOTAL].Value();
    };
    EXPECT_EQ(refresh("5|A+B|3|100|0,6|C|1,7|D|2"), 100);
    // The plus is read as a space, and the stored name ends in \b.
    EXPECT_EQ(friends.friendList_.at(0).name_.Value(), u"A B\b");
    EXPECT_EQ(friends.applyList_.size(), 1u);
    EXPECT_EQ(friends.GetPlayBonus(), 2);
    // Just the growth of a friend's minutes counts. Falling from 100 to 60 leaves the total at
    // 100; the later rise from 60 to 70 adds 10 and makes 110.
    EXPECT_EQ(refresh("5|A|3|60"), 100);
    EXPECT_EQ(refresh(""), 100);
    // A friend missing from the list stays in the history with state -1, which keeps the last
    // known minutes.
    EXPECT_EQ(friends.friendHistory_.at(0).state_, -1);
    // The first row is good and the second is not, yet no friend of this list is kept.
    EXPECT_THROW(refresh("8|E|3|9,5|A|x"), port::FormatException);
    EXPECT_TRUE(friends.friendList_.empty());

    const Bytes saved = friends.Write();
    // The history is emptied so that the minutes compared next can come from the saved bytes
    // alone.
    friends.friendHistory_.clear();
    friends.Load(saved);
    EXPECT_EQ(refresh("5|A|3|70"), 110);
    // Friend 5 had left the list, so the return counts as new.
    EXPECT_EQ(friends.newFriendList_.size(), 1u);
    OnWorker([&] { friends.CgiApproveFriend(u"6"); });
    EXPECT_EQ(server_.Last("friend_approve")["max"], "5");
}

TEST_F(ServicesTest, RowsAreWrittenReadAndRanked) {
    Boot();
    // The first row answers the record asked for, with one column, "extra", that wasn't. The
    // second names friend 99 where 1 was asked and has no columns, so it doesn't count as
    // existing.
    server_.On("gamedata", "OK\n" +
                               Part(Int(-1) + Int(2) + Int(5) + Int(2) + Part("d_map") + Part({'\0', 'm'}) +
                                    Part("extra") + Part("x")) +
                               Part(Int(-1) + Int(99) + Int(7) + Int(0)));
    const TarvexBase::Records asked{{2, 5, u"d_map", false}, {1, 7, u"s_name= it's ,u.name=x", true}};
    const auto rows = OnWorker([&] { return Hub().ConnectGameData(nullptr, asked); });
    EXPECT_EQ(server_.Last("gamedata")["mode"], "set,get");
    // Records to set come before those to get, whatever order they were asked in. The value is
    // trimmed, quoted and its apostrophe doubled, and u.name is left out: one column is sent.
    EXPECT_EQ(server_.Last("gamedata").body, Int(1) + Int(-1) + Int(1) + Int(7) + Int(1) + Part("s_name") +
                                                 Part("'it''s'") + Int(1) + Int(-1) + Int(2) + Int(5) +
                                                 Int(1) + Part("d_map") + Int(-1));
    EXPECT_TRUE(rows[0].Exist() && !rows[1].Exist() && !rows[0].Contains(u"extra"));
    OutputStream stored;
    rows[0].Serialize(stored);
    InputStream stream(stored.View());
    GameDataRecord again;
    again.Deserialize(stream);
    // The bytes 0 and m of d_map read back as the text "m", even after storing and loading.
    EXPECT_EQ(again.ToString(), u"userId [-1] friendId [2] number [5]\nget:d_map:m");

    server_.On("gamedata", "OK\n" + Part(Int(1) + Int(4) + Int(0) + Int(12) + Part("900")));
    const auto ranks =
        OnWorker([] { return Hub().ConnectGameDataRanking({.get = u", v0", .where = u"s_name=Bob,v1!=2"}); });
    // Values of the text column s_name get quotes, while the number compared with v1 stays bare.
    EXPECT_EQ(server_.Last("gamedata")["where"], "s_name='Bob',v1!=2");
    EXPECT_EQ(ranks[0].at(0).GetInteger(u"_rank"), 12);
    EXPECT_EQ(ranks[0].at(0).GetValue(u"v0"), 900);

    // The reply announces more than it contains, so reading runs past its end.
    server_.On("gamedata", "OK\n" + Part(Int(4)));
    EXPECT_THROW(
        OnWorker([] { Hub().ConnectGameDataSearch({.column = u"v0", .low = 10, .high = 20, .logic = 1}); }),
        port::EndOfStreamException);
    // The search asks at the middle of its bounds: 10 and 20 give 15.
    EXPECT_EQ(server_.Last("gamedata")["value"], "v0,15");
}

TEST_F(ServicesTest, GiftsMovesAndMessages) {
    Boot();
    // Names are trimmed and blank lines skipped, so two gifts come out of four lines.
    server_.On("gift", "OK\n medal_5 \n\nhat\n");
    EXPECT_THAT(OnWorker([] { return Hub().ConnectGift(u"a&b"); }),
                testing::ElementsAre(Text(u"medal_5"), Text(u"hat")));
    EXPECT_EQ(server_.Last("gift")["pw"], "a&b");

    const Bytes save(500, 'a');
    server_.On("migration", "OK\n" + StringOf(TarvexBase::Compress(save, 1)));
    EXPECT_EQ(OnWorker([] { return Hub().ConnectMigrationRead(u"pw"); }), save);
    EXPECT_EQ(OnWorker([] { return Hub().ConnectMigrationCheck(u"pw", 1); }), -1);

    const auto push = [] { NotifyManager::SendPushText(u"5", u"hi", u""); };
    OnWorker(push);
    // The push is dropped without an error until pushes are enabled.
    EXPECT_TRUE(server_.Requests("notification").empty());
    NotifyManager::GetInstance()->SetPushEnable(true);
    OnWorker(push);
    EXPECT_EQ(server_.Last("notification").body, "@id 100@text hi @level 1 @id 100 @multiline on ");
}

TEST_F(ServicesTest, BackupsKeepTheirScheduleAndTheirHost) {
    Boot();
    const Bytes save(500, 'a');
    // The interval is in milliseconds, while Pass takes seconds. At 100 seconds, exactly the
    // interval, no backup is due; one second later it is.
    Hub().SetBackupMethod([&] { return save; }, 100'000);
    // The reply names another host, but the save must still arrive at the configured one, under
    // the path checked below.
    server_.On("server", "OK\nfar.example/steal?");
    server_.On("savedata", StandIn::kBreakdown);
    Hub().Update();
    Pass(100);
    Hub().Update();
    EXPECT_FALSE(SettingsStore::HasKey(u"BACKUP_RESERVE"));
    Pass(1);
    Hub().Update();
    AwaitRequest("savedata");
    // The reservation is set while the upload hasn't succeeded and is removed once it has.
    EXPECT_EQ(SettingsStore::GetInt(u"BACKUP_RESERVE"), 1);

    server_.On("savedata", "OK");
    Await([&] {
        // Time moves until the second attempt has asked for its server and then stands still, so
        // that this attempt can't time out.
        if (server_.Requests("server").size() == 1) Pass(1);
        Hub().Update();
        return TarvexBase::GetLastBackupTime() != 0;
    });
    // 401 seconds are the 101 before the first attempt and 300 more before the retry.
    EXPECT_GE(TarvexBase::GetLastBackupTime(), 1'700'000'000'000 + 401'000);
    EXPECT_FALSE(SettingsStore::HasKey(u"BACKUP_RESERVE"));
    EXPECT_EQ(server_.Last("savedata").path, "/save/cgi/savedata.php");
    EXPECT_EQ(TarvexBase::Expand(BytesOf(server_.Last("savedata").body)), save);
}

TEST_F(ServicesTest, SupportGetsAndGivesWholeSavesOnly) {
    Boot();
    Progress progress;
    // The size is 2 + 1048575 = 1048577 bytes, one more than 1 << 20, so that it takes two parts.
    // It starts with NG to show that raw data isn't mistaken for an error reply.
    const std::string save = "NG" + std::string((1 << 20) - 1, 's');
    const auto send = [&] {
        Hub().SpOut(progress, BytesOf(save), u" A\tB\b", u"more",
                    std::make_exception_ptr(port::IOException(u"why")));
    };
    OnWorker(send);
    const auto parts = server_.Requests("save");
    // One request for the description and two for the save, in this order.
    ASSERT_EQ(parts.size(), 3u);
    EXPECT_THAT(parts[0].body,
                testing::ContainsRegex("userid=7001\nlocale=ja-JP\npkg=.*\nmore\nerror=IOException: why"));
    // The space, the tab and the \b are removed from the name.
    EXPECT_THAT(parts[2]["name"], testing::EndsWith(") AB"));
    EXPECT_TRUE(parts[1].body + parts[2].body == save);
    EXPECT_EQ(progress.Value, 100);
    server_.On("save", "NG\n-1");
    EXPECT_THROW(OnWorker(send), port::IOException);

    // Without len the script gives the size, otherwise the piece from pos on, shortened by the
    // missing bytes.
    const auto receive = [&](const std::string& size, std::size_t missing) {
        server_.On("save", [=](const StandIn::Request& request) {
            if (request["len"].empty()) return size;
            return save.substr(std::stoul(request["pos"]), std::stoul(request["len"]) - missing);
        });
        return StringOf(OnWorker([&] { return Hub().SpIn(progress, u"../a"); }));
    };
    // The code -200 means an empty result here, not an exception.
    EXPECT_EQ(receive("NG\n-200", 0), "");
    // An error, a negative size, one that is too large, and 10 bytes of which 9 arrive: each must
    // throw and leave the server's copy undeleted.
    for (const char* size : {"NG\n-1", "-5", "2000000000", "10"}) {
        EXPECT_THROW(receive(size, 1), port::IOException) << size;
        EXPECT_EQ(server_.Last("save")["delete"], "");
    }
    EXPECT_TRUE(receive(std::to_string(save.size()), 0) == save);
    // The delete is requested after the whole save has been read.
    EXPECT_EQ(server_.Last("save")["delete"], "../a.bin");
}

TEST_F(ServicesTest, TheLineUpShowsReleasedGamesWithTheirBanners) {
    struct Lineup : LineupManager {
    } lineup;
    JarWriter archive;
    archive.Add(u"update.txt", BytesOf("old"));
    Bytes packed = archive.Build();
    // Encode works in place on the finished archive, so it has to follow Build.
    Encrypter::Encode(packed);
    Package("Data/lineup.dat", StringOf(packed));
    Package("Data/applist.txt", Int(1) + Part("0,2\n1,Old"));
    server_.On("appli", "OK\n" + Int(2) + Part("0,1,12\n1,JA,5\n2,,5\n3,en,5\n4,,-1\n5,,5"));
    // Of these five games two remain: the ones left out are 3, listed for en, 4, with -1 in the
    // list above, and 5, which ends in 25,0.
    const std::string list =
        "1\tone@https://a.example@@1@0,1\n2\ttwo@p.two@/../../"
        "x@1@0,1\n3\ten@p@@1@0,1\n4\tunreleased@p@@1@0,1\n"
        "5\tnot here@p@@1@0,1&25,0";
    const std::string banner = StringOf(host::images::EncodePng({1, 1, {{1, 2, 3, 255}}}));
    server_.On("lineup", [&](const StandIn::Request& request) {
        // A banner is requested with mode img; any other request gets the compressed list and the
        // stamp "new".
        if (request["mode"] == "img") return "OK\n" + Part(banner);
        return "OK\n" + Part(StringOf(Compressor::Compress(BytesOf(list)))) + Part("new");
    });
    Boot();
    // The 1 at the head of the packaged applist.txt is sent along as the date.
    EXPECT_EQ(server_.Last("appli")["date"], "1");
    OnWorker([&] { lineup.Start(2); });
    EXPECT_FALSE(lineup.CheckShowableLineup());  // the second has no name that could be a file
    ASSERT_EQ(lineup.GetLineups().size(), 2u);
    // A bare package name becomes a market link, while a full https address is used as it is.
    EXPECT_TRUE(lineup.GetLineups()[1]->GetURL().StartsWith(u"market://details?id=p.two&"));

    server_.TakeScripts();
    OnWorker([&] { lineup.Start(1); });
    // The first game's banner is already there from the Start before, so one request is enough.
    EXPECT_EQ(server_.TakeScripts(), "lineup");
    // The stamp from the last reply goes back, no longer the "old" of the packaged archive.
    EXPECT_EQ(server_.Last("lineup")["time"], "new");
    EXPECT_EQ(lineup.GetShowableLineups().at(0)->GetURL(), u"https://a.example");
    EXPECT_EQ(lineup.Write(), (Bytes{0, 3, 0, 1, 0}));
    lineup.UnloadImage();

    Launch();
    // No start has run since the launch, so these five come from storage; the packaged list has
    // two lines.
    EXPECT_EQ(Hub().GetAppList(false, false).size(), 5u);
}

TEST_F(ServicesTest, PageViewsWaitInOrderUntilTheyArrive) {
    const std::string settings = "analyticsId = own\nanalyticsHost = " + server_.Url();
    const auto stored = [] { return SettingsStore::GetString(tarvex::AnalyticsTracker::ANALYTICS_KEY); };
    server_.On("collect", StandIn::kBreakdown);
    Launch(settings);
    // The view recorded by the launch stays stored because the server broke down. Sending goes on
    // in the background, hence the wait.
    Await([&] { return stored().Contains(u"\t1\t"); });
    AnalyticsTracker::TrackPageView(false, {u"shop", u"a b"});
    server_.On("collect", "");
    Launch(settings);
    Await([&] { return stored() == u"1"; });
    // The three requests are the failed view, the same view again and then the shop, so the older
    // one kept its place.
    const auto hits = server_.Requests("collect");
    ASSERT_EQ(hits.size(), 3u);
    EXPECT_THAT(hits[1]["dp"], testing::EndsWith("/noreferrer/ja-JP"));
    EXPECT_EQ(hits[2]["dp"], "/shop/a b");
    EXPECT_EQ(hits[2]["tid"], "own");
    EXPECT_NE(hits[1]["cid"], hits[2]["cid"]);
}

TEST_F(ServicesTest, AnAccountIsLinkedByTheInstallationsKey) {
    Launch();
    // On the test's own thread the call throws; signIn therefore runs it on a worker.
    EXPECT_THROW(TarvexAccount::OpenLoginPage(), Exception);
    EXPECT_EQ(TarvexAccount::Key().Length(), 12);
    EXPECT_EQ(TarvexAccount::Key(), TarvexAccount::Key());

    const auto signIn = [&] {
        // signIn is called several times, so it waits for one request more than there were before.
        const std::size_t before = server_.Requests("getEncKeyOpenSSL").size();
        auto login = Begin(TarvexAccount::OpenLoginPage);
        AwaitRequest("getEncKeyOpenSSL", before + 1);
        bool isHere = true;  // the player goes to the browser and comes back
        AwaitFrames([&] {
            // The focus changes with each frame until the flag falls, which stands for leaving and
            // coming back.
            game_->HostFocus(isHere = !isHere);
            return !TarvexAccount::IsOpendLoginPage;
        });
        return End(login);
    };
    server_.On("getEncKeyOpenSSL", "");
    // An empty reply in place of the token ends in the error E101, whereas an empty account
    // further down just gives false.
    EXPECT_THAT(signIn, testing::ThrowsMessage<Exception>(testing::HasSubstr("(E101)")));
    server_.On("getEncKeyOpenSSL", "token");
    server_.On("getUsrObjId", "");
    EXPECT_FALSE(signIn());
    server_.On("getUsrObjId", "account");
    EXPECT_TRUE(signIn());
    EXPECT_EQ(server_.Last("getUsrObjId").body, "keyword1=" + TarvexAccount::Key().ToUtf8());
}

TEST(GameServicesTest, KeepsUnlocksAndKeys) {
    Config::PRINT = false;
    EXPECT_FALSE(Leaderboard::StartRankingLoad());
    // The keys are a and c: the 0 in the third field switches b off, a missing third field
    // doesn't, and the last line has no key.
    Leaderboard::SetData({u"0\ta", u"1\tb\t0", u"2\tc\t1\tTitle", u"3"});
    EXPECT_EQ(Leaderboard::GetAllKey(), u"a|c");
    EXPECT_EQ(Leaderboard::GetKey(1), u"");

    Achievement::SetData({u"9\tfirst"});
    // The id is a position in the data, not the 9 written there. So 99 is too little, id 9 meets
    // nothing, and 150 counts as reached.
    for (const auto& [id, progress, unlocked] : {std::tuple{0, 99, false}, {9, 100, false}, {0, 150, true}}) {
        Achievement::Unlock(id, progress, true);
        EXPECT_EQ(Achievement::GetData()->at(0).getDate_ != -1, unlocked);
    }

    Trophy::SetData(3);
    // The repeated 2 and the ids 7 and -2 must neither throw nor unlock number 1.
    for (const int id : {0, 2, 2, 7, -2})
        Trophy::Unlock(id, false);
    EXPECT_EQ(Trophy::GetUnlockPoint(), 6);
    EXPECT_FALSE(Trophy::IsUnlock(1));
}

}  // namespace
}  // namespace tarvex::framework
