/*
 * Checks the map as a whole: loading, building, moving, reporting, saving, and the geometry that
 * links cells with the screen. The tests write a small map of legend letters, load it and change
 * it through Build, Destruct, Replace and ReplaceAll. Each change passes through an update that
 * ends in a report with the touched rectangle; MapBatch joins several into one. Saves are read in
 * two stages, DeserializeLocal and then the final steps queued in StreamUtil, which tests that
 * stop after the first stage have to clear. Many checks compare a picture of the chips before and
 * after, since routes, walls and depths also depend on neighbours.
 */
#include "framework/map/TfMap.h"

#include "base/io/StreamUtil.h"
#include "tests/base/app/App.h"
#include "tests/support/MapFixture.h"

namespace tarvex::framework {
namespace {

using testing::ElementsAre;

class TfMapTest : public MapTest {
  protected:
    TfMapTest() {
        // A building is placed by its lower right cell: with two by two cells at 2,2 it covers 1,1
        // to 2,2.
        house_ = AddHouse({2, 2}).Id();
        post_ = AddModel({1, 1}, RouteType::Stop, {-1}).Id();  // lets through what lies below
        legend_['H'] = {{house_, 3}, {ground_, 0}};
        legend_['h'] = {{house_, 0}};
        legend_['p'] = {{post_, 1}, {ground_, 0}};
    }

    // Writes each layer as model and frame, top layer first, so that whole stacks can be compared
    // as text.
    static std::string Layers(const TfMapChip* chip) {
        std::string layers;
        for (const Layer& layer : chip->Layers())
            layers += std::to_string(layer.ModelId()) + ":" + std::to_string(layer.Frame()) + " ";
        return layers;
    }
    /// Where one can go from each cell: a bit for each Dir.
    static std::vector<int> Ways(const TfMap& map) {
        std::vector<int> ways;
        for (const TfMapChip* chip : map.GetMapchips()) {
            int way = 0;
            for (int dir = 0; dir < Dir::END; ++dir)
                way |= chip->CheckRoute(dir) << dir;
            ways.push_back(way);
        }
        return ways;
    }

    int house_, post_;
};

TEST_F(TfMapTest, LoadsChipsAndBuildings) {
    const auto map = Load({"...#",  //
                           "..p.",  //
                           "..H."});
    EXPECT_TRUE(map->IsLoaded() && map->IsSetuped());
    EXPECT_FALSE(map->IsLoading() || map->IsUpdating());
    ASSERT_EQ(map->Buildings().Size(), 1);
    TestBuilding* house = map->Buildings()[0];
    EXPECT_EQ(house->frame_, 3);
    EXPECT_FALSE(house->IsConstructing());
    EXPECT_EQ(house->Mapchips.At(0, 0), map->GetMapchip(1, 1));
    EXPECT_EQ(house->Mapchip(), map->GetMapchip(2, 2));
    EXPECT_EQ(map->GetBuildingFromLocation(2, 1), house);
    EXPECT_EQ(map->GetBuildingFromLocation(3, 1), nullptr);
    EXPECT_EQ(map->GetModelMapChips(house_).Size(), 1);
    EXPECT_TRUE(map->GetMapchip(2, 2)->IsSubstantialBuilding());
    // The house is kept as a building and not as a layer, so only the ground is left in the stack.
    EXPECT_EQ(Layers(map->GetMapchip(2, 2)), Concat(ground_, u":0 ").ToUtf8());
    EXPECT_EQ(map->GetMapchip(2, 1)->Length(), 2);
    EXPECT_TRUE(map->CheckLot(3, 2));
    // Loading isn't a change and sends no report.
    EXPECT_TRUE(map->reports.empty());
}

TEST_F(TfMapTest, PutsGroundUnderBuildingsFirst) {
    WriteFiles();
    WriteMap("test", {"..", "h."});
    auto map = Make<TestMap>();
    map->ground = ground_;
    EXPECT_THROW(map->Load(name_, u"test"), port::ArgumentException);  // half of the house lies off the map
    // The failed load must reset its flags, or the second Load on the same map would start in a
    // half-loaded state.
    EXPECT_FALSE(map->IsLoaded() || map->IsLoading() || map->IsUpdating());
    WriteMap("test", {"..", ".h"});
    map->Load(name_, u"test");
    // The letter 'h' brings no ground of its own; the single layer comes from map->ground.
    EXPECT_EQ(map->GetMapchip(1, 1)->Length(), 1);
    EXPECT_EQ(map->Buildings().Size(), 1);
}

TEST_F(TfMapTest, RefusesWhatItCantRead) {
    const auto map = Load({"..", ".."});
    // Names with path parts are refused like an empty or a missing one. A failed load also gives
    // up the map that was there before.
    for (const Text& name : {Text(u"../test"), Text(u"a/b"), Text(u""), Text(u"missing")})
        EXPECT_ANY_THROW(map->Load(name_, name));
    EXPECT_FALSE(map->IsLoaded());

    Bytes file = MapFiles::WriteMap(Grid<MapFiles::Layers>(2, 2));
    // Changes one byte of a fresh copy each time, so the cases don't add up.
    const auto load = [&](std::size_t at, int value) {
        Bytes changed = file;
        changed[at] = static_cast<std::uint8_t>(value);
        Write("broken", changed);
        map->Load(name_, u"broken");
    };
    EXPECT_THROW(load(3, 4), Exception);                 // a newer version
    EXPECT_THROW(load(4, 0xFF), IllegalFileException);   // a negative width
    EXPECT_THROW(load(10, 0x0F), IllegalFileException);  // more rows than there are bytes
    EXPECT_NO_THROW(load(3, 3));
}

TEST_F(TfMapTest, LoadsAnotherMapInPlace) {
    const auto map = Load({"..", ".H"});
    // The reference keeps the old house alive after the reload, so that its state can still be
    // read.
    const Ref<TestBuilding> old = As<TestBuilding>(map->AllBuildings()[0]);
    map->AddDoor(old.Get(), {}, {1, 0}, 1, u"");
    map->AddDoor(nullptr, {}, {1, 0}, 1, u"");
    WriteMap("large", {"......", "......", "......"});
    map->Load(name_, u"large");
    EXPECT_TRUE(old->IsDisposed);
    // The door of the house goes with it, while the one without a building outlives the reload.
    EXPECT_EQ(map->Doors().size(), 1);
    // Column 5 and row 2 exist only in the larger map, so the grid must have grown.
    EXPECT_EQ(map->GetMapchip(5, 2)->GetFloorHeight(), 0);
    EXPECT_EQ(map->GetModelMapChips(house_).Size(), 0);
}

TEST_F(TfMapTest, BuildsAndRemoves) {
    const auto map = Load({"....", "....", "...."});
    const std::vector<int> before = Ways(*map);
    map->ground = ground_;

    EXPECT_EQ(map->Build(house_, 2, 1, false), map->GetMapchip(2, 1));
    EXPECT_EQ(map->reports.back(), Rect(1, 0, 2, 2));
    EXPECT_EQ(map->GetModelMapChips(house_).Size(), 1);
    // Any covered cell will do: 1,0 is the far corner from the cell where the house was placed,
    // and the whole house goes.
    map->Destruct(*map->GetMapchip(1, 0));
    EXPECT_EQ(map->Buildings().Size(), 0);
    EXPECT_EQ(map->GetMapchip(2, 1)->GetBuilding(), nullptr);
    EXPECT_EQ(Ways(*map), before);

    // The wall isn't a space and replaces the ground, so the stack still has one layer. The
    // neighbours' ways change too, as the checks from 0,1 and 1,2 show.
    map->Build(wall_, 1, 1, false);  // takes the place of the top layer
    EXPECT_EQ(map->GetMapchip(1, 1)->Length(), 1);
    EXPECT_FALSE(map->GetMapchip(0, 1)->CheckRoute(Dir::RIGHT));
    EXPECT_FALSE(map->GetMapchip(1, 2)->CheckRoute(Dir::UP));
    map->Build(post_, 1, 1, 4, false);  // comes on top
    EXPECT_EQ(map->GetMapchip(1, 1)->Length(), 2);
    // The first call takes the post, the second the wall. The ground that the wall had replaced is
    // laid again from map->ground.
    map->Destruct(*map->GetMapchip(1, 1));
    map->Destruct(*map->GetMapchip(1, 1));
    EXPECT_EQ(map->GetMapchip(1, 1)->ModelId(), ground_);
    EXPECT_EQ(Ways(*map), before);

    // Both calls fail before a building is entered: the house would stick out on the left, and
    // model 99 doesn't exist.
    EXPECT_THROW(map->Build(house_, 0, 2, false), port::ArgumentException);
    EXPECT_THROW(map->Build(99, 1, 1, false), port::ArgumentException);
    EXPECT_EQ(map->Buildings().Size(), 0);
}

TEST_F(TfMapTest, TakesAWhileToBuild) {
    // Construction takes two updates. Until then the cells are closed even though the finished
    // house can be walked through.
    Folder().Core(house_)->SetBuildInfo(2, false);
    const auto map = Load({"....", "....", "....", "...."});
    map->Build(house_, 2, 2, false);
    TestBuilding* house = map->Buildings()[0];
    EXPECT_TRUE(house->IsConstructing());
    EXPECT_FALSE(map->GetMapchip(0, 1)->CheckRoute(Dir::RIGHT));
    map->OnUpdate();
    EXPECT_TRUE(house->IsConstructing());
    map->OnUpdate();
    EXPECT_FALSE(house->IsConstructing());
    EXPECT_EQ(house->completed, TfBuilding::WorkingModes::Build);
    EXPECT_TRUE(map->GetMapchip(0, 1)->CheckRoute(Dir::RIGHT));

    // With true as the last argument the house is finished at once. The first one, on the same
    // cells, stays in the list.
    map->Build(house_, 2, 2, true);
    EXPECT_FALSE(map->Buildings()[1]->IsConstructing());
    map->Build(house_, 1, 1, false);
    const Ref<TfBuilding> cancelled = map->AllBuildings()[2];
    // Cancelling construction removes the building altogether and opens its cells again.
    cancelled->CancelWorking();
    EXPECT_TRUE(cancelled->IsDisposed);
    EXPECT_EQ(map->Buildings().Size(), 2);
    EXPECT_TRUE(map->GetMapchip(0, 0)->CheckRoute(Dir::RIGHT));
}

TEST_F(TfMapTest, MovesBuildingsAndLayers) {
    const auto map = Load({"......", "......", "......"});
    map->ground = ground_;
    map->Build(house_, 1, 1, false);
    const std::int64_t door = map->AddDoor(map->Buildings()[0], {}, {9, 0}, 1, u"");
    map->reports.clear();
    map->Replace(1, 1, 5, 2, -1);
    // The old and the new place are reported separately, not as one rectangle around both.
    EXPECT_THAT(map->reports, ElementsAre(Rect(0, 0, 2, 2), Rect(4, 1, 2, 2)));
    EXPECT_EQ(map->Buildings()[0]->Mapchip(), map->GetMapchip(5, 2));
    EXPECT_EQ(map->GetMapchip(1, 1)->GetBuilding(), nullptr);
    // A door is tied to where its building stood and doesn't move along.
    EXPECT_FALSE(map->GetDoor(door));
    // At 0,0 the house would leave the map. The throw has to come before anything moves, so it
    // still stands in column 5.
    EXPECT_THROW(map->Replace(5, 2, 0, 0, -1), port::ArgumentException);
    EXPECT_EQ(map->Buildings()[0]->xi_, 5);

    map->Build(post_, 0, 0, 3, false);
    map->reports.clear();
    const std::string layers = Layers(map->GetMapchip(0, 0));
    // The post and its ground move together, and the emptied cell gets new ground from
    // map->ground.
    map->ReplaceAll(0, 0, 2, 1);
    EXPECT_EQ(Layers(map->GetMapchip(2, 1)), layers);
    EXPECT_EQ(Layers(map->GetMapchip(0, 0)), Concat(ground_, u":0 ").ToUtf8());
    EXPECT_EQ(map->reports.back(), Rect(2, 1, 1, 1));

    map->Build(house_, 1, 2, false);
    EXPECT_THROW(map->ReplaceAll(5, 2, 0, 2), port::ArgumentException);
    EXPECT_EQ(map->Buildings().Size(), 2) << "what stands at the target stays when the move fails";
    map->ground = -1;
    map->reports.clear();
    // The target 4,1 is one of the cells that the house itself covers. Making room there must not
    // remove the very house that is moving.
    map->ReplaceAll(5, 2, 4, 1);
    EXPECT_THAT(map->reports, ElementsAre(Rect(4, 1, 2, 2), Rect(3, 0, 2, 2)));
    EXPECT_EQ(map->Buildings()[0]->Mapchip(), map->GetMapchip(4, 1));
}

TEST_F(TfMapTest, ReportsABatchOnce) {
    const auto map = Load({"........", "........", "........", "........", "........"});
    {
        const MapBatch outer(*map);
        map->Build(post_, 2, 2, false);
        const MapBatch inner(*map);
        map->Build(house_, 6, 4, false);
        EXPECT_TRUE(map->IsUpdating() && map->reports.empty());
    }
    // The inner batch ends without a report; only the outer one sends it. The post at 2,2 and the
    // house on 5,3 to 6,4 give columns 2 to 6 and rows 2 to 4, hence five by three.
    EXPECT_THAT(map->reports, ElementsAre(Rect(2, 2, 5, 3)));
    // An end too many must not disturb the count of open batches, or the batch after it would go
    // wrong.
    map->EndUpdate();  // without a beginning
    { const MapBatch empty(*map); }
    EXPECT_EQ(map->reports.back(), Rect());

    // What a report changes is reported as well.
    map->reports.clear();
    map->onChanged = [&] {
        // The change info exists only while a report runs, and it is gone again after the last
        // one.
        ASSERT_TRUE(map->GetMapChangeInfo());
        EXPECT_THAT(map->GetMapChangeInfo()->AddModels, ElementsAre(post_));
        map->Build(post_, 7, 0, false);
    };
    map->Build(post_, 0, 0, false);
    // The change made inside the report gets a report of its own instead of widening the running
    // one.
    EXPECT_THAT(map->reports, ElementsAre(Rect(0, 0, 1, 1), Rect(7, 0, 1, 1)));
    EXPECT_FALSE(map->IsUpdating() || map->GetMapChangeInfo());
}

TEST_F(TfMapTest, TellsBuildingsAboutTheirSurroundings) {
    const auto map = Load({"......", "..H...", "......"});
    TestBuilding* house = map->Buildings()[0];
    const int before = house->influences;
    map->Build(post_, 4, 1, false);
    // The house covers columns 1 and 2, so a post in column 4 is two cells away and still counts,
    // while column 5 is too far.
    EXPECT_EQ(house->influences, before + 1);
    map->Build(post_, 5, 1, false);  // too far away
    EXPECT_EQ(house->influences, before + 1);
}

TEST_F(TfMapTest, SurvivesASaveAndALoad) {
    const auto map = Load({"....#", "..H..", "....p"});
    map->Id = 6;
    map->Lot.Set(1, 0, true);
    map->Lot.Set(3, 2, true);
    map->Buildings()[0]->saved = 77;
    map->Buildings()[0]->name_ = u"名前";
    map->Buildings()[0]->SetParameter(u"a", 5);
    map->Buildings()[0]->StartWorking(TfBuilding::WorkingModes::Upgrade, 10, false);
    static_cast<TestChip*>(map->GetMapchip(3, 1))->saved = 33;
    map->AddDoor(map->Buildings()[0], {1, 2}, {3, 4}, 5, u"arg");
    map->Build(post_, 0, 2, 4, false);
    OutputStream out;
    map->SerializeLocal(out);

    const auto copy = Make<TestMap>();
    InputStream in(out.View());
    copy->DeserializeLocal(in);
    // Reading must use up exactly what was written; bytes left over would shift whatever follows
    // in a larger save.
    EXPECT_EQ(in.Available(), 0);
    // After the first stage the data is there, but the setup waits for the final steps.
    EXPECT_TRUE(copy->IsLoaded() && !copy->IsSetuped());
    StreamUtil::ExecuteFinalDeserialize();
    EXPECT_TRUE(copy->IsSetuped());
    OutputStream again;
    copy->SerializeLocal(again);
    // Saving the copy again and comparing bytes covers each stored field, including those that no
    // check below names.
    EXPECT_EQ(again.ToByteArray(), out.ToByteArray());

    EXPECT_EQ(copy->GetBuildingFromLocation(1, 0), copy->Buildings()[0]);
    EXPECT_EQ(copy->Buildings()[0]->Mapchip(), copy->GetMapchip(2, 1));
    EXPECT_EQ(copy->Doors()[0]->build_, copy->Buildings()[0]);
    EXPECT_TRUE(copy->CheckLot(3, 2));
    EXPECT_FALSE(copy->CheckLot(2, 2));
    // Routes have to agree with those of the original once the setup has run.
    EXPECT_EQ(Ways(*copy), Ways(*map));

    // No damaged save reads memory that isn't its own.
    const Bytes bytes = out.ToByteArray();
    // Flips bits in one byte at a time. Either outcome is accepted, a map or an Exception; what
    // matters is that reading ends in an orderly way.
    for (std::size_t i = 101; i < bytes.size(); i += 3) {
        Bytes damaged = bytes;
        damaged[i] ^= 0x55;
        InputStream stream{ByteView(damaged)};
        try {
            Make<TestMap>()->DeserializeLocal(stream);
        } catch (const Exception&) {
        }
    }
    // Drops the final steps that these half-read maps have queued, so that they can't run in a
    // later test.
    StreamUtil::ClearFinalDeserialize();
}

TEST_F(TfMapTest, ASaveKeepsThePlotWhateverTheHeight) {
    // The heights lie around a multiple of eight, where the number of bytes for a column of bits
    // changes.
    for (const std::size_t height : {7, 8, 9}) {
        const auto map = Load(std::vector<std::string_view>(height, "..."));
        map->Lot.Set(1, 2, true);
        OutputStream out;
        map->SerializeLocal(out);
        const auto copy = Make<TestMap>();
        InputStream in(out.View());
        copy->DeserializeLocal(in);
        StreamUtil::ClearFinalDeserialize();
        for (int yi = 0; yi < map->Height(); ++yi)
            EXPECT_EQ(copy->CheckLot(1, yi), yi == 2) << height;
    }
}

TEST_F(TfMapTest, APlotMayBeStoredAsItsFirstColumnAlone) {
    for (const std::size_t height : {7, 8, 9}) {
        const auto map = Load(std::vector<std::string_view>(height, "..."));
        const Size size(3, static_cast<int>(height));
        OutputStream out;
        StreamUtil::WriteValue<Size>(out, size);
        StreamUtil::WriteObject(out, Rect(0, 2, 1, 1));
        StreamUtil::WriteBoolean(out, false);
        // A column takes height / 8 + 1 bytes: one for 7, but two for 8 and 9, so a height of 8
        // already has a spare byte. Bit 2 stands for row 2.
        StreamUtil::WriteBytes(out, height < 8 ? Bytes{1 << 2} : Bytes{1 << 2, 0});
        InputStream in(out.View());
        map->Lot.Deserialize(in, size);
        for (int yi = 0; yi < map->Height(); ++yi)
            EXPECT_EQ(map->CheckLot(0, yi), yi == 2) << height;
    }
}

TEST_F(TfMapTest, DistrustsTheFloorsFramesAndModelsOfASave) {
    const auto map = Load({"....", "....", "...."});
    const auto load = [](const Bytes& bytes) {
        // Clears the queued steps on each way out, also when reading throws.
        const Finally forget(StreamUtil::ClearFinalDeserialize);
        auto copy = Make<TestMap>();
        InputStream in{ByteView(bytes)};
        copy->DeserializeLocal(in);
        return copy;
    };
    Bytes bytes;
    // Frames outside the range are read as 0, one case below it and one above.
    for (const int frame : {-1, 2048}) {
        map->GetMapchip(1, 1)->SetModelId(ground_, frame);
        OutputStream out;
        map->SerializeLocal(out);
        bytes = out.ToByteArray();
        EXPECT_EQ(load(bytes)->GetMapchip(1, 1)->Frame(), 0) << frame;
    }
    map->GetMapchip(2, 1)->PushLayer(999, 0);
    OutputStream unknown;
    map->SerializeLocal(unknown);
    // The layer with the unknown model is left out, and the ground below it remains.
    EXPECT_EQ(load(unknown.ToByteArray())->GetMapchip(2, 1)->Length(), 1);

    OutputStream floor;
    floor.WriteNumber(1);
    StreamUtil::WriteBoolean(floor, true);
    map->GetMapchip(0, 0)->Serialize(floor);
    // Finds the floor count by its content: the number 1, a true flag and the first chip, written
    // just as the save writes them. That way no offset has to be fixed here.
    const auto count = std::search(bytes.begin(), bytes.end(), floor.View().begin(), floor.View().end());
    ASSERT_NE(count, bytes.end());
    // The last of the four bytes of the count, so one floor turns into 127.
    count[3] = 127;
    EXPECT_THROW(load(bytes), IllegalFileException) << "before anything is made for them";
}

TEST_F(TfMapTest, MayLoseBuildingsWhileSomebodyWalksOverThem) {
    const auto map = Load({"........", ".H.H.H.H"});
    const MapBatch batch(*map);
    // Destruct shortens the list during the loop. The loop must still reach all four houses,
    // neither skipping one nor running past the end.
    for (TestBuilding* building : map->Buildings())
        map->Destruct(*building->Mapchip());
    EXPECT_EQ(map->Buildings().Size(), 0);
    EXPECT_EQ(map->GetModelMapChips(house_).Size(), 0) << "before any report";
    // Columns go from 0 to 7; typed access throws for column 8.
    EXPECT_THROW(map->Mapchip(8, 0), Exception);
}

TEST_F(TfMapTest, ForgetsABuildingWhoseRemovalFails) {
    struct Failing : CommonControl {
        void OnEvent(const Id&, int, const Parameters&) override { throw port::IOException(u"script"); }
    };
    const auto map = Load({"..", ".H"});
    TestApp app;
    app.SetCommonControl(Make<Failing>());
    // The exception from the event handler passes through Destruct to the caller. The map must let
    // go of the building all the same, or its cells and the model index would still lead to it.
    EXPECT_THROW(map->Destruct(*map->GetMapchip(1, 1)), port::IOException);
    map->OnUpdate();
    EXPECT_EQ(map->GetMapchip(0, 0)->GetBuilding(), nullptr);
    EXPECT_EQ(map->GetModelMapChips(house_).Size(), 0);
}

TEST_F(TfMapTest, KeptBuildingsNeverPointToChipsThatAreGone) {
    auto map = Load({"....", ".H.H"});
    const Ref<TfBuilding> removed = map->AllBuildings()[0];
    map->Destruct(*removed->Mapchip());
    map->OnUpdate();
    // A removed building may still ask for its chip as long as the chips of that load exist.
    EXPECT_EQ(removed->Mapchip(), map->GetMapchip(1, 1));
    map->Load(name_, u"test");
    // Loading has replaced the chips, so the old building throws instead of following a stale
    // pointer.
    EXPECT_THROW(removed->Mapchip(), Exception);

    const Ref<TfBuilding> standing = map->AllBuildings()[0];
    // Drops the map while two of its buildings are still held. They lose their Map pointer, and
    // each question that needs a chip throws.
    map = nullptr;
    EXPECT_TRUE(standing->IsDisposed);
    EXPECT_FALSE(standing->Map || removed->Map);
    EXPECT_THROW(standing->Mapchip(), Exception);
    EXPECT_THROW(standing->GetCenter(), Exception);
}

TEST_F(TfMapTest, DrawsRandomFrames) {
    ModelCore& core = AddModel({1, 1}, RouteType::Move, {-1});
    // Frames 10 and 11 have the weights 1 and 3, so about 25 and 75 of the 100 draws are to be
    // expected. The test compares the counts only roughly, since the exact numbers vary.
    core.SetEditor(0, {{10, 1}, {11, 3}}, 1);
    const auto map = Load({"..."});
    std::map<int, int> frames;
    for (int i = 0; i < 100; ++i) {
        // The 10000 in the frame is kept and only the rest is drawn: 10005 becomes 10010 or 10011.
        map->Build(core.Id(), 1, 0, 10005, true);
        ++frames[map->GetMapchip(1, 0)->Frame()];
        map->Destruct(*map->GetMapchip(1, 0));
    }
    EXPECT_EQ(frames.size(), 2);
    EXPECT_GT(frames[10011], frames[10010]);
}

TEST_F(TfMapTest, ReadsTablesOfNumbers) {
    WriteFiles();
    Write("table", {'1', ',', '2', '&', '3', ',', ' ', '4', '@', '5', ',', '6', ',', 'x'});
    // An '@' starts a new table, an '&' a new row and a comma a new number. The blank before 4 is
    // skipped, and the 'x' adds no entry, not even a zero.
    EXPECT_EQ(TfMap::LoadText(name_, u"table"), (TfMap::TextTable{{{{1, 2}, {3, 4}}, {{5, 6}}}}));
    Write("table", {'1', ',', '2', '\n'});
    EXPECT_THROW(TfMap::LoadText(name_, u"table"), Exception);
}

// --- Places --------------------------------------------------------------------------------------

TEST_F(TfMapTest, KnowsDirectionsAndDepths) {
    const auto map = Load({"..........", "..........", "..........", "..........", "..........",  //
                           "..........", "..........", "..........", "..........", ".........."});
    const struct {
        float x, y;
        int dir;
    } moves[] = {
        {16, 8, Dir::RIGHT}, {-16, -8, Dir::LEFT}, {-16, 8, Dir::DOWN}, {16, -8, Dir::UP}, {0, 0, -1}};
    for (const auto& move : moves)
        EXPECT_EQ(map->GetDirect(move.x, move.y), move.dir);
    // Agrees with ten steps of 32 across and 16 down, each about 35.8 long: 357.8 / 4 = 89.4, cut
    // to 89.
    EXPECT_EQ(map->GetMoveFrames(10, 4), 89);

    EXPECT_EQ(map->GetDepthLocation(3, 4, DepthLayer::Normal), 100);
    EXPECT_EQ(map->GetDepthLocation(3, 4, DepthLayer::Top), 110);
    // The cell is 64 wide and 32 high, so this point lies just below its upper tip. There the
    // depth is near that of the Normal layer, and 29 further down near that of Top.
    const PointF corner = PointF(map->GetCellPosition(3, 4)) + PointF(32, 1);
    EXPECT_NEAR(map->GetDepthPosition(corner), 100, 0.5);
    EXPECT_NEAR(map->GetDepthPosition(corner + PointF(0, 29)), 110, 0.7);

    const ModelCore& post = *Folder().Core(post_);
    EXPECT_EQ(map->GetAroundRect(post, 0, 0, 0, 2), Rect(0, 0, 3, 3));
    EXPECT_EQ(map->GetAroundRect(post, 0, 9, 9, 2), Rect(7, 7, 2, 2));
    // Column 0 in row 9 lies 9 * 32 to the left. Between the outermost cells are 18 steps of 32 by
    // 16, to which one cell of 64 by 32 is added.
    EXPECT_EQ(map->ViewRange(), Rect(-9 * 32, 0, 19 * 32 + 32, 18 * 16 + 32));

    for (int x = 0; x < 3; ++x) {
        for (int y = 0; y < 3; ++y) {
            // Turns the centre of each of the nine parts back into cell and part, so the two
            // conversions must be exact opposites.
            const auto [cell, part] = map->GetGridLocation(map->GetGridCenter({4, 5}, {x, y}));
            EXPECT_EQ(cell, Location(4, 5));
            EXPECT_EQ(part, Location(x, y));
        }
    }
}

TEST_F(TfMapTest, WorksInTheDiagonalView) {
    // Set before Load, so that the map is made for this view.
    setting_.view = ViewMode::Modes::Diagonal;
    setting_.depthMode = DepthModes::Plain;
    const auto map = Load({"...", "..."});
    EXPECT_EQ(map->GetDirect(3, 1), Dir::RIGHT);
    EXPECT_EQ(map->GetDirect(1, -3), Dir::UP);
    // Cells are upright rectangles of 64 by 32 here, so the point lies 5 inside column 2 and row
    // 1.
    EXPECT_EQ(map->GetMapChip(2 * 64 + 5, 32 + 5), map->GetMapchip(2, 1));
    // Dividing -1.5 by 64 and cutting off the fraction would give column 0; a point left of the
    // map must give no chip.
    EXPECT_EQ(map->GetMapChip(-1.5f, 5), nullptr);
    // Row 1 begins at 32, and the Top layer adds 63.
    EXPECT_EQ(map->GetDepthLocation(0, 1, DepthLayer::Top), 32 + 63);
}

TEST_F(TfMapTest, RaisesFloorsAndStandsWallsUp) {
    const int stage = AddModel({1, 1}, RouteType::Move).Id();
    const int carpet = AddModel({1, 1}, RouteType::Move, {-1}).Id();
    Structure(stage).frames[0].height = Grid<int>(1, 1, 8);
    // One entry more each way than the model has cells, because walls stand on the lines between
    // them. The Left of column 1 is thus the right side of the only cell.
    Grid<FrameSet::Walls> walls(2, 2);
    walls[0][1].Left = true;
    Structure(carpet).frames[0].borders = walls;
    Structure(carpet).frames[0].height = Grid<int>(1, 1, 3);
    legend_['s'] = {{carpet, 0}, {stage, 0}};
    legend_['c'] = {{carpet, 0}};
    const auto map = Load({"sc.", "..."});
    // The floor height adds up the layers: 8 of the stage and 3 of the carpet.
    EXPECT_EQ(map->GetMapchip(0, 0)->GetFloorHeight(), 11);
    EXPECT_EQ(map->GetMapchip(0, 0)->GetGroundHeight(), 3);
    EXPECT_EQ(map->GetMapchip(1, 0)->GetGroundHeight(), 3);
    // Both cells see the same wall, one on its right and one on its left.
    EXPECT_TRUE(map->GetMapchip(1, 0)->GetBorder(Dir::RIGHT) && map->GetMapchip(2, 0)->GetBorder(Dir::LEFT));
    EXPECT_FALSE(map->GetMapchip(0, 1)->GetBorder(Dir::DOWN));
    // Row 1 is the last, so no cell below can hold this wall; the call just has to return.
    map->GetMapchip(0, 1)->SetBorder(Dir::DOWN, true);

    // A touch means the raised floor that covers the cell behind it.
    const PointF seen = PointF(map->GetCellCenter(0, 0)) - PointF(0, 11);
    EXPECT_EQ(map->GetCell(seen, true), map->GetMapchip(0, 0));
    // Replaces both carpets, so that after the reset no layer is left that asks for a wall.
    map->Build(ground_, 0, 0, false);
    map->Build(ground_, 1, 0, false);
    map->ResetMapchipBorder();
    EXPECT_FALSE(map->GetMapchip(2, 0)->GetBorder(Dir::LEFT));
}

TEST_F(TfMapTest, KeepsTheWallsAndDepthsOfNeighbours) {
    const int hall = AddHouse({2, 2}).Id();
    Grid<FrameSet::Walls> walls(3, 3);
    // The second and third wall stand on the far lines of the hall, in column 2 and row 2. They
    // therefore belong to cells 3,1 and 1,2, which the hall doesn't cover.
    walls[0][0].Left = walls[1][2].Left = walls[2][0].Top = true;
    Structure(hall).frames[0].borders = walls;
    legend_['B'] = {{hall, 0}, {ground_, 0}};
    const auto map = Load({"....",  //
                           "..B.",  //
                           "...."});
    // Left and upper walls are enough here, because a right or lower wall is the left or upper one
    // of the next cell.
    const auto look = [&] {
        std::vector<int> values;
        for (const TfMapChip* chip : map->GetMapchips())
            values.insert(values.end(), {chip->GetBorder(Dir::LEFT), chip->GetBorder(Dir::UP),
                                         chip->Depth.Left, chip->Depth.Right});
        return values;
    };
    const std::vector<int> before = look();
    EXPECT_TRUE(map->GetMapchip(2, 1)->GetBorder(Dir::RIGHT) && map->GetMapchip(1, 1)->GetBorder(Dir::DOWN));
    EXPECT_FALSE(map->GetMapchip(1, 0)->Depth.IsEmpty());
    // Building on these cells refreshes them. The walls that the hall put there, and its depths,
    // have to come back unchanged.
    for (const Location& cell : {Location(3, 1), Location(1, 2), Location(1, 0)})
        map->Build(post_, cell.Xi, cell.Yi, 0, true);
    EXPECT_EQ(look(), before);

    // With the hall gone, the walls it had set in neighbouring cells must go as well.
    map->Destruct(*map->GetMapchip(2, 1));
    for (const TfMapChip* chip : map->GetMapchips())
        EXPECT_FALSE(chip->GetBorder(Dir::LEFT) || chip->GetBorder(Dir::UP) || !chip->Depth.IsEmpty());
}

TEST_F(TfMapTest, MeasuresDoors) {
    const auto map = Load({".."});
    EXPECT_EQ(map->AddDoor(nullptr, {0, 0}, {10, 0}, 4, u"a"), 0);
    const Door& door = *map->GetDoor(0);
    EXPECT_EQ(door.center_, PointF(5, 0));
    EXPECT_EQ(door.radius_, 15);
    // The corners lie half the width of 4 to each side of the line.
    EXPECT_THAT(door.area_, ElementsAre(PointF(0, -2), PointF(0, 2), PointF(10, 2), PointF(10, -2)));
    EXPECT_EQ(map->AddDoor(nullptr, {3, 3}, {3, 3}, 4, u""), 1);
    // Both ends are the same point, so the line has no direction to measure the width across. The
    // corners fall on that point.
    EXPECT_EQ(map->GetDoor(1)->area_[0], PointF(3, 3));
    const Ref<Door> first = map->GetDoor(0);
    map->RemoveDoor(0);
    // Ids aren't moved up: door 1 keeps its number after door 0 is gone.
    EXPECT_TRUE(first->IsDispose && !map->GetDoor(0) && map->GetDoor(1));
}

TEST_F(TfMapTest, ForgetsABuildingThatGoesWhileItIsSetUp) {
    struct Clearing : TestMap {
        // Removes the first house while Load is still at work. What Load does afterwards must not
        // bring it back into the model index.
        void OnSetup(int /*stage*/) override { Destruct(*GetMapchip(1, 1)); }
    };
    WriteFiles();
    WriteMap("test", {"....", ".H.H"});
    const auto map = Make<Clearing>();
    map->Load(name_, u"test");
    map->OnUpdate();
    // Only the second house is left, and the index and the list of buildings agree on it.
    EXPECT_THAT(map->GetModelMapChips(house_).Copy(), ElementsAre(map->Buildings()[0]));
}

TEST_F(TfMapTest, TellsItsChipsOfTheLayersThatAMoveTakesAway) {
    // Counts the calls that the map makes for each layer it takes away, then passes them on to the
    // base class.
    struct Chip : TfMapChip {
        int destructed = 0;
        void DestructEnd(bool dust) override {
            ++destructed;
            TfMapChip::DestructEnd(dust);
        }
    };
    WriteFiles();
    WriteMap("test", {"p.."});
    struct Map : TfMapOf<Chip, TestBuilding, TestModel> {
        Text ClassName() const override { return u"Map"; }
    };
    const auto map = Make<Map>();
    map->Load(name_, u"test");
    map->ReplaceAll(0, 0, 2, 0);
    // The source loses the post and its ground, two layers; the target loses the one ground layer
    // that makes room for them.
    EXPECT_EQ(map->Mapchip(0, 0)->destructed, 2);
    EXPECT_EQ(map->Mapchip(2, 0)->destructed, 1);
}

}  // namespace
}  // namespace tarvex::framework
