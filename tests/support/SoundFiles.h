#pragma once

#include <string>

namespace support {

constexpr int kSoundRate = 8000;

// Files with a plain tone of so many samples.
std::string MakeWav(int frames);
std::string MakeOgg(int frames);

}  // namespace support
