#pragma once

namespace game {

/// How much each store is talked about, in parts: PlayerData::TOPICTYPE. Part -1 is all of them.
namespace Topics {

int GetMapTopic(int mapId, int topicType = -1);
void SetMapTopic(int mapId, int type, int value);
void ResetMapTopic(int mapId);
/// An animated rise counts when its flash has run.
void AddMapTopic(int mapId, int type, int offset, bool flg_animate);
void UpdateMapTopic(int mapId, int type, bool flg_animate);
/// Once a step, also while the clock stands still.
void UpdateMapTopicAnimation();
void InitMapTopic(int mapId);

}  // namespace Topics
}  // namespace game
