#pragma once

#include "base/io/ISerializable.h"
#include "base/port/Core.h"
#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"

#include <optional>
#include <span>
#include <vector>

namespace tarvex {
class Graphics;
}

namespace tarvex::framework {

/// The hand that points at what to touch next. Guides wait in a queue and one is shown; urgent ones push in
/// front. The game may derive its own class (EngineTypes::TouchGuide), which knows when a guide is
/// over.
class TfTouchGuide : public ISerializable {
  public:
    /// Of a guide: which button, which row …
    using Args = std::vector<int>;

    struct Item {
        int id_ = -1;
        bool show_ = false;
        int count_ = 0;  // the newer, the greater
        Args args_;
        bool prioritize_ = false;

        void Serialize(OutputStream& stream) const;
        void Deserialize(InputStream& stream);
    };

    /// Made on first use.
    static TfTouchGuide& GetInstance();

    /// Nothing happens when there is the same one.
    void Add(int id, Args args = {}, bool prioritize = false);
    /// With any arguments, with one of them or with just these.
    void Remove(int id);
    void Remove(int id, int arg);
    void Remove(int id, const Args& args);
    /// Drops what is over and chooses which one is shown. After each update of a form.
    void UpdateVisibility();

    bool IsExist(int id) const;
    bool IsExist(int id, int arg) const;
    bool IsExist(int id, const Args& args) const;
    bool IsExist(std::span<const int> ids) const;
    bool IsShow(int id) const;
    bool IsShow(int id, int arg) const;
    bool IsShow(int id, const Args& args) const;
    bool IsShow(std::span<const int> ids) const;
    /// By the flags with which the game has registered the shown guide.
    bool IsShowFlag(int flag) const;
    bool IsShowFlag(int flag, int arg) const;
    bool IsShowFlag(int flag, const Args& args) const;

    /// -1 when none is shown.
    int GetShowId() const;
    /// None when none is shown, or there is none with the id.
    std::optional<Args> GetShowArgs() const;
    std::optional<Args> GetArgs(int id) const;
    std::vector<int> GetList() const;

    virtual void DrawTouchGuide(Graphics& g, float x, float y);

    /// Flags of the game's choosing, once for each id.
    static int Regist(int id, int flag);
    struct Data {
        int Id, Flag;
    };
    /// None for a guide without flags.
    static std::optional<Data> GetData(int id);

    void Serialize(OutputStream& stream) const override;
    void Deserialize(InputStream& stream) override;

  protected:
    /// Whether a guide still applies.
    virtual bool IsAlive(int /*id*/, const Args& /*args*/) { return true; }

  private:
    template <class Test>
    const Item* Find(Test test) const;
    template <class Test>
    void RemoveIf(Test test);

    int makeCount_ = 0;        // items made so far
    int showFrames_ = 0;       // when it was drawn last
    std::vector<Item> items_;  // the oldest first
};

}  // namespace tarvex::framework
