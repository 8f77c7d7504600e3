/*
 * Checks the rules that tie rows of the loaded tables to each other, to the packed pictures and
 * maps, and to the ids that the game's code relies on. CheckRelations runs the groups one after
 * another on a shared Checker, which collects the problems and holds what scripts give. Most
 * groups walk a table and state what must hold for a row, with its column and the expected value.
 * The records in Data must be loaded before, and the scripts gone through, because CheckReachable
 * reads the ids and opcodes noted from them. A missing row ends only the group that stumbled on
 * it.
 */
#include "base/resources/Seb.h"
#include "game/data/ScriptType.h"
#include "game/shell/Util.h"
#include "resid/chip.h"
#include "tools/check_content/Checker.h"

namespace game::check {
namespace {

// True as soon as one element passes, so an empty list or table gives false. The test may have
// side effects, as in CheckFirstPeople, because it is not called again after the first success.
template <class Rows, class Test>
bool Any(const Rows& rows, Test test) {
    return std::ranges::any_of(rows, test);
}

template <class List>
bool Holds(const List& list, int value) {
    return IListExtension::IndexOf(list, value) >= 0;
}

// The tables write -1 for "none". 0 is a real row number, so a test for non-zero would be wrong
// here.
bool IsSet(int id) {
    return id != -1;
}

/// -1 stands only at the end.
bool SetOnesFirst(const std::vector<int>& list) {
    // {3, 5, -1} passes and {3, -1, 5} fails. An empty list passes, and so does one of -1 only, so
    // callers that need a first entry test for it themselves.
    return std::ranges::is_partitioned(list, IsSet);
}

// Every bit of `flags` must be there: with flags 3, a row with 1 fails and a row with 7 passes.
// With flags 0 any row passes, which CheckFixedModels uses for "no demand".
bool HasBoth(const AnyRow& row, int flags) {
    return (row.flag_ & flags) == flags;
}

// --- A new game --------------------------------------------------------------------------------------------

bool Sells(const ChipModel& model, const ProductData& product) {
    // The shelf's temperatures are bits, and the product's temperature is the number of one: with
    // flags 2, temperature 1 gives 2 >> 1 & 1 = 1 and fits, while temperature 0 does not.
    return Holds(model.sellProductType_, product.type_) &&
           (model.flag_temperature_ >> product.temperature_ & 1) != 0;
}

// What must be there from the first day on. These tables need at least one row with the flag,
// wherever it stands; an empty slot among the records is passed over.
void CheckStart(Checker& c) {
    for (const Text& table :
         {Text(u"Area"), Text(u"Promote"), Text(u"Type"), Text(u"AnnualSales"), Text(u"Umbrella")})
        c.Expect(Any(Checker::Table(table).Records(), [](const auto& row) { return row && row->Check(1); }),
                 table, u"a row with flag 1");
    // Here it is row 0 itself that needs the flag, so another row with it doesn't help. If there
    // is no row 0, nothing is reported at this point.
    for (const Text& table : {Text(u"Layout"), Text(u"ClerkUniform"), Text(u"RegiEquipment")}) {
        if (const AnyRow* first = Checker::Table(table).Find(0))
            c.Expect(first->Check(1), *first, u"@flag", u"1: a new game begins with it");
    }
    // Once a row without the flag has come, no later row may have it.
    c.Expect(
        std::ranges::is_partitioned(Data::clerkUniformData,
                                    [](const AnyRow& row) { return row.Check(ClerkUniformData::FLAG_INIT); }),
        u"ClerkUniform", u"the offered ones first");
    for (const MenuData& menu : Data::menuData) {
        if (menu.id_ <= MenuData::SYSTEM || menu.id_ == MenuData::SAVE)
            c.Expect(menu.Check(MenuData::FLAG_INIT), menu, u"@flag", u"1");
        // The opposite of the test above: a flag here would open negotiating before the script
        // does.
        if (menu.id_ == MenuData::ALLIANCE)
            c.Expect(!menu.Check(MenuData::FLAG_INIT), menu, u"@flag",
                     u"0: only a script's 31 allows negotiating");
        c.ExpectFrame(menu, u"iconFrame", u"uisozai", menu.seb_, menu.iconFrame_);
    }
    // Both searches are nested so that one and the same shelf is a first one and sells a first
    // product. Two separate tests would pass with a first shelf that has nothing to put on it.
    c.Expect(Any(Data::chipModel,
                 [](const ChipModel& shelf) {
                     return shelf.type_ == ChipModel::TYPE_SHELF && shelf.Check(ChipModel::FLAG_INIT) &&
                            Any(Data::productData, [&](const ProductData& product) {
                                return product.Check(ProductData::FLAG_INIT) && Sells(shelf, product);
                            });
                 }),
             u"chips", u"a first shelf that sells one of the first products");
}

// Makes sure that the people a new game needs exist: customers who can come, a driver, and staff
// for the four shifts.
void CheckFirstPeople(Checker& c) {
    const auto isFirst = [](const CustomerData& customer) {
        return HasBoth(customer, CustomerData::FLAG_ENABLE | CustomerData::FLAG_INIT);
    };
    c.Expect(std::ranges::count_if(Data::customerData, isFirst) >= 2, u"Customer",
             u"two customers with flags 1 and 2");
    // An area of -1 ties the customer to none. The job must also have a rate above 0 somewhere in
    // its list, or this customer would count without ever being drawn.
    c.Expect(Any(Data::customerData,
                 [&](const CustomerData& customer) {
                     return isFirst(customer) && customer.area_ == -1 &&
                            Any(Data::jobData[customer.baseJob_].appearRate_,
                                [](int rate) { return rate > 0; });
                 }),
             u"Customer", u"a first customer who comes to any area");
    // This looks at all customers, not only at the first ones.
    c.Expect(Any(Data::customerData,
                 [](const CustomerData& customer) {
                     return customer.age_ == CustomerData::AGE_ADULT ||
                            customer.age_ == CustomerData::AGE_ELDER;
                 }),
             u"Customer", u"somebody old enough to drive");

    std::set<int> taken;  // each shift takes the first clerk who can work it
    for (int shift = 0; shift < 4; shift++) {
        // The shift flags are four neighbouring bits that begin with the night's, so moving that
        // bit left by 0 to 3 gives each in turn. The clerk needs it together with both first
        // flags.
        const int flags =
            ClerkData::FLAG_INIT | ClerkData::FLAG_INIT_IN_CONTRACT | ClerkData::FLAG_SHIFT_NIGHT << shift;
        // The insertion fails for a clerk who is taken, and the search goes on. If one clerk can
        // work shifts 0 and 1, shift 0 takes them and shift 1 needs somebody else. The flags are
        // tested first, so that a clerk who doesn't fit is not marked as taken.
        c.Expect(Any(Data::clerkData,
                     [&](const ClerkData& clerk) {
                         return HasBoth(clerk, flags) && taken.insert(clerk.id_).second;
                     }),
                 u"Clerk", Concat(u"a first clerk of its own for shift ", shift));
    }
}

// --- All can be found --------------------------------------------------------------------------------------

/// Without its first flag and a script that gives it, a row needs `otherwise`.
template <class Row, class Test>
void ExpectFound(Checker& c, TableView<Row> rows, Test otherwise) {
    // The three ways are tried in this order, and `otherwise` is asked only when the first two
    // fail. The ids given are kept by table name, so NoteRewards must use the same names as NameOf
    // returns.
    for (const Row& row : rows)
        c.Expect(
            row.Check(Row::FLAG_INIT) || c.given[Checker::NameOf(row)].contains(row.id_) || otherwise(row),
            row, u"@flag", u"something that lets the player find it");
}

// Adds the prizes of contests, achievements and presents to what scripts give, so it must run
// before the first ExpectFound. An unset prize goes in as -1, which does no harm as long as no row
// has that id.
void NoteRewards(Checker& c) {
    for (const CompeData& contest : Data::compeData) {
        c.given[u"Product"].insert(contest.specialIdeaRewardId_);
        // A contest names a prize row, and that row names the model or the equipment. The unused
        // one of the two is -1.
        c.given[u"chips"].insert(Data::compeRewardData[contest.rewardId_].winReward_ChipId_);
        c.given[u"RegiEquipment"].insert(Data::compeRewardData[contest.rewardId_].winReward_RegiId_);
    }
    for (const AchievementData& achievement : Data::achievementData) {
        // The kind of reward decides which field holds the id: rewardId_ for a customer,
        // reward_chipId_ for a model.
        if (achievement.reward_type_ == AchievementData::REWARD_TYPE_CUSTOMER)
            c.given[u"Customer"].insert(achievement.rewardId_);
        if (achievement.reward_type_ == AchievementData::REWARD_TYPE_CHIPMODEL)
            c.given[u"chips"].insert(achievement.reward_chipId_);
    }
    for (const PresentData& present : Data::presentData) {
        if (present.type_ == PresentData::ITEM) c.given[u"Item"].insert(present.item_);
    }
}

void CheckReachable(Checker& c) {
    // Without the events it isn't known what scripts give, and rows that only a script unlocks
    // would be reported for no reason.
    if (!c.IsLoaded(u"Event")) return;
    NoteRewards(c);
    // For tables whose rows have no other way in than the first flag, a script or a reward.
    const auto never = [](const AnyRow&) { return false; };
    ExpectFound(c, Data::areaData, never);
    ExpectFound(c, Data::regiEquipmentData, never);
    ExpectFound(c, Data::promoteData, never);
    ExpectFound(c, Data::layoutData, never);
    ExpectFound(c, Data::clerkData, never);
    // A model outside the build menu's categories needs no way to be found; any other may be
    // bought at some rank.
    ExpectFound(c, Data::chipModel, [](const ChipModel& model) {
        return model.category_ == ChipModel::CATEGORY_CATEGORY_OTHER || IsSet(model.buyable_rank_);
    });
    ExpectFound(c, Data::menuData,
                [](const MenuData& menu) { return menu.category_ >= MenuData::CATEGORY_OTHER; });
    // Only types for product ideas have to be found.
    ExpectFound(c, Data::typeData,
                [](const TypeData& type) { return type.ideaCategory_ != TypeData::IDEA_CATEGORY_PRODUCT; });
    // The level is one that raising the type can reach. With three costs in levelUp_cost_, levels
    // 0 to 3 pass: level 0 needs no payment and each cost adds one. A level of -1 fails and leaves
    // only the flag or a gift.
    ExpectFound(c, Data::productData, [](const ProductData& product) {
        return product.type_level_ >= 0 &&
               product.type_level_ <= std::ssize(Data::typeData[product.type_].levelUp_cost_);
    });
    // Either a ranking row hands it out, or it is the sample of a product, whose link back is
    // tested in CheckItems.
    ExpectFound(c, Data::itemData, [](const ItemData& item) {
        return Data::rankingData.Find(item.requireRank_) || IsSet(item.product_);
    });
    // In this table and the next two, a row that isn't enabled never has to be found.
    ExpectFound(c, Data::customerGroupData,
                [](const AnyRow& row) { return !row.Check(CustomerGroupData::FLG_ENABLE); });
    ExpectFound(c, Data::customerData, [](const CustomerData& row) {
        return !row.Check(CustomerData::FLAG_ENABLE) || !row.discoverTermsScript_.empty();
    });
    ExpectFound(c, Data::regularRewardData, [](const RegularRewardData& row) {
        return !row.Check(RegularRewardData::FLAG_ENABLE) || !row.termsScript_.empty();
    });
    // Either terms of its own or an area where it appears is enough for a partner.
    ExpectFound(c, Data::allianceData,
                [](const AllianceData& row) { return !row.termsScript_.empty() || IsSet(row.appearArea_); });
    ExpectFound(c, Data::annualSalesData,
                [](const AnnualSalesData& row) { return !row.termsScript_.empty(); });

    // These actions unlock no row of a table, so ExpectFound can't cover them. At least one script
    // must use each.
    for (const ScriptType action :
         {ScriptType::MiniGameEnable, ScriptType::MiniGame2Enable, ScriptType::ExpandStore})
        c.Expect(c.actionsUsed.contains(static_cast<int>(action)), u"Event",
                 Concat(u"some script with opcode ", static_cast<int>(action)));
    // Only the forms named here depend on a script. For any other name the count is 0 and the row
    // passes.
    for (const SubFormData& form : Data::subFormData) {
        static constexpr Text kScriptsOnly[] = {u"PrTime",     u"Ending",      u"NewOpen",
                                                u"Nomination", u"NewsArrival", u"Review"};
        c.Expect(
            std::ranges::count(kScriptsOnly, form.formName_) == 0 || c.given[u"SubForm"].contains(form.id_),
            form, u"formName", u"a script that opens it");
    }
}

// --- The store ---------------------------------------------------------------------------------------------

void CheckFixedModels(Checker& c) {
    using M = ChipModel;
    constexpr int kAnyType = -2;
    // Ranges of ids that the code uses by name, with both ends included; a single id stands as
    // first and last. Type and flags hold for the whole range, and flags 0 asks for none.
    const struct {
        int first, last, type, flags;
    } fixed[] = {
        {M::ID_WALL_DOWN_1, M::ID_WALL_RIGHT_2, M::TYPE_WALL, M::FLAG_INDOOR},
        {M::ID_COUNTER_END, M::ID_COUNTER_OPEN_END, M::TYPE_REGISTER, 0},
        {M::ID_LESS_DISPOSAL, M::ID_LESS_DISPOSAL, kAnyType, 0},
        {M::ID_INDOOR_TRASH_CAN, M::ID_INDOOR_TRASH_CAN, kAnyType, M::FLAG_INDOOR},
        {M::ID_2MASK_REGISTER, M::ID_2MASK_REGISTER, M::TYPE_REGISTER, 0},
        {M::ID_SIGNBOARD, M::ID_OUTDOOR_TRASH_CAN, kAnyType, 0},
        {M::ID_FENCE_1, M::ID_FENCE_4, kAnyType, 0},
        {M::ID_STREETLIGHT2, M::ID_STREETLIGHT2, kAnyType, 0},
        {M::ID_SPAWN_IN, M::ID_SPAWN_IN, M::TYPE_SPAWN_IN, 0},
        {M::ID_SPAWN_OUT, M::ID_SPAWN_OUT, M::TYPE_SPAWN_OUT, 0},
        {M::ID_RIVAL_REGISTER_MARK, M::ID_VEHICLE_STOP, kAnyType, 0},
        {M::ID_EXPAND_FLOOR_LV1, M::ID_EXPAND_FLOOR_LV4, M::TYPE_EXPAND_POINT, 0},
        {M::ID_RIVAL_FLOOR_CLOSE, M::ID_RIVAL_FLOOR_CLOSE, M::TYPE_FLOOR, 0},
        {M::ID_RIVAL_CENTER_COUNTER, M::ID_RIVAL_CENTER_COUNTER, M::TYPE_REGISTER, 0},
        {M::ID_RIVAL_EXPAND_FLOOR_LV1, M::ID_RIVAL_EXPAND_FLOOR_LV4, M::TYPE_EXPAND_POINT, M::FLAG_RIVAL},
    };
    for (const auto& [first, last, type, flags] : fixed) {
        for (int id = first; id <= last; id++) {
            const M* model = Data::chipModel.Find(id);
            // Expect returns whether the condition held. The row must exist before its type and
            // flags can be read.
            if (!c.Expect(model, u"chips", Concat(u"a row ", id))) continue;
            c.Expect(type == kAnyType || model->type_ == type, *model, u"type", ToText(type));
            c.Expect(HasBoth(*model, flags), *model, u"@flag", Concat(u"the flag ", flags));
        }
    }
    // The two loops test both directions: each model of models.txt has a row of the same size, and
    // each row has its line there. A new model therefore needs both entries.
    for (const auto& [id, size] : c.content.modelSizes) {
        const M* model = Data::chipModel.Find(id);
        if (c.Expect(model, u"chips", Concat(u"a row ", id, u", which maps/models.txt has")))
            c.Expect(Size(model->sizeWidth_, model->sizeHeight_) == size, *model, u"sizeWidth",
                     Concat(size.Width, u"x", size.Height, u" as in maps/models.txt"));
    }
    for (const M& model : Data::chipModel)
        c.Expect(c.content.modelSizes.contains(model.id_), model, u"@id", u"its line in maps/models.txt");
}

// Tests that the model's sheet has the frames and layers that drawing will ask for. Without a
// sheet there is nothing to measure, so it stops early.
void CheckModelPictures(Checker& c, const ChipModel& model) {
    const Content::Sheet* sheet = c.FindSheet(u"chip", model.seb_);
    if (!sheet) return;
    // The frames for stock follow each starting frame, so the last one needed lies 3 further on: a
    // shelf that starts at frame 4 needs frame 7.
    const int stockFrames = model.Check(ChipModel::FLAG_DRAW_STOCK) ? 3 : 0;
    // A frame number may carry a flip mark, which must come off before the number is compared with
    // the length of the sheet.
    const auto plain = Seb::GetRemoveFlipFrame;
    c.ExpectFrame(model, u"frame", u"chip", model.seb_, plain(model.frame_));
    // A model without rotation is treated as having one direction, its plain frame, and three
    // unset ones. Unset directions are skipped.
    for (const int start : model.rotation_ ? model.rotation_->Frames : std::array{model.frame_, -1, -1, -1}) {
        if (IsSet(start)) c.ExpectFrame(model, u"rotation", u"chip", model.seb_, plain(start) + stockFrames);
    }
    // The four seasons share the sheet equally: 8 frames give 2 each, while 10 can't be divided.
    if (model.Check(ChipModel::FLAG_SEASONCHANGE))
        c.Expect(sheet->frames % 4 == 0, model, u"seb", u"as many frames for each season");
    // Three seats, for example, need 4 layers: one for the model and three for the seats.
    if (model.proc_id_ == ChipModel::CHIP_USESPACE_EAT)
        c.Expect(sheet->layers >= 2 && sheet->layers <= 5, model, u"seb",
                 u"a layer for the model and one for each of 1 to 4 seats");
}

void CheckShelf(Checker& c, const ChipModel& shelf) {
    c.Expect(shelf.proc_id_ == ChipModel::CHIP_USESPACE_BUYITEM, shelf, u"proc_id", u"0 for a shelf");
    // The shelf type is used as a row number just below, so an unset one must end the check here.
    if (!c.Expect(IsSet(shelf.shelfType_), shelf, u"shelfType", u"a row for a shelf")) return;
    const int temperature = Data::shelfTypeData[shelf.shelfType_].temperature_;
    // The frame is -1 unless exactly one temperature is set. If the shelf type names a
    // temperature, it must be the same one; a type with -1 accepts any single temperature.
    c.Expect(IsSet(shelf.GetShelfTempSebFrame()) &&
                 (!IsSet(temperature) || shelf.GetShelfTempSebFrame() == temperature),
             shelf, u"flag_temperature", u"one bit, that of its shelf type");
    // {4, 7, -1} with sellTypeNum 2 passes, and with 3 it fails because the last one would be
    // unset. Fewer than the listed types is allowed.
    c.Expect(SetOnesFirst(shelf.sellProductType_) &&
                 shelf.sellTypeNum_ <= std::ranges::count_if(shelf.sellProductType_, IsSet),
             shelf, u"sellProductType", u"sellTypeNum types, then -1");
}

void CheckModels(Checker& c) {
    using M = ChipModel;
    // Types whose picture changes while the game runs. They need the flag for moving parts and the
    // one for buildings.
    constexpr std::array kMoving{M::TYPE_ENTRANCE_FRONT, M::TYPE_ENTRANCE_SIDE, M::TYPE_SHELF,
                                 M::TYPE_REGISTER,       M::TYPE_BREAK_ROOM,    M::TYPE_TOILET};
    for (const M& model : Data::chipModel) {
        CheckModelPictures(c, model);
        // A model is used if people do something at it, and listed if the build menu shows it. The
        // rules below depend on these two rather than on the type alone.
        const bool isUsed = model.proc_id_ != M::CHIP_USESPACE_NONE,
                   isListed = model.category_ != M::CATEGORY_CATEGORY_OTHER;
        if (model.type_ == M::TYPE_SHELF) CheckShelf(c, model);
        if (model.type_ == M::TYPE_REGISTER)
            c.Expect(model.proc_id_ == M::CHIP_USESPACE_USE_REGI, model, u"proc_id", u"2 for a register");
        if (model.type_ == M::TYPE_TOILET)
            c.Expect(model.proc_id_ == M::CHIP_USESPACE_TOILET, model, u"proc_id", u"4 for a toilet");
        if (model.proc_id_ == M::CHIP_USESPACE_USE)
            c.Expect(IsSet(model.motion_id_), model, u"motion_id", u"a motion for its use");
        // Floors join the list only indoors, where litter can lie on them.
        if (Holds(kMoving, model.type_) || (model.type_ == M::TYPE_FLOOR && model.Check(M::FLAG_INDOOR)))
            c.Expect(model.Check(M::FLAG_DYNAMIC), model, u"@flag",
                     u"8192, or doors, stock and litter aren't drawn");
        if (isUsed || Holds(kMoving, model.type_))
            c.Expect(model.Check(M::FLAG_BUILDING), model, u"@flag", u"512: it stands as a building");
        if (isUsed) c.Expect(model.sizeWidth_ <= 4, model, u"sizeWidth", u"1 to 4 for what is used");
        // Every entry counts, not just the first: a single 0 in the list is reported.
        if (isUsed)
            c.Expect(std::ranges::none_of(model.requireUseNum_, [](int uses) { return uses < 1; }), model,
                     u"requireUseNum", u"at least 1");
        if (isListed) c.Expect(IsSet(model.thumbnail_), model, u"thumbnail", u"a picture for the build menu");
    }
}

// Checks the frames that layouts, shelf types and equipment pick from sheets belonging to fixed
// models.
void CheckLooks(Checker& c) {
    const auto sheetOf = [](int model) { return Data::chipModel[model].seb_; };
    for (const LayoutData& layout : Data::layoutData) {
        c.Expect(Data::chipModel[layout.default_floorId_].type_ == ChipModel::TYPE_FLOOR, layout,
                 u"default_floorId", u"a floor");
        c.ExpectFrame(layout, u"signBoardSebFrame", u"chip", sheetOf(ChipModel::ID_SIGNBOARD),
                      layout.signBoardSebFrame_);
        // The frame after the named one is needed as well: with 3 in the table, the sheet must
        // reach frame 4.
        c.ExpectFrame(layout, u"streetlightSebFrame", u"chip", sheetOf(ChipModel::ID_STREETLIGHT2),
                      layout.streetlightSebFrame_ + 1);
    }
    for (const ShelfTypeData& type : Data::shelfTypeData) {
        // A look is drawn from two sheets, so its frame must exist in both. A look with -1 has no
        // picture.
        for (const ShelfTypeData::Look& look : type.Looks()) {
            if (!IsSet(look.frame)) continue;
            c.ExpectFrame(type, u"@id", u"chip", sheetOf(ChipModel::ID_2MASK_REGISTER), look.frame);
            c.ExpectFrame(type, u"@id", u"chip", Res::RESCHIP_SEB::REJI, look.frame);
        }
    }
    for (const RegiEquipmentData& equipment : Data::regiEquipmentData) {
        c.ExpectFrame(equipment, u"equipFrame", u"chip", equipment.seb_, equipment.equipFrame_);
        // Comparing the two answers tests both directions: the plain register has no shelf type,
        // and all other equipment has one.
        c.Expect(IsSet(equipment.shelfTypeId_) == (equipment.id_ != RegiEquipmentData::REGISTER), equipment,
                 u"shelfTypeId", u"-1 in row 0, and only there");
    }
    for (const ShelfGradeData& grade : Data::shelfGradeData) {
        // There is no lower row for row 0, nor after a gap in the ids. In both cases the row must
        // ask for 0, so with ids 0, 1 and 3, row 3 is reported if it asks for more. Both figures
        // must rise strictly.
        const ShelfGradeData* lower = Data::shelfGradeData.Find(grade.id_ - 1);
        c.Expect(lower ? grade.charmRequire_ > lower->charmRequire_ &&
                             grade.qualityRequire_ > lower->qualityRequire_
                       : grade.charmRequire_ == 0 && grade.qualityRequire_ == 0,
                 grade, u"charmRequire", u"rows that ascend from 0");
    }
}

void CheckAreas(Checker& c) {
    for (const AreaData& area : Data::areaData) {
        // Names are compared in lower case, so capitals in the table don't matter.
        c.Expect(c.content.maps.contains(area.mapName_.ToLower()), area, u"mapName",
                 u"a map of content/maps");
        c.Expect(!IsSet(area.rival_) || area.annualSales_ > 0, area, u"annualSales",
                 u"a goal where there is a rival");
        // Equal figures fail too, since the first must be truly smaller.
        c.Expect(port::At(area.rival_sales_, 0) < port::At(area.rival_sales_, 1), area, u"rival_sales",
                 u"the least below the most");
        // Compares the lists pair by pair, and lists of different length are unequal as well: {1,
        // 2} with {1, 3} passes, but {1, 2} with {5} fails.
        c.Expect(std::ranges::equal(area.appearNumMin_, area.appearNumMax_, std::less_equal()), area,
                 u"appearNumMax", u"at least appearNumMin");
    }
}

// --- Products and people -----------------------------------------------------------------------------------

void CheckProducts(Checker& c) {
    for (const TypeData& type : Data::typeData) {
        const bool isFacility =
            type.id_ == TypeData::OUTDOOR_FACILITY || type.id_ == TypeData::INDOOR_FACILITY;
        c.Expect(type.ideaCategory_ == (isFacility ? 1 : 0), type, u"ideaCategory",
                 u"1 in rows 17 and 18 only");
        c.ExpectFrame(type, u"iconFrame", u"icon", type.seb_, type.iconFrame_);
    }
    for (const ProductData& product : Data::productData) {
        // Rivals' models don't count, because the player can't place them. A product may be sold
        // from a shelf or from equipment on the counter.
        const bool onShelf = Any(Data::chipModel, [&](const ChipModel& model) {
            return !model.Check(ChipModel::FLAG_RIVAL) && Sells(model, product);
        });
        const bool onCounter = Any(Data::regiEquipmentData, [&](const RegiEquipmentData& e) {
            return Holds(e.sellProductType_, product.type_);
        });
        // If the models were not loaded, no shelf could be found and nearly every product would be
        // reported, so the test is passed over.
        c.Expect(onShelf || onCounter || !c.IsLoaded(u"chips"), product, u"temperature",
                 u"a shelf for its type and temperature");
        c.Expect(product.type_ != TypeData::UMBREALLA || IsSet(product.umbrellaId_), product, u"umbrellaId",
                 u"a row for an umbrella");
        if (!IsSet(product.soldReward_)) continue;
        // The sample must point back to the product. CheckItems tests the same link from the
        // item's side, so a change to one table needs the other.
        c.Expect(Data::itemData[product.soldReward_].product_ == product.id_, product, u"soldReward",
                 u"a sample of this product");
        const std::vector<int>& counts = product.rewardSoldRequire_;
        // Only the part before the first -1 has to ascend, since the closing -1 would break the
        // order: {10, 50, -1} is tested as 10, 50. Equal neighbours pass. The list is known to
        // have an entry before the first is read.
        c.Expect(SetOnesFirst(counts) && !counts.empty() && IsSet(counts[0]) &&
                     std::is_sorted(counts.begin(), std::ranges::find(counts, -1)),
                 product, u"rewardSoldRequire", u"ascending counts, with -1 only at the end");
    }
    for (const SubTypeData& kind : Data::subTypeData) {
        // A kind whose rates are all 0 never comes up as a demand, so it needs no row in the other
        // table.
        const bool canOccur = Any(kind.demandOccureRateSeason_, [](int rate) { return rate > 0; }) ||
                              Any(kind.demandOccureRateTiimeZone_, [](int rate) { return rate > 0; });
        c.Expect(!canOccur || Any(Data::demandData,
                                  [&](const DemandData& demand) { return demand.subType_ == kind.id_; }),
                 kind, u"demandOccureRateSeason", u"its row in Demand.txt");
    }
    for (const SpRackData& rack : Data::spRackData) {
        // Counts how many of the three lists have any entry; exactly one must.
        const int lists =
            Any(rack.productId_, IsSet) + Any(rack.typeId_, IsSet) + Any(rack.subTypeId_, IsSet);
        // Products must fill the whole list, while for types and sub-types the first entry is
        // enough. {5, -1, 8} as products therefore fails, and {5, -1} as types passes.
        c.Expect(lists == 1 && (std::ranges::all_of(rack.productId_, IsSet) ||
                                IsSet(port::At(rack.typeId_, 0)) || IsSet(port::At(rack.subTypeId_, 0))),
                 rack, u"productId", u"three products, or types, or sub-types from the first entry on");
    }
}

void CheckItems(Checker& c) {
    using Kind = ItemData::ITEMTYPE;
    for (const ItemData& item : Data::itemData) {
        const bool isSample = item.itemType_ == Kind::FOR_CUSTOMER;
        // In the first rows the number of the row is also its type. Later rows must have a higher
        // type, so that money and ideas exist only once.
        c.Expect(item.id_ <= ItemData::IDEA ? item.itemType_ == item.id_ : item.itemType_ > Kind::IDEA, item,
                 u"itemType", u"0 in row 0 and 1 in row 1 only");
        if (item.id_ == ItemData::MONEY || item.itemType_ == Kind::FOR_PRODUCT)
            c.Expect(item.addLevel_ >= 1, item, u"addLevel", u"at least 1");
        if (item.itemType_ == Kind::FOR_PRODUCT)
            c.Expect(IsSet(item.productType_), item, u"productType", u"a type");
        // The other half of the link tested in CheckProducts: the product that this sample belongs
        // to must name it as its reward.
        if (IsSet(item.product_))
            c.Expect(isSample && Data::productData[item.product_].soldReward_ == item.id_, item, u"product",
                     u"the product whose soldReward this sample is");
        // Entries of 0 or less don't count as effects. A sample with two effects fails just like
        // one without any.
        if (isSample)
            c.Expect(std::ranges::count_if(item.CustomerParams(), [](int value) { return value > 0; }) == 1,
                     item, u"appearRateAdd", u"exactly one effect");
    }
    for (const PresentData& present : Data::presentData)
        c.Expect(present.type_ != PresentData::ITEM || IsSet(present.item_), present, u"item", u"an item");
}

void CheckCustomers(Checker& c) {
    for (const CustomerData& customer : Data::customerData) {
        for (int i = 0; i < CustomerData::TOTAL_CONDITION; i++) {
            // Conditions are counted from 0 here and from 1 in the column names, so the first is
            // reported as regularCondition1.
            const CustomerData::Condition condition = customer.GetCondition(i);
            // The other kinds have no text.
            c.Expect((condition.kind == CustomerData::CONDITION_PRODUCT && IsSet(condition.productId)) ||
                         (condition.kind == CustomerData::CONDITION_SHELF_TOTAL_QUALITY &&
                          IsSet(condition.shelfTemp)),
                     customer, Concat(u"regularCondition", i + 1),
                     u"0 with its product, or 5 with its temperature");
        }
        c.Expect(IsSet(port::At(customer.likeProductId_, 0)), customer, u"likeProductId", u"a first product");
        // Without a talk, fewer dreams are allowed as long as no gap comes before a set one. With
        // a talk, no entry may be -1.
        c.Expect(
            SetOnesFirst(customer.dream_) && (!IsSet(customer.dreamTalkId_) || !Holds(customer.dream_, -1)),
            customer, u"dream", u"the dreams first, and all four with a dreamTalkId");
    }
    for (const DreamData& dream : Data::dreamData)
        c.Expect(IsSet(port::At(dream.dreamProduct_, 0)), dream, u"dreamProduct", u"a first product");
    for (const JobData& job : Data::jobData) {
        // A present with job -1 serves all jobs, so one such row with a rate above 0 satisfies
        // every pass of this loop.
        c.Expect(Any(Data::presentData,
                     [&](const PresentData& present) {
                         return present.appearRate_ > 0 && (present.job_ == job.id_ || !IsSet(present.job_));
                     }),
                 u"Present", Concat(u"a present for job ", job.id_));
    }
    c.Expect(Any(Data::logData, [](const LogData& log) { return !IsSet(log.subType_); }), u"Log",
             u"a row for any sub-type");
    const auto rewards = std::ranges::count_if(
        Data::regularRewardData, [](const AnyRow& row) { return row.Check(RegularRewardData::FLAG_ENABLE); });
    // The division drops the rest: 20 customers need 6 enabled rewards, and 21 need 7.
    c.Expect(rewards >= Data::customerData.Size() / 3, u"RegularReward",
             u"a reward for every three customers");
}

// --- Business and progress ---------------------------------------------------------------------------------

void CheckAlliances(Checker& c) {
    // The sheets of earlier partners. The insertion fails for one that is there already, so the
    // second partner with the same sheet is the one reported.
    std::set<int> sheets;
    for (const AllianceData& alliance : Data::allianceData) {
        const bool hasBuilding = Any(Data::chipModel, [&](const ChipModel& model) {
            return model.type_ == ChipModel::TYPE_ALLIANCE && model.seb_ == alliance.chip_;
        });
        c.Expect(hasBuilding && sheets.insert(alliance.chip_).second, alliance, u"chip",
                 u"the sheet of a model of type 12 that no other partner has");
        c.Expect(alliance.gaugeInit_ < alliance.gaugeMax_, alliance, u"gaugeMax", u"more than gaugeInit");
        // Terms start an event, which needs somebody to speak. A partner without terms may leave
        // this unset.
        c.Expect(alliance.termsScript_.empty() || IsSet(alliance.eventCustomerId_), alliance,
                 u"eventCustomerId", u"a speaker");
    }
    if (const AllianceNegotiationData* first = Data::allianceNegotiationData.Find(0))
        c.Expect(first->requireTopic_ == -1, *first, u"requireTopic", u"-1, so that there is always a way");
}

void CheckContests(Checker& c) {
    for (const CompeData& contest : Data::compeData)
        c.Expect(
            std::ranges::all_of(contest.rivalShelf_,
                                [](int id) { return Data::chipModel[id].type_ == ChipModel::TYPE_SHELF; }),
            contest, u"rivalShelf", u"shelves");
    // Exactly one of the two may be set: both set and both unset give equal answers and fail.
    for (const CompeRewardData& prize : Data::compeRewardData)
        c.Expect(IsSet(prize.winReward_ChipId_) != IsSet(prize.winReward_RegiId_), prize, u"winReward_ChipId",
                 u"either a model or equipment");
    for (const SpecialRewardData& prize : Data::specialRewardData) {
        // The flag and the row number must agree, so a missing flag in the later rows is reported
        // as well as a stray one in the earlier rows.
        c.Expect(prize.Check(SpecialRewardData::FLG_MAIN) == (prize.id_ >= SpecialRewardData::APPEARABLE),
                 prize, u"@flag", u"4 in rows 5 to 8 only");
        if (prize.id_ >= SpecialRewardData::GOOD)
            c.Expect(prize.rivalMin_ < prize.rivalMax_, prize, u"rivalMax", u"more than rivalMin");
        // The row for GOOD itself is left out, as it starts the series. From the next row on, each
        // condition must be strictly higher than that of the row before.
        if (prize.id_ > SpecialRewardData::GOOD)
            c.Expect(prize.mainCondition_ > Data::specialRewardData[prize.id_ - 1].mainCondition_, prize,
                     u"mainCondition", u"more than the row before");
    }
    for (const SeasonRankingData& entry : Data::seasonRankingData)
        c.Expect(std::ranges::is_sorted(entry.saleNum_), entry, u"saleNum", u"the least first");
}

void CheckTalks(Checker& c) {
    // charaType_ is an index into this list, so the order is part of the table's format. A new
    // kind of speaker may only be added at the end.
    static constexpr Text kSpeakers[] = {u"Clerk", u"Customer", u"RivalClerk", u"Alliance", u"EventCustomer"};
    for (const TalkData& talk : Data::talkData) {
        c.Expect(!talk.text.IsEmpty(), talk, u"text", u"something to say");
        // A set type with an index of -1 is normally accepted. The failed negotiation is the
        // exception: its index is always looked up, so -1 doesn't get by.
        if (IsSet(talk.charaType_) && (IsSet(talk.charaIndex_) || talk.id_ == TalkData::INIT_ALLIANCE_FAIL))
            c.ExpectRow(talk, u"charaIndex", port::At(kSpeakers, talk.charaType_), talk.charaIndex_);
        if (talk.id_ == TalkData::INIT_ALLIANCE_FAIL)
            c.Expect(IsSet(talk.charaType_), talk, u"charaType", u"a speaker of its own");
    }
    // The code asks for some talks by number. This walks all ids up to the last of them and
    // demands a row only for those.
    for (int id = 0; id <= TalkData::INIT_ALLIANCE_FAIL; id++) {
        const bool isFixed = id == TalkData::INIT_REGULAR || id == TalkData::TALK_004 ||
                             id == TalkData::INIT_ALLIANCE_FAIL ||
                             (id >= TalkData::CLERK_TALK_001 && id <= TalkData::CLERK_TALK_016);
        c.Expect(!isFixed || Data::talkData.Find(id), u"Talk", Concat(u"a row ", id));
    }
    using Message = EventMsgData;
    // These messages are reached by a fixed id, but what they pay follows from their type. The
    // type must therefore match the id, or a message about money would pay something else.
    for (const auto& [id, type] : std::map<int, int>{{Message::PLUS_MONEY, Message::TYPE_MONEY},
                                                     {Message::MINUS_MONEY, Message::TYPE_SAD},
                                                     {Message::GET_IDEA, Message::TYPE_IDEA},
                                                     {Message::GET_POINT, Message::TYPE_KPOINT},
                                                     {Message::GET_KNOWLEDGE, Message::TYPE_KNOWLEDGE}})
        c.Expect(Data::eventMsgData[id].type_ == type, Data::eventMsgData[id], u"type",
                 Concat(type, u": the kind decides what is paid"));
    // The lists run in parallel: a rate belongs to the remark at the same place.
    for (const FukidashiSetData& set : Data::fukidashiSetData)
        c.Expect(set.rate_.size() == set.fukidashiId_.size(), set, u"rate", u"one for each remark");
}

void CheckProgress(Checker& c) {
    // Compares the whole value and not one bit, so a prize with a further flag doesn't count as
    // one that can always come up.
    c.Expect(Any(Data::slotData, [](const SlotData& prize) { return prize.flag_ == SlotData::FLAG_ENABLE; }),
             u"Slot", u"a prize that can always come up");
    // Difficulties are numbered from 0, and DIFFICULTY_MAX itself is not one of them. Only enabled
    // achievements count.
    for (int difficulty = 0; difficulty < AchievementData::DIFFICULTY_MAX; difficulty++)
        c.Expect(Any(Data::achievementData,
                     [&](const AchievementData& a) { return a.isEnable() && a.difficulty_ == difficulty; }),
                 u"Achievement", Concat(u"one of difficulty ", difficulty));
    for (const AchievementData& a : Data::achievementData) {
        if (a.reward_type_ == AchievementData::REWARD_TYPE_CUSTOMER)
            c.Expect(IsSet(a.rewardId_), a, u"rewardId", u"a customer");
        if (a.reward_type_ == AchievementData::REWARD_TYPE_CHIPMODEL)
            c.Expect(IsSet(a.reward_chipId_), a, u"reward_chipId", u"a model");
        c.Expect(a.complete_type_ != AchievementData::COMPLETE_PRODUCT_PARAM_UPGRADE, a, u"complete_type",
                 u"a figure that the game counts");
    }
    for (const TutorialData& step : Data::tutorialData) {
        // A step that is switched off may stay incomplete.
        if (!step.Check(TutorialData::FLAG_ENABLE)) continue;
        c.Expect(!step.endScript_.empty(), step, u"endScript", u"terms that end it");
        if (step.id_ == TutorialData::TUTORIAL_NEGOTIATION)
            c.Expect(IsSet(step.chipId_), step, u"chipId", u"the partner's house");
        // The first entry of a line is its opcode, and one line for a model among the terms is
        // enough.
        if (step.id_ == TutorialData::TUTORIAL_BUILD_SHELF)
            c.Expect(Any(step.endScript_,
                         [](const auto& line) {
                             return port::At(line, 0) == static_cast<int>(ScriptType::ChipModel);
                         }),
                     step, u"endScript", u"a term 30 with the shelf to build");
    }
}

}  // namespace

// The groups share the Checker and its problems. Except for the ids that NoteRewards adds, they
// don't depend on each other's results, so a new group can be added to the list.
void CheckRelations(Checker& checker) {
    for (const auto check : {CheckStart, CheckFirstPeople, CheckReachable, CheckFixedModels, CheckModels,
                             CheckLooks, CheckAreas, CheckProducts, CheckItems, CheckCustomers,
                             CheckAlliances, CheckContests, CheckTalks, CheckProgress}) {
        // The try stands inside the loop, so a missing row skips the rest of one group and the
        // next still runs. The message is kept only if nothing has been reported so far, so that a
        // failure can't pass unseen.
        try {
            check(checker);
        } catch (const port::IndexOutOfRangeException& error) {
            // A row or an entry that is missing has been reported where it is named.
            if (checker.problems.empty()) checker.problems.push_back(error.Message());
        }
    }
}

}  // namespace game::check
