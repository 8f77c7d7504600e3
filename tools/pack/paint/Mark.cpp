/*
 * Reads one line of a picture for one repeat and frame. The constructor fills in the arguments,
 * chooses among alternatives and sorts the words into options and the rest. Their numbers stay
 * text until Value, Number or Lengths works them out with the frame and repeat that the mark
 * remembers. Mistakes are reported against the file and number of the source line.
 */
#include "tools/pack/paint/Mark.h"

#include <charconv>

namespace pack {
namespace {

// A word after the kind that has one of these names becomes an option, even without a colon. A new
// option has to be added here, or the constructor rejects it when it is written with a value.
constexpr std::string_view kMarkOptions[] = {
    "in",    "at",     "foot",    "polar", "wrap",    "n",    "frame",  "flip",  "turn",
    "zoom",  "fit",    "shrink",  "alpha", "outline", "rims", "tint",   "swap",  "solid",
    "erase", "inside", "under",   "round", "width",   "span", "points", "inner", "angle",
    "font",  "bare",   "colours", "shade", "night",   "c",    "v",      "s",     "dir"};

std::string FillIn(const Line& line, std::string word, const std::vector<std::string>& arguments) {
    for (std::size_t at = 0; (at = word.find('$', at)) != std::string::npos;) {
        const auto index = static_cast<std::size_t>(line.Number(word.substr(at + 1, 1), 1, 9)) - 1;
        if (index >= arguments.size()) line.Fail("nothing is given for $" + std::to_string(index + 1));
        word.replace(at, 2, arguments[index]);
        // Continues behind what was inserted, so a $ within an argument isn't filled in again.
        at += arguments[index].size();
    }
    return word;
}

std::string Pick(const std::string& choices, char divider, int index) {
    if (choices.find(divider) == std::string::npos) return choices;
    // The index wraps around: "red|blue" in frame 3 is blue.
    const std::vector<std::string> all = Split(choices, divider);
    return all[static_cast<std::size_t>(index) % all.size()];
}

/// The same on every machine, unlike the standard library's.
float Chance(std::string_view seed, std::size_t place, int repeat) {
    // Mixes text, place and repeat, but not the frame, so a value holds still while the picture
    // moves. The upper 16 bits give a result from 0 to just below 1.
    auto hash = static_cast<std::uint32_t>(place) * 977u + static_cast<std::uint32_t>(repeat) * 2654435769u;
    for (const char c : seed)
        hash = (hash ^ static_cast<std::uint8_t>(c)) * 16777619u;
    hash = (hash ^ hash >> 15) * 2246822519u;
    hash = (hash ^ hash >> 13) * 3266489917u;
    return static_cast<float>(hash >> 16) / 65536;
}

}  // namespace

Mark::Mark(const Line& source, const Setting& setting, int repeat)
    : line{source.file, source.number, false, {}}, frame_(setting.frame), repeat_(repeat) {
    // Commas divide first, so coordinates choose independently: "0|4,8" is "4,8" in frame 1. The
    // frame's choice comes before the repeat's, so "a~b|c" in frame 0 gives b to repeat 1.
    const auto choose = [&](const std::string& text) {
        std::string chosen;
        for (const std::string& part : Split(text, ','))
            chosen += "," + Pick(Pick(part, '|', frame_), '~', repeat_);
        return chosen.substr(1);
    };
    for (const std::string& written : source.words) {
        const std::string word = FillIn(source, written, setting.arguments);
        // Without a colon the name is the whole word, and the option is stored with an empty text.
        const std::size_t colon = std::min(word.find(":"), word.size());
        const std::string name = word.substr(0, colon);
        // The first word is never taken as an option, since it has to be the kind.
        if (!line.words.empty() && std::ranges::find(kMarkOptions, name) != std::end(kMarkOptions))
            options_[name] = choose(word.substr(std::min(colon + 1, word.size())));
        else if (colon > 0 && colon < word.size() && std::islower(static_cast<unsigned char>(word[0])))
            source.Fail("there is no option \"" + name + "\"");
        else
            line.words.push_back(choose(word));
    }
}

// An option without a text counts as given for Has, yet yields `otherwise` here.
std::string Mark::Option(std::string_view option, std::string_view otherwise) const {
    const auto found = options_.find(option);
    return found == options_.end() || found->second.empty() ? std::string(otherwise) : found->second;
}

float Mark::Value(std::string_view text, int side) const {
    float sum = 0;
    for (const char *at = text.data(), *end = at + text.size(); at != end;) {
        // from_chars takes a minus but no plus. "100%-4+2f" with side 64 in frame 3 is 64 - 4 + 6
        // = 66.
        if (*at == '+') at++;
        float value = 0;
        const auto [next, error] = std::from_chars(at, end, value, std::chars_format::fixed);
        if (error != std::errc()) line.Fail("\"" + std::string(text) + "\" is no number");
        for (at = next; at != end && *at != '+' && *at != '-'; at++) {
            if (*at == '%')
                value *= static_cast<float>(side) / 100;
            else if (*at == 'f' || *at == 'i')
                value *= static_cast<float>(*at == 'f' ? frame_ : repeat_);
            else if (*at == 'r')
                value *= Chance(text, static_cast<std::size_t>(at - text.data() + side), repeat_);
            else
                line.Fail("\"" + std::string(text) + "\" is no number");
        }
        sum += value;
    }
    return sum;
}

float Mark::Number(std::string_view option, float otherwise) const {
    // An option written without a number is an empty sum, 0, and not `otherwise`.
    return Has(option) ? Value(Option(option)) : otherwise;
}

std::vector<float> Mark::Lengths(std::string_view text, int across, int down, std::size_t least) const {
    std::vector<float> lengths;
    // The count so far tells across from down: even places are across.
    for (const std::string& part : Split(text, ','))
        lengths.push_back(Value(part, lengths.size() % 2 == 0 ? across : down));
    if (lengths.size() < least)
        line.Fail("\"" + std::string(text) + "\" should be " + std::to_string(least) + " numbers");
    return lengths;
}

Ink Mark::InkOf(std::string_view colour) const {
    if (colour == "clear") return {};
    const Colour read = ReadColour(line, colour);
    return {read.ramp, 3 + read.shift};
}

}  // namespace pack
