#include "tools/check_content/Content.h"

#include <cstdio>

int main(int argc, char** argv) {
    if (argc != 3) {
        std::fputs("usage: check_content SOURCE PACKED  tells what is wrong with the tables of content/\n",
                   stderr);
        return 2;
    }
    try {
        const auto problems = game::check::FindProblems(game::check::Content::Read(argv[1], argv[2]));
        for (const port::Text& problem : problems)
            std::fprintf(stderr, "%s\n", problem.ToUtf8().c_str());
        return problems.empty() ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
