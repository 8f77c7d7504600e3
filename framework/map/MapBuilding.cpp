/*
 * Puts models on the cells of the map, takes them away and moves them, and keeps the lists by
 * which buildings are found. Build and Destruct change the chips first and then pass the change on
 * to the neighbours, the route costs and the lists of updates. Build leaves this out until the map
 * is loaded, because Load and Setup do such work for the whole map. Replace and ReplaceAll move a
 * model with what it needs at both places. The tables by model, type and flag are filled from
 * buildings_ by UpdateModelTable and BuildingsByFlag, while RemoveBuilding takes a building out of
 * them at once.
 */
#include "base/app/CommonControl.h"
#include "base/resources/Seb.h"
#include "framework/map/TfMap.h"
#include "framework/widgets/TfCommonControl.h"
#include "framework/widgets/TfUtil.h"

namespace tarvex::framework {

// --- What must be there --------------------------------------------------------------------------

ModelCore& TfMap::NeedCore(int modelId) const {
    ModelCore* core = folder_->Core(modelId);
    if (!core) throw port::ArgumentException(Concat(u"no model ", modelId, u" in the folder ", FolderName()));
    return *core;
}

void TfMap::NeedCells(const Rect& cells) const {
    ForCells(cells, [&](int xi, int yi) {
        if (!GetChipFromLocation(xi, yi))
            throw port::ArgumentException(Concat(u"no cell (", xi, u",", yi, u")"));
    });
}

// --- Building ------------------------------------------------------------------------------------

int TfMap::PickFrame(const ModelCore& core, int frame) {
    // A draw by weight: with weights 1 and 3 the sum is 4, a draw of 0 takes the first frame and 1
    // to 3 the second.
    int sum = 0;
    for (const ModelCore::RandomFrame& random : core.random_)
        sum += random.Weight;
    // Without random frames, or with weights of 0, the model keeps the frame it was given.
    if (sum <= 0) return frame;
    int draw = TfUtil::Random(sum);
    for (const ModelCore::RandomFrame& random : core.random_) {
        draw -= random.Weight;
        // A flipped frame stays flipped, since the part above the last four digits is kept: 10005
        // with a random frame 7 becomes 10007, if 10005 counts as flipped.
        if (draw < 0) return Seb::IsFlipFrame(frame) ? frame - frame % 10000 + random.Frame : random.Frame;
    }
    return frame;
}

TfMapChip* TfMap::Build(int buildId, int xi, int yi, bool skip) {
    const ModelCore& core = NeedCore(buildId);
    // The draw is made here because the other Build makes none during loading.
    return Build(buildId, xi, yi, PickFrame(core, core.frame_), skip);
}

TfMapChip* TfMap::Build(int buildId, int xi, int yi, int frame, bool skip) {
    ModelCore& core = NeedCore(buildId);
    // During loading the frame comes from the file or has been drawn already, so it must stay as
    // it is.
    if (!isLoading_) frame = PickFrame(core, frame);
    const Rect cells = FootprintOf(xi, yi, core.GetSize(frame));
    // Comes before the first change, so a model that would reach over the edge throws while the
    // chips are untouched. A size of 2 x 3 at (5,5) needs x from 4 to 5 and y from 3 to 5.
    NeedCells(cells);
    TfMapChip* chip = GetMapchip(xi, yi);

    if (core.Check(ModelCore::Flags::Building)) {
        const Ref<TfBuilding> building = NewBuilding();
        building->Init(this, xi, yi);
        building->SetModelId(buildId, frame);
        building->LinkChips();
        buildings_.push_back(building);
        building->StartWorking(TfBuilding::WorkingModes::Build, core.buildTime_, core.isBuildRealtime_);
        // Sent before CompleteWorking, so the start is reported even for a building that is
        // finished at once.
        CommonControl::DoEvent(TfCommonControl::EVT_BUILD_START, buildId, {{u"b", building}});
        if (core.buildTime_ <= 0 || skip) {
            building->CompleteWorking();
        } else if (isLoaded_) {
            MergeAround(xi, yi);
            UpdateNeighborRouteCost(Grow(cells, 1));
        }
        if (isLoaded_) building->InfluenceAround(2);
    } else {
        // Models for which CheckSpace holds go on top as a further layer; others set the model of
        // the chip itself.
        if (core.CheckSpace(frame))
            chip->PushLayer(buildId, frame);
        else
            chip->SetModelId(buildId, frame);
        chip->BuildEnd(true);
        if (isLoaded_) {
            UpdateNeighborRouteCost(Grow(cells, 1));
            chip->InfluenceAround(2);
        }
    }
    if (isLoaded_) {
        updateBuildModels_.push_back(buildId);
        AddUpdateArea(cells);
    }
    return chip;
}

void TfMap::BuildGround(TfMapChip& chip) {
    // Ground is laid where no layer is left, and -1 says that the cell has no default ground.
    const int ground = chip.Length() == 0 ? GetDefaultGround(chip.Xi(), chip.Yi()) : -1;
    if (ground != -1) Build(ground, chip.Xi(), chip.Yi(), true);
}

void TfMap::Destruct(TfMapChip& chip) {
    const ModelCore* core = chip.Core();
    if (!core) return;
    const int modelId = core->Id();
    Rect area(chip.Xi(), chip.Yi(), 1, 1);
    if (chip.GetBuilding()) {
        // This Ref keeps the building alive through DestructEnd, as it is still used afterwards.
        // Its footprint is also read before that call.
        const Ref<TfBuilding> building = Self(chip.GetBuilding());
        area = building->Footprint();
        building->DestructEnd();
        building->InfluenceAround(2);
    } else {
        chip.DestructEnd(true);
        BuildGround(chip);
        chip.InfluenceAround(2);
    }
    if (isLoaded_) UpdateNeighborRouteCost(Grow(area, 1));
    updateDestructModels_.push_back(modelId);
    AddUpdateArea(area);
}

TfMapChip* TfMap::Replace(int fromXi, int fromYi, int toXi, int toYi, int frame) {
    NeedCells({fromXi, fromYi, 1, 1});
    TfMapChip& chip = *GetMapchip(fromXi, fromYi);
    const int modelId = chip.ModelId();
    if (frame == -1) frame = chip.Frame();
    // The new place is checked before the model leaves the old one; otherwise a failing Build
    // would lose it.
    NeedCells(FootprintOf(toXi, toYi, NeedCore(modelId).GetSize(frame)));
    updateDestructModels_.push_back(modelId);
    updateBuildModels_.push_back(modelId);

    if (!chip.GetBuilding()) {
        Destruct(chip);
        return Build(modelId, toXi, toYi, frame, true);
    }
    const Ref<TfBuilding> building = Self(chip.GetBuilding());
    const Rect before = building->Footprint();
    building->Replace(toXi, toYi, frame);
    for (int yi = before.Bottom() - 1; yi >= before.Top(); --yi) {
        for (int xi = before.Right() - 1; xi >= before.Left(); --xi) {
            TfMapChip& left = *GetMapchip(xi, yi);
            left.InfluenceAround(2);
            // Cells that still have a layer, for instance from a footprint that overlaps the old
            // one, get no ground.
            BuildGround(left);
        }
    }
    const Rect after = building->Footprint();
    // Routes change both where the building stood and where it stands now.
    UpdateNeighborRouteCost(Grow(before, 1));
    UpdateNeighborRouteCost(Grow(after, 1));
    building->InfluenceAround(2);
    AddUpdateArea(before);
    AddUpdateArea(after);
    return GetMapchip(toXi, toYi);
}

namespace {

/// The building on them stays.
void DestructLayers(TfMapChip& chip) {
    // The link is put back when the function ends, even by an exception, because taking off layers
    // may drop it. ReplaceAll needs it on the old cell to move the building afterwards.
    const Finally link([&chip, building = chip.GetBuilding()] { chip.SetBuilding(building); });
    for (int count = chip.Length(); count > 0; --count)
        chip.DestructEnd(true);
}

}  // namespace

TfMapChip* TfMap::ReplaceAll(int fromXi, int fromYi, int toXi, int toYi) {
    NeedCells({fromXi, fromYi, 1, 1});
    NeedCells({toXi, toYi, 1, 1});
    TfMapChip &from = *GetMapchip(fromXi, fromYi), &to = *GetMapchip(toXi, toYi);
    // Moving a cell onto itself would take off its layers before they could be copied.
    if (&from == &to) return &to;
    const bool anchor = from.IsSubstantialBuilding();
    // The whole footprint is checked before anything is destroyed, not just the target cell.
    if (anchor) NeedCells(FootprintOf(toXi, toYi, from.GetBuilding()->GetSize()));
    updateDestructModels_.push_back(from.ModelId());
    updateBuildModels_.push_back(from.ModelId());

    // A building may move by less than its size.
    if (to.GetBuilding() && to.GetBuilding() != from.GetBuilding()) Destruct(to);
    // Also clears ground that Destruct may just have laid, so the layers of the old cell come to
    // an empty one.
    DestructLayers(to);
    // The front layer is the top one, so pushing from the back keeps the order: the lowest goes
    // first.
    for (auto layer = from.Layers().rbegin(); layer != from.Layers().rend(); ++layer)
        to.PushLayer(layer->ModelId(), layer->Frame());
    DestructLayers(from);
    // The layers below have moved already. Replace now carries the building and looks after the
    // ground, neighbours and routes of both footprints.
    if (anchor) return Replace(fromXi, fromYi, toXi, toYi, -1);

    BuildGround(from);
    for (TfMapChip* chip : {&from, &to}) {
        chip->InfluenceAround(2);
        UpdateNeighborRouteCost({chip->Xi() - 1, chip->Yi() - 1, 3, 3});
    }
    AddUpdateArea({fromXi, fromYi, 1, 1});
    AddUpdateArea({toXi, toYi, 1, 1});
    return &to;
}

// --- Merging -------------------------------------------------------------------------------------

void TfMap::MergeAround(int xi, int yi) {
    // The cell goes first and has its second turn among the nine. When it is off the map, its
    // neighbours are still merged.
    if (TfMapChip* chip = GetChipFromLocation(xi, yi)) chip->Merge();
    ForChips({xi - 1, yi - 1, 3, 3}, [](TfMapChip& chip) { chip.Merge(); });
}

bool TfMap::OnMapChipMergeVerification(const MergeChipSet& data, int modelId, MergeVerifyType type,
                                       const TfMapChip& mc, int layer) const {
    const bool fits = data.frames_[0] != -1;
    // Layer -1 asks for the model of the chip as a whole.
    const int model = layer == -1 ? mc.ModelId() : port::At(mc.Layers(), layer).ModelId();
    // A cell without a model passes just as a target, and just for a set whose first frame is -1.
    if (model == -1) return type == MergeVerifyType::Target && !fits;
    if (type == MergeVerifyType::Target) return model == modelId && fits;
    // A neighbour may also be one of the models that the set lists as belonging together.
    return model == modelId ||
           std::find(data.modelIds_.begin(), data.modelIds_.end(), model) != data.modelIds_.end();
}

int TfMap::GetMerge(int modelId, const std::array<std::array<int, 3>, 3>& aroundModelId) {
    // The question is answered on nine chips that live for this call, so the map itself does not
    // change.
    std::array<TfMapChip, 9> chips;
    MergeChipSet::Around around;
    for (std::size_t y = 0; y < 3; ++y) {
        for (std::size_t x = 0; x < 3; ++x) {
            TfMapChip& chip = chips[y * 3 + x];
            chip.Init(this, 0, static_cast<int>(x), static_cast<int>(y));
            chip.SetModelId(x == 1 && y == 1 ? modelId : aroundModelId[y][x], 0);
            // The sets want x before y, while the ids come in rows.
            around[x][y] = &chip;
        }
    }
    // Frames without CheckSpace win over those with it, whatever the order of the sets. Within a
    // pass the first set with a result decides.
    for (const bool spaces : {false, true}) {
        for (const MergeChipSet& set : folder_->Merges) {
            const auto result = set.Merge(*this, *around[1][1], 0, around);
            if (result && NeedCore(result->ModelId).CheckSpace(result->Frame) == spaces) return result->Frame;
        }
    }
    return -1;
}

// --- All buildings -------------------------------------------------------------------------------

int TfMap::IndexOf(const TfBuilding* building) const noexcept {
    if (!building) return -1;
    const auto found = std::ranges::find(buildings_, building, &Ref<TfBuilding>::Get);
    return found == buildings_.end() ? -1 : static_cast<int>(found - buildings_.begin());
}

TfBuilding* TfMap::GetBuildingAt(int index) const {
    // The counterpart of IndexOf, which gives -1 for null and for a building that is not in the
    // list.
    return index == -1 ? nullptr : port::At(AllBuildings(), index).Get();
}

void TfMap::RemoveBuilding(TfBuilding& building) {
    buildings_.Remove(building);
    // The report that makes these anew may come much later, or never.
    for (auto& list : modelTable_)
        std::erase(list, &building);
    for (auto& list : modelTypeTable_)
        std::erase(list, &building);
    // The valid flag can stay as it is, since a filled list is still complete without this
    // building.
    for (auto& [flag, list] : modelFlagTable_)
        std::erase(list.buildings, &building);
    ClearRenderChips();
}

void TfMap::UpdateModelTable() {
    modelTable_.resize(folder_->Cores.size());
    for (auto& list : modelTable_)
        list.clear();
    for (auto& list : modelTypeTable_)
        list.clear();
    for (const Ref<TfBuilding>& building : buildings_) {
        const ModelCore* core = building->Core();
        // Buildings without a model are in none of the tables; those of type -1 are missing from
        // the table of types alone.
        if (!core) continue;
        port::At(modelTable_, core->Id()).push_back(building);
        if (core->type_ != -1) port::At(modelTypeTable_, core->type_).push_back(building);
    }
    // The lists stay, for who is walking over one.
    for (auto& [flag, list] : modelFlagTable_) {
        list.buildings.clear();
        list.valid = false;
    }
}

const std::vector<Ref<TfBuilding>>& TfMap::BuildingsByFlag(std::int64_t flag) {
    FlagList& list = modelFlagTable_[flag];
    // Filled when first asked for, and again after UpdateModelTable has marked it as stale. The
    // result is in the order of model ids and as fresh as modelTable_.
    if (!list.valid) {
        list.valid = true;
        for (std::size_t i = 0; i < modelTable_.size(); ++i) {
            const ModelCore* core = folder_->Core(static_cast<int>(i));
            if (!core || !core->Check(flag)) continue;
            list.buildings.insert(list.buildings.end(), modelTable_[i].begin(), modelTable_[i].end());
        }
    }
    return list.buildings;
}

int TfMap::GetModelNum(int modelId, bool ignoreConstructing) const {
    const auto& list = port::At(modelTable_, modelId);
    return static_cast<int>(std::count_if(list.begin(), list.end(), [&](const Ref<TfBuilding>& building) {
        return !ignoreConstructing || !building->IsConstructing();
    }));
}

}  // namespace tarvex::framework
