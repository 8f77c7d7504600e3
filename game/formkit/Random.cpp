/*
 * Reduces the numbers of one shared generator, made at the first call, to a range by remainder.
 */
#include "game/formkit/Random.h"

#include "base/port/JRandom.h"
#include "base/port/Numbers.h"

namespace MyFormEditor::Random {

int Get() {
    static port::JRandom random_;
    return random_.NextInt();
}

int Get(int min, int max) {
    // For an empty range the divisor would be 0.
    return min == max + 1 ? min : min + port::Remainder(Get(), max - min + 1);
}

int Get(int n) {
    return n == 0 ? 0 : Get() % n;
}

}  // namespace MyFormEditor::Random
