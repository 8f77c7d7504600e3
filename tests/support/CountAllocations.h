#pragma once

#include <cstdlib>
#include <new>

// Replaces the program's allocation: include it in one source file of a test program.

namespace support {

inline thread_local int allocations = 0;

// How many allocations the action makes on this thread.
template <class Action>
int CountAllocations(Action action) {
    allocations = 0;
    action();
    return allocations;
}

}  // namespace support

// The pair below does match.
#pragma GCC diagnostic ignored "-Wmismatched-new-delete"

void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
    support::allocations++;
    return std::malloc(size);
}
void* operator new(std::size_t size) {
    if (void* memory = operator new(size, std::nothrow)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
    std::free(memory);
}
void operator delete(void* memory, std::size_t) noexcept {
    std::free(memory);
}
