#pragma once

#include "base/port/Core.h"

#include <vector>

namespace tarvex {
class ResourceManager;
}

namespace tarvex::framework {

/// What the sheets of a package mean: which ones show the same motion in another direction, and how fast they
/// run.
class SebSet {
  public:
    struct Record {
        int seb_ = -1;    // the sheet's index; -1: nothing is known of it
        int speed_ = 1;   // steps a frame
        int dir_ = -1;    // a Dir, or -1
        int group_ = -1;  // of one motion
        std::vector<int> option_;
    };

    SebSet() = default;
    SebSet(const SebSet&) = delete;
    SebSet& operator=(const SebSet&) = delete;
    virtual ~SebSet() = default;

    /// Null while it isn't loaded.
    virtual ResourceManager* GetResource() const = 0;

    /// The sheet of the same motion that faces dir, else the same one.
    int FindSeb(int seb, int dir) const noexcept;
    /// After so many steps; an animation that doesn't loop stays at its last frame.
    int FindFrame(int seb, int frame, bool loop) const;
    int FindSpeed(int seb) const noexcept { return Find(seb).speed_; }
    /// In steps.
    int FindLength(int seb) const;
    /// -1 for a sheet that isn't known. Throws IndexOutOfRangeException.
    int FindOption(int seb, int index) const;
    bool IsSameGroup(int seb1, int seb2) const noexcept;
    int FindDir(int seb) const noexcept { return Find(seb).dir_; }
    /// Frames above 9999 are mirrored.
    int FindDir(int seb, int frame) const noexcept;

  protected:
    // For the constructor
    void BeginGroup() noexcept { group_ = groupCount_++; }
    void EndGroup() noexcept { group_ = -1; }
    void Add(int seb, int speed = 1, int dir = -1, std::vector<int> option = {});

  private:
    const Record& Find(int seb) const noexcept;

    std::vector<Record> records_;  // by sheet
    int groupCount_ = 0, group_ = -1;
};

/// The one set of the class T, which describes its sheets in its constructor:
/// `class BodySet : public SebSetOf<BodySet>`.
template <class T>
class SebSetOf : public SebSet {
  public:
    static const T& GetInstance() {
        static const T instance;
        return instance;
    }

    static int GetSeb(int seb, int dir) { return GetInstance().FindSeb(seb, dir); }
    /// The frame is that of the sheet that was asked for.
    static void GetSeb(int seb, int frame, int& dstSeb, int& dstFrame, int dir, bool loop) {
        dstSeb = GetSeb(seb, dir);
        dstFrame = GetFrame(seb, frame, loop);
    }
    static int GetFrame(int seb, int frame, bool loop) { return GetInstance().FindFrame(seb, frame, loop); }
    static int GetSpeed(int seb) { return GetInstance().FindSpeed(seb); }
    static int GetLength(int seb) { return GetInstance().FindLength(seb); }
    static int GetOption(int seb, int index) { return GetInstance().FindOption(seb, index); }
    static bool CheckGroup(int seb1, int seb2) { return GetInstance().IsSameGroup(seb1, seb2); }
    static int GetDir(int seb) { return GetInstance().FindDir(seb); }
    static int GetDir(int seb, int frame) { return GetInstance().FindDir(seb, frame); }
};

}  // namespace tarvex::framework
