#pragma once

#include "base/port/Bytes.h"
#include "tools/pack/SebWriter.h"
#include "tools/pack/Shapes.h"
#include "tools/pack/art/Studio.h"

#include <map>
#include <span>
#include <string>
#include <vector>

namespace pack {

using tarvex::Bytes;

/// One package of pictures, sheets and sounds, made from its manifest (see content/README.md).
class Package {
  public:
    Package(Sources& sources, const std::string& name);

    /// A part of the program's libraries, not of the game.
    bool IsLibrary() const { return library_; }
    /// The names of the pictures that still show one of the shapes.
    std::vector<std::string> ListStandIns();

    /// Runs the generators and draws the shapes. What follows needs it.
    void Draw();
    /// All pictures by the name of their file, as they are without the files that somebody has drawn.
    std::map<std::string, host::Bitmap> GetPictures() const;
    /// Its archive.
    Bytes Build() const;
    /// The files that lie beside the archive, by name.
    std::map<std::string, Bytes> BuildSounds() const;

  private:
    /// The call of a generator.
    struct Order {
        Generator generator = nullptr;
        Line line = {};
        std::vector<Line> rows = {};
    };
    struct Part {
        Area area;
        Placeholder placeholder;
        Order order;  // in place of the placeholder's shape
    };
    struct Image {
        Line line;
        std::string name;
        int number = -1;  // those that only sheets use take what is left
        int width = 0, height = 0;
        std::vector<Part> parts = {};
        Order order = {};  // for all of it, in place of parts
        Drawing drawing = {};
        Bytes own = {};  // the file that somebody has drawn
    };
    struct Sheet {
        Line line;
        std::string name;
        int number = 0, frames = 0;
        tarvex::SebLines lines = {};                // TexId is the place of the picture in pictures_
        std::optional<std::size_t> drawnWith = {};  // the picture whose generator tells the frames
        int firstFrame = 0, nextLine = 0;
    };
    struct Sound {
        Line line;
        std::string name;
        int number = 0;
    };
    struct Row;
    using Rows = std::span<const Line>;

    void ReadImage(const Line& line, Rows rows);
    void ReadSheet(const Line& line, Rows rows);
    void ReadSound(const Line& line, Rows rows);
    void CopyPicture(const Line& line);
    void GiveNumbers();

    std::size_t NeedOwnPicture(const Sheet& sheet);
    std::size_t FindPicture(std::string_view name) const;
    std::size_t NeedPicture(const Line& line, const std::string& name) const;
    static Order ReadOrder(const Line& line, std::size_t word, Rows rows = {});
    static std::vector<Area> AddParts(Image& picture, const Row& row, int number);
    void AddRow(Sheet& sheet, std::size_t picture, const Row& row);

    void Draw(Image& picture);
    Bytes ReadOwn(const Image& picture) const;
    Bytes WriteSheet(const Sheet& sheet) const;

    Sources& sources_;
    Studio studio_;
    std::string art_;                              // the folder of the files that somebody has made for it
    std::map<int, std::string> options_{{0, ""}};  // of the images, from a line of the manifest on
    bool library_ = false;
    std::vector<Image> pictures_;
    std::vector<Sheet> sheets_;
    std::vector<Sound> sounds_;
};

}  // namespace pack
