#pragma once

namespace tarvex::framework {
class BalloonObject;
}

namespace game {

class MyEffect;

/// Keeps apart what is read over a store for a moment: amounts, remarks and goods. Whatever comes asks for
/// room. An amount rises until nothing lies under it. A remark isn't made, and goods aren't shown, where
/// something else is being read; goods go where an amount or a remark comes. A gauge stands above all of
/// them.
namespace overhead {

void MakeRoom(MyEffect& sign);
/// False where an amount or another remark is, unless it has to be said.
bool MakeRoom(const tarvex::framework::BalloonObject& remark, bool isUrgent);

}  // namespace overhead
}  // namespace game
