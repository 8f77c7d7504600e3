/*
 * Turns the options of an asking line into the choice that Build uses and the view that Draw
 * renders.
 */
#include "tools/pack/solids/Workshop.h"

namespace pack::solids {

// Only a reference to the asker is kept, so that line must outlive the Subject.
Subject::Subject(const Line& asker, std::string model, const Options& options)
    : line(asker), name(std::move(model)) {
    if (options.Has("c")) choice.colours = ReadColours(line, options.Get("c"));
    choice.variant = line.Number(options.Get("v", "0"), 0, 99);
    choice.step = line.Number(options.Get("s", "0"), 0, 99);
    view.turn = line.Number(options.Get("turn", "0"), 0, 3);
    // Must follow turn, which Face overwrites: dir:3 gives two quarter turns, mirrored, even after
    // turn:1.
    if (options.Has("dir")) view.Face(line.Number(options.Get("dir"), 0, 3));
    if (options.Has("night")) view.light = Light::Night;
}

Workshop::Workshop(Studio& studio)
    : script_(studio.GetSources().ReadLines("art/solids/"), {"model", "colour", "cutting", "scene"}) {}

Area ReadArea(const Line& line, std::string_view word) {
    const std::vector<int> numbers = ReadInts(line, word, 4);
    // X and Y pass unchecked here; "4,4,0,8" fails for its width.
    if (numbers[2] < 1 || numbers[3] < 1)
        line.Fail("\"" + std::string(word) + "\" has no width or no height");
    return {numbers[0], numbers[1], numbers[2], numbers[3]};
}

}  // namespace pack::solids
