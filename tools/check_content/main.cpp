/*
 * Checks the tables first and walks the towns when they have no problems, since the walk needs
 * sound tables. Problems go to stderr; the exit code is 0 for none, 1 for problems or an
 * exception, 2 for wrong arguments.
 */
#include "tools/check_content/Towns.h"

#include <cstdio>

int main(int argc, char** argv) {
    if (argc != 3) {
        std::fputs(
            "usage: check_content SOURCE PACKED  tells what is wrong with the tables and maps of content/\n",
            stderr);
        return 2;
    }
    try {
        const auto content = game::check::Content::Read(argv[1], argv[2]);
        auto problems = game::check::FindProblems(content);
        if (problems.empty()) problems = game::check::FindTownProblems(content, argv[2]);
        for (const port::Text& problem : problems)
            std::fprintf(stderr, "%s\n", problem.ToUtf8().c_str());
        return problems.empty() ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
