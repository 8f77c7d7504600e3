#pragma once

#include "base/port/Core.h"
#include "base/types/Rect.h"
#include "framework/data/ScriptData.h"
#include "framework/data/TfDataPack.h"
#include "framework/world/surfaces/ComponentBase.h"

#include <limits>
#include <optional>
#include <vector>

namespace tarvex::framework {

/// Short messages in bars at the lower edge. The queue belongs to all of them and outlives the forms. A class
/// derived from it draws the characters (EngineTypes::PopupMessageComponent).
class TfPopupMessageComponent : public ComponentBase {
  public:
    enum class PopupStyles {
        Float,     // one at a time, fading
        BottomUp,  // all of them, rising
    };

    struct Message {
        int Id = -1;  // of its setting
        int Image = 0;
        int Frame = 0;  // its age; below 0 it waits
        tarvex::Text Key;
        Ref<TfDataPack> Chara;   // beside the bar
        Ref<ScriptData> Script;  // runs when it starts
        tarvex::Text Text;
        std::optional<std::vector<int>> Option;
        bool Reserve = false;  // waits until no other one is shown
        bool Fixed = false;    // stays
    };
    /// What a message is made of; all may be null.
    struct Contents {
        tarvex::Text text{};
        Ref<TfDataPack> chara{};
        Ref<ScriptData> script{};
        std::optional<std::vector<int>> option{};
        tarvex::Text key{};
    };

    explicit TfPopupMessageComponent(tarvex::Text name = u"", PopupStyles type = PopupStyles::BottomUp);

    tarvex::Text ClassName() const override { return u"TfPopupMessageComponent"; }

    int MoveTime = 8, ShowTime = 44;  // updates

    /// Another bar.
    static int Regist(int image);

    Ref<Message> Add(Contents contents, int delay = 0, int id = -1);
    Ref<Message> AddFixedMessage(Contents contents, int id = -1);
    /// Those without a script.
    static void Clear();
    /// Those with a script too: another game begins.
    static void ClearAll() noexcept { messages_.clear(); }
    /// A null key is that of the messages without one.
    static void Remove(const tarvex::Text& key);
    static Ref<Message> Get(const tarvex::Text& key);
    /// Without the fixed ones.
    static int Count();

    /// Those with a script.
    virtual void Serialize(OutputStream& stream) const;
    virtual void Deserialize(InputStream& stream);

    static void DrawPopupBar(Graphics& g, int x, int y, int width, PopupStyles type, float scale, int image);
    /// Draws one at once, without the queue.
    static void Show(Graphics& g, int x, int bottom, int width, PopupStyles style, int image,
                     const tarvex::Text& text, const Ref<TfDataPack>& chara);

  protected:
    /// The message is null for one that isn't in the queue.
    virtual void DrawChara(Graphics& /*g*/, int /*x*/, int /*y*/, const Ref<TfDataPack>& /*chara*/,
                           const Message* /*message*/) {}
    virtual void DrawText(Graphics& g, const tarvex::Text& text, const Rect& textArea,
                          const Message& message);

    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
    void OnUpdate() override;

  private:
    static constexpr int WAIT = 3;  // updates between two messages

    /// True when it is over.
    bool Step(Message& message) const;
    /// Goes through the queue, which `visit` may change, until it returns false.
    template <class Visit>
    static void Walk(Visit visit);
    void UpdateFloat();
    void UpdateBottomUp();
    int RiseAndSink(const Message& message, int full) const;
    int GetVisibleHeight(const Message& message) const;
    void DrawFloat(Graphics& g, int left, int right, int bottom);
    void DrawBottomUp(Graphics& g, int left, int right, int bottom);
    void DrawMessage(Graphics& g, const Message& message, int left, int right, int top, int charaBottom);

    static inline std::vector<Ref<Message>> messages_;
    static inline std::vector<int> settings_;  // images by id

    PopupStyles style_;
    int wait_ = 0;
};

}  // namespace tarvex::framework
