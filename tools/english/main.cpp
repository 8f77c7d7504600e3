/*
 * Runs the check on the folder given and prints its faults to stderr, followed by a hint where to
 * read on. The exit code is 0 without faults; faults, wrong arguments and exceptions give 1.
 */
#include "tools/english/Check.h"

#include <iostream>
#include <stdexcept>

int main(int argc, char** argv) {
    try {
        if (argc != 2)
            throw std::runtime_error("usage: english ROOT  checks that every text has its English");
        const std::vector<std::string> faults = english::Check(argv[1]);
        for (const std::string& fault : faults)
            std::cerr << fault << "\n";
        if (faults.empty()) return 0;
        std::cerr << "content/text/README.md tells where English texts go, and how to exempt one.\n";
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
    }
    return 1;
}
