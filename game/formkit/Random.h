#pragma once

#include <span>

/// One source of chance for all screens.
namespace MyFormEditor::Random {

int Get();
/// Both ends belong to it; an empty range gives min.
int Get(int min, int max);
/// From 0 to n - 1; 0 for 0.
int Get(int n);
inline int Get(std::span<const int, 2> range) {
    return Get(range[0], range[1]);
}
/// The rate is in percent.
inline bool IsSuccess(int rate) {
    return Get(0, 99) < rate;
}

}  // namespace MyFormEditor::Random
