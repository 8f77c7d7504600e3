#include <cstdio>

int main() {
    std::puts("nothing to play yet");
    return 0;
}
