/*
 * Keeps a table of topic parts for each store, and a list of rises that wait for their flash.
 * AddMapTopic is the junction: an animated rise goes to the list, other changes go straight into
 * the table. UpdateMapTopic works out the change a part needs, and UpdateMapTopicAnimation later
 * hands a waiting rise back to AddMapTopic unanimated. Until then the totals do not contain it.
 */
#include "game/store/Topics.h"

#include "game/data/Define.h"
#include "game/resid/Res.h"
#include "game/state/Helpers.h"
#include "game/state/Sums.h"
#include "game/store/Shorthand.h"
#include "resid/uisozai.h"

namespace game {
namespace {

using TOPICTYPE = PlayerData::TOPICTYPE;
using MapTopic = PlayerData::MapTopic;

}  // namespace

int Topics::GetMapTopic(int mapId, int topicType) {
    return SaturatedInt(SumOver(mapId, CountStores(), [&](int store) {
        // A closed store counts as 0, whatever its parts hold.
        return Player().IsOpen(store) ? SumOf(Player().map_topic_[store], topicType) : 0;
    }));
}

void Topics::SetMapTopic(int mapId, int type, int value) {
    port::At(port::At(Player().map_topic_, mapId), type) = value;
}

void Topics::ResetMapTopic(int mapId) {
    port::At(Player().map_topic_, mapId) = {};
    std::erase_if(Player().offset_topic_l_, [&](const MapTopic& rise) { return rise.mapId == mapId; });
}

void Topics::AddMapTopic(int mapId, int type, int offset, bool flg_animate) {
    int& part = port::At(port::At(Player().map_topic_, mapId), type);
    if (offset != 0) Trace(u"Map ", mapId, u" Add topic type ", type, u" = ", offset);
    // A fall is never queued, even when animation is asked for.
    if (offset > 0 && flg_animate)
        Player().offset_topic_l_.push_back({mapId, type, offset});
    else
        Accumulate(part, offset);
}

void Topics::UpdateMapTopic(int mapId, int type, bool flg_animate) {
    PlayerData& player = Player();
    ForOneOrAll(mapId, CountStores(), [&](int store) {
        const float charm = static_cast<float>(player.shelfTotalCharm_[store]);
        const int byCharm = ToInt(charm * Define::MAP_SHELF_TOPIC_PERCENT_MULTIPLIER / 100);
        ForOneOrAll(type, TOPICTYPE::MAX, [&](int part) {
            // Parts other than the charm are measured against themselves: in an open store the
            // change is 0, in a closed one it takes the part down to 0.
            const int target = part == TOPICTYPE::BUILDING_CHARM ? byCharm : GetMapTopic(store, part);
            // A rise of the charm that still waits is contained in this one.
            if (part == TOPICTYPE::BUILDING_CHARM)
                std::erase_if(player.offset_topic_l_,
                              [&](const MapTopic& rise) { return rise.mapId == store && rise.type == part; });
            AddMapTopic(store, part, target - player.map_topic_[store][part], flg_animate);
        });
    });
}

void Topics::UpdateMapTopicAnimation() {
    PlayerData& player = Player();
    if (player.offset_topic_l_.empty()) return;
    // One call loads the counter and later calls run it down: with 10 frames, the 11th call adds
    // the rise. The newest rise goes first.
    if (player.offset_topic_anim_frame_ <= 0) {
        player.offset_topic_anim_frame_ =
            Res::GetSeb(Res::RESUISOZAI_SEB::UNDER_POPULARITY_FLASH)->GetMaxFrame();
    } else if (--player.offset_topic_anim_frame_ == 0) {
        const MapTopic rise = player.offset_topic_l_.back();
        player.offset_topic_l_.pop_back();
        AddMapTopic(rise.mapId, rise.type, rise.offset, false);
    }
}

void Topics::InitMapTopic(int mapId) {
    // Has to come first, since it wipes the parts that are set below.
    ResetMapTopic(mapId);
    SetMapTopic(mapId, TOPICTYPE::START, 1);
    Trace(u"Add 1 to topic type ", TOPICTYPE::START);
    SetMapTopic(mapId, TOPICTYPE::BUILDING_TOPIC, Maps().SumBuildings(mapId, [](const Building& b) {
        const int topic = b.Model()->topic_up_;
        if (b.Type() == ChipModel::TYPE_ALLIANCE || topic < 1) return 0;
        Trace(u"Add ", topic, u" to topic type ", TOPICTYPE::BUILDING_TOPIC, u" from ", b.GetBuildingName());
        return topic;
    }));
    // Uses the stored shelf charm, which must be up to date by then.
    UpdateMapTopic(mapId, TOPICTYPE::BUILDING_CHARM, false);
}

}  // namespace game
