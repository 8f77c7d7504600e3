/*
 * Reads the chip list from a map stream, replacing whatever an earlier call left in it.
 */
#include "framework/map/TfStage.h"

#include "base/io/StreamUtil.h"
#include "framework/map/Reading.h"

namespace tarvex::framework {

void TfStage::Load(InputStream& stream) {
    chipList_.clear();
    for (int count = ReadLength(stream); count > 0; --count) {
        Chip& chip = chipList_.emplace_back();
        chip.xi_ = StreamUtil::ReadShort(stream);
        chip.yi_ = StreamUtil::ReadShort(stream);
        // The byte counts pairs: 3 layers make 6 shorts, model before frame for each.
        chip.layers_.resize(2 * static_cast<std::size_t>(Within(StreamUtil::ReadByte(stream), 0, 127)));
        for (int& value : chip.layers_)
            value = StreamUtil::ReadShort(stream);
    }
}

}  // namespace tarvex::framework
