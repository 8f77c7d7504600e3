#pragma once

#include "base/port/Bytes.h"
#include "tools/pack/SebWriter.h"
#include "tools/pack/Shapes.h"

#include <map>
#include <span>
#include <string>
#include <vector>

namespace pack {

using tarvex::Bytes;

/// One package of pictures, sheets and sounds, made from its manifest (see content/README.md).
class Package {
  public:
    /// `art` is the folder of the files that somebody has made for it.
    Package(std::span<const Line> manifest, std::string art);

    /// A part of the program's libraries, not of the game.
    bool IsLibrary() const { return library_; }
    /// All pictures by the name of their file, as they are before anybody has drawn them.
    std::map<std::string, host::Bitmap> DrawPlaceholders(const Shapes& shapes) const;

    /// The first half of the work, on the main thread: draws what nobody has drawn.
    void Prepare(const Shapes& shapes);
    /// Its archive.
    Bytes Build() const;
    /// The files that lie beside the archive, by name.
    std::map<std::string, Bytes> BuildSounds() const;

  private:
    struct Picture {
        Line line;
        std::string name;
        int number = -1;  // those that only sheets use take what is left
        int width = 0, height = 0;
        std::vector<std::pair<Area, Placeholder>> parts = {};
        Bytes own = {};  // the file that somebody has drawn
        host::Bitmap drawn = {};
    };
    struct Sheet {
        Line line;
        std::string name;
        int number = 0, frames = 0;
        tarvex::SebLines lines = {};  // TexId is the place of the picture in pictures_
        int firstFrame = 0, nextLine = 0;
    };
    struct Sound {
        Line line;
        std::string name;
        int number = 0;
        std::vector<Line> voices = {};
        std::string file = {};  // of another one that it is like
    };
    struct Row;
    using Rows = std::span<const Line>;

    void ReadImage(const Line& line, Rows rows);
    void ReadSheet(const Line& line, Rows rows);
    void ReadSound(const Line& line, Rows rows);
    void CopyPicture(const Line& line);
    void GiveNumbers();

    std::size_t FindPicture(std::string_view name) const;
    std::size_t NeedPicture(const Line& line, const std::string& name) const;
    static std::vector<Area> AddParts(Picture& picture, const Row& row, int number);
    void AddRow(Sheet& sheet, std::size_t picture, const Row& row);

    static host::Bitmap Draw(const Picture& picture, const Shapes& shapes);
    Bytes ReadOwn(const Picture& picture) const;

    std::string art_;
    std::string options_;
    bool library_ = false;
    std::vector<Picture> pictures_;
    std::vector<Sheet> sheets_;
    std::vector<Sound> sounds_;
};

}  // namespace pack
